/*
 * Turns the views, guides and constraints below one host into the numbers of a LayoutInput and
 * keeps them up to date. The constructor walks the tree; later changes mark parts as old, and read
 * takes those up before it hands out the input. readWrapped then corrects heights by the widths
 * that views were given. items_ runs parallel to input_.items and rows_ to input_.rows, so
 * whatever adds to or removes from one has to do the same to the other.
 */
#include "Platform/UIKit/Layout/LayoutReader.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Layout/LayoutEngine.h"
#include "Platform/UIKit/Layout/UILayoutGuide.h"
#include "Platform/UIKit/Layout/ViewLayout.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

namespace {
using Part = LayoutInput::Part;
// A resistance of 750 goes in as 749.999999: below a constraint of 750, still above one of 749.
constexpr double belowConstraints = 1e-6;  // at equal priority they hold against what views say of themselves
constexpr CGFloat noDifference = 0.001;
constexpr std::array axes{UIAxis::horizontal, UIAxis::vertical};

// Follows views that name another one for their baseline until one names itself or none. The limit
// ends a circle of views that name each other.
Ref<UIView> baselineView(Ref<UIView> view, bool isFirst) {
  constexpr int deepest = 100;
  for (int depth = 0; depth < deepest; ++depth) {
    auto next = isFirst ? view->viewForFirstBaselineLayout() : view->viewForLastBaselineLayout();
    if (!next || next == view) break;
    view = std::move(next);
  }
  return view;
}
}

// The tree.

LayoutReader::LayoutReader(UIView& host) {
  // The host has to come first: index 0 stands for it in the other methods.
  addItem(host, nullptr, false);
  collect(host);
  // rowOf searches by this number, so both lists must stay sorted by it.
  std::ranges::sort(rows_, {}, [](const Row& row) { return row.constraint->activation(); });
  for (const auto& row : rows_) input_.rows.push_back({.number = row.constraint->activation()});
}

// The items of one superview are added in a row before going deeper, so one range covers them. A
// subview that keeps its autoresizing mask gets an item only when a constraint needs it; one that
// is its own host is not entered.
void LayoutReader::collect(UIView& view) {
  const auto subviews = view.subviews();
  const auto first = items_.size();
  for (const auto& subview : subviews) {
    if (!subview->translatesAutoresizingMaskIntoConstraints()) addItem(*subview, nullptr, true);
  }
  if (auto* layout = view.existingViewLayout()) {
    for (const auto& guide : layout->guides) addItem(view, guide, true);
    for (const auto& constraint : layout->constraints) rows_.push_back({constraint});
  }
  if (items_.size() > first) subviews_[&view] = {first, items_.size()};
  for (const auto& subview : subviews) {
    if (&LayoutEngine::hostOf(*subview) != subview.get()) collect(*subview);
  }
}

std::size_t LayoutReader::addItem(UIView& view, const Ref<UILayoutGuide>& guide, bool isPlaced) {
  const bool hasContent = !guide;
  items_.push_back(
      {.view = weak(&view), .guide = guide, .isPlaced = isPlaced, .isGuide = !hasContent, .isContentOld = hasContent});
  input_.items.push_back({.isPlaced = isPlaced});
  const Object* object = &view;
  if (guide) object = guide.get();
  return indices_[object] = items_.size() - 1;
}

// indices_ holds bare addresses. When the former owner has expired, a new object at the same
// address counts as unknown, and itemOf adds an item for it.
std::optional<std::size_t> LayoutReader::find(const Object& object) const {
  const auto index = indices_.find(&object);
  if (index == indices_.end()) return std::nullopt;
  const auto& item = items_[index->second];  // another may have had its address before
  const bool isGone = item.isGuide ? item.guide.expired() : item.view.expired();
  return isGone ? std::nullopt : std::optional(index->second);
}

// For views that constraints name or pass but the solver doesn't place. read has gone through the
// items by the time rows ask for them, so insets and given numbers are read at once. Adding may
// move both item lists; references into them don't outlast this call.
std::size_t LayoutReader::itemOf(const Ref<UIView>& view) {
  if (const auto known = find(*view)) return *known;
  const auto added = addItem(*view, nullptr, false);
  items_[added].isContentOld = false;
  items_[added].insets = view->alignmentRectInsets();
  readGiven(added, std::nullopt);
  return added;
}

LayoutReader::Range LayoutReader::itemsIn(const UIView& superview) const {
  const auto range = subviews_.find(&superview);
  return range == subviews_.end() ? Range() : range->second;
}

// Changes.

std::size_t LayoutReader::rowOf(const NSLayoutConstraint& constraint) const {
  // Where the row is or would be inserted, possibly the end, so add and remove compare the
  // constraint as well. It is found only by the number it was added with.
  const auto row = std::ranges::lower_bound(input_.rows, constraint.activation(), {}, &LayoutInput::Row::number);
  return std::size_t(row - input_.rows.begin());
}

void LayoutReader::add(NSLayoutConstraint& constraint) {
  const auto index = rowOf(constraint);
  if (index < rows_.size() && rows_[index].constraint.get() == &constraint) return;
  rows_.insert(rows_.begin() + index, {strong(&constraint)});
  input_.rows.insert(input_.rows.begin() + index, {.number = constraint.activation()});
}

void LayoutReader::remove(const NSLayoutConstraint& constraint) {
  const auto index = rowOf(constraint);
  if (index >= rows_.size() || rows_[index].constraint.get() != &constraint) return;
  rows_.erase(rows_.begin() + index);
  input_.rows.erase(input_.rows.begin() + index);
}

void LayoutReader::constraintDidChange(const NSLayoutConstraint& constraint) {
  const auto index = rowOf(constraint);
  if (index < rows_.size()) rows_[index].isOld = true;
}
void LayoutReader::constraintsDidChange() {
  for (auto& row : rows_) row.isOld = true;
}

bool LayoutReader::contentDidChange(const UIView& view) {
  const auto index = find(view);
  if (index) items_[*index].isContentOld = true;
  return index.has_value();
}

bool LayoutReader::isPlaced(const UIView& view) const {
  const auto index = find(view);
  return index && items_[*index].isPlaced;
}

bool LayoutReader::hasNewFrame(const UIView& view) const {
  const auto index = find(view);
  if (!index) return false;
  const auto numbers = given(*index, view);
  for (int part = 0; part < 4; ++part) {
    const auto& old = input_.items[*index].given[part];
    if (old && old->value != numbers[part]) return true;
  }
  return false;
}

// What is asked.

const LayoutInput& LayoutReader::read(const std::optional<Wish>& wish) {
  // The host's content comes from the wish, which may differ each time.
  if (wish) items_.front().isContentOld = true;
  // The order counts: content brings the insets that the given numbers use and may mark rows as
  // old, so rows come last. Frames, baselines and margins can change without a mark here, so they
  // are read each time.
  for (std::size_t i = 0; i < items_.size(); ++i) {
    if (items_[i].isContentOld) readContent(i, wish);
    if (!items_[i].isPlaced) readGiven(i, wish);
  }
  for (std::size_t i = 0; i < rows_.size(); ++i) {
    if (rows_[i].isOld || rows_[i].isAsked) readRow(i);
  }
  return input_;
}

void LayoutReader::readContent(std::size_t index, const std::optional<Wish>& wish) {
  items_[index].isContentOld = false;
  const auto view = items_[index].view.lock();
  if (!view) return;
  const auto insets = view->alignmentRectInsets();
  if (std::exchange(items_[index].insets, insets) != insets) constraintsDidChange();
  const bool isHost = index == 0;
  if (isHost ? !wish : !items_[index].isPlaced) return;
  const auto size = isHost ? wish->content : view->intrinsicContentSize();
  items_[index].intrinsic = size;
  // Means that no width has been asked about, so the first one that wraps counts as new.
  items_[index].wrapped = {-1, -1};
  writeLength(index, *view, 0, size.width);
  writeLength(index, *view, 1, size.height);
}

void LayoutReader::writeLength(std::size_t index, const UIView& view, int axis, CGFloat length) {
  auto& content = input_.items[index].content[axis];
  content.reset();
  // Also catches NaN. A negative length, which UIKit uses for none, leaves the axis without
  // content.
  if (!(length >= 0)) return;
  content = {length, view.contentCompressionResistancePriority(axes[axis]) - belowConstraints,
             view.contentHuggingPriority(axes[axis]) - belowConstraints};
}

// A text of 200 by 20 that was placed 110 wide is asked for its height there and says 40. That
// replaces the 20, and true tells the caller that the places were solved with an outdated height.
bool LayoutReader::readWrapped(const std::vector<CGRect>& places, bool isHostMeasured) {
  bool hasChanged = false;
  for (std::size_t i = isHostMeasured ? 0 : 1; i < places.size(); ++i) {
    const auto& content = input_.items[i].content;
    if (!content[0] || !content[1]) continue;
    const auto available = places[i].width();
    auto length = items_[i].intrinsic.height;
    // Also when it no longer wraps: its baselines go by the width that it was last asked about.
    if (available < items_[i].intrinsic.width - noDifference || items_[i].wrapped.width >= 0) {
      if (std::abs(items_[i].wrapped.width - available) > noDifference) {
        const auto view = items_[i].view.lock();
        if (!view) continue;
        const auto insets = items_[i].insets;
        // Places leave out the alignment insets while views measure with them, so they are added
        // to the width and taken off the height.
        const CGSize space{available + insets.left + insets.right, std::numeric_limits<CGFloat>::max()};
        items_[i].wrapped = {available, view->sizeThatFits(space).height - insets.top - insets.bottom};
      }
      length = items_[i].wrapped.height;
    }
    if (!(std::abs(length - content[1]->length) > noDifference)) continue;
    input_.items[i].content[1]->length = length;
    hasChanged = true;
  }
  return hasChanged;
}

// Goes by bounds and centre because a transform would change the frame: 200 by 50 around 120, 55
// lies at 20, 30.
CGRect LayoutReader::placeOf(const UIView& view) {
  const auto size = view.layer()->bounds().size;
  const auto center = view.center();
  return {center.x - size.width / 2, center.y - size.height / 2, size.width, size.height};
}

std::array<double, 4> LayoutReader::given(std::size_t index, const UIView& view) const {
  const auto frame = placeOf(view);
  const auto& insets = items_[index].insets;
  return {frame.minX() + insets.left, frame.minY() + insets.top, frame.width() - insets.left - insets.right,
          frame.height() - insets.top - insets.bottom};
}

void LayoutReader::readGiven(std::size_t index, const std::optional<Wish>& wish) {
  const auto view = items_[index].view.lock();
  if (!view) return;
  const bool isHost = index == 0;  // no constraint depends on where it lies
  auto numbers = given(index, *view);
  auto& given = input_.items[index].given;
  for (int part = isHost ? Part::width : Part::x; part <= Part::height; ++part)
    given[part] = {numbers[part], LayoutInput::givenNumbers};
  if (!isHost || !wish) return;
  const auto& insets = items_[index].insets;
  // The wish comes with its own priorities instead of givenNumbers, so something stronger may push
  // past it: a height of 0 at priority 50 grows with the content.
  given[Part::width] = {wish->size.width - insets.left - insets.right, wish->priorities[0]};
  given[Part::height] = {wish->size.height - insets.top - insets.bottom, wish->priorities[1]};
}

// Constraints.

void LayoutReader::readRow(std::size_t index) {
  const auto constraint = rows_[index].constraint;
  rows_[index].isOld = false;
  // The new version tells that the row may differ. Without a keeper it stays without terms and
  // reads 0 = 0, which holds.
  LayoutInput::Row row{.number = input_.rows[index].number, .version = input_.rows[index].version + 1};
  isAsking_ = false;
  if (const auto keeper = constraint->keeper()) {
    const auto isDirected = [](NSLayoutAttribute attribute) {
      return attribute == NSLayoutAttribute::leading || attribute == NSLayoutAttribute::trailing;
    };
    const auto &first = constraint->first(), &second = constraint->second();
    const auto view = constraint->directingView();
    const bool isMirrored =
        (isDirected(first.attribute) || isDirected(second.attribute)) && view && view->isRightToLeft();
    // The row is first - multiplier * second - constant, compared with 0. A bottom at least 24
    // above that of a host 128 high becomes y + height - 128 + 24 ≤ 0 and holds up to 104.
    row.constant = -constraint->constant();
    // The cast needs both enums to give the same relation the same value.
    row.relation = Simplex::Relation(constraint->relation());
    row.priority = constraint->strength();
    add(first, 1, isMirrored, *keeper, row);
    add(second, -constraint->multiplier(), isMirrored, *keeper, row);
  }
  rows_[index].isAsked = isAsking_;
  asksForPlaces_ = asksForPlaces_ || isAsking_;
  input_.rows[index] = std::move(row);
}

// Read from right to left, places grow the other way; lengths stay as they are.
void LayoutReader::add(const NSLayoutOperand& operand, double factor, bool isMirrored, const UIView& keeper,
                       LayoutInput::Row& into) {
  const auto item = operand.item.lock(), endItem = operand.endItem.lock();
  if (!item) return;
  using enum NSLayoutAttribute;
  const auto addDirected = [&](const Ref<UILayoutItem>& item, NSLayoutAttribute attribute, double factor) {
    if (attribute == leading) attribute = isMirrored ? right : left;
    if (attribute == trailing) attribute = isMirrored ? left : right;
    addPlace(item, attribute, factor, keeper, into);
  };
  // Negating both operands turns the constant around: 10 from the leading edge becomes -right +
  // 320 - 10 = 0, so the view ends at 310. With an end item the operand is a distance, end minus
  // start.
  const bool isLength = operand.attribute == NSLayoutAttribute::width || operand.attribute == NSLayoutAttribute::height;
  const double direction = isMirrored && !isLength ? -factor : factor;
  addDirected(item, operand.attribute, endItem ? -direction : direction);
  if (endItem) addDirected(endItem, operand.endAttribute, direction);
}

// In the coordinates of the keeper.
void LayoutReader::addPlace(const Ref<UILayoutItem>& item, NSLayoutAttribute attribute, double factor,
                            const UIView& keeper, LayoutInput::Row& into) {
  using enum NSLayoutAttribute;
  const auto* guide = item->layoutGuide();
  auto view = item->hostingView();
  if (!view) return;
  if (attribute == firstBaseline || attribute == lastBaseline) {
    const bool isFirst = attribute == firstBaseline;
    attribute = isFirst ? top : bottom;
    if (!guide) {
      view = baselineView(view, isFirst);
      isAsking_ = true;
      const CGFloat fromBottom = view->lastBaselineFromBottom();
      const auto insets = view->alignmentRectInsets();
      // The baseline becomes an edge plus a constant, such as bottom - 5. The insets enter because
      // the edges are those of the alignment rectangle. Without a distance from the bottom the
      // edge itself is used, for the first baseline too.
      if (fromBottom > 0) {
        into.constant += factor * (isFirst ? view->firstBaselineFromTop() - insets.top : insets.bottom - fromBottom);
      }
    }
  }

  const bool isLength = attribute == NSLayoutAttribute::width || attribute == NSLayoutAttribute::height;
  const bool isVertical =
      attribute == top || attribute == bottom || attribute == centerY || attribute == NSLayoutAttribute::height;
  const bool isFar = attribute == right || attribute == bottom, isMiddle = attribute == centerX || attribute == centerY;
  // Splits an attribute into place and length: left is x, right x + width, centerX x + width / 2,
  // and width has no place.
  const double ofPlace = isLength ? 0 : factor, ofLength = isLength || isFar ? factor : isMiddle ? factor / 2 : 0;
  const auto place = isVertical ? Part::y : Part::x, length = isVertical ? Part::height : Part::width;
  const auto near = isVertical ? &UIEdgeInsets::top : &UIEdgeInsets::left;
  const auto far = isVertical ? &UIEdgeInsets::bottom : &UIEdgeInsets::right;
  const auto addTerm = [&](std::size_t item, Part part, double coefficient) {
    if (coefficient != 0) into.terms.push_back({item, part, coefficient});
  };

  auto above = view;  // from here on the places of the superviews add up
  if (const auto placed = guide ? find(*guide) : std::nullopt) {
    addTerm(*placed, place, ofPlace);
    addTerm(*placed, length, ofLength);
  } else {
    const auto named = itemOf(view);
    addTerm(named, length, ofLength);
    if (guide) {
      const auto insets = guide->insets();
      isAsking_ = true;
      const auto& outer = items_[named].insets;
      // Margins count from the frame, the item's length from its alignment rectangle, so the outer
      // insets are put back first. A view 300 wide with margins of 20 gives 260.
      into.constant += ofPlace * insets.*near + ofLength * (outer.*near + outer.*far - insets.*near - insets.*far);
    } else if (above.get() == &keeper) {
      // The keeper's frame is the origin, so its near edge is just its inset.
      into.constant += ofPlace * items_[named].insets.*near;
    } else {
      addTerm(named, place, ofPlace);
      above = view->superview();
    }
  }
  // A text at x in a box at 20 lies at x + 20 for the keeper. The near inset is taken off because
  // inner coordinates start at the frame, not at the alignment rectangle. Lengths skip this.
  for (; above && above.get() != &keeper && ofPlace != 0; above = above->superview()) {
    const auto passed = itemOf(above);
    addTerm(passed, place, ofPlace);
    into.constant -= ofPlace * items_[passed].insets.*near;
  }
}

}
