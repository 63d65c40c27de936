/*
 * Turns a list of shelves into what a collection view shows. apply() builds a snapshot, compares
 * it with the current one and gives it to the data source, which then asks back for cells and
 * supplementary views; the layout asks for sections in the same way. These callbacks find the
 * shelf through the converter and leave the building to the view provider. The inline header takes
 * a path of its own, as a boundary item of the whole layout and not of a shelf. init() has to come
 * first, because the rest relies on the objects that it connects.
 */
#include "CorvinaStoreUI/Pages/CollectionController.h"

#include <utility>

#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "CorvinaStoreUI/Pages/CollectionViewBackgroundAdjustHackView.h"
#include "CorvinaStoreUI/Shelves/CollectionDelegate.h"
#include "CorvinaStoreUI/Shelves/CollectionViewProvider.h"
#include "CorvinaStoreUI/Shelves/ModernTitleHeaderView.h"
#include "CorvinaStoreUI/Shelves/ShelfHeaderKind.h"
#include "CorvinaStoreUI/Shelves/ShelfSnapshot.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Collections/UICollectionViewCompositionalLayout.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// Ties an element kind to its style and registration. The handler captures this, so an instance
// must stay at its address; a copy would have a handler that points to the first one.
struct InlineHeaderKind {
  std::string elementKind;
  const ModernTitleHeaderView::Style& style;
  // Declared after elementKind, because members are initialized in the order of their declaration
  // and this one reads it. The handler sets only the look; the text comes from
  // supplementaryView().
  UICollectionView::SupplementaryRegistration<ModernTitleHeaderView> registration{
      elementKind, [this](ModernTitleHeaderView& view, const std::string&, const IndexPath&) {
        view.setStyle(style);
        view.setSeparatorOptions(ModernTitleHeaderView::SeparatorOptions::none);
      }};

  // Each size has its own element kind, so a view made for one is never reused for the other. Both
  // instances are made on first use and never deleted, which keeps the captured pointers valid
  // until the program ends.
  static const InlineHeaderKind& of(const CollectionController::InlineHeader& header) {
    static const auto& large =
        *new InlineHeaderKind{"CollectionControllerInlineHeader", ModernTitleHeaderView::Style::large()};
    static const auto& medium =
        *new InlineHeaderKind{"CollectionControllerInlineMediumHeader", ModernTitleHeaderView::Style::medium()};
    return header.large ? large : medium;
  }
  // Null means that the kind belongs to a shelf and not to the inline header.
  static const InlineHeaderKind* named(const std::string& elementKind) {
    for (const auto large : {true, false}) {
      const auto* kind = &of({.large = large});
      if (kind->elementKind == elementKind) return kind;
    }
    return nullptr;
  }
};

}

// Connects the parts in the order in which they need each other: the data source before the
// converter that reads it, the converter and the layout before the provider's prepare().
void CollectionController::init(Ref<BaseObjectGraph> objectGraph, Ref<CollectionViewProvider> viewProvider,
                                Ref<UICollectionView> collectionView, Ref<CollectionDelegate> collectionDelegate,
                                std::optional<ReorderingExtension<ModernShelf>> reorderingExtension,
                                Ref<MultiSelectableExtension<ModernShelf>> multiSelectableExtension) {
  objectGraph_ = std::move(objectGraph);
  viewProvider_ = std::move(viewProvider);
  collectionView_ = std::move(collectionView);
  collectionDelegate_ = std::move(collectionDelegate);
  collectionView_->setKeyboardDismissMode(UIScrollView::KeyboardDismissMode::onDrag);

  // The controller owns the data source, so the callbacks refer back weakly to avoid a cycle.
  dataSource_ = make<ShelfDataSource>(
      collectionView_,
      weakly(this, [](CollectionController& self, UICollectionView&, const IndexPath& indexPath,
                      const Diffable<ModernShelf::Item>& item) { return self.cell(indexPath, item.value); }));
  dataSource_->setSupplementaryViewProvider(
      weakly(this, [](CollectionController& self, UICollectionView&, const std::string& kind,
                      const IndexPath& indexPath) { return self.supplementaryView(kind, indexPath); }));
  converter_ = CollectionConverter(dataSource_);
  if (reorderingExtension) configureReordering(std::move(*reorderingExtension));
  configureMultipleSelection(multiSelectableExtension);

  layout_ = make<UICollectionViewCompositionalLayout>(weakly(this, &CollectionController::layoutSection));
  collectionView_->setCollectionViewLayout(layout_);
  viewProvider_->setConverter(converter_);
  collectionDelegate_->setConverter(converter_);
  viewProvider_->prepare(collectionView_, *layout_);
  // The collection view owns its background view, so that one gets only a weak reference to the
  // collection view.
  collectionView_->setBackgroundView(
      make<CollectionViewBackgroundAdjustHackView>(viewProvider_, Weak<UICollectionView>(collectionView_)));
  // The delegate is referred to weakly here; collectionDelegate_ is what keeps it alive.
  collectionView_->setDelegate(Weak<UIScrollViewDelegate>(collectionDelegate_));
}

void CollectionController::configureReordering(ReorderingExtension<ModernShelf> extension) {
  // Wraps an action on one shelf into a handler of a whole transaction. Sections without a
  // difference are left out, and the others are reported with their items in the final order: of a
  // 0, a 1, a 2, moving the first by one place reports a 1, a 0, a 2. An empty action reports
  // nothing.
  const auto telling = [](std::function<void(const ModernShelf&, const std::vector<ModernShelf::Item>&)> action) {
    return [action = std::move(action)](const ShelfDataSource::Transaction& transaction) {
      for (const auto& section : transaction.sectionTransactions) {
        if (section.difference.empty() || !action) continue;
        std::vector<ModernShelf::Item> items;
        for (const auto& item : section.finalSnapshot.items()) items.push_back(item.value);
        action(*section.sectionIdentifier.value, items);
      }
    };
  };
  dataSource_->setReorderingHandlers(
      {.canReorderItem = weakly(this,
                                [canReorder = std::move(extension.canReorder)](
                                    CollectionController& self, const Diffable<ModernShelf::Item>& item) {
                                  // The data source knows only the item, so the shelf is found by
                                  // way of its place. An item without a place can't be moved, nor
                                  // can any item if canReorder is empty.
                                  const auto indexPath = self.dataSource_->indexPath(item);
                                  const auto section = indexPath ? self.converter_.section(*indexPath) : nullptr;
                                  return section && canReorder && canReorder(item.value, *section);
                                }),
       .willReorder = telling(std::move(extension.willReorder)),
       .didReorder = telling(std::move(extension.didReorder))});
}

// Without the extension several items can be selected at any time, with it only during editing. In
// that case the method also fills in selectItem, so that the owner of the extension can select by
// index path.
void CollectionController::configureMultipleSelection(const Ref<MultiSelectableExtension<ModernShelf>>& extension) {
  if (!extension) return collectionView_->setAllowsMultipleSelection(true);
  collectionView_->setAllowsMultipleSelectionDuringEditing(true);
  extension->selectItem = weakly(this, [](CollectionController& self, const IndexPath& indexPath) {
    // cellForItem() gives null for a path that isn't on screen or doesn't exist, so such a path is
    // ignored.
    if (as<ShelfUIKitCell>(self.collectionView_->cellForItem(indexPath)))
      self.collectionView_->selectItem(indexPath, false, UICollectionView::ScrollPosition::centeredHorizontally);
  });
}

// The layout asks by index. An index without a shelf yields no section.
std::optional<NSCollectionLayoutSection> CollectionController::layoutSection(
    NSInteger index, const NSCollectionLayoutEnvironment& environment) const {
  const auto shelf = converter_.section(index);
  if (!shelf) return std::nullopt;
  auto section = viewProvider_->layout(shelf, environment);
  if (section.orthogonalScrollingBehavior == NSCollectionLayoutSection::OrthogonalScrollingBehavior::none)
    return section;
  // A section that scrolls sideways does so in a scroll view of its own, which the delegate of the
  // collection view doesn't hear about. So impressions are counted from this handler, after the
  // one that the provider may have set.
  section.visibleItemsInvalidationHandler =
      [handler = std::move(section.visibleItemsInvalidationHandler),
       weakDelegate = Weak<CollectionDelegate>(collectionDelegate_), converter = converter_,
       shelf](const auto& items, CGPoint contentOffset, const NSCollectionLayoutEnvironment& environment) {
        if (handler) handler(items, contentOffset, environment);
        const auto delegate = weakDelegate.lock();
        // The index is looked up anew each time: a shelf laid out at 1 is at 2 once another is
        // inserted above it. If the shelf is gone there is no index, and nothing is counted.
        const auto index = converter.index(*shelf);  // others may have come before it
        if (delegate && index)
          delegate->impressionsCalculatorUpdateVisibleItems(items, *index, contentOffset, environment);
      };
  return section;
}

Ref<UICollectionViewCell> CollectionController::cell(const IndexPath& indexPath, const ModernShelf::Item& item) const {
  const auto section = converter_.section(indexPath);
  return section ? viewProvider_->cell(*collectionView_, indexPath, section, item) : nullptr;
}

Ref<UICollectionReusableView> CollectionController::supplementaryView(const std::string& kind,
                                                                      const IndexPath& indexPath) const {
  // The inline kinds are tested first, because their index path belongs to the whole layout and
  // must not be taken for the place of a shelf.
  if (const auto* inlineKind = InlineHeaderKind::named(kind)) {
    const auto view = collectionView_->dequeueConfiguredReusableSupplementary(inlineKind->registration, indexPath);
    view->apply(inlineHeader_.header, objectGraph_);
    return view;
  }
  const auto section = converter_.section(indexPath);
  if (!section) return nullptr;
  return viewProvider_->supplementaryView(*collectionView_, kind, indexPath, section, converter_.item(indexPath));
}

void CollectionController::setInlineHeader(InlineHeader inlineHeader) {
  // Stored before the layout changes, because supplementaryView() reads it as soon as the
  // collection view asks for the header.
  inlineHeader_ = std::move(inlineHeader);
  UICollectionViewCompositionalLayoutConfiguration configuration{.contentInsetsReference =
                                                                     UIContentInsetsReference::layoutMargins};
  // A configuration without boundary items removes the header that was there.
  if (!inlineHeader_.header) return layout_->setConfiguration(std::move(configuration));
  const auto& kind = InlineHeaderKind::of(inlineHeader_);
  // Only an estimate to begin with; the view settles its real height when it is laid out.
  const auto height =
      ModernTitleHeaderView::roughHeightEstimate(*inlineHeader_.header, kind.style, collectionView_->traitCollection());
  configuration.boundarySupplementaryItems = {
      {.layoutSize = {NSCollectionLayoutDimension::fractionalWidth(1), NSCollectionLayoutDimension::estimated(height)},
       .elementKind = kind.elementKind}};
  layout_->setConfiguration(std::move(configuration));
  // A header of the same kind that is already shown isn't dequeued again, so its new text has to
  // be put in here.
  if (const auto view = as<ModernTitleHeaderView>(collectionView_->supplementaryView(kind.elementKind, IndexPath(0))))
    view->apply(inlineHeader_.header, objectGraph_);
}

void CollectionController::apply(const std::vector<ModernShelf>& sections, bool animated, Block completion) {
  // Gets the current snapshot too, so that shelves that haven't changed can be taken over and not
  // copied.
  auto snapshot = shelfSnapshot(sections, dataSource_->snapshot());
  // The extra shelf goes to the end, so the indexes of the real ones don't shift.
  if (needsClearfix(sections, collectionView_->traitCollection())) {
    const auto shelf = std::make_shared<const ModernShelf>(clearfixShelf());
    snapshot.appendSections({{shelf, shelf->identifier}});
  }
  followLayout(*collectionView_);  // a short page needs more of them, also when no new cell comes into sight
  const auto change = shelfChange(dataSource_->snapshot(), snapshot);
  // A waiting change must still be overruled, even if the new snapshot equals the current one.
  // Take a page that shows a, with b waiting: returning here on a request for a would let b come
  // through afterwards.
  if (!change.isAny && !change.hasNewHeaders && !dataSource_->hasWaitingChanges()) {
    if (completion) completion();
    return;
  }
  // Moves the snapshot and the completion out, so it may run only once; the branches below see to
  // that.
  const auto apply = [&] {
    dataSource_->apply(std::move(snapshot), collectionView_->window() != nullptr, std::move(completion));
  };
  // Both the caller and the kind of change have to allow animation. Otherwise the same call runs
  // with animations switched off.
  if (animated && change.mayAnimate) {
    apply();
  } else {
    UIView::performWithoutAnimation(apply);
  }
  if (!change.hasNewHeaders) return;
  // While the change waits, the converter still finds the old shelves. Filling the headers now
  // would give them the old texts, so it is put off to the run loop.
  if (dataSource_->hasWaitingChanges())
    return RunLoop::main().perform(weakly(this, &CollectionController::fillHeadersInSight));
  fillHeadersInSight();
}

// Their shelves are still the same, but their texts and actions may not be.
void CollectionController::fillHeadersInSight() const {
  collectionView_->layoutIfNeeded();  // then they know their new places, also on a page that is covered
  for (const auto& view : collectionView_->subviews()) {
    const auto header = as<ModernTitleHeaderView>(view);
    const auto place = header ? header->layoutAttributes() : UICollectionViewLayoutAttributes();
    // The kind tells the headers of shelves from other views, and the index path then leads to the
    // shelf. Views without a match are left untouched.
    const auto shelf = ShelfHeaderKind::find(place.representedElementKind.value_or(""))
                           ? converter_.section(place.indexPath)
                           : nullptr;
    if (shelf) header->apply(shelf->header, objectGraph_);
  }
}

}
