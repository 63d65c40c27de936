/*
 * Combines a blur, a saturation and a composited system background into one effect for the given
 * style.
 */
#include "CorvinaStoreUI/Controls/Bars/ToolbarBlurEffect.h"

#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UITraitCollection.h"

namespace CorvinaKit::CorvinaStoreUI {

Ref<UIVisualEffect> ToolbarBlurEffect::effectForAppearance(UIUserInterfaceStyle style) {
  // Any style but dark, unspecified included, takes the values for light.
  const bool isDark = style == UIUserInterfaceStyle::dark;
  return UIVisualEffect::combining({UIBlurEffect::withRadius(30), UIColorEffect::saturating(isDark ? 1 : 2),
                                    UIVisualEffect::compositing(UIColor::systemBackground(), isDark ? 0 : 5, 0.88)});
}

}
