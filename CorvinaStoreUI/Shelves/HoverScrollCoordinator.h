#pragma once

#include "CorvinaStoreUI/Shelves/ScrollCoordinatorProtocol.h"
#include "Platform/Foundation/Date.h"

namespace CorvinaKit {

class DispatchWorkItem;

namespace CorvinaStoreUI {

// Ends the hover of what has scrolled away from under the pointer, once scrolling has paused.
class HoverScrollCoordinator : public Object, public ScrollCoordinatorProtocol {
 public:
  static constexpr TimeInterval timeNotScrollingRequiredToDoWork = 0.2;
  void scrollViewDidScroll(UIScrollView& scrollView) override;

 private:
  Ref<DispatchWorkItem> futureWork_;
};

}

}
