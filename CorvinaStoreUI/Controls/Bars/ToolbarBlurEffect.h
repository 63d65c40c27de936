// The translucent material behind bars and headers that stay in sight.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/UIKit/UIVisualEffect.h"

namespace CorvinaKit {

enum class UIUserInterfaceStyle;

namespace CorvinaStoreUI {

struct ToolbarBlurEffect {
  static Ref<UIVisualEffect> effectForAppearance(UIUserInterfaceStyle style);
};

}

}
