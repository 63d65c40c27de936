#include "CorvinaStoreUI/Primitives/ImpressMetricsModifier.h"

#include <utility>

#include "AppFamily/MercatorKit/Metrics/ImpressionsCalculator.h"
#include "AppFamily/MercatorKit/Metrics/MetricsController.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"

namespace CorvinaKit::CorvinaStoreUI {

Vellum::View ImpressMetricsModifier::body(const Vellum::View& content) const {
  return content.onAppear([*this] { appear(); }).onDisappear([*this] { disappear(); });
}

void ImpressMetricsModifier::appear() const {
  if (isVisible()) return;
  auto metrics = generateItemLevelImpressionFields(*model, impressionIndex, "", InteractionContext::View::other);
  if (metrics && metricsController) {
    impressionMetrics.set(metrics);
    metricsController->impressionsCalculator()->addElement(*metrics, fakeFrameForImpressions);
  }
  isVisible.set(true);
}

void ImpressMetricsModifier::disappear() const {
  if (!isVisible()) return;
  if (impressionMetrics() && metricsController)
    metricsController->impressionsCalculator()->removeElement(*impressionMetrics());
  isVisible.set(false);
}

ImpressMetricsModifier impressMetrics(Ref<LegacyLockup> model, int impressionIndex,
                                      Ref<MetricsController> metricsController) {
  return {
      .model = std::move(model), .impressionIndex = impressionIndex, .metricsController = std::move(metricsController)};
}

}
