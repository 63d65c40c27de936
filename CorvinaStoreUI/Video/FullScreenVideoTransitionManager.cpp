/*
 * Moves a playing video between its place in a page and the full screen, by animation or under the
 * finger. The manager is delegate, animator and interaction controller at once: presenting or
 * dismissing sets the direction, and startInteractiveTransition then opens, closes or begins a
 * drag. While a transition runs, its container view serves as the stage on which screen, video and
 * controls lie side by side. Each path has to end in complete(), which gives the transition back;
 * until then the video belongs to neither end.
 */
#include "CorvinaStoreUI/Video/FullScreenVideoTransitionManager.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "CorvinaStoreUI/Video/FullScreenVideoViewController.h"
#include "Platform/UIKit/Controllers/UIPresentationController.h"
#include "Platform/UIKit/Controls/UIPanGestureRecognizer.h"
#include "Platform/UIKit/UIViewAnimation.h"

namespace CorvinaKit::CorvinaStoreUI {

namespace {

constexpr double videoTransitionDuration = 0.5;

// Lets the Escape key close the video through the same animated dismissal as any other way out.
struct FullScreenVideoPresentation : UIPresentationController {
  void escapeKeyPressed() override { presentedViewController()->dismiss(true); }
};

}

void FullScreenVideoTransitionManager::init(const Ref<VideoTransitionViewContainer>& container) {
  place_ = container;
  panGestureRecognizer_ =
      make<UIPanGestureRecognizer>(TargetAction(this, &FullScreenVideoTransitionManager::handlePan));
  // Stays off until the video has fully opened, so no drag can begin in the middle of the opening.
  panGestureRecognizer_->setEnabled(false);
  panGestureRecognizer_->setDelegate(weak<UIGestureRecognizerDelegate>(this));
}

// Where things are.

CGRect FullScreenVideoTransitionManager::Scene::placeOnStage() const {
  return stage->convertFrom(place->bounds(), place.get());
}

CGRect FullScreenVideoTransitionManager::Scene::fullFrame() const {
  return fullScreenVideoFrame(*video, stage->bounds().size);
}

// Also the body of the animations. The layout is forced here so that the video's subviews move
// along with its frame instead of jumping later.
void FullScreenVideoTransitionManager::Scene::show(CGRect frame, CGFloat alpha) const {
  screen->view()->setAlpha(alpha);
  if (screen->showingVideoControls()) screen->setControlsAlpha(alpha);
  video->setFrame(frame);
  video->layoutIfNeeded();
}

// Gathers strong references to all that a transition needs, or nothing if the place or screen is
// gone or no transition is active. That makes it the test for whether a transition still runs.
std::optional<FullScreenVideoTransitionManager::Scene> FullScreenVideoTransitionManager::scene() const {
  const auto place = place_.lock();
  const auto screen = screen_.lock();
  const auto stage = activeTransition_ ? activeTransition_->containerView() : nullptr;
  if (!place || !screen || !stage) return std::nullopt;
  return Scene{place, place->view(), screen, stage};
}

// Clears activeTransition_ before reporting, so a second call reports nothing and scene() is empty
// from then on.
void FullScreenVideoTransitionManager::complete(bool finished) {
  isInteractive_ = false;
  if (const auto transition = std::exchange(activeTransition_, nullptr)) transition->completeTransition(finished);
}

void FullScreenVideoTransitionManager::move(const Scene& scene, CGRect frame, CGFloat alpha, double delay,
                                            Block completion) {
  // Below 1, so the video swings slightly past its goal before it settles. Starting from the
  // current state lets it take over from a drag or fling.
  constexpr double damping = 0.6;
  UIView::animate(
      videoTransitionDuration, delay, damping, 0, UIViewAnimationOptions::beginFromCurrentState,
      [&] { scene.show(frame, alpha); },
      [self = strong(this), scene, completion = std::move(completion)](bool) {  // a place that leaves is still needed
        if (self->scene()) completion();  // else somebody has ended it in the meantime
      });
}

// Does nothing if the place is gone or has its video already, so it may be called more than once.
void FullScreenVideoTransitionManager::putVideoBack() {
  const auto place = place_.lock();
  if (!place || place->isHostingView()) return;
  const auto& video = place->view();
  if (video->isFullScreen()) video->setFullScreen(false);
  place->addSubview(video);
  video->setFrame(place->bounds());
}

// What the change of screen asks for.

Ref<UIPresentationController> FullScreenVideoTransitionManager::presentationControllerForPresented(
    Ref<UIViewController> presented, Ref<UIViewController> presenting, Ref<UIViewController>) {
  return make<FullScreenVideoPresentation>(std::move(presented), std::move(presenting));
}

Ref<UIViewControllerAnimatedTransitioning> FullScreenVideoTransitionManager::animationControllerForPresented(
    Ref<UIViewController> presented, Ref<UIViewController>, Ref<UIViewController>) {
  // Any other kind of controller gets no animator from here.
  const auto screen = as<FullScreenVideoViewController>(presented);
  if (!screen) return nullptr;
  screen_ = screen;
  screen->view()->addGestureRecognizer(panGestureRecognizer_);
  isOpening_ = true;
  return strong<UIViewControllerAnimatedTransitioning>(this);
}

Ref<UIViewControllerAnimatedTransitioning> FullScreenVideoTransitionManager::animationControllerForDismissed(
    Ref<UIViewController>) {
  isOpening_ = false;
  return strong<UIViewControllerAnimatedTransitioning>(this);
}

// Being the interaction controller in both directions sends even transitions without a finger
// through startInteractiveTransition.
Ref<UIViewControllerInteractiveTransitioning> FullScreenVideoTransitionManager::interactionControllerForPresentation(
    Ref<UIViewControllerAnimatedTransitioning>) {
  return strong<UIViewControllerInteractiveTransitioning>(this);
}

Ref<UIViewControllerInteractiveTransitioning> FullScreenVideoTransitionManager::interactionControllerForDismissal(
    Ref<UIViewControllerAnimatedTransitioning>) {
  return strong<UIViewControllerInteractiveTransitioning>(this);
}

double FullScreenVideoTransitionManager::transitionDuration(const UIViewControllerContextTransitioning*) {
  return videoTransitionDuration;
}

void FullScreenVideoTransitionManager::startInteractiveTransition(Ref<UIViewControllerContextTransitioning> context) {
  activeTransition_ = std::move(context);
  const auto scene = this->scene();
  // Without a scene there is nothing to animate. An opening is reported as cancelled and a closing
  // as finished, so either way the full screen isn't left standing.
  if (!scene) return complete(!isOpening_);
  isOpening_ ? open(*scene) : isInteractive_ ? beginDrag(*scene) : close(*scene);
}

// To the full screen and back.

void FullScreenVideoTransitionManager::open(const Scene& scene) {
  const auto start = scene.placeOnStage();
  const auto screenView = scene.screen->view();
  // The order of adding is the order of drawing: the screen at the back, the video over it, the
  // controls on top.
  scene.stage->addSubview(screenView);
  scene.stage->addSubview(scene.video);
  scene.video->setFrame(start);
  scene.stage->addSubview(scene.screen->controlContainerView());
  screenView->setFrame(scene.stage->bounds());
  // Sets the starting state outside the animation: the video at its place in the page, with the
  // screen and controls transparent.
  scene.show(start, 0);
  screenView->layoutIfNeeded();
  scene.video->setFullScreen(true);
  // Once at rest, the video and then the controls move from the stage into the screen, which keeps
  // them after the stage is gone. The pan is allowed just before the end is reported.
  move(scene, scene.fullFrame(), 1, 0, [self = strong(this), scene] {
    scene.screen->setVideoView(scene.video);
    scene.screen->view()->addSubview(scene.screen->controlContainerView());
    scene.screen->restartControlsTimer();
    self->panGestureRecognizer_->setEnabled(true);
    self->complete(true);
  });
}

// Lifts everything onto the stage as a drag would, but goes straight back to the place without a
// finger.
void FullScreenVideoTransitionManager::close(const Scene& scene) {
  beginDrag(scene);
  closeFrom(scene, 0);
}

void FullScreenVideoTransitionManager::closeFrom(const Scene& scene, double delay) {
  panGestureRecognizer_->setEnabled(false);
  scene.video->setFullScreen(false);
  // The video returns to its place before the transition completes, since the stage it lies on
  // goes away with the transition.
  move(scene, scene.placeOnStage(), 0, delay, [self = strong(this)] {
    self->putVideoBack();
    self->complete(true);
  });
}

void FullScreenVideoTransitionManager::beginDrag(const Scene& scene) {
  // Has to be worked out before the video changes its superview, or the frame would be read in the
  // wrong coordinates and the video would jump.
  const auto frame = scene.stage->convertFrom(scene.video->frame(), scene.video->superview().get());
  for (const auto& view : {scene.screen->view(), Ref<UIView>(scene.video), scene.screen->controlContainerView()})
    scene.stage->addSubview(view);
  scene.video->setFrame(frame);
  scene.screen->setVideoView(nullptr);
}

// Shrinks and fades with the distance from the start, in any direction. Halfway to
// dismissalDistance progress is 0.5: a width of 800 going to 200 is then 500, and the alpha is
// 0.5. Beyond that distance the size stays that of the place.
void FullScreenVideoTransitionManager::drag(const Scene& scene, CGPoint by) {
  const auto progress = std::min(std::hypot(by.x, by.y) / dismissalDistance, 1.0);
  const auto full = scene.fullFrame().size, small = scene.place->bounds().size;
  const auto between = [&](CGFloat from, CGFloat to) { return from + (to - from) * progress; };
  const CGSize size{between(full.width, small.width), between(full.height, small.height)};
  const auto area = scene.stage->bounds();
  const bool isFullScreen = progress < 1;
  // Switches when the limit is crossed, in either direction, and not at each move.
  if (isFullScreen != scene.video->isFullScreen()) scene.video->setFullScreen(isFullScreen);
  scene.show({area.midX() + by.x - size.width / 2, area.midY() + by.y - size.height / 2, size.width, size.height},
             1 - progress);
}

// Returns to the full screen and hands everything back as open() does, but reports false, so the
// screen stays presented.
void FullScreenVideoTransitionManager::cancelDrag(const Scene& scene, double delay) {
  if (!scene.video->isFullScreen()) scene.video->setFullScreen(true);
  move(scene, scene.fullFrame(), 1, delay, [self = strong(this), scene] {
    scene.screen->setVideoView(scene.video);
    scene.screen->view()->addSubview(scene.screen->controlContainerView());
    self->panGestureRecognizer_->setEnabled(true);
    self->complete(false);
  });
}

// Lets the video glide on after release and returns for how long, which callers use as the delay
// of the next animation. A velocity of (30, 40) gives 40 * 50 / 500 = 4 points along the larger
// axis, so (3, 4) in 0.016 seconds. At (300, 400) the way is capped at 50 and the time at 0.2.
double FullScreenVideoTransitionManager::fling(const Scene& scene) const {
  constexpr CGFloat longestWay = 50, speedOfItsLength = 500;
  constexpr double longestTime = 0.2;
  const auto velocity = panGestureRecognizer_->velocity(scene.stage.get());
  const CGFloat larger = std::max(std::abs(velocity.x), std::abs(velocity.y));
  // A finger at rest has no direction, and the division by larger below needs more than zero.
  if (!(larger > 0)) return 0;
  const auto way = std::min(larger * std::hypot(velocity.x, velocity.y) / speedOfItsLength, longestWay);
  const double time = way / longestWay * longestTime;
  const auto center = scene.video->center();
  UIView::animate(time, 0, UIViewAnimationOptions::curveEaseOut, [&] {
    scene.video->setCenter({center.x + velocity.x / larger * way, center.y + velocity.y / larger * way});
  });
  return time;
}

// Leaves touches on the controls to them, so that pressing a button doesn't start a drag.
bool FullScreenVideoTransitionManager::gestureRecognizerShouldReceive(UIGestureRecognizer&, UITouch& touch) {
  const auto screen = screen_.lock();
  return screen && !screen->isOnControl(touch);
}

void FullScreenVideoTransitionManager::handlePan() {
  using State = UIGestureRecognizer::State;
  // Keeps the manager alive to the end of the method, as dismissing or completing may release its
  // other owners.
  const auto self = strong(this);
  const auto state = panGestureRecognizer_->state();
  const auto screen = screen_.lock();
  if (state == State::began && screen) {
    // Set before dismiss(), because startInteractiveTransition reads it to choose beginDrag over
    // close. The code below counts on that transition having begun by the time dismiss() returns.
    isInteractive_ = true;
    screen->dismiss(true);
  }
  if (!isInteractive_) return;
  const auto scene = this->scene();
  // The place or screen went away during the drag, so there is nothing to return to and the
  // closing counts as done.
  if (!scene) return complete(true);
  const auto way = panGestureRecognizer_->translation(scene->stage.get());
  if (state == State::began || state == State::changed) return drag(*scene, way);

  panGestureRecognizer_->setEnabled(false);  // until all has come to rest
  const bool isFarEnough = std::hypot(way.x, way.y) >= dismissalDistance;
  // A gesture that was cancelled goes back to the full screen however far it went, and without a
  // glide.
  if (state == State::ended && isFarEnough) {
    closeFrom(*scene, fling(*scene));
  } else {
    cancelDrag(*scene, state == State::ended ? fling(*scene) : 0);
  }
}

}
