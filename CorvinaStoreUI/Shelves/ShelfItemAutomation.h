#pragma once

#include "AppFamily/MercatorKit/Shelves/ModernShelf.h"
#include "AppFamily/Names.h"

namespace CorvinaKit {

class UICollectionViewCell;
struct IndexPath;

namespace CorvinaStoreUI {

// Tells interface tests what a cell shows, once it has been configured.
void applyShelfItemAutomationSemantics(UICollectionViewCell& to, const ModernShelf& shelf, ModernShelf::ItemKind kind,
                                       const Ref<ModernShelfItem>& item, const IndexPath& indexPath);

}

}
