/*
 * Sorts a page width into one of eight classes and derives margins, gutters and column widths from
 * it. PageSize::of() takes the width inside the safe area, and its methods work out the class anew
 * from that width.
 */
#include "AppFamily/CorvinaUI/SizeClass.h"

#include <algorithm>

#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaUI {

static constexpr std::array<CGFloat, 8> widths{0, 375, 461, 737, 835, 1025, 1320, 1720};
static constexpr std::array<CGFloat, 7> marginsBelowTheWidest{16, 20, 34, 34, 52, 52, 52};
static constexpr CGFloat widestContent = 1616;

// Counts up while the next class has begun: 736.9 gives 2, 737 gives 3. Negative widths and NaN
// fail the comparison and stay at 0.
SizeClass::SizeClass(CGFloat width) {
  while (index + 1 < int(widths.size()) && width >= widths[index + 1]) ++index;
}

// In the last class the content stops growing and the margins take the rest: (1816 - 1616) / 2 =
// 100. At 1720 this gives 52, the same as in the class below.
CGFloat SizeClass::margins(CGFloat width) const {
  return index < int(marginsBelowTheWidest.size()) ? marginsBelowTheWidest[index] : (width - widestContent) / 2;
}

CGFloat SizeClass::gutters() const { return index < 2 ? 10 : 20; }

bool SizeClass::isTabletWide() const { return index >= 2; }

bool SizeClass::isWideHorizontal() const { return index >= 2; }

SizeClass::Category SizeClass::deviceCategory() const {
  if (index < 2) return Category::compact;
  return index < 5 ? Category::regular : Category::fullBleed;
}

Grid Grid::staticNumberOfColumns(int count) {
  Grid grid;
  // At least one column, as columnInfo() divides by the count.
  grid.columns.fill(std::max(count, 1));
  return grid;
}

PageSize PageSize::of(const UIView& page) {
  const auto sides = page.safeAreaInsets();
  return {page.bounds().width() - sides.left - sides.right};
}

CGFloat PageSize::margins() const { return SizeClass(width).margins(width); }

CGFloat PageSize::gutters() const { return SizeClass(width).gutters(); }

PageSize::ColumnInfo PageSize::columnInfo(const Grid& grid) const {
  const int columns = grid.columns[SizeClass(width).index];
  // At width 375 with five columns, 375 - 2 * 20 - 4 * 10 = 295 remain, 59 for each. Where nothing
  // remains, the width is 0, not negative.
  const CGFloat forColumns = width - 2 * margins() - (columns - 1) * gutters();
  return {forColumns > 0 ? forColumns / columns : 0, columns};
}

}
