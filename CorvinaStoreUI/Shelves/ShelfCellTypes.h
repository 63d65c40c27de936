#pragma once

#include "AppFamily/MercatorKit/Shelves/ModernShelf.h"
#include "AppFamily/Names.h"

namespace CorvinaStoreUI {

struct ShelfCellType;

const ShelfCellType& cellType(ModernShelf::ItemKind kind);  // what shows the items of this kind

}
