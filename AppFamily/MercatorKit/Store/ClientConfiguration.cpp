/*
 * Keeps the configuration that was initialised last in a shared slot, from which current() hands
 * it out.
 */
#include "AppFamily/MercatorKit/Store/ClientConfiguration.h"

#include <utility>

#include "AppFamily/CorvinaFoundation/SharedValue.h"

namespace CorvinaKit::MercatorKit {

static Ref<ClientConfiguration>& currentConfiguration() {
  static auto& configuration = sharedValue(Ref<ClientConfiguration>());
  return configuration;
}

void ClientConfiguration::init(Ref<StoreDataDiagnostics> diagnostics, Ref<MetricsRecorder> metricsRecorder,
                               Ref<NetworkObserver> networkObserver) {
  diagnostics_ = std::move(diagnostics);
  metricsRecorder_ = std::move(metricsRecorder);
  networkObserver_ = std::move(networkObserver);
  // Comes last, so that current() can't hand out a configuration whose parts are still unset. The
  // slot keeps it alive.
  currentConfiguration() = strong(this);
}

Ref<ClientConfiguration> ClientConfiguration::current() { return currentConfiguration(); }

}
