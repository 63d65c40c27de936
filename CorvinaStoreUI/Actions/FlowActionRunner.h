// Runs actions for one responder of the navigation: a container or a flow controller owns it and is its target. What it
// doesn't know, and all metrics, it hands up to the next runner of the responder chain.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "AppFamily/KestrelEngine/Metrics.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Any.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIResponder;
class UIView;
class UIViewController;

namespace CorvinaStoreUI {

class FlowController;
class ModelViewOverflowTransitioning;

class FlowActionRunner : public ActionRunner {
 public:
  void init(Weak<UIResponder> target);
  void handle(Ref<Action> action, Any from, Ref<UIView> view) override;
  void sendMetrics(Ref<Action> action, Any from, Ref<ImpressionsTracker> impressionsTracker, Ref<UIView> view,
                   std::optional<ChildAndParentLocation> locationFields) override;
  void send(std::vector<MetricsData> metricsData, Any from, Ref<ImpressionsTracker> impressionsTracker) override;

  // For the work of an action. All start from the target, wherever the action came from; without it there is none.
  Ref<UIResponder> target() const { return target_.lock(); }
  Ref<FlowController> flowController() const;
  Ref<UIViewController> presenter() const;  // the target, else the root of the app's window
  void show(Ref<UIViewController> controller) const;
  const Ref<ModelViewOverflowTransitioning>& overflowTransitioningDelegate() const { return overflowTransitioning_; }

 private:
  // Answers whether there was somebody.
  bool handUp(const void* subject, const std::function<void(ActionRunner& next)>& call);

  Weak<UIResponder> target_;
  Ref<ModelViewOverflowTransitioning> overflowTransitioning_;  // controllers hold theirs weakly
  std::vector<const void*> handedUp_;  // what the runners above are busy with
};

}

}
