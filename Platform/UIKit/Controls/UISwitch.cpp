/*
 * Shows an on/off state as a knob that slides along a coloured track. A touch lifted inside the
 * control flips the state through setOn and then sends valueChanged, while a call to setOn from
 * code sends nothing. Position, colours and dimming are all derived from the state in
 * layoutSubviews, so a change needs a layout to be seen.
 */
#include "Platform/UIKit/Controls/UISwitch.h"

#include <utility>

#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UITouch.h"
#include "Platform/UIKit/Layers/CALayer.h"

namespace CorvinaKit {

namespace {
constexpr CGFloat knobGap = 2, knobSize = UISwitch::size.height - 2 * knobGap, stretch = 4;
constexpr double switchDuration = 0.2;
}

void UISwitch::init(CGRect frame) {
  // An empty frame keeps its origin but gets the standard size.
  UIControl::init(frame.isEmpty() ? CGRect(frame.origin, size) : frame);
  track_ = make<UIView>();
  track_->setUserInteractionEnabled(false);
  track_->setCornerRadius(size.height / 2);
  addSubview(track_);
  knob_ = make<UIView>();
  knob_->setBackgroundColor(UIColor::white());
  knob_->setCornerRadius(knobSize / 2);
  auto layer = knob_->layer();
  layer->setShadowColor(UIColor::black());
  layer->setShadowOpacity(0.2);
  layer->setShadowOffset({0, 2});
  track_->addSubview(knob_);
  setAccessibilityElement(true);
  setAccessibilityTraits(UIAccessibilityTraits::button);
}

bool UISwitch::isOn() const { return isOn_; }
void UISwitch::setOn(bool on, bool animated) {
  // The new value is stored first; if it equals the old one, no layout or animation follows.
  if (std::exchange(isOn_, on) == on) return;
  setNeedsLayout();
  // Laying out within the animation is what makes the knob slide; without a window the change
  // waits for the next layout.
  if (animated && window()) animate(switchDuration, [this] { layoutIfNeeded(); });
}

void UISwitch::endTracking(UITouch* touch, UIEvent* event) {
  if (!touch || !pointInside(touch->location(this), event)) return;
  setOn(!isOn_, true);
  sendActions(Event::valueChanged);
}

CGSize UISwitch::sizeThatFits(CGSize) const { return size; }
CGSize UISwitch::intrinsicContentSize() const { return size; }

void UISwitch::layoutSubviews() {
  UIControl::layoutSubviews();
  // The track keeps its standard size and sits in the middle, even if the control is given a
  // larger frame.
  track_->setBounds({{}, size});
  track_->setCenter({bounds().midX(), bounds().midY()});
  track_->setBackgroundColor(isOn_ ? UIColor::tintColor() : UIColor::systemFill());
  track_->setAlpha(isEnabled() ? 1 : contentDisabledAlpha);
  auto width = knobSize + (isHighlighted() ? stretch : 0);
  // A pressed knob is 4 wider. When on, its start moves back by the same 4, so it grows inwards
  // and keeps its gap to the end.
  knob_->setFrame(leadingRect({isOn_ ? size.width - knobGap - width : knobGap, knobGap, width, knobSize}, *track_));
}

std::optional<std::string> UISwitch::accessibilityValue() const { return isOn_ ? "1" : "0"; }

}
