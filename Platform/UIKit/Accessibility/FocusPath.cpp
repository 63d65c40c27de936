/*
 * Remembers an element by its name, its place on screen and the views around it, so that the focus
 * can be found again after views were replaced. Element, page and views are held weakly and may go
 * at any time. find() looks for the same element, successor() for the nearest one on the same
 * page, and firstBeyond() leaves the page; FocusHistory asks in that order. follow() and
 * followPlace() keep name and place up to date while the element is still there.
 */
#include "Platform/UIKit/Accessibility/FocusPath.h"

#include <algorithm>
#include <utility>

#include "Platform/UIKit/Accessibility/AccessibleElements.h"
#include "Platform/UIKit/Accessibility/AccessibleRow.h"
#include "Platform/UIKit/Accessibility/KeyboardStops.h"
#include "Platform/UIKit/Collections/CollectionPart.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Controllers/UINavigationBar.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

// An element without a view leaves the path empty. Within an item of a collection, the item is
// remembered as well, as its cell may later show another one.
FocusPath::FocusPath(const Ref<UIAccessible>& element) : element_(element) {
  const AccessibleElement whole{.source = element};
  const auto own = whole.view();
  if (!own) return;
  name_ = element->accessibilityLabel().value_or("");
  place_ = whole.placeNow();
  const auto page = whole.page();
  page_ = page;
  const auto shown = nearest<UICollectionReusableView>(*own);
  const auto list = shown ? nearest<UICollectionView>(*shown) : nullptr;
  if (list) part_ = list->partShownBy(*shown);
  isPart_ = part_ && Ref<UIView>(shown) == own;
  isButtonOfRow_ = part_ && !isPart_ && isPressedAsOne(shown);
  bool isOnPage = page != nullptr;
  // Sorts the views from the inside out. The page's view, or the navigation bar, is still put into
  // onPage_ before the switch, so it is the last one there; find() relies on that. Without a page,
  // all go to beyond_.
  for (auto view = part_ ? shown->superview() : own->superview(); view; view = view->superview()) {
    (isOnPage ? onPage_ : beyond_).push_back(view);
    if (!isOnPage) continue;
    isInBar_ = as<UINavigationBar>(view) != nullptr;
    isOnPage = !isInBar_ && view != page->view();
  }
}

void FocusPath::pointAtElement() const {
  const auto own = AccessibleElement{.source = element_.lock()}.view();
  const auto shown = part_ ? part_->view() : nullptr;
  if (shown && own) part_->pointAt(shown->convertFrom(own->bounds(), own.get()));
}

bool FocusPath::isPageShown() const {
  const auto page = page_.lock();
  if (!page || !page->view()->window()) return false;
  // A bar outlives the pages that it serves, so for an element in it, the page also has to be on
  // top.
  const auto pages = isInBar_ ? as<UINavigationController>(page->parent()) : nullptr;
  return !pages || pages->topViewController() == page;
}
bool FocusPath::isOnPageOf(const FocusPath& other) const { return page_.lock() == other.page_.lock(); }

bool FocusPath::isAtSelectedRow() const { return isPart_ && AccessibleRow(*part_).staysSelected(); }

std::vector<Ref<UIScrollView>> FocusPath::lists() const {
  std::vector<Ref<UIScrollView>> lists;
  for (auto& each : onPage_)
    if (auto list = as<UIScrollView>(each.lock())) lists.push_back(std::move(list));
  return lists;
}

bool FocusPath::isFar(const KeyboardStops& stops) const {
  const auto page = page_.lock();
  return part_ && part_->isFar() && isPageShown() && stops.hasAnyIn(*page->view());
}

// Null as well if the view is still on screen but its cell now shows another item, or none shows
// this one.
Ref<UIAccessible> FocusPath::element() const {
  auto element = element_.lock();
  const auto own = element ? AccessibleElement{.source = element}.view() : nullptr;
  if (!own || !own->window() || (!onPage_.empty() && !isPageShown())) return nullptr;
  const auto shown = part_ ? part_->view() : nullptr;
  return !part_ || (shown && shown->contains(*own)) ? element : nullptr;
}

// Tries the view itself, then the same view on another page, then the item's new cell, and last a
// stop of the same name, within the cell if there is one, else on the whole page.
Ref<UIAccessible> FocusPath::find(const KeyboardStops& stops) const {
  if (const auto same = element(); stops.find(same)) return same;
  // A view may change pages, as a video does that filled the screen. Those of rows and bars serve others, too.
  const auto moved = part_ || isInBar_ ? nullptr : element_.lock();
  if (stops.find(moved)) return moved;
  if (!isPageShown() || onPage_.empty()) return nullptr;
  const auto shown = part_ ? part_->view() : nullptr;
  if (shown && isPart_) return stops.find(shown) ? shown : nullptr;
  if (part_ && !shown && !isPart_) return nullptr;  // other items have buttons of the same name
  const auto around = shown ? Ref<UIView>(shown) : onPage_.back().lock();
  const auto found = around ? stops.called(name_, *around) : std::nullopt;
  return found ? stops[*found].source : nullptr;
}

Ref<UIAccessible> FocusPath::successor(const KeyboardStops& stops) const {
  if (!isPageShown()) return nullptr;
  // If the element is still a stop, it is passed over with its contents, so that something else is
  // found.
  const auto away = stops.find(element()) ? as<UIView>(element()) : nullptr;  // with all that it holds
  const auto nearestIn = [&](const Ref<UIView>& view, bool isAnyKind) -> Ref<UIAccessible> {
    if (!view || !view->window()) return nullptr;
    // True for a row, and for what stands in a row that is no stop itself.
    const auto standsForRow = [&](const Ref<UIView>& element) {
      const auto row = rowAround(element);
      return row && (row == element || !stops.find(row));
    };
    const auto isInside = [&](auto& each) {
      return view->contains(*each.view()) && !(away && away->contains(*each.view())) &&
             (isAnyKind || standsForRow(each.view())) && each.isSeen();
    };
    // What is only partly visible gets its turn if nothing is wholly visible.
    auto found = stops.nearest(place_, [&](auto& each) { return isInside(each) && each.isWhollySeen(); });
    if (!found) found = stops.nearest(place_, isInside);
    return found ? stops[*found].source : nullptr;
  };
  if (const auto next = nearestIn(part_ ? part_->view() : nullptr, true)) return next;
  // For a row the first round takes only what stands for a row, from the innermost view outwards,
  // and the second takes anything. For others both rounds are alike.
  for (const bool isAnyKind : {!part_ || isButtonOfRow_, true})  // no button of a row in place of a row
    for (auto& view : onPage_)
      if (const auto next = nearestIn(view.lock(), isAnyKind)) return next;
  return nullptr;
}

bool FocusPath::isPageEmpty(const KeyboardStops& stops) const {
  if (isInBar_ || !isPageShown()) return false;
  const auto isAnyBeside = [&](auto& each) {  // else a sheet lies over all that
    const auto view = each.lock();
    return view && !as<UIWindow>(view) && stops.hasAnyIn(*view);
  };
  return !stops.hasAnyIn(*page_.lock()->view()) && std::ranges::any_of(beyond_, isAnyBeside);
}

// Goes outwards from the page and takes the first visible stop in the nearest view that has one;
// failing that, the first stop of all.
Ref<UIAccessible> FocusPath::firstBeyond(const KeyboardStops& stops) const {
  const bool isPageGone = !onPage_.empty() && !page_.lock();
  for (auto& each : beyond_) {
    const auto view = each.lock();
    if (isPageGone && as<UIWindow>(view)) return nullptr;  // a sheet was closed, and nothing came in its place
    const auto isInside = [&](auto& element) { return view->contains(*element.view()) && element.isSeen(); };
    const auto found = view && view->window() ? stops.first(isInside) : std::nullopt;
    if (found) return stops[*found].source;
  }
  return stops.isEmpty() ? nullptr : stops[0].source;
}

void FocusPath::followPlace() {
  // If the element can't be reached, the last known place stays, and successor() measures from
  // there.
  if (const auto shown = element()) place_ = AccessibleElement{.source = shown}.placeNow();
}

// Where it was seen last depends on how many frames that took.
void FocusPath::leaveByEdge() {
  // Moves the place to the edge of the lists over which it was scrolled away, from the inner list
  // to the outer. A middle at 2520 in a list that shows 0 to 600 on screen ends up at 600; the
  // size stays.
  followPlace();
  CGPoint middle{place_.midX(), place_.midY()};
  if (const auto far = part_ && part_->isFar() ? part_->frame() : std::nullopt)
    middle.y = part_->page()->convertToScreen(*far).midY();
  for (const auto& list : lists()) {
    const auto room = list->convertToScreen(list->bounds().inset(list->adjustedContentInset()));
    // std::clamp needs a lower bound that isn't above the upper one, which insets larger than the
    // list could break.
    if (room.isEmpty()) continue;
    middle = {std::clamp(middle.x, room.minX(), room.maxX()), std::clamp(middle.y, room.minY(), room.maxY())};
  }
  place_ = place_.offsetBy(middle.x - place_.midX(), middle.y - place_.midY());
}

void FocusPath::follow(const KeyboardStops& stops) {
  const auto now = stops.find(element());
  // The label may change while it has the focus, and find() later searches by this name.
  if (now) name_ = stops[*now].name;
}

}
