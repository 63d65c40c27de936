// Runs the actions of an offer sheet: most of them lead away from it, so the sheet closes first.
#pragma once

#include <optional>
#include <vector>

#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Metrics/ClickMetricsEvent.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Any.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIViewController;

namespace CorvinaStoreUI {

class UpsellDismissingActionRunner : public ActionRunner {
 public:
  void init(Ref<ActionRunner> parentActionRunner, Weak<UIViewController> viewController);
  void handle(Ref<Action> action, Any from, Ref<UIView> view) override;
  void sendMetrics(Ref<Action> action, Any from, Ref<ImpressionsTracker> impressionsTracker, Ref<UIView> view,
                   std::optional<ChildAndParentLocation> locationFields) override;
  void send(std::vector<MetricsData> metricsData, Any from, Ref<ImpressionsTracker> impressionsTracker) override;

 private:
  Ref<ActionRunner> parentActionRunner_;
  Weak<UIViewController> viewController_;
};

}

}
