/*
 * Describes how a section is laid out, without measuring anything. A group is an ordinary item
 * with subitems, an axis and a count, so groups can stand inside groups, and a section holds the
 * outermost one. ResolvedSection later walks this tree and turns it into frames. list() makes the
 * same kind of section from a list configuration.
 */
#include "Platform/UIKit/Collections/NSCollectionLayoutSection.h"

#include <algorithm>
#include <utility>

#include "Platform/UIKit/Collections/UICollectionLayoutListConfiguration.h"

namespace CorvinaKit {

NSCollectionLayoutDimension NSCollectionLayoutDimension::fractionalWidth(double fraction) {
  return {Kind::fractionalWidth, fraction};
}
NSCollectionLayoutDimension NSCollectionLayoutDimension::absolute(double points) { return {Kind::absolute, points}; }
NSCollectionLayoutDimension NSCollectionLayoutDimension::estimated(double points) { return {Kind::estimated, points}; }

namespace {
using Item = NSCollectionLayoutItem;

Item group(NSCollectionLayoutSize size, Item::Axis axis, std::vector<Item> subitems, int count) {
  Item group;
  group.layoutSize = size;
  group.subitems = std::move(subitems);
  group.axis = axis;
  group.count = count;
  return group;
}
}

Item NSCollectionLayoutGroup::horizontal(NSCollectionLayoutSize size, Item subitem, int count) {
  // The count is at least 1, because 0 marks a group of different subitems that keep their own
  // sizes, while any higher count repeats one subitem in equal shares.
  return group(size, Item::Axis::horizontal, {std::move(subitem)}, std::max(count, 1));
}
Item NSCollectionLayoutGroup::vertical(NSCollectionLayoutSize size, Item subitem, int count) {
  return group(size, Item::Axis::vertical, {std::move(subitem)}, std::max(count, 1));
}
Item NSCollectionLayoutGroup::vertical(NSCollectionLayoutSize size, std::vector<Item> subitems) {
  return group(size, Item::Axis::vertical, std::move(subitems), 0);
}

NSCollectionLayoutDecorationItem NSCollectionLayoutDecorationItem::background(std::string elementKind) {
  return {.elementKind = std::move(elementKind)};
}

NSCollectionLayoutSection::NSCollectionLayoutSection(Item group) : group(std::move(group)) {}

NSCollectionLayoutSection NSCollectionLayoutSection::list(const UICollectionLayoutListConfiguration& configuration,
                                                          const NSCollectionLayoutEnvironment&) {
  constexpr double rowHeight = 44, sidebarInset = 8;
  Item row;
  // The row has no subitems, so it is a group of one cell; its 44 points only stand in until the
  // cell's height is known.
  row.layoutSize = {NSCollectionLayoutDimension::fractionalWidth(1), NSCollectionLayoutDimension::estimated(rowHeight)};
  NSCollectionLayoutSection section(std::move(row));
  section.contentInsetsReference = UIContentInsetsReference::none;
  if (configuration.appearance == UICollectionLayoutListConfiguration::Appearance::sidebar)
    section.contentInsets = {0, sidebarInset, 0, sidebarInset};
  // The section holds a copy of its own, so assigning to the caller's configuration later doesn't
  // change it.
  section.listConfiguration = std::make_shared<UICollectionLayoutListConfiguration>(configuration);
  return section;
}

}
