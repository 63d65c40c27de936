// What a page does when somebody taps, scrolls or opens a menu.
#pragma once

#include <vector>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Shelves/CollectionConverter.h"
#include "CorvinaStoreUI/Shelves/ScrollCoordinatorProtocol.h"
#include "Platform/Foundation/Combine/Subjects.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Collections/UICollectionViewDelegate.h"

namespace CorvinaKit {

struct NSCollectionLayoutEnvironment;
struct NSCollectionLayoutVisibleItem;

namespace MercatorKit {
class ImpressionsCalculator;
}

namespace CorvinaStoreUI {

class UberCell;

class CollectionDelegate : public UICollectionViewDelegate, public ScrollCoordinating {
 public:
  virtual void setConverter(CollectionConverter converter) = 0;  // once, before the collection view asks anything
  // The header that was displayed last, or null.
  virtual const Combine::Subject<Ref<UberCell>>& uberCellPublisher() const = 0;
  virtual void setScrollCoordinatorImpressionsCalculator(Ref<ImpressionsCalculator>) {}
  // Of a shelf that scrolls sideways: when it appears, and after each of its steps.
  virtual void impressionsCalculatorUpdateVisibleItems(const std::vector<NSCollectionLayoutVisibleItem>& /*items*/,
                                                       NSInteger /*inSection*/, CGPoint /*contentOffset*/,
                                                       const NSCollectionLayoutEnvironment& /*environment*/) {}
};

// What follows the scrolling of a page follows its size and content, too, once these have been laid out.
void followLayout(UICollectionView& view);

}

}
