/*
 * Connects one episode's state machine to one view. Setting the view delivers the present state,
 * and later transitions reach it through an observer. The state machine must be set by init()
 * before a view is attached, because setView() reads the current state.
 */
#include "CorvinaStoreUI/Playback/PlaybackStatusPresenter.h"

#include <utility>

#include "AppFamily/MercatorKit/Services/LibraryServices.h"
#include "CorvinaStoreUI/Primitives/AppServices.h"

namespace CorvinaKit::CorvinaStoreUI {

void PlaybackStatusPresenter::init(const EpisodeStateIdentifier& episode, const Controller& controller) {
  stateMachine_ = controller->stateMachine(episode);
  // Both the presenter and its view are held weakly, so observing keeps neither alive.
  stateMachine_->addStateTransitionObserver(weak<Object>(this), weakly(this, [](PlaybackStatusPresenter& presenter) {
                                              if (const auto view = presenter.view())
                                                view->playStateDidChange(presenter.currentState());
                                            }));
}

void PlaybackStatusPresenter::setView(Weak<PlaybackStatusViewProtocol> view) {
  view_ = std::move(view);
  // Runs before setView() returns, so the view must be ready for a state by then.
  if (const auto attached = this->view()) attached->setInitialPlayState(currentState());
}

Ref<PlaybackStatusPresenter> followPlayState(const std::optional<EpisodeStateIdentifier>& episode,
                                             Weak<PlaybackStatusViewProtocol> view) {
  const auto* app = AppServices::shared();
  if (!episode || !app) return nullptr;
  auto presenter = make<PlaybackStatusPresenter>(*episode, app->libraryDataProvider->episodePlayStateController());
  presenter->setView(std::move(view));
  return presenter;
}

}
