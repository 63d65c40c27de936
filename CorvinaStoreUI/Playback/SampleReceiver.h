// What the listener hears, as spectra: the tap on the sound runs only while somebody follows them.
#pragma once

#include <span>
#include <vector>

#include "AppFamily/Names.h"
#include "AppFamily/Services/QVCProcessAudioTap.h"
#include "Platform/Foundation/Combine/Subjects.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::CorvinaStoreUI {

class SpectrumAnalyser;

class SampleReceiver : public Object, public QVCProcessAudioTapDelegate {
 public:
  using Spectrum = std::vector<float>;  // amplitudes; element k is that of k * sampleRate / 2048 Hz
  static constexpr int sampleRate = 48000, refreshRate = 15;
  static Ref<SampleReceiver> shared();
  void init();
  Combine::AnyPublisher<Spectrum> waveforms();  // as long as it is subscribed to
  void didReceiveAudioSamples(std::span<const float> samples) override;

 private:
  void followersDidChange(int by);

  Ref<Combine::PassthroughSubject<Spectrum>> spectra_;
  std::shared_ptr<SpectrumAnalyser> analyser_;
  Ref<QVCProcessAudioTap> audioTap_;  // made for the first one who listens
  int followers_ = 0;
};

}
