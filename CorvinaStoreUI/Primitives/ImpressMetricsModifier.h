// Records that a lockup was seen, for declarative content whose shelf doesn't do it.
#pragma once

#include <optional>

#include "AppFamily/KestrelEngine/Metrics.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/Vellum/Core/State.h"
#include "Platform/Vellum/Core/View.h"

namespace CorvinaKit {

namespace MercatorKit {
class LegacyLockup;
class MetricsController;
}

namespace CorvinaStoreUI {

struct ImpressMetricsModifier {
  CGRect fakeFrameForImpressions{0, 0, 50, 50};  // the real one isn't measured
  Ref<LegacyLockup> model{};
  int impressionIndex = 0;
  Ref<MetricsController> metricsController{};  // without one nothing is recorded
  Vellum::State<std::optional<ImpressionMetrics>> impressionMetrics{};
  Vellum::State<bool> isVisible{false};
  Vellum::View body(const Vellum::View& content) const;

 private:
  void appear() const;
  void disappear() const;
};

// view.modifier(impressMetrics(…))
ImpressMetricsModifier impressMetrics(Ref<LegacyLockup> model, int impressionIndex,
                                      Ref<MetricsController> metricsController);

}

}
