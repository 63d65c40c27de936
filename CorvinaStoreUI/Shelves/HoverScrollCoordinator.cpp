/*
 * Each scroll event cancels the waiting work item and queues another, so hover is updated once 0.2
 * seconds pass without one. The item holds the scroll view weakly.
 */
#include "CorvinaStoreUI/Shelves/HoverScrollCoordinator.h"

#include "CorvinaStoreUI/Primitives/HoverableView.h"
#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/UIKit/UIScrollView.h"

namespace CorvinaKit::CorvinaStoreUI {

void HoverScrollCoordinator::scrollViewDidScroll(UIScrollView& scrollView) {
  if (futureWork_) futureWork_->cancel();
  futureWork_ = make<DispatchWorkItem>(
      weakly(&scrollView, [](UIScrollView& view) { updateHoverStateRecursively(strong(&view), true); }));
  DispatchQueue::main().asyncAfter(timeNotScrollingRequiredToDoWork, futureWork_);
}

}
