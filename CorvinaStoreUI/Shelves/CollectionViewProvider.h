// Makes the views of a page and says how it is laid out.
#pragma once

#include <string>

#include "AppFamily/MercatorKit/Shelves/ModernShelf.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Shelves/CollectionConverter.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/UITraitCollection.h"
#include "Platform/UIKit/Collections/NSCollectionLayoutSection.h"

namespace CorvinaKit {

class UICollectionReusableView;
class UICollectionView;
class UICollectionViewCell;
class UICollectionViewCompositionalLayout;

namespace CorvinaStoreUI {

class CollectionViewProvider {
 public:
  virtual ~CollectionViewProvider() = default;
  // The collection controller calls these two once, in this order, before anything else.
  virtual void setConverter(CollectionConverter converter) = 0;
  virtual void prepare(const Ref<UICollectionView>& collectionView, UICollectionViewCompositionalLayout& layout) = 0;
  // Called when the page first has a size and whenever one of these changes. The size is without the safe area's sides.
  virtual void adjust(UICollectionView& collectionView, CGSize boundsSize,
                      UIUserInterfaceSizeClass horizontalSizeClass) = 0;
  virtual NSCollectionLayoutSection layout(const Ref<const ModernShelf>& section,
                                           const NSCollectionLayoutEnvironment& environment) = 0;
  virtual Ref<UICollectionViewCell> cell(UICollectionView& collectionView, const IndexPath& indexPath,
                                         const Ref<const ModernShelf>& section, const ModernShelf::Item& item) = 0;
  virtual Ref<UICollectionReusableView> supplementaryView(UICollectionView& collectionView, const std::string& kind,
                                                          const IndexPath& indexPath,
                                                          const Ref<const ModernShelf>& section,
                                                          const ModernShelf::Item& item) = 0;  // which may be null
};

}

}
