/*
 * Turns the description of a section into frames for its cells, boundary items, hanging views and
 * backgrounds. The constructor settles the widths and builds a tree for one group, which place()
 * walks whenever the cells of a group are needed; the groups' heights are then added up and
 * stacked between the boundary items. setHeight() takes in a measured height and redoes the group
 * and the stack. Positions count from the leading edge until the attributes are made, where they
 * are mirrored for right-to-left.
 */
#include "Platform/UIKit/Collections/ResolvedSection.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "Platform/UIKit/Collections/UICollectionLayoutListConfiguration.h"

namespace CorvinaKit {

namespace {
using Attributes = UICollectionViewLayoutAttributes;
using Category = Attributes::Category;
using Kind = NSCollectionLayoutDimension::Kind;

// A fraction is one of the enclosing width, for heights too: 0.5 within 300 gives 150. Other
// values are points, and nothing gets below 0.
double fixedLength(const NSCollectionLayoutDimension& dimension, double enclosingWidth) {
  return std::max(dimension.kind == Kind::fractionalWidth ? dimension.value * enclosingWidth : dimension.value, 0.0);
}

// Elements of a section without an index have a path of one part and count as item 0.
NSInteger itemOf(const Attributes& attributes) {
  return attributes.indexPath.count() < 2 ? 0 : attributes.indexPath.item();
}

// Ranges that only touch don't meet: 0 to 10 is outside 10 to 20. An empty one at 10 is inside,
// and one at 20 is not.
bool meets(double from, double to, double start, double end) {  // nothing with a length of 0 is left out inside
  return from < end && (to > start || (from == to && from >= start));
}
bool meets(const CGRect& frame, const CGRect& other) {
  return meets(frame.minX(), frame.maxX(), other.minX(), other.maxX()) &&
         meets(frame.minY(), frame.maxY(), other.minY(), other.maxY());
}
}

KnownHeights::Height* KnownHeights::find(const Attributes& of) {
  auto in = [](auto& heights, const auto& key) {
    auto found = heights.find(key);
    return found == heights.end() ? nullptr : &found->second;
  };
  if (of.representedElementCategory == Category::cell) return in(items, itemOf(of));
  return in(supplementaryViews, std::pair(of.representedElementKind.value_or(""), itemOf(of)));
}
// Doubtful heights still serve the layout, but the attributes ask their elements to size
// themselves again.
void KnownHeights::doubtAll() {
  for (auto& [item, height] : items) height.isDoubtful = true;
  doubtSupplementaryViews();
}
void KnownHeights::doubtSupplementaryViews() {
  for (auto& [element, height] : supplementaryViews) height.isDoubtful = true;
}

ResolvedSection::ResolvedSection(NSCollectionLayoutSection section, std::optional<NSInteger> index, NSInteger itemCount,
                                 const Container& container, KnownHeights heights)
    : section_(std::move(section)),
      index_(index),
      itemCount_(itemCount),
      container_(container),
      heights_(std::move(heights)) {
  auto reference = section_.contentInsetsReference == UIContentInsetsReference::automatic
                       ? container.reference
                       : section_.contentInsetsReference;
  auto margins = reference == UIContentInsetsReference::layoutMargins ? container.margins : NSDirectionalEdgeInsets();
  boxX_ = margins.leading + section_.contentInsets.leading;
  // In a container of 375 with margins of 16 and insets of 8 on both sides, the box begins at 24
  // and is 375 - 24 - 16 - 8 = 327 wide.
  boxWidth_ = std::max(container.width - boxX_ - margins.trailing - section_.contentInsets.trailing, 0.0);
  // The nodes keep pointers to the items they were made from, so this has to take the member and
  // not the parameter, which is moved from.
  group_ = resolve(section_.group, boxWidth_, {}, {});
  cellsPerGroup_ = leaves(group_);
  resolveGroups();
  stack();
}

// Counts the cells one full group holds: a row of 3 columns with 2 items each has 6. It is at
// least 1, so dividing by it is fine.
NSInteger ResolvedSection::leaves(const Node& node) {
  NSInteger count = node.subitems.empty() ? 1 : 0;
  for (auto& subitem : node.subitems) count += leaves(subitem);
  return count;
}

// Widths, from the outside in. Heights only where they don't depend on the content.
ResolvedSection::Node ResolvedSection::resolve(const NSCollectionLayoutItem& item, double enclosingWidth,
                                               std::optional<double> width, std::optional<double> height) {
  auto& size = item.layoutSize;
  Node node;
  node.item = &item;
  // A share dealt out by the parent goes before the item's own size.
  node.width = width.value_or(fixedLength(size.width, enclosingWidth));
  node.spacing = item.interItemSpacing;
  node.isRow = item.axis == NSCollectionLayoutItem::Axis::horizontal;
  if (height) {
    node.height = height;
  } else if (size.height.kind == Kind::estimated) {
    node.estimate = size.height.value;
  } else {
    node.height = fixedLength(size.height, enclosingWidth);
  }
  // Remembers the farthest that a hanging view may stick out above or below its item, so that
  // elements() can look that much beyond the visible part.
  for (auto& hanging : item.supplementaryItems)
    reach_ = std::max(reach_, std::abs(hanging.absoluteOffset.y) + fixedLength(hanging.layoutSize.height, node.width));
  // Three subitems in 320 with a spacing of 10 get (320 - 20) / 3 = 100 each. If the spacing alone
  // takes more than there is, they get 0.
  auto share = [&](double length) { return std::max((length - (item.count - 1) * node.spacing) / item.count, 0.0); };
  for (auto& subitem : item.subitems) {
    if (item.count == 0) {
      node.subitems.push_back(resolve(subitem, node.width, {}, {}));
      continue;
    }
    auto sharedWidth = node.isRow ? std::optional(share(node.width)) : std::nullopt;
    // A column whose height depends on its content has nothing to share, so its subitems keep
    // their own heights.
    auto sharedHeight = !node.isRow && node.height ? std::optional(share(*node.height)) : std::nullopt;
    auto place = resolve(subitem, node.width, sharedWidth, sharedHeight);
    // The repeated subitems are alike, so one is resolved and copied. Only x is set here, 0, 110
    // and 220 in the example above; in a column, y depends on the heights above and is left to
    // place().
    for (int i = 0; i < item.count; i++) {
      if (node.isRow) place.x = i * (place.width + node.spacing);
      node.subitems.push_back(place);
    }
  }
  return node;
}

// Deals out cells from `item` on, depth first, and answers the height; none once there are no items left. Without
// known heights there are only estimates, and no end of items.
std::optional<double> ResolvedSection::place(const Node& node, CGPoint at, NSInteger& item, const KnownHeights* heights,
                                             std::vector<Cell>* cells) const {
  // The counter is shared by the whole walk, so each leaf takes the next item. Running out ends
  // the last group early, while a walk without heights always covers a full group.
  if (heights && item >= itemCount_) return std::nullopt;
  if (node.subitems.empty()) {
    double height = node.height.value_or(node.estimate);
    if (!node.height && heights) {
      auto known = heights->items.find(item);
      if (known != heights->items.end()) height = known->second.value;
    }
    if (cells) cells->push_back({item, {at.x, at.y, node.width, height}, &node});
    item++;
    return height;
  }
  double length = 0, highest = 0;
  for (auto& subitem : node.subitems) {
    // Spacing comes between the subitems of a column, not before the first one.
    double gap = !node.isRow && &subitem != &node.subitems.front() ? node.spacing : 0;
    auto height = place(subitem, {at.x + subitem.x, node.isRow ? at.y : at.y + length + gap}, item, heights, cells);
    if (!height) break;
    highest = std::max(highest, *height);
    length += gap + *height;
  }
  // A fixed height goes before what the content needs. Otherwise cells of 40 and 60 make a row of
  // 60, or a column of 108 with a spacing of 8.
  return node.height.value_or(node.isRow ? highest : length);
}

// Groups.

bool ResolvedSection::scrollsSideways() const {
  return section_.orthogonalScrollingBehavior != NSCollectionLayoutSection::OrthogonalScrollingBehavior::none;
}
// Rounds up, so 7 items in groups of 3 make 3 groups.
NSInteger ResolvedSection::groupCount() const { return (itemCount_ + cellsPerGroup_ - 1) / cellsPerGroup_; }

double ResolvedSection::groupHeight(NSInteger group, const KnownHeights* heights) const {
  auto item = group * cellsPerGroup_;
  return place(group_, {}, item, heights, nullptr).value_or(0);
}

void ResolvedSection::resolveGroups() {
  auto groups = groupCount();
  if (groups == 0) return;
  if (!scrollsSideways()) {
    // All groups start with the same estimate, worked out once. Only those with a known height
    // inside are walked again, which spares a long section from dealing out every cell.
    std::vector<double> lengths(groups, groupHeight(0, nullptr) + section_.interGroupSpacing);
    auto resolve = [&](NSInteger group) {
      lengths[group] = groupHeight(group, &heights_) + section_.interGroupSpacing;
    };
    for (auto& [item, height] : heights_.items)
      if (item < itemCount_) resolve(item / cellsPerGroup_);
    // The last group may be only partly filled and then lower than the estimate for a full one.
    if (itemCount_ % cellsPerGroup_ != 0) resolve(groups - 1);
    groupHeights_ = RunningSums(std::move(lengths));
    // Each length includes the spacing after its group, so the last one is taken off: three groups
    // of 44 with a spacing of 10 add up to 162 and are 152 high.
    groupsHeight_ = groupHeights_.total() - section_.interGroupSpacing;
    return;
  }
  for (auto& [item, height] : heights_.items) {
    // Stopping here instead of skipping counts on the heights being sorted by item.
    if (item >= itemCount_) break;
    auto group = item / cellsPerGroup_;
    // Begins as doubtful, so that the `&&` below leaves a group in doubt only if all its known
    // heights are.
    auto& known = stripHeights_.try_emplace(group, KnownHeights::Height{0, true}).first->second;
    known = {groupHeight(group, &heights_), known.isDoubtful && height.isDoubtful};
  }
  resolveStripHeight();
}

// As high as the highest group that has answered. Old answers and the estimate only stand in until one has.
void ResolvedSection::resolveStripHeight() {
  double sure = 0, doubtful = 0;
  for (auto& [group, height] : stripHeights_) {
    auto& highest = height.isDoubtful ? doubtful : sure;
    highest = std::max(highest, height.value);
  }
  // A sure 80 beats a doubtful 120. A height of 0 counts as no answer.
  groupsHeight_ = sure > 0 ? sure : doubtful > 0 ? doubtful : groupHeight(0, &heights_);
}

CGPoint ResolvedSection::groupOrigin(NSInteger group) const {
  if (scrollsSideways()) return {boxX_ + group * groupStep(), groupsTop_};
  return {boxX_, groupsTop_ + groupHeights_.before(group)};
}

// Answers whether the layout changed. An element this section doesn't have, such as an item past
// the end, changes nothing.
bool ResolvedSection::setHeight(const Attributes& of) {
  auto item = itemOf(of);
  auto height = of.frame.height();
  bool isCell = of.representedElementCategory == Category::cell;
  auto old = isCell ? this->item(item) : supplementaryElement(of.representedElementKind.value_or(""), item);
  if (!old) return false;
  auto oldGroupsHeight = groupsHeight_;
  if (isCell) {
    heights_.items[item] = {height};
    resolveGroup(item / cellsPerGroup_);
  } else {
    heights_.supplementaryViews[{*of.representedElementKind, item}] = {height};
  }
  // The answer is stored before this check, so it replaces a doubtful one even if the height is
  // the same. In a strip that alone can change the height of all groups, because sure answers go
  // before doubtful ones; hence the second comparison.
  if (old->frame.height() == height && groupsHeight_ == oldGroupsHeight) return false;
  stack();
  return true;
}

void ResolvedSection::resolveGroup(NSInteger group) {
  auto height = groupHeight(group, &heights_);
  if (scrollsSideways()) {
    stripHeights_[group] = {height};
    resolveStripHeight();
  } else {
    groupHeights_.set(group, height + section_.interGroupSpacing);
    groupsHeight_ = groupHeights_.total() - section_.interGroupSpacing;
  }
}

// From top to bottom.

template <class Item>
double ResolvedSection::supplementaryHeight(const Item& item, NSInteger of, double enclosingWidth) const {
  auto& height = item.layoutSize.height;
  if (height.kind != Kind::estimated) return fixedLength(height, enclosingWidth);
  // Known heights are those of the view inside its insets, so these are added again: 30 with
  // insets of 4 and 6 takes up 40. An estimate is used as it is.
  auto known = heights_.supplementaryViews.find({item.elementKind, of});
  return known == heights_.supplementaryViews.end()
             ? height.value
             : known->second.value + item.contentInsets.top + item.contentInsets.bottom;
}

void ResolvedSection::stack() {
  boundaryFrames_.clear();
  double top = 0;
  auto frame = [&](const Boundary& item, double y) {
    return CGRect(boxX_ + item.absoluteOffset.x, y + item.absoluteOffset.y,
                  fixedLength(item.layoutSize.width, boxWidth_), supplementaryHeight(item, 0, boxWidth_));
  };
  auto& items = section_.boundarySupplementaryItems;
  for (auto& item : items) {
    // Items at the bottom get a frame for now as well, so that boundaryFrames_[i] belongs to
    // items[i]. An offset moves a frame, but not what follows it.
    boundaryFrames_.push_back(frame(item, top));
    if (item.alignment == Boundary::Alignment::top) top += boundaryFrames_.back().height();
  }
  groupsTop_ = top + section_.contentInsets.top;
  height_ = groupsTop_ + groupsHeight_ + section_.contentInsets.bottom;
  // Only now is the height above the bottom items known. Each is put below what is there so far:
  // 30 high with an offset of -20 under a height of 200, it ends at 210; with an offset of -40 it
  // ends at 190 and the height stays 200.
  for (std::size_t i = 0; i < items.size(); i++) {
    if (items[i].alignment == Boundary::Alignment::top) continue;
    boundaryFrames_[i] = frame(items[i], height_);
    height_ = std::max(height_, boundaryFrames_[i].maxY());
  }
}

// Attributes.

CGRect ResolvedSection::mirrored(CGRect frame, double width) const {
  // In a width of 375, a frame from 20 to 120 moves to 255. Doing it twice gives the first frame
  // back, which addStrip() uses to go the other way.
  if (container_.isRightToLeft) frame.origin.x = width - frame.maxX();
  return frame;
}

IndexPath ResolvedSection::indexPath(NSInteger item) const { return index_ ? IndexPath(item, *index_) : IndexPath(0); }

Attributes ResolvedSection::attributes(const Cell& cell) const {
  Attributes attributes;
  attributes.indexPath = indexPath(cell.item);
  attributes.scrollsSideways = scrollsSideways();
  // Cells of a strip are placed within its whole content, which may be wider than the container.
  attributes.frame = mirrored(cell.frame, attributes.scrollsSideways ? stripContentWidth() : container_.width);
  // A cell with a fixed height isn't asked for its own. The others are, until there is a height
  // without doubt.
  if (!cell.node->height) {
    auto known = heights_.items.find(cell.item);
    attributes.sizesItself = known == heights_.items.end() || known->second.isDoubtful;
  }
  if (!section_.listConfiguration) return attributes;
  using Visibility = UIListSeparatorConfiguration::Visibility;
  using List = UICollectionLayoutListConfiguration;
  auto& list = *section_.listConfiguration;
  attributes.isListHeader = list.headerMode == List::HeaderMode::firstItemInSection && cell.item == 0;
  if (!list.showsSeparators || list.appearance == List::Appearance::sidebar) return attributes;
  UIListSeparatorConfiguration separators{.bottomSeparatorVisibility = Visibility::visible};
  separators.topSeparatorInsets.leading = separators.bottomSeparatorInsets.leading = container_.margins.leading;
  // The handler gets the defaults, and what it answers replaces them as a whole.
  if (list.itemSeparatorHandler) separators = list.itemSeparatorHandler(attributes.indexPath, separators);
  attributes.separators = separators;
  return attributes;
}

template <class Item> Attributes ResolvedSection::supplementary(const Item& item, NSInteger of, CGRect frame) const {
  Attributes attributes;
  attributes.representedElementCategory = Category::supplementaryView;
  attributes.representedElementKind = item.elementKind;
  attributes.indexPath = indexPath(of);
  // The frame still counts from the leading edge, so leading is left here whatever the direction;
  // the callers mirror the result afterwards.
  attributes.frame = frame.inset(resolved(item.contentInsets, UIUserInterfaceLayoutDirection::leftToRight));
  attributes.zIndex = item.zIndex;
  if (item.layoutSize.height.kind == Kind::estimated) {
    auto known = heights_.supplementaryViews.find({item.elementKind, of});
    attributes.sizesItself = known == heights_.supplementaryViews.end() || known->second.isDoubtful;
  }
  return attributes;
}

// Its offset goes from bottom edge to bottom edge.
Attributes ResolvedSection::attributes(const NSCollectionLayoutSupplementaryItem& item, const Cell& of) const {
  double width = fixedLength(item.layoutSize.width, of.frame.width());
  // With a cell that ends at 100, a view 20 high with an offset of 5 goes from 85 to 105.
  double height = supplementaryHeight(item, of.item, of.frame.width());
  auto attributes = supplementary(
      item, of.item,
      {of.frame.minX() + item.absoluteOffset.x, of.frame.maxY() + item.absoluteOffset.y - height, width, height});
  attributes.hangsOnItem = true;
  attributes.scrollsSideways = scrollsSideways();
  attributes.frame = mirrored(attributes.frame, attributes.scrollsSideways ? stripContentWidth() : container_.width);
  return attributes;
}

Attributes ResolvedSection::attributes(const Boundary& item, CGRect frame) const {
  auto attributes = supplementary(item, 0, frame);
  attributes.frame = mirrored(attributes.frame, container_.width);
  return attributes;
}

Attributes ResolvedSection::background(const NSCollectionLayoutDecorationItem& item) const {
  Attributes attributes;
  attributes.representedElementCategory = Category::decorationView;
  attributes.representedElementKind = item.elementKind;
  attributes.indexPath = indexPath(0);
  CGRect section(boxX_, 0, boxWidth_, height_);
  attributes.frame = mirrored(section.inset(resolved(item.contentInsets, UIUserInterfaceLayoutDirection::leftToRight)),
                              container_.width);
  return attributes;
}

void ResolvedSection::addGroup(NSInteger group, CGRect in, std::vector<Attributes>& elements) const {
  std::vector<Cell> cells;
  // place() counts this up as it deals out cells, so it begins with the group's first item.
  auto item = group * cellsPerGroup_;
  auto origin = groupOrigin(group);
  place(group_, origin, item, &heights_, &cells);
  // A group can be partly outside, and hanging views reach beyond their cells, so each element is
  // checked by itself.
  auto add = [&](Attributes attributes) {
    if (meets(attributes.frame, in)) elements.push_back(std::move(attributes));
  };
  for (auto& cell : cells) {
    add(attributes(cell));
    for (auto& hanging : cell.node->item->supplementaryItems) add(attributes(hanging, cell));
  }
}

std::vector<Attributes> ResolvedSection::elements(CGRect in, const Scrolling& scrolling) const {
  std::vector<Attributes> elements;
  auto add = [&](Attributes attributes) {
    if (meets(attributes.frame, in)) elements.push_back(std::move(attributes));
  };
  auto addBoundaryItems = [&](Boundary::Alignment alignment) {
    for (std::size_t i = 0; i < boundaryFrames_.size(); i++) {
      auto& item = section_.boundarySupplementaryItems[i];
      if (item.alignment != alignment) continue;
      auto frame = boundaryFrames_[i];
      if (item.pinToVisibleBounds && scrolling.pinningEdge) {
        auto lowest = index_ ? height_ - frame.height() : std::numeric_limits<double>::max();
        // A pinned item follows the edge, but never goes above its own place nor past the end of
        // its section. At the top of a section of 500, one that is 40 high stays at 0 for an edge
        // of -20, goes to 100 for 100 and stops at 460 for 480. Without an index, no end holds it
        // back.
        frame.origin.y = std::max(frame.minY(), std::min(*scrolling.pinningEdge, lowest));
      }
      add(attributes(item, frame));
    }
  };
  for (auto& item : section_.decorationItems) add(background(item));
  addBoundaryItems(Boundary::Alignment::top);
  if (scrollsSideways()) {
    // The strip's elements keep their places in its content, so the visible part is moved by the
    // scroll offset instead.
    addStrip(in.offsetBy(scrolling.stripOffset, 0), elements);
  } else {
    // Begins and ends reach_ beyond the visible part, because a group just out of sight may have a
    // hanging view that is still seen.
    auto first = groupHeights_.firstEndingAfter(in.minY() - groupsTop_ - reach_);
    for (auto group = first; group < groupHeights_.size(); group++) {
      if (groupsTop_ + groupHeights_.before(group) >= in.maxY() + reach_) break;
      addGroup(group, in, elements);
    }
  }
  addBoundaryItems(Boundary::Alignment::bottom);
  return elements;
}

std::optional<Attributes> ResolvedSection::item(NSInteger item) const {
  if (item < 0 || item >= itemCount_) return std::nullopt;
  std::vector<Cell> cells;
  // All groups before the last are full, so division finds the place: with 3 cells per group, item
  // 7 is in group 2, which begins with item 6, and is cell 1 there.
  auto group = item / cellsPerGroup_, next = group * cellsPerGroup_;
  place(group_, groupOrigin(group), next, &heights_, &cells);
  return attributes(cells[item % cellsPerGroup_]);
}

std::optional<Attributes> ResolvedSection::supplementaryElement(const std::string& elementKind, NSInteger item) const {
  for (std::size_t i = 0; i < boundaryFrames_.size(); i++) {
    auto& boundary = section_.boundarySupplementaryItems[i];
    // Boundary items come before those that hang on cells, and answer only as item 0.
    if (item == 0 && boundary.elementKind == elementKind) return attributes(boundary, boundaryFrames_[i]);
  }
  if (item < 0 || item >= itemCount_) return std::nullopt;
  std::vector<Cell> cells;
  auto group = item / cellsPerGroup_, next = group * cellsPerGroup_;
  place(group_, groupOrigin(group), next, &heights_, &cells);
  auto& cell = cells[item % cellsPerGroup_];
  for (auto& hanging : cell.node->item->supplementaryItems)
    if (hanging.elementKind == elementKind) return attributes(hanging, cell);
  return std::nullopt;
}

// Sideways.

CGRect ResolvedSection::strip() const { return {0, groupsTop_, container_.width, groupsHeight_}; }

double ResolvedSection::stripContentWidth() const {
  double trailing = container_.width - boxX_ - boxWidth_;
  auto groups = groupCount();
  // The step includes the spacing, which the last group doesn't need: 5 groups with a step of 110
  // and a spacing of 10 are 540 long.
  double length = groups > 0 ? groups * groupStep() - section_.interGroupSpacing : 0;
  return std::max(boxX_ + length + trailing, container_.width);
}

void ResolvedSection::addStrip(CGRect in, std::vector<Attributes>& elements) const {
  auto groups = groupCount();
  if (groups == 0 || groupStep() <= 0 || !meets(groupsTop_, groupsTop_ + groupsHeight_, in.minY(), in.maxY())) return;
  // Groups are counted from the leading edge, so the visible part is mirrored before the first one
  // is looked for. The elements are still compared with the part as it came in.
  auto fromLeading = mirrored(in, stripContentWidth());
  // With a box that begins at 16 and a step of 110, a part from 250 begins in group 2. Clamping
  // comes before the conversion to a whole number, and a part past the end gives the group count,
  // so that the loop doesn't run.
  auto first = std::clamp<double>(std::floor((fromLeading.minX() - boxX_) / groupStep()), 0, groups);
  for (auto group = NSInteger(first); group < groups && groupOrigin(group).x < fromLeading.maxX(); group++)
    addGroup(group, in, elements);
}

double ResolvedSection::stopLike(const ResolvedSection& other, double offset) const {
  const double end = std::max(stripContentWidth() - container_.width, 0.0);
  const bool isAlike = other.container_.width == container_.width && other.groupStep() == groupStep() &&
                       other.cellsPerGroup_ == cellsPerGroup_;
  if (isAlike || !other.scrollsSideways() || other.groupStep() <= 0) return std::min(offset, end);
  // Keeps the same cell in view when groups have changed. An offset of 220 with a step of 110 is
  // group 2, with 2 cells per group that is cell 4, and with 3 per group now it stands in group 1.
  const auto group = std::round(offset / other.groupStep()) * other.cellsPerGroup_ / cellsPerGroup_;
  return std::clamp(std::floor(group) * groupStep(), 0.0, end);
}

double ResolvedSection::nearestStop(double offset) const {
  double end = stripContentWidth() - container_.width, step = groupStep();
  if (step <= 0) return std::clamp(offset, 0.0, end);
  // Stops are the starts of groups and the very end. With an end of 250 and a step of 110, an
  // offset of 240 gives the stop 220, but the end is nearer and wins.
  double stop = std::clamp(std::round(offset / step), 0.0, std::floor(end / step)) * step;
  return std::abs(end - offset) < std::abs(stop - offset) ? end : stop;
}

}
