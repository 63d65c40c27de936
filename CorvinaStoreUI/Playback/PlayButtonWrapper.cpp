/*
 * Hosts a PlayButton in a view that is larger than it by the hit test insets, so that touches in
 * the margin reach the button. makeUIView builds the pair, and updateUIView passes theme, data and
 * insets on to it. Both views hold the same insets: the wrapper takes its size and layout from
 * them, while the button decides with them which points are its own.
 */
#include "CorvinaStoreUI/Playback/PlayButtonWrapper.h"

#include <algorithm>
#include <utility>

namespace CorvinaKit::CorvinaStoreUI {

void LeadingTopBottomWrapper::init(Ref<PlayButton> button) {
  button_ = std::move(button);
  UIView::init(CGRect(0, 0, 100, 100));
  addSubview(button_);
}

void LeadingTopBottomWrapper::setHitTestDirectionalInsets(NSDirectionalEdgeInsets insets) {
  // Updates that bring the same insets end here and cause no new layout.
  if (insets == hitTestDirectionalInsets()) return;
  UIView::setHitTestDirectionalInsets(insets);
  button_->setHitTestDirectionalInsets(insets);
  setNeedsLayout();
  invalidateIntrinsicContentSize();
}

bool LeadingTopBottomWrapper::pointInside(CGPoint point, UIEvent* event) const {
  return button_->pointInside(convertTo(point, button_.get()), event);
}

CGSize LeadingTopBottomWrapper::intrinsicContentSize() const {
  const auto size = button_->intrinsicContentSize();
  const auto insets = hitTestDirectionalInsets();
  // Negative insets enlarge the size: a button 60 wide with -10 leading and -40 trailing makes the
  // wrapper 110 wide.
  return {size.width - insets.leading - insets.trailing, size.height - insets.top - insets.bottom};
}

void LeadingTopBottomWrapper::layoutSubviews() {
  UIView::layoutSubviews();
  const auto [top, leading, bottom, trailing] = hitTestDirectionalInsets();
  // Takes the margins off again: 110 - 10 - 40 leaves 60. A narrower wrapper narrows the button
  // too, but not below 0.
  const auto room = std::max<CGFloat>(bounds().width() + leading + trailing, 0);
  button_->setFrame(leadingRect({-leading, -top, std::min(button_->intrinsicContentSize().width, room),
                                 std::max<CGFloat>(bounds().height() + top + bottom, 0)},
                                *this));
}

void LeadingTopBottomWrapper::subviewDidInvalidateIntrinsicContentSize(UIView& subview) {
  setNeedsLayout();  // the wrapper itself may keep its size
  UIView::subviewDidInvalidateIntrinsicContentSize(subview);
}

Ref<LeadingTopBottomWrapper> PlayButtonWrapper::makeUIView() const {
  const auto button = make<PlayButton>(data, theme, graph);
  // What combines its content into one element takes over the actions of the elements inside.
  button->setAccessibilityCustomActionsBlock(
      weakly(button.get(), [](PlayButton& self) -> std::vector<UIAccessibilityCustomAction> {
        // Read when the actions are asked for, so the action is named after the label of that
        // moment.
        const auto label = self.accessibilityLabel();
        if (!label) return {};
        return {{*label, weakly(&self, [](PlayButton& button) {
                   button.trigger();
                   return true;
                 })}};
      }));
  const auto wrapper = make<LeadingTopBottomWrapper>(button);
  wrapper->setContentHuggingPriority(750, UIAxis::vertical);
  wrapper->setContentHuggingPriority(250, UIAxis::horizontal);
  wrapper->setContentCompressionResistancePriority(250, UIAxis::horizontal);
  return wrapper;
}

void PlayButtonWrapper::updateUIView(LeadingTopBottomWrapper& wrapper) const {
  wrapper.view()->setTheme(theme);
  wrapper.view()->setData(data);
  // No insets count as zero, so that none stay from an earlier update.
  wrapper.setHitTestDirectionalInsets(hitTestInsets.value_or(NSDirectionalEdgeInsets()));
}

}
