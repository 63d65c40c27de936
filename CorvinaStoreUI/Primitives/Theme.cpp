/*
 * Hands out the interface's colours. Those with values of their own are made at the first request
 * and then kept for the life of the process, while system colours are asked for anew at each call.
 * Several functions only pass on another one's colour, so a change to the tint or a text colour
 * also reaches those built on it.
 */
#include "CorvinaStoreUI/Primitives/Theme.h"

#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// Each lambda has its own type and so its own instance of this template with its own static, which
// is why two colours never share a slot. The lambda can't capture, because it is a template
// argument. The object is never destroyed, so a colour can still be asked for while the process
// ends. A maker may call other kept colours, but must not come back to itself, since its static
// would still be under construction.
template <auto make> Ref<UIColor> kept() {
  static const auto& color = *new auto(make());
  return color;
}

}

Ref<UIColor> Theme::corvinaPurpleColor() {
  // Dividing by 255.0 rather than 255 matters: between whole numbers 114 / 255 would be 0.
  return kept<[] { return UIColor::rgb(114 / 255.0, 36 / 255.0, 216 / 255.0); }>();
}
Ref<UIColor> Theme::corvinaLightPurpleColor() {
  return kept<[] { return UIColor::rgb(156 / 255.0, 90 / 255.0, 242 / 255.0); }>();
}
Ref<UIColor> Theme::appTintColor() {
  // Makes and keeps both purples on the way, if nobody has asked for them yet.
  return kept<[] { return UIColor::dynamic(corvinaPurpleColor(), corvinaLightPurpleColor()); }>();
}
Ref<UIColor> Theme::sidebarIconTintColor() { return appTintColor(); }
Ref<UIColor> Theme::backgroundColor() { return UIColor::systemBackground(); }
Ref<UIColor> Theme::contentBackgroundColor() { return UIColor::systemBackground(); }
Ref<UIColor> Theme::splitDividerColor() {
  return kept<[] { return UIColor::dynamic(UIColor::white(0.85, 1), UIColor::black()); }>();
}

Ref<UIColor> Theme::cardRimLightBorderColor() {
  // The first of the pair is clear, so the rim shows only where the second one applies; the dark
  // rim below does the same.
  return kept<[] { return UIColor::dynamic(UIColor::clear(), UIColor::white(1, 0.3)); }>();
}
Ref<UIColor> Theme::cardRimDarkBorderColor() {
  return kept<[] { return UIColor::dynamic(UIColor::clear(), UIColor::black()); }>();
}

Ref<UIColor> Theme::secondaryBackgroundColor() { return UIColor::secondarySystemBackground(); }
Ref<UIColor> Theme::alternateBackgroundColor() { return UIColor::secondarySystemBackground(); }
Ref<UIColor> Theme::lockupBackgroundColor() {
  return kept<[] {
    return UIColor::dynamic(UIColor::rgb(0.8508875, 0.851034, 0.8508782),
                            UIColor::rgb(0.17254902, 0.17254902, 0.18039216));
  }>();
}
Ref<UIColor> Theme::pillBackgroundColor() { return UIColor::quaternarySystemFill(); }
// Follows the alternate background, so changing that one changes these buttons too.
Ref<UIColor> Theme::blurIconButtonBackgroundColor() { return alternateBackgroundColor(); }

Ref<UIColor> Theme::primaryTextColor() { return UIColor::label(); }
Ref<UIColor> Theme::secondaryTextColor() { return UIColor::secondaryLabel(); }
Ref<UIColor> Theme::blendedSecondaryTextColor() {
  // Black and white at 60 percent let the background through, unlike a fixed grey.
  return kept<[] { return UIColor::dynamic(UIColor::white(0, 0.6), UIColor::white(1, 0.6)); }>();
}
Ref<UIColor> Theme::subtitleColor() { return UIColor::secondaryLabel(); }
Ref<UIColor> Theme::faintTextColor() { return UIColor::quaternaryLabel(); }
Ref<UIColor> Theme::episodeTitleColor() { return primaryTextColor(); }
Ref<UIColor> Theme::episodeCaptionColor() { return secondaryTextColor(); }
Ref<UIColor> Theme::episodeSummaryColor() { return secondaryTextColor(); }

Ref<UIColor> Theme::tintedPlatterColor() {
  return kept<[] {
    // Takes the tint at 6 and at 12 percent, so a new tint colour carries over without a change
    // here.
    return UIColor::dynamic(appTintColor()->withAlphaComponent(0.06), appTintColor()->withAlphaComponent(0.12));
  }>();
}
Ref<UIColor> Theme::accessoryTintColor() { return UIColor::tertiaryLabel(); }
Ref<UIColor> Theme::pageButtonTintColor() { return UIColor::quaternaryLabel(); }
Ref<UIColor> Theme::progressTrackColor() {
  // A single value, not a pair, so it doesn't vary with the appearance; the two offer button
  // colours below are the same in this.
  return kept<[] { return UIColor::rgb(0.89804, 0.89804, 0.89804); }>();
}
Ref<UIColor> Theme::offerButtonBackgroundColor() {
  return kept<[] { return UIColor::rgb(0.94118, 0.94118, 0.96863); }>();
}
Ref<UIColor> Theme::offerButtonTintColor() {
  return kept<[] { return UIColor::rgb(0.0027767895, 0.48351187, 1); }>();
}

}
