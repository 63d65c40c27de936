/*
 * Decides where an alert or action sheet stands and how it looks there. place() chooses from the
 * style, the width and the anchor; the look, the frame and whether the cancel row stands apart
 * follow from it. Beside an anchor the popover base class finds the frame, otherwise it is worked
 * out here within the safe area.
 */
#include "Platform/UIKit/Controllers/AlertPresentationController.h"

#include <algorithm>

#include "Platform/UIKit/Controllers/AlertView.h"
#include "Platform/UIKit/Controllers/UIAlertController.h"

namespace CorvinaKit {

namespace {
constexpr CGFloat screenMargin = 8;
constexpr CGFloat dimming = 0.3;
}

Ref<UIAlertController> AlertPresentationController::alert() const {
  return as<UIAlertController>(presentedViewController());
}
bool AlertPresentationController::isForm() const { return false; }

AlertPresentationController::Place AlertPresentationController::place() const {
  if (alert()->preferredStyle() == UIAlertControllerStyle::alert) return Place::middle;
  if (!isWide()) return Place::bottom;
  return hasAnchor() ? Place::besideAnchor : Place::middle;
}

AlertPresentationController::Look AlertPresentationController::look() const {
  bool hasAnchor = place() == Place::besideAnchor;
  return {.dimming = hasAnchor ? 0 : dimming,
          .cornerRadius = hasAnchor ? AlertView::boxCornerRadius : 0,
          .fades = place() != Place::bottom,
          .hasShadow = hasAnchor,
          .closesOnTapBeside = true};
}

void AlertPresentationController::containerViewWillLayoutSubviews() {
  if (auto view = as<AlertView>(presentedView())) view->setCancelApart(place() == Place::bottom);
  UIPopoverPresentationController::containerViewWillLayoutSubviews();
}

CGRect AlertPresentationController::frameOfPresentedViewInContainerView() {
  if (place() == Place::besideAnchor) return UIPopoverPresentationController::frameOfPresentedViewInContainerView();
  auto container = containerView();
  auto view = as<AlertView>(presentedView());
  auto edges = container->safeAreaInsets();
  // Insets of 47, 0, 34 and 0 become 47, 8, 34 and 8.
  for (auto* edge : {&edges.top, &edges.left, &edges.bottom, &edges.right}) *edge = std::max(*edge, screenMargin);
  auto room = container->bounds().inset(edges);
  bool isAtBottom = place() == Place::bottom;
  // Has to come before measuring, as a cancel row that stands apart adds a gap to the height.
  view->setCancelApart(isAtBottom);
  // In a room 374 wide a sheet takes it all and an alert takes 270; a narrower room narrows the
  // alert too.
  auto width = std::clamp<CGFloat>(room.width(), 0, isAtBottom ? room.width() : AlertView::standardWidth);
  // Cut to the room; AlertView scrolls what no longer fits.
  auto height = std::clamp<CGFloat>(view->sizeThatFits({width, 0}).height, 0, room.height());
  auto y = isAtBottom ? room.maxY() - height : room.midY() - height / 2;
  return {roundToViewScale(room.midX() - width / 2, *container), roundToViewScale(y, *container), width, height};
}

void AlertPresentationController::escapeKeyPressed() { alert()->cancel(); }
void AlertPresentationController::tappedBeside() { alert()->tapBeside(); }

}
