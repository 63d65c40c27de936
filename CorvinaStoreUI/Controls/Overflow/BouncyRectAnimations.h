// Presented panels that spring out of a rectangle, and shrink back into one. A tab bar makes room for them.
#pragma once

#include <optional>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Controls/Overflow/AnimatedTransitionWithTasks.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

class CASpringAnimation;

namespace CorvinaStoreUI {

class BouncyFromRectAnimation : public AnimatedTransitionWithTasks {
 public:
  void init(std::optional<CGRect> fromRect) { fromRect_ = fromRect; }  // in the container; none: fades in at its place
  double transitionDuration(const UIViewControllerContextTransitioning* context) override;
  void animateTransition(Ref<UIViewControllerContextTransitioning> context) override;

 private:
  void animatePresentation(const Ref<UIViewControllerContextTransitioning>& context);
  void hideTabBar(UIViewControllerContextTransitioning& context);

  std::optional<CGRect> fromRect_{};
};

class BouncyToRectAnimation : public AnimatedTransitionWithTasks {
 public:
  void init(std::optional<CGRect> toRect) { toRect_ = toRect; }  // none: fades out at its place
  double transitionDuration(const UIViewControllerContextTransitioning* context) override;
  void animateTransition(Ref<UIViewControllerContextTransitioning> context) override;

 private:
  void animateDismissal(const Ref<UIViewControllerContextTransitioning>& context);
  void restoreTabBar(UIViewControllerContextTransitioning& context);

  std::optional<CGRect> toRect_{};
};

}

}
