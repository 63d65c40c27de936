/*
 * Plays a looping sound for the show of the current episode and keeps it in step with the sample
 * player. Each published item goes to follow, which sets the sound and starts or pauses it.
 * Notifications do the rest: the end of the sound starts it again, and another player that becomes
 * audible pauses the sample player.
 */
#include "Host/EpisodeSound.h"

#include "AppFamily/MercatorKit/Base/Support.h"
#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Media/AVPlayer.h"
#include "Platform/Media/AVPlayerItem.h"
#include "Platform/Media/AVURLAsset.h"

namespace Host {
namespace {

std::optional<URL> soundOf(const SampleEpisode& episode) {
  constexpr std::size_t digitsOfShow = 4;  // an episode's number begins with them
  // Number "1234567" leads to "sound/1234.ogg"; a number of fewer digits is taken whole.
  const auto show = episode.orrinId.stringValue.substr(0, digitsOfShow);
  return URL::parse(MCRConstants::PodcastStoreUrl + "sound/" + show + ".ogg");
}

}

void EpisodeSound::init(Ref<SamplePlayer> player) {
  player_ = std::move(player);
  sound_ = make<AVPlayer>();
  auto& center = NotificationCenter::defaultCenter();
  item_ = player_->item()->sink(weakly(this, &EpisodeSound::follow));
  end_ = center.publisher(AVPlayerItemDidPlayToEndTimeNotification)
             .sink(weakly(this, [](EpisodeSound& self, const Notification& notification) {
               // The notification comes for items of other players too, so only the current one
               // counts.
               if (notification.object == self.sound_->currentItem()) self.playAgain();
             }));
  others_ = center.publisher(AVPlayerDidBecomeAudibleNotification).sink(weakly(this, &EpisodeSound::makeRoom));
}

void EpisodeSound::follow(const std::optional<PlayingItem>& item) {
  const auto url = item ? soundOf(item->episode) : std::nullopt;
  // Replaced only if the address differs: another episode of the same show goes on without a new
  // start.
  if (url != std::exchange(url_, url))
    sound_->replaceCurrentItem(url ? make<AVPlayerItem>(make<AVURLAsset>(*url)) : nullptr);
  const bool isPlaying = sound_->rate()->value() > 0, shouldPlay = item && !item->isPaused;
  if (isPlaying != shouldPlay) shouldPlay ? sound_->play() : sound_->pause();
}

void EpisodeSound::playAgain() {
  sound_->seek({});
  sound_->play();
}

void EpisodeSound::makeRoom(const Notification& notification) {
  // The own sound is announced as well and must not pause its episode.
  if (notification.object != sound_) player_->pause();
}

}
