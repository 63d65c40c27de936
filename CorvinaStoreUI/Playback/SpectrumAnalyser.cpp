/*
 * Turns a block of samples into magnitudes by frequency: it windows them, pads them with zeros,
 * transforms them and scales the result. The constructor fixes all sizes.
 */
#include "CorvinaStoreUI/Playback/SpectrumAnalyser.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "Platform/Foundation/Object.h"
#include "Platform/Media/FourierTransform.h"

namespace CorvinaKit::CorvinaStoreUI {

SpectrumAnalyser::SpectrumAnalyser(int sampleRate, int refreshRate) {
  // Rounds down to a power of two: 48000 / 60 gives 800, log2 9.64, so a length of 512 and 256
  // values.
  const int log2Length = int(std::log2(std::ceil(double(sampleRate) / refreshRate)));
  const std::size_t length = std::size_t(1) << log2Length, count = length / 2;
  transform_ = FourierTransform::make(log2Length);
  if (!transform_) fatalError("Can't create FFT Setup.");
  padded_.resize(length);
  real_.resize(count);
  imaginary_.resize(count);
  // A Hann window, 0 at the start and 1 in the middle, which softens the block's edges.
  for (std::size_t i = 0; i < count; ++i)
    window_.push_back(float(0.5 * (1 - std::cos(2 * std::numbers::pi * double(i) / double(count)))));
}

// Defined here because unique_ptr needs the complete FourierTransform to delete it.
SpectrumAnalyser::~SpectrumAnalyser() = default;

std::vector<float> SpectrumAnalyser::spectrum(std::span<const float> samples) {
  const auto count = std::min(samples.size(), window_.size());
  // Clears what the last call left, so a shorter block is followed by zeros.
  std::ranges::fill(padded_, 0.f);
  for (std::size_t i = 0; i < count; ++i) padded_[i] = samples[i] * window_[i];
  transform_->forward(padded_, real_, imaginary_);
  std::vector<float> result(window_.size());
  for (std::size_t i = 0; i < result.size(); ++i)
    result[i] = std::hypot(real_[i], imaginary_[i]) * 2 / float(result.size());
  return result;
}

}
