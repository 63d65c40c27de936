/*
 * Shows a title and a chevron side by side in a stack view that fills the control, and runs an
 * Action on touch up inside. setAction switches everything that depends on having an action:
 * title, chevron, touches and accessibility traits. The chevron is drawn to match the title's
 * font, so it is made again when the font use case or the traits change.
 */
#include "CorvinaStoreUI/Controls/ChevronButton.h"

#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Actions/Action.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Layout/UIStackView.h"
#include "Platform/UIKit/UIImageView.h"

namespace CorvinaKit::CorvinaStoreUI {

constexpr CGFloat topBottomMargin = 6;

void ChevronButton::init(CGRect frame) {
  // The subviews are made before UIControl::init, so that an override called from there finds
  // them.
  titleLabel_ = make<DynamicTypeLabel>(CGRect{});
  stackView_ = make<UIStackView>(UIStackView::Axis::horizontal, UIStackView::Alignment::fill, 4);
  imageView_ = make<UIImageView>(CGRect{});
  UIControl::init(frame);
  setHasFingerReach(true);
  // Otherwise the stack view would be hit in place of the control, which fills the same area.
  stackView_->setUserInteractionEnabled(false);
  stackView_->setLayoutMarginsRelativeArrangement(true);
  stackView_->setInsetsLayoutMarginsFromSafeArea(false);
  titleLabel_->setContentCompressionResistancePriority(1000, UIAxis::vertical);
  imageView_->setContentCompressionResistancePriority(1000, UIAxis::horizontal);
  imageView_->setContentMode(ContentMode::center);
  imageView_->setHidden(true);
  addArrangedSubviews(*stackView_, {titleLabel_, imageView_});
  constrainFullSizeSubview(*this, stackView_);
  setUsesTopBottomMargin(true);
  setAccessibilityElement(true);
}

std::optional<std::string> ChevronButton::title() const { return titleLabel_->text(); }
void ChevronButton::setTitle(std::optional<std::string> title) { titleLabel_->setText(std::move(title)); }

const std::optional<FontUseCase>& ChevronButton::fontUseCase() const { return titleLabel_->fontUseCase(); }
void ChevronButton::setFontUseCase(std::optional<FontUseCase> useCase) {
  titleLabel_->setFontUseCase(std::move(useCase));
  makeChevron();
}
void ChevronButton::makeChevron() {
  // Without a use case there is no font to match, so a chevron made earlier stays as it is.
  if (!fontUseCase()) return;
  const auto font = fontUseCase()->font(traitCollection());
  imageView_->setImage(
      UIImage::systemNamed("chevron.forward", UIImageSymbolConfiguration::withFont(font, UIImageSymbolScale::small)));
}
void ChevronButton::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UIControl::traitCollectionDidChange(previous);
  makeChevron();
}

void ChevronButton::setUsesTopBottomMargin(bool uses) {
  usesTopBottomMargin_ = uses;
  const auto margin = uses ? topBottomMargin : 0;
  stackView_->setLayoutMargins({margin, 0, margin, 0});
}
void ChevronButton::setAdjustsFontSizeToFitWidth(bool adjusts) { titleLabel_->setAdjustsFontSizeToFitWidth(adjusts); }

void ChevronButton::setAction(const Ref<Action>& action) {
  // Must come before addAction, or a second call would leave the earlier action running on the
  // same touch.
  removeTarget(nullptr, Event::touchUpInside);
  setTitle(action ? action->title() : std::nullopt);
  imageView_->setHidden(!action);
  setUserInteractionEnabled(action != nullptr);
  setAccessibilityTraits(action ? UIAccessibilityTraits::button : UIAccessibilityTraits::none);
  if (action) addAction(action->createUIAction({}), Event::touchUpInside);
}

void ChevronButton::setTintColor(Ref<UIColor> color) {
  UIControl::setTintColor(std::move(color));
  // The colour is read back from the control, since the argument has been moved from by now.
  titleLabel_->setTextColor(tintColor());
}
void ChevronButton::setHighlighted(bool isHighlighted) {
  UIControl::setHighlighted(isHighlighted);
  stackView_->setAlpha(isHighlighted ? 0.5 : 1);
}

// Neighbours aligned by baseline follow the text, not the margins or the chevron.
Ref<UIView> ChevronButton::viewForFirstBaselineLayout() { return titleLabel_; }
Ref<UIView> ChevronButton::viewForLastBaselineLayout() { return titleLabel_; }

}
