// Moves a playing video out of its page to the full screen and back: the view itself, not a picture of it. There it can
// be dragged away. One manager serves one visit to the full screen.
#pragma once

#include <optional>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Video/VideoView.h"
#include "Platform/UIKit/Controllers/UIViewControllerTransitioning.h"

namespace CorvinaKit {

class UIPanGestureRecognizer;

namespace CorvinaStoreUI {

class FullScreenVideoViewController;

class FullScreenVideoTransitionManager : public Object,
                                         public UIViewControllerTransitioningDelegate,
                                         public UIViewControllerAnimatedTransitioning,
                                         public UIViewControllerInteractiveTransitioning,
                                         public UIGestureRecognizerDelegate {
 public:
  static constexpr CGFloat dismissalDistance = 150;  // of a drag that ends it
  void init(const Ref<VideoTransitionViewContainer>& container);
  const Ref<UIPanGestureRecognizer>& panGestureRecognizer() const { return panGestureRecognizer_; }
  Ref<VideoTransitionViewContainer> place() const { return place_.lock(); }  // of the video in its page
  void putVideoBack();  // into its page, at once, if it isn't there

  Ref<UIPresentationController> presentationControllerForPresented(Ref<UIViewController> presented,
                                                                   Ref<UIViewController> presenting,
                                                                   Ref<UIViewController> source) override;
  Ref<UIViewControllerAnimatedTransitioning> animationControllerForPresented(Ref<UIViewController> presented,
                                                                             Ref<UIViewController> presenting,
                                                                             Ref<UIViewController> source) override;
  Ref<UIViewControllerAnimatedTransitioning> animationControllerForDismissed(Ref<UIViewController> dismissed) override;
  Ref<UIViewControllerInteractiveTransitioning> interactionControllerForPresentation(
      Ref<UIViewControllerAnimatedTransitioning> animator) override;
  Ref<UIViewControllerInteractiveTransitioning> interactionControllerForDismissal(
      Ref<UIViewControllerAnimatedTransitioning> animator) override;
  double transitionDuration(const UIViewControllerContextTransitioning* context) override;
  void animateTransition(Ref<UIViewControllerContextTransitioning>) override {}  // the interaction does it
  void startInteractiveTransition(Ref<UIViewControllerContextTransitioning> context) override;
  bool gestureRecognizerShouldReceive(UIGestureRecognizer& recognizer, UITouch& touch) override;  // not on controls

 private:
  struct Scene {  // all who take part in a step
    Ref<VideoTransitionViewContainer> place{};  // in the page
    Ref<VideoView> video{};
    Ref<FullScreenVideoViewController> screen{};
    Ref<UIView> stage{};  // where the views move
    CGRect placeOnStage() const;
    CGRect fullFrame() const;
    void show(CGRect frame, CGFloat alpha) const;
  };
  std::optional<Scene> scene() const;  // none when somebody has gone
  void complete(bool finished);
  void move(const Scene& scene, CGRect frame, CGFloat alpha, double delay, Block completion);

  void open(const Scene& scene);
  void close(const Scene& scene);
  void closeFrom(const Scene& scene, double delay);
  void beginDrag(const Scene& scene);
  void drag(const Scene& scene, CGPoint by);
  void cancelDrag(const Scene& scene, double delay);
  double fling(const Scene& scene) const;  // the video slides on a little; for how long
  void handlePan();

  Weak<VideoTransitionViewContainer> place_{};
  Weak<FullScreenVideoViewController> screen_{};
  Ref<UIPanGestureRecognizer> panGestureRecognizer_{};
  Ref<UIViewControllerContextTransitioning> activeTransition_{};
  bool isOpening_ = false, isInteractive_ = false;
};

}

}
