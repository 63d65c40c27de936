// The way to the desktop's sound server. Where there is none nothing is heard, and nobody waits for it.
#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>

namespace CorvinaKit {

class SoundServer {
 public:
  // Fills in left, right, left, …, to be heard after `latency` seconds. Runs on a thread of the server's.
  using Mix = std::function<void(std::span<float> samples, double latency)>;
  struct Listener {  // on the run loop
    std::function<void(float volume)> volumeDidChange{};
    std::function<void()> isMissing{};  // once, until there is one
  };
  SoundServer(const std::string& name, Mix mix, Listener listener);
  ~SoundServer();
  void play();  // looks for the server again if it is gone
  void pause();
  void setVolume(float volume);  // of this program alone

 private:
  struct Connection;
  std::unique_ptr<Connection> connection_;
};

}
