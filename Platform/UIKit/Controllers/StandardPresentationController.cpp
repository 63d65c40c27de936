/*
 * Surrounds a presented view with what its look asks for: a dimmed backdrop, a plate that throws
 * the shadow, round corners and ways to close it. All of this is built when the presentation
 * begins, fades in and out with the transitions, and is adjusted again whenever the container lays
 * out. Changes to the presented view and to the tint behind it are undone when it goes away or
 * never fully arrives. Subclasses steer this through look, tappedBeside and passesTouch.
 */
#include "Platform/UIKit/Controllers/StandardPresentationController.h"

#include <algorithm>
#include <utility>

#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controllers/SheetPull.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/TintDimming.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

// Covers the container and takes the taps beside the sheet. Where the controller lets a touch
// pass, it claims not to contain the point, so hit testing goes on to other views.
class StandardPresentationController::Backdrop : public UIView {
 public:
  void init(CGRect frame, Weak<StandardPresentationController> controller) {
    UIView::init(frame);
    controller_ = std::move(controller);
  }
  bool pointInside(CGPoint point, UIEvent* event) const override {
    auto controller = controller_.lock();
    return UIView::pointInside(point, event) && !(controller && controller->passesTouch(point));
  }

 private:
  Weak<StandardPresentationController> controller_{};
};

StandardPresentationController::Look StandardPresentationController::look() const { return {}; }

// The backdrop and the plate must exist before applyLook, which uses both without a check.
void StandardPresentationController::presentationTransitionWillBegin() {
  auto container = containerView();
  backdrop_ = make<Backdrop>(container->bounds(), weak(this));
  backdrop_->setAutoresizingMask(UIView::AutoresizingMask::flexibleWidth | UIView::AutoresizingMask::flexibleHeight);
  backdrop_->addGestureRecognizer(
      make<UITapGestureRecognizer>(TargetAction(this, &StandardPresentationController::tapped)));
  plate_ = make<UIView>();
  // The plate lies on the backdrop, so a touch that it took would not count as a tap beside the
  // sheet.
  plate_->setUserInteractionEnabled(false);
  plate_->layer()->setShadowColor(UIColor::black());
  plate_->layer()->setShadowRadius(20);
  plate_->layer()->setShadowOffset({0, 8});
  backdrop_->addSubview(plate_);
  backdrop_->setAlpha(0);
  container->insertSubviewAt(backdrop_, 0);
  const auto look = this->look();
  // A pull makes sense for what came up from the bottom and may be closed from outside; on a Mac
  // there is none.
  if (look.closesOnTapBeside && !look.fades && traitCollection().userInterfaceIdiom != UIUserInterfaceIdiom::mac) {
    pull_ = make<SheetPull>(weak(this));
    presentedView()->addGestureRecognizer(pull_);
  }
  applyLook();
  dimTintBehind(look.dimming > 0);
  animateAlongsideTransition(weakly(this, [](auto& self) { self.backdrop_->setAlpha(1); }));
}
// A presentation that was called off has to give the view back as it was.
void StandardPresentationController::presentationTransitionDidEnd(bool completed) {
  if (completed) return;
  dimTintBehind(false);
  unshape();
}
void StandardPresentationController::dismissalTransitionWillBegin() {
  dimTintBehind(false);
  animateAlongsideTransition(weakly(this, [](auto& self) { self.backdrop_->setAlpha(0); }));
}
// If the dismissal is called off, the sheet stays, so the tint and the backdrop return to their
// state before it.
void StandardPresentationController::dismissalTransitionDidEnd(bool completed) {
  if (completed) return unshape();
  dimTintBehind(look().dimming > 0);
  backdrop_->setAlpha(1);
}

void StandardPresentationController::dimTintBehind(bool isDimmed) {
  // Climbs to the outermost container, so that bars around the presenting page are dimmed too.
  auto behind = presentingViewController();
  while (const auto container = behind ? behind->parent() : nullptr) behind = container;
  if (behind && behind->isViewLoaded()) setTintDimmed(*behind->view(), isDimmed);
}

void StandardPresentationController::containerViewWillLayoutSubviews() {
  UIPresentationController::containerViewWillLayoutSubviews();
  // A layout pass may come before the presentation has begun, when there is no backdrop yet.
  if (backdrop_) applyLook();
}

// Runs again on every layout, because the corners and the frame can change with the window's size
// class.
void StandardPresentationController::applyLook() {
  auto look = this->look();
  backdrop_->setBackgroundColor(UIColor::white(0, look.dimming));
  if (look.cornerRadius > 0) shape(*presentedView(), look);
  plate_->setFrame(frameOfPresentedViewInContainerView());
  plate_->layer()->setShadowOpacity(look.hasShadow ? 0.25 : 0);
  plate_->layer()->setShadowPath(CGPath::roundedRect(plate_->bounds(), look.cornerRadius));
}

void StandardPresentationController::shape(UIView& view, const Look& look) {
  // Remembers the clipping on the first call alone; a later one would find the value set just
  // below and take it for the original.
  if (!std::exchange(isShaped_, true)) wasClipped_ = view.clipsToBounds();
  view.setCornerRadius(look.cornerRadius, CGCornerCurve::continuous);
  view.setClipsToBounds(true);
  view.layer()->setMaskedCorners(look.corners);
  // In the dark neither shadow nor dimming sets it off from what is behind.
  view.layer()->setBorderWidth(hairline(view));
  view.layer()->setBorderColor(UIColor::dynamic(UIColor::clear(), UIColor::tertiaryLabel()));
}
void StandardPresentationController::unshape() {
  // Comes before the check, because a look without round corners can still have a pull. The
  // exchanges make a second call harmless.
  if (pull_) presentedView()->removeGestureRecognizer(std::exchange(pull_, nullptr));
  if (!std::exchange(isShaped_, false)) return;
  auto view = presentedView();
  view->setCornerRadius(0);
  view->setClipsToBounds(wasClipped_);
  view->layer()->setMaskedCorners(UIRectCorner::allCorners);
  view->layer()->setBorderWidth(0);
}

// Serves both a tap on the backdrop and the Escape key, so a look that does not close on a tap
// ignores that key as well.
void StandardPresentationController::tapped() {
  if (look().closesOnTapBeside) tappedBeside();
}
void StandardPresentationController::escapeKeyPressed() { tapped(); }
bool StandardPresentationController::passesTouch(CGPoint) const { return false; }
// A modal page, or a modal child shown inside it, keeps the sheet open.
void StandardPresentationController::tappedBeside() {
  if (!isModal()) presentedViewController()->dismiss(true);
}
bool StandardPresentationController::isModal() const { return mustStay(*presentedViewController()); }

}
