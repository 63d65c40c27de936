/*
 * Maps each play state to a state of the now-playing mark and moves the mark there, together with
 * whatever the coordinator lays out. States come from the observance or are set by hand, and both
 * ways end in playStateDidChange(). It records the new state, runs a transition if that differs,
 * and then passes the play state on to the status view.
 */
#include "CorvinaStoreUI/Playback/InlineNowPlayingIndicator.h"

#include <utility>

#include "CorvinaStoreUI/Navigation/LibraryViewControllerProviderProtocol.h"
#include "CorvinaStoreUI/Primitives/AppServices.h"
#include "Platform/UIKit/Layers/CATransaction.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {

// The order counts: pending outweighs all else, and an episode both paused and buffering shows as
// paused.
NowPlayingIndicatorState nowPlayingIndicatorState(const EpisodePlayState& playState) {
  if (playState.isPending()) return NowPlayingIndicatorState::buffering;
  const auto* current = playState.current();
  if (!current) return NowPlayingIndicatorState::inactive;
  if (current->isPaused) return NowPlayingIndicatorState::paused;
  return current->isBuffering ? NowPlayingIndicatorState::buffering : NowPlayingIndicatorState::playing;
}

void InlineNowPlayingIndicator::init(Weak<InlineNowPlayingIndicatorCoordinating> coordinator,
                                     Weak<PlaybackStatusViewProtocol> statusView) {
  coordinator_ = std::move(coordinator);
  statusView_ = std::move(statusView);
  view_ = make<UIView>();
}

void InlineNowPlayingIndicator::observePlayState(const std::optional<EpisodeStateIdentifier>& of) {
  observance_ = followPlayState(of, weak(this));
  // With nothing to follow no report will come, so an empty state resets the mark to inactive.
  if (!observance_) setInitialPlayState({});
}

void InlineNowPlayingIndicator::setInitialPlayState(const EpisodePlayState& state) {
  // With animations off, transition() takes its immediate branch.
  UIView::performWithoutAnimation([&] { playStateDidChange(state); });
}

void InlineNowPlayingIndicator::playStateDidChange(const EpisodePlayState& state) {
  // Stored before the transition, so that a coordinator asking for state() gets the new one.
  const auto previous = std::exchange(state_, nowPlayingIndicatorState(state));
  if (state_ != previous) transition(previous, state_);
  if (const auto statusView = statusView_.lock()) statusView->playStateDidChange(state);
}

void InlineNowPlayingIndicator::makeIndicator() {
  const auto* app = AppServices::shared();
  // Made once, but tried again at each transition until there is one.
  if (nowPlayingIndicator_ || !app) return;
  nowPlayingIndicator_ = app->libraryViewControllerProvider->makeInlineNowPlayingIndicator();
  if (!nowPlayingIndicator_) return;
  const auto mark = nowPlayingIndicator_->view();
  mark->setFrame(view_->bounds());
  mark->setAutoresizingMask(UIView::AutoresizingMask::flexibleWidth | UIView::AutoresizingMask::flexibleHeight);
  view_->addSubview(mark);
}

void InlineNowPlayingIndicator::transition(State from, State to) {
  makeIndicator();
  const auto indicator = nowPlayingIndicator_;
  if (!indicator) return;  // a host without a mark: nothing needs room
  const auto coordinator = coordinator_.lock();
  if (coordinator) coordinator->inlineNowPlayingIndicatorWillChangeFrom(*this, from, to);
  const auto change = [&] {
    indicator->setState(to);
    if (coordinator) coordinator->inlineNowPlayingIndicatorChangingFrom(*this, from, to);
  };
  const auto finish = weakly(this, [coordinator, from, to](InlineNowPlayingIndicator& self) {
    // Compared at the end: if playing has turned to paused within the 0.3 seconds, the change to
    // playing reports itself as superseded.
    if (coordinator) coordinator->inlineNowPlayingIndicatorDidChangeFrom(self, from, to, self.state_ != to);
  });
  if (view_->window() && UIView::areAnimationsEnabled()) {
    UIView::animate(0.3, change, finish);
  } else {
    CATransaction::begin();
    // Keeps layers from animating the change on their own.
    CATransaction::setDisableActions(true);
    change();
    finish();
    CATransaction::commit();
  }
}

}
