#include "Platform/UIKit/Accessibility/KeyboardFocus.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Accessibility/AccessibleRow.h"
#include "Platform/UIKit/Accessibility/AdjustableControl.h"
#include "Platform/UIKit/Accessibility/FocusRing.h"
#include "Platform/UIKit/Accessibility/KeyboardStops.h"
#include "Platform/UIKit/Accessibility/PageSection.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/MenuPresenter.h"
#include "Platform/UIKit/Controls/UIControl.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIScrollView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {

// Where it is out of sight. The others scroll the page.
constexpr auto keysThatLookForIt = {Key::tab, Key::left, Key::right, Key::up, Key::down, Key::enter, Key::menu};

// Scrolls this list on, before the focus goes to another one.
bool scrollsOn(CGPoint way, const AccessibleElement& from, const AccessibleElement* next) {
  constexpr CGFloat distance = 120;
  for (auto& list : from.lists()) {
    if (next && list->contains(*next->view())) return false;
    if (!list->scrollBy({way.x * distance, way.y * distance})) continue;
    UIApplication::shared()->update();
    return true;
  }
  return false;
}

bool isTypedInto(const Ref<UIResponder>& responder) {
  const auto view = as<UIView>(responder);
  return view && isTypedInto(*view);
}

// As a video does. A ring around it would only lie over its controls.
bool fillsScreen(const AccessibleElement& element) {
  const auto screen = UIScreen::main()->bounds(), place = element.placeNow();
  const bool reachesAcross = place.width() > screen.width() - 1 || place.height() > screen.height() - 1;
  return reachesAcross && place.contains({screen.midX(), screen.midY()}) && element.lists().empty();
}

}

KeyboardFocus& KeyboardFocus::shared() {
  static auto& shared = *new KeyboardFocus;
  return shared;
}

Ref<UIAccessible> KeyboardFocus::element() const { return path_.element(); }

bool KeyboardFocus::handle(const KeyPress& key) {
  const bool isShifted = key.modifiers == KeyModifiers::shift;
  const bool isTab = key.key == Key::tab && (key.modifiers == 0 || isShifted);
  const auto isForIt = [&] { return isActive_ || MenuPresenter::shared().isOpen() || startsAtSelectedRow(key.key); };
  if (!isTab && (key.modifiers != 0 || !isForIt())) return false;
  if (key.key == Key::text && key.text != " ") return false;
  if (key.key != Key::text && key.key != Key::enter) return use(key);
  if (!key.isRepeated) hasPressed_ = use(key);
  return hasPressed_;
}

bool KeyboardFocus::use(const KeyPress& key) {
  const auto marked = isOutOfSight() ? nullptr : element();  // nothing else is pressed
  if (key.key == Key::text && !marked) return false;  // Space scrolls on
  const bool looksForIt = key.key == Key::text || std::ranges::count(keysThatLookForIt, key.key) > 0;
  if (looksForIt) endScrolling();
  if (looksForIt && comeIntoSight()) {
    const AccessibleRow row(as<UIView>(element()));  // a selection that follows the arrows does so from here
    const bool isSelecting = (key.key == Key::up || key.key == Key::down) && row.takesSelectionAlong();
    if (isSelecting) row.takeSelection();
    return true;
  }
  if (looksForIt && isNext_ && element() && isOutOfSight()) {
    set(element());
    return true;
  }
  if (key.key == Key::tab) return step(key.modifiers == 0 ? 1 : -1);
  if (isOutOfSight()) return false;
  switch (key.key) {
    case Key::home:
    case Key::end:
      return adjustTo(key.key == Key::home ? 0 : 1);
    case Key::left:
      return adjust(-1) || go({-1, 0});
    case Key::right:
      return adjust(1) || go({1, 0});
    case Key::up:
      return go({0, -1});
    case Key::down:
      return go({0, 1});
    case Key::enter:
    case Key::text:
      return element() == marked ? press() : true;
    case Key::menu:
      return element() == marked ? openMenu() : true;
    default:
      return false;
  }
}

// A key goes on from where the one before leads.
void KeyboardFocus::endScrolling() {
  const auto list = sentList_.lock();
  if (!list || !list->isMoving()) return;
  list->comeToRest();
  findAgain();
}

// In a list whose rows stay selected, the keys go on from the one that was clicked.
bool KeyboardFocus::startsAtSelectedRow(Key key) {
  const bool isForIt = key == Key::up || key == Key::down || key == Key::enter;
  if (!isForIt || !clicked_.isAtSelectedRow()) return false;
  endScrolling();
  const KeyboardStops stops;
  const auto row = clicked_.find(stops);
  startedByClick_ = row || clicked_.isFar(stops);  // else something lies over it
  if (startedByClick_) take(row);
  if (startedByClick_ && !row) path_ = clicked_;  // the key itself leads to what is in sight
  return startedByClick_;
}

void KeyboardFocus::set(const Ref<UIAccessible>& element) {
  take(element);
  AccessibleElement{.source = element}.reveal();
}

void KeyboardFocus::take(const Ref<UIAccessible>& element) {
  const auto menu = MenuPresenter::shared().panel();
  path_ = FocusPath(element);
  path_.pointAtElement();
  awaitsAnswer_ = isNext_ = false;
  if (!std::exchange(isActive_, true)) isOnlyInMenu_ = menu != nullptr;
  const auto own = AccessibleElement{.source = element}.view();
  if (isTypedInto(own)) {
    own->becomeFirstResponder();
  } else if (const auto typed = UIResponder::firstResponder(); !menu && isTypedInto(typed)) {
    typed->resignFirstResponder();
  }
  if (menu && own && menu->contains(*own)) {
    menu->layoutIfNeeded();  // it may have opened in this turn
    const auto place = own->convertTo(own->bounds(), nullptr);
    MenuPresenter::shared().follow({place.midX(), place.midY()});
  }
  showRing();
}

// What stands beside a text may go when nobody writes there any more, as the button that ends a search.
Ref<UIAccessible> KeyboardFocus::endTyping() const {
  const auto typed = UIResponder::firstResponder();
  if (MenuPresenter::shared().isOpen() || !isTypedInto(typed)) return element();
  typed->resignFirstResponder();
  UIApplication::shared()->update();
  return as<UIAccessible>(typed);
}

bool KeyboardFocus::isTyping() const {
  const auto typed = UIResponder::firstResponder();
  return isTypedInto(typed) && as<UIAccessible>(typed) == element();
}

bool KeyboardFocus::isOutOfSight() const {
  const auto element = this->element();
  if (isTyping()) return false;
  if (!isActive_ || !element) return isActive_ && path_.isFar({});
  return !AccessibleElement{.source = element}.isSeen() && KeyboardStops().find(element);
}

bool KeyboardFocus::comeIntoSight() {
  for (auto& list : path_.lists()) list->comeToRest();
  const auto next = isOutOfSight() ? path_.successor({}) : nullptr;
  if (next) take(next);
  return next != nullptr;
}

void KeyboardFocus::comeAlong(const UIScrollView& list, int end) {
  const auto isAround = [&](auto& each) { return each.get() == &list; };
  const auto lists = path_.lists();
  if (!isActive_ || isTyping() || std::ranges::none_of(lists, isAround)) return;
  if (end == 0) {
    path_.leaveByEdge();
    return void(comeIntoSight());
  }
  for (auto& each : lists) each->comeToRest();
  const KeyboardStops stops;
  const auto isInside = [&](auto& each) { return list.contains(*each.view()); };
  auto next = stops.outermost(end, [&](auto& each) { return isInside(each) && each.isSeen(); });
  const bool isSeen = next.has_value();
  if (!isSeen) next = stops.outermost(end, isInside);
  if (next) take(stops[*next].source);
  isNext_ = next && !isSeen;
}

void KeyboardFocus::sent(const Ref<UIScrollView>& list) {
  sentList_ = list;
  for (auto& shelf : path_.lists())  // nobody sees where it would come to rest
    if (shelf != list) shelf->comeToRest();
}

bool KeyboardFocus::step(int by) {
  auto from = endTyping();
  const KeyboardStops stops;
  if (stops.isEmpty()) return false;
  if (isActive_ && !stops.find(from)) {  // it has just gone, or takes no taps
    from = whereItIs(stops);
    if (from && path_.isPageEmpty(stops)) {
      set(from);
      return true;
    }
  }
  startedByClick_ = false;
  const auto now = stops.find(from);
  const auto next = stops.next(now, by);
  const PageSection section(now ? stops[*now].view() : nullptr);
  const bool staysInPage = section.isInPage(*stops[next].view()) && (next > now) == (by > 0);
  FocusPath other(stops[next].source);
  other.follow(stops);
  auto target = staysInPage ? stops[next].source : revealFurther(section, by);
  if (!target) target = other.find({});  // the page may have made its views anew
  if (!target) return false;
  set(now && !staysInPage && other.element() == target && by > 0 ? startOfPage(target) : target);
  return true;
}

// The next in a page that only makes what is near. Without one, the page stays where it was.
Ref<UIAccessible> KeyboardFocus::revealFurther(const PageSection& from, int by) {
  const auto isBeyond = [&](auto& each) { return from.isFollowedBy(*each.view(), by); };
  for (auto far = from; far.revealNext(by);) {
    const KeyboardStops stops;
    if (const auto found = stops.firstBeyond(by, isBeyond)) return stops[*found].source;
  }
  from.revealAgain();
  return nullptr;
}

// Who comes round again begins where the page does, not where it was left.
Ref<UIAccessible> KeyboardFocus::startOfPage(const Ref<UIAccessible>& element) {
  const PageSection section(AccessibleElement{.source = element}.view());
  if (!section.revealStart()) return element;
  const KeyboardStops stops;
  const auto start = stops.first([&](auto& each) { return section.isInPage(*each.view()); });
  return start ? stops[*start].source : element;
}

bool KeyboardFocus::go(CGPoint way) {
  constexpr int attempts = 5;
  const auto lists = path_.lists();
  const auto shelf = way.x != 0 && !lists.empty() ? lists.front() : nullptr;
  const auto start = shelf ? shelf->contentOffset() : CGPoint();
  for (int i = 0; i < attempts; ++i) {
    const KeyboardStops stops;
    const auto now = stops.find(element());
    if (!now && shelf && shelf->contentOffset() != start) break;
    if (!now && i == 0) {  // it has just gone, as a bar's button that changes with the page
      findAgain();
      continue;
    }
    if (!now) return step(way.x + way.y > 0 ? 1 : -1);
    const auto next = stops.towards(way, *now);
    if (scrollsOn(way, stops[*now], next ? &stops[*next] : nullptr)) continue;  // a list makes only what is near
    const AccessibleRow row(stops[*now].view());
    const bool takesSelection = way.y != 0 && row.takesSelectionAlong();
    if (!next) return takesSelection;  // at its end the key isn't for the page that it opened
    const AccessibleRow nextRow(stops[*next].view());
    const bool isSelecting = takesSelection && stops[*now].lists() == stops[*next].lists();
    set(stops[*next].source);
    if (isSelecting) nextRow.takeSelection();
    return true;
  }
  if (shelf) shelf->setContentOffset(start);  // only texts follow there
  return true;
}

bool KeyboardFocus::goToRowsBeside(const Ref<UIAccessible>& field) {
  endScrolling();
  const KeyboardStops stops;
  const auto place = stops.find(field);
  const auto row = place ? stops.firstRowBeside(*place) : std::nullopt;
  if (row) set(stops[*row].source);
  return row.has_value();
}

bool KeyboardFocus::adjust(int toTheRight) {
  const auto view = as<UIView>(element());
  const auto control = as<AdjustableControl>(view);
  if (!control) return false;
  const auto by = (view->isRightToLeft() ? -toTheRight : toTheRight) * control->stepOfKeys();
  return adjustTo(control->share() + by);
}
bool KeyboardFocus::adjustTo(double share) {
  const auto view = as<UIView>(element());
  const auto control = as<AdjustableControl>(view);
  if (!control) return false;
  control->setShare(std::clamp(share, 0., 1.));
  UIAccessibility::post(UIAccessibility::Notification::announcement, AccessibleElement{.source = view}.value());
  return true;
}

bool KeyboardFocus::press() {
  const auto element = this->element();
  if (!element) return false;
  isPressing_ = awaitsAnswer_ = true;
  AccessibleElement{.source = element}.press();
  isPressing_ = false;
  return true;
}
void KeyboardFocus::press(const Ref<UIAccessible>& element) {
  set(element);
  press();
}
void KeyboardFocus::perform(const UIAccessibilityCustomAction& action, const Ref<UIAccessible>& element) {
  set(element);
  isPressing_ = awaitsAnswer_ = true;
  action.handler();
  isPressing_ = false;
}

bool KeyboardFocus::openMenu() {
  const KeyboardStops stops;
  const auto now = stops.find(element());
  if (!now) return false;
  isPressing_ = true;
  stops[*now].openMenu();
  isPressing_ = false;
  return true;
}
void KeyboardFocus::openMenu(const Ref<UIAccessible>& element) {
  set(element);
  openMenu();
}

void KeyboardFocus::drop(const Weak<UIView>& clicked) {
  if (isPressing_) return;
  clicked_ = FocusPath(rowAround(clicked.lock()));
  sentList_.reset();
  if (isActive_) end();
}
void KeyboardFocus::end() {
  isActive_ = startedByClick_ = isNext_ = false;
  path_ = {};
  formerPaths_.clear();
  showRing();
}

void KeyboardFocus::follow() {
  if (!isActive_) return;
  if (isOnlyInMenu_ && !MenuPresenter::shared().isOpen()) return end();
  showRing();
  if (std::exchange(isLooking_, true)) return;
  constexpr double pause = 0.1;  // a page that goes takes its time
  RunLoop::main().perform([this] { findAgain(); }, pause);
}

void KeyboardFocus::findAgain() {
  isLooking_ = false;
  if (!isActive_) return;
  const auto lists = path_.lists();
  if (std::ranges::any_of(lists, &UIScrollView::isMoving)) return follow();
  for (auto& list : lists) list->layoutIfNeeded();
  for (auto& each : formerPaths_) each.followPlace();
  const KeyboardStops stops;
  const auto typed = UIResponder::firstResponder();
  const auto field = isTypedInto(typed) ? as<UIAccessible>(typed) : nullptr;
  const auto now = element();
  if (field && field != now && stops.find(field)) {  // the page wants it there
    if (!stops.find(now)) keepForLater();
    return take(field);
  }
  if (stops.isBusy(now)) return;
  if (stops.find(now)) {
    const AccessibleElement shown{.source = now};
    if (awaitsAnswer_ && !shown.isSeen() && shown.placeNow() == path_.place()) shown.reveal();  // a bar covers it now
    return path_.follow(stops);
  }
  if (path_.isFar(stops)) return showRing();
  if (path_.isPageEmpty(stops)) {
    path_.setPlace({});  // what comes is another page, which begins at its top
    return showRing();
  }
  const auto same = path_.find(stops);
  AccessibleElement next{.source = same ? same : whereItIs(stops)};
  if (!next.source) return stops.isEmpty() ? showRing() : end();
  next.place = next.placeNow();
  same || next.isSeen() ? take(next.source) : set(next.source);
}

// The same in new views, else what took its place. With its page, or behind a menu, it has gone for as long as that is
// so: then what had the focus before has it again, or the new page begins.
Ref<UIAccessible> KeyboardFocus::whereItIs(const KeyboardStops& stops) {
  const auto search = [&](const FocusPath& path) {
    const auto same = path.find(stops);
    return same ? same : path.successor(stops);
  };
  if (const auto here = search(path_)) return here;
  for (auto former = formerPaths_.end(); former != formerPaths_.begin();) {
    const auto back = search(*--former);
    if (!back) continue;
    formerPaths_.erase(former, formerPaths_.end());
    return back;
  }
  const auto& lastOnPage = path_.isInMenu() && !formerPaths_.empty() ? formerPaths_.back() : path_;
  const auto first = lastOnPage.firstBeyond(stops);
  if (first) keepForLater();
  return first;
}

void KeyboardFocus::keepForLater() {
  std::erase_if(formerPaths_, [&](auto& each) { return each.isOnPageOf(path_); });
  formerPaths_.push_back(path_);
}

void KeyboardFocus::showRing() {
  const AccessibleElement focused{.source = isActive_ ? element() : nullptr};
  const auto view = focused.view();
  const auto menu = MenuPresenter::shared().panel();
  const bool isMarked = view && !(menu && menu->contains(*view)) && !fillsScreen(focused) && focused.isSeen() &&
                        !(startedByClick_ && AccessibleRow(view).staysSelected());
  if (!isMarked && !ring_) return;
  if (!ring_) ring_ = make<FocusRing>();
  if (ring_->isHidden() == isMarked) ring_->setHidden(!isMarked);
  if (!isMarked) return;
  path_.setPlace(focused.placeNow());
  ring_->surround(focused);
}

void KeyboardFocus::reset() {
  isPressing_ = isLooking_ = false;
  drop();
  ring_.reset();
}

}
