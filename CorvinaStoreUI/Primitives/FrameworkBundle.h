// The library's own pictures and files, apart from those of the host.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class Bundle;
class UIImage;

namespace CorvinaUI {
struct ArtworkModel;
}

namespace CorvinaStoreUI {

Ref<Bundle> frameworkBundle();
Ref<UIImage> frameworkImage(const std::string& name);  // stops the program if it is missing

struct BundleImage {
  static Ref<UIImage> image(const ArtworkModel& fromResourceURL);  // of "resource://Chevron"; null for any other URL
};

}

}
