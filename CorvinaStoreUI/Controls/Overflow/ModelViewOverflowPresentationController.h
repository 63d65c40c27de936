// Lays an overflow over the dimmed window, as a panel that is closed by a tap beside it or pulled down.
#pragma once

#include <optional>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Controls/Overflow/PullDownInteractiveDismissal.h"
#include "Platform/UIKit/Controllers/UIPresentationController.h"
#include "Platform/UIKit/UIScrollView.h"

namespace CorvinaKit {

class UIPanGestureRecognizer;

namespace CorvinaStoreUI {

class ModelViewOverflowPresentationController : public UIPresentationController, public UIScrollViewScrollObserver {
 public:
  static constexpr CGFloat cornerRadius = 14, topInset = 44;
  void init(Ref<UIViewController> presented, Ref<UIViewController> presenting);
  const Ref<UIView>& overlayView() const { return overlayView_; }
  void notifyDismissalDelegate();
  void resetInteractiveDismissal();

  Ref<UIView> presentedView() override { return presentedContainerView_; }
  CGRect frameOfPresentedViewInContainerView() override;
  void containerViewWillLayoutSubviews() override;
  void presentationTransitionWillBegin() override;
  void presentationTransitionDidEnd(bool completed) override;
  void dismissalTransitionWillBegin() override;
  void dismissalTransitionDidEnd(bool completed) override;
  void willTransition(const UITraitCollection& traits, UIViewControllerTransitionCoordinator& coordinator) override;
  void escapeKeyPressed() override { dismissPresented(); }
  void observeScrollViewDidScroll(UIScrollView& scrollView) override;

 private:
  bool isRegular() const;
  void roundPanel(CGFloat radius, std::uint32_t corners);
  void tidyUp();
  void dismissPresented();
  void observeDismissalScrollView(const Ref<UIScrollView>& scrollView);
  void scrollPanDidChange(UIPanGestureRecognizer* pan);
  void followPullDown(UIPanGestureRecognizer& pan, UIScrollView& scrollView);

  Ref<UIView> overlayView_{};
  Ref<UIView> shadowView_{};  // as large as the panel at any moment, which no fixed shadow path is
  Ref<UIView> presentedContainerView_{};
  std::optional<PullDownInteractiveDismissal> interactiveDismissal_{};  // while the panel is pulled down
  Weak<UIScrollView> dismissalScrollView_{};
  bool isDismissing_ = false;
};

}

}
