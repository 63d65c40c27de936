// Tell those who count impressions which part of the page, or of one shelf, is in sight.
#pragma once

#include <utility>
#include <vector>

#include "AppFamily/KestrelEngine/Metrics.h"
#include "CorvinaStoreUI/Shelves/ScrollCoordinatorProtocol.h"

namespace CorvinaKit {

namespace MercatorKit {
class ImpressionsCalculator;
class ImpressionsReporter;
}

namespace CorvinaStoreUI {

// Scroll events and the steps of a layout set the same view bounds of the calculator, so the later
// of them holds.
class ModernImpressionsScrollCoordinator : public Object, public ScrollCoordinatorProtocol {  // for a whole page
 public:
  // Needed before the first event, as the event methods use the calculator unchecked.
  void init(Ref<ImpressionsCalculator> impressionsCalculator);
  const Ref<ImpressionsCalculator>& impressionsCalculator() const { return impressionsCalculator_; }
  // Passes no bounds on: the new calculator gets its first from here with the next event. It must
  // not be null if one is to follow.
  void setImpressionsCalculator(Ref<ImpressionsCalculator> calculator);
  void scrollViewDidScroll(UIScrollView& scrollView) override;
  void updateVisibleItems(const std::vector<NSCollectionLayoutVisibleItem>& items, CGPoint contentOffset,
                          const NSCollectionLayoutEnvironment& environment) override;

 private:
  Ref<ImpressionsCalculator> impressionsCalculator_;
};

// Listens to scroll events and hands the scroll view's bounds to its reporter, which init must
// have set by then.
class ImpressionsScrollCoordinator : public Object, public ScrollCoordinatorProtocol {  // for any reporter
 public:
  void init(Ref<ImpressionsReporter> impressionsReporter) { impressionsReporter_ = std::move(impressionsReporter); }
  void scrollViewDidScroll(UIScrollView& scrollView) override;

 private:
  Ref<ImpressionsReporter> impressionsReporter_;
};

// Since the ID is sent with each change of bounds, coordinators for different elements can share
// one calculator.
class ImpressionIdScrollCoordinator : public Object, public ScrollCoordinatorProtocol {  // for one element of a page
 public:
  void init(Ref<ImpressionsCalculator> impressionsCalculator, ImpressionMetrics::ID impressionID);
  void scrollViewDidScroll(UIScrollView& scrollView) override;
  void updateVisibleItems(const std::vector<NSCollectionLayoutVisibleItem>& items, CGPoint contentOffset,
                          const NSCollectionLayoutEnvironment& environment) override;

 private:
  Ref<ImpressionsCalculator> impressionsCalculator_;
  // Set by init alone, so following another element takes another init.
  ImpressionMetrics::ID impressionID_;
};

}

}
