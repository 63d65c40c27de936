// Plays what the server has for an episode, and tells all buttons how far it is.
#pragma once

#include <AppFamily/MercatorKit/Actions/PlayActions.h>
#include <AppFamily/MercatorKit/Models/EpisodeOffer.h>
#include <AppFamily/MercatorKit/Models/Lockups.h>
#include <AppFamily/MercatorKit/Models/ShowOffer.h>
#include <Platform/Media/AVPlayer.h>
#include <Platform/Media/AVPlayerItem.h>
#include <Platform/Media/AVURLAsset.h>

#include "Library.h"

class Player : public RecordingEpisodeController {
 public:
  void init(std::string server, Ref<Library> library) {
    RecordingEpisodeController::init(library->episodePlayStateController());
    server_ = std::move(server);
    library_ = std::move(library);
    position_ = sound_->addPeriodicTimeObserver({1}, [this](CMTime) { tell(); });
    rate_ = sound_->rate()->sink([this](float) { tell(); });
  }
  void playOffer(Ref<EpisodeOffer> episode, Any) override {
    const auto show = episode->showOffer();
    const auto url = show ? URL::parse(server_ + "/sound/" + show->orrinId().stringValue + ".ogg") : std::nullopt;
    if (!url) return;
    sound_->pause();  // the episode that plays now stays begun
    episode_ = std::move(episode);
    sound_->replaceCurrentItem(make<AVPlayerItem>(make<AVURLAsset>(*url)));
    sound_->play();
  }
  void resume() override { sound_->play(); }
  void pause() override { sound_->pause(); }

  // All menus of an item: behind its "…", of a long press and of the right mouse button.
  std::vector<Ref<UIMenuElement>> menuElements(Model item, const PresentationSource&,
                                               const InteractionContext&) override {
    const auto lockup = as<LegacyLockup>(item);
    if (!lockup || as<LegacyChannelLockup>(item)) return {};
    if (!as<LegacyEpisodeLockup>(item)) return {library_->menuOf(lockup->orrinId())};
    const auto play = as<PlayAction>(lockup->playAction());
    if (!play) return {};
    return {make<UIAction>("Play from the Beginning", [=, this](UIAction&) { playOffer(play->episodeOffer(), {}); })};
  }

 private:
  void tell() {
    if (!episode_) return;
    const EpisodePlayState::Current state{.position = sound_->currentItem()->currentTime().seconds(),
                                          .duration = episode_->duration().value_or(0),
                                          .isPaused = sound_->rate()->value() == 0};
    episodePlayStateController()->stateMachine(episode_->orrinId())->transition({state});
  }

  std::string server_;
  Ref<Library> library_;
  Ref<EpisodeOffer> episode_;
  Ref<AVPlayer> sound_ = make<AVPlayer>();
  Combine::AnyCancellable position_, rate_;
};
