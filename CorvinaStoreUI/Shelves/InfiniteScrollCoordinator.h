// Asks for the next page before the end of the list comes into sight.
#pragma once

#include <vector>

#include "CorvinaStoreUI/Shelves/ScrollCoordinatorProtocol.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

namespace MercatorKit {
class PaginatedPresenter;
}

namespace CorvinaStoreUI {

class InfiniteScrollCoordinator : public Object, public ScrollCoordinatorProtocol {
 public:
  void init(Weak<PaginatedPresenter> paginatedPresenter, CGFloat distance = 500);  // from the end of the content
  bool isEnabled() const { return isEnabled_; }
  void setEnabled(bool isEnabled) { isEnabled_ = isEnabled; }
  bool shouldPrepareNextPageWithoutContent() const { return shouldPrepareNextPageWithoutContent_; }
  void setShouldPrepareNextPageWithoutContent(bool should) { shouldPrepareNextPageWithoutContent_ = should; }
  bool isDecelerating() const { return isDecelerating_; }
  void addAfterDecelerationBlock(Block block);  // runs once, when the next deceleration ends

  void scrollViewWillBeginDecelerating(UIScrollView& scrollView) override;
  void scrollViewDidEndDecelerating(UIScrollView& scrollView) override;
  void scrollViewDidScroll(UIScrollView& scrollView) override;
  void contentDidAppear(UIScrollView& scrollView) override;  // a page shorter than the window can't scroll

 private:
  Weak<PaginatedPresenter> paginatedPresenter_;
  CGFloat distance_ = 0;
  std::vector<Block> afterDecelerationBlocks_;
  bool isEnabled_ = true, shouldPrepareNextPageWithoutContent_ = false, isDecelerating_ = false;
};

}

}
