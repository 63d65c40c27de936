/*
 * Answers where an element is, how much of it can be seen, what it says and what can be done with
 * it, and carries that out. Place is asked of the views anew each time, since scrolling and layout
 * move them. What is in sight is found by hit tests, so that bars lying over a list count. press()
 * and openMenu() scroll the element into sight when needed, then use the shortest way that its
 * kind of view allows: its own activation, a menu, the focus, the choice of a row, or a tap made
 * up at a point that is in sight.
 */
#include "Platform/UIKit/Accessibility/AccessibleElement.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <utility>

#include "Platform/Foundation/Text.h"
#include "Platform/UIKit/Accessibility/AccessibleRow.h"
#include "Platform/UIKit/Accessibility/AdjustableControl.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/MenuPresenter.h"
#include "Platform/UIKit/Controls/TextEditor.h"
#include "Platform/UIKit/Controls/UIControl.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIScrollView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

// Looks at the view alone; one inside a hidden view still counts as shown, so callers walk down
// from the outside and stop at the first that isn't.
bool isShown(const UIView& view) {
  constexpr CGFloat leastAlpha = 0.01;
  return !view.isHidden() && view.alpha() >= leastAlpha;
}

bool isTypedInto(const UIView& view) {
  const auto input = dynamic_cast<const UIKeyInput*>(&view);
  // The cast is only there because editor() isn't const; nothing is changed.
  const auto* editor = input ? const_cast<UIKeyInput*>(input)->editor() : nullptr;
  return editor && !editor->isReadOnly;
}

namespace {

// The element's source, and all views in it but its buttons.
template <class Action> void forEachSpeaker(const AccessibleElement& element, const Action& action) {
  action(*element.source);
  const auto isButton = [&](const Ref<UIView>& view) {
    return std::ranges::any_of(element.inner, [&](auto& each) { return each.source == Ref<UIAccessible>(view); });
  };
  const auto visit = [&](const auto& self, const UIView& view) -> void {
    for (auto& subview : view.subviews()) {
      if (!isShown(*subview) || isButton(subview)) continue;
      action(*subview);
      self(self, *subview);
    }
  };
  if (const auto view = as<UIView>(element.source)) visit(visit, *view);
}

// The part of the screen that the window and all lists around the element leave to it; null
// without a window, which makes the element count as out of sight.
CGRect roomFor(const AccessibleElement& element) {
  const auto view = element.view();
  auto room = view && view->window() ? view->window()->frame() : CGRect::null();
  for (auto& list : element.lists()) room = room.intersection(list->convertToScreen(list->bounds()));
  return room;
}

// Whether a finger would touch the list there, not a bar that lies over it, nor the margin that a shelf ends under.
// Insets don't tell: they also keep room for bars that may come.
bool isFree(const UIScrollView& list, CGPoint place) {
  // The window tests in its own coordinates, while the place is on screen.
  const auto window = list.window();
  const auto origin = window ? window->frame().origin : CGPoint();
  const auto hit = window ? window->hitTest({place.x - origin.x, place.y - origin.y}, nullptr) : nullptr;
  // A touch that lands on a view around the list also counts, as nothing lies over the list there.
  return hit && (list.contains(*hit) || hit->contains(list));
}

// The first free point on the way, else its end.
CGPoint firstFree(const UIScrollView& list, CGPoint start, CGPoint end) {
  if (isFree(list, start)) return start;
  while (std::hypot(end.x - start.x, end.y - start.y) > 1) {
    const CGPoint middle{(start.x + end.x) / 2, (start.y + end.y) / 2};
    (isFree(list, middle) ? end : start) = middle;
  }
  return end;
}

// Of the part of its view that is in sight; all in the coordinates of that.
CGPoint nearestInSight(const AccessibleElement& element, CGPoint to) {
  constexpr CGFloat edge = 1;
  const auto part = element.partInSight();
  // So small a part would leave the clamps below with a lower bound above the upper one, which
  // std::clamp doesn't allow.
  if (std::min(part.width(), part.height()) <= 2 * edge) return to;
  const auto origin = element.view()->convertToScreen({}).origin;
  const auto inner = part.offsetBy(-origin.x, -origin.y).insetBy(edge, edge);
  return {std::clamp(to.x, inner.minX(), inner.maxX()), std::clamp(to.y, inner.minY(), inner.maxY())};
}

// Looks from the innermost view at that point outwards, and stops where the row ends: a recognizer
// around the row isn't its own.
bool opensByDoubleClick(const Ref<UIView>& row, CGPoint at) {
  auto view = row->hitTest(at, nullptr);
  const auto isForTwoClicks = [](const Ref<UIGestureRecognizer>& each) {
    const auto tap = as<UITapGestureRecognizer>(each);
    return tap && tap->isEnabled() && tap->numberOfTapsRequired() == 2;
  };
  for (; view && row->contains(*view); view = view->superview())
    if (std::ranges::any_of(view->gestureRecognizers(), isForTwoClicks)) return true;
  return false;
}

// A control that is set to one of the values that it offers.
bool offersValues(const UIAccessible& source) {
  return dynamic_cast<const UIControl*>(&source) && !(source.accessibilityTraits() & UIAccessibilityTraits::button) &&
         !source.accessibilityCustomActions().empty();
}

// Below the entries of a menu that is open already.
void offerAsMenu(const std::vector<UIAccessibilityCustomAction>& actions, const Ref<UIView>& at) {
  auto& menu = MenuPresenter::shared();
  // Opening replaces the menu, so the entries it shows are taken over first. An action with the
  // title of an entry is left out, and if nothing is new the open menu stays untouched.
  auto entries = menu.isOpen() ? menu.elements() : std::vector<Ref<UIMenuElement>>();
  const auto count = entries.size();
  for (auto& action : actions)
    if (std::ranges::none_of(entries, [&](auto& each) { return each->title() == action.name; }))
      entries.push_back(make<UIAction>(action.name, [run = action.handler](UIAction&) { run(); }));
  if (entries.size() > count) menu.open(make<UIMenu>("", entries), at, at->bounds(), at);
}

}

// Place

Ref<UIView> AccessibleElement::view() const {
  const auto part = as<UIAccessibilityElement>(source);
  return part ? part->container() : as<UIView>(source);
}

Ref<UIViewController> AccessibleElement::page() const {
  const auto own = view();
  auto page = own ? nearest<UIViewController>(*own) : nullptr;
  // In a bar the nearest controller is the navigation controller itself, and the page is the one
  // on its top. Elsewhere the way leads up through the parents, to the one that a navigation
  // controller holds or that has no parent.
  if (const auto pages = as<UINavigationController>(page)) return pages->topViewController();
  while (page && page->parent() && !as<UINavigationController>(page->parent())) page = page->parent();
  return page;
}

CGRect AccessibleElement::placeNow() const {
  // A link covers only part of its view, so a path goes before the bounds.
  if (const auto path = source->accessibilityPath()) return path->boundingBox();
  const auto view = this->view();
  return view ? view->convertToScreen(view->bounds()) : CGRect();
}

std::vector<Ref<UIScrollView>> AccessibleElement::lists() const {
  std::vector<Ref<UIScrollView>> lists;
  const auto own = view();
  // Starts above the view: an element that is itself a list isn't scrolled by its own scrolling.
  for (auto view = own ? own->superview() : nullptr; view; view = view->superview())
    if (auto list = as<UIScrollView>(view)) lists.push_back(std::move(list));
  return lists;
}

CGRect AccessibleElement::partInSight() const {
  const auto lists = this->lists();
  const auto part = placeNow().intersection(roomFor(*this));
  // Outside a list no hit tests are made; only the window limits such an element.
  if (lists.empty() || part.isEmpty()) return part;
  constexpr CGFloat edge = 0.5;
  // Tests stay half a point inside, as a point right on the edge may belong to the neighbour; the
  // half is added again at the end.
  const auto inner = part.insetBy(edge, edge);
  const auto& list = *lists.front();
  // One line down the middle finds top and bottom, then one across, halfway between these, finds
  // the sides. For a row from 100 to 200 under a bar that ends at 130, top comes out near 130 and
  // the line across runs near 165.
  const auto top = firstFree(list, {inner.midX(), inner.minY()}, {inner.midX(), inner.maxY()}).y;
  const auto bottom = firstFree(list, {inner.midX(), inner.maxY()}, {inner.midX(), inner.minY()}).y;
  const auto middle = (top + bottom) / 2;
  const auto left = firstFree(list, {inner.minX(), middle}, {inner.maxX(), middle}).x;
  const auto right = firstFree(list, {inner.maxX(), middle}, {inner.minX(), middle}).x;
  // Where everything is covered each search ends at its far side, so the top lies below the
  // bottom.
  if (left > right || top > bottom) return CGRect::null();
  return CGRect(left, top, right - left, bottom - top).insetBy(-edge, -edge);
}

bool AccessibleElement::isSeen() const {
  const auto part = partInSight();
  if (part.isEmpty()) return false;
  auto most = placeNow().size;
  const auto fit = [&](CGSize size) { most = {std::min(most.width, size.width), std::min(most.height, size.height)}; };
  // There is a window here, else the part would have been empty.
  fit(view()->window()->bounds().size);
  for (auto& list : lists()) fit(list->bounds().size);
  // A row 300 high in a list 200 high needs only 100 in sight, since it could never show half of
  // more than the list.
  return 2 * part.width() >= most.width && 2 * part.height() >= most.height;
}

bool AccessibleElement::isWhollySeen() const {
  constexpr CGFloat edge = 4;  // holds nothing
  const auto place = placeNow(), part = partInSight();
  return part.width() >= place.width() - edge && part.height() >= place.height() - edge;
}

void AccessibleElement::reveal() const {
  constexpr CGFloat widestMargin = 80;
  constexpr int attempts = 4;  // rows that come into sight above may be higher than they were taken for
  auto place = CGRect::null();
  // The null place lets the first round run. Later rounds only follow if the layout at the end of
  // the last one has moved the element again.
  for (int i = 0; i < attempts && placeNow() != place; ++i) {
    // From the inside out: each list has to bring into sight the place that the scrolling of the
    // inner one has just led to, so placeNow() is asked again.
    for (auto& list : lists()) {
      // The list wants the rectangle in coordinates of its content, whose origin moves on screen
      // as it scrolls.
      const auto origin = list->convertToScreen({}).origin;
      list->scrollRectToVisible(placeNow().offsetBy(-origin.x, -origin.y), widestMargin);
    }
    place = placeNow();
    if (const auto view = this->view(); view && view->window()) view->window()->layoutIfNeeded();
  }
}

// Words

std::string AccessibleElement::value() const {
  std::vector<std::string> values;
  forEachSpeaker(*this, [&](const UIAccessible& speaker) {
    if (const auto value = speaker.accessibilityValue(); value && !value->empty()) values.push_back(*value);
  });
  return joined(values, ", ");
}

std::string AccessibleElement::hint() const { return source->accessibilityHint().value_or(""); }

// Actions

// Without those that repeat the element, the value that it has, or a button in it, which is found by itself.
std::vector<UIAccessibilityCustomAction> AccessibleElement::actions() const {
  std::vector<UIAccessibilityCustomAction> actions;
  // Looks at the actions gathered so far too, so of several with one name the first stays: that of
  // the source before those of the views inside, and these before those of the row.
  const auto isKnown = [&](const std::string& name) {
    return name == this->name || name == source->accessibilityValue() ||
           std::ranges::count(inner, name, &AccessibleElement::name) > 0 ||
           std::ranges::count(actions, name, &UIAccessibilityCustomAction::name) > 0;
  };
  const auto offer = [&](std::vector<UIAccessibilityCustomAction> more) {
    for (auto& action : more)
      if (!isKnown(action.name)) actions.push_back(std::move(action));
  };
  forEachSpeaker(*this, [&](const UIAccessible& speaker) { offer(speaker.accessibilityCustomActions()); });
  if (const auto view = as<UIView>(source)) offer(AccessibleRow(view).actions());
  if (offersValues(*source)) std::ranges::reverse(actions);  // the least, which takes a choice back, comes last
  return actions;
}

void AccessibleElement::press() const {
  // Sources that handle it themselves come first, without any scrolling.
  if (source->accessibilityActivate()) return;
  if (!isSeen()) reveal();
  const auto view = this->view();
  if (!view) return;
  if (as<AdjustableControl>(source)) return;  // a tap would move it
  // Has to come before the taps: a tap would act on one spot of the control instead of letting the
  // user pick a value.
  if (offersValues(*source)) return offerAsMenu(actions(), view);
  if (isTypedInto(*view)) return static_cast<void>(view->becomeFirstResponder());
  constexpr CGFloat aboveButtons = 4;  // that may stand in the middle of a row
  const AccessibleRow row(view);
  const CGPoint top{view->bounds().midX(), aboveButtons}, middle{view->bounds().midX(), view->bounds().midY()};
  // For such rows one tap only selects, and it takes two to open.
  if (row.staysSelected() || opensByDoubleClick(view, top))
    return InputDispatcher::shared().tap(view.get(), nearestInSight(*this, top), 2);
  if (row.exists()) return row.choose();
  UIApplication::shared()->update();
  // The middle may be covered or scrolled away; the nearest point in sight still hits the view.
  InputDispatcher::shared().tap(view.get(), nearestInSight(*this, middle));
}

bool AccessibleElement::slide(int toTheRight) const {
  const auto control = as<AdjustableControl>(source);
  if (!control) return false;
  // The right end is the low one where text runs from right to left: there, 0.5 and a step of 0.1
  // to the right give 0.4.
  return slideTo(control->share() + (view()->isRightToLeft() ? -toTheRight : toTheRight) * control->stepOfKeys());
}
bool AccessibleElement::slideTo(double share) const {
  const auto control = as<AdjustableControl>(source);
  if (!control) return false;
  control->setShare(std::clamp(share, 0., 1.));
  // value() is read only now, so the new value is spoken.
  UIAccessibility::post(UIAccessibility::Notification::announcement, value());
  return true;
}

void AccessibleElement::openMenu() const {
  reveal();
  // Asked after scrolling, else the press would land where the element was.
  const auto now = placeNow();
  InputDispatcher::shared().pressed({now.midX(), now.midY()}, PointerButton::secondary);
  const auto view = this->view();
  if (!view) return;
  // The element may be a part of a row, while the menu belongs to the row around it.
  const AccessibleRow row(rowAround(view));
  const auto space = row.spaceBelow();
  if (!MenuPresenter::shared().isOpen() && space)
    InputDispatcher::shared().pressed(*space, PointerButton::secondary);  // the menu of the whole list
  // An open menu gets what the row offers beyond it; without one, a menu is made of the element's
  // own actions.
  offerAsMenu(MenuPresenter::shared().isOpen() ? row.actions() : actions(), view);
}

}
