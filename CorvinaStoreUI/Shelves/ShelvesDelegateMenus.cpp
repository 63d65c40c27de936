// The menu of an item that is held, or clicked with the second button, and the cell lifted as its preview.
#include <algorithm>
#include <utility>

#include "AppFamily/CorvinaUI/ContextMenuPreviewView.h"
#include "AppFamily/CorvinaUI/InteractionContext.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/CorvinaUI/PresentationSource.h"
#include "AppFamily/MercatorKit/Services/EpisodeControllerProtocol.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "CorvinaStoreUI/Shelves/ShelfCellTypes.h"
#include "CorvinaStoreUI/Shelves/ShelvesDelegate.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Controllers/UIViewController.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using ItemKind = ModernShelf::ItemKind;

// Traits take part, because the same presentation may use another cell in another environment.
std::optional<ShelfCell> shelfCellOf(const Ref<const ModernShelf>& shelf, const UITraitCollection& traits) {
  if (!shelf) return std::nullopt;
  return cellType(shelf->itemPresentation).shelfCell(shelf->itemPresentation, traits);
}

// A missing shelf counts as loading and so isn't a search landing. The menu then depends on the
// other conditions.
bool isSearchLanding(const Ref<const ModernShelf>& shelf) {
  const auto kind = shelf ? shelf->itemPresentation.itemKind : ItemKind::loading;
  return kind == ItemKind::searchLanding || kind == ItemKind::searchLandingCompact;
}

}

// Gathers what the episode controller needs for a menu: the item under the finger, the items that
// it is for, the place that it comes from and the actions that the cell adds.
ShelvesDelegate::Menu ShelvesDelegate::contextMenuConfigurationForItemAt(UICollectionView& view,
                                                                         const IndexPath& indexPath, CGPoint point) {
  const auto model = as<ExpressibleByJSON>(converter_.item(indexPath));
  const auto shelf = converter_.section(indexPath);
  const auto viewController = nearest<UIViewController>(view);
  // Editing rules out a menu except on the Mac. An item without JSON has nothing to offer the
  // controller, and without a view controller there is nothing to present from.
  if ((view.isEditing() && !isMac(view.traitCollection())) || !model || !viewController || isSearchLanding(shelf))
    return nullptr;
  const auto cell = view.cellForItem(indexPath);
  // Noted even if the cell is null; the previews are then null too.
  contextMenu_ = {cell, indexPath};

  std::vector<Ref<ExpressibleByJSON>> selected{model};
  // The menu is for the whole selection if the item belongs to it, and otherwise for the item
  // alone. With items 1 and 3 selected, a menu on 1 is for both, and one on 2 is for 2.
  if (const auto paths = view.indexPathsForSelectedItems(); std::ranges::find(paths, indexPath) != paths.end()) {
    selected.clear();
    for (const auto& path : paths)
      if (auto other = as<ExpressibleByJSON>(converter_.item(path))) selected.push_back(std::move(other));
  }
  // The point comes in the coordinates of the collection view and has to be converted for a source
  // that is the cell.
  const auto source = cell ? PresentationSource(viewController, cell, cell->convertFrom(point, &view))
                           : PresentationSource(viewController, strong(&view), point);
  const auto type = shelfCellOf(shelf, view.traitCollection());
  const auto shelfCell = as<ShelfUIKitCell>(cell);
  return episodeController_->contextMenuConfiguration(
      model, std::move(selected), source, cell ? interactionContext(*cell) : InteractionContext(),
      type && type->contextMenuFlag, shelfCell ? shelfCell->contextMenuActions() : std::vector<Ref<UIAction>>());
}

void ShelvesDelegate::setInContextMenu(bool isIn) const {
  if (const auto preview = as<ContextMenuPreviewView>(contextMenu_.cell.lock())) preview->setInContextMenu(isIn);
}

Ref<UITargetedPreview> ShelvesDelegate::previewForHighlightingContextMenu(UICollectionView& view, const Menu&) {
  // Comes before the preview is made, so that the cell is asked for its margins as it looks in a
  // menu.
  setInContextMenu(true);
  return contextMenuPreview(view);
}

Ref<UITargetedPreview> ShelvesDelegate::previewForDismissingContextMenu(UICollectionView& view, const Menu&) {
  // Comes first because contextMenuPreview may return null: the cell has to get its usual look
  // back even if its item has gone.
  setInContextMenu(false);
  return contextMenuPreview(view);
}

Ref<UITargetedPreview> ShelvesDelegate::contextMenuPreview(const UICollectionView& view) const {
  const auto cell = contextMenu_.cell.lock();
  if (!cell || view.cellForItem(contextMenu_.indexPath) != cell) return nullptr;  // the content may have changed
  const auto type = shelfCellOf(converter_.section(contextMenu_.indexPath), view.traitCollection());
  const auto customParameters = type ? type->contextMenuPreviewParameters : nullptr;
  // The cell type may bring its own shape. If it has no function for that, or the function returns
  // nothing for these bounds, the general shape below is used.
  if (auto parameters = customParameters ? customParameters(cell->bounds()) : std::nullopt)
    return make<UITargetedPreview>(cell, *std::move(parameters));

  constexpr CGFloat cornerRadius = 13, padding = ContextActionPreviewPaddingInset;
  const auto preview = as<ContextMenuPreviewView>(cell);
  const auto margins = preview ? preview->previewMargins() : std::nullopt;
  UIPreviewParameters parameters;
  parameters.backgroundColor =
      preview && preview->providesPreviewBackgroundColor() ? UIColor::systemBackground() : UIColor::clear();
  // Margins are taken off and the padding is then added around what is left. A cell 300 wide with
  // margins of 10 on both sides gives 280 plus twice the padding. Without margins the shape is the
  // whole cell, with square corners.
  parameters.visiblePath =
      margins ? UIBezierPath::roundedRect(cell->bounds().inset(*margins).insetBy(-padding, -padding), cornerRadius)
              : UIBezierPath::rect(cell->bounds());
  // An empty path gives no shadow, whereas UIKit would derive one from the visible path if none
  // were set.
  parameters.shadowPath = UIBezierPath();
  return make<UITargetedPreview>(cell, std::move(parameters));
}

void ShelvesDelegate::willPerformPreviewActionForMenu(UICollectionView&, const Menu& menu,
                                                      const Ref<UIContextMenuInteractionCommitAnimating>& animator) {
  // Goes back to the controller that made the menu, which can tell from it what to open.
  episodeController_->commitPreview(menu, animator);
}

}
