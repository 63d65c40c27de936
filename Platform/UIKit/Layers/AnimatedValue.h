// Computing with the values that layers animate: number by number, colours as resolved, paths point by point.
#pragma once

#include "Platform/UIKit/Layers/CALayer.h"

namespace CorvinaKit {

CAValue mixed(const CAValue& from, const CAValue& to, double fraction);
// Answers value + (to - from) × times.
CAValue moved(const CAValue& value, const CAValue& from, const CAValue& to, double times);
CAValue added(const CAValue& value, const CAValue& addend, double times = 1);
CAValue withinRange(const CAValue& value);  // springs and sums of distances overshoot what colours can show

}
