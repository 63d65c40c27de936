#pragma once

#include "AppFamily/Names.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaStoreUI {

struct ShelfCellHeight {  // how tall a cell in a column of some width is
  CGFloat fractionOfWidth = 0, absolute = 0;
  CGFloat forWidth(CGFloat width) const { return width * fractionOfWidth + absolute; }
  bool operator==(const ShelfCellHeight&) const = default;
};

}
