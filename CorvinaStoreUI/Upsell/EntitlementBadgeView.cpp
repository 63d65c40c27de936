/*
 * Builds a light strip of fixed height with a centred label on blur and vibrancy, and picks
 * effects to suit the colour beneath. init starts with the standard pair; effectsOver only returns
 * a pair, so its caller has to apply it.
 */
#include "CorvinaStoreUI/Upsell/EntitlementBadgeView.h"

#include "AppFamily/MercatorKit/Base/Text.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/UIVisualEffect.h"

namespace CorvinaKit::CorvinaStoreUI {

// The vibrancy is made from this very blur, so the two belong together and shouldn't be mixed with
// those of another call.
static EntitlementBadgeView::Effects badgeEffects(UIBlurEffectStyle style, UIVibrancyEffectStyle vibrancy) {
  const auto blur = make<UIBlurEffect>(style);
  return {blur, make<UIVibrancyEffect>(blur, vibrancy)};
}

static EntitlementBadgeView::Effects standardBadgeEffects() {
  return badgeEffects(UIBlurEffectStyle::systemMaterialLight, UIVibrancyEffectStyle::secondaryLabel);
}

EntitlementBadgeView::Effects EntitlementBadgeView::effectsOver(const Ref<UIColor>& background) {
  constexpr CGFloat darkest = 0.25;  // below that, the usual material is a pale stripe
  // No background counts as a dark one. Brightness is that of HSB, the largest of the three
  // components, so a pure blue has 1 and gets the standard pair.
  if (background && background->cgColor().hsb().brightness >= darkest) return standardBadgeEffects();
  return badgeEffects(UIBlurEffectStyle::systemUltraThinMaterialLight, UIVibrancyEffectStyle::label);
}

void EntitlementBadgeView::init() {
  const auto label = make<UILabel>();
  const auto effects = standardBadgeEffects();
  VisualEffectContainerView::init(label, makeBlurAndVibrancyViews(effects.blur, effects.vibrancy));
  setInterfaceStyleBehavior(UIUserInterfaceStyle::light);  // as its materials are
  setMaximumContentSizeCategory(UIContentSizeCategory::accessibilityLarge);  // larger texts are higher than the strip
  label->setAdjustsFontForContentSizeCategory(true);
  label->setFont(UIFontMetrics().scaledFont(UIFont::systemFont(11, UIFontWeight::semibold, UIFontDesign::compact)));
  label->setAdjustsFontSizeToFitWidth(true);
  label->setText(localizedString("SUBSCRIBER_EDITION_BADGE"));
  label->setTextAlignment(NSTextAlignment::center);
  setTranslatesAutoresizingMaskIntoConstraints(false);
  heightAnchor().constraintEqualToConstant(height)->setActive(true);
}

}
