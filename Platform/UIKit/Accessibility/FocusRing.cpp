/*
 * Draws two nested borders in a window above the others, a thin outer edge_ and a thick line_
 * inside it. surround() is called again when the element may have moved. It takes the part of the
 * element that is in sight, widens it, and cuts it to the screen and the lists around it.
 */
#include "Platform/UIKit/Accessibility/FocusRing.h"

#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Accessibility/AccessibleElement.h"
#include "Platform/UIKit/Accessibility/AccessibleRow.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIScrollView.h"

namespace CorvinaKit {

namespace {
constexpr CGFloat ringLevel = 10000, ringDistance = 2, ringWidth = 3, ringEdge = 1, ringCornerRadius = 8;
}

void FocusRing::init(CGRect frame) {
  UIWindow::init(frame);
  setUserInteractionEnabled(false);
  setWindowLevel(ringLevel);
  edge_ = make<UIView>();
  edge_->layer()->setBorderWidth(ringEdge);
  edge_->layer()->setBorderColor(UIColor::systemBackground());
  line_ = make<UIView>();
  line_->layer()->setBorderWidth(ringWidth);
  line_->layer()->setBorderColor(UIColor::label());
  addSubview(edge_);
  addSubview(line_);
}

void FocusRing::surround(const AccessibleElement& element) {
  // 2 + 3 + 1 = 6 points on each side, so a button of 100 by 40 gets a ring of 112 by 52.
  constexpr CGFloat beyond = ringDistance + ringWidth + ringEdge;
  auto seen = UIScreen::main()->bounds();
  const auto place = element.placeNow();
  const bool isRow = AccessibleRow(element.view()).exists();
  // A shelf is just as high as its rows, and a form as wide as its fields, so the ring may reach beyond them there.
  for (auto& list : element.lists()) {
    const auto edges = list->convertToScreen(list->bounds());
    const bool isCut = place.minX() < edges.minX() || place.maxX() > edges.maxX();
    seen = seen.intersection(edges.insetBy(isRow || isCut ? 0 : -beyond, -beyond));
  }
  const auto frame = element.partInSight().insetBy(-beyond, -beyond).intersection(seen);
  // Nothing left in sight gives a null rectangle, which becomes an empty frame.
  edge_->setFrame(frame.isNull() ? CGRect() : frame.integral());
  line_->setFrame(edge_->frame().insetBy(ringEdge, ringEdge));
  // Grows with the distance, so the curves stay parallel: a corner of 10 gives 16 for the edge and
  // 15 for the line.
  const auto corner = element.view()->cornerRadius(), radius = corner > 0 ? corner + beyond : ringCornerRadius;
  edge_->setCornerRadius(radius, CGCornerCurve::continuous);
  line_->setCornerRadius(radius - ringEdge, CGCornerCurve::continuous);
}

}
