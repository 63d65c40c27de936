// Runs actions for one responder of the navigation: a container or a flow controller owns it and is its target. What it
// doesn't know, and all metrics, it hands up to the next runner of the responder chain.
#pragma once

#include <optional>
#include <vector>

#include "AppFamily/KestrelEngine/Metrics.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Any.h"
#include "Platform/Foundation/Object.h"

class UIResponder;
class UIView;

namespace CorvinaStoreUI {

class FlowActionRunner : public ActionRunner {
 public:
  void init(Weak<UIResponder> target);
  void handle(Ref<Action> action, Any from, Ref<UIView> view) override;
  void sendMetrics(Ref<Action> action, Any from, Ref<ImpressionsTracker> impressionsTracker, Ref<UIView> view,
                   std::optional<ChildAndParentLocation> locationFields) override;
  void send(std::vector<MetricsData> metricsData, Any from, Ref<ImpressionsTracker> impressionsTracker) override;

  Ref<UIResponder> target() const { return target_.lock(); }  // null once it has gone
  Ref<ActionRunner> nextActionRunner() const;

 private:
  template <class Call> void handUp(const void* subject, Call call);

  Weak<UIResponder> target_;
  std::vector<const void*> handedUp_;  // and not come back from there yet
};

}
