/*
 * Animates a controller's view out of a rectangle and back into one. Presentation is a single
 * UIView spring from the small frame to the final one. Dismissal splits the work: a layer spring
 * moves the view while a frame animation shrinks it. In both, a snapshot slides in place of the
 * tab bar, whose alpha is 0 meanwhile, and the added tasks run at the start, inside the animation
 * and at the end.
 */
#include "CorvinaStoreUI/Controls/Overflow/BouncyRectAnimations.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "CorvinaStoreUI/Primitives/SpringTuningSet.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controllers/UITabBar.h"
#include "Platform/UIKit/Controllers/UITabBarController.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Layers/CAAnimation.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/UIViewAnimation.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using AnimationOptions = UIViewAnimationOptions;
constexpr double presentationDuration = 0.7, shrinkingDuration = 0.35, tabBarDuration = 0.7 / 3;
// About 1.43 per second, the pace that covers the way once in 0.7 seconds.
constexpr double velocity = 1 / presentationDuration;  // of the whole way, whatever its length
constexpr std::uint32_t withContent = AnimationOptions::layoutSubviews | AnimationOptions::allowAnimatedContent;

// The inset is taken from both sides, so the centre stays: 100 by 200 shrunk by 0.2 loses 20 and
// 40 at each edge and becomes 60 by 120.
CGRect shrunk(const CGRect& rect, CGFloat by) { return rect.insetBy(rect.width() * by, rect.height() * by); }

Ref<CASpringAnimation> shrinkingSpring() {
  // Default values serve until the shared tuning is loaded, so a transition never has to wait for
  // it.
  const auto tuning = SpringTuningSet::sharedIfLoaded().value_or(SpringTuningSet());
  const auto spring = make<CASpringAnimation>("transform");
  spring->setDamping(tuning.damping.value());
  spring->setMass(tuning.mass.value());
  spring->setStiffness(tuning.stiffness.value());
  spring->setInitialVelocity(velocity);
  return spring;
}
double dismissalDuration(const CASpringAnimation& spring) {  // a badly tuned spring never settles
  const auto almostSettled = 0.65 * spring.settlingDuration();
  // Keeps the result between 0.35 and 1 second: a settling time of 0.4 gives 0.26, raised to 0.35;
  // 1.2 gives 0.78; 2 gives 1.3, cut to 1. An infinite or undefined time fails the comparison and
  // also ends at 1.
  return almostSettled < 1 ? std::max(almostSettled, shrinkingDuration) : 1;
}

void collectLabels(const std::vector<Ref<UIView>>& views, std::vector<Ref<UILabel>>& labels) {
  for (const auto& view : views) {
    if (const auto label = as<UILabel>(view)) {
      labels.push_back(label);
    } else {
      // Goes down through plain views only; a label's own subviews are not searched.
      collectLabels(view->subviews(), labels);
    }
  }
}
void crossfadeLabels(const UIView& in) {
  std::vector<Ref<UILabel>> labels;
  collectLabels(in.subviews(), labels);
  for (const auto& label : labels)
    UIView::transition(label, 0.2, AnimationOptions::transitionCrossDissolve,
                       [label] { label->setClipsToBounds(true); });
}

}

double BouncyFromRectAnimation::transitionDuration(const UIViewControllerContextTransitioning*) {
  return presentationDuration;
}

void BouncyFromRectAnimation::animateTransition(Ref<UIViewControllerContextTransitioning> context) {
  // The presentation goes first, so the tab bar's picture is added above the presented view. The
  // finish task that hideTabBar adds is still in time, as it runs when the presentation completes.
  animatePresentation(context);
  hideTabBar(*context);
}

void BouncyFromRectAnimation::animatePresentation(const Ref<UIViewControllerContextTransitioning>& context) {
  runTasks(Phase::start);
  const auto container = context->containerView(), view = context->view(UITransitionContextKey::to);
  const auto controller = context->viewController(UITransitionContextKey::to);
  const auto finalFrame = (controller ? context->finalFrame(*controller) : std::nullopt).value_or(container->bounds());
  if (view) {
    UIView::performWithoutAnimation([&] {
      // The starting frame is set and laid out without animation, so that the animation below has
      // a finished layout to start from. Without a source rectangle the view starts at 60% of its
      // final size and fades in.
      view->setFrame(fromRect_.value_or(shrunk(finalFrame, 0.2)));
      if (!fromRect_) view->setAlpha(0);
      view->layoutIfNeeded();
      container->addSubview(view);
    });
  }
  UIView::animate(
      presentationDuration, 0, 0.75, velocity, withContent,
      [&] {
        runTasks(Phase::during);
        if (!view) return;
        view->setFrame(finalFrame);
        view->setAlpha(1);
        view->layoutIfNeeded();
      },
      [self = strong(this), context](bool) {
        // The strong reference keeps this object and its tasks alive until the end. Finish tasks
        // run before the context is told.
        self->runTasks(Phase::finish);
        context->completeTransition(true);
      });
}

void BouncyFromRectAnimation::hideTabBar(UIViewControllerContextTransitioning& context) {
  const auto tabs = as<UITabBarController>(context.viewController(UITransitionContextKey::from));
  const auto bar = tabs ? tabs->tabBar() : nullptr;
  const auto picture = bar ? bar->snapshotView(false) : nullptr;
  // Without a picture the real bar must stay visible, so its alpha is left alone.
  if (!picture) return;
  const auto container = context.containerView();
  picture->setFrame(container->convertFrom(bar->bounds(), bar.get()));
  container->addSubview(picture);
  bar->setAlpha(0);
  addTask([bar] { bar->setAlpha(1); }, Phase::finish);
  UIView::animate(
      tabBarDuration, 0, AnimationOptions::curveEaseIn,
      [&] { picture->setFrame(picture->frame().offsetBy(0, picture->bounds().height())); },
      [picture](bool) { picture->removeFromSuperview(); });
}

double BouncyToRectAnimation::transitionDuration(const UIViewControllerContextTransitioning*) {
  // Builds a spring from the same tuning as animateDismissal, so the reported duration matches the
  // scheduled end while the tuning is unchanged.
  return dismissalDuration(*shrinkingSpring());
}

void BouncyToRectAnimation::animateTransition(Ref<UIViewControllerContextTransitioning> context) {
  runTasks(Phase::start);
  animateDismissal(context);
  restoreTabBar(*context);
}

void BouncyToRectAnimation::animateDismissal(const Ref<UIViewControllerContextTransitioning>& context) {
  const auto container = context->containerView(), view = context->view(UITransitionContextKey::from);
  const auto start = view ? view->frame() : container->bounds();
  const auto target = toRect_.value_or(shrunk(start, 0.3));
  if (const auto below = context->view(UITransitionContextKey::to)) {
    below->setFrame(container->bounds());
    // The returning view goes under the shrinking one, which uncovers it.
    view ? container->insertSubviewBelow(below, *view) : container->addSubview(below);
  }

  // The frame shrinks under its upper edge while the spring carries the view to its place.
  const auto spring = shrinkingSpring();
  // The frame animation keeps the middle of the upper edge fixed, so the spring covers only that
  // point's way. From {0, 0, 400, 800} to {100, 600, 200, 100} it moves by 0 across and 600 down.
  spring->setToValue(CGAffineTransform::translation(target.midX() - start.midX(), target.minY() - start.minY()));
  spring->setDuration(spring->settlingDuration() < 10 ? spring->settlingDuration() : 10);
  spring->setFillMode(CAAnimation::FillMode::forwards);
  // Together with the forwards fill mode this holds the last offset; otherwise the view would jump
  // back up once the spring ended.
  spring->setRemovedOnCompletion(false);
  if (view) view->layer()->add(spring, "transform");
  // The end is timed separately from the spring, since dismissalDuration is usually shorter than
  // the full settling time.
  RunLoop::main().perform(
      [self = strong(this), context] {
        context->completeTransition(true);
        self->runTasks(Phase::finish);
      },
      dismissalDuration(*spring));

  UIView::animate(
      shrinkingDuration, 0, withContent | AnimationOptions::curveEaseOut,
      [&] {
        runTasks(Phase::during);
        if (!view) return;
        // Takes the target's size but keeps the start's middle and upper edge; setting the
        // target's origin here would add to the spring's offset and move the view twice.
        view->setFrame({start.midX() - target.width() / 2, start.minY(), target.width(), target.height()});
        if (!toRect_) view->setAlpha(0);
        view->layoutIfNeeded();
      },
      [view](bool) {
        if (view) crossfadeLabels(*view);
      });
}

void BouncyToRectAnimation::restoreTabBar(UIViewControllerContextTransitioning& context) {
  const auto tabs = as<UITabBarController>(context.viewController(UITransitionContextKey::to));
  const auto bar = tabs ? tabs->tabBar() : nullptr;
  const auto picture = bar ? bar->snapshotView(false) : nullptr;
  if (!picture) return;
  const auto container = context.containerView();
  const auto place = container->convertFrom(bar->bounds(), bar.get());
  // Starts one bar height below its place, so the picture slides up into it; the real bar
  // reappears when it has arrived.
  picture->setFrame(place.offsetBy(0, place.height()));
  container->addSubview(picture);
  bar->setAlpha(0);
  UIView::animate(
      tabBarDuration, 0, AnimationOptions::curveEaseOut, [&] { picture->setFrame(place); },
      [bar](bool) { bar->setAlpha(1); });
}

}
