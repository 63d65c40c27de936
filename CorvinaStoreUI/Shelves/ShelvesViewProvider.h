// Lays out the shelves of a page, and makes and fills their cells, headers and paging controls.
#pragma once

#include <optional>
#include <set>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "AppFamily/MercatorKit/Presenters/ModernPagePresenter.h"
#include "AppFamily/MercatorKit/Shelves/Extensions.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfAttributes.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Shelves/CollectionViewProvider.h"
#include "CorvinaStoreUI/Shelves/ModernTitleHeaderView.h"
#include "CorvinaStoreUI/Shelves/PageButtonsControl.h"

namespace CorvinaKit {

struct UICollectionLayoutListConfiguration;
struct UIListSeparatorConfiguration;
struct UISwipeActionsConfiguration;

namespace KestrelEngine {
class BaseObjectGraph;
}
namespace MercatorKit {
class EpisodeControllerProtocol;
}

namespace CorvinaStoreUI {

struct ShelfCellType;
class ShelfPageControl;
class ShelfUIKitCell;

// One provider serves one collection view, since its registrations, weak reference and cached
// attributes all belong to that view. The converter and the collection view are to be set before
// cells are asked for; adjust() follows with each size. Shelves and items come in with each call
// and aren't kept here, except in the handlers of the cells.
class ShelvesViewProvider : public Object, public CollectionViewProvider {
 public:
  using ItemPresentation = ModernShelf::ItemPresentation;
  // Comes before all else, as the graph is used at once and then by every UIKit cell and header.
  // An empty deletable extension or a null selectable one switches that feature off.
  void init(std::optional<DeletableExtension<ModernShelf>> deletableExtension,
            Ref<MultiSelectableExtension<ModernShelf>> multiSelectableExtension, bool showsHeaders,
            bool hideAllHeaderSeparators, Ref<BaseObjectGraph> objectGraph);

  // May be called again: reload handlers of existing cells go through the provider and so find the
  // new converter.
  void setConverter(CollectionConverter converter) override { converter_ = std::move(converter); }
  void prepare(const Ref<UICollectionView>& collectionView, UICollectionViewCompositionalLayout& layout) override;
  // Reloads everything when one known size class gives way to another; otherwise it only passes
  // changed attributes to the visible cells.
  void adjust(UICollectionView& collectionView, CGSize boundsSize,
              UIUserInterfaceSizeClass horizontalSizeClass) override;
  NSCollectionLayoutSection layout(const Ref<const ModernShelf>& section,
                                   const NSCollectionLayoutEnvironment& environment) override;
  // Registers the cell class on first need, so nothing has to be registered beforehand.
  Ref<UICollectionViewCell> cell(UICollectionView& collectionView, const IndexPath& indexPath,
                                 const Ref<const ModernShelf>& section, const ModernShelf::Item& item) override;
  // Null for an unknown kind. The item plays no part; what is shown depends on the shelf and the
  // kind alone.
  Ref<UICollectionReusableView> supplementaryView(UICollectionView& collectionView, const std::string& kind,
                                                  const IndexPath& indexPath, const Ref<const ModernShelf>& section,
                                                  const ModernShelf::Item& item) override;

  // Decides the cells and the layout of a shelf. Its background and its header go by its own presentation.
  static ItemPresentation adjustedItemPresentation(const ItemPresentation& presentation,
                                                   const UITraitCollection& traits);

 private:
  using SeparatorOptions = ModernTitleHeaderView::SeparatorOptions;
  struct HorizontalSectionInfo {
    int numberOfVisibleItems = 0;
    CGFloat allItemsHeight = 0;  // of the block of rows
  };
  // The section together with what was learned in making it. Each optional has a value only for
  // the sort of shelf named beside it.
  struct SectionBody {
    NSCollectionLayoutSection section;
    std::optional<ShelfCellListSeparatorMode> listSeparatorMode{};  // of a list
    std::optional<HorizontalSectionInfo> horizontalInfo{};  // of a shelf that scrolls sideways
  };
  // An empty value stands for no separator, so no separate flag is needed.
  struct HeaderSeparators {  // none where another background begins
    std::optional<SeparatorOptions> above{}, aboveNext{};  // this shelf and the next one
  };

  // Const, and so unable to use the cache of shelfCell(); it asks the type itself.
  void configureVellumCell(const Ref<UICollectionViewCell>& cell, const ShelfCellType& type,
                           const Ref<const ModernShelf>& shelf, const ModernShelf::Item& item,
                           const ItemPresentation& presentation) const;
  // Not const, because the reload handler it leaves in the cell binds to the provider and uses its
  // converter.
  void configureUIKitCell(const Ref<UICollectionViewCell>& cell, const Ref<const ModernShelf>& shelf,
                          const ModernShelf::Item& item, const ItemPresentation& presentation);
  // Use the reference at once: a later call with other traits may empty the map it points into.
  const ShelfCell& shelfCell(const ItemPresentation& presentation, const UITraitCollection& traits);

  SectionBody body(const NSCollectionLayoutEnvironment& environment, const HeaderSeparators& headerSeparators,
                   const ItemPresentation& presentation, PageSize pageSize,
                   const std::vector<ModernShelf::Item>& items);
  SectionBody list(const ShelfList& type, const NSCollectionLayoutEnvironment& environment,
                   const HeaderSeparators& headerSeparators, const ItemPresentation& presentation);
  std::optional<UISwipeActionsConfiguration> swipeActions(const IndexPath& indexPath, bool leading) const;
  CGFloat bottomInset(const ItemPresentation& presentation, const ModernShelf* next, const UITraitCollection& traits,
                      PageSize pageSize);
  std::optional<SeparatorOptions> headerSeparatorOptions(const ModernShelf* shelf, const ModernShelf* below,
                                                         const UITraitCollection& traits);

  void configurePageControl(ShelfPageControl& control, const Ref<const ModernShelf>& shelf,
                            const UITraitCollection& traits);
  void updatePageControls(const ModernShelf& shelf);
  UIEdgeInsets pageButtonInsets(const ModernShelf& shelf, const UITraitCollection& traits);
  std::set<HorizontalScrollDirection> availableScrollDirections(const ModernShelf& shelf) const;
  std::optional<IndexPath> firstItemOfPage(const ModernShelf& shelf, HorizontalScrollDirection direction) const;
  void scrollPage(const ModernShelf& shelf, HorizontalScrollDirection direction) const;

  // Cells get a delete handler only if this has a value, and on a Mac not even then.
  std::optional<DeletableExtension<ModernShelf>> deletableExtension_{};
  // Null where items can't be selected together; tested before each use.
  Ref<MultiSelectableExtension<ModernShelf>> multiSelectableExtension_;
  bool showsHeaders_ = true, hideAllHeaderSeparators_ = false;
  // Shared with the handlers of declarative cells, which hold it strongly and can outlive the
  // provider.
  Ref<BaseObjectGraph> objectGraph_;
  // Resolved once, in init(), from the graph given there.
  Ref<EpisodeControllerProtocol> episodeController_;
  CollectionConverter converter_;
  // Weak, and copied as such into cell handlers; a strong one would close a circle from view to
  // cell to handler and back.
  Weak<UICollectionView> collectionView_;

  // Unspecified until the first adjust(), which is how that call is told from a real change of
  // class.
  UIUserInterfaceSizeClass horizontalSizeClass_ = UIUserInterfaceSizeClass::unspecified;
  std::optional<ShelfAttributes> shelfAttributes_{};  // from the first size on
  // Only grows. An identifier found here is taken as registered on the collection view and isn't
  // registered again.
  std::unordered_set<std::string> registeredReuseIdentifiers_{};
  // Keyed by the whole presentation, so equality and hash must cover whatever a cell type reads
  // from it; otherwise two presentations would share one ShelfCell.
  std::unordered_map<ItemPresentation, ShelfCell> shelfCells_{};
  // Replaced together with clearing the map, never alone, or entries made under the old traits
  // would pass for current ones.
  UITraitCollection shelfCellTraits_{};  // under which these hold
};

// Takes what it needs from the presenter at once, so later changes there call for a new provider.
Ref<ShelvesViewProvider> createViewProvider(const Ref<ModernPagePresenter>& presenter,
                                            const Ref<BaseObjectGraph>& objectGraph);

}

}
