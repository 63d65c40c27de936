// What the bouncing bars draw of the sound: a few amplitudes, made from a spectrum.
#pragma once

#include <optional>
#include <span>
#include <vector>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::CorvinaStoreUI {

class ZTVRUWaveformSettings : public Object {  // to tune by; a host may change them while the bars move
 public:
  static Ref<ZTVRUWaveformSettings> currentSettings();  // shared

  float amplitudeGain = 0.6f, exponentialGain = 0.4f, frequencyExponent = -0.15f;
  float samplingRefreshRate = 20, animationDuration = 0.325f, springDamping = 0.8f;
  float pausedAnimationDuration = 1, pausedSpringDamping = 1, xScaleMultiplier = 0.66f;
  int maximumFramerate = 48, minimumFramerate = 5;
  float framerateThreshold = 0.25f;
  float artworkBlur = 6, artworkSaturation = 1.25f, minArtworkLuminance = 0.4f, maxArtworkLuminance = 0.5f, opacity = 1;
  std::vector<double> stops{20, 81, 170, 527, 1500, 4500, 10000};  // Hz, ascending: between two lies a band
  std::vector<double> adjustmentCoefficients{0, 3.840823, -8.182433, 7.772333, -2.430722};  // of a polynomial
};

class ZTVRUWaveformData : public Object {
 public:
  static constexpr int amplitudeCount = 6;
  static Ref<ZTVRUWaveformData> zero();  // shared
  void init(std::vector<float> amplitudes);
  void init(std::span<const float> fftSamples, float sampleRate, const ZTVRUWaveformSettings& settings);
  const std::vector<float>& amplitudes() const { return amplitudes_; }
  float amplitude(std::size_t at) const { return at < amplitudes_.size() ? amplitudes_[at] : 0; }
  float maxAbsoluteDifferenceFrom(const Ref<ZTVRUWaveformData>& other) const;  // 1 from none

 private:
  std::vector<float> amplitudes_{};
};

}
