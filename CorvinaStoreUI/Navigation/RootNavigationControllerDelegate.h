/*
 * Declares a cross-fade between two pages and a navigation delegate that supplies it. UIKit tells
 * the delegate before a page is shown, which is passed on to the host's handler, and asks it for
 * an animator, which then drives the change.
 */
#pragma once

#include <functional>
#include <utility>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controllers/UIViewControllerTransitioning.h"

namespace CorvinaKit::CorvinaStoreUI {

// Keeps no state between transitions; all it needs comes with the context.
class CrossFadeAnimator : public Object, public UIViewControllerAnimatedTransitioning {
 public:
  // In seconds. animateTransition uses it as well, so UIKit and the fade agree on the length.
  double transitionDuration(const UIViewControllerContextTransitioning*) override { return 0.1; }
  void animateTransition(Ref<UIViewControllerContextTransitioning> context) override;
};

// A delegate for a host's own stack: its pages fade instead of sliding, and the host hears of each change.
class RootNavigationControllerDelegate : public Object, public UINavigationControllerDelegate {
 public:
  using StackUpdateHandler = std::function<void(UINavigationController& stack, bool animated)>;
  // Replaces the previous handler; an empty one turns the notice off.
  void setStackUpdateHandler(StackUpdateHandler handler) { stackUpdateHandler_ = std::move(handler); }
  void navigationControllerWillShow(UINavigationController& stack, UIViewController& controller,
                                    bool animated) override;
  // Ignores the operation, so push and pop look alike.
  Ref<UIViewControllerAnimatedTransitioning> navigationControllerAnimationControllerFor(
      UINavigationController& stack, UINavigationControllerOperation operation, Ref<UIViewController> from,
      Ref<UIViewController> to) override;

 private:
  StackUpdateHandler stackUpdateHandler_;
};

}
