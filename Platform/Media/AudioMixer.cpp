#include "Platform/Media/AudioMixer.h"

#include <algorithm>
#include <cmath>

#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Media/AVAudioSession.h"
#include "Platform/Media/MediaReader.h"
#include "Platform/Media/SoundServer.h"

namespace CorvinaKit {

// Seconds between clock and sound. Sound cards run a little faster or slower than the clock: nobody hears a single
// sample more or less in a piece.
constexpr double slightDrift = 0.003, longestDrift = 0.04;

AudioMixer& AudioMixer::shared() {
  static auto& shared = *new AudioMixer;
  return shared;
}

SoundServer* AudioMixer::server() {
  if (RunLoop::main().isTurnedByHand()) return nullptr;
  if (!server_) {
    server_ = std::make_unique<SoundServer>(
        Bundle::main()->displayName().value_or("Sound"),
        [this](std::span<float> samples, double latency) { mix(samples, latency); },
        SoundServer::Listener{
            .volumeDidChange = [](float volume) { AVAudioSession::sharedInstance().outputVolumeDidChange(volume); },
            .isMissing = [] { AVAudioSession::sharedInstance().outputIsMissing(); }});
  }
  return server_.get();
}

void AudioMixer::play(const Ref<MediaReader>& sound) {
  {
    std::lock_guard lock(mutex_);
    const bool isKnown = std::ranges::any_of(playing_, [&](const auto& each) { return each.sound.lock() == sound; });
    if (!isKnown) playing_.push_back({sound});
  }
  if (auto* server = this->server()) server->play();
}

void AudioMixer::stop(const Ref<MediaReader>& sound) {
  {
    std::lock_guard lock(mutex_);
    const auto stopped =
        std::erase_if(playing_, [&](const auto& each) { return each.sound.expired() || each.sound.lock() == sound; });
    if (stopped == 0 || !playing_.empty()) return;
  }
  if (server_) server_->pause();
}

void AudioMixer::mix(std::span<float> samples, double latency) {
  std::ranges::fill(samples, 0.0F);
  const double heardAt = RunLoop::main().now() + latency;
  std::lock_guard lock(mutex_);
  for (auto& each : playing_) {
    const auto sound = each.sound.lock();
    const double position = sound ? sound->positionAt(heardAt) : std::nan("");
    if (std::isnan(position)) continue;
    const double drift = position - each.next;
    if (std::abs(drift) > longestDrift) {
      each.next = position;
    } else if (std::abs(drift) > slightDrift) {
      each.next += std::copysign(1.0 / MediaFile::sampleRate, drift);
    }
    sound->addSound(samples, each.next);
    each.next += double(samples.size() / 2) / MediaFile::sampleRate;
  }
  for (auto& sample : samples) sample = std::clamp(sample, -1.0F, 1.0F);
}

std::vector<float> AudioMixer::justHeard(std::size_t sampleCount) const {
  std::vector<float> stereo(sampleCount * 2), mono(sampleCount);
  const double since = RunLoop::main().now() - double(sampleCount) / MediaFile::sampleRate;
  std::lock_guard lock(mutex_);
  for (const auto& each : playing_) {
    const auto sound = each.sound.lock();
    const double position = sound ? sound->positionAt(since) : std::nan("");
    if (!std::isnan(position)) sound->addSound(stereo, position);
  }
  for (std::size_t i = 0; i < sampleCount; ++i)
    mono[i] = std::clamp((stereo[2 * i] + stereo[2 * i + 1]) / 2, -1.0F, 1.0F);
  return mono;
}

void AudioMixer::setVolume(float volume) {
  if (auto* server = this->server()) server->setVolume(volume);
}

}
