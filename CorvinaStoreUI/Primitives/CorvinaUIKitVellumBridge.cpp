/*
 * Hands a page's object graph and two searches along the responder chain to content through its
 * environment. The searches are closures that hold the bridge and ask it for its responder each
 * time they run, so a responder set after the content was built still counts. The bridge holds
 * that responder weakly, and once it is gone the searches find nothing.
 */
#include "CorvinaStoreUI/Primitives/CorvinaUIKitVellumBridge.h"

#include <optional>
#include <utility>

#include "AppFamily/CorvinaUI/InteractionContext.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Metrics/ImpressionsCalculator.h"
#include "AppFamily/MercatorKit/Metrics/MetricsController.h"
#include "CorvinaStoreUI/Primitives/EnvironmentKeys.h"
#include "CorvinaStoreUI/Primitives/InteractionContextAction.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {

void CorvinaUIKitVellumBridge::init(Ref<BaseObjectGraph> graph, Weak<UIResponder> responder) {
  graph_ = std::move(graph);
  responder_ = std::move(responder);
}

void CorvinaUIKitVellumBridge::setResponder(Weak<UIResponder> responder) { responder_ = std::move(responder); }

// Gives no context if the responder is gone or if the search from it finds no view.
static std::optional<InteractionContext> contextAround(const CorvinaUIKitVellumBridge& bridge) {
  const auto responder = bridge.responder();
  const auto view = responder ? nearest<UIView>(*responder) : nullptr;
  return view ? std::optional(interactionContext(*view)) : std::nullopt;
}

static Ref<ActionRunner> runnerAround(const CorvinaUIKitVellumBridge& bridge) {
  return nearestActionRunner(bridge.responder());
}

Vellum::ViewFunction withCorvinaBridge(Ref<CorvinaUIKitVellumBridge> bridge) {
  return [bridge = std::move(bridge)](const Vellum::View& content) {
    // The graph is read when the function is applied to content, whereas the two actions look up
    // the responder when they are called.
    return content
        .environment<InteractionContextKey>(make<InteractionContextAction>([=] { return contextAround(*bridge); }))
        .environment<NearestActionRunnerKey>(make<NearestActionRunnerAction>([=] { return runnerAround(*bridge); }))
        .environment<ObjectGraphKey>(bridge->graph());
  };
}

Vellum::ViewFunction withCorvinaBridgeForConfirmationSheet(Ref<CorvinaUIKitVellumBridge> bridge,
                                                           Ref<MetricsController> metricsController) {
  // This part runs once per call of the outer function. The returned function touches just the
  // environment, so applying it to content again leaves the controller's gate and page as they
  // are.
  metricsController->impressionsCalculator()->setVisible(true);
  metricsController->setPageEnterGate(make<ModernMetricsPageEnterGate>(metricsController));
  metricsController->setPage(
      make<NativeMetricsPage>(PageFields{"MultipleSubscriptionsFound", MetricsPageType::subscriptionFound}));
  // Both references are moved into the closure, so whatever needs the controller has to stand
  // above this line.
  return [bridge = std::move(bridge), metricsController = std::move(metricsController)](const Vellum::View& content) {
    return content.modifier(withCorvinaBridge(bridge)).environment<MetricsControllerKey>(metricsController);
  };
}

}
