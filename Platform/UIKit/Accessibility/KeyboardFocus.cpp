/*
 * Moves the keyboard's focus from element to element and presses what has it. Keys come in through
 * handle(), which decides whether they are for the focus, and go on to use(), which first leads
 * back into sight and then steps, slides or presses. A new focus goes through take(), or through
 * set() where the page may scroll to it. Between keys, follow() redraws the ring and plans
 * findAgain(), which looks for the element, or for what replaced it, once its lists are at rest.
 * Stops are collected anew after what may change the page.
 */
#include "Platform/UIKit/Accessibility/KeyboardFocus.h"

#include <algorithm>
#include <utility>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Accessibility/AccessibleRow.h"
#include "Platform/UIKit/Accessibility/FocusRing.h"
#include "Platform/UIKit/Accessibility/KeyboardStops.h"
#include "Platform/UIKit/Accessibility/PageSection.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/MenuPresenter.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIScrollView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {

// To where it is out of sight. The others scroll the page.
constexpr auto returningKeys = {Key::tab, Key::left, Key::right, Key::up, Key::down, Key::enter, Key::text, Key::menu};

// Scrolls this list on, before the focus goes to another one.
bool scrollsOn(CGPoint way, const AccessibleElement& from, const AccessibleElement* next) {
  constexpr CGFloat distance = 120;
  // Goes from the innermost list outwards and ends at one that also holds the next element, for
  // the step stays inside that one. A list that can't move this way is passed over for the one
  // around it.
  for (auto& list : from.lists()) {
    if (next && list->contains(*next->view())) return false;
    if (!list->scrollBy({way.x * distance, way.y * distance})) continue;
    UIApplication::shared()->update();
    return true;
  }
  return false;
}

Ref<UIView> fieldTypedInto() {
  const auto view = as<UIView>(UIResponder::firstResponder());
  return view && isTypedInto(*view) ? view : nullptr;
}

// As a video does. A ring around it would only lie over its controls.
bool fillsScreen(const AccessibleElement& element) {
  // One point is allowed for rounding, and one direction is enough, as for a wide picture on a
  // high screen, if it also lies over the middle.
  const auto screen = UIScreen::main()->bounds(), place = element.placeNow();
  const bool reachesAcross = place.width() > screen.width() - 1 || place.height() > screen.height() - 1;
  return reachesAcross && place.contains({screen.midX(), screen.midY()}) && element.lists().empty();
}

}

KeyboardFocus& KeyboardFocus::shared() {
  // Made with new and not deleted, so no destructor runs at exit while something may still use it.
  static auto& shared = *new KeyboardFocus;
  return shared;
}

Ref<UIAccessible> KeyboardFocus::element() const { return focus_.path.element(); }

// Keys

bool KeyboardFocus::handle(const KeyPress& key) {
  const bool isShifted = key.modifiers == KeyModifiers::shift;
  const bool isTab = key.key == Key::tab && (key.modifiers == 0 || isShifted);
  if (!isTab && key.modifiers != 0) return false;
  // startsAtSelectedRow() stands last because it takes the focus when it answers true; it isn't
  // asked where a focus is there or a menu is open.
  const bool isForIt = isTab || focus_.isThere || MenuPresenter::shared().isOpen() || startsAtSelectedRow(key.key);
  if (!isForIt || (key.key == Key::text && key.text != " ")) return false;
  if (key.key != Key::text && key.key != Key::enter) return use(key);
  // A held key presses once: its repeats get the remembered answer and don't reach use(), even if
  // the focus has gone to another page since.
  if (!key.isRepeated) hasPressed_ = use(key);
  return hasPressed_;
}

bool KeyboardFocus::use(const KeyPress& key) {
  // Noted before returnsToSight(), which may end a scroll and thereby move the focus. If the
  // element is another one afterwards, Return, Space and the menu key are used up without pressing
  // it.
  const auto marked = isOutOfSight() ? nullptr : element();  // nothing else is pressed
  if (key.key == Key::text && !marked) return false;  // Space scrolls on
  if (returnsToSight(key.key)) return true;
  if (key.key == Key::tab) return step(key.modifiers == 0 ? 1 : -1);
  // Reached by keys outside of returningKeys, such as Home: they don't move a scale that is out of
  // sight.
  if (isOutOfSight()) return false;
  const AccessibleElement focused{.source = element()};
  switch (key.key) {
    case Key::home:
    case Key::end:
      return focused.slideTo(key.key == Key::home ? 0 : 1);
    case Key::left:
      return focused.slide(-1) || go({-1, 0});
    case Key::right:
      return focused.slide(1) || go({1, 0});
    case Key::up:
      return go({0, -1});
    case Key::down:
      return go({0, 1});
    case Key::enter:
    case Key::text:
      return focused.source == marked ? press() : true;
    case Key::menu:
      return focused.source == marked ? openMenu() : true;
    default:
      return false;
  }
}

// Then the key does nothing else.
bool KeyboardFocus::returnsToSight(Key key) {
  if (std::ranges::count(returningKeys, key) == 0) return false;
  endScrolling();
  if (comeIntoSight()) {
    const AccessibleRow row(as<UIView>(element()));  // a selection that follows the arrows does so from here
    if ((key == Key::up || key == Key::down) && row.takesSelectionAlong()) row.takeSelection();
    return true;
  }
  // comeAlong() has already chosen this element, so the key reveals it instead of stepping past
  // it.
  if (!focus_.isNext || !element() || !isOutOfSight()) return false;
  set(element());
  return true;
}

// A key goes on from where the one before leads.
void KeyboardFocus::endScrolling() {
  // drop() empties sentList_, so a list that a finger has sent since isn't stopped here.
  // findAgain() runs at once, as the key goes on from its result.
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
  if (!row && !clicked_.isFar(stops)) return false;  // something lies over it
  focus_.startedByClick = true;
  // Also called without a row, as it marks the focus as being there and resets the flags; the path
  // it leaves is then replaced by the clicked one.
  take(row);
  if (!row) focus_.path = clicked_;  // the key itself leads to what is in sight
  return true;
}

// What stands beside a text may go when nobody writes there any more, as the button that ends a search.
Ref<UIAccessible> KeyboardFocus::endTyping() const {
  const auto field = MenuPresenter::shared().isOpen() ? nullptr : fieldTypedInto();
  if (!field) return element();
  field->resignFirstResponder();
  UIApplication::shared()->update();
  return field;
}

bool KeyboardFocus::step(int by) {
  // Comes before the stops are collected, because the page may change when the field is left.
  auto from = endTyping();
  const KeyboardStops stops;
  if (stops.isEmpty()) return false;
  if (focus_.isThere && !stops.find(from)) {  // it has just gone, or takes no taps
    // On an empty page the element found here gets the focus itself. Otherwise it is just where
    // the step begins, so Tab goes one beyond it.
    from = focus_.history.find(focus_.path, stops);
    if (from && focus_.path.isPageEmpty(stops)) {
      set(from);
      return true;
    }
  }
  focus_.startedByClick = false;
  const auto now = stops.find(from);
  const auto next = stops.next(now, by);
  const PageSection section(now ? stops[*now].view() : nullptr);
  // Wrapping round leaves the page: forward from the last of five stops, 4, next is 0, and 0 > 4
  // is false while by > 0 is true. Without a present stop, now is empty and compares as less than
  // any index.
  const bool staysInPage = section.isInPage(*stops[next].view()) && (next > now) == (by > 0);
  // Noted while the stops are fresh, since revealBeyond() may scroll and so replace the views that
  // they name.
  FocusPath other(stops[next].source);
  other.follow(stops);
  auto target = staysInPage ? stops[next].source : section.revealBeyond(by);
  if (!target) target = other.find({});  // the page may have made its views anew
  if (!target) return false;
  // Who comes round again begins where the page does, not where it was left.
  const bool comesRound = now && !staysInPage && other.element() == target && by > 0;
  const auto start = comesRound ? PageSection(AccessibleElement{.source = target}.view()).revealStart() : nullptr;
  set(start ? start : target);
  return true;
}

bool KeyboardFocus::go(CGPoint way) {
  // Limits how far one key searches: five scrolls of 120 points are 600.
  constexpr int attempts = 5;
  const auto lists = focus_.path.lists();
  const auto shelf = way.x != 0 && !lists.empty() ? lists.front() : nullptr;
  const auto start = shelf ? shelf->contentOffset() : CGPoint();
  for (int i = 0; i < attempts; ++i) {
    const KeyboardStops stops;
    const auto now = stops.find(element());
    // The focused view has been scrolled out of existence, so the search ends and the shelf goes
    // back to its start.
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
    // The selection moves within the same lists; a step out of them moves the focus alone.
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

bool KeyboardFocus::press() {
  const auto element = this->element();
  if (!element) return false;
  // While isPressing_ is set, drop() does nothing, so what the press sets off can't end the focus.
  // awaitsAnswer is set here because take() has cleared it.
  isPressing_ = focus_.awaitsAnswer = true;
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
  isPressing_ = focus_.awaitsAnswer = true;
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

// Where it is

void KeyboardFocus::set(const Ref<UIAccessible>& element) {
  // Choosing and revealing are kept apart, so that take() can be used where the page must stay as
  // it is.
  take(element);
  AccessibleElement{.source = element}.reveal();
}

void KeyboardFocus::take(const Ref<UIAccessible>& element) {
  const auto menu = MenuPresenter::shared().panel();
  focus_.path = FocusPath(element);
  focus_.path.pointAtElement();
  focus_.awaitsAnswer = focus_.isNext = false;
  // Decided when the focus begins and kept while it moves on, since exchange() answers whether it
  // was there before.
  if (!std::exchange(focus_.isThere, true)) focus_.isOnlyInMenu = menu != nullptr;
  const auto own = AccessibleElement{.source = element}.view();
  if (own && isTypedInto(*own)) {
    own->becomeFirstResponder();
  } else if (const auto field = menu ? nullptr : fieldTypedInto()) {
    field->resignFirstResponder();
  }
  if (menu && own && menu->contains(*own)) {
    menu->layoutIfNeeded();  // it may have opened in this turn
    const auto place = own->convertTo(own->bounds(), nullptr);
    MenuPresenter::shared().follow({place.midX(), place.midY()});
  }
  showRing();
}

bool KeyboardFocus::isTyping() const {
  const auto field = fieldTypedInto();
  return field && field == element();
}

bool KeyboardFocus::isOutOfSight() const {
  const auto element = this->element();
  if (isTyping()) return false;
  // A row whose list has no view for it at the moment counts as out of sight, not as gone.
  if (!element) return focus_.isThere && focus_.path.isFar({});
  return !AccessibleElement{.source = element}.isSeen() && KeyboardStops().find(element);
}

bool KeyboardFocus::comeIntoSight() {
  // What is in sight is judged where the lists come to rest. take() then leaves them there.
  for (auto& list : focus_.path.lists()) list->comeToRest();
  const auto next = isOutOfSight() ? focus_.path.successor({}) : nullptr;
  if (next) take(next);
  return next != nullptr;
}

void KeyboardFocus::comeAlong(const UIScrollView& list, int end) {
  const auto isAround = [&](auto& each) { return each.get() == &list; };
  const auto lists = focus_.path.lists();
  if (isTyping() || std::ranges::none_of(lists, isAround)) return;
  if (end == 0) {
    focus_.path.leaveByEdge();
    return void(comeIntoSight());
  }
  for (auto& each : lists) each->comeToRest();
  const KeyboardStops stops;
  const auto isInside = [&](auto& each) { return list.contains(*each.view()); };
  // What is seen comes first. Failing that, the outermost element of the list gets the focus
  // unseen, and isNext makes the next key reveal it.
  auto next = stops.outermost(end, [&](auto& each) { return isInside(each) && each.isSeen(); });
  const bool isSeen = next.has_value();
  if (!isSeen) next = stops.outermost(end, isInside);
  if (next) take(stops[*next].source);
  focus_.isNext = next && !isSeen;
}

void KeyboardFocus::sent(const Ref<UIScrollView>& list) {
  sentList_ = list;
  for (auto& shelf : focus_.path.lists())  // nobody sees where it would come to rest
    if (shelf != list) shelf->comeToRest();
}

void KeyboardFocus::drop(const Weak<UIView>& clicked) {
  if (isPressing_) return;
  clicked_ = FocusPath(rowAround(clicked.lock()));
  sentList_.reset();
  if (focus_.isThere) end();
}
void KeyboardFocus::end() {
  focus_ = {};
  showRing();
}

void KeyboardFocus::follow() {
  if (!focus_.isThere) return;
  if (focus_.isOnlyInMenu && !MenuPresenter::shared().isOpen()) return end();
  showRing();
  // Updates may come in quick succession; one search is pending at a time.
  if (std::exchange(isLooking_, true)) return;
  constexpr double pause = 0.1;  // a page that goes takes its time
  RunLoop::main().perform([this] { findAgain(); }, pause);
}

void KeyboardFocus::findAgain() {
  // Cleared before the lists are asked, or follow() would plan no further search while one of them
  // still moves.
  isLooking_ = false;
  if (!focus_.isThere) return;
  const auto lists = focus_.path.lists();
  if (std::ranges::any_of(lists, &UIScrollView::isMoving)) return follow();
  for (auto& list : lists) list->layoutIfNeeded();
  focus_.history.followPlaces();
  const KeyboardStops stops;
  const auto field = fieldTypedInto();
  const auto now = element();
  if (field && field != now && stops.find(field)) {  // the page wants it there
    if (!stops.find(now)) focus_.history.keep(focus_.path);
    return take(field);
  }
  if (stops.isBusy(now)) return;
  if (stops.find(now)) {
    const AccessibleElement shown{.source = now};
    // Hidden at the very place where the ring last stood: something came over it. After a scroll
    // the place differs, and the page is left alone.
    const bool isCovered = focus_.awaitsAnswer && !shown.isSeen() && shown.placeNow() == focus_.path.place();
    if (isCovered) shown.reveal();  // by a bar that wasn't there
    return focus_.path.follow(stops);
  }
  if (focus_.path.isFar(stops)) return showRing();
  if (focus_.path.isPageEmpty(stops)) {
    focus_.path.setPlace({});  // what comes is another page, which begins at its top
    return showRing();
  }
  const auto same = focus_.path.find(stops);
  const auto next = same ? same : focus_.history.find(focus_.path, stops);
  if (!next) return stops.isEmpty() ? showRing() : end();
  // || binds before ?:, so the same element, or a substitute in sight, is taken without scrolling;
  // a substitute out of sight is revealed.
  same || AccessibleElement{.source = next}.isSeen() ? take(next) : set(next);
}

void KeyboardFocus::showRing() {
  const AccessibleElement focused{.source = element()};
  const auto view = focused.view();
  const auto menu = MenuPresenter::shared().panel();
  const bool isMarked = view && !(menu && menu->contains(*view)) && !fillsScreen(focused) && focused.isSeen() &&
                        !(focus_.startedByClick && AccessibleRow(view).staysSelected());
  if (!isMarked && !ring_) return;
  if (!ring_) ring_ = make<FocusRing>();
  if (ring_->isHidden() == isMarked) ring_->setHidden(!isMarked);
  if (!isMarked) return;
  // Noted for marked elements alone, so that the place stays the one where it was last seen when
  // it disappears.
  focus_.path.setPlace(focused.placeNow());
  ring_->surround(focused);
}

void KeyboardFocus::reset() {
  // isPressing_ has to be cleared first, or drop() would return at once.
  isPressing_ = isLooking_ = false;
  drop();
  ring_.reset();
}

}
