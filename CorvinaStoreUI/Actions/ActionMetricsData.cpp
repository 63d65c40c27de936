/*
 * Decides what is reported of an action by taking the first case that fits: the action's own data,
 * then two pages with a fixed answer, and last a click described from the view in which it
 * happened.
 */
#include "CorvinaStoreUI/Actions/ActionMetricsData.h"

#include "AppFamily/MercatorKit/Actions/NavigationActions.h"

namespace CorvinaKit::CorvinaStoreUI {

std::vector<MetricsData> metricsData(const Ref<Action>& action, const Any& from,
                                     const Ref<ImpressionsTracker>& impressionsTracker, const Ref<UIView>& view,
                                     const std::optional<ChildAndParentLocation>& locationFields) {
  if (!action->actionMetrics().data.empty()) return action->actionMetrics().data;
  const auto flowAction = as<FlowAction>(action);
  if (flowAction && flowAction->page() == FlowPage::longDescription)
    return {ClickMetricsEvent{"moreButtonClickEvent"}.metricsData()};
  if (flowAction && flowAction->page() == FlowPage::upsell) return {};
  const auto item = as<NativeClickMetricsItem>(action);
  // With no view to describe, or for an action that can't describe a click, the list stays empty
  // and nothing is reported.
  if (!item || !view) return {};
  return {item->generateMetricsData(view, impressionsTracker != nullptr, from, locationFields)};
}

}
