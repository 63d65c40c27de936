// What the shelf around a cell reports when it is seen. Apart from the other keys, which need no metrics.
#pragma once

#include <optional>

#include "AppFamily/KestrelEngine/Metrics.h"
#include "AppFamily/Names.h"

namespace CorvinaKit::CorvinaStoreUI {

struct ShelfImpressionMetricsKey {
  using Value = std::optional<ImpressionMetrics>;
  static Value defaultValue() { return {}; }
};

}
