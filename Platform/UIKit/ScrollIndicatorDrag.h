// The pointer on the bar of a scroll view, which takes the page along. While it is near, the bar stays.
#pragma once

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/UIKit/Controls/UIGestureRecognizer.h"

namespace CorvinaKit {

class ScrollIndicator;
class UIHoverGestureRecognizer;

class ScrollIndicatorDrag : public UIGestureRecognizer {
 public:
  void init(Ref<ScrollIndicator> indicator);
  void pointerMoved(UIHoverGestureRecognizer* pointer);

 protected:
  void touchesBegan(UITouch& touch, UIEvent& event) override;
  void touchesMoved(UITouch& touch, UIEvent& event) override;
  void touchesEnded(UITouch& touch, UIEvent& event) override;
  void touchesCancelled(UITouch& touch, UIEvent& event) override;

 private:
  Ref<ScrollIndicator> indicator_{};
  CGFloat heldAt_ = 0;  // below the top of the bar
};

}
