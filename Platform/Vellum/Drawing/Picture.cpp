/*
 * Provides the views behind drawings and effects. DrawingView runs a stored drawing function in
 * the traits of its environment; EffectView wraps other views and adds clipping, rotation, taps,
 * hovering and speech. Touches and accessibility both walk the subviews and skip those that cannot
 * be seen. An EffectView with speech becomes one accessibility element and builds its label,
 * traits and actions from the elements inside it.
 */
#include "Platform/Vellum/Drawing/Picture.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Platform/Foundation/Text.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UIGestureRecognizer.h"
#include "Platform/UIKit/Controls/UIHoverGestureRecognizer.h"
#include "Platform/UIKit/Controls/UITouch.h"
#include "Platform/UIKit/Layers/CAAnimation.h"
#include "Platform/UIKit/Layers/CALayer.h"

namespace CorvinaKit::Vellum {

namespace {

// Looking up, removing and adding a turn all use this key, so a layer has at most one of them.
const std::string rotationKey = "transform.rotation.z";
constexpr double endless = 1e9;

// The limit on alpha matches the one UIKit uses for touches.
bool isVisible(const UIView& view) { return !view.isHidden() && view.alpha() >= 0.01; }

// Fires beside whatever else the tap does, menus of hosted controls included.
class TapListener : public UIGestureRecognizer {
 public:
  void init(Block action) {
    UIGestureRecognizer::init();
    action_ = std::move(action);
    setCancelsTouchesInView(false);
    setDelaysTouchesEnded(false);
  }
  bool canPrevent(UIGestureRecognizer&) override { return false; }
  bool canBePrevented(UIGestureRecognizer&) override { return false; }

 protected:
  // Measured in the window, so the finger's way counts even if the view moves along with it.
  void touchesBegan(UITouch& touch, UIEvent&) override { start_ = touch.location(nullptr); }
  void touchesMoved(UITouch& touch, UIEvent&) override {
    auto now = touch.location(nullptr);
    // A move by 6 and 8 is a distance of 10 and still a tap; anything farther fails.
    if (std::hypot(now.x - start_.x, now.y - start_.y) > farthest) setState(State::failed);
  }
  void touchesEnded(UITouch&, UIEvent&) override {
    // A touch that moved too far has already failed and must not fire when it ends.
    if (state() != State::possible) return;
    setState(State::ended);
    // Runs a copy, so the block survives even if it causes this recognizer to go.
    if (auto action = action_) action();
  }
  void touchesCancelled(UITouch&, UIEvent&) override { setState(State::failed); }

 private:
  static constexpr CGFloat farthest = 10;
  Block action_;
  CGPoint start_;
};

// Depth first, in the order of the subviews. An element ends the descent, so nothing inside it is
// listed, and an invisible view hides its whole branch. The starting view itself is never listed,
// which lets an element ask for its own contents without finding itself.
void collectElements(const UIView& view, std::vector<Ref<UIView>>& elements) {
  for (auto& subview : view.subviews()) {
    if (!isVisible(*subview)) continue;
    auto container = as<AccessibilityContainer>(subview);
    if (subview->isAccessibilityElement()) {
      elements.push_back(subview);
    } else if (!container || !container->hidesAccessibilityElements()) {
      collectElements(*subview, elements);
    }
  }
}

}

void DrawingView::init(CGRect frame) {
  UIView::init(frame);
  // Touches pass through a picture to whatever takes them.
  setUserInteractionEnabled(false);
}

void DrawingView::setDrawing(EnvironmentValues environment, Drawing drawing, Area area) {
  environment_ = std::move(environment);
  drawing_ = std::move(drawing);
  area_ = std::move(area);
  // Marks the remembered area as stale. A new area function with unchanged bounds would otherwise
  // get the old result.
  drawnArea_ = CGRect::null();
  setNeedsDisplay();
}

// Remembered until the bounds or the drawing change. The union means the result never gets smaller
// than the bounds, even if the function returns less.
CGRect DrawingView::drawnArea() const {
  if (!area_) return bounds();
  if (drawnArea_.isNull() || drawnAreaOf_ != bounds()) {
    drawnAreaOf_ = bounds();
    drawnArea_ = bounds().united(area_(bounds()));
  }
  return drawnArea_;
}

void DrawingView::draw(CGRect) {
  auto* context = UIGraphicsGetCurrentContext();
  if (!context || !drawing_) return;
  // Colors that depend on the traits then resolve for the environment of the drawing, not for
  // whatever was current before.
  UITraitCollection::performAsCurrent(environment_.traits(), [&] { drawing_(*context, bounds()); });
}

// Asks the subviews and not the bounds of the parent, so content that overhangs its slot can still
// be touched. The point is in the coordinates of the given view and is converted for each subview.
bool subviewsContain(const UIView& view, CGPoint point, UIEvent* event) {
  auto subviews = view.subviews();
  return std::any_of(subviews.begin(), subviews.end(), [&](const Ref<UIView>& subview) {
    return isVisible(*subview) && subview->pointInside(subview->convertFrom(point, &view), event);
  });
}

void EffectView::init(CGRect frame) {
  UIView::init(frame);
  layer()->setAllowsGroupBlending(false);  // a bright text also brightens what lies behind the group
}

// The outline limits everything, the touch shape included. Within it a touch shape replaces the
// question to the subviews, so it can also cover empty space.
bool EffectView::pointInside(CGPoint point, UIEvent* event) const {
  if (outline_ && !outline_->contains(point)) return false;
  if (touchShape_) return touchShape_->contains(point);
  return subviewsContain(*this, point, event);
}

// Without an action of its own the wrapper is no target: a hit on itself becomes null and the
// touch can go to what lies behind. Hits on subviews are passed on.
Ref<UIView> EffectView::hitTest(CGPoint point, UIEvent* event) {
  auto hit = UIView::hitTest(point, event);
  return hit.get() == this && !takesTouches_ ? nullptr : hit;
}

void EffectView::setTouchShape(std::optional<CGPath> shape) { touchShape_ = std::move(shape); }

// With a corner radius the layer clips by itself; other outlines need a mask view that draws the
// path. The mask takes the bounds of this moment, so it has to be set again when they change.
void EffectView::setOutline(const std::optional<CGPath>& outline, std::optional<CGFloat> cornerRadius) {
  outline_ = outline;
  setClipsToBounds(cornerRadius.has_value());
  setCornerRadius(cornerRadius.value_or(0), CGCornerCurve::continuous);
  if (!outline || cornerRadius) return setMask(nullptr);
  auto mask = as<DrawingView>(this->mask());
  if (!mask) setMask(mask = make<DrawingView>(bounds()));
  mask->setFrame(bounds());
  mask->setDrawing({}, [path = *outline](CGContext& context, CGRect) {
    context.setFillColor({});
    context.fill(path);
  });
}

// Animated as an angle, or a full turn would be no change.
void EffectView::setRotation(CGFloat angle, const std::optional<Animation>& animation) {
  // Setting the same angle again leaves a running turn undisturbed.
  if (angle == angle_) return;
  auto from = std::exchange(angle_, angle);
  auto running = layer()->animation(rotationKey);
  // A turn in progress goes on from the angle on screen: stopped halfway from 0 to 6.28, the next
  // one starts at 3.14 and does not jump.
  if (auto shown = running ? layer()->presentation() : nullptr)
    if (auto value = shown->value(rotationKey); auto* now = std::get_if<double>(&value)) from = *now;
  // The transform gets its final value at once and without an implicit animation, so only the turn
  // added below is seen to move.
  UIView::performWithoutAnimation([&] { setTransform(CGAffineTransform::rotation(angle)); });
  // Comes before the early return, so a change without an animation also ends an endless turn.
  layer()->removeAnimation(rotationKey);
  if (!animation || !UIView::areAnimationsEnabled()) return;

  auto turn = make<CAKeyframeAnimation>(rotationKey);
  CAMediaTimingFunction timing{animation->control1, animation->control2};
  turn->setValues({from, angle});
  turn->setTimingFunctions({timing});
  turn->setDuration(animation->duration);
  if (animation->repeats) turn->setRepeatCount(endless);
  // There and back is one cycle, so it needs three values, a timing for each half and twice the
  // time: 0.5 s becomes 1 s.
  if (animation->autoreverses) {
    turn->setValues({from, angle, from});
    turn->setTimingFunctions({timing, timing});
    turn->setDuration(2 * animation->duration);
  }
  layer()->add(turn, rotationKey);
}

// The recognizer looks up the action when the tap comes, so replacing one action by another needs
// no new recognizer. It refers to the view weakly, because the view owns it and neither would
// otherwise be freed.
void EffectView::setTapAction(Block action) {
  if (!tapAction_) {
    takeTouches();
    addGestureRecognizer(make<TapListener>(weakly(this, [](EffectView& view) {
      if (auto action = view.tapAction_) action();
    })));
  }
  tapAction_ = std::move(action);
}

void EffectView::setHoverAction(std::function<void(bool)> action) {
  if (!hoverAction_) {
    takeTouches();
    auto recognizer = make<UIHoverGestureRecognizer>();
    recognizer->addTarget({this, &EffectView::hovered});
    addGestureRecognizer(recognizer);
  }
  hoverAction_ = std::move(action);
}

void EffectView::hovered(UIHoverGestureRecognizer* recognizer) {
  using State = UIGestureRecognizer::State;
  auto action = hoverAction_;
  // Moves inside the view are not reported. Of the other states only began means inside; an end or
  // a cancellation is told as false.
  if (!recognizer || !action || recognizer->state() == State::changed) return;
  action(recognizer->state() == State::began);
}

void EffectView::setSpeech(Speech speech) { speech_ = std::move(speech); }

bool EffectView::hidesAccessibilityElements() const {
  return isSilent_ || (speech_ && speech_->content == Speech::Content::ignored);
}

bool EffectView::isAccessibilityElement() const { return !isSilent_ && (speech_ || UIView::isAccessibilityElement()); }

// An own label comes first. Ignored content yields just that label, even if there is none;
// otherwise the texts inside are joined.
std::optional<std::string> EffectView::accessibilityLabel() const {
  if (!speech_) return UIView::accessibilityLabel();
  if (speech_->label || speech_->content == Speech::Content::ignored) return speech_->label;
  return combinedTexts(*this);
}

std::uint32_t EffectView::accessibilityTraits() const {
  if (!speech_) return UIView::accessibilityTraits();
  auto traits = speech_->traits;
  if (speech_->content == Speech::Content::ignored) return traits;
  auto elements = accessibilityElements(*this);
  // Many elements together are no button, though one of them may be.
  bool isOne = speech_->content == Speech::Content::passedOn && elements.size() == 1;
  for (auto& element : elements)
    traits |= element->accessibilityTraits() & (isOne ? ~0u : ~UIAccessibilityTraits::button);
  return traits;
}

// Actions from inside come first, followed by the view's own. Ignored content adds none.
std::vector<UIAccessibilityCustomAction> EffectView::accessibilityCustomActions() const {
  if (!speech_) return UIView::accessibilityCustomActions();
  std::vector<UIAccessibilityCustomAction> actions;
  if (speech_->content != Speech::Content::ignored) {
    for (auto& element : accessibilityElements(*this)) {
      auto inner = element->accessibilityCustomActions();
      actions.insert(actions.end(), inner.begin(), inner.end());
    }
  }
  actions.insert(actions.end(), speech_->actions.begin(), speech_->actions.end());
  return actions;
}

std::vector<Ref<UIView>> accessibilityElements(const UIView& view) {
  std::vector<Ref<UIView>> elements;
  collectElements(view, elements);
  return elements;
}

static std::string joinedLabels(const std::vector<Ref<UIView>>& elements) {
  std::vector<std::string> labels;
  // Missing and empty labels are skipped, so no stray commas appear: "Title", "" and "More" give
  // "Title, More".
  for (auto& element : elements)
    if (auto label = element->accessibilityLabel(); label && !label->empty()) labels.push_back(*label);
  return joined(labels, ", ");
}

std::string combinedLabel(const UIView& view) { return joinedLabels(accessibilityElements(view)); }
// Buttons are left out as long as another text remains: "Title" beside a button "More" gives
// "Title". The button alone gives "More", so that the element is not left without words.
std::string combinedTexts(const UIView& view) {
  auto elements = accessibilityElements(view);
  std::erase_if(elements, [](auto& each) { return each->accessibilityTraits() & UIAccessibilityTraits::button; });
  const auto texts = joinedLabels(elements);
  return texts.empty() ? combinedLabel(view) : texts;
}

}
