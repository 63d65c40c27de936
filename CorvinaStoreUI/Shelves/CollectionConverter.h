// What lies where on a page right now. View provider, delegate and page all look it up here.
#pragma once

#include <optional>
#include <utility>

#include "AppFamily/MercatorKit/Shelves/ModernShelf.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Shelves/Diffable.h"
#include "Platform/Foundation/IndexPath.h"
#include "Platform/Foundation/NSRange.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Collections/UICollectionViewDiffableDataSource.h"

namespace CorvinaKit::CorvinaStoreUI {

using ShelfDataSource =
    UICollectionViewDiffableDataSource<Diffable<Ref<const ModernShelf>>, Diffable<ModernShelf::Item>>;

// Items are told apart within their shelf, by their version, and under another presentation, which needs other cells.
Diffable<ModernShelf::Item> diffable(const ModernShelf::Item& item, const ModernShelf& of);

// A shelf is shared, never copied: it holds all its items. Lookups answer null or none for what isn't there, and for
// everything once the page has gone. Shelves and items are recognised by their identifiers.
class CollectionConverter {
 public:
  CollectionConverter() = default;  // knows nothing
  explicit CollectionConverter(Weak<ShelfDataSource> dataSource) : dataSource_(std::move(dataSource)) {}

  Ref<const ModernShelf> section(const IndexPath& at) const;  // whatever the item
  Ref<const ModernShelf> section(NSInteger index) const;
  std::optional<IndexPath> indexPath(const ModernShelf& section) const;  // of its first item
  std::optional<NSInteger> index(const ModernShelf& section) const;
  ModernShelf::Item item(const IndexPath& at) const;
  Ref<const ModernShelf> sectionBefore(const ModernShelf& section) const;
  Ref<const ModernShelf> sectionAfter(const ModernShelf& section) const;
  void reload(const ModernShelf::Item& item, const ModernShelf& from) const;  // shows anew what the page has there

 private:
  Weak<ShelfDataSource> dataSource_;
};

}
