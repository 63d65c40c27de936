// Gives search actions to a responder that can search, and hands everything else up the responder chain.
#pragma once

#include <optional>
#include <vector>

#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Metrics/ClickMetricsEvent.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Any.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

// Declares one link in a chain of action runners. Its single piece of state is the target, which
// init() has to set first: without a target there is neither a place to search nor a way to the
// next runner.
class UIResponder;

namespace CorvinaStoreUI {

class SearchActionRunner : public ActionRunner {
 public:
  void init(Weak<UIResponder> target);
  void handle(Ref<Action> action, Any from, Ref<UIView> view) override;
  void sendMetrics(Ref<Action> action, Any from, Ref<ImpressionsTracker> impressionsTracker, Ref<UIView> view,
                   std::optional<ChildAndParentLocation> locationFields) override;
  void send(std::vector<MetricsData> metricsData, Any from, Ref<ImpressionsTracker> impressionsTracker) override;

 private:
  // Null once the target is gone, so callers check it.
  Ref<ActionRunner> nextActionRunner() const;

  // Weak, so that a responder which owns its runner is not kept alive by it.
  Weak<UIResponder> target_;
};

}

}
