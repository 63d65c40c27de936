// Measures and glyphs of the older download controls.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

class UIColor;
class UIImage;

namespace CorvinaStoreUI {

// Holds no state: there are just static members, and callers keep the images they get.
struct LyraAppTheme {
  static constexpr CGFloat defaultLibraryAddKeepLocalControlHeight = 28;
  static Ref<UIColor> systemLightGrayColor();
  // These come in fixed sizes, while the two below leave the point size to the caller.
  static Ref<UIImage> stopButtonImage(), pauseButtonImage(), resumeButtonImage();
  static Ref<UIImage> addButtonImage(CGFloat pointSize);
  static Ref<UIImage> cloudDownloadImage(const Ref<UIColor>& tintColor, CGFloat pointSize);
};

}

}
