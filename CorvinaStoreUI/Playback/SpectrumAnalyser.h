// Turns the samples of each refresh into a spectrum. It keeps its buffers.
#pragma once

#include <memory>
#include <span>
#include <vector>

#include "AppFamily/Names.h"

namespace CorvinaKit {

class FourierTransform;

namespace CorvinaStoreUI {

class SpectrumAnalyser {
 public:
  SpectrumAnalyser(int sampleRate, int refreshRate);
  ~SpectrumAnalyser();
  std::vector<float> spectrum(std::span<const float> samples);  // half as many values as it transforms samples; samples
                                                                // beyond these are left out

 private:
  std::unique_ptr<FourierTransform> transform_;
  std::vector<float> window_, padded_, real_, imaginary_;
};

}

}
