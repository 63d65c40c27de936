// What a page of shelves does when it is touched, scrolled and seen: runs what a tap asks for, opens menus, loads the
// artwork of cells and reports what people have seen.
#pragma once

#include <optional>
#include <vector>

#include "AppFamily/MercatorKit/Presenters/ModernPagePresenter.h"
#include "AppFamily/MercatorKit/Shelves/Extensions.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Shelves/CollectionDelegate.h"
#include "CorvinaStoreUI/Shelves/CompoundScrollCoordinator.h"
#include "CorvinaStoreUI/Shelves/ShelfImpressions.h"

namespace CorvinaKit {

namespace KestrelEngine {
// This header needs these types just for Ref, so a declaration is enough here. The sources that
// call them include their headers.
class BaseObjectGraph;
}
namespace MercatorKit {
class ArtworkLoader;
class EpisodeControllerProtocol;
class HighlightsProviderProtocol;
}

namespace CorvinaStoreUI {

class ModernImpressionsScrollCoordinator;

// Its methods are spread over three sources: display and scrolling, menus, and selection. They
// share converter_, which turns an index path into an item and a shelf; since the content can
// change between two calls, a missing item or shelf has to be expected. init comes before anything
// else, because coordinators_, the publisher and the injected services are null until then.
class ShelvesDelegate : public Object, public CollectionDelegate {
 public:
  // Takes the artwork loader, the episode controller and the highlights provider from the graph
  // once. Another service needs another delegate.
  void init(Ref<ModernShelvesPresenter> presenter, Ref<MultiSelectableExtension<ModernShelf>> multiSelectableExtension,
            Ref<MetricsController> metricsController, const Ref<BaseObjectGraph>& objectGraph);
  const Ref<MultiSelectableExtension<ModernShelf>>& multiSelectableExtension() const { return extension_; }
  // May be null, and may be called from within a tap's callback: didSelectItemAt holds its own Ref
  // to the extension that it is calling.
  void setMultiSelectableExtension(Ref<MultiSelectableExtension<ModernShelf>> extension);
  const Ref<MetricsController>& metricsController() const { return impressions_.metricsController(); }
  void setMetricsController(Ref<MetricsController> controller);  // counts from the next cell on
  const std::vector<Ref<ScrollCoordinatorProtocol>>& scrollCoordinators() const { return coordinators_->children(); }

  // Has to belong to the collection view that calls this delegate, since the view's index paths
  // are looked up in it.
  void setConverter(CollectionConverter converter) override { converter_ = std::move(converter); }
  const Combine::Subject<Ref<UberCell>>& uberCellPublisher() const override { return uberCellPublisher_; }
  // Reaches the coordinator that addDefaultScrollCoordinators has made, and does nothing if there
  // is none.
  void setScrollCoordinatorImpressionsCalculator(Ref<ImpressionsCalculator> calculator) override;
  // Tells the impressions which items of one section are in sight, with the offset of its content,
  // so that scrolling sideways within a shelf counts too.
  void impressionsCalculatorUpdateVisibleItems(const std::vector<NSCollectionLayoutVisibleItem>& items,
                                               NSInteger inSection, CGPoint contentOffset,
                                               const NSCollectionLayoutEnvironment& environment) override;

  void add(Ref<ScrollCoordinatorProtocol> scrollCoordinator) override;
  void remove(const Ref<ScrollCoordinatorProtocol>& scrollCoordinator) override;
  // What it adds depends on the page: paging if the presenter has pages, impressions if there is a
  // calculator, hovering if the platform has a pointer. Call it after init.
  void addDefaultScrollCoordinators() override;
  // The scroll view must be the page's collection view, because a new width makes it look through
  // the visible cells.
  void scrollViewDidScroll(UIScrollView& scrollView) override;
  void scrollViewWillBeginDecelerating(UIScrollView& scrollView) override;
  void scrollViewDidEndDecelerating(UIScrollView& scrollView) override;
  void scrollViewDidEndDragging(UIScrollView& scrollView, bool willDecelerate) override;
  void scrollViewWillEndDragging(UIScrollView& scrollView, CGPoint velocity, CGPoint& targetContentOffset) override;

  // False for the placeholder of something that is still loading.
  bool canFocusItemAt(UICollectionView& view, const IndexPath& indexPath) override;
  bool shouldHighlightItemAt(UICollectionView& view, const IndexPath& indexPath) override;
  // Asks the extension first, then the item for a click action, and last the cell, if there is one
  // at the moment.
  bool shouldSelectItemAt(UICollectionView& view, const IndexPath& indexPath) override;
  void didSelectItemAt(UICollectionView& view, const IndexPath& indexPath) override;
  void didDeselectItemAt(UICollectionView& view, const IndexPath& indexPath) override;
  // Keeps an item that is dragged within its own section.
  IndexPath targetIndexPathForMove(UICollectionView& view, const IndexPath& from, const IndexPath& proposed) override;

  void didMakeAhead(UICollectionView& view, const Ref<UICollectionViewCell>& cell, const IndexPath& indexPath) override;
  // Sets up what didEndDisplaying takes back: the displaying trait, the artwork request and the
  // impression.
  void willDisplay(UICollectionView& view, const Ref<UICollectionViewCell>& cell, const IndexPath& indexPath) override;
  void didEndDisplaying(UICollectionView& view, const Ref<UICollectionViewCell>& cell,
                        const IndexPath& indexPath) override;
  void willDisplaySupplementaryView(UICollectionView& view, const Ref<UICollectionReusableView>& supplementaryView,
                                    const std::string& elementKind, const IndexPath& indexPath) override;

  // Returns null where there is no menu. Otherwise it notes the cell and its index path, on which
  // the previews depend, so it has to run before them.
  Menu contextMenuConfigurationForItemAt(UICollectionView& view, const IndexPath& indexPath, CGPoint point) override;
  Ref<UITargetedPreview> previewForHighlightingContextMenu(UICollectionView& view, const Menu& menu) override;
  Ref<UITargetedPreview> previewForDismissingContextMenu(UICollectionView& view, const Menu& menu) override;
  void willPerformPreviewActionForMenu(UICollectionView& view, const Menu& menu,
                                       const Ref<UIContextMenuInteractionCommitAnimating>& animator) override;

 protected:
  // Removes the coordinators for which the function returns true.
  void removeAll(const std::function<bool(const ScrollCoordinatorProtocol&)>& where) override;

 private:
  void renewArtwork(UICollectionView& view) const;  // loads larger pictures for cells that have grown with the page
  // Selects the cell if the presenter says that its item is selected.
  void showSelection(UICollectionView& view, const IndexPath& of) const;
  // Reports the item's highlight, if it has one.
  void reportHighlight(const ModernShelf::Item& item, bool tapped) const;
  // Tells the cell of the latest menu, if it still exists and is a ContextMenuPreviewView.
  void setInContextMenu(bool isIn) const;
  // Null if the cell of the latest menu has gone or stands at another index path.
  Ref<UITargetedPreview> contextMenuPreview(const UICollectionView& view) const;

  Ref<ModernShelvesPresenter> presenter_;
  // Null if the page has no multiple selection; taps then go to the cells and to the actions of
  // the items.
  Ref<MultiSelectableExtension<ModernShelf>> extension_;
  Ref<ArtworkLoader> artworkLoader_;
  Ref<EpisodeControllerProtocol> episodeController_;
  Ref<HighlightsProviderProtocol> highlightsProvider_;
  // Replaced as a whole by setConverter, so nothing that was looked up in it should be kept from
  // one event to the next.
  CollectionConverter converter_;
  Combine::Subject<Ref<UberCell>> uberCellPublisher_;
  Ref<CompoundScrollCoordinator> coordinators_;
  // Also among the children of coordinators_. It is kept here by its own type so that it can be
  // given another calculator.
  Ref<ModernImpressionsScrollCoordinator> impressionsCoordinator_;
  ShelfImpressions impressions_;
  // The width at the latest scroll event. A page that has had none has 0, so its first one looks
  // for outgrown artwork.
  CGFloat pageWidth_ = 0;

  struct ContextMenu {  // the latest: its previews aren't told the item
    // Weak, so that a cell isn't kept alive by a menu that closed long ago. The index path is
    // there to check that the cell still stands where the menu was opened.
    Weak<UICollectionViewCell> cell{};
    IndexPath indexPath{};
  } contextMenu_;
};

// For the page that shows what the presenter publishes.
Ref<ShelvesDelegate> createCollectionDelegate(const Ref<ModernPagePresenter>& presenter,
                                              Ref<MetricsController> metricsController,
                                              const Ref<BaseObjectGraph>& objectGraph);

}

}
