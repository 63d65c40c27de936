// The thin bar at the edge of a scroll view that shows the place in the content, as long as that moves.
#pragma once

#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Layers/CALayer.h"

namespace CorvinaKit {

class UIScrollView;

class ScrollIndicator : public CALayer {
 public:
  void init();
  void follow(const UIScrollView& scrollView);  // takes its place in front of the content
  void appear();  // until a while after the last call, or after the pointer has gone
  void setUnderPointer(bool isUnderPointer);  // then it is thicker
  bool isVisible() const;
  CGFloat distanceFromTop(CGFloat barTop) const;  // of the content, as far as the bar has to be there

 private:
  void disappear();

  unsigned appearances_ = 0;  // only the last one ends by itself
  bool isUnderPointer_ = false;
  CGFloat trackTop_ = 0, contentPerPoint_ = 0;  // of the bar's way
};

}
