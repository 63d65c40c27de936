/*
 * Carries the phases of one touch to gesture recognisers at once and to the hit view through a
 * queue. show does the first and fills the queue; deliver empties it, unless the end has to wait
 * for an undecided recogniser. Once the touch is up, dropDecided takes out those that have
 * decided, and isOver tells when nobody is left.
 */
#include "Platform/UIKit/Controls/TouchRoute.h"

#include <algorithm>
#include <utility>

#include "Platform/UIKit/Controls/UIControl.h"
#include "Platform/UIKit/Controls/UIGestureRecognizer.h"
#include "Platform/UIKit/Controls/UIPanGestureRecognizer.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

TouchRoute::TouchRoute(Ref<UITouch> touch) : touch_(std::move(touch)), view_(touch_->view()) {
  for (auto view = view_; view; view = view->superview())
    for (auto& recognizer : view->gestureRecognizers()) {
      if (!recognizer->isEnabled() || !recognizer->takesTouches()) continue;
      bool isWanted = true;
      view->performAsCurrent([&] {
        auto delegate = recognizer->delegate();
        isWanted = !delegate || delegate->gestureRecognizerShouldReceive(*recognizer, *touch_);
      });
      if (isWanted) recognizers_.push_back(recognizer);
    }
  // The first that begins ends the others, and the first step of a fast finger is long enough for all of them.
  std::ranges::stable_partition(recognizers_,
                                [](const auto& each) { return as<UIScreenEdgePanGestureRecognizer>(each) != nullptr; });
}

bool TouchRoute::contains(const UIGestureRecognizer& recognizer) const {
  return std::any_of(recognizers_.begin(), recognizers_.end(), [&](auto& each) { return each.get() == &recognizer; });
}

// Looks from the hit view up to, but not including, the recogniser's own view; a disabled control
// there doesn't count.
bool TouchRoute::isKeptFrom(const UIGestureRecognizer& recognizer) const {
  if (!recognizer.yieldsToControls()) return false;
  auto own = recognizer.view();
  for (auto view = view_; view && view != own; view = view->superview())
    if (auto control = as<UIControl>(view); control && control->isEnabled()) return true;
  return false;
}

void TouchRoute::show(UITouchPhase phase) {
  auto event = make<UIEvent>();
  bool isLast = phase == UITouchPhase::ended || phase == UITouchPhase::cancelled;
  // Comes first because dropDecided does nothing while the touch is down.
  if (isLast) touch_->lift();
  using State = UIGestureRecognizer::State;
  // Runs over a copy, since a recogniser's reaction may shorten the list; contains then skips
  // those that have left it.
  for (auto& recognizer : std::vector(recognizers_)) {
    if (!contains(*recognizer)) continue;  // it has decided and is ready for the next touch
    auto state = recognizer->state();
    if (state == State::possible || state == State::began || state == State::changed)
      recognizer->receive(touch_, phase, *event);
    if (!contains(*recognizer)) continue;
    bool isWaiting = recognizer->waitsForAnotherTouch() && !isKeptFrom(*recognizer);
    // With no other touch to wait for, it has to fail now, or it would stay undecided and could
    // hold back the view's end.
    if (isLast && recognizer->isUndecided() && !isWaiting) recognizer->setState(State::failed);
  }
  if (!isCancelledInView_) forView_.push_back(phase);
}

// Needs a queue that isn't empty, as in the loop of deliver. Only an end can wait.
bool TouchRoute::mustWait() const {
  return forView_.front() == UITouchPhase::ended &&
         std::any_of(recognizers_.begin(), recognizers_.end(),
                     [](auto& each) { return each->isUndecided() && each->delaysTouchesEnded(); });
}

bool TouchRoute::deliver() {
  while (!forView_.empty()) {
    if (mustWait()) return false;
    auto phase = forView_.front();
    // Queue and isInView_ are brought up to date before the call, so that cancelInView from inside
    // it finds the right state.
    forView_.pop_front();
    isInView_ = phase == UITouchPhase::began || phase == UITouchPhase::moved;
    if (!view_) continue;
    auto event = make<UIEvent>();
    view_->performAsCurrent([&] {
      switch (phase) {
        case UITouchPhase::began:
          return view_->touchesBegan({touch_}, event.get());
        case UITouchPhase::moved:
          return view_->touchesMoved({touch_}, event.get());
        case UITouchPhase::ended:
          return view_->touchesEnded({touch_}, event.get());
        case UITouchPhase::cancelled:
          return view_->touchesCancelled({touch_}, event.get());
      }
    });
  }
  return true;
}

void TouchRoute::cancelInView() {
  isCancelledInView_ = true;
  forView_.clear();
  // A view that hasn't seen the start needs no cancel; its queued phases just vanish.
  if (isInView_) forView_.push_back(UITouchPhase::cancelled);
  deliver();
}

void TouchRoute::dropDecided(std::vector<Ref<UIGestureRecognizer>>& into) {
  if (touch_->isDown()) return;
  // Both groups keep their order, and the decided ones are handed to the caller.
  auto decided =
      std::stable_partition(recognizers_.begin(), recognizers_.end(), [](auto& each) { return each->isUndecided(); });
  std::move(decided, recognizers_.end(), std::back_inserter(into));
  recognizers_.erase(decided, recognizers_.end());
}

bool TouchRoute::isOver() const { return !touch_->isDown() && forView_.empty() && !isInView_ && recognizers_.empty(); }

}
