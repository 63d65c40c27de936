#pragma once

#include <memory>
#include <span>
#include <vector>

#include "AppFamily/Names.h"

class FourierTransform;

namespace CorvinaStoreUI {

class SpectrumAnalyser {  // of the samples that come with each refresh; keeps its buffers
 public:
  SpectrumAnalyser(int sampleRate, int refreshRate);
  ~SpectrumAnalyser();
  std::vector<float> spectrum(std::span<const float> samples);  // half as many as it transforms; the rest isn't heard

 private:
  std::unique_ptr<FourierTransform> transform_;
  std::vector<float> window_, padded_, real_, imaginary_;
};

}
