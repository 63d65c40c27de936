// Feeds the play state of one episode to one view.
#pragma once

#include <optional>

#include "AppFamily/CorvinaFoundation/EpisodeStateMachine.h"
#include "AppFamily/CorvinaFoundation/EpisodeStates.h"
#include "AppFamily/CorvinaFoundation/EpisodeValues.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::CorvinaStoreUI {

class PlaybackStatusViewProtocol {
 public:
  virtual ~PlaybackStatusViewProtocol() = default;
  virtual void setInitialPlayState(const EpisodePlayState& state) { playStateDidChange(state); }
  virtual void playStateDidChange(const EpisodePlayState& state) = 0;  // equal states count, too
};

class PlaybackStatusPresenter : public Object {
 public:
  using Controller = Ref<EpisodeStateController<EpisodePlayState>>;
  void init(const EpisodeStateIdentifier& episode, const Controller& controller);
  Ref<PlaybackStatusViewProtocol> view() const { return view_.lock(); }
  void setView(Weak<PlaybackStatusViewProtocol> view);  // which gets the present state at once
  const EpisodePlayState& currentState() const { return stateMachine_->currentState(); }

 private:
  Ref<EpisodeStateMachine<EpisodePlayState>> stateMachine_{};
  Weak<PlaybackStatusViewProtocol> view_{};
};

// The view follows the episode as long as it keeps the answer, and gets the present state at once. None without an
// identifier, or before the app has started: the view has no state to show then.
Ref<PlaybackStatusPresenter> followPlayState(const std::optional<EpisodeStateIdentifier>& episode,
                                             Weak<PlaybackStatusViewProtocol> view);

}
