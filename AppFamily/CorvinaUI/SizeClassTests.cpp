/*
 * Checks that columns, gutters and margins add up to the page width, and at which widths size
 * classes begin.
 */
#include "AppFamily/CorvinaUI/SizeClass.h"

#include <gtest/gtest.h>

#include <limits>

namespace CorvinaKit::CorvinaUI {
namespace {

TEST(PageSize, isFilledByColumnsGuttersAndMargins) {
  const std::vector grids{Grid::a, Grid::b, Grid::c, Grid::d, Grid::f, Grid::custom223, Grid::staticNumberOfColumns(5)};
  // Whole points up to 2000 pass through every class, as the last begins at 1720.
  for (int width = 0; width <= 2000; ++width) {
    const PageSize page{CGFloat(width)};
    for (const auto& grid : grids) {
      const auto [columnWidth, columns] = page.columnInfo(grid);
      const auto total = columns * columnWidth + (columns - 1) * page.gutters() + 2 * page.margins();
      if (columnWidth > 0) {
        EXPECT_NEAR(total, width, 1e-9);
      } else {
        // The columns have no width here, so gutters and margins alone must reach the page width:
        // five columns at width 0 give 4 * 10 + 2 * 16 = 72.
        EXPECT_GE(total, width) << "there is no room";
      }
    }
  }
}

TEST(SizeClass, beginsAtItsWidth) {
  // Pairs such as 374 and 375 stand on either side of a limit, and NaN must end in the lowest
  // class.
  const std::vector<std::pair<CGFloat, int>> cases = {{-1, 0},    {std::numeric_limits<CGFloat>::quiet_NaN(), 0},
                                                      {374, 0},   {375, 1},
                                                      {736.9, 2}, {737, 3},
                                                      {1024, 4},  {1025, 5},
                                                      {1320, 6},  {5000, 7}};
  for (const auto& [width, index] : cases) EXPECT_EQ(SizeClass(width).index, index) << width;
  EXPECT_EQ(PageSize{1816}.margins(), 100);
}

}
}
