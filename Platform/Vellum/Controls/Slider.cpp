/*
 * Shows a slider as a hosted control that converts between positions, shares from 0 to 1 and
 * values in a range. Touches and setShare() both end in moveTo(), which rounds, limits and
 * reports. Values from the binding arrive through updateUIView() and setValue(), which only
 * redraws, so an update from outside never comes back as a drag.
 */
#include "Platform/Vellum/Controls/Slider.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Platform/Foundation/Format.h"
#include "Platform/Foundation/SystemText.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGPath.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Accessibility/AdjustableControl.h"
#include "Platform/UIKit/Controls/UIControl.h"
#include "Platform/UIKit/Controls/UITouch.h"

namespace CorvinaKit::Vellum {

namespace {

// The height is also the knob's diameter, so its centre stays half of it away from either end.
constexpr CGFloat height = 28, trackHeight = 4;

class SliderControl : public UIControl, public AdjustableControl {
 public:
  ClosedRange<double> range{0, 1};
  double step = 0;
  std::function<void(double)> dragged;

  void setValue(double value) {
    if (value == value_) return;
    value_ = value;
    setNeedsDisplay();
  }

  bool beginTracking(UITouch& touch, UIEvent* event) override { return continueTracking(touch, event); }
  bool continueTracking(UITouch& touch, UIEvent*) override {
    // At least 1, as it is divided by: a control no wider than its knob would otherwise give 0.
    auto way = std::max(1.0, bounds().width() - height);
    auto share = std::clamp((touch.location(this).x - height / 2) / way, 0.0, 1.0);
    // Mirrored as in draw(), so the knob stays under the finger.
    if (isRightToLeft()) share = 1 - share;
    moveTo(range.lowerBound + share * (range.upperBound - range.lowerBound));
    return true;
  }

  std::optional<std::string> accessibilityLabel() const override { return systemText("Slider"); }
  std::optional<std::string> accessibilityValue() const override { return localizedFormatted("%.2lf", value_); }
  double share() const override {
    const auto length = range.upperBound - range.lowerBound;
    // A range without length has no share to compute, so 0 avoids dividing by zero.
    return length > 0 ? std::clamp((value_ - range.lowerBound) / length, 0.0, 1.0) : 0;
  }
  void setShare(double share) override { moveTo(range.lowerBound + share * (range.upperBound - range.lowerBound)); }
  double stepOfKeys() const override {
    const auto length = range.upperBound - range.lowerBound;
    // Expressed as a share: a step of 0.25 in 0.5 to 2 is 0.25 / 1.5, a sixth of the way.
    return step > 0 && length > 0 ? step / length : AdjustableControl::stepOfKeys();
  }

  // Larger than the bounds, as the shadow is blurred and shifted beyond the knob.
  CGRect drawnArea() const override {  // the knob's shadow
    constexpr CGFloat reach = 6;
    return bounds().insetBy(-reach, -reach);
  }
  void draw(CGRect) override {
    auto* context = UIGraphicsGetCurrentContext();
    if (!context) return;
    auto way = std::max(0.0, bounds().width() - height);
    // With a width of 328 and a share of 0.5 the knob's centre lies at 14 + 300 * 0.5 = 164.
    auto knob = height / 2 + way * (isRightToLeft() ? 1 - share() : share()), middle = bounds().midY();
    auto track = [&](CGFloat from, CGFloat to, const Ref<UIColor>& color) {
      context->setFillColor(color->cgColor());
      context->fill(
          CGPath::roundedRect(CGRect(from, middle - trackHeight / 2, to - from, trackHeight), trackHeight / 2));
    };
    const CGFloat start = trackHeight / 2, end = bounds().width() - start;  // hidden behind a knob at the end
    track(start, end, UIColor::systemFill());
    // The tinted part runs from the knob to the end where the range begins, which is the right one
    // when right to left.
    isRightToLeft() ? track(knob, end, UIColor::tintColor()) : track(start, knob, UIColor::tintColor());
    auto circle = CGPath::ellipse(CGRect(knob - height / 2, middle - height / 2, height, height).insetBy(1, 1));
    context->drawShadow(circle, {.color = {.alpha = 0.25}, .radius = 2, .offset = {0, 1}});
    context->setFillColor(UIColor::white()->cgColor());
    context->fill(circle);
  }

 private:
  void moveTo(double value) {
    // Steps count from the lower bound, not from zero.
    if (step > 0) value = range.lowerBound + std::round((value - range.lowerBound) / step) * step;
    // Needed after rounding: in 0 to 1 with a step of 0.35, the value 1 rounds to 1.05. The lower
    // bound must not exceed the upper one.
    value = std::clamp(value, range.lowerBound, range.upperBound);
    // Compared after rounding, so moving a finger within one step reports nothing.
    if (value == value_) return;
    setValue(value);
    // value_ is already set, so if the report leads to an update with the same value, setValue()
    // does nothing. The copy keeps the closure alive should that update replace the member.
    if (auto report = dragged) report(value);
  }

  double value_ = 0;
};

struct HostedSlider {
  Binding<double> value;
  ClosedRange<double> range;
  double step = 0;

  Ref<SliderControl> makeUIView() const { return make<SliderControl>(); }
  void updateUIView(SliderControl& slider) const {
    slider.range = range;
    slider.step = step;
    slider.dragged = value.set;
    slider.setValue(value.get());
  }
  std::optional<CGSize> sizeThatFits(ProposedViewSize proposal, SliderControl&) const {
    return CGSize{std::max(height, proposal.width.value_or(0)), height};
  }
};

}

Slider::Slider(Binding<double> value, ClosedRange<double> in, double step)
    : View(HostedSlider{std::move(value), in, step}) {}

}
