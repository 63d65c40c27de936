/*
 * Shows the download state of one episode on a button and turns taps into library calls or a
 * removal menu. init finds the identifier and observes its state machine; state() reduces what the
 * machine holds to a few kinds, which go to the view and delegate and decide what a tap does. A
 * tap doesn't change the state itself: the button follows when the machine reports back.
 */
#include "AppFamily/MercatorKit/Buttons/DownloadButtonPresenter.h"

#include <string>
#include <variant>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Services/LibraryServices.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controls/MenuPresenter.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::MercatorKit {

void DownloadButtonPresenter::init(Data data, Ref<BaseObjectGraph> graph) {
  identifier_ = match<std::optional<EpisodeStateIdentifier>>(
      data, [](const std::string& uuid) { return uuid; },
      [](const Ref<LegacyEpisodeLockup>& episode) { return episodeStateIdentifier(*episode); });
  library_ = graph->inject<LibraryActionControllerProtocol>();
  // Without an identifier machine_ stays null, so state() gives notDownloaded with a fraction of
  // 0.
  if (!identifier_) return;
  machine_ = graph->inject<EpisodeStateController<EpisodeDownloadState>>()->stateMachine(*identifier_);
  machine_->addStateTransitionObserver(weak(this), weakly(this, &DownloadButtonPresenter::stateDidChange));
}

void DownloadButtonPresenter::setDelegate(Weak<DownloadButtonPresenterDelegate> delegate) {
  delegate_ = std::move(delegate);
  if (const auto present = delegate_.lock()) present->didWireView(*this, state());
}

void DownloadButtonPresenter::setView(Weak<DownloadButtonView> view) {
  view_ = std::move(view);
  if (const auto present = view_.lock()) present->update(state());
}

void DownloadButtonPresenter::stateDidChange() {
  if (const auto view = view_.lock()) view->update(state());
  if (const auto delegate = delegate_.lock()) delegate->stateDidChange(*this, state());
}

DownloadButtonState DownloadButtonPresenter::state() const {
  using Kind = State::Kind;
  if (!machine_) return {};
  return match<State>(
      machine_->currentState().value,
      [](const EpisodeDownloadState::Downloading& running) {
        return running.isIndeterminate ? State{Kind::waiting} : State{Kind::running, running.fraction};
      },
      [](const EpisodeDownloadState::Downloaded&) { return State{Kind::downloaded}; },
      [](const auto&) { return State{Kind::notDownloaded}; });
}

void DownloadButtonPresenter::tap() {
  if (!identifier_) return;
  switch (state().kind) {
    case State::Kind::notDownloaded: {
      // Downloadable carries the name of the episode to fetch; in other states the described
      // identifier is used.
      const auto* known = std::get_if<EpisodeDownloadState::Downloadable>(&machine_->currentState().value);
      library_->download(known ? known->episode : describe(*identifier_), true);
      break;
    }
    case State::Kind::running:
    case State::Kind::waiting:
      library_->cancelDownload(*identifier_);
      break;
    case State::Kind::downloaded:
      // The menu is anchored to a UIView, so a view that is gone or of another type gets none.
      if (const auto view = as<UIView>(view_.lock())) offerRemoval(view);
      break;
  }
}

// Dereferences identifier_ without a check, so it may be called only where one is known to exist,
// as in tap.
void DownloadButtonPresenter::offerRemoval(const Ref<UIView>& at) const {
  // The handler copies the library reference and the episode, so it still works if the presenter
  // goes while the menu is open.
  const auto removal = make<UIAction>(
      localizedString("REMOVE_DOWNLOAD"), UIImage::systemNamed("trash"),
      [library = library_, episode = *identifier_](const UIAction&) { library->removeDownload(episode); });
  removal->setDestructive(true);
  MenuPresenter::shared().open(make<UIMenu>("", std::vector<Ref<UIMenuElement>>{removal}), at, at->bounds(), at);
}

}
