// What a tap on an item does, and which items take one.
#include <utility>

#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Models/EmptyModel.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "CorvinaStoreUI/Shelves/ShelvesDelegate.h"
#include "Platform/UIKit/Collections/UICollectionView.h"

namespace CorvinaKit::CorvinaStoreUI {

using Extension = MultiSelectableExtension<ModernShelf>;

// Every callback of an extension may be unset. One without claims has no item of its own, and the
// tap goes on as if there were no extension.
static bool claims(const Ref<Extension>& extension, const ModernShelf::Item& item, const ModernShelf& shelf) {
  return extension && extension->claims && extension->claims(item, shelf);
}

bool ShelvesDelegate::canFocusItemAt(UICollectionView&, const IndexPath& indexPath) {
  return !as<EmptyModel>(converter_.item(indexPath));  // which only shows that something is loading
}

bool ShelvesDelegate::shouldHighlightItemAt(UICollectionView& view, const IndexPath& indexPath) {
  // An item lights up under the finger just when a tap on it would be accepted.
  return shouldSelectItemAt(view, indexPath);
}

bool ShelvesDelegate::shouldSelectItemAt(UICollectionView& view, const IndexPath& indexPath) {
  const auto item = converter_.item(indexPath);
  const auto shelf = converter_.section(indexPath);
  if (!item || !shelf) return false;
  const auto extension = extension_;
  // For a claimed item the extension decides alone, even if the item has a click action. Without
  // isSelectable the answer is no.
  if (claims(extension, item, *shelf)) return extension->isSelectable && extension->isSelectable(item, *shelf);
  if (const auto clickable = as<ClickableModel>(item); clickable && clickable->clickAction()) return true;
  // The cell is asked last, because it exists only while the item is in sight or near it.
  const auto shelfCell = as<ShelfUIKitCell>(view.cellForItem(indexPath));
  return shelfCell && (shelfCell->handlesSelection() || shelfCell->selectionAction());
}

void ShelvesDelegate::didSelectItemAt(UICollectionView& view, const IndexPath& indexPath) {
  const auto item = converter_.item(indexPath);
  const auto shelf = converter_.section(indexPath);
  const auto cell = view.cellForItem(indexPath);
  if (!item || !shelf || !cell) return;
  const auto shelfCell = as<ShelfUIKitCell>(cell);
  const auto extension = extension_;  // which may be replaced by what it does
  // Such an item stays selected, since this returns before the deselection below. A cell that
  // handles its own selection takes this way even if the extension doesn't claim its item, and
  // didSelect is told of it as well.
  if (claims(extension, item, *shelf) || (shelfCell && shelfCell->handlesSelection())) {
    if (extension && extension->didSelect) extension->didSelect(item, *shelf, cell);
    return;
  }

  // For other items a tap is a command and not a state, so the selection goes at once.
  view.deselectItem(indexPath, true);
  const auto clickable = as<ClickableModel>(item);
  if (!clickable) return;
  reportHighlight(item, true);

  // The action of the cell goes before that of the item. The position is set just for a search
  // action that comes from the item; it counts from 0, so the fourth item gives 3.
  auto action = shelfCell ? shelfCell->selectionAction() : nullptr;
  if (!action) {
    action = clickable->clickAction();
    if (const auto search = as<SearchAction>(action)) search->setPosition(indexPath.item());
  }
  const auto runner = action ? nearestActionRunner(view) : nullptr;
  if (!runner) return;
  auto from = clickable->clickSource();
  // An item that names no source of its own is opened from its cell.
  if (from.isEmpty()) from = cell;
  runner->perform(action, std::move(from), ActionRunner::Origin::interaction, cell, false, impressions_.tracker());
}

void ShelvesDelegate::showSelection(UICollectionView& view, const IndexPath& of) const {
  const auto item = converter_.item(of);
  const auto shelf = converter_.section(of);
  // Leaves unclaimed items alone, and claimed ones too if the extension can't tell what is
  // selected.
  if (!item || !shelf || !claims(extension_, item, *shelf) || !extension_->isSelected) return;
  if (extension_->isSelected(item, *shelf)) {
    // Selecting from code doesn't call the selection methods of a UIKit delegate, so the extension
    // isn't told of its own state again. ScrollPosition::none keeps the page where it is.
    view.selectItem(of, false, UICollectionView::ScrollPosition::none);
  } else {
    // Needed as much as the selection: the view may still hold a selection that the extension has
    // given up.
    view.deselectItem(of, false);
  }
}

void ShelvesDelegate::didDeselectItemAt(UICollectionView&, const IndexPath& indexPath) {
  const auto item = converter_.item(indexPath);
  const auto shelf = converter_.section(indexPath);
  const auto extension = extension_;
  // Doesn't ask claims, so that the extension also hears of the end of a selection that it no
  // longer claims.
  if (item && shelf && extension && extension->didDeselect) extension->didDeselect(item, *shelf);
}

IndexPath ShelvesDelegate::targetIndexPathForMove(UICollectionView&, const IndexPath& from, const IndexPath& proposed) {
  // Returning the old place cancels the move. Item 2 of section 0 that is dragged to section 1
  // goes back to item 2 of section 0.
  return proposed.section() == from.section() ? proposed : from;
}

}
