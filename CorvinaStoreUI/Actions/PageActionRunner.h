// Runs a page's actions: the runner behind the page does the work, this one adds the page to their metrics.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Metrics/ClickMetricsEvent.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Any.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::CorvinaStoreUI {

class PageActionRunner : public ActionRunner {
 public:
  using LocationFieldsCreationBlock = std::function<std::optional<ChildAndParentLocation>(
      const Ref<NativeClickMetricsItem>& item, const Ref<UIView>& view, const Any& sender)>;
  // `sharedContent`: the page was opened from a link that somebody shared.
  void init(Ref<ActionRunner> parentActionRunner, Ref<ImpressionsTracker> impressionsTracker, bool sharedContent,
            LocationFieldsCreationBlock locationFieldsCreationBlock);
  void handle(Ref<Action> action, Any from, Ref<UIView> view) override;
  void sendMetrics(Ref<Action> action, Any from, Ref<ImpressionsTracker> impressionsTracker, Ref<UIView> view,
                   std::optional<ChildAndParentLocation> locationFields) override;
  void send(std::vector<MetricsData> metricsData, Any from, Ref<ImpressionsTracker> impressionsTracker) override;

 private:
  Ref<ActionRunner> parentActionRunner_;
  Ref<ImpressionsTracker> impressionsTracker_;
  bool sharedContent_ = false;
  LocationFieldsCreationBlock locationFieldsCreationBlock_;
};

}
