// All sound of the process: adds up what plays, for the sound server and for those who show it.
#pragma once

#include <memory>
#include <mutex>
#include <span>
#include <vector>

#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class MediaReader;
class SoundServer;

class AudioMixer {
 public:
  static AudioMixer& shared();
  void play(const Ref<MediaReader>& sound);  // for as long as the reader lives
  void stop(const Ref<MediaReader>& sound);
  std::vector<float> justHeard(std::size_t sampleCount) const;  // in mono, 48000 samples a second
  void setVolume(float volume);
  void mix(std::span<float> samples, double latency);  // the next ones for the server, heard after `latency` seconds

 private:
  struct Playing {
    Weak<MediaReader> sound{};
    double next = 0;  // the place in the sound that follows what was mixed, in samples
    double drift = 0;  // of the sound behind the clock, in seconds, as it has been for a while
    bool isCorrected = false;
  };
  static void mix(std::span<float> samples, Playing& playing, const MediaReader& sound, double position);
  AudioMixer() = default;
  SoundServer* server();  // null under a clock that is turned by hand

  mutable std::mutex mutex_;  // for what plays; never held while the server is called
  std::vector<Playing> playing_;
  std::unique_ptr<SoundServer> server_;
};

}
