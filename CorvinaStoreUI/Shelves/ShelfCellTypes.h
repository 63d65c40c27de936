// Which cell shows which kind of item. The list itself stands in App/ShelfCellTypes.cpp.
#pragma once

#include "AppFamily/MercatorKit/Shelves/ModernShelf.h"
#include "AppFamily/Names.h"

namespace CorvinaKit::CorvinaStoreUI {

struct ShelfCellType;

const ShelfCellType& cellType(const ModernShelf::ItemPresentation& of);  // what shows the items of such a shelf

}
