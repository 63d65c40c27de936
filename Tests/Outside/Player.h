// Plays what the server has for an episode, and tells all buttons how far it is.
#pragma once

#include <AppFamily/CorvinaUI/Layout.h>
#include <AppFamily/MercatorKit/Actions/PlayActions.h>
#include <AppFamily/MercatorKit/Models/EpisodeOffer.h>
#include <AppFamily/MercatorKit/Models/Lockups.h>
#include <AppFamily/MercatorKit/Models/ShowOffer.h>
#include <Platform/Media/AVPlayer.h>
#include <Platform/Media/AVPlayerItem.h>
#include <Platform/Media/AVURLAsset.h>
#include <Platform/UIKit/Controllers/UIAlertController.h>

#include "Library.h"

namespace Podcasts {

// Turns an episode's offer into an address on the server, gives it to the one AVPlayer and reports
// back to the library's play states. Playing an offer, resuming after an error and the menu's
// action all go through start(), which turns subscribers' episodes away before it touches what is
// playing. From then on the player's time and rate lead to didMove(), and the current item's
// status to didLoadOrFail(). init() has to come first, since start() needs the server and the
// library.
class Player : public RecordingEpisodeController {
 public:
  void init(std::string server, Ref<Library> library) {
    RecordingEpisodeController::init(library->episodePlayStateController());
    server_ = std::move(server);
    library_ = std::move(library);
    position_ = sound_->addPeriodicTimeObserver({1}, [this](CMTime) { didMove(); });
    rate_ = sound_->rate()->sink([this](float) { didMove(); });
    departure_ = ACAccountStore::departures().sink([this](const auto&) { pause(); });  // of the listener
  }
  void playOffer(Ref<EpisodeOffer> episode, Any) override { start(episode, beginning(episode->orrinId())); }
  // An item that has failed can't play any more, so the episode gets a new one. Otherwise the
  // current item goes on where it stands.
  void resume() override { sound_->error() ? start(episode_, beginning(episode_->orrinId())) : playSound(); }
  void pause() override {
    // This ends the subscription, so a failure that arrives later shows no alert; playSound()
    // subscribes again.
    status_ = {};  // whoever has paused isn't waiting for it
    sound_->pause();
  }

  // All menus of an item: behind its "…", of a long press and of the right mouse button.
  std::vector<Ref<UIMenuElement>> menuElements(Model item, const PresentationSource&,
                                               const InteractionContext&) override {
    const auto lockup = as<LegacyLockup>(item);
    if (!lockup || as<LegacyChannelLockup>(item)) return {};
    if (!as<LegacyEpisodeLockup>(item)) return library_->menuOf(lockup->orrinId());
    const auto episode = episodeOfferIn(lockup->playAction());
    if (!episode) return {};
    return {make<UIAction>("Play from the Beginning", [=, this](UIAction&) { start(episode, 0); })};
  }

 private:
  void start(Ref<EpisodeOffer> episode, double position) {
    if (library_->isForSubscribers(episode->orrinId())) return refuse("Only subscribers may hear it.");
    const auto show = episode->showOffer();
    // Show 7 gives sound/7.ogg right behind the server's address, which therefore has to end with
    // a slash.
    const auto url = URL::parse(server_ + "sound/" + (show ? show->orrinId().stringValue : "") + ".ogg");
    if (!url) return;
    episode_ = std::move(episode);
    const auto item = make<AVPlayerItem>(make<AVURLAsset>(*url));
    // Counted in thousandths, so 12.5 seconds become 12500. The item is moved there before it
    // becomes the current one.
    item->seek(CMTime::fromSeconds(position, 1000));
    sound_->replaceCurrentItem(item);
    playSound();
  }
  void playSound() {
    const auto item = sound_->currentItem();
    if (item) status_ = item->status()->sink([this](int) { didLoadOrFail(); });
    sound_->play();
  }
  void didLoadOrFail() {
    const auto error = sound_->error();
    if (!error) return;
    sound_->pause();  // the next Play tries again
    refuse(*error);
  }
  static void refuse(const std::string& why) {
    const auto alert = make<UIAlertController>("This episode can’t be played", why, UIAlertControllerStyle::alert);
    alert->addAction(make<UIAlertAction>("OK", UIAlertActionStyle::default_));
    if (const auto page = topViewController()) page->present(alert, true);
  }
  void didMove() {
    if (!episode_) return;
    const auto sound = sound_->currentItem();
    const auto length = sound->duration().seconds();  // no number until it has loaded
    // NaN isn't greater than 0, so until the sound has loaded the offer's duration is told, or 0
    // when it has none.
    tell(episode_->orrinId(), {.position = sound->currentTime().seconds(),
                               .duration = length > 0 ? length : episode_->duration().value_or(0),
                               .isPaused = sound_->rate()->value() == 0});
  }

  std::string server_;
  Ref<Library> library_;
  Ref<EpisodeOffer> episode_;
  Ref<AVPlayer> sound_ = make<AVPlayer>();
  Combine::AnyCancellable position_, rate_, status_, departure_;
};

}
