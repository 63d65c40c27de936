/*
 * Works out page margins, gutters, column counts and column widths from the page's width. Tables
 * by width give the numbers for most grids, and columnWidth shares what the margins and gutters
 * leave among the columns. Store content goes by orientation and fixed units on large tablets
 * instead. The Mac variant has tables of its own and turns to the standard one for the width of
 * grids that these lack.
 */
#include "CorvinaStoreUI/Primitives/GridSpec.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/MercatorKit/Base/Support.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Graphics/Rounding.h"
#include "Platform/Graphics/UITraitCollection.h"
#include "Platform/UIKit/UIScreen.h"

namespace CorvinaKit::CorvinaStoreUI {

// A tablet whose page is of compact width does not count and is laid out like a phone.
bool isLargeTablet(const UITraitCollection& traits) {
  return traits.userInterfaceIdiom == UIUserInterfaceIdiom::pad &&
         traits.horizontalSizeClass == UIUserInterfaceSizeClass::regular;
}

namespace {

// For pages below 375, 461, 737, 835 and 1025 points, and wider ones. The last is for a width that is none.
using ByWidth = std::array<CGFloat, 7>;
CGFloat choose(const ByWidth& values, CGFloat width) {
  constexpr CGFloat ends[] = {375, 461, 737, 835, 1025};
  // Without this, infinity and NaN would both pass for the widest page.
  if (!std::isfinite(width)) return values.back();
  // Finds the first end above the width, so an end itself belongs to the next range: 374.5 gives
  // entry 0, 375 gives entry 1.
  return values[std::size_t(std::upper_bound(std::begin(ends), std::end(ends), width) - std::begin(ends))];
}

constexpr ByWidth pageMargins{16, 20, 34, 34, 52, 52, 34};
constexpr ByWidth columnMargins{8, 10, 20, 20, 30, 24, 24}, columnMarginsOfLists{16, 20, 20, 20, 30, 24, 24};
constexpr ByWidth columns{2, 2, 3, 4, 5, 6, 5}, narrowColumns{3, 3, 4, 5, 6, 8, 8};
constexpr ByWidth shelfColumns{1.5, 1.33, 2, 2.75, 3.25, 4, 4};  // the last one is cut, to show that there is more

struct StoreContentColumn {
  CGFloat margin = 0, unit = 0;
};
// On large tablets a column is two units and the margin between them. Elsewhere only the margin
// counts and the unit stays 0. A square page is taken as portrait.
StoreContentColumn storeContentColumn(CGSize size, const UITraitCollection& traits) {
  const auto width = size.width;
  const bool isLandscape = size.height < width;
  if (!isLargeTablet(traits)) return {width > (isLandscape ? 568 : 320) ? 10.0 : 8.0, 0};
  if (isLandscape)
    return width <= 1024   ? StoreContentColumn{30, 160}
           : width <= 1112 ? StoreContentColumn{32, 176}
                           : StoreContentColumn{24, 160};
  return width <= 768   ? StoreContentColumn{20, 160}
         : width <= 834 ? StoreContentColumn{22, 176}
                        : StoreContentColumn{30, 160};
}

// To whole pixels, so that all columns fit into the page.
CGFloat columnWidth(CGFloat width, CGFloat columns, CGFloat gutter, CGFloat margin) {
  const auto scale = UIScreen::main()->scale();
  // Part of a column brings part of a gutter: 1.5 columns have 0.5 gutters, which at three pixels
  // to the point is rounded up to 2/3, so the columns get slightly less room rather than too much.
  const auto gutters = roundedToScale(columns - 1, scale, FloatingPointRoundingRule::up);
  const auto available = width - gutter * gutters - 2 * margin;
  // A page narrower than its margins and gutters leaves a negative rest, which becomes 0.
  return std::max(roundedToScale(available / columns, scale, FloatingPointRoundingRule::down), 0.0);
}

}

CGFloat StandardGridSpec::basePageMargin(CGSize size) const { return choose(pageMargins, size.width); }

CGFloat StandardGridSpec::pageColumnMargin(CGSize size, const UITraitCollection& traits, ModelViewLayoutAxis axis,
                                           GridSpecType gridType) const {
  switch (gridType) {
    case GridSpecType::gridB:
      return choose(axis == ModelViewLayoutAxis::vertical ? columnMarginsOfLists : columnMargins, size.width);
    case GridSpecType::gridC:
    case GridSpecType::gridD:
      return choose(columnMargins, size.width);
    case GridSpecType::storeContent:
      break;
    default:
      // Goes on after the message with the margin of store content, so the caller still gets a
      // number.
      MCRLog("Grid " + caseName(gridType) + " is not used on iOS. This is a programming error.", LogType::error);
  }
  return storeContentColumn(size, traits).margin;
}

CGFloat StandardGridSpec::pageColumnWidth(CGSize size, const UITraitCollection& traits, ModelViewLayoutAxis axis,
                                          GridSpecType gridType) const {
  if (gridType == GridSpecType::storeContent) {
    const auto column = storeContentColumn(size, traits);
    // On a tablet 768 wide in portrait, 2 × 160 + 20 = 340; on a phone 390 wide, 390 - 2 × 20 =
    // 350.
    return isLargeTablet(traits) ? 2 * column.unit + column.margin
                                 : std::max(size.width - 2 * basePageMargin(size), 0.0);
  }
  CGFloat count = lockupGridColumnCount(size, gridType);
  if (gridType == GridSpecType::gridD) {
    // Replaces the whole count by a fractional one, so the width differs from what
    // lockupGridColumnCount suggests.
    count = choose(shelfColumns, size.width);
    // Affects just the 1.33 of pages from 375 to below 461 points.
    if (count < 1.5 && Platform::current().isSmallPhone) count = 1.5;
  }
  return columnWidth(size.width, count, pageColumnMargin(size, traits, axis, gridType), basePageMargin(size));
}

int StandardGridSpec::lockupGridColumnCount(CGSize size, GridSpecType gridType) const {
  // The cast loses nothing, as both tables hold whole numbers.
  return int(choose(gridType == GridSpecType::gridC ? narrowColumns : columns, size.width));
}

namespace {

// For windows below 620, 1000 and 1320 points, and wider ones.
const std::array<int, 4>* macColumns(GridSpecType gridType) {
  // Static, because the function returns pointers to them.
  static constexpr std::array<int, 4> a{2, 2, 2, 3}, b{2, 2, 3, 4}, c{3, 3, 4, 5}, g{4, 4, 5, 6}, h{5, 6, 8, 10},
      always3{3, 3, 3, 3};
  // Null tells the callers that a grid has no table here, as with gridD and storeContent.
  switch (gridType) {
    case GridSpecType::gridA:
      return &a;
    case GridSpecType::gridB:
      return &b;
    case GridSpecType::gridC:
      return &c;
    case GridSpecType::gridG:
      return &g;
    case GridSpecType::gridH:
      return &h;
    case GridSpecType::always3:
      return &always3;
    default:
      return nullptr;
  }
}

constexpr CGFloat macColumnMargin = 20;

}

// Beyond 1720 points the margins take all further width, so the columns keep 1640: a page of 2000
// has margins of 180.
CGFloat MacGridSpec::basePageMargin(CGSize size) const { return 40 + std::max(size.width - 1720, 0.0) / 2; }

CGFloat MacGridSpec::pageColumnMargin(CGSize, const UITraitCollection&, ModelViewLayoutAxis, GridSpecType) const {
  return macColumnMargin;
}

CGFloat MacGridSpec::pageColumnWidth(CGSize size, const UITraitCollection& traits, ModelViewLayoutAxis axis,
                                     GridSpecType gridType) const {
  // The standard spec then applies its own gutters and page margins too, not those of this class.
  if (!macColumns(gridType)) return StandardGridSpec().pageColumnWidth(size, traits, axis, gridType);
  return columnWidth(size.width, lockupGridColumnCount(size, gridType), macColumnMargin, basePageMargin(size));
}

int MacGridSpec::lockupGridColumnCount(CGSize size, GridSpecType gridType) const {
  // Stricter than the standard spec, which has an entry for such widths.
  if (!std::isfinite(size.width)) fatalError("Missed all possible ranges! This is a programming error.");
  const auto* columns = macColumns(gridType);
  // Grids without a table are counted as gridC, though their width comes from the standard spec.
  if (!columns) columns = macColumns(GridSpecType::gridC);
  constexpr CGFloat ends[] = {620, 1000, 1320};
  return (*columns)[std::size_t(std::upper_bound(std::begin(ends), std::end(ends), size.width) - std::begin(ends))];
}

}
