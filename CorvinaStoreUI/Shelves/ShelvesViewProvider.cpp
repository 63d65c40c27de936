/*
 * Fills the cells, headers, paging controls and separators of a page of shelves, and keeps cells
 * in step with its size. For each item the presentation is first adjusted to the traits; that
 * picks a cell type, which is filled either by a declarative view or as a UIKit cell. The size
 * attributes recorded by adjust() are what UIKit cells made later start from, while visible ones
 * are updated in place. Handlers left in cells run later, so they hold the shelf and item
 * themselves but reach the provider and the collection view weakly.
 */
#include "CorvinaStoreUI/Shelves/ShelvesViewProvider.h"

#include <algorithm>
#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/KestrelUI/Automation.h"
#include "AppFamily/MercatorKit/Services/EpisodeControllerProtocol.h"
#include "CorvinaStoreUI/Cells/SeparatorView.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "CorvinaStoreUI/Cells/ShelvesViewVellumHelperCell.h"
#include "CorvinaStoreUI/Primitives/CorvinaUIKitVellumBridge.h"
#include "CorvinaStoreUI/Primitives/EnvironmentKeys.h"
#include "CorvinaStoreUI/Primitives/ShelfImpressionMetricsKey.h"
#include "CorvinaStoreUI/Shelves/CollectionDelegate.h"
#include "CorvinaStoreUI/Shelves/ShelfBackgroundView.h"
#include "CorvinaStoreUI/Shelves/ShelfCellTypes.h"
#include "CorvinaStoreUI/Shelves/ShelfHeaderKind.h"
#include "CorvinaStoreUI/Shelves/ShelfItemAutomation.h"
#include "CorvinaStoreUI/Shelves/ShelfPageControl.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/Vellum/Hosting/UIHostingConfiguration.h"

namespace CorvinaKit::CorvinaStoreUI {

// The extensions and flags are read from the presenter once, here; the provider doesn't keep the
// presenter.
Ref<ShelvesViewProvider> createViewProvider(const Ref<ModernPagePresenter>& presenter,
                                            const Ref<BaseObjectGraph>& objectGraph) {
  return make<ShelvesViewProvider>(presenter->deletableExtension(), presenter->multiSelectableExtension(),
                                   presenter->showsHeaders(), presenter->hideAllHeaderSeparators(), objectGraph);
}

void ShelvesViewProvider::init(std::optional<DeletableExtension<ModernShelf>> deletableExtension,
                               Ref<MultiSelectableExtension<ModernShelf>> multiSelectableExtension, bool showsHeaders,
                               bool hideAllHeaderSeparators, Ref<BaseObjectGraph> objectGraph) {
  deletableExtension_ = std::move(deletableExtension);
  multiSelectableExtension_ = std::move(multiSelectableExtension);
  showsHeaders_ = showsHeaders;
  hideAllHeaderSeparators_ = hideAllHeaderSeparators;
  objectGraph_ = std::move(objectGraph);
  // Asks the member, since the parameter has been moved from by now. The graph must not be null.
  episodeController_ = objectGraph_->inject<EpisodeControllerProtocol>();
}

void ShelvesViewProvider::prepare(const Ref<UICollectionView>& collectionView,
                                  UICollectionViewCompositionalLayout& layout) {
  // Held weakly, for the declarative rows, which need the page's safe area when they are filled.
  collectionView_ = collectionView;
  ShelfBackgroundView::registerOn(layout);
}

// Brings margins, attributes and cells into line with a new size. The new values are stored before
// anything is reloaded, because cells made by the reload read shelfAttributes_.
void ShelvesViewProvider::adjust(UICollectionView& collectionView, CGSize boundsSize,
                                 UIUserInterfaceSizeClass horizontalSizeClass) {
  // The height counts only where the traits are low; elsewhere it is 0. So going from 800 by 1000
  // to 800 by 900 gives equal attributes there, and the cells are left alone.
  const ShelfAttributes attributes{SizeClass(boundsSize.width), PageSize{boundsSize.width},
                                   isLow(collectionView.traitCollection()) ? boundsSize.height : 0};
  const auto margin = attributes.pageSize.margins();
  const UIEdgeInsets margins{0, margin, 0, margin};
  // Set only when they differ, so that a repeated call with the same width doesn't disturb the
  // view.
  if (collectionView.layoutMargins() != margins) collectionView.setLayoutMargins(margins);
  followLayout(collectionView);

  // exchange() returns the old value, which is empty on the first call, so the first size always
  // counts as a change. Both exchanges stand before the first return, so neither value is left
  // stale by a reload.
  const bool hasOtherAttributes = std::exchange(shelfAttributes_, attributes) != attributes;
  const auto oldSizeClass = std::exchange(horizontalSizeClass_, horizontalSizeClass);
  // The first size class replaces unspecified and needs no reload; only going from one known class
  // to another does.
  if (oldSizeClass != horizontalSizeClass && oldSizeClass != UIUserInterfaceSizeClass::unspecified)
    return collectionView.reloadData();  // shelves may have other cells now
  if (!hasOtherAttributes) return;
  // Cells out of sight get the attributes in configureUIKitCell() when they are next dequeued.
  // Cells of other classes are passed over.
  for (const auto& cell : collectionView.visibleCells())
    if (const auto shelfCell = as<ShelfUIKitCell>(cell)) shelfCell->applyShelfAttributes(attributes);
}

ModernShelf::ItemPresentation ShelvesViewProvider::adjustedItemPresentation(const ItemPresentation& presentation,
                                                                            const UITraitCollection& traits) {
  // A presentation without a compact form stays as it is, even in compact traits.
  return (isCompact(traits) ? presentation.compactHorizontalPresentation() : std::nullopt).value_or(presentation);
}

// Remembers the ShelfCell for each presentation, under one set of traits at a time. The reference
// returned survives further additions to the map, but not a call with traits that shelfCellTraits_
// doesn't contain, which clears it.
const ShelfCell& ShelvesViewProvider::shelfCell(const ItemPresentation& presentation, const UITraitCollection& traits) {
  if (!shelfCellTraits_.containsTraits(traits)) {
    shelfCells_.clear();
    shelfCellTraits_ = traits;
  }
  // One lookup serves both cases: a new entry starts out empty and is filled on the next line, a
  // known one is returned untouched.
  const auto [known, isNew] = shelfCells_.try_emplace(presentation);
  if (isNew) known->second = cellType(presentation).shelfCell(presentation, traits);
  return known->second;
}

// Cells.

Ref<UICollectionViewCell> ShelvesViewProvider::cell(UICollectionView& collectionView, const IndexPath& indexPath,
                                                    const Ref<const ModernShelf>& shelf,
                                                    const ModernShelf::Item& item) {
  const auto presentation = adjustedItemPresentation(shelf->itemPresentation, collectionView.traitCollection());
  const auto& type = cellType(presentation);
  // Cells are pooled by kind and orientation, so a horizontal largeLockup never gets a cell that
  // was registered for a vertical one.
  const auto reuseIdentifier =
      "ModernShelfCell." + caseName(presentation.itemKind) + "." + caseName(presentation.orientation);
  // insert() reports true only for a new identifier, so each is registered once, and before the
  // first dequeue, which requires it. The set doesn't tell collection views apart, so a provider
  // must stay with one.
  if (registeredReuseIdentifiers_.insert(reuseIdentifier).second) type.registerOn(collectionView, reuseIdentifier);

  const auto cell = collectionView.dequeueReusableCell(reuseIdentifier, indexPath);
  if (type.isDeclarative()) {
    configureVellumCell(cell, type, shelf, item, presentation);
  } else {
    configureUIKitCell(cell, shelf, item, presentation);
  }
  // Set on every dequeue, as a reused cell still carries what its previous item left.
  applyShelfItemAutomationSemantics(*cell, *shelf, presentation.itemKind, item, indexPath);
  cell->setAccessibilityLabel(shelf->accessibilityLabel());
  return cell;
}

void ShelvesViewProvider::configureVellumCell(const Ref<UICollectionViewCell>& cell, const ShelfCellType& type,
                                              const Ref<const ModernShelf>& shelf, const ModernShelf::Item& item,
                                              const ItemPresentation& presentation) const {
  if (const auto host = as<ShelvesViewVellumHelperCell>(cell))
    host->setInteractionContextView(type.interactionContextView(presentation, item));
  // Asked of the type directly, since the cache in shelfCell() can't be filled from a const
  // method. It is settled here, with the traits of this moment, not each time the handler runs.
  const bool isRow = type.shelfCell(presentation, cell->traitCollection()).list();
  // Runs whenever the cell's state changes, long after this method has returned. Hence the copies
  // of shelf, item and presentation; type is held by reference and must outlive the cell. The
  // collection view is held weakly, as it owns the cell that owns this handler.
  cell->setConfigurationUpdateHandler(
      [&type, shelf, item, presentation, isRow, graph = objectGraph_, page = collectionView_](
          UICollectionViewCell& cell, const UICellConfigurationState& state) {
        auto size = state.value<CGSize>(ShelvesViewVellumHelperCell::cellSizeKey).value_or(CellSizeKey::defaultValue());
        auto content = type.makeView(presentation, item);
        // The insets come off the size given to the content and return as padding around it: 1000
        // wide with 50 on each side leaves 900, padded by 50 left and right. If the page has gone,
        // the row is filled without them.
        if (const auto view = isRow ? page.lock() : nullptr) {  // it reaches from edge to edge of the page
          const auto beside = view->safeAreaInsets();
          size.width = std::max<CGFloat>(size.width - beside.left - beside.right, 0);
          content = content.padding({0, beside.left, 0, beside.right});
        }
        // The cell owns its configuration and through it the bridge, so a strong reference back
        // would keep the cell alive for good.
        const auto bridge = make<CorvinaUIKitVellumBridge>(graph, weak(&cell));
        cell.setContentConfiguration(
            Vellum::UIHostingConfiguration{content.environment<CellSizeKey>(size)
                                               .environment<ShelfImpressionMetricsKey>(shelf->impressionMetrics)
                                               .modifier(withCorvinaBridge(bridge))});
      });
}

void ShelvesViewProvider::configureUIKitCell(const Ref<UICollectionViewCell>& cell, const Ref<const ModernShelf>& shelf,
                                             const ModernShelf::Item& item, const ItemPresentation& presentation) {
  // Types that aren't declarative must register a ShelfUIKitCell, as the result is used without a
  // test.
  const auto shelfCell = as<ShelfUIKitCell>(cell);
  shelfCell->configure(presentation, objectGraph_);
  // Empty until the first adjust(), which then brings the visible cells up to date itself.
  if (shelfAttributes_) shelfCell->applyShelfAttributes(*shelfAttributes_);
  shelfCell->applyShelfItem(item);
  // Bound weakly, so a cell doesn't keep the provider alive. The converter is looked up when the
  // handler fires, not now.
  shelfCell->setReloadHandler(presentation, weakly(this, [shelf, item](ShelvesViewProvider& provider) {
                                provider.converter_.reload(item, *shelf);
                              }));

  // What every platform needs has to stand above this line.
  if (isMac(cell->traitCollection())) return;  // menus do it there
  if (const auto deletable = deletableExtension_ ? as<DeletableShelfUIKitCell>(cell) : nullptr) {
    // Told either way, not just when true, because a reused cell may have shown an item of the
    // other sort.
    deletable->setItemIsDeletable(deletableExtension_->isDeletable(item, *shelf));
    // Takes a copy of the delete function rather than the provider, so it doesn't depend on the
    // provider's lifetime.
    deletable->setDeletionUITriggered([shelf, item, deleteItem = deletableExtension_->deleteItem](
                                          const Ref<UIResponder>& responder) { deleteItem(item, *shelf, responder); });
  }
  if (const auto selectable = multiSelectableExtension_ ? as<MultiSelectableShelfUIKitCell>(cell) : nullptr)
    selectable->setShouldDisplayMultiSelectUI(multiSelectableExtension_->isSelectable(item, *shelf));
}

// What stands beside the cells.

Ref<UICollectionReusableView> ShelvesViewProvider::supplementaryView(UICollectionView& collectionView,
                                                                     const std::string& kind,
                                                                     const IndexPath& indexPath,
                                                                     const Ref<const ModernShelf>& shelf,
                                                                     const ModernShelf::Item&) {
  if (const auto* headerKind = ShelfHeaderKind::find(kind)) {
    const auto header = collectionView.dequeueConfiguredReusableSupplementary(headerKind->registration, indexPath);
    header->apply(shelf->header, objectGraph_);
    // Names the shelf's own kind, which in compact traits can differ from the adjusted one that
    // its cells are marked with.
    setAutomationSemantics(*header, AutomationSemantics::shelf("header", indexPath.section(), shelf->identifier)
                                        .attribute("itemKind", caseName(shelf->itemPresentation.itemKind))
                                        .attribute("itemCount", shelf->items.size()));
    return header;
  }
  if (kind == ShelfPageControl::elementKind) {
    // Made once and never destroyed: UIKit wants the same registration for each dequeue, since a
    // new one every time would defeat reuse.
    static const auto& registration =
        *new UICollectionView::SupplementaryRegistration<ShelfPageControl>(ShelfPageControl::elementKind, {});
    const auto control = collectionView.dequeueConfiguredReusableSupplementary(registration, indexPath);
    configurePageControl(*control, shelf, collectionView.traitCollection());
    return control;
  }
  if (kind == SeparatorView::elementKind) {
    static const auto& registration =
        *new UICollectionView::SupplementaryRegistration<SeparatorView>(SeparatorView::elementKind, {});
    return collectionView.dequeueConfiguredReusableSupplementary(registration, indexPath);
  }
  // A kind that none of the branches knows gives null.
  return nullptr;
}

}
