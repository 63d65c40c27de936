/*
 * Words the message about a mismatched item, and registers one shared class for declarative cells,
 * whose content arrives later, as a configuration and not by type.
 */
#include "CorvinaStoreUI/Cells/ShelfCell.h"

#include "CorvinaStoreUI/Cells/ShelvesViewVellumHelperCell.h"

namespace CorvinaKit::CorvinaStoreUI {

std::string shelfCellMismatch(const std::string& cell, const std::string& model, const ModernShelf::Item& received) {
  return "Model-ShelfCell mismatch: " + cell + " expects " + model + ", received " + describe(received);
}

void registerDeclarativeCell(UICollectionView& collectionView, const std::string& reuseIdentifier) {
  collectionView.registerCell<ShelvesViewVellumHelperCell>(reuseIdentifier);
}

}
