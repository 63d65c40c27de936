/*
 * Measures and lays out the small text of a section in one footnote font, with distances tied to
 * that font. The static size() has no view to ask, so it repeats the arithmetic of
 * layoutSubviews(): both count from the top margin down to the first baseline, and a change to one
 * needs the same change in the other. The display type decides whether a tap on the label reaches
 * the stored block.
 */
#include "CorvinaStoreUI/Account/AccountSectionSupplementaryView.h"

#include <utility>

#include "AppFamily/KestrelUI/TextMeasurable.h"
#include "CorvinaStoreUI/Text/Dimension.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Graphics/AttributedString.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

FontUseCase sectionTextFont() { return IdiomSpecificFontUseCase::footnoteTextStyle(); }
CGFloat sectionTextLength(CGFloat length, const UITraitCollection& traits) {
  return Dimension{length, sectionTextFont()}.value(traits);
}
CGFloat sectionTextBaseline(const UITraitCollection& traits) { return sectionTextLength(20, traits); }

}

CGSize AccountSectionSupplementaryView::size(CGSize fitting, const UIEdgeInsets& layoutMargins,
                                             const std::optional<std::string>& text, DisplayType displayType,
                                             const UITraitCollection& traits) {
  const auto margins = layoutMargins.top + layoutMargins.bottom;
  // A spacer ignores a text it is given. An empty string still counts as text and is measured
  // below.
  if (displayType == DisplayType::spacer || !text) return {fitting.width, margins};
  const CGSize room{fitting.width - layoutMargins.left - layoutMargins.right, fitting.height - margins};
  const auto measured = measure(*text, sectionTextFont().font(traits), room, 0, traits);
  const auto below = sectionTextLength(displayType == DisplayType::header ? 8 : 3, traits);
  // The top of the text lies firstBaseline above its baseline. With margins of 10 and 10, a
  // baseline at 20, firstBaseline 12, height 32 and 3 below, this gives 20 + 20 - 12 + 32 + 3 =
  // 63.
  return {fitting.width, margins + sectionTextBaseline(traits) - measured.firstBaseline + measured.height + below};
}

void AccountSectionSupplementaryView::init(CGRect frame) {
  UICollectionViewTableHeaderFooterView::init(frame);
  titleLabel_ = make<DynamicTypeLabel>(sectionTextFont(), 0);
  titleLabel_->setTextColor(UIColor::secondaryLabel());
  // A label ignores touches by default, and the recognizer would get none.
  titleLabel_->setUserInteractionEnabled(true);
  titleLabel_->setHasFingerReach(true);
  tapGestureRecognizer_ =
      make<UITapGestureRecognizer>(TargetAction(this, &AccountSectionSupplementaryView::buttonTapped));
  titleLabel_->addGestureRecognizer(tapGestureRecognizer_);
  contentView()->addSubview(titleLabel_);
  // Uses both the label and the recognizer, so it comes after them.
  setDisplayType(DisplayType::footerText);
}

void AccountSectionSupplementaryView::setText(std::optional<std::string> text) {
  titleLabel_->setText(std::move(text));
  setNeedsLayout();
}
void AccountSectionSupplementaryView::setCentered(bool isCentered) {
  titleLabel_->setTextAlignment(isCentered ? NSTextAlignment::center : NSTextAlignment::natural);
}
// Writes all three properties whatever the type, so a view reused after being a link is plain
// again.
void AccountSectionSupplementaryView::setDisplayType(DisplayType displayType) {
  const bool isLink = displayType == DisplayType::footerLink;
  tapGestureRecognizer_->setEnabled(isLink);
  titleLabel_->setTextColorFollowsTintColor(isLink);
  titleLabel_->setAccessibilityTraits(isLink ? UIAccessibilityTraits::button : UIAccessibilityTraits::none);
}

void AccountSectionSupplementaryView::buttonTapped() {
  // The copy keeps the block alive if running it replaces buttonAction_. Without a block a tap
  // does nothing.
  if (const auto action = buttonAction_) action();
}

void AccountSectionSupplementaryView::layoutSubviews() {
  UICollectionViewTableHeaderFooterView::layoutSubviews();
  const auto area = bounds().inset(layoutMargins());
  const auto height = titleLabel_->sizeThatFits(area.size).height;
  const auto baseline = area.minY() + sectionTextBaseline(traitCollection());
  // With the numbers of the example in size(), the label starts at 10 + 20 - 12 = 18, and 18 + 32
  // + 3 + 10 is 63 again.
  titleLabel_->setFrame({area.minX(), baseline - titleLabel_->firstBaselineFromTop(), area.width(), height});
}

}
