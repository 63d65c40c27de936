#include "CorvinaStoreUI/Playback/PlaybackStatusPresenter.h"

#include <utility>

namespace CorvinaStoreUI {

void PlaybackStatusPresenter::init(const OrrinId& orrinId, const Controller& controller) {
  follow(orrinId, controller);
}
void PlaybackStatusPresenter::init(const std::string& uuid, const Controller& controller) { follow(uuid, controller); }

void PlaybackStatusPresenter::follow(const EpisodeStateIdentifier& episode, const Controller& controller) {
  stateMachine_ = controller->stateMachine(episode);
  stateMachine_->addStateTransitionObserver(weak<Object>(this), weakly(this, [](PlaybackStatusPresenter& presenter) {
                                              if (const auto view = presenter.view())
                                                view->playStateDidChange(presenter.currentState());
                                            }));
}

void PlaybackStatusPresenter::setView(Weak<PlaybackStatusViewProtocol> view) {
  view_ = std::move(view);
  if (const auto attached = this->view()) attached->setInitialPlayState(currentState());
}

}
