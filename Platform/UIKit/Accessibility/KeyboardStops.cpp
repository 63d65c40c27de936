/*
 * Flattens the tree of accessible elements into one list of stops in reading order, taken once by
 * the constructor, and answers from it where Tab or an arrow leads. Places are indices into that
 * list, so they hold for this object and not for one made later. While collecting, a stop gets a
 * whole, which is itself or the outermost stop around it, and a group, which ties the rows of one
 * list together. Tab walks the groups and lets entrance() choose the row to land on. Arrows ignore
 * the order and compare places on screen by a cost.
 */
#include "Platform/UIKit/Accessibility/KeyboardStops.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "Platform/UIKit/Accessibility/AccessibleElements.h"
#include "Platform/UIKit/Accessibility/AccessibleRow.h"
#include "Platform/UIKit/Controls/UIControl.h"
#include "Platform/UIKit/UIScrollView.h"

namespace CorvinaKit {

KeyboardStops::KeyboardStops() {
  // One variable goes by reference through the whole recursion, so a row can be compared with the
  // one before it even if they hang on different branches of the tree.
  Ref<UIView> list;
  collect(accessibleElements(), {}, list);
}

// The list of an element that is all there is in its row. In forms, Tab goes from field to field.
static Ref<UIView> listOf(const std::vector<AccessibleElement>& all, std::size_t place) {
  const auto rowAt = [&](std::size_t at) { return rowAround(all[at].view()); };
  const auto row = rowAt(place);
  const bool isField = as<UIControl>(all[place].source) || isTypedInto(*all[place].view());
  // Comparing with both neighbours is enough, as the elements of a row follow each other. If A and
  // B share a row and C has the next one, C alone gets a list, while A and B remain stops of their
  // own for Tab.
  const bool isAlone = (place == 0 || rowAt(place - 1) != row) && (place + 1 == all.size() || rowAt(place + 1) != row);
  return row && !isField && isAlone ? nearest<UIScrollView>(*row) : nullptr;
}

// `list` is that of the row before, if there was one.
void KeyboardStops::collect(const std::vector<AccessibleElement>& from, Place whole, Ref<UIView>& list) {
  for (std::size_t i = 0; i < from.size(); ++i) {
    const auto& each = from[i];
    const auto control = as<UIControl>(each.source);
    const bool isStop = each.isPressable && (!control || control->isEnabled());
    // Remembered apart from the stops, so that a caller can tell a control that is disabled from
    // one that has disappeared.
    if (control && !isStop) busy_.push_back(each.source);
    const auto place = stops_.size();
    // Within a whole the list stays untouched, so a button in a row doesn't break the run of rows.
    // Outside, the new list is stored and the previous one returned; an element that is no stop
    // stores none and thereby ends the run.
    const auto before = whole ? list : std::exchange(list, isStop ? listOf(from, i) : nullptr);
    if (isStop && whole) {
      stops_.push_back({.element = each, .whole = *whole, .group = stops_[*whole].group});
    } else if (isStop) {
      // An equal list means that a row came before, so there is a last stop to read. It may be a
      // button in that row, but this has the row's group too. Row 0 with button 1, then row 2 in
      // the same list: all three get group 0.
      const auto group = list && list == before ? stops_.back().group : place;
      stops_.push_back({.element = each, .whole = place, .list = list, .group = group});
    }
    // What is nested deeper still gets the outermost stop as its whole, so there are just two
    // levels to deal with later.
    collect(each.inner, isStop && !whole ? place : whole, list);
  }
}

bool KeyboardStops::hasAnyIn(const UIView& view) const {
  return std::ranges::any_of(stops_, [&](auto& each) { return view.contains(*each.element.view()); });
}

KeyboardStops::Place KeyboardStops::find(const Ref<UIAccessible>& source) const {
  // Without the test for null, an empty source would match a stop that has none either.
  const auto found = std::ranges::find_if(stops_, [&](auto& each) { return source && each.element.source == source; });
  return found == stops_.end() ? Place() : Place(found - stops_.begin());
}

KeyboardStops::Place KeyboardStops::called(const std::string& name, const UIView& in) const {
  const auto isIt = [&](auto& each) { return each.element.name == name && in.contains(*each.element.view()); };
  // An empty name finds nothing, rather than the first stop without a name.
  const auto found = name.empty() ? stops_.end() : std::ranges::find_if(stops_, isIt);
  return found == stops_.end() ? Place() : Place(found - stops_.begin());
}

bool KeyboardStops::isBusy(const Ref<UIAccessible>& source) const { return std::ranges::count(busy_, source) > 0; }

KeyboardStops::Place KeyboardStops::nearest(CGRect place, const Condition& condition) const {
  Place nearest;
  const auto distance = [&](std::size_t to) {
    const auto& other = stops_[to].element.place;
    return std::hypot(other.midX() - place.midX(), other.midY() - place.midY());
  };
  // Distances go from middle to middle. Of two that are equally near, the earlier one in reading
  // order stays.
  for (std::size_t each = 0; each < stops_.size(); ++each)
    if (condition(stops_[each].element) && (!nearest || distance(each) < distance(*nearest))) nearest = each;
  return nearest;
}

KeyboardStops::Place KeyboardStops::outermost(int by, const Condition& condition) const {
  Place found;
  // Backwards, the first match stays; forwards, later matches replace it until the last one is
  // left.
  for (std::size_t each = 0; each < stops_.size(); ++each)
    if ((by > 0 || !found) && stops_[each].whole == each && condition(stops_[each].element)) found = each;
  return found;
}

// Tab

std::size_t KeyboardStops::next(Place from, int by) const {
  const auto count = stops_.size();
  // Adding count - 1 modulo count is a step back that never goes below zero: of 5 stops, 2 leads
  // to (2 + 4) % 5 = 1. There has to be at least one stop.
  const auto step = by > 0 ? 1 : count - 1;
  if (!from) return entrance(by > 0 ? 0 : count - 1, by);
  const auto& now = stops_[*from];
  // Passes over the other rows of the same list and their buttons, but not over the buttons of the
  // own row. With rows 0 and 2, their buttons 1 and 3 and a field 4, Tab goes from 0 to 1 and then
  // to 4. The loop ends at the start at the latest, which has its own whole.
  auto next = (*from + step) % count;
  while (stops_[next].group == now.group && stops_[next].whole != now.whole) next = (next + step) % count;
  return stops_[next].group == now.group ? next : entrance(next, by);
}

KeyboardStops::Place KeyboardStops::first(const Condition& condition) const {
  const auto found = std::ranges::find_if(stops_, condition, &Stop::element);
  // The stop that is returned may be another row of the same list than the one that met the
  // condition.
  return found == stops_.end() ? Place() : entrance(std::size_t(found - stops_.begin()), 1);
}
KeyboardStops::Place KeyboardStops::firstBeyond(int by, const Condition& isBeyond) const {
  const auto count = stops_.size();
  for (std::size_t i = 0; i < count; ++i) {
    const auto place = by > 0 ? i : count - 1 - i;
    // A list counts when all its stops lie beyond. One that begins before the border and goes on
    // behind it is passed over, as entering it might lead back to a row on the near side.
    const auto agrees = [&](const Stop& each) { return each.group != stops_[place].group || isBeyond(each.element); };
    if (std::ranges::all_of(stops_, agrees)) return entrance(place, by);
  }
  return {};
}

// The chosen row of a list, else one in sight, so that nothing has to move. A shelf above or below comes into sight as
// it stands, without those of its cards that are scrolled aside.
std::size_t KeyboardStops::entrance(std::size_t place, int by) const {
  // A button in a row has no list itself, so its whole is asked.
  const auto& list = stops_[stops_[place].whole].list;
  if (!list) return place;
  // Never empty: the whole of `place` has the same group and is its own whole.
  std::vector<std::size_t> rows;
  for (std::size_t each = 0; each < stops_.size(); ++each)
    if (stops_[each].group == stops_[place].group && stops_[each].whole == each) rows.push_back(each);
  const auto isChosen = [&](std::size_t row) { return AccessibleRow(stops_[row].element.view()).isSelected(); };
  const auto isSeen = [&](std::size_t row) { return stops_[row].element.isSeen(); };
  // A chosen row wins even if it is out of sight; then going there scrolls.
  if (const auto row = std::ranges::find_if(rows, isChosen); row != rows.end()) return *row;
  if (const auto row = std::ranges::find_if(rows, isSeen); row != rows.end()) return *row;
  const auto edges = list->convertToScreen(list->bounds());
  const auto isAside = [&](std::size_t row) {
    const auto middle = stops_[row].element.place.midX();
    return middle < edges.minX() || middle > edges.maxX();
  };
  // If all are aside, they are kept, since front() and back() need at least one row.
  if (!std::ranges::all_of(rows, isAside)) std::erase_if(rows, isAside);
  return by > 0 ? rows.front() : rows.back();
}

// Arrows

static bool standsBeside(const UIView& view, CGRect place) {
  const auto own = view.convertToScreen(view.bounds());
  // Touching edges count as beside: a view from 0 to 200 doesn't have a place that starts at 200
  // above or below it.
  return place.maxX() <= own.minX() || place.minX() >= own.maxX();
}

// Seen from a bar that may lie over its list.
static bool isInListAhead(const AccessibleElement& element, CGRect from, CGFloat down) {
  const auto lists = element.lists();
  if (lists.empty()) return true;
  const auto list = lists.back()->convertToScreen(lists.back()->bounds());
  // `down` is negative on the way up, which turns the comparison round.
  return !standsBeside(*lists.back(), from) && down * (list.midY() - from.midY()) > 0;
}

static bool areLevel(CGRect one, CGRect other) {
  // Places that merely touch or are rounded aren't level: 0 to 44 and 43.5 to 88 share half a
  // point, which is too little.
  return std::min(one.maxY(), other.maxY()) - std::max(one.minY(), other.minY()) > 1;
}

// Of what stands in another list only as much as one sees: the rest may lie below a bar, level with its buttons.
static CGRect placeSeenFrom(const UIView& view, const AccessibleElement& element) {
  const auto lists = element.lists();
  return lists.empty() || lists.back()->contains(view) ? element.place : element.partInSight();
}

// In the same list as long as there is one, then in the list around it. What stands beside a list is neither above nor
// below it, nor is the list above or below that: there, a sidebar would open another page. From a button that stands in
// something, they lead sideways to its neighbours there and back to the whole.
KeyboardStops::Place KeyboardStops::towards(CGPoint way, std::size_t from) const {
  // Leaving a list costs more than a long way within it: a row 1000 below in the same list wins
  // over a button 50 below outside, which costs at least 5050.
  constexpr double leavingAList = 5000, besideIt = 4, offItsMiddle = 0.5;
  const auto whole = stops_[from].whole;
  const bool staysInside = whole != from && way.x != 0;
  // Up and down start from the whole, so from a button in a row they lead to the next row rather
  // than to a button in it.
  const auto& now = stops_[staysInside ? from : whole].element;
  const auto lists = now.lists();
  // Sideways from an inner button, the whole is the answer if no neighbour is found on that side.
  Place best = staysInside ? Place(whole) : Place();
  auto least = std::numeric_limits<double>::max();
  for (std::size_t place = 0; place < stops_.size(); ++place) {
    const auto& stop = stops_[place];
    const auto& start = now.place;
    const bool isInReach = staysInside ? stop.whole == whole && place != whole : stop.whole == place && place != whole;
    if (!isInReach || (way.x != 0 && !areLevel(start, stop.element.place))) continue;
    const auto to = way.x != 0 ? placeSeenFrom(*now.view(), stop.element) : stop.element.place;
    const auto ahead = way.x * (to.midX() - start.midX()) + way.y * (to.midY() - start.midY());
    if (ahead <= 1 || (way.x != 0 && !areLevel(start, to))) continue;
    // Zero as soon as both overlap in width. Going down, a stop 50 ahead with a gap of 50 and its
    // middle 200 aside costs 50 + 200 + 100 = 350, so one straight below at 60 wins.
    const auto gap = way.x != 0 ? 0 : std::max({0., to.minX() - start.maxX(), start.minX() - to.maxX()});
    const auto aside = way.x != 0 ? std::abs(to.midY() - start.midY()) : std::abs(to.midX() - start.midX());
    const auto view = stop.element.view();
    const auto left = std::ranges::count_if(lists, [&](auto& list) { return !list->contains(*view); });
    // The index takes the outermost of the lists that would be left, which relies on lists() going
    // from the inside out.
    if (way.y != 0 && left > 0 && standsBeside(*lists[std::size_t(left) - 1], to)) continue;
    if (way.y != 0 && lists.empty() && !isInListAhead(stop.element, start, way.y)) continue;
    const auto cost = ahead + gap * besideIt + aside * offItsMiddle + double(left) * leavingAList;
    if (cost >= least) continue;
    least = cost;
    best = place;
  }
  return best;
}

KeyboardStops::Place KeyboardStops::firstRowBeside(std::size_t field) const {
  const auto view = stops_[field].element.view();
  Place first;
  for (auto place = field; place < stops_.size(); ++place) {
    const auto& stop = stops_[place];
    // Buttons in rows have no list and drop out here, as does a list that the field itself stands
    // in.
    if (!stop.list || stop.list->contains(*view)) continue;
    if (stop.element.isSeen()) return place;
    if (!first) first = place;
  }
  return first;
}

}
