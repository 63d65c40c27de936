/*
 * Builds a selectable card from a plan's callout, title and subtitle, stacked and centred. The
 * plan is stored first, since the texts, the enabled state and the accessibility values are read
 * from it. The callout and name labels are kept because the surrounding list later asks for
 * leastWidth to decide how many cards fit in a row, and then tells the card whether its name may
 * wrap. Selection shows in the border and in the accessibility traits.
 */
#include "CorvinaStoreUI/Upsell/UpsellSubscriptionPlanButton.h"

#include <algorithm>
#include <utility>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Actions/LibraryActions.h"
#include "AppFamily/MercatorKit/Models/UpsellSubscriptionPlan.h"
#include "CorvinaStoreUI/Primitives/CardCorners.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Layout/UIStackView.h"

namespace CorvinaKit::CorvinaStoreUI {

// Used both to build the labels and in leastWidth; the two must agree, or cards get rows in which
// their names are cut off.
static constexpr CGFloat besidePlanTexts = 8, smallestOfPlanNames = 0.65;

static Ref<DynamicTypeLabel> planLabel(const std::optional<std::string>& text, int lines, const FontUseCase& font,
                                       const Ref<UIColor>& color) {
  const auto label = make<DynamicTypeLabel>(font, lines);
  label->setText(text);
  label->setTextColor(color);
  label->setTextAlignment(NSTextAlignment::center);
  label->setAdjustsFontSizeToFitWidth(true);
  label->setMinimumScaleFactor(lines == 1 ? smallestOfPlanNames : 0.8);
  // Required, so a lack of height makes the card grow or the list scroll instead of squeezing the
  // text.
  label->setContentCompressionResistancePriority(1000, UIAxis::vertical);
  return label;
}

void UpsellSubscriptionPlanButton::init(Ref<UpsellSubscriptionPlan> subscriptionPlan) {
  subscriptionPlan_ = std::move(subscriptionPlan);
  UIControl::init();
  setBackgroundColor(UIColor::systemBackground());
  setCornerRadius(CardCorners::plan);
  addTexts();
  // Draws the thin border of an unselected card, which would otherwise be missing until the first
  // selection.
  setSelected(false);
  const auto& action = subscriptionPlan_->offerAction();
  // A plan without an offer action stays visible but dimmed, and can't be tapped. preferredPlan
  // passes over such plans too.
  setEnabled(action != nullptr);
  setAlpha(action ? 1 : contentDisabledAlpha);
  const auto& subtitle = subscriptionPlan_->subtitle();
  // The card is read out as one element, so the texts of its labels have to be put together here:
  // title and subtitle form the label, the callout the value.
  setAccessibilityElement(true);
  setAccessibilityLabel(subscriptionPlan_->title() + (subtitle ? ", " + *subtitle : ""));
  setAccessibilityValue(subscriptionPlan_->callout());
  // Whatever lacks this word in its parameters gets the annual identifier, a plan without an
  // action included.
  const bool isMonthly = action && action->buyParams().find("MONTHLY") != std::string::npos;
  setAccessibilityIdentifier("corvina.upsellInfo.upsellSubscriptionPlanButton." +
                             std::string(isMonthly ? "monthly" : "annual"));
}

// With prices below, the titles of plans stand in one line, whatever the callouts and the lengths of the prices.
void UpsellSubscriptionPlanButton::addTexts() {
  using Case = IdiomSpecificFontUseCase;
  const auto& plan = *subscriptionPlan_;
  const auto texts = make<UIStackView>(UIStackView::Axis::vertical, UIStackView::Alignment::center, 3);
  texts->setUserInteractionEnabled(false);
  // The blank holds the place of a missing callout, so that a name above a price isn't higher than
  // its neighbours'. The label is made even when it isn't added to the stack, because leastWidth
  // reads it.
  calloutLabel_ = planLabel(plan.callout().value_or(" "), 1, FontUseCase(Case::footnoteEmph(), Case::caption2Emph()),
                            Theme::appTintColor());
  nameLabel_ = planLabel(plan.title(), 1, Case::bodyEmph(), UIColor::label());
  if (plan.callout() || plan.subtitle()) texts->addArrangedSubview(calloutLabel_);
  texts->addArrangedSubview(nameLabel_);
  if (plan.subtitle()) {
    const FontUseCase onMac =
        Case{IdiomSpecificPreferredFontDerivative{UIFontTextStyle::footnote, UIFontWeight::medium}};
    texts->addArrangedSubview(
        planLabel(plan.subtitle(), 0, FontUseCase(onMac, Case::caption1()), UIColor::secondaryLabel()));
  }
  addConstrainedSubviews(*this, {texts});
  const auto vertical = Platform::preferred(9.0, 8.0);
  // Cards with a subtitle hang their texts from the top, so names line up across a row; a card
  // without one centres them. The two inequalities let the card grow beyond its minimum height
  // when the text is large.
  NSLayoutConstraint::activate(
      {texts->leadingAnchor().constraintEqualTo(leadingAnchor(), besidePlanTexts),
       texts->trailingAnchor().constraintEqualTo(trailingAnchor(), -besidePlanTexts),
       plan.subtitle() ? texts->topAnchor().constraintEqualTo(topAnchor(), vertical)
                       : texts->centerYAnchor().constraintEqualTo(centerYAnchor()),
       texts->topAnchor().constraintGreaterThanOrEqualTo(topAnchor(), vertical),
       texts->bottomAnchor().constraintLessThanOrEqualTo(bottomAnchor(), -vertical),
       heightAnchor().constraintGreaterThanOrEqualToConstant(Platform::preferred(70.0, 54.0))});
}

// Counts the texts at their smallest permitted scale, plus the space beside them and a point to
// spare: a name 200 points wide needs 0.65 * 200 + 2 * 8 + 1 = 147.
CGFloat UpsellSubscriptionPlanButton::leastWidth() const {
  const auto text = std::max(calloutLabel_->intrinsicContentSize().width, nameLabel_->intrinsicContentSize().width);
  return smallestOfPlanNames * text + 2 * besidePlanTexts + 1;
}

void UpsellSubscriptionPlanButton::setNameWraps(bool wraps) { nameLabel_->setNumberOfLines(wraps ? 3 : 1); }

void UpsellSubscriptionPlanButton::setSelected(bool isSelected) {
  UIControl::setSelected(isSelected);
  static const auto& plainBorder = *new auto(UIColor::dynamic(UIColor::white(0, 0.08), UIColor::white(1, 0.1)));
  layer()->setBorderWidth(isSelected ? 3 : 1);
  layer()->setBorderColor(isSelected ? Theme::appTintColor() : plainBorder);
}

std::uint32_t UpsellSubscriptionPlanButton::accessibilityTraits() const {
  return UIAccessibilityTraits::button | (isSelected() ? UIAccessibilityTraits::selected : 0);
}

}
