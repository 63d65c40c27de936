/*
 * Builds the delegate of a shelves page and handles scrolling and the display of cells. Scroll
 * events go to a compound of coordinators, and a change of width also renews artwork that has
 * become too small. A cell that comes into sight is looked up in the converter, gets its artwork
 * and selection, and is then counted as an impression; when it goes, its artwork request and its
 * impression end. The impressions and their scroll coordinator have to share one calculator, which
 * is handed on when a cell is displayed.
 */
#include "CorvinaStoreUI/Shelves/ShelvesDelegate.h"

#include <utility>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Artwork/ArtworkLoader.h"
#include "AppFamily/MercatorKit/Metrics/ImpressionsCalculator.h"
#include "AppFamily/MercatorKit/Metrics/MetricsController.h"
#include "AppFamily/MercatorKit/Services/EpisodeControllerProtocol.h"
#include "AppFamily/MercatorKit/Services/PageServices.h"
#include "CorvinaStoreUI/Artwork/LegacyCellWithArtwork.h"
#include "CorvinaStoreUI/Cells/IsDisplayingCell.h"
#include "CorvinaStoreUI/Headers/UberCell.h"
#include "CorvinaStoreUI/Shelves/HoverScrollCoordinator.h"
#include "CorvinaStoreUI/Shelves/ImpressionsScrollCoordinators.h"
#include "CorvinaStoreUI/Shelves/InfiniteScrollCoordinator.h"
#include "CorvinaStoreUI/Shelves/ShelfBackgroundView.h"
#include "Platform/UIKit/Collections/UICollectionView.h"

namespace CorvinaKit::CorvinaStoreUI {

Ref<ShelvesDelegate> createCollectionDelegate(const Ref<ModernPagePresenter>& presenter,
                                              Ref<MetricsController> metricsController,
                                              const Ref<BaseObjectGraph>& objectGraph) {
  // The presenter serves twice: as the source of the shelves and as the one that supplies the
  // first multiple selection extension.
  return make<ShelvesDelegate>(presenter, presenter->multiSelectableExtension(), std::move(metricsController),
                               objectGraph);
}

void ShelvesDelegate::init(Ref<ModernShelvesPresenter> presenter,
                           Ref<MultiSelectableExtension<ModernShelf>> multiSelectableExtension,
                           Ref<MetricsController> metricsController, const Ref<BaseObjectGraph>& objectGraph) {
  presenter_ = std::move(presenter);
  extension_ = std::move(multiSelectableExtension);
  artworkLoader_ = objectGraph->inject<ArtworkLoader>();
  episodeController_ = objectGraph->inject<EpisodeControllerProtocol>();
  highlightsProvider_ = objectGraph->inject<HighlightsProviderProtocol>();
  // A current value subject hands its latest value to whoever subscribes late, so a subscriber may
  // first get null, before an uber cell has been displayed.
  uberCellPublisher_ = make<Combine::CurrentValueSubject<Ref<UberCell>>>(nullptr);
  coordinators_ = make<CompoundScrollCoordinator>();
  // Has to come before addDefaultScrollCoordinators, which asks impressions_ for its calculator.
  impressions_.init(std::move(metricsController));
}

void ShelvesDelegate::setMultiSelectableExtension(Ref<MultiSelectableExtension<ModernShelf>> extension) {
  // Nothing is selected anew here. showSelection asks the new extension when a cell is displayed
  // next.
  extension_ = std::move(extension);
}

void ShelvesDelegate::setMetricsController(Ref<MetricsController> controller) {
  impressions_.setMetricsController(std::move(controller));
}

// Scrolling.

void ShelvesDelegate::add(Ref<ScrollCoordinatorProtocol> scrollCoordinator) {
  coordinators_->add(std::move(scrollCoordinator));
}

void ShelvesDelegate::remove(const Ref<ScrollCoordinatorProtocol>& scrollCoordinator) {
  // Compares addresses, so another coordinator of the same type stays.
  removeAll([&](const ScrollCoordinatorProtocol& other) { return &other == scrollCoordinator.get(); });
}

void ShelvesDelegate::removeAll(const std::function<bool(const ScrollCoordinatorProtocol&)>& where) {
  coordinators_->removeAll(where);
}

void ShelvesDelegate::addDefaultScrollCoordinators() {
  // Paging is an extra interface of some presenters. Without it there is no coordinator that loads
  // further pages.
  if (const auto paginated = as<PaginatedPresenter>(presenter_)) add(make<InfiniteScrollCoordinator>(paginated));
  // Without a calculator impressionsCoordinator_ stays null, and
  // setScrollCoordinatorImpressionsCalculator then does nothing.
  if (const auto& calculator = impressions_.calculator())
    add(impressionsCoordinator_ = make<ModernImpressionsScrollCoordinator>(calculator));
  if (Platform::current().supportsPointer) add(make<HoverScrollCoordinator>());
}

void ShelvesDelegate::setScrollCoordinatorImpressionsCalculator(Ref<ImpressionsCalculator> calculator) {
  if (impressionsCoordinator_) impressionsCoordinator_->setImpressionsCalculator(std::move(calculator));
}

void ShelvesDelegate::scrollViewDidScroll(UIScrollView& scrollView) {
  coordinators_->scrollViewDidScroll(scrollView);
  const auto width = scrollView.bounds().width();
  // Stores the new width while comparing the old one, so plain scrolling does no work here.
  // pageWidth_ starts at 0, so the first event of a page 380 wide renews, and the next one doesn't
  // until the width changes. The cast requires that the scroll view is the collection view itself.
  if (std::exchange(pageWidth_, width) != width) renewArtwork(static_cast<UICollectionView&>(scrollView));
}

void ShelvesDelegate::scrollViewWillBeginDecelerating(UIScrollView& scrollView) {
  coordinators_->scrollViewWillBeginDecelerating(scrollView);
}

void ShelvesDelegate::scrollViewDidEndDecelerating(UIScrollView& scrollView) {
  coordinators_->scrollViewDidEndDecelerating(scrollView);
}

void ShelvesDelegate::scrollViewDidEndDragging(UIScrollView& scrollView, bool willDecelerate) {
  coordinators_->scrollViewDidEndDragging(scrollView, willDecelerate);
}

void ShelvesDelegate::scrollViewWillEndDragging(UIScrollView& scrollView, CGPoint velocity,
                                                CGPoint& targetContentOffset) {
  coordinators_->scrollViewWillEndDragging(scrollView, velocity, targetContentOffset);
}

void ShelvesDelegate::impressionsCalculatorUpdateVisibleItems(const std::vector<NSCollectionLayoutVisibleItem>& items,
                                                              NSInteger inSection, CGPoint contentOffset,
                                                              const NSCollectionLayoutEnvironment& environment) {
  // The section may have no shelf in the converter; its visible items are then ignored.
  if (const auto shelf = converter_.section(inSection))
    impressions_.didScroll(*shelf, items, contentOffset, environment);
}

// What comes into sight and goes.

static void setDisplaying(UICollectionViewCell& cell, bool isDisplaying) {
  // Changes a copy and sets it back whole, which keeps the other overrides of the cell.
  auto traits = cell.traitOverrides();
  traits.setValue<IsDisplayingCellTrait>(isDisplaying);
  cell.setTraitOverrides(std::move(traits));
}

void ShelvesDelegate::didMakeAhead(UICollectionView&, const Ref<UICollectionViewCell>& cell,
                                   const IndexPath& indexPath) {
  // The cell isn't in sight yet, so its artwork is only prefetched: no highlight, selection or
  // impression is reported until willDisplay.
  if (const auto model = as<ExpressibleByJSON>(converter_.item(indexPath)))
    prefetchLegacyCellArtwork(model, cell, *artworkLoader_);
}

void ShelvesDelegate::willDisplay(UICollectionView& view, const Ref<UICollectionViewCell>& cell,
                                  const IndexPath& indexPath) {
  setDisplaying(*cell, true);
  const auto item = converter_.item(indexPath);
  // The publisher keeps this cell as its value after it has gone out of sight, until another uber
  // cell is displayed.
  if (const auto uberCell = as<UberCell>(cell)) uberCellPublisher_->send(uberCell);
  if (const auto model = as<ExpressibleByJSON>(item)) loadLegacyCellArtwork(model, cell, *artworkLoader_);
  reportHighlight(item, false);
  showSelection(view, indexPath);
  const auto shelf = converter_.section(indexPath);
  // Placeholders of a loading shelf aren't content that somebody has seen, so they don't count as
  // impressions.
  if (shelf && shelf->itemPresentation.itemKind != ModernShelf::ItemKind::loading) {
    // When follow returns true, the scroll coordinator is given the calculator that impressions_
    // holds now. This comes before the cell is counted, so that its impression and later scroll
    // events reach the same calculator.
    if (impressions_.follow(view.bounds())) setScrollCoordinatorImpressionsCalculator(impressions_.calculator());
    impressions_.willDisplay(view, cell, indexPath, *shelf, item);
  }
  // Lets the coordinators act on new content without a scroll event.
  coordinators_->contentDidAppear(view);
}

void ShelvesDelegate::renewArtwork(UICollectionView& view) const {
  for (const auto& cell : view.visibleCells()) {
    const auto withArtwork = as<LegacyCellWithArtworkView>(cell);
    // The index path is looked up just for cells whose artwork is too small. A cell that the view
    // no longer places has none and is skipped.
    const auto indexPath = withArtwork && withArtwork->hasOutgrownArtwork() ? view.indexPath(*cell) : std::nullopt;
    if (!indexPath) continue;
    if (const auto model = as<ExpressibleByJSON>(converter_.item(*indexPath)))
      loadLegacyCellArtwork(model, cell, *artworkLoader_);
  }
}

// Called with false when the item comes into sight and with true when it is tapped. An item that
// can't have a highlight, or has none at the moment, is passed over.
void ShelvesDelegate::reportHighlight(const ModernShelf::Item& item, bool tapped) const {
  const auto highlightable = as<HighlightableModel>(item);
  if (const auto highlight = highlightable ? highlightable->highlight() : nullptr)
    highlightsProvider_->report(highlight, tapped);
}

void ShelvesDelegate::didEndDisplaying(UICollectionView&, const Ref<UICollectionViewCell>& cell, const IndexPath&) {
  setDisplaying(*cell, false);
  // Works by cell, like the line below, as the cell may be about to show another item.
  cancelLegacyCellArtwork(cell, *artworkLoader_);
  impressions_.didEndDisplaying(*cell);  // its index path is the one that it had: by now another item may be there
}

void ShelvesDelegate::willDisplaySupplementaryView(UICollectionView&,
                                                   const Ref<UICollectionReusableView>& supplementaryView,
                                                   const std::string&, const IndexPath& indexPath) {
  // Each step yields nothing if the one before did, so a background that is set implies a
  // background view and a shelf. Backgrounds of other kinds are left as they are.
  const auto backgroundView = as<ShelfBackgroundView>(supplementaryView);
  const auto shelf = backgroundView ? converter_.section(indexPath) : nullptr;
  const auto background = shelf ? shelf->itemPresentation.background : std::nullopt;
  if (background && background->kind == ModernShelf::Background::Kind::hexColorFaded)
    backgroundView->setBackground(background);
}

}
