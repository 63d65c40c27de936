/*
 * Turns presses, pointer moves, wheel turns and keys into what views, gesture recognisers and the
 * first responder receive. A press is hit-tested and becomes a TouchRoute at the end of routes_;
 * moving, releasing and cancelling change the phase of that newest route, and deliver() passes it
 * on. A route can outlive its touch while a recogniser is undecided, so several may wait in order.
 * lastTap_ carries what a click hit over to the next ones, pointer_ where the pointer rests, and
 * wheel_ the axis of a scroll gesture.
 */
#include "Platform/UIKit/Controls/InputDispatcher.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Foundation/Text.h"
#include "Platform/UIKit/Accessibility/AccessibleElement.h"
#include "Platform/UIKit/Accessibility/KeyboardFocus.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Controls/InputTime.h"
#include "Platform/UIKit/Controls/MenuPresenter.h"
#include "Platform/UIKit/Controls/TextEditor.h"
#include "Platform/UIKit/Controls/TouchRoute.h"
#include "Platform/UIKit/Controls/UIControl.h"
#include "Platform/UIKit/Controls/UIGestureRecognizer.h"
#include "Platform/UIKit/Controls/UIHoverGestureRecognizer.h"
#include "Platform/UIKit/Controls/UIMenuSystem.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"
#include "Platform/UIKit/Controls/UITouch.h"
#include "Platform/UIKit/Layers/CAAnimation.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIScrollView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

static constexpr double timeToRest = 0.1;  // without a change of what is shown
static constexpr double longestUnrest = 0.5;  // something may always move, as the bars of what plays
static constexpr double timeToShow = 0.1;  // what a tap has done

InputDispatcher::InputDispatcher() = default;
InputDispatcher& InputDispatcher::shared() {
  static auto& shared = *new InputDispatcher;
  return shared;
}

// Takes screen coordinates; the first window with a hit wins. On a miss the touch still exists but
// has no view, so callers must check view() before they use it.
Ref<UITouch> InputDispatcher::touchAt(CGPoint location) const {
  auto event = make<UIEvent>();
  for (auto& window : UIApplication::shared()->windows()) {
    auto origin = window->frame().origin;
    if (auto view = window->hitTest({location.x - origin.x, location.y - origin.y}, event.get()))
      return make<UITouch>(window, view, location);
  }
  return make<UITouch>(Weak<UIWindow>(), Weak<UIView>(), location);
}

// Touches

Ref<TouchRoute> InputDispatcher::pressedRoute() const {
  return !routes_.empty() && routes_.back()->touch()->isDown() ? routes_.back() : nullptr;
}

// Nobody can mean to touch what is still sliding in: it is the second click on what was there before.
static bool isOnItsWay(Ref<UIView> view) {
  while (view && !view->viewController()) view = view->superview();
  return view && view->viewController()->transitionCoordinator();
}

// A touch that moves is no tap, and neither is one that only stops a page: the next one stands for itself.
int InputDispatcher::countTap(CGPoint place) {
  // goesOn raises the count within the pause; isRepeated also holds for a later click at the same
  // place while the result of the last one isn't shown. Such a click is repeated and yet has count
  // 1. Time and place are measured from click to click, not from the first.
  const auto now = inputTime();
  const auto before = lastTap_.place;
  const bool isThere = std::hypot(place.x - before.x, place.y - before.y) <= UITapGestureRecognizer::allowedDistance;
  const bool goesOn = isThere && now - lastTap_.time <= UITapGestureRecognizer::longestPause;
  lastTap_.isRepeated = goesOn || (isThere && now < lastTap_.shown);
  lastTap_.time = now;
  lastTap_.place = place;
  lastTap_.count = goesOn ? lastTap_.count + 1 : 1;
  return lastTap_.count;
}

static Ref<UIView> buttonOrListAt(const UITouch& touch) {
  const auto view = touch.view();
  if (!view) return nullptr;
  if (const auto control = nearest<UIControl>(*view)) return control;
  return nearest<UIScrollView>(*view);
}

// What it is called, and whether a button is on. Scales take each click.
static std::string wordsAt(Ref<UIView> view, const Ref<UIView>& buttonOrList) {
  while (view && view != buttonOrList && !view->accessibilityLabel()) view = view->superview();
  if (!view) return "";
  // The value counts for buttons alone: Save with value 1 differs from Save without one, so a
  // second click is refused. Without the button trait both read the same, and both clicks go
  // through.
  const bool isButton = view->accessibilityTraits() & UIAccessibilityTraits::button;
  return view->accessibilityLabel().value_or("") + "\n" + (isButton ? view->accessibilityValue().value_or("") : "");
}

// The first click of a double click may hide or cover what it hit, or turn Play into Pause: the second one isn't for
// what is there now. Neither is one that was made before the first could show what it did.
bool InputDispatcher::wasMeantForAnother(const UITouch& touch, CGPoint place) {
  if (!lastTap_.isRepeated) {
    const auto hit = buttonOrListAt(touch);
    lastTap_.start = hit ? std::optional(place) : std::nullopt;
    lastTap_.hit = hit;
    lastTap_.words = wordsAt(touch.view(), hit);
    return false;
  }
  if (!lastTap_.start) return false;
  // Looks again at the place of the first click, not of this one, since the pointer may have
  // drifted a little. What was hit must still exist and lie there uncovered, whatever the count.
  const auto hit = lastTap_.hit.lock(), now = touchAt(*lastTap_.start)->view();
  if (!hit || !now || !hit->contains(*now)) return true;
  // A third quick click passes though the words have changed: on a button that goes from 1× to 2×
  // the second click is dropped and the later ones count. Not if it came after the result was due
  // but before the run loop got round to showing it; then the words must match.
  const bool isLate = lastTap_.time >= lastTap_.due && lastTap_.time < lastTap_.shown;
  const bool goesOn = lastTap_.count > 2 && !isLate;  // and means what it says by now
  return !goesOn && wordsAt(now, hit) != lastTap_.words;
}

// On the Mac, keys follow the click: whoever clicks on a page beside the text no longer writes.
static void endTypingBeside(const UITouch& touch) {
  const auto typed = as<UIView>(UIResponder::firstResponder());
  const auto hit = buttonOrListAt(touch);
  if (!typed || !hit || MenuPresenter::shared().isOpen() || !isTypedInto(*typed) || typed->contains(*hit)) return;
  if (typed->traitCollection().userInterfaceIdiom == UIUserInterfaceIdiom::mac) typed->resignFirstResponder();
}

// The order matters. A press still down is cancelled first, so one touch at most is down.
// countTap() must come before wasMeantForAnother(), which reads its result. A click that is
// refused gets no route, and its release then finds no pressedRoute().
void InputDispatcher::pressed(CGPoint location, PointerButton button, std::uint32_t modifiers, UITouchType by) {
  cancelled();
  performWhatWasDue();
  modifiers_ = modifiers;
  const auto touch = touchAt(location);
  KeyboardFocus::shared().drop(touch->view());
  const auto text = as<UIKeyInput>(UIResponder::firstResponder());
  if (auto* editor = text ? text->editor() : nullptr) {
    editor->finish();
    if (button == PointerButton::primary && editor->isReadOnly && !isShiftHeld())
      UIResponder::firstResponder()->resignFirstResponder();
  }
  touch->setType(by);
  touch->setTapCount(countTap(location));
  if (wasMeantForAnother(*touch, location) || isOnItsWay(touch->view())) return;
  if (const auto page = as<UIScrollView>(touch->view()); page && page->isGliding()) lastTap_ = {};
  if (button == PointerButton::primary) endTypingBeside(*touch);
  const auto route = std::make_shared<TouchRoute>(touch);
  if (button == PointerButton::secondary) {
    for (auto& recognizer : route->recognizers())
      if (recognizer->takeSecondaryClick(route->touch())) return;
    return;
  }
  // A recogniser that waits for another touch fails if this one isn't for it.
  for (auto& earlier : std::vector(routes_))
    for (auto& recognizer : std::vector(earlier->recognizers()))
      if (recognizer->isUndecided() && !route->contains(*recognizer))
        recognizer->setState(UIGestureRecognizer::State::failed);
  // Must run before the new route joins routes_, or isFollowedBy() would find these recognisers
  // there and none would start again. One that an earlier touch still holds, such as a double tap
  // after its first click, keeps its state.
  for (auto& recognizer : route->recognizers())
    if (!isFollowedBy(*recognizer)) recognizer->startAgain();
  routes_.push_back(route);
  route->show(UITouchPhase::began);
  deliver();
}

void InputDispatcher::pointerMoved(CGPoint location) {
  pointer_.place = location;
  hover(touchAt(location));
  auto route = pressedRoute();
  if (!route) return;
  if (UITapGestureRecognizer::hasMoved(lastTap_.place, location)) lastTap_ = {};
  route->touch()->moveTo(location);
  route->show(UITouchPhase::moved);
  deliver();
}

void InputDispatcher::released(CGPoint location) {
  performWhatWasDue();
  auto route = pressedRoute();
  if (!route) return;
  // Until the timer fires, shown is infinite and any click at this place counts as repeated. Then
  // it holds the moment of firing, so a click made while the main thread was busy is still told
  // apart by its own time.
  lastTap_.due = inputTime() + timeToShow;
  lastTap_.shown = std::numeric_limits<double>::infinity();
  RunLoop::main().perform([this] { lastTap_.shown = RunLoop::main().now(); }, timeToShow);
  route->touch()->moveTo(location);
  route->show(UITouchPhase::ended);
  deliver();
}

void InputDispatcher::cancelled() {
  auto route = pressedRoute();
  if (!route) return;
  route->show(UITouchPhase::cancelled);
  deliver();
}

// Handlers called from here can change routes_, hence the copy. Finished routes are removed before
// the restart asks isFollowedBy(): a recogniser that another waiting route still needs must keep
// its state.
void InputDispatcher::deliver() {
  // A view sees the rest of an earlier touch before this one.
  for (auto& route : std::vector(routes_))
    if (!route->deliver()) break;
  std::vector<Ref<UIGestureRecognizer>> decided;
  for (auto& route : routes_) route->dropDecided(decided);
  std::erase_if(routes_, [](auto& route) { return route->isOver(); });
  for (auto& recognizer : decided)
    if (!isFollowedBy(*recognizer)) recognizer->startAgain();
}

// Recognisers

bool InputDispatcher::isFollowedBy(const UIGestureRecognizer& recognizer) const {
  return std::any_of(routes_.begin(), routes_.end(), [&](auto& route) { return route->contains(recognizer); });
}

bool InputDispatcher::mayBegin(UIGestureRecognizer& recognizer) {
  auto view = recognizer.view();
  if (!view) return false;
  for (auto& route : routes_)
    if (route->contains(recognizer) && route->isKeptFrom(recognizer)) return false;
  bool isAllowed = false;
  view->performAsCurrent([&] {
    auto delegate = recognizer.delegate();
    isAllowed = view->gestureRecognizerShouldBegin(recognizer) &&
                (!delegate || delegate->gestureRecognizerShouldBegin(recognizer));
  });
  return isAllowed;
}

// Clears the way for one recogniser. The routes are gathered first because cancelInView() and
// setState() may run handlers that change routes_. Others fail only if they are undecided and both
// sides agree, canPrevent() and canBePrevented().
void InputDispatcher::endForOthers(UIGestureRecognizer& recognizer) {
  std::vector<Ref<TouchRoute>> routes;
  std::copy_if(routes_.begin(), routes_.end(), std::back_inserter(routes),
               [&](auto& route) { return route->contains(recognizer); });
  if (recognizer.cancelsTouchesInView())
    for (auto& route : routes) route->cancelInView();
  for (auto& route : routes)
    for (auto& other : std::vector(route->recognizers()))
      if (other.get() != &recognizer && other->isUndecided() && recognizer.canPrevent(*other) &&
          other->canBePrevented(recognizer))
        other->setState(UIGestureRecognizer::State::failed);
}

// The pointer

void InputDispatcher::hover(const Ref<UITouch>& pointer) {
  // Goes from the view under the pointer outwards, so nested recognisers hover together. hovered_
  // holds the new list before anyone is told, and those that lost the pointer hear of it before
  // the others.
  std::vector<Ref<UIHoverGestureRecognizer>> found;
  for (auto view = pointer->view(); view; view = view->superview())
    for (auto& recognizer : view->gestureRecognizers())
      if (auto hover = as<UIHoverGestureRecognizer>(recognizer); hover && hover->isEnabled()) found.push_back(hover);
  for (auto& old : std::exchange(hovered_, found))
    if (std::find(found.begin(), found.end(), old) == found.end()) old->pointerMoved(pointer, false);
  for (auto& recognizer : found) recognizer->pointerMoved(pointer, true);
  pointer_.view = pointer->view();
  highlight_.follow(pointer->view());
}

// Keeps one look pending at most: the first change starts the timer, later ones only move
// lastChange.
void InputDispatcher::contentDidChange() {
  if (!pointer_.place) return;
  highlight_.follow(pointer_.view.lock());  // it may have another size
  pointer_.lastChange = CACurrentMediaTime();
  if (pointer_.willLook) return;
  pointer_.willLook = true;
  pointer_.firstChange = pointer_.lastChange;
  RunLoop::main().perform([this] { lookUnderPointer(); }, timeToRest);
}

void InputDispatcher::lookUnderPointer() {
  if (!pointer_.willLook) return;
  const auto now = CACurrentMediaTime();
  // With a change every 0.05 s lastChange is always too fresh, yet once 0.5 s have passed since
  // the first change the look happens anyway. A touch that is down puts it off for as long as it
  // lasts.
  const bool isMoving = now - pointer_.lastChange < timeToRest && now - pointer_.firstChange < longestUnrest;
  if (isMoving || pressedRoute()) return RunLoop::main().perform([this] { lookUnderPointer(); }, timeToRest);
  pointer_.willLook = false;
  if (!pointer_.place) return;
  const auto touch = touchAt(*pointer_.place);
  touch->view() == pointer_.view.lock() ? highlight_.follow(touch->view()) : hover(touch);
}

void InputDispatcher::pointerLeft() {
  pointer_.place.reset();
  auto nowhere = make<UITouch>(Weak<UIWindow>(), Weak<UIView>(), CGPoint{-1, -1});
  hover(nowhere);
}

// A trackpad never moves quite straight. Not every one tells when a gesture begins: then a pause does, or a clear way
// along the other axis.
CGPoint InputDispatcher::alongOneAxis(CGPoint delta) {
  constexpr double pause = 0.2;
  constexpr CGFloat clearWay = 10, clearTurn = 40;
  const auto now = inputTime();
  auto& [lastTurn, way, aside] = wheel_;
  // After {1, 1} and {2, 20} way is {3, 21} and the gesture is vertical, so {30, 9} scrolls by {0,
  // 9}. As it goes more than twice as far sideways as down, it collects in aside; at 40 points
  // aside becomes the new way. A turn that doesn't leave the axis empties it.
  if (now - std::exchange(lastTurn, now) > pause) way = aside = {};
  if (std::hypot(way.x, way.y) < clearWay) way = {way.x + delta.x, way.y + delta.y};
  const auto isSideways = [&] { return std::abs(way.x) > std::abs(way.y); };
  const bool leaves = std::abs(isSideways() ? delta.y : delta.x) > 2 * std::abs(isSideways() ? delta.x : delta.y);
  aside = leaves ? CGPoint{aside.x + delta.x, aside.y + delta.y} : CGPoint();
  if (std::hypot(aside.x, aside.y) >= clearTurn) way = std::exchange(aside, {});
  return isSideways() ? CGPoint{delta.x, 0} : CGPoint{0, delta.y};
}

void InputDispatcher::wheelBegan() { wheel_ = {}; }

void InputDispatcher::wheelTurned(CGPoint location, CGPoint delta, std::uint32_t modifiers) {
  if (modifiers & KeyModifiers::shift && delta.x == 0) std::swap(delta.x, delta.y);
  delta = alongOneAxis(delta);
  if (delta == CGPoint()) return;  // fingers that rest on a trackpad, or leave it
  const auto follows = [&](const Ref<UIScrollView>& scrollView) { return scrollView && scrollView->scrollBy(delta); };
  const auto over = touchAt(location)->view();
  scrolled(over);
  for (auto view = over; view; view = view->superview()) {
    const auto controller = view->viewController();
    if (follows(as<UIScrollView>(view))) return;
    if (controller && follows(controller->contentScrollView())) return;  // from a bar beside it
  }
}

void InputDispatcher::scrolled(const Ref<UIView>& over) {
  for (auto view = over; view; view = view->superview())
    for (auto& recognizer : std::vector(view->gestureRecognizers())) recognizer->wheelTurned(*over);
}

// Keys

bool InputDispatcher::keyPressed(const KeyPress& press) {
  modifiers_ = press.modifiers;
  pageInSight()->pressesBegan(press);
  if (auto& menu = MenuPresenter::shared(); menu.isOpen()) {  // no key does something behind it
    if (press.key != Key::escape) return KeyboardFocus::shared().handle(press);
    menu.close();
    return true;
  }
  const auto responder = UIResponder::firstResponder();
  const auto input = as<UIKeyInput>(responder);
  const auto give = [&] {
    bool isUsed = false;
    if (input) performWithTraits(responder, [&] { isUsed = input->handle(press); });
    return isUsed;
  };
  const bool isTyping = input && input->editor();
  if (isTyping && give()) return true;
  return KeyboardFocus::shared().handle(press) || (!isTyping && give()) ||
         UIMenuSystem::main().performKeyCommand(press);
}

// For tests and demos

void InputDispatcher::tap(UIView* view, std::optional<CGPoint> at, int count) {
  // The place is turned into screen coordinates once, so later clicks land there even if the first
  // one moved or hid the view. The run loop doesn't run in between.
  auto bounds = view->bounds();
  auto place = view->convertToScreen({at.value_or(CGPoint{bounds.midX(), bounds.midY()}), {}}).origin;
  for (; count > 0; count--) {
    pressed(place);
    released(place);
  }
}

// Both ends are converted up front, since the view may move along. Each step waits a sixtieth of a
// second, which gives the drag its speed.
void InputDispatcher::drag(UIView* view, CGPoint from, CGPoint to, int steps, UITouchType by) {
  constexpr double frame = 1 / 60.0;
  from = view->convertToScreen({from, {}}).origin;
  to = view->convertToScreen({to, {}}).origin;
  pressed(from, PointerButton::primary, 0, by);
  for (int step = 1; step <= steps; step++) {
    RunLoop::main().run(frame);
    auto share = CGFloat(step) / steps;
    pointerMoved({from.x + (to.x - from.x) * share, from.y + (to.y - from.y) * share});
  }
  released(to);
}

void InputDispatcher::type(const std::string& text) {
  // Cuts by character ranges, not single UTF-16 units, so a character of several units arrives as
  // one key press. A line break becomes Enter.
  for (NSInteger at = 0, end = utf16Length(text); at < end;) {
    auto range = characterRange(text, at);
    auto character = substring(text, range);
    keyPressed(character == "\n" ? KeyPress{Key::enter} : KeyPress{Key::text, character});
    at = range.end();
  }
}

// Drops routes without cancelling them, so no view hears of an end. A look that is still scheduled
// finds willLook cleared and does nothing.
void InputDispatcher::reset() {
  resetInputTime();
  routes_.clear();
  hovered_.clear();
  pointer_ = {};
  highlight_.follow(nullptr);
  modifiers_ = 0;
  wheel_ = {};
  lastTap_ = {};
}

}
