/*
 * Runs actions and finds out who should run them. ActionRunner::perform sends the metrics and then
 * handles the action, both through methods that do nothing here and are there to be overridden.
 * The free functions climb the responder chain from a view to the first runner they can get.
 */
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"

#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Metrics/ClickMetricsEvent.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::MercatorKit {

void ActionRunner::perform(Ref<Action> action, Any from, Origin, Ref<UIView> view, bool suppressMetrics,
                           Ref<ImpressionsTracker> impressionsTracker) {
  // Metrics first: a play/pause event names the state that the user saw.
  if (!suppressMetrics) sendMetrics(action, from, std::move(impressionsTracker), view, {});
  // The arguments are moved here and not earlier, because sendMetrics above needs them as well.
  handle(std::move(action), std::move(from), std::move(view));
}

void ActionRunner::handle(Ref<Action>, Any, Ref<UIView>) {}
void ActionRunner::sendMetrics(Ref<Action>, Any, Ref<ImpressionsTracker>, Ref<UIView>,
                               std::optional<ChildAndParentLocation>) {}
void ActionRunner::send(std::vector<MetricsData>, Any, Ref<ImpressionsTracker>) {}

Ref<ActionRunner> nearestActionRunner(UIResponder& responder) { return nearestActionRunner(strong(&responder)); }

Ref<ActionRunner> nearestActionRunner(Ref<UIResponder> responder) {
  for (; responder; responder = responder->next()) {
    const auto provider = as<ActionRunnerProvider>(responder);
    // A provider that has no runner at the moment does not end the search, which goes on with its
    // next responder.
    if (auto runner = provider ? provider->actionRunner() : nullptr) return runner;
  }
  return nullptr;
}

void runAction(Ref<Action> action, Any from, UIView& view) {
  // A null action, or a view with no runner above it, makes the call do nothing.
  const auto runner = action ? nearestActionRunner(view) : nullptr;
  if (runner) runner->perform(std::move(action), std::move(from), ActionRunner::Origin::interaction, strong(&view));
}

}
