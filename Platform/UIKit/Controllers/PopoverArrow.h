// Points from a popover to what it belongs to.
#pragma once

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

class PopoverArrow : public UIView {
 public:
  static constexpr CGFloat length = 8;
  void init();
  Ref<CALayer> makeLayer() override;
  void setColors(Ref<UIColor> fill, Ref<UIColor> border);
  // All in the superview's coordinates. The arrow covers its part of the popover's border; it is hidden if the popover
  // lies on the anchor.
  void place(const CGRect& popover, CGFloat cornerRadius, const CGRect& anchor);
};

}
