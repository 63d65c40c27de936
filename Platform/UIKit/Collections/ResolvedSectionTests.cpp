/*
 * Checks the geometry of a ResolvedSection against numbers worked out by hand. Each test describes
 * a section, resolves it for an item count and a container, and compares frames, heights and
 * scroll stops. The helpers build an item of full width, collect the frames found in a rectangle,
 * and play the part of a cell that reports its measured height.
 */
#include "Platform/UIKit/Collections/ResolvedSection.h"

#include <gmock/gmock.h>

namespace CorvinaKit {

namespace {
using Dimension = NSCollectionLayoutDimension;
using testing::ElementsAre;

NSCollectionLayoutItem item(double height) {
  NSCollectionLayoutItem item;
  item.layoutSize = {Dimension::fractionalWidth(1), Dimension::absolute(height)};
  return item;
}
// The order in which elements() yields is kept, so comparisons with a list of expected frames
// check that order too.
std::vector<CGRect> frames(const ResolvedSection& section, CGRect in = {0, 0, 390, 10000}) {
  std::vector<CGRect> frames;
  for (auto& attributes : section.elements(in, {})) frames.push_back(attributes.frame);
  return frames;
}
// Changes a copy of the attributes; the section learns of the height through setHeight, after
// which the item must no longer ask to be measured.
void answer(ResolvedSection& section, NSInteger item, double height) {
  auto attributes = *section.item(item);
  EXPECT_TRUE(attributes.sizesItself);
  attributes.frame.size.height = height;
  section.setHeight(attributes);
  EXPECT_FALSE(section.item(item)->sizesItself);
}

TEST(ResolvedSectionTest, sharesOutWidthsAndTakesTheHighestOfARow) {
  auto cell = item(0);
  cell.layoutSize.height = Dimension::estimated(120);
  auto row = NSCollectionLayoutGroup::horizontal(cell.layoutSize, cell, 2);
  row.interItemSpacing = 10;
  NSCollectionLayoutSection grid(row);
  grid.contentInsetsReference = UIContentInsetsReference::layoutMargins;
  // Margins leave 390 - 40 = 350; less the gap of 10, two columns get 170 each, the second at 20 +
  // 170 + 10 = 200. The first row is as high as its highest cell, 131, and the unanswered third
  // keeps its estimate: 131 + 120 = 251.
  ResolvedSection::Container container{.width = 390, .margins = {0, 20, 0, 20}};
  ResolvedSection section(grid, 0, 3, container);
  answer(section, 0, 131);
  answer(section, 1, 96);
  std::vector<CGRect> expected{{20, 0, 170, 131}, {200, 0, 170, 96}, {20, 131, 170, 120}};
  EXPECT_EQ(frames(section), expected);
  EXPECT_EQ(section.height(), 251);

  // Mirrored, the first item ends at the right margin: 390 - 20 - 170 = 200.
  container.isRightToLeft = true;
  EXPECT_EQ(ResolvedSection(grid, 0, 1, container).item(0)->frame, CGRect(200, 0, 170, 120));
}

TEST(ResolvedSectionTest, columnsAreFilledInOrderAndAnOverlayCostsNoRoom) {
  // Three items of 30 with two gaps of 5 make a column 100 high, whatever its estimate of 1 says.
  // Ten items need four columns, which begin 110 apart.
  NSCollectionLayoutSection columns(
      NSCollectionLayoutGroup::vertical({Dimension::absolute(100), Dimension::estimated(1)}, item(30), 3));
  columns.group.interItemSpacing = 5;
  columns.interGroupSpacing = 10;
  columns.contentInsets = {8, 20, 12, 20};
  columns.orthogonalScrollingBehavior =
      NSCollectionLayoutSection::OrthogonalScrollingBehavior::continuousGroupLeadingBoundary;
  // The offset of -112 takes back the bottom inset of 12 and the element's own 100, so it lies
  // over the columns at y = 8 and adds nothing to the height.
  columns.boundarySupplementaryItems = {{.layoutSize = {Dimension::fractionalWidth(1), Dimension::absolute(100)},
                                         .elementKind = "PlayControls",
                                         .absoluteOffset = {0, -112},
                                         .alignment = NSCollectionLayoutBoundarySupplementaryItem::Alignment::bottom}};
  ResolvedSection section(columns, 0, 10, {.width = 300});
  EXPECT_EQ(section.height(), 8 + 100 + 12);
  EXPECT_EQ(section.item(4)->frame, CGRect(130, 43, 100, 30));
  EXPECT_EQ(section.item(9)->frame, CGRect(350, 8, 100, 30));
  EXPECT_EQ(section.stripContentWidth(), 20 + 4 * 110 - 10 + 20);
  EXPECT_EQ(section.supplementaryElement("PlayControls", 0)->frame, CGRect(20, 8, 260, 100));
  // Stops are 110 apart, but the last is 470 - 300 = 170, the end of the strip. So 130 goes back
  // to 110, while 160 is past the middle, 140, and goes on to 170.
  for (auto [offset, stop] : {std::pair(40.0, 0.0), {60, 110}, {130, 110}, {160, 170}, {170, 170}})
    EXPECT_EQ(section.nearestStop(offset), stop) << offset;
}

TEST(ResolvedSectionTest, hangsThingsOnItemsAndLaysBackgroundsBehindAll) {
  auto cell = item(50);
  cell.supplementaryItems = {{.layoutSize = {Dimension::fractionalWidth(1), Dimension::absolute(1)},
                              .elementKind = "Separator",
                              .absoluteOffset = {0, 5}}};
  NSCollectionLayoutSection list(cell);
  list.interGroupSpacing = 10;
  list.contentInsets = {0, 20, 0, 20};
  list.decorationItems = {NSCollectionLayoutDecorationItem::background("Background")};
  // Negative insets undo the section's own 20 on both sides, so the background spans all 300.
  list.decorationItems[0].contentInsets = {0, -20, 0, -20};
  ResolvedSection section(list, 0, 100'000, {.width = 300});
  EXPECT_EQ(section.height(), 60.0 * 100'000 - 10);
  // Only the separator of the row above reaches into this rectangle.
  std::vector<CGRect> expected{{0, 0, 300, section.height()}, {20, 60'054, 260, 1}};
  EXPECT_EQ(frames(section, {0, 60'052, 300, 5}), expected);
}
}

}
