#include "Platform/UIKit/UIScrollView.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Accessibility/KeyboardFocus.h"
#include "Platform/UIKit/CADisplayLink.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/InputTime.h"
#include "Platform/UIKit/Controls/UIHoverGestureRecognizer.h"
#include "Platform/UIKit/Controls/UIMenuSystem.h"
#include "Platform/UIKit/Controls/UIPanGestureRecognizer.h"
#include "Platform/UIKit/Controls/UITouch.h"
#include "Platform/UIKit/Layers/CAAnimation.h"
#include "Platform/UIKit/ScrollIndicator.h"
#include "Platform/UIKit/ScrollIndicatorDrag.h"
#include "Platform/UIKit/ScrollMotion.h"
#include "Platform/UIKit/UIRefreshControl.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

void UIScrollViewDelegate::scrollViewDidScroll(UIScrollView&) {}
void UIScrollViewDelegate::scrollViewWillBeginDragging(UIScrollView&) {}
void UIScrollViewDelegate::scrollViewWillEndDragging(UIScrollView&, CGPoint, CGPoint&) {}
void UIScrollViewDelegate::scrollViewDidEndDragging(UIScrollView&, bool) {}
void UIScrollViewDelegate::scrollViewWillBeginDecelerating(UIScrollView&) {}
void UIScrollViewDelegate::scrollViewDidEndDecelerating(UIScrollView&) {}
void UIScrollViewScrollObserver::observeScrollViewWillRest(UIScrollView&, CGPoint&) {}

struct UIScrollView::Motion {
  ScrollMotion x{}, y{};
  double lastStep = 0;
  bool isFling = false, turnsAtEdges = false;
  bool isByLines = false;  // a key's, which may be held
  std::function<CGPoint()> destination{};  // where the end is by now
  int arrivals = 0;  // there, though it has moved since
  Block whenThere{};
  CGPoint end() const { return {x.end(), y.end()}; }
  // As a finger or a key sent it, whatever it passes. Else it ends at a place.
  bool goesByDistance() const { return isFling || (whenThere && !destination); }
  bool hasArrived() const { return x.hasArrived(lastStep) && y.hasArrived(lastStep); }
  void redirect(CGPoint end, CGPoint moved = {}) {
    x.redirect(end.x, moved.x, lastStep);
    y.redirect(end.y, moved.y, lastStep);
  }
};

namespace {
// Beyond an edge the content follows the finger with growing resistance, by less than the length of the view.
constexpr CGFloat looseness = 0.55;
CGFloat resisted(CGFloat distance, CGFloat length) {
  return length > 0 ? (1 - 1 / (distance * looseness / length + 1)) * length : 0;
}
CGFloat unresisted(CGFloat distance, CGFloat length) {
  constexpr CGFloat most = 0.99;
  return length > 0 ? (1 / (1 - std::min(distance / length, most)) - 1) * length / looseness : 0;
}
template <class Bend> CGFloat bent(CGFloat offset, CGFloat least, CGFloat greatest, CGFloat length, Bend bend) {
  if (offset < least) return least - bend(least - offset, length);
  return offset > greatest ? greatest + bend(offset - greatest, length) : offset;
}

bool isOnMac(const UIView& view) { return view.traitCollection().userInterfaceIdiom == UIUserInterfaceIdiom::mac; }

// A mouse on the Mac doesn't push pages: it has a wheel, and takes the bar.
class PagePan : public UIPanGestureRecognizer {
  void touchesBegan(UITouch& touch, UIEvent& event) override {
    if (touch.type() == UITouchType::indirectPointer && isOnMac(*view())) return setState(State::failed);
    UIPanGestureRecognizer::touchesBegan(touch, event);
  }
};

// A row that is pulled aside keeps its margins.
CGRect placeWithoutTransform(const UIView& view) {
  return view.frame().offsetBy(-view.transform().tx, -view.transform().ty);
}
}

CGPoint UIScrollView::Range::nearest(CGPoint offset) const {
  return {std::clamp(offset.x, least.x, greatest.x), std::clamp(offset.y, least.y, greatest.y)};
}

UIScrollView::UIScrollView() = default;
UIScrollView::~UIScrollView() = default;

void UIScrollView::init(CGRect frame) {
  UIView::init(frame);
  setClipsToBounds(true);
  pan_ = make<PagePan>(TargetAction(this, &UIScrollView::pan));
  addGestureRecognizer(pan_);
}

Ref<UIScrollViewDelegate> UIScrollView::delegate() const { return delegate_.lock(); }
void UIScrollView::setDelegate(Weak<UIScrollViewDelegate> delegate) { delegate_ = std::move(delegate); }
void UIScrollView::addScrollObserver(Weak<UIScrollViewScrollObserver> observer) {
  observers_.push_back(std::move(observer));
}
void UIScrollView::removeScrollObserver(const UIScrollViewScrollObserver& observer) {
  std::erase_if(observers_, [&](auto& each) {
    auto known = each.lock();
    return !known || known.get() == &observer;
  });
}
Ref<UIPanGestureRecognizer> UIScrollView::panGestureRecognizer() const { return pan_; }

bool UIScrollView::isScrollEnabled() const { return isScrollEnabled_; }
void UIScrollView::setScrollEnabled(bool isEnabled) {
  isScrollEnabled_ = isEnabled;
  pan_->setEnabled(isEnabled);
  keepAtRest();
}
void UIScrollView::setAlwaysBounceVertical(bool always) { alwaysBounceVertical_ = always; }
void UIScrollView::setDecelerationRate(DecelerationRate rate) { decelerationRate_ = rate; }
void UIScrollView::setKeyboardDismissMode(KeyboardDismissMode mode) { keyboardDismissMode_ = mode; }

// Content and insets.

CGSize UIScrollView::contentSize() const { return contentSize_; }
void UIScrollView::setContentSize(CGSize size) {
  contentSize_ = size;
  keepAtRest();
}
UIEdgeInsets UIScrollView::contentInset() const { return contentInset_; }
void UIScrollView::setContentInset(UIEdgeInsets inset) {
  contentInset_ = inset;
  keepAtRest();
}
void UIScrollView::setContentInsetAdjustmentBehavior(ContentInsetAdjustmentBehavior behavior) {
  insetBehavior_ = behavior;
  keepAtRest();
}
bool UIScrollView::insetsContentFromSafeArea() const { return true; }

UIEdgeInsets UIScrollView::safeArea() const {
  return window() ? safeAreaInsets() : lastSafeArea_.value_or(safeAreaInsets());
}
static CGFloat heightOfWheel(const Ref<UIRefreshControl>& control) {
  return control && control->isRefreshing() ? UIRefreshControl::height : 0;
}
UIEdgeInsets UIScrollView::systemContentInset() const {
  bool isAutomatic = insetBehavior_ == ContentInsetAdjustmentBehavior::automatic && insetsContentFromSafeArea();
  auto inset = isAutomatic ? safeArea() : UIEdgeInsets();
  if (contentSize_.width <= UIView::bounds().width()) inset.left = inset.right = 0;  // its margins keep them free
  inset.top += heightOfWheel(refreshControl_);
  return inset;
}
UIEdgeInsets UIScrollView::adjustedContentInset() const {
  auto system = systemContentInset();
  return {system.top + contentInset_.top, system.left + contentInset_.left, system.bottom + contentInset_.bottom,
          system.right + contentInset_.right};
}
CGFloat UIScrollView::shrinkingInset() const { return shrinkingInset_ + heightOfWheel(refreshControl_); }
void UIScrollView::setShrinkingInset(CGFloat inset) { shrinkingInset_ = inset; }
void UIScrollView::safeAreaInsetsDidChange() {
  if (window()) lastSafeArea_ = safeAreaInsets();
  const auto [least, greatest] = lastRange_;
  const bool stoodAtEnd = contentOffset().y == greatest.y && greatest.y > least.y && !isDragging_ && !motion_;
  keepAtRest();
  if (stoodAtEnd) setContentOffset({contentOffset().x, lastRange_.greatest.y});  // what now covers it covers no content
}

UIScrollView::Range UIScrollView::range() const {
  auto inset = adjustedContentInset();
  auto size = UIView::bounds().size;
  CGPoint least{-inset.left, -inset.top};
  const CGPoint greatest{std::max(least.x, contentSize_.width + inset.right - size.width),
                         std::max(least.y, contentSize_.height + inset.bottom - size.height)};
  return {onPixels(least), onPixels(greatest)};
}

bool UIScrollView::scrolls(UIAxis axis) const {
  auto [least, greatest] = range();
  return axis == UIAxis::horizontal ? greatest.x > least.x : greatest.y > least.y || alwaysBounceVertical_;
}

CGFloat UIScrollView::distanceFromTop() const { return contentOffset().y - lastRange_.least.y; }

// Where an offset that was at rest in the old range is so now.
CGPoint UIScrollView::atRest(CGPoint offset, const Range& old) const {
  auto kept = offset;
  for (auto axis : {&CGPoint::x, &CGPoint::y}) {
    if (offset.*axis == old.least.*axis) {
      kept.*axis = lastRange_.least.*axis;
    } else if (offset.*axis > old.least.*axis && offset.*axis <= old.greatest.*axis) {
      kept.*axis = lastRange_.nearest(offset).*axis;
    }
  }
  return kept;
}

// What is on its way comes to rest there, too.
void UIScrollView::keepAtRest(bool animated) {
  auto old = std::exchange(lastRange_, range());
  if (isDragging_) return;
  const auto offset = motion_ ? motion_->end() : contentOffset(), kept = atRest(offset, old);
  if (kept == offset) return;
  if (!motion_) return setContentOffset(kept, animated);
  motion_->redirect(kept);
}

// What lies in the content scrolls: its margins don't depend on where it is on screen just now.

std::uint32_t UIScrollView::edgesKeptFree() const {
  auto inset = systemContentInset();
  return (inset.top > 0 ? UIRectEdge::top : 0) | (inset.left > 0 ? UIRectEdge::left : 0) |
         (inset.bottom > 0 ? UIRectEdge::bottom : 0) | (inset.right > 0 ? UIRectEdge::right : 0);
}
UIEdgeInsets UIScrollView::safeAreaFor(const UIView& subview) const {
  auto insets = safeAreaInsets();
  auto free = edgesKeptFree();
  const auto frame = placeWithoutTransform(subview);
  const auto right = insets.right - std::max(contentSize_.width, UIView::bounds().width()) + frame.maxX();
  return {free & UIRectEdge::top ? 0 : insets.top,
          free & UIRectEdge::left ? 0 : std::max<CGFloat>(insets.left - frame.minX(), 0),
          free & UIRectEdge::bottom ? 0 : insets.bottom, free & UIRectEdge::right ? 0 : std::max<CGFloat>(right, 0)};
}
UIEdgeInsets UIScrollView::marginsFor(const UIView& subview) const {
  auto margins = marginsWithSafeAreaAt(UIRectEdge::all & ~edgesKeptFree());
  const auto frame = placeWithoutTransform(subview);
  auto size = UIView::bounds().size;
  return {std::max<CGFloat>(margins.top - frame.minY(), 0), std::max<CGFloat>(margins.left - frame.minX(), 0),
          std::max<CGFloat>(margins.bottom - std::max(contentSize_.height, size.height) + frame.maxY(), 0),
          std::max<CGFloat>(margins.right - std::max(contentSize_.width, size.width) + frame.maxX(), 0)};
}

// Offset.

// Between pixels everything would look soft while it moves, and take several times as long to paint.
CGPoint UIScrollView::onPixels(CGPoint offset) const {
  return {roundToViewScale(offset.x, *this), roundToViewScale(offset.y, *this)};
}

CGPoint UIScrollView::contentOffset() const { return UIView::bounds().origin; }
void UIScrollView::setContentOffset(CGPoint offset) {
  if (reports_ == 0) stop();
  if (offset != contentOffset()) setBounds({offset, UIView::bounds().size});
}

void UIScrollView::setContentOffset(CGPoint offset, bool animated) {
  offset = onPixels(offset);
  if (!animated || !window() || !areAnimationsEnabled()) return setContentOffset(offset);
  stop();
  const auto from = contentOffset();
  const auto time = CACurrentMediaTime();
  if (offset == from) return;
  start({ScrollMotion::setting(from.x, offset.x, time), ScrollMotion::setting(from.y, offset.y, time), time});
}

void UIScrollView::scrollTo(std::function<CGPoint()> destination, bool animated) {
  setContentOffset(destination(), animated);
  if (animated && motion_) {
    motion_->destination = std::move(destination);
    return;
  }
  constexpr int attempts = 8;  // what comes into sight may still move it
  for (int i = 0; i < attempts && !isLayingOut(); i++) {
    layoutIfNeeded();
    const auto offset = onPixels(destination());
    if (offset == contentOffset()) return;
    setContentOffset(offset);
  }
}

void UIScrollView::followContent(CGFloat down, CGSize size) {
  const auto old = range(), last = lastRange_;
  contentSize_ = size;
  lastRange_ = range();
  const auto now = lastRange_;
  const auto height = UIView::bounds().height();
  auto moved = [&](CGFloat y, CGFloat by) {
    const bool wasWithin = y >= old.least.y && y <= old.greatest.y;
    return wasWithin ? std::clamp(y + by, now.least.y, now.greatest.y) : y + by;
  };
  const auto offset = contentOffset();
  auto y = moved(offset.y, down);
  if (isDragging_) {
    dragStart_.y += down;
    const auto finger = bent(offset.y, old.least.y, old.greatest.y, height, unresisted) + down;
    y = bent(finger, now.least.y, now.greatest.y, height, resisted);
  }
  if (motion_) {
    const auto end = motion_->end();
    motion_->redirect({atRest(end, last).x, moved(end.y, motion_->goesByDistance() ? down : 0)}, {0, y - offset.y});
  }
  reports_++;  // the setter is ours: it doesn't end the motion
  setContentOffset({isDragging_ ? offset.x : atRest(offset, last).x, y});
  reports_--;
}

void UIScrollView::setFrame(CGRect frame) {
  auto old = UIView::bounds();
  UIView::setFrame(frame);
  offsetDidChange(old);
}
void UIScrollView::setBounds(CGRect bounds) {
  auto old = UIView::bounds();
  UIView::setBounds(bounds);
  offsetDidChange(old);
}

void UIScrollView::offsetDidChange(CGRect old) {
  auto bounds = UIView::bounds();
  if (bounds.size != old.size) keepAtRest();
  if (bounds.origin == old.origin) return;
  setNeedsLayout();
  auto self = strong(this);
  reports_++;
  if (indicator_) indicator_->follow(*this);
  performAsCurrent([&] {
    if (refreshControl_) refreshControl_->follow(range().least.y - contentOffset().y);
    if (auto receiver = delegate()) receiver->scrollViewDidScroll(*this);
    for (auto& observer : std::vector(observers_))
      if (auto receiver = observer.lock()) receiver->observeScrollViewDidScroll(*this);
  });
  reports_--;
}

bool UIScrollView::scrollToTop(bool animated) {
  auto top = [this] { return CGPoint{contentOffset().x, range().least.y}; };
  if (contentOffset().y <= top().y) return false;
  scrollTo(top, animated);
  return true;
}

bool UIScrollView::scrollBy(CGPoint delta) {
  const auto offset = contentOffset();
  const CGPoint from{offset.x + betweenPixels_.x, offset.y + betweenPixels_.y};
  const auto to = range().nearest({from.x + delta.x, from.y + delta.y});
  const bool isAtEnd = to == from && delta.y > 0 && scrolls(UIAxis::vertical);
  if (const auto receiver = isScrollEnabled_ && isAtEnd ? delegate() : nullptr)  // as when a finger pulls there
    performAsCurrent([&] { receiver->scrollViewDidScroll(*this); });
  if (!isScrollEnabled_ || to == from) return false;
  const auto target = onPixels(to);
  betweenPixels_ = {to.x - target.x, to.y - target.y};
  setContentOffset(target);
  showIndicator();
  settleSoon(delta.x);
  return true;
}

void UIScrollView::scrollRectToVisible(CGRect rect, CGFloat widestMargin) {
  const auto seen = bounds().inset(adjustedContentInset());
  const auto way = [=](CGFloat from, CGFloat to, CGFloat least, CGFloat greatest) -> CGFloat {
    if (from >= least && to <= greatest) return 0;
    const auto margin = std::clamp<CGFloat>((greatest - least - (to - from)) / 2, 0, widestMargin);
    return std::min(from - margin - least, std::max<CGFloat>(to + margin - greatest, 0));  // rather the beginning
  };
  const auto offset = contentOffset();
  const auto target = onPixels({offset.x + way(rect.minX(), rect.maxX(), seen.minX(), seen.maxX()),
                                offset.y + way(rect.minY(), rect.maxY(), seen.minY(), seen.maxY())});
  if (target != offset && scrollBy({target.x - offset.x, target.y - offset.y}))
    InputDispatcher::shared().scrolled(strong(this));
}

std::vector<UIKeyCommand> UIScrollView::keyCommands() {
  if (const auto [least, greatest] = range(); !isScrollEnabled_ || greatest.y <= least.y) return {};
  return {{UIKeyCommand::inputUpArrow, 0, {this, &UIScrollView::press<Step::line, -1>}, true},
          {UIKeyCommand::inputDownArrow, 0, {this, &UIScrollView::press<Step::line, 1>}, true},
          {UIKeyCommand::inputPageUp, 0, {this, &UIScrollView::press<Step::page, -1>}, true},
          {UIKeyCommand::inputPageDown, 0, {this, &UIScrollView::press<Step::page, 1>}, true},
          {" ", KeyModifiers::shift, {this, &UIScrollView::press<Step::pageBySpace, -1>}, true},
          {" ", 0, {this, &UIScrollView::press<Step::pageBySpace, 1>}, true},
          {UIKeyCommand::inputHome, 0, {this, &UIScrollView::press<Step::all, -1>}, true},
          {UIKeyCommand::inputEnd, 0, {this, &UIScrollView::press<Step::all, 1>}, true}};
}

void UIScrollView::scroll(Step step, int direction) {
  const auto edge = [=, this] {
    const auto [least, greatest] = range();
    return CGPoint{contentOffset().x, direction < 0 ? least.y : greatest.y};
  };
  settleAfterTurn();
  const bool goesOn = step == Step::line && motion_ && motion_->isByLines;
  if (motion_ && motion_->whenThere && !goesOn) {
    if (motion_->destination && motion_->destination() == edge()) return;  // wherever that is by then
    const bool leadsToEnd = step == Step::all && motion_->destination;
    if (!leadsToEnd) comeToRest();  // so a held key moves it no further than it is held
  }
  InputDispatcher::shared().scrolled(strong(this));
  constexpr CGFloat line = 60;  // as a click of the wheel
  const auto inset = adjustedContentInset();
  const auto page = std::max(UIView::bounds().height() - inset.top - inset.bottom - line, line);
  if (step == Step::all) {
    scrollTo(edge, true);
  } else {
    const auto from = motion_ ? motion_->end() : contentOffset();
    const auto way = direction * (step == Step::line ? line : page);
    const auto end = onPixels(restingPlace(range().nearest({from.x, from.y + way})));
    if (!goesOn) setContentOffset(end, true);
    if (motion_ && step == Step::line) glideTo(end);
  }
  const auto takeFocusAlong = weakly(this, [=](UIScrollView& self) {
    if (step == Step::pageBySpace) return;  // which would press what has the focus, and shall go on scrolling
    KeyboardFocus::shared().comeAlong(self, step == Step::all ? direction : 0);
  });
  if (motion_) {
    motion_->whenThere = takeFocusAlong;
    KeyboardFocus::shared().sent(strong(this));
  } else {
    takeFocusAlong();
  }
  showIndicator();
}

// A spring keeps its speed when the key goes on.
void UIScrollView::glideTo(CGPoint end) {
  if (!std::exchange(motion_->isByLines, true))
    motion_->y = ScrollMotion::spring(contentOffset().y, end.y, motion_->lastStep, 0);
  motion_->redirect(end);
}

// The finger.

bool UIScrollView::gestureRecognizerShouldBegin(UIGestureRecognizer& recognizer) {
  if (&recognizer != pan_.get()) return UIView::gestureRecognizerShouldBegin(recognizer);
  if (!isScrollEnabled_) return false;
  auto velocity = pan_->velocity(nullptr);
  if (velocity == CGPoint()) return scrolls(UIAxis::horizontal) || scrolls(UIAxis::vertical);
  return scrolls(std::abs(velocity.x) > std::abs(velocity.y) ? UIAxis::horizontal : UIAxis::vertical);
}

void UIScrollView::pan(UIPanGestureRecognizer* pan) {
  using State = UIGestureRecognizer::State;
  auto self = strong(this);
  auto above = superview();
  switch (pan->state()) {
    case State::began:
      beginDragging();
      [[fallthrough]];
    case State::changed:
      drag(pan->translation(above.get()));
      break;
    case State::ended:
      endDragging(pan->velocity(above.get()));
      break;
    case State::cancelled:
      endDragging({});
      break;
    default:
      break;
  }
}

void UIScrollView::beginDragging() {
  stop();
  isDragging_ = true;
  auto [least, greatest] = range();
  auto offset = contentOffset();
  auto size = UIView::bounds().size;
  dragStart_ = {bent(offset.x, least.x, greatest.x, size.width, unresisted),
                bent(offset.y, least.y, greatest.y, size.height, unresisted)};
  performAsCurrent([&] {
    if (auto receiver = delegate()) receiver->scrollViewWillBeginDragging(*this);
    auto responder = as<UIView>(firstResponder());
    if (keyboardDismissMode_ == KeyboardDismissMode::onDrag && responder && responder->window() == window())
      responder->resignFirstResponder();
  });
}

void UIScrollView::drag(CGPoint translation) {
  if (!isDragging_) return;
  auto [least, greatest] = range();
  auto offset = contentOffset();
  auto size = UIView::bounds().size;
  if (scrolls(UIAxis::horizontal))
    offset.x = bent(dragStart_.x - translation.x, least.x, greatest.x, size.width, resisted);
  if (scrolls(UIAxis::vertical))
    offset.y = bent(dragStart_.y - translation.y, least.y, greatest.y, size.height, resisted);
  setContentOffset(onPixels(offset));
  showIndicator();
}

void UIScrollView::endDragging(CGPoint ofFinger) {
  if (!std::exchange(isDragging_, false)) return;
  if (refreshControl_) refreshControl_->release(range().least.y - contentOffset().y);
  constexpr double perMillisecond = 0.001;
  double rate = decelerationRate_ == DecelerationRate::fast ? 0.99 : 0.998, reach = rate / (1 - rate);
  CGPoint velocity{scrolls(UIAxis::horizontal) ? -ofFinger.x * perMillisecond : 0,
                   scrolls(UIAxis::vertical) ? -ofFinger.y * perMillisecond : 0};
  auto offset = contentOffset();
  const auto reached = onPixels({offset.x + velocity.x * reach, offset.y + velocity.y * reach});
  const auto nearest = range().nearest(reached);
  constexpr double flick = 0.1;
  auto target = restingPlaceTowards(std::abs(velocity.x) > flick ? velocity.x : 0, reached);
  performAsCurrent([&] {
    auto receiver = delegate();
    if (receiver) receiver->scrollViewWillEndDragging(*this, velocity, target);
    target = std::isfinite(target.x) && std::isfinite(target.y) ? onPixels(target) : contentOffset();
    bool decelerates = target != contentOffset();
    if (receiver) receiver->scrollViewDidEndDragging(*this, decelerates);
    if (!decelerates || isDragging_) return;
    if (receiver) receiver->scrollViewWillBeginDecelerating(*this);
    // At full speed to an edge, and no faster back from beyond it.
    const bool turnsAtEdges = target == nearest;
    if (turnsAtEdges && range().nearest(offset) == offset) target = reached;
    offset = contentOffset();
    const auto time = CACurrentMediaTime();
    const auto way = [&](CGFloat CGPoint::*axis) {  // what the finger didn't send so far would creep there
      const auto from = offset.*axis, to = target.*axis, sent = reached.*axis - from;
      const bool isPulled = !turnsAtEdges && (std::abs(to - from) > std::abs(sent) || (to - from) * sent < 0);
      return isPulled ? ScrollMotion::spring(from, to, time, velocity.*axis / perMillisecond)
                      : ScrollMotion::fling(from, to, time, rate);
    };
    start({way(&CGPoint::x), way(&CGPoint::y), time, true, turnsAtEdges});
  });
}

// A finger on content that goes on by itself stops it, and nothing inside takes that for a tap.
Ref<UIView> UIScrollView::hitTest(CGPoint point, UIEvent* event) {
  const auto hit = UIView::hitTest(point, event);
  return hit && event && isGliding() ? strong(this) : hit;
}
bool UIScrollView::isGliding() const {
  if (!motion_ || !motion_->isFling) return false;
  constexpr CGFloat farFromRest = 15;
  const auto offset = contentOffset(), end = motion_->end();
  return std::hypot(end.x - offset.x, end.y - offset.y) > farFromRest;
}

// Without a drag it goes back where it may rest.
void UIScrollView::touchesBegan(const std::vector<Ref<UITouch>>& touches, UIEvent* event) {
  stop();
  UIView::touchesBegan(touches, event);
}
void UIScrollView::touchesEnded(const std::vector<Ref<UITouch>>& touches, UIEvent* event) {
  settle();
  UIView::touchesEnded(touches, event);
}
void UIScrollView::touchesCancelled(const std::vector<Ref<UITouch>>& touches, UIEvent* event) {
  settle();
  UIView::touchesCancelled(touches, event);
}
void UIScrollView::settle(CGFloat direction) {
  if (isDragging_ || motion_ || !isScrollEnabled_) return;
  const auto offset = contentOffset();
  const auto nearest = restingPlaceTowards(0, offset);
  const bool isThere = std::abs(nearest.x - offset.x) < 1.5 * hairline(*this);  // what a key shows may lie a pixel off
  const auto rest = isThere ? nearest : restingPlaceTowards(direction, offset);
  if (rest != offset) setContentOffset(rest, true);
}
CGPoint UIScrollView::restingPlaceTowards(CGFloat direction, CGPoint near) {
  constexpr CGFloat step = 10;
  const auto start = contentOffset().x;
  auto rest = onPixels(restingPlace(range().nearest(near)));
  for (auto ahead = step; (rest.x - start) * direction < 0 && ahead < UIView::bounds().width(); ahead += step)
    rest = onPixels(restingPlace(range().nearest({near.x + std::copysign(ahead, direction), near.y})));
  return rest;
}

// What is quick when it ends means the next place, however far away that is: a click of a wheel, a flick on a trackpad.
void UIScrollView::settleSoon(CGFloat turned) {
  constexpr double pause = 0.2, timeThatCounts = 0.05;
  const auto now = inputTime();
  push_ = push_ * std::exp((std::exchange(lastTurn_, now) - now) / timeThatCounts) + turned;
  willSettle_ = true;
  RunLoop::main().perform(weakly(this,
                                 [turn = ++turns_](UIScrollView& self) {
                                   if (self.turns_ == turn) self.settleAfterTurn();
                                 }),
                          pause);
}
void UIScrollView::settleAfterTurn() {
  constexpr CGFloat clearPush = 15;
  if (std::exchange(willSettle_, false)) settle(std::abs(push_) < clearPush ? 0 : push_);
}
CGPoint UIScrollView::restingPlace(CGPoint near) {
  for (auto& observer : std::vector(observers_))
    if (auto receiver = observer.lock()) receiver->observeScrollViewWillRest(*this, near);
  return near;
}

void UIScrollView::showIndicator() {
  if (!scrolls(UIAxis::vertical)) return;
  if (!indicator_) {
    layer()->addSublayer(indicator_ = make<ScrollIndicator>());
    if (isOnMac(*this)) {
      const auto drag = make<ScrollIndicatorDrag>(indicator_);
      addGestureRecognizer(drag);
      addGestureRecognizer(
          make<UIHoverGestureRecognizer>(TargetAction(drag.get(), &ScrollIndicatorDrag::pointerMoved)));
    }
  }
  indicator_->follow(*this);
  indicator_->appear();
}

// The way from there.

void UIScrollView::start(Motion motion) {
  motion_ = std::make_unique<Motion>(std::move(motion));
  displayLink_ = make<CADisplayLink>(TargetAction(this, &UIScrollView::step));
}

void UIScrollView::stop() {
  if (displayLink_) std::exchange(displayLink_, nullptr)->invalidate();
  auto motion = std::exchange(motion_, nullptr);
  if (!motion || !motion->isFling) return;
  performAsCurrent([&] {
    if (auto receiver = delegate()) receiver->scrollViewDidEndDecelerating(*this);
  });
}

bool UIScrollView::isMoving() const { return motion_ != nullptr; }

// By the same steps as if time passed: only what comes into sight tells how high it is.
void UIScrollView::comeToRest() {
  const auto self = strong(this);
  settleAfterTurn();
  const auto* motion = motion_.get();
  if (!motion) return;
  const auto link = displayLink_;
  constexpr int mostSteps = 600;  // some content may never come to rest
  auto time = motion->lastStep;
  for (int i = 0; i < mostSteps && motion_.get() == motion; ++i) {
    time += CADisplayLink::frameDuration;
    link->tick(time, time + CADisplayLink::frameDuration);
    if (const auto window = this->window()) window->layoutIfNeeded();  // with the bars, which make room
    KeyboardFocus::shared().follow();
  }
  if (motion_.get() == motion) stop();
}

void UIScrollView::step(CADisplayLink* link) {
  if (!motion_) return;
  const auto self = strong(this);
  auto* motion = motion_.get();
  if (motion->destination) motion->redirect(onPixels(motion->destination()));
  motion->lastStep = link->timestamp();
  if (motion->turnsAtEdges) {
    const auto [least, greatest] = range();
    motion->x.turnAt(least.x, greatest.x, motion->lastStep);
    motion->y.turnAt(least.y, greatest.y, motion->lastStep);
  }
  const auto end = motion->end();
  const bool hasArrived = motion->hasArrived(), isThere = hasArrived && contentOffset() == end;
  reports_++;  // the setter is ours: it doesn't end the motion
  setContentOffset(hasArrived ? end
                              : onPixels({motion->x.offset(motion->lastStep), motion->y.offset(motion->lastStep)}));
  reports_--;
  if (motion_.get() == motion && motion->isFling) showIndicator();
  if (motion_.get() != motion || motion->end() != end || !hasArrived) return;
  // Content that comes into sight at the end may still move what was aimed at.
  constexpr int patience = 12;
  if ((motion->destination || motion->whenThere) && !isThere && ++motion->arrivals <= patience) return;
  const auto whenThere = std::move(motion->whenThere);
  stop();
  if (whenThere) whenThere();
}

void UIScrollView::didMoveToWindow() {
  UIView::didMoveToWindow();
  if (window()) return;
  settleAfterTurn();
  if (motion_) setContentOffset(range().nearest(motion_->end()));  // nobody sees the rest of the way
}

// Refreshing.

Ref<UIRefreshControl> UIScrollView::refreshControl() const { return refreshControl_; }
void UIScrollView::setRefreshControl(Ref<UIRefreshControl> control) {
  if (control == refreshControl_) return;
  if (refreshControl_) refreshControl_->removeFromSuperview();
  refreshControl_ = std::move(control);
  if (refreshControl_) {
    refreshControl_->setFrame({0, -UIRefreshControl::height, UIView::bounds().width(), UIRefreshControl::height});
    insertSubviewAt(refreshControl_, 0);
  }
  keepAtRest();
}

}
