// How tall a cell is in a column of some width, before there is a cell to ask.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit::CorvinaStoreUI {

struct ShelfCellHeight {
  CGFloat fractionOfWidth = 0, absolute = 0;
  CGFloat forWidth(CGFloat width) const { return width * fractionOfWidth + absolute; }
  bool operator==(const ShelfCellHeight&) const = default;
};

}
