/*
 * Turns scroll events into the rectangle in sight and hands it to a calculator or reporter. For a
 * scroll view that is its bounds, whose origin is the content offset. For a shelf's own steps the
 * same rectangle is put together in updateVisibleItems. The receivers are used without a null
 * check, so init must come before the first event.
 */
#include "CorvinaStoreUI/Shelves/ImpressionsScrollCoordinators.h"

#include "AppFamily/MercatorKit/Metrics/ImpressionsCalculator.h"
#include "Platform/UIKit/Collections/NSCollectionLayoutSection.h"
#include "Platform/UIKit/UIScrollView.h"

namespace CorvinaKit::CorvinaStoreUI {

void ModernImpressionsScrollCoordinator::init(Ref<ImpressionsCalculator> impressionsCalculator) {
  impressionsCalculator_ = std::move(impressionsCalculator);
}

void ModernImpressionsScrollCoordinator::setImpressionsCalculator(Ref<ImpressionsCalculator> calculator) {
  impressionsCalculator_ = std::move(calculator);
}

void ModernImpressionsScrollCoordinator::scrollViewDidScroll(UIScrollView& scrollView) {
  impressionsCalculator_->setViewBounds(scrollView.bounds());
}

void ModernImpressionsScrollCoordinator::updateVisibleItems(const std::vector<NSCollectionLayoutVisibleItem>&,
                                                            CGPoint contentOffset,
                                                            const NSCollectionLayoutEnvironment& environment) {
  // An offset of 200 in a container 320 wide gives the stretch from 200 to 520. The items
  // themselves aren't needed for this.
  impressionsCalculator_->setViewBounds({contentOffset, environment.container.contentSize});
}

// Unlike the other two, this one has no updateVisibleItems of its own.
void ImpressionsScrollCoordinator::scrollViewDidScroll(UIScrollView& scrollView) {
  impressionsReporter_->setViewBounds(scrollView.bounds());
}

void ImpressionIdScrollCoordinator::init(Ref<ImpressionsCalculator> impressionsCalculator,
                                         ImpressionMetrics::ID impressionID) {
  impressionsCalculator_ = std::move(impressionsCalculator);
  impressionID_ = std::move(impressionID);
}

void ImpressionIdScrollCoordinator::scrollViewDidScroll(UIScrollView& scrollView) {
  // The ID goes along because these bounds belong to one element, not to the calculator's whole
  // view.
  impressionsCalculator_->changeImpressionableBounds(scrollView.bounds(), impressionID_);
}

void ImpressionIdScrollCoordinator::updateVisibleItems(const std::vector<NSCollectionLayoutVisibleItem>&,
                                                       CGPoint contentOffset,
                                                       const NSCollectionLayoutEnvironment& environment) {
  impressionsCalculator_->changeImpressionableBounds({contentOffset, environment.container.contentSize}, impressionID_);
}

}
