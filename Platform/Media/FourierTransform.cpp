/*
 * Computes the frequencies of real samples with kissfft. make prepares the plan and the buffers
 * once and forward uses them again for each block, so two threads must not share one object at a
 * time.
 */
#include "Platform/Media/FourierTransform.h"

#include <kissfft/kiss_fftr.h>

#include <algorithm>
#include <utility>
#include <vector>

namespace CorvinaKit {

struct FourierTransform::State {
  std::unique_ptr<kiss_fftr_state, void (*)(void*)> plan;
  std::vector<float> samples;
  std::vector<kiss_fft_cpx> coefficients;
};

FourierTransform::FourierTransform(std::unique_ptr<State> state) : state_(std::move(state)) {}

FourierTransform::~FourierTransform() = default;

std::unique_ptr<FourierTransform> FourierTransform::make(int log2Length) {
  // The real transform needs an even length, so 2 is the shortest.
  if (log2Length < 1 || log2Length > 24) return nullptr;
  const int length = 1 << log2Length;
  std::unique_ptr<kiss_fftr_state, void (*)(void*)> plan(kiss_fftr_alloc(length, 0, nullptr, nullptr), kiss_fft_free);
  if (!plan) return nullptr;
  return std::unique_ptr<FourierTransform>(new FourierTransform(std::make_unique<State>(
      State{std::move(plan), std::vector<float>(length), std::vector<kiss_fft_cpx>(length / 2 + 1)})));
}

void FourierTransform::forward(std::span<const float> samples, std::span<float> real, std::span<float> imaginary) {
  auto& [plan, input, output] = *state_;
  const auto count = std::min(samples.size(), input.size());  // missing samples are silence
  std::ranges::fill(std::ranges::copy(samples.first(count), input.begin()).out, input.end(), 0.0F);
  kiss_fftr(plan.get(), input.data(), output.data());
  // 1024 samples give 513 coefficients but only 512 pairs; shorter outputs get just the lowest
  // ones.
  const auto pairs = std::min({real.size(), imaginary.size(), input.size() / 2});
  for (std::size_t k = 0; k < pairs; ++k) {
    real[k] = 2 * output[k].r;
    imaginary[k] = 2 * output[k].i;
  }
  // For real samples the first and last coefficients have no imaginary part, so the last one's
  // real part takes the free place in the first pair.
  if (pairs > 0) imaginary[0] = 2 * output.back().r;
}

}
