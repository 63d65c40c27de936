// How the toolkit itself presents. The plain one covers everything; others dim what is behind them, have round corners,
// and go away after a tap beside them or when they are pulled down.
#pragma once

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/UIKit/Controllers/UIPresentationController.h"

namespace CorvinaKit {

class UIPanGestureRecognizer;

class StandardPresentationController : public UIPresentationController {
 public:
  struct Look {
    CGFloat dimming = 0, cornerRadius = 0;
    CACornerMask corners = UIRectCorner::allCorners;
    bool fades = false;  // else it comes up from the bottom
    bool hasShadow = false, closesOnTapBeside = false;
  };
  virtual Look look() const;
  void containerViewWillLayoutSubviews() override;
  void presentationTransitionWillBegin() override;
  void presentationTransitionDidEnd(bool completed) override;
  void dismissalTransitionWillBegin() override;
  void dismissalTransitionDidEnd(bool completed) override;
  void escapeKeyPressed() override;

 protected:
  virtual void tappedBeside();  // closes it, unless it is modal
  bool isModal() const;  // it, or a page inside
  virtual bool passesTouch(CGPoint at) const;  // to what lies behind; false

 private:
  class Backdrop;
  void tapped();
  void applyLook();
  void shape(UIView& view, const Look& look);
  void unshape();  // undoes `shape`, since the view may be shown elsewhere later
  void dimTintBehind(bool isDimmed);

  Ref<UIView> backdrop_{};
  Ref<UIPanGestureRecognizer> pull_{};
  Ref<UIView> plate_{};  // throws the shadow, which would be cut off with the corners
  bool isShaped_ = false, wasClipped_ = false;  // the presented view; now, and before that
};

}
