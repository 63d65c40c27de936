#include "Platform/UIKit/Layout/ViewLayout.h"

#include "Platform/UIKit/Layout/LayoutEngine.h"
#include "Platform/UIKit/Layout/UILayoutGuide.h"
#include "Platform/UIKit/UIView.h"

ViewLayout::ViewLayout() = default;
ViewLayout::~ViewLayout() = default;

void ViewLayout::willLeaveSuperview(UIView&) {}
void ViewLayout::didEnterSuperview(UIView&) {}
void ViewLayout::placementDidChange(UIView&) {}
void ViewLayout::frameDidChange(UIView&) {}
void ViewLayout::contentDidChange(UIView&) {}
void ViewLayout::marginsDidChange(UIView&) {}
void ViewLayout::placeSubviews(UIView&) {}
void ViewLayout::placeAgain(UIView&) {}
CGSize ViewLayout::fittingSize(UIView& view, CGSize target, UILayoutPriority, UILayoutPriority) {
  return view.sizeThatFits(target);
}
