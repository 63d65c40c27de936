#pragma once

#include "AppFamily/MercatorKit/Shelves/ModernShelf.h"
#include "AppFamily/Names.h"

namespace CorvinaStoreUI {

struct ShelfCell;

const ShelfCell& cellType(ModernShelf::ItemKind kind);  // what shows the items of this kind

}
