// The columns that lockups stand in: their number, width and distances, by the width of the page.
#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Primitives/GridSpecType.h"
#include "CorvinaStoreUI/Primitives/ModelViewLayoutAxis.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

struct UITraitCollection;

namespace CorvinaStoreUI {

bool isLargeTablet(const UITraitCollection& traits);  // on which the page has a regular width

// Answers depend on the arguments and on the current device, not on anything stored, so they must
// be asked again when the page changes size.
class GridSpec {
 public:
  virtual ~GridSpec() = default;
  virtual CGFloat basePageMargin(CGSize size) const = 0;  // on either side
  virtual CGFloat pageColumnMargin(CGSize size, const UITraitCollection& traits, ModelViewLayoutAxis axis,
                                   GridSpecType gridType) const = 0;  // between columns
  // In points, and 0 where the margins leave no room.
  virtual CGFloat pageColumnWidth(CGSize size, const UITraitCollection& traits, ModelViewLayoutAxis axis,
                                  GridSpecType gridType) const = 0;
  // Whole columns only. For gridD the width is based on a fractional count, so this number of its
  // columns need not fit the page.
  virtual int lockupGridColumnCount(CGSize size, GridSpecType gridType) const = 0;
  virtual CGFloat baseCardMargin(CGSize size) const = 0;
};

class StandardGridSpec : public GridSpec {  // of every page
 public:
  CGFloat basePageMargin(CGSize size) const override;
  CGFloat pageColumnMargin(CGSize size, const UITraitCollection& traits, ModelViewLayoutAxis axis,
                           GridSpecType gridType) const override;
  CGFloat pageColumnWidth(CGSize size, const UITraitCollection& traits, ModelViewLayoutAxis axis,
                          GridSpecType gridType) const override;
  int lockupGridColumnCount(CGSize size, GridSpecType gridType) const override;
  // Puts cards in line with the page margin.
  CGFloat baseCardMargin(CGSize size) const override { return basePageMargin(size); }
};

// Has its own column tables, but takes the width of gridD and storeContent from a
// StandardGridSpec.
class MacGridSpec : public GridSpec {  // for wide windows; the host's to use
 public:
  CGFloat basePageMargin(CGSize size) const override;
  // The same gutter for every page and grid, so the arguments go unnamed.
  CGFloat pageColumnMargin(CGSize, const UITraitCollection&, ModelViewLayoutAxis, GridSpecType) const override;
  CGFloat pageColumnWidth(CGSize size, const UITraitCollection& traits, ModelViewLayoutAxis axis,
                          GridSpecType gridType) const override;
  // The width must be finite, or the program stops.
  int lockupGridColumnCount(CGSize size, GridSpecType gridType) const override;
  // Fixed, and so less than the page margin, which is at least 40.
  CGFloat baseCardMargin(CGSize) const override { return 30; }
};

}

}
