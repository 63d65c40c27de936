/*
 * Mixes the sound of all playing readers into one stereo stream and keeps each near the clock.
 * play and stop keep the list and start or pause the server, which asks mix for the next samples.
 * For each reader, mix compares the place due when the samples are heard with the place where the
 * last block ended. It then goes on from there, plays a little faster or slower, or jumps.
 */
#include "Platform/Media/AudioMixer.h"

#include <algorithm>
#include <cmath>

#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Media/AVAudioSession.h"
#include "Platform/Media/MediaReader.h"
#include "Platform/Media/SoundServer.h"

namespace CorvinaKit {

// In seconds. Sound cards run a little faster or slower than the clock, and servers only guess how late a sound is,
// most of all when it begins. Nobody notices as long as both are nearly together; what counts is how far apart they
// have been for a while. Then the sound plays so little faster or slower that nobody hears it, until they are together
// again.
constexpr double unnoticedDrift = 0.025, correctedDrift = 0.001, longestDrift = 0.04;
// A drift of 2 ms over 2 seconds asks for a change of speed of 0.001; from 4 ms on, greatestChange
// limits it.
constexpr double timeToBelieve = 1, timeToCorrect = 2;
constexpr double greatestChange = 0.002;  // of the speed

// A curve through the samples around each place.
static void stretch(std::span<const float> stereo, double start, double speed, std::span<float> to) {
  for (std::size_t i = 0; i < to.size() / 2; ++i) {
    const double at = start + double(i) * speed;
    const auto whole = std::size_t(at);
    const auto part = float(at - double(whole));
    for (const std::size_t channel : {0, 1}) {
      // Reads from one sample before the place to two after it, so `start` must be at least 1 and
      // the input must reach far enough.
      const auto* near = &stereo[(whole - 1) * 2 + channel];
      const float before = near[0], from = near[2], until = near[4], after = near[6];
      const float slopeFrom = (until - before) / 2, slopeUntil = (after - from) / 2, rise = until - from;
      const float bend = 3 * rise - 2 * slopeFrom - slopeUntil, turn = slopeFrom + slopeUntil - 2 * rise;
      // The curve meets `from` at part 0 and `until` at part 1, with slopes shared by neighbouring
      // pieces, so the joins don't click. It is added, as other sounds may be in there already.
      to[2 * i + channel] += from + part * (slopeFrom + part * (bend + part * turn));
    }
  }
}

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
    // A sound listed twice would be heard twice as loud.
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
    // The server pauses only when this call took away the last sound.
    if (stopped == 0 || !playing_.empty()) return;
  }
  // Uses the member, not server(), so that stopping never starts a server.
  if (server_) server_->pause();
}

void AudioMixer::mix(std::span<float> samples, double latency) {
  std::ranges::fill(samples, 0.0F);
  const double heardAt = RunLoop::main().now() + latency;
  std::lock_guard lock(mutex_);
  for (auto& each : playing_) {
    const auto sound = each.sound.lock();
    // NaN stands for nothing to hear at that time, as with a reader that is gone.
    const double position = sound ? sound->positionAt(heardAt) : std::nan("");
    if (!std::isnan(position)) mix(samples, each, *sound, position);
  }
  // Cut only after all are added: 0.8 + 0.7 - 0.6 stays 0.9.
  for (auto& sample : samples) sample = std::clamp(sample, -1.0F, 1.0F);
}

void AudioMixer::mix(std::span<float> samples, Playing& playing, const MediaReader& sound, double position) {
  constexpr double rate = MediaFile::sampleRate;
  const auto count = double(samples.size() / 2);
  auto& [_, next, drift, isCorrected] = playing;
  const double present = position - next / rate;
  // With `next` at 96000, which is 2 s, a position of 2.05 s is 50 ms ahead: too far to catch up
  // unheard, so it jumps to 98400.
  if (std::abs(present) > longestDrift) {
    next = std::round(position * rate);
    drift = 0;
    isCorrected = false;
  }
  // A running average: a block of 480 samples lasts 0.01 s and moves it by a hundredth of the
  // difference, so a single bad guess of the latency hardly counts.
  drift += (position - next / rate - drift) * std::min(count / rate / timeToBelieve, 1.0);
  // Correction begins above 25 ms but ends below 1 ms, so it doesn't switch on and off around one
  // limit.
  if (std::abs(drift) > unnoticedDrift) isCorrected = true;
  if (!isCorrected) {
    sound.addSound(samples, next / rate);
    next += count;
    return;
  }
  double speed = 1 + std::clamp(drift / timeToCorrect, -greatestChange, greatestChange);
  if (std::abs(drift) < correctedDrift) {  // what follows begins with a whole sample
    // From 1000.3, 480 samples at a speed of 1.0004 would end at 1480.492; the speed becomes 479.7
    // / 480 to end at 1480.
    speed = (std::round(next + count * speed) - next) / count;
    isCorrected = false;
  }
  constexpr int around = 5;
  // One sample early, for the curve looks back: 1000.3 gives 999 and a start of 1.3. The five
  // extra samples cover this and the two it looks ahead.
  const double first = std::floor(next) - 1;
  std::vector<float> unchanged((std::size_t(count * speed) + around) * 2);
  sound.addSound(unchanged, first / rate);
  stretch(unchanged, next - first, speed, samples);
  next += count * speed;
}

std::vector<float> AudioMixer::justHeard(std::size_t sampleCount) const {
  std::vector<float> stereo(sampleCount * 2), mono(sampleCount);
  // 4800 samples begin 0.1 s ago. The places and drifts of what plays are left untouched, so
  // showing the sound doesn't disturb it.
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
