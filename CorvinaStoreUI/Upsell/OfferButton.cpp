/*
 * Draws one button in several looks by handing its shared layers and views to a configuration
 * object, and swaps that object when the presenter asks for another look. The show methods with
 * something to display build a new configuration and pass it to install, which takes the old one
 * off, puts the new one on and animates the layout. Layout, size and highlighting are then
 * answered by the current configuration. Trait and window changes apply it a second time, so apply
 * has to bear repetition.
 */
#include "CorvinaStoreUI/Upsell/OfferButton.h"

#include <algorithm>
#include <typeinfo>
#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Foundation/Error.h"
#include "Platform/UIKit/Layers/CAShapeLayer.h"
#include "Platform/UIKit/UIImageView.h"

namespace CorvinaKit::CorvinaStoreUI {

void OfferButton::init(CGRect frame) {
  // The parts and an empty configuration exist before UIControl::init, because the overrides below
  // use configuration_ without a null check and must find one whenever they are called.
  parts_ = {make<CAShapeLayer>(), make<CAShapeLayer>(),
            make<DynamicTypeLabel>(IdiomSpecificFontUseCase::offerButton(), 1), make<UIImageView>()};
  configuration_ = make<OfferButtonConfiguration>();
  UIControl::init(frame);
  parts_.label->setTextAlignment(NSTextAlignment::center);
  parts_.imageView->setContentMode(ContentMode::center);
  // The shapes go in before the label and image view, which keeps them behind the title.
  for (const auto& shape : {parts_.outlineShape, parts_.effectShape}) layer()->addSublayer(shape);
  addSubviews(*this, {parts_.label, parts_.imageView});
  resetParts();
}

// The outline's path is left alone on purpose: the next look morphs from it. Stroke ends are reset
// because a title or a progress ring does not set all of them and would inherit the gap of the
// loading ring.
void OfferButton::resetParts() {
  for (const auto& shape : {parts_.outlineShape, parts_.effectShape}) {
    shape->setHidden(false);
    shape->setFillColor(nullptr);
    shape->setStrokeStart(0);
    shape->setStrokeEnd(1);
  }
  for (const auto& view : std::initializer_list<Ref<UIView>>{parts_.label, parts_.imageView}) {
    view->setHidden(false);
    view->setFrame(bounds());  // what comes into sight comes from the middle
  }
}

// Looks of one kind go over into each other.
void OfferButton::install(Ref<OfferButtonConfiguration> configuration) {
  // Held in a local, the old look lives on until its type and size have been compared below.
  const auto old = std::exchange(configuration_, std::move(configuration));
  // Has to come before apply: two loading looks use the same animation key on the same layer, so a
  // later unapply could take away the new rotation.
  old->unapply(parts_);
  const auto &before = *old, &now = *configuration_;
  // Compares dynamic types. "Get" to "Subscribe" keeps the parts as they stand, while a title to a
  // ring starts from clean parts.
  if (typeid(before) != typeid(now)) resetParts();
  configuration_->apply(parts_);
  // These are the sizes before the button's minimum is applied. Progress to loading is 24 by 24
  // both times, so the surroundings need no new measuring.
  const bool hasOtherSize = old->intrinsicContentSize() != configuration_->intrinsicContentSize();
  UIView::animate(0.3, [&] {
    auto container = layoutDelegate_.lock();
    if (!container) container = superview();
    if (hasOtherSize) {
      invalidateIntrinsicContentSize();
      if (container) container->setNeedsLayout();
    }
    setNeedsLayout();
    layoutIfNeeded();
    if (container) container->layoutIfNeeded();
  });
}

void OfferButton::show(const std::string& text, Theme theme) {
  setSelected(false);
  install(make<TextConfiguration>(text, TextConfiguration::theme(theme)));
}
// NaN and negative values fail the comparison and become 0, and 7 becomes 1, so the configuration
// gets a value from 0 to 1.
void OfferButton::showProgress(double fraction) {
  install(make<ProgressConfiguration>(fraction > 0 ? std::min(fraction, 1.0) : 0));
  setSelected(false);
}
void OfferButton::showRedownload() { install(make<RedownloadConfiguration>()); }
void OfferButton::showLoading() { install(make<IndeterminateProgressConfiguration>()); }
// The current look stays; an error merely ends the selected state.
void OfferButton::show(Ref<Error>) { setSelected(false); }

void OfferButton::addButtonTapped(TargetAction action) { addTarget(std::move(action), Event::touchUpInside); }
void OfferButton::removeAllActions(const Object* target) { removeTarget(target, Event::touchUpInside); }
void OfferButton::perform(Ref<Action> action, Any sender) { runAction(std::move(action), std::move(sender), *this); }

void OfferButton::setHighlighted(bool isHighlighted) {
  UIControl::setHighlighted(isHighlighted);
  // Done at once rather than in the next layout pass, since a title's colours are chosen in its
  // layout.
  configuration_->layout(parts_, bounds(), isHighlighted);
}

void OfferButton::layoutSubviews() {
  UIControl::layoutSubviews();
  configuration_->layout(parts_, bounds(), isHighlighted());
}

// A 24 by 24 ring still reports 74 by 28, while a 104 by 30 title keeps its own size.
CGSize OfferButton::intrinsicContentSize() const {
  const auto size = configuration_->intrinsicContentSize();
  return {std::max(size.width, 74.0), std::max(size.height, 28.0)};
}

void OfferButton::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UIControl::traitCollectionDidChange(previous);
  // A title's capsule is built from its measured text, so a new text size needs a new path as well
  // as a new layout.
  configuration_->apply(parts_);
  invalidateIntrinsicContentSize();
  setNeedsLayout();
}

// Also called on leaving a window, when window() is null and nothing is applied. On return, apply
// starts the loading ring's rotation again.
void OfferButton::didMoveToWindow() {
  UIControl::didMoveToWindow();
  if (window()) configuration_->apply(parts_);  // animations end where nobody sees them
}

}
