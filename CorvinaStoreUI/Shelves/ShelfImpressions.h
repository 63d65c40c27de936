#pragma once

#include <optional>
#include <unordered_map>
#include <utility>
#include <vector>

#include "AppFamily/KestrelEngine/Metrics.h"
#include "AppFamily/MercatorKit/Shelves/ModernShelf.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

class UICollectionView;
class UICollectionViewCell;
struct IndexPath;
struct NSCollectionLayoutEnvironment;
struct NSCollectionLayoutVisibleItem;

namespace MercatorKit {
class ImpressionsCalculator;
class MetricsController;
}

namespace CorvinaStoreUI {

// Tells the impressions calculator of a page which of its shelves and items are displayed, and where.
class ShelfImpressions {
 public:
  void init(Ref<MetricsController> controller);  // may be null; then there is no calculator either
  const Ref<MetricsController>& metricsController() const { return controller_; }
  void setMetricsController(Ref<MetricsController> controller) { controller_ = std::move(controller); }
  const Ref<ImpressionsCalculator>& calculator() const { return calculator_; }
  const Ref<ImpressionsTracker>& tracker() const { return tracker_; }

  // While the controller records: takes over its calculator and tracker, as they are now, and tells what is in sight.
  bool follow(CGRect viewBounds);  // true: there is another calculator
  void willDisplay(const UICollectionView& view, const Ref<UICollectionViewCell>& cell, const IndexPath& indexPath,
                   const ModernShelf& shelf, const ModernShelf::Item& item);
  void didEndDisplaying(const UICollectionViewCell& cell);
  void didScroll(const ModernShelf& shelf, const std::vector<NSCollectionLayoutVisibleItem>& items,
                 CGPoint contentOffset, const NSCollectionLayoutEnvironment& environment) const;  // sideways

 private:
  struct Element {
    Ref<ImpressionsCalculator> calculator{};
    ImpressionMetrics metrics{};
    bool isSame(const Element& other) const;
  };
  bool isDisplayed(const Element& element) const;

  Ref<MetricsController> controller_;
  Ref<ImpressionsCalculator> calculator_;
  Ref<ImpressionsTracker> tracker_;
  std::unordered_map<const UICollectionViewCell*, std::vector<Element>> displayed_;  // what ends with each cell
};

}

}
