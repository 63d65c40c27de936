/*
 * A pan begins once the finger is far enough from where it came down, and each later move is a
 * change. Positions are stored without regard to a view and converted only when translation or
 * velocity is asked for. Translation counts from origin_, velocity from the samples of the last
 * moments. The screen edge variant adds one condition at the start: the touch must come down near
 * a chosen edge, or it fails.
 */
#include "Platform/UIKit/Controls/UIPanGestureRecognizer.h"

#include <algorithm>
#include <cmath>

#include "Platform/UIKit/Controls/UITouch.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

namespace {
constexpr double velocityTime = 0.1;

// Both ends are seen from the view's present place, so that only the finger counts.
CGPoint way(CGPoint from, CGPoint to, UIView* in) {
  if (in) {
    from = in->convertFrom(from, nullptr);
    to = in->convertFrom(to, nullptr);
  }
  return {to.x - from.x, to.y - from.y};
}
}

CGFloat UIPanGestureRecognizer::distanceToBegin() const { return 10; }

void UIPanGestureRecognizer::touchesBegan(UITouch& touch, UIEvent&) {
  samples_.clear();
  add(touch);
  start_ = origin_ = touch.location(nullptr);
}

void UIPanGestureRecognizer::touchesMoved(UITouch& touch, UIEvent&) {
  add(touch);
  auto location = touch.location(nullptr);
  if (!isUndecided()) return setState(State::changed);
  if (std::hypot(location.x - start_.x, location.y - start_.y) < distanceToBegin()) return;
  // add() leaves at least two samples here, because touchesBegan() has stored the first one.
  const bool isLate = touch.timestamp() - samples_.end()[-2].time > velocityTime;  // and sees only the end of the way
  // Normally translation starts at zero: down at 0 and begun at 12, a finger at 15 has moved 3.
  // After a long gap between samples it counts from 0 instead, so the way already gone isn't lost.
  origin_ = isLate ? start_ : location;
  setState(State::began);
}

void UIPanGestureRecognizer::touchesEnded(UITouch& touch, UIEvent&) {
  add(touch);
  // A finger lifted before the distance was reached has made no pan.
  setState(isUndecided() ? State::failed : State::ended);
}
void UIPanGestureRecognizer::touchesCancelled(UITouch&, UIEvent&) { setState(State::cancelled); }

// One sample from before the time that counts is kept, for the rest of the way from there.
void UIPanGestureRecognizer::add(const UITouch& touch) {
  auto time = touch.timestamp();
  while (samples_.size() > 1 && samples_[1].time <= time - velocityTime) samples_.erase(samples_.begin());
  // With samples at 0, 0.05 and 0.12 and a new one at 0.16, the limit is 0.06. The sample at 0
  // goes, and the one at 0.05 stays because the next is later than the limit.
  samples_.push_back({time, touch.location(nullptr)});
}

CGPoint UIPanGestureRecognizer::translation(UIView* in) const {
  return touch() ? way(origin_, touch()->location(nullptr), in) : CGPoint();
}

CGPoint UIPanGestureRecognizer::velocity(UIView* in) const {
  if (samples_.empty()) return {};
  auto &first = samples_.front(), &last = samples_.back();
  auto time = std::min(last.time - first.time, velocityTime);
  // This also covers a single sample, so a second one exists below.
  if (time <= 0) return {};
  // On a late machine the second sample may stand for many places on a slow way.
  const auto& second = samples_[1];
  // With samples at 0.05, 0.12 and 0.16 the counted time starts at 0.06, a seventh of the way from
  // the first to the second. If all samples span less than 0.1 seconds, the share is 0 and the
  // first counts as it is.
  const auto step = second.time - first.time, share = step > 0 ? (last.time - time - first.time) / step : 0;
  const CGPoint start{first.location.x + (second.location.x - first.location.x) * share,
                      first.location.y + (second.location.y - first.location.y) * share};
  auto [x, y] = way(start, last.location, in);
  return {x / time, y / time};
}

void UIScreenEdgePanGestureRecognizer::setEdges(std::uint32_t edges) { edges_ = edges; }
// Half the distance of a plain pan, so the same movement gets this one to its beginning first.
CGFloat UIScreenEdgePanGestureRecognizer::distanceToBegin() const { return 5; }

void UIScreenEdgePanGestureRecognizer::touchesBegan(UITouch& touch, UIEvent& event) {
  UIPanGestureRecognizer::touchesBegan(touch, event);
  constexpr CGFloat edgeWidth = 20;
  auto view = this->view();
  if (!view) return setState(State::failed);
  auto [x, y] = touch.location(view.get());
  auto bounds = view->bounds();
  // In a view 320 wide, the left edge takes x below 20 and the right edge x from 300 on. One
  // matching edge is enough.
  bool isAtEdge = (edges_ & UIRectEdge::left && x < bounds.minX() + edgeWidth) ||
                  (edges_ & UIRectEdge::right && x >= bounds.maxX() - edgeWidth) ||
                  (edges_ & UIRectEdge::top && y < bounds.minY() + edgeWidth) ||
                  (edges_ & UIRectEdge::bottom && y >= bounds.maxY() - edgeWidth);
  if (!isAtEdge) setState(State::failed);
}

}
