/*
 * Scales a number with the text size: a metric starts with its plain base and takes the scaled
 * value when it is copied inside an installation.
 */
#include "Platform/Vellum/Core/Environment.h"

#include <utility>

namespace CorvinaKit::Vellum {

ScaledMetric::ScaledMetric(CGFloat base, UIFontTextStyle relativeTo)
    : ScaledMetric(base, [relativeTo](CGFloat value, const UITraitCollection& traits) {
        return UIFontMetrics{relativeTo}.scaledValue(value, traits);
      }) {}

ScaledMetric::ScaledMetric(CGFloat base, Scale scale) : base_(base), scale_(std::move(scale)), value_(base) {}

// Reading through environment() also records the read, so a new text size evaluates the node
// again. Outside an installation the other's value is kept.
ScaledMetric::ScaledMetric(const ScaledMetric& other) : base_(other.base_), scale_(other.scale_), value_(other.value_) {
  if (auto* installation = Installation::covering(this))
    value_ = scale_(base_, installation->environment<DynamicTypeSizeKey>().traits());
}

}
