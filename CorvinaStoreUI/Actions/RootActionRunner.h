// The app's last action runner: what needs accounts, purchases, the library or the system ends here, and all metrics
// do.
#pragma once

#include <optional>
#include <vector>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Actions/FlowActionRunner.h"

namespace CorvinaKit {

namespace KestrelEngine {
class MetricsPipeline;
}

namespace MercatorKit {
class LibraryDataProviderProtocol;
}

namespace CorvinaStoreUI {

enum class OpenableDestination { app, messages };  // outside of the store's pages

class RootActionRunner : public FlowActionRunner {
 public:
  void init(Weak<UIResponder> target, Ref<MetricsPipeline> metricsPipeline,
            Ref<LibraryDataProviderProtocol> libraryDataProvider);
  void handle(Ref<Action> action, Any from, Ref<UIView> view) override;
  void sendMetrics(Ref<Action> action, Any from, Ref<ImpressionsTracker> impressionsTracker, Ref<UIView> view,
                   std::optional<ChildAndParentLocation> locationFields) override;
  void send(std::vector<MetricsData> metricsData, Any from, Ref<ImpressionsTracker> impressionsTracker) override;
  const Ref<LibraryDataProviderProtocol>& libraryDataProvider() const { return libraryDataProvider_; }

 private:
  Ref<MetricsPipeline> metricsPipeline_;
  Ref<LibraryDataProviderProtocol> libraryDataProvider_;
};

}

}
