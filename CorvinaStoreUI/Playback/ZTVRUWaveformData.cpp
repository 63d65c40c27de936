/*
 * Turns a sound spectrum into a few bar heights between 0 and 1. A spectrum goes through bandSums,
 * which adds its bins up by frequency band, and then through the free function amplitude, which
 * shapes each sum with the settings. The two shared objects are made on first use and never
 * destroyed, so they stay valid while the program shuts down.
 */
#include "CorvinaStoreUI/Playback/ZTVRUWaveformData.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Bands = std::array<float, ZTVRUWaveformData::amplitudeCount>;

// The bin that crosses the upper end of a band counts less, by the width of that band.
Bands bandSums(std::span<const float> samples, float sampleRate, const std::vector<double>& stops) {
  // With the default stops, 1024 samples at 44100 Hz give bins about 21.5 Hz apart. Bins 1 to 3
  // lie within 20 to 81 Hz and count fully in band 0. Bin 4, at about 86 Hz, moves on to band 1
  // but is divided by 61, the width of the band it leaves.
  Bands sums{};
  if (samples.empty() || stops.size() < 2) return sums;
  const auto binWidth = sampleRate / float(2 * samples.size());
  const auto lastBand = stops.size() - 2;
  std::size_t band = 0;
  for (std::size_t i = 0; i < samples.size(); i++) {
    const auto frequency = binWidth * float(i), low = float(stops[band]), high = float(stops[band + 1]);
    auto part = samples[i];
    // A bin below the first stop or above the last one lands here too: it stays in the first or
    // last band, divided by that band's width.
    if (!(low <= frequency && frequency <= high)) {
      while (band < lastBand && frequency >= float(stops[band + 1])) band++;
      part /= high - low;
    }
    // More stops than there are amplitudes make further bands, whose bins are dropped; fewer stops
    // leave the last sums at 0.
    if (band < sums.size()) sums[band] += part;
  }
  return sums;
}

// Quiet bands are lifted, very loud ones fall to nothing.
float amplitude(float sum, std::size_t band, const ZTVRUWaveformSettings& settings) {
  // With the default settings a sum of 1 in band 0 gives a value of about 0.815, an adjustment of
  // about 0.83 and so a result of about 0.68.
  const auto value = float(std::pow(double(sum * settings.amplitudeGain), double(settings.exponentialGain)));
  const double x = (1 + float(band) * settings.frequencyExponent) * value;
  double adjustment = 0;
  // Evaluates the polynomial from its highest coefficient down and reads at most five. Without
  // coefficients the adjustment stays 0, and so does the result.
  for (std::size_t i = std::min<std::size_t>(settings.adjustmentCoefficients.size(), 5); i-- > 0;)
    adjustment = std::fma(adjustment, x, settings.adjustmentCoefficients[i]);
  return std::fmax(std::fmin(value * float(adjustment), 1.0f), 0.0f);  // no number counts as 1
}

}

Ref<ZTVRUWaveformSettings> ZTVRUWaveformSettings::currentSettings() {
  static auto& shared = *new auto(make<ZTVRUWaveformSettings>());
  return shared;
}

Ref<ZTVRUWaveformData> ZTVRUWaveformData::zero() {
  static auto& shared = *new auto(make<ZTVRUWaveformData>(std::vector<float>(amplitudeCount)));
  return shared;
}

void ZTVRUWaveformData::init(std::vector<float> amplitudes) { amplitudes_ = std::move(amplitudes); }

// Appends to amplitudes_, so it relies on the object being newly made.
void ZTVRUWaveformData::init(std::span<const float> fftSamples, float sampleRate,
                             const ZTVRUWaveformSettings& settings) {
  const auto sums = bandSums(fftSamples, sampleRate, settings.stops);
  // The free function has to be qualified, because the member of the same name hides it here.
  for (std::size_t band = 0; band < sums.size(); band++)
    amplitudes_.push_back(CorvinaStoreUI::amplitude(sums[band], band, settings));
}

float ZTVRUWaveformData::maxAbsoluteDifferenceFrom(const Ref<ZTVRUWaveformData>& other) const {
  if (!other) return 1;
  float difference = 0;
  // Reads through the accessor, so an amplitude that one side lacks counts as 0.
  for (std::size_t i = 0; i < amplitudeCount; i++)
    difference = std::max(difference, std::abs(amplitude(i) - other->amplitude(i)));
  return difference;
}

}
