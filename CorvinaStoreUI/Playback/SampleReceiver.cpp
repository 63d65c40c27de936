/*
 * Turns audio samples into spectra and passes them to its subscribers. A subscription to waveforms
 * raises the follower count and its cancellation lowers it; the count decides whether the audio
 * tap runs, and the tap's samples come back through didReceiveAudioSamples.
 */
#include "CorvinaStoreUI/Playback/SampleReceiver.h"

#include <utility>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "CorvinaStoreUI/Playback/SpectrumAnalyser.h"
#include "Platform/Foundation/Logger.h"

namespace CorvinaKit::CorvinaStoreUI {

Ref<SampleReceiver> SampleReceiver::shared() {
  // Allocated once and never deleted, so it outlives the static objects that are destroyed at
  // exit.
  static auto& shared = *new auto(make<SampleReceiver>());
  return shared;
}

void SampleReceiver::init() { spectra_ = make<Combine::PassthroughSubject<Spectrum>>(); }

Combine::AnyPublisher<SampleReceiver::Spectrum> SampleReceiver::waveforms() {
  return Combine::AnyPublisher<Spectrum>([self = strong(this)](Combine::Subscriber<Spectrum> subscriber) {
    // Attached before the count rises, so the subscriber is in place by the time the tap starts.
    auto subscription = self->spectra_->sink([subscriber](const Spectrum& each) { subscriber.receiveValue(each); });
    self->followersDidChange(1);
    return Combine::AnyCancellable([self, subscription]() mutable {
      subscription.cancel();
      self->followersDidChange(-1);
    });
  });
}

void SampleReceiver::followersDidChange(int by) {
  followers_ += by;
  Loggers::bouncyBarAsset().log(LogType::default_, "SampleReceiver continuation count %ld", followers_);
  if (!audioTap_) {
    // The analyser comes first, because didReceiveAudioSamples uses it unchecked once the tap
    // delivers.
    analyser_ = std::make_shared<SpectrumAnalyser>(sampleRate, refreshRate);
    audioTap_ = make<QVCProcessAudioTap>(refreshRate, weak(this));
  }
  audioTap_->setEnabled(followers_ > 0);
  if (followers_ > 0) {
    Loggers::bouncyBarAsset().log(LogType::default_, "SampleReceiver audio tap active");
    audioTap_->start();
  } else {
    Loggers::bouncyBarAsset().log(LogType::default_, "SampleReceiver audio tap inactive");
    audioTap_->stop();
  }
}

void SampleReceiver::didReceiveAudioSamples(std::span<const float> samples) {
  if (!samples.empty()) spectra_->send(analyser_->spectrum(samples));
}

}
