#pragma once

#include "AppFamily/Names.h"
#include "Platform/UIKit/UIVisualEffect.h"

enum class UIUserInterfaceStyle;

namespace CorvinaStoreUI {

struct ToolbarBlurEffect {  // the translucent material behind bars and headers that stay in sight
  static Ref<UIVisualEffect> effectForAppearance(UIUserInterfaceStyle style);
};

}
