#include "Platform/UIKit/Accessibility/FocusRing.h"

#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIScrollView.h"

namespace {
constexpr CGFloat ringLevel = 10000, ringDistance = 2, ringWidth = 3, ringCornerRadius = 8;
}

void FocusRing::init(CGRect frame) {
  UIWindow::init(frame);
  setUserInteractionEnabled(false);
  setWindowLevel(ringLevel);
  line_ = make<UIView>();
  line_->layer()->setBorderWidth(ringWidth);
  addSubview(line_);
}

void FocusRing::surround(CGRect place, const UIView& view) {
  constexpr CGFloat beyond = ringDistance + ringWidth;
  auto seen = UIScreen::main()->bounds();
  // A shelf is just as high as its rows, so the ring may reach beyond it there.
  if (const auto list = view.superview() ? nearest<UIScrollView>(*view.superview()) : nullptr)
    seen = seen.intersection(list->convertToScreen(list->bounds()).insetBy(0, -beyond));
  const auto frame = place.insetBy(-beyond, -beyond).intersection(seen);
  line_->setFrame(frame.isNull() ? CGRect() : frame.integral());
  const auto radius = view.cornerRadius();
  line_->setCornerRadius(radius > 0 ? radius + beyond : ringCornerRadius, CGCornerCurve::continuous);
  line_->layer()->setBorderColor(view.window()->tintColor());
}
