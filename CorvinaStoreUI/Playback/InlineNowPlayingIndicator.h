// Decides when the line of an episode carries the host's now-playing mark, and lets the owner of the line make room.
#pragma once

#include <optional>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Playback/NowPlayingIndicator.h"
#include "CorvinaStoreUI/Playback/PlaybackStatusPresenter.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::CorvinaStoreUI {

NowPlayingIndicatorState nowPlayingIndicatorState(const EpisodePlayState& playState);

class InlineNowPlayingIndicator;

class InlineNowPlayingIndicatorCoordinating {
 public:
  using State = NowPlayingIndicatorState;
  virtual ~InlineNowPlayingIndicatorCoordinating() = default;
  virtual void inlineNowPlayingIndicatorWillChangeFrom(InlineNowPlayingIndicator& indicator, State from, State to) = 0;
  // What is laid out here moves together with the change.
  virtual void inlineNowPlayingIndicatorChangingFrom(InlineNowPlayingIndicator& indicator, State from, State to) = 0;
  virtual void inlineNowPlayingIndicatorDidChangeFrom(InlineNowPlayingIndicator& indicator, State from, State to,
                                                      bool superseded) = 0;  // a later change has begun already
};

class InlineNowPlayingIndicator : public Object, public PlaybackStatusViewProtocol {
 public:
  using State = NowPlayingIndicatorState;
  // The status view hears of every play state that arrives here. Both are held weakly.
  void init(Weak<InlineNowPlayingIndicatorCoordinating> coordinator, Weak<PlaybackStatusViewProtocol> statusView);
  const Ref<UIView>& view() const { return view_; }  // for the coordinator to place; the mark fills it
  State state() const { return state_; }
  const Ref<NowPlayingIndicatorInlineProtocol>& nowPlayingIndicator() const { return nowPlayingIndicator_; }
  void observePlayState(const std::optional<EpisodeStateIdentifier>& of);  // none: it can't play, so it is inactive
  void stopObserving() { observePlayState(std::nullopt); }

  void setInitialPlayState(const EpisodePlayState& state) override;
  void playStateDidChange(const EpisodePlayState& state) override;

 private:
  void transition(State from, State to);
  void makeIndicator();

  Ref<UIView> view_{};
  State state_ = State::inactive;
  Ref<NowPlayingIndicatorInlineProtocol> nowPlayingIndicator_{};  // from the first change on
  Ref<PlaybackStatusPresenter> observance_{};
  Weak<InlineNowPlayingIndicatorCoordinating> coordinator_{};
  Weak<PlaybackStatusViewProtocol> statusView_{};
};

}
