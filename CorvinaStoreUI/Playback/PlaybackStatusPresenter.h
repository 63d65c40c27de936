// Feeds the play state of one episode to one view.
#pragma once

#include <string>

#include "AppFamily/CorvinaFoundation/EpisodeStateMachine.h"
#include "AppFamily/CorvinaFoundation/EpisodeStates.h"
#include "AppFamily/CorvinaFoundation/EpisodeValues.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaStoreUI {

class PlaybackStatusViewProtocol {
 public:
  virtual ~PlaybackStatusViewProtocol() = default;
  virtual void setInitialPlayState(const EpisodePlayState& state) { playStateDidChange(state); }
  virtual void playStateDidChange(const EpisodePlayState& state) = 0;  // equal states count, too
};

class PlaybackStatusPresenter : public Object {
 public:
  using Controller = Ref<EpisodeStateController<EpisodePlayState>>;
  void init(const OrrinId& orrinId, const Controller& controller);  // of an episode in the store
  void init(const std::string& uuid, const Controller& controller);  // of one in the library
  Ref<PlaybackStatusViewProtocol> view() const { return view_.lock(); }
  void setView(Weak<PlaybackStatusViewProtocol> view);  // which gets the present state at once
  const EpisodePlayState& currentState() const { return stateMachine_->currentState(); }

 private:
  void follow(const EpisodeStateIdentifier& episode, const Controller& controller);

  Ref<EpisodeStateMachine<EpisodePlayState>> stateMachine_{};
  Weak<PlaybackStatusViewProtocol> view_{};
};

}
