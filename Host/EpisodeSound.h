// What is heard while an episode plays. The catalogue holds no real episodes: each show speaks for itself, again and
// again.
#pragma once

#include <optional>

#include "Host/Names.h"
#include "Host/SamplePlayer.h"
#include "Platform/Foundation/Combine/AnyCancellable.h"
#include "Platform/Foundation/URL.h"

namespace CorvinaKit {
class AVPlayer;
struct Notification;
}

namespace Host {

class EpisodeSound : public Object {
 public:
  void init(Ref<SamplePlayer> player);
  const Ref<AVPlayer>& sound() const { return sound_; }

 private:
  void follow(const std::optional<PlayingItem>& item);
  void playAgain();
  void makeRoom(const Notification& notification);  // for another player that is heard

  Ref<SamplePlayer> player_;
  Ref<AVPlayer> sound_;
  std::optional<URL> url_;
  Combine::AnyCancellable item_, end_, others_;
};

}
