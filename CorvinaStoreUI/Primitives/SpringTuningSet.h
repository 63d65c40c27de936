// Lets a host's developers tune the spring by which presented panels shrink away.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/Names.h"

namespace CorvinaKit::CorvinaStoreUI {

struct TuningValue {
  std::string name{};
  float minValue = 0, maxValue = 0, initialValue = 0;  // what the tool should offer
  std::optional<float> currentValue{};
  float value() const { return currentValue.value_or(initialValue); }
};

struct SpringTuningSet {
  TuningValue damping{"Damping", 0, 40, 16}, mass{"Mass", 0, 7, 1}, stiffness{"Stiffness", 0, 500, 150};
  static std::optional<SpringTuningSet>& sharedIfLoaded() {  // none until the host sets one
    static auto& shared = *new std::optional<SpringTuningSet>;
    return shared;
  }
};

}
