#include "Platform/UIKit/Accessibility/KeyboardFocus.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Accessibility/AccessibleElements.h"
#include "Platform/UIKit/Accessibility/AccessibleRow.h"
#include "Platform/UIKit/Accessibility/AdjustableControl.h"
#include "Platform/UIKit/Accessibility/FocusRing.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/MenuPresenter.h"
#include "Platform/UIKit/Controls/UIControl.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIScrollView.h"

namespace {

void collectPressable(const std::vector<AccessibleElement>& from, std::vector<AccessibleElement>& to) {
  for (auto& each : from) {
    const auto control = as<UIControl>(each.source);
    if (each.isPressable && (!control || control->isEnabled())) to.push_back(each);
    collectPressable(each.inner, to);
  }
}
std::vector<AccessibleElement> pressableElements() {
  std::vector<AccessibleElement> result;
  collectPressable(accessibleElements(), result);
  return result;
}
auto elementFor(const std::vector<AccessibleElement>& all, const Ref<UIAccessible>& wanted) {
  return std::find_if(all.begin(), all.end(), [&](auto& each) { return wanted && each.source == wanted; });
}

// In the same list as long as there is one, then in the list around it.
const AccessibleElement* nearestTowards(CGPoint way, const AccessibleElement& now,
                                        const std::vector<AccessibleElement>& all) {
  constexpr double leavingAList = 5000, besideIt = 4, offItsMiddle = 0.5;
  const auto lists = now.lists();
  const auto& from = now.place;
  const AccessibleElement* best = nullptr;
  auto least = std::numeric_limits<double>::max();
  for (auto& each : all) {
    const auto view = each.view();
    const auto& to = each.place;
    const auto ahead = way.x * (to.midX() - from.midX()) + way.y * (to.midY() - from.midY());
    const auto gap = way.x != 0 ? std::max({0., to.minY() - from.maxY(), from.minY() - to.maxY()})
                                : std::max({0., to.minX() - from.maxX(), from.minX() - to.maxX()});
    const auto aside = way.x != 0 ? std::abs(to.midY() - from.midY()) : std::abs(to.midX() - from.midX());
    const bool isInside = now.view()->contains(*view);  // the buttons of a row are only reached sideways
    if (&each == &now || ahead <= 1 || (way.x != 0 ? gap > 0 : isInside)) continue;
    const auto left = std::ranges::count_if(lists, [&](auto& list) { return !list->contains(*view); });
    const auto cost = ahead + gap * besideIt + aside * offItsMiddle + double(left) * leavingAList;
    if (cost >= least) continue;
    least = cost;
    best = &each;
  }
  return best;
}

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

}

KeyboardFocus& KeyboardFocus::shared() {
  static auto& shared = *new KeyboardFocus;
  return shared;
}

Ref<UIAccessible> KeyboardFocus::element() const {
  const auto element = element_.lock();
  const auto view = element ? AccessibleElement{.source = element}.view() : nullptr;
  return view && view->window() ? element : nullptr;
}

bool KeyboardFocus::handle(const KeyPress& key) {
  const bool isShifted = key.modifiers == KeyModifiers::shift;
  if (key.key == Key::tab && (key.modifiers == 0 || isShifted)) return step(isShifted ? -1 : 1);
  if (key.modifiers != 0 || !(isActive_ || MenuPresenter::shared().isOpen() || startsAtSelectedRow(key.key)))
    return false;
  switch (key.key) {
    case Key::left:
      return adjust(-1) || go({-1, 0});
    case Key::right:
      return adjust(1) || go({1, 0});
    case Key::up:
      return go({0, -1});
    case Key::down:
      return go({0, 1});
    case Key::enter:
      return press();
    case Key::text:
      return key.text == " " && press();
    case Key::menu:
      return openMenu();
    default:
      return false;
  }
}

// In a list whose rows stay selected, the keys go on from the one that was clicked.
bool KeyboardFocus::startsAtSelectedRow(Key key) {
  if (key != Key::up && key != Key::down && key != Key::enter) return false;
  auto row = clicked_.lock();
  while (row && !AccessibleRow(row).staysSelected()) row = row->superview();
  startedByClick_ = row != nullptr;
  if (row) take(row);
  return startedByClick_;
}

void KeyboardFocus::set(const Ref<UIAccessible>& element) {
  take(element);
  AccessibleElement{.source = element}.reveal();
}

void KeyboardFocus::take(const Ref<UIAccessible>& element) {
  const auto menu = MenuPresenter::shared().panel();
  element_ = element;
  if (!std::exchange(isActive_, true)) isOnlyInMenu_ = menu != nullptr;
  enclosingViews_.clear();
  const auto own = AccessibleElement{.source = element}.view();
  for (auto view = own; view; view = view->superview()) enclosingViews_.push_back(view);
  if (isTypedInto(own)) {
    own->becomeFirstResponder();
  } else if (const auto typed = UIResponder::firstResponder(); !menu && isTypedInto(typed)) {
    typed->resignFirstResponder();
  }
  if (menu && own && menu->contains(*own)) {
    const auto place = own->convertTo(own->bounds(), nullptr);
    MenuPresenter::shared().follow({place.midX(), place.midY()});
  }
  showRing();
}

bool KeyboardFocus::step(int by) {
  const auto all = pressableElements();
  if (all.empty()) return false;
  startedByClick_ = false;
  auto now = elementFor(all, element());
  if (now == all.end()) now = elementFor(all, as<UIAccessible>(UIResponder::firstResponder()));
  const auto count = std::ptrdiff_t(all.size());
  const auto at = now != all.end() ? now - all.begin() + by : by > 0 ? 0 : -1;
  std::erase_if(formerElements_, [&](auto& each) { return elementFor(all, each.lock()) != all.end(); });
  set(all[std::size_t((at + count) % count)].source);
  return true;
}

bool KeyboardFocus::go(CGPoint way) {
  constexpr int attempts = 5;
  for (int i = 0; i < attempts; ++i) {
    const auto all = pressableElements();
    const auto now = elementFor(all, element());
    if (now == all.end()) return step(way.x + way.y > 0 ? 1 : -1);
    const auto* next = nearestTowards(way, *now, all);
    if (scrollsOn(way, *now, next)) continue;  // a list makes what comes next only when it is near
    if (!next) return false;
    const AccessibleRow row(now->view()), nextRow(next->view());
    const bool isSelecting = way.y != 0 && row.staysSelected() && nextRow.exists() && now->lists() == next->lists();
    set(next->source);
    if (isSelecting) nextRow.choose();
    return true;
  }
  return true;
}

bool KeyboardFocus::adjust(int toTheRight) {
  const auto view = as<UIView>(element());
  const auto control = as<AdjustableControl>(view);
  if (control) control->adjust(view->isRightToLeft() ? -toTheRight : toTheRight);
  return control != nullptr;
}

bool KeyboardFocus::press() {
  const auto element = this->element();
  if (!element) return false;
  isPressing_ = true;
  AccessibleElement{.source = element}.press();
  isPressing_ = false;
  return true;
}

bool KeyboardFocus::openMenu() {
  const auto all = pressableElements();
  const auto now = elementFor(all, element());
  if (now == all.end()) return false;
  isPressing_ = true;
  now->openMenu();
  isPressing_ = false;
  return true;
}

void KeyboardFocus::drop(const Weak<UIView>& clicked) {
  if (isPressing_) return;
  clicked_ = clicked;
  if (isActive_) end();
}
void KeyboardFocus::end() {
  isActive_ = startedByClick_ = false;
  element_.reset();
  enclosingViews_.clear();
  formerElements_.clear();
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

// The element may have gone: with its page, or behind a menu. Then the last one that is back has the focus, else the
// first that stands where it stood.
void KeyboardFocus::findAgain() {
  isLooking_ = false;
  if (!isActive_) return;
  const auto all = pressableElements();
  const auto isThere = [&](auto& each) { return elementFor(all, each.lock()) != all.end(); };
  const auto typed = UIResponder::firstResponder();
  const auto field = isTypedInto(typed) ? elementFor(all, as<UIAccessible>(typed)) : all.end();
  if (field != all.end() && field->source != element_.lock()) return take(field->source);  // the page wants it there
  if (isThere(element_)) return;
  if (const auto back = std::find_if(formerElements_.rbegin(), formerElements_.rend(), isThere);
      back != formerElements_.rend()) {
    const auto element = back->lock();
    formerElements_.erase(std::next(back).base(), formerElements_.end());
    return take(element);
  }
  if (const auto gone = element_.lock()) formerElements_.push_back(gone);
  element_.reset();
  for (auto& each : enclosingViews_) {
    const auto container = each.lock();
    if (!container || !container->window()) continue;
    const auto isInside = [&](auto& element) { return container->contains(*element.view()) && element.isSeen(); };
    const auto stoodThere = [&](auto& element) { return element.place == place_ && isInside(element); };
    auto next = std::ranges::find_if(all, stoodThere);  // the same row, made anew
    if (next == all.end()) next = std::ranges::find_if(all, isInside);
    if (next != all.end()) return take(next->source);
  }
  if (!all.empty()) return take(all.front().source);
  showRing();
}

void KeyboardFocus::showRing() {
  auto element = isActive_ ? this->element() : nullptr;
  const auto view = element ? AccessibleElement{.source = element}.view() : nullptr;
  const auto menu = MenuPresenter::shared().panel();
  if (view && ((menu && menu->contains(*view)) || (startedByClick_ && AccessibleRow(view).staysSelected())))
    element = nullptr;
  if (!element && !ring_) return;
  if (!ring_) ring_ = make<FocusRing>();
  if (ring_->isHidden() != !element) ring_->setHidden(!element);
  if (!element) return;
  const AccessibleElement shown{.source = element};
  place_ = shown.placeNow();
  ring_->surround(place_, *shown.view());
}

void KeyboardFocus::reset() {
  isPressing_ = isLooking_ = false;
  drop();
  ring_.reset();
}
