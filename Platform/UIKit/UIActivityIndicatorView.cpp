/*
 * Draws a wheel of eight spokes that fade behind a bright one, and turns it by animating a
 * property of its own layer. startAnimating() adds a practically endless animation of that
 * property, whose values arrive through the layer's setValue(), and draw() reads it to choose the
 * bright spoke. The view starts hidden; starting shows it, and stopping hides it again if
 * hidesWhenStopped_ is set.
 */
#include "Platform/UIKit/UIActivityIndicatorView.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "Platform/Foundation/SystemText.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGPath.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layers/CAAnimation.h"

namespace CorvinaKit {

namespace {
constexpr auto spin = "spin", turnKey = "turn";
constexpr int spokes = 8;

// Has one more property to animate: how far the bright spoke has come, in whole turns.
class WheelLayer : public CALayer {
 public:
  double turn = 0;
  CAValue value(const std::string& forKeyPath) const override {
    return forKeyPath == turnKey ? CAValue(turn) : CALayer::value(forKeyPath);
  }
  void setValue(const CAValue& value, const std::string& forKey) override {
    // Null unless the value holds a double; anything else goes on to CALayer, even under the key
    // for the turn.
    auto* number = std::get_if<double>(&value);
    if (forKey == turnKey && number) {
      turn = *number;
    } else {
      CALayer::setValue(value, forKey);
    }
  }
};
}

void UIActivityIndicatorView::init(CGRect frame) {
  UIView::init(frame);
  setUserInteractionEnabled(false);
  setHidden(true);
  setAccessibilityElement(true);
  setAccessibilityLabel(systemText("Loading"));
}
void UIActivityIndicatorView::init(Style style) {
  // Must come before init(CGRect), because intrinsicContentSize() derives the frame from the
  // style.
  style_ = style;
  init(CGRect({}, intrinsicContentSize()));
}
// draw() casts the layer to WheelLayer without a check, so an override has to return a WheelLayer
// too.
Ref<CALayer> UIActivityIndicatorView::makeLayer() { return make<WheelLayer>(); }

Ref<UIColor> UIActivityIndicatorView::color() const { return color_ ? color_ : UIColor::systemGray(); }
void UIActivityIndicatorView::setColor(Ref<UIColor> color) {
  color_ = std::move(color);
  setNeedsDisplay();
}
void UIActivityIndicatorView::setHidesWhenStopped(bool hides) {
  hidesWhenStopped_ = hides;
  // While the wheel turns, the choice is only stored and takes effect in stopAnimating(). At rest,
  // false shows the still wheel at once.
  if (!isAnimating_) setHidden(hides);
}

bool UIActivityIndicatorView::isAnimating() const { return isAnimating_; }
void UIActivityIndicatorView::startAnimating() {
  if (std::exchange(isAnimating_, true)) return;
  setHidden(false);
  auto turning = make<CABasicAnimation>(turnKey);
  turning->setFromValue(0.0);
  turning->setToValue(1.0);
  turning->setDuration(1);
  // At one second a turn this lasts more than 31 years.
  turning->setRepeatCount(1e9);
  turning->setBeginTimeMode(CAAnimation::BeginTimeMode::absolute);  // all wheels turn together
  layer()->add(turning, spin);
}
void UIActivityIndicatorView::stopAnimating() {
  if (!std::exchange(isAnimating_, false)) return;
  layer()->removeAnimation(spin);
  if (hidesWhenStopped_) setHidden(true);
}

CGSize UIActivityIndicatorView::intrinsicContentSize() const {
  constexpr CGFloat medium = 20, large = 37;
  auto side = style_ == Style::large ? large : medium;
  return {side, side};
}

void UIActivityIndicatorView::draw(CGRect) {
  auto* context = UIGraphicsGetCurrentContext();
  if (!context) return;
  auto box = bounds();
  // Never larger than the style's size, but shrinks with the bounds: a medium wheel in a box of 12
  // by 30 has a side of 12.
  auto side = std::min({intrinsicContentSize().width, box.width(), box.height()});
  constexpr CGFloat width = 0.12, inner = 0.24, faintest = 0.25;  // of the side; of the colour
  auto color = this->color()->cgColor();
  // A turn of 0.3 gives 2.4, so spoke 2 is bright; a full turn gives 8, which the remainder brings
  // back to 0.
  int bright = static_cast<int>(static_cast<WheelLayer&>(*layer()).turn * spokes) % spokes;
  // The topmost spoke, drawn around the origin so that it can be rotated before it is moved to the
  // middle of the box. With a side of 20 it is 2.4 wide and reaches from -10 to -5.2.
  auto spoke = CGPath::roundedRect({-side * width / 2, -side / 2, side * width, side * inner}, side * width / 2,
                                   CGCornerCurve::circular);
  for (int i = 0; i < spokes; i++) {
    // The share of a turn since this spoke was bright. With spoke 2 bright, spoke 1 has 1/8 and
    // spoke 3 has 7/8, which leaves about 0.34 of the colour's alpha. Adding the number of spokes
    // keeps the remainder from being negative.
    auto age = static_cast<CGFloat>((bright - i + spokes) % spokes) / spokes;
    auto shade = color;
    shade.alpha *= 1 - age * (1 - faintest);
    context->setFillColor(shade);
    context->fill(spoke.applying(CGAffineTransform::rotation(2 * std::numbers::pi * i / spokes)
                                     .concatenating(CGAffineTransform::translation(box.midX(), box.midY()))));
  }
}

}
