#pragma once

#include "CorvinaStoreUI/Controls/Presentation/CardTransitioningDelegate.h"
#include "Platform/UIKit/Controllers/UIPresentationController.h"
#include "Platform/UIKit/Controls/UIGestureRecognizer.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

class SheetPull;
class UIButton;

namespace CorvinaStoreUI {

class ShadowView;

class CardRim : public UIView {  // in the dark, a fine bright line along the edge sets the card off
 public:
  using UIView::init;
  void init(CGFloat cornerRadius);
  void layoutSubviews() override;

 private:
  Ref<CALayer> innerRim_;
  CGFloat rimWidth_ = 0;
};

// Shows a controller as a card: dims what is behind it, throws its shadow, and gives it the size that the controller
// prefers.
class CardPresentationController : public UIPresentationController, public UIGestureRecognizerDelegate {
 public:
  static constexpr CGFloat cornerRadius = 6, verticalMargin = 80, sideMargin = 16;
  void init(Ref<UIViewController> presented, Ref<UIViewController> presenting, Weak<UIViewController> source,
            CardConfiguration configuration);
  const Ref<UIButton>& accessibilityDismissButton() const { return dismissButton_; }

  UITraitCollection traitCollection() const override;  // compact: it is hardly wider than a phone
  CGRect frameOfPresentedViewInContainerView() override;
  void preferredContentSizeDidChange(UIViewController& child) override;
  void containerViewWillLayoutSubviews() override;
  void presentationTransitionWillBegin() override;
  void presentationTransitionDidEnd(bool completed) override;
  void dismissalTransitionWillBegin() override;
  void dismissalTransitionDidEnd(bool completed) override;
  void escapeKeyPressed() override;
  bool gestureRecognizerShouldBegin(UIGestureRecognizer& recognizer) override;

 private:
  CGRect dimmedRect() const;
  void placeCard();
  void dismissCard();
  void removeChrome();

  Weak<UIViewController> source_;
  CardConfiguration configuration_;
  Ref<UIView> dimmingView_;
  Ref<UIButton> dismissButton_;  // the strip above the card, also for those who can't see where it is
  Ref<ShadowView> shadowView_;
  Ref<CardRim> rim_;
  Ref<SheetPull> pull_;  // none for a modal card, or on the Mac
};

}

}
