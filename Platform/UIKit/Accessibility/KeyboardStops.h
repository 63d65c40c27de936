// What the keyboard reaches, in reading order. Tab stops once in each list, and arrows go through it. Buttons that
// stand in something else are reached from there.
#pragma once

#include <cstddef>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/UIKit/Accessibility/AccessibleElement.h"

namespace CorvinaKit {

class KeyboardStops {
 public:
  using Place = std::optional<std::size_t>;
  KeyboardStops();  // on screen, now
  bool isEmpty() const { return stops_.empty(); }
  bool hasAnyIn(const UIView& view) const;
  const AccessibleElement& operator[](std::size_t place) const { return stops_[place].element; }
  using Condition = std::function<bool(const AccessibleElement&)>;
  Place find(const Ref<UIAccessible>& source) const;
  Place called(const std::string& name, const UIView& in) const;
  bool isBusy(const Ref<UIAccessible>& source) const;  // a control that is there, but takes no taps now

  std::size_t next(Place from, int by) const;  // with Tab: round in a circle
  Place first(const Condition& condition) const;  // that Tab comes to
  Place firstBeyond(int by, const Condition& isBeyond) const;  // as a whole, if it is a list
  Place towards(CGPoint way, std::size_t from) const;  // with an arrow
  Place nearest(CGRect place, const Condition& condition) const;
  Place outermost(int by, const Condition& condition) const;  // the first (-1) or last (1), without what stands in it
  Place firstRowBeside(std::size_t field) const;  // in a list after it that it isn't a part of, best in sight

 private:
  struct Stop {
    AccessibleElement element{};
    std::size_t whole = 0;
    Ref<UIView> list{};  // of a row
    std::size_t group = 0;  // the same for rows that follow each other in one list, and for all that stands in them
  };
  void collect(const std::vector<AccessibleElement>& from, Place whole, Ref<UIView>& list);
  std::size_t entrance(std::size_t first, int by) const;

  std::vector<Stop> stops_{};
  std::vector<Ref<UIAccessible>> busy_{};
};

}
