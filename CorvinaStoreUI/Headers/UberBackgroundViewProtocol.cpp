/*
 * Stacks the layers of a header's background: the picture at the back, above it a gradient over
 * the whole area, and on top a scrim of fixed height along the upper edge. Subclasses bring the
 * picture through showBelowGradients, after init has made the gradients.
 */
#include "CorvinaStoreUI/Headers/UberBackgroundViewProtocol.h"

#include <algorithm>

#include "AppFamily/CorvinaUI/Layout.h"
#include "CorvinaStoreUI/Controls/GradientView.h"

namespace CorvinaKit::CorvinaStoreUI {

constexpr CGFloat navGradientHeight = 120;

void UberBackgroundViewProtocol::init(CGRect frame, const Gradient& overlay) {
  UIView::init(frame);
  setClipsToBounds(true);
  gradientOverlayView_ = make<GradientView>();
  gradientOverlayView_->setGradient(overlay);
  addFillingSubview(*this, gradientOverlayView_);
  navGradientView_ = make<GradientView>();
  navGradientView_->setGradient(Gradient::topScrim());
  navGradientView_->setFrame({0, 0, bounds().width(), navGradientHeight});
  navGradientView_->setAutoresizingMask(AutoresizingMask::flexibleWidth);
  addSubview(navGradientView_);
}

void UberBackgroundViewProtocol::showBelowGradients(const Ref<UIView>& view) {
  addFillingSubview(*this, view);
  // Added last, the view would otherwise cover both gradients.
  sendSubviewToBack(*view);
}

void UberBackgroundViewProtocol::setOffset(CGFloat offset) {
  offset_ = offset;
  // Scrolled by 100 the scrim moves to 100; pulled down by 50 it stays at 0.
  navGradientView_->setFrame({{0, std::max(offset, 0.0)}, navGradientView_->frame().size});  // stays below the bar
}

}
