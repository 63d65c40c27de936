/*
 * Sorts what reaches it by type: a SearchAction goes to the target, while other actions and both
 * forms of metrics go to the nearest runner above it. The target is held weakly and locked anew on
 * each call, so once it is gone nothing is forwarded and no error is raised.
 */
#include "CorvinaStoreUI/Actions/SearchActionRunner.h"

#include <utility>

#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "Platform/UIKit/UIResponder.h"

namespace CorvinaKit::CorvinaStoreUI {

void SearchActionRunner::init(Weak<UIResponder> target) { target_ = std::move(target); }

Ref<ActionRunner> SearchActionRunner::nextActionRunner() const {
  const auto target = target_.lock();
  // Looks from target->next(), not from the target, which may itself offer this runner and would
  // then send the action round in a loop.
  return target ? nearestActionRunner(target->next()) : nullptr;
}

void SearchActionRunner::handle(Ref<Action> action, Any from, Ref<UIView> view) {
  if (const auto search = as<SearchAction>(action)) {
    // A search ends here even when the target cannot perform it.
    if (const auto performer = as<SearchPerforming>(target_.lock())) performer->perform(search, std::move(from));
  } else if (const auto next = nextActionRunner()) {
    next->handle(std::move(action), std::move(from), std::move(view));
  }
}

void SearchActionRunner::sendMetrics(Ref<Action> action, Any from, Ref<ImpressionsTracker> impressionsTracker,
                                     Ref<UIView> view, std::optional<ChildAndParentLocation> locationFields) {
  if (const auto next = nextActionRunner())
    next->sendMetrics(std::move(action), std::move(from), std::move(impressionsTracker), std::move(view),
                      std::move(locationFields));
}

void SearchActionRunner::send(std::vector<MetricsData> metricsData, Any from,
                              Ref<ImpressionsTracker> impressionsTracker) {
  if (const auto next = nextActionRunner())
    next->send(std::move(metricsData), std::move(from), std::move(impressionsTracker));
}

}
