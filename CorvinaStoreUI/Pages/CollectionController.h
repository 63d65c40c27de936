// Binds the collection view of a page to its shelves: data, layout, and the header above all of them.
#pragma once

#include <optional>
#include <vector>

#include "AppFamily/MercatorKit/Shelves/Extensions.h"
#include "AppFamily/MercatorKit/Shelves/ModernShelf.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Shelves/CollectionConverter.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UICollectionReusableView;
class UICollectionView;
class UICollectionViewCell;
class UICollectionViewCompositionalLayout;
struct NSCollectionLayoutEnvironment;
struct NSCollectionLayoutSection;

namespace KestrelEngine {
class BaseObjectGraph;
}

namespace CorvinaStoreUI {

class CollectionDelegate;
class CollectionViewProvider;

// Works for one collection view. init() fills the fields that the other methods use without a
// check, so it must run before them.
class CollectionController : public Object {
 public:
  // What stands above the first shelf. Without a header nothing is shown there, whatever the size
  // says.
  struct InlineHeader {
    std::optional<Header> header{};
    bool large = true;
    // Compares both fields, so a change of size alone counts as a new header.
    bool operator==(const InlineHeader&) const = default;
  };
  // The extensions are optional: without the first nothing can be reordered, and without the
  // second several items can be selected outside editing too.
  void init(Ref<BaseObjectGraph> objectGraph, Ref<CollectionViewProvider> viewProvider,
            Ref<UICollectionView> collectionView, Ref<CollectionDelegate> collectionDelegate,
            std::optional<ReorderingExtension<ModernShelf>> reorderingExtension = {},
            Ref<MultiSelectableExtension<ModernShelf>> multiSelectableExtension = {});
  const Ref<UICollectionView>& collectionView() const { return collectionView_; }
  // Reads the current state of the data source, so its answers change with apply().
  const CollectionConverter& converter() const { return converter_; }
  const InlineHeader& inlineHeader() const { return inlineHeader_; }
  // Replaces header and size together. One without a header takes the present one away.
  void setInlineHeader(InlineHeader inlineHeader);

  // Shows these, each under its identifier: what was there under the same one stays as it is. The completion runs once,
  // also when nothing has changed.
  void apply(const std::vector<ModernShelf>& sections, bool animated, Block completion = {});

 private:
  void configureReordering(ReorderingExtension<ModernShelf> extension);
  void configureMultipleSelection(const Ref<MultiSelectableExtension<ModernShelf>>& extension);
  // Called by the layout whenever it needs a section, so the result must follow from the current
  // shelves alone.
  std::optional<NSCollectionLayoutSection> layoutSection(NSInteger index,
                                                         const NSCollectionLayoutEnvironment& environment) const;
  Ref<UICollectionViewCell> cell(const IndexPath& indexPath, const ModernShelf::Item& item) const;
  Ref<UICollectionReusableView> supplementaryView(const std::string& kind, const IndexPath& indexPath) const;
  // For headers whose shelf kept its identifier: the collection view doesn't ask for those again.
  void fillHeadersInSight() const;

  Ref<BaseObjectGraph> objectGraph_;
  Ref<CollectionViewProvider> viewProvider_;
  Ref<UICollectionView> collectionView_;
  // Keeps the delegate alive, since the collection view holds it weakly.
  Ref<CollectionDelegate> collectionDelegate_;
  Ref<ShelfDataSource> dataSource_;
  Ref<UICollectionViewCompositionalLayout> layout_;
  CollectionConverter converter_;
  // Kept because the header view may be asked for long after it was set.
  InlineHeader inlineHeader_;
};

}

}
