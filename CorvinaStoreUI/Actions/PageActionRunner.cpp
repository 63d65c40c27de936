/*
 * Stands between a page and a parent runner, passing actions on as they are and putting the page's
 * own impressions tracker in place of the caller's when metrics pass through. `init` comes first,
 * since without a parent nothing is forwarded.
 */
#include "CorvinaStoreUI/Actions/PageActionRunner.h"

#include <utility>

#include "AppFamily/MercatorKit/Actions/PlayActions.h"

namespace CorvinaKit::CorvinaStoreUI {

void PageActionRunner::init(Ref<ActionRunner> parentActionRunner, Ref<ImpressionsTracker> impressionsTracker,
                            bool sharedContent, LocationFieldsCreationBlock locationFieldsCreationBlock) {
  parentActionRunner_ = std::move(parentActionRunner);
  impressionsTracker_ = std::move(impressionsTracker);
  sharedContent_ = sharedContent;
  locationFieldsCreationBlock_ = std::move(locationFieldsCreationBlock);
}

void PageActionRunner::handle(Ref<Action> action, Any from, Ref<UIView> view) {
  if (parentActionRunner_) parentActionRunner_->handle(std::move(action), std::move(from), std::move(view));
}

void PageActionRunner::sendMetrics(Ref<Action> action, Any from, Ref<ImpressionsTracker>, Ref<UIView> view,
                                   std::optional<ChildAndParentLocation>) {
  const auto shareable = as<ShareablePlayAction>(action);
  // The mark stays on the action itself and is set before forwarding, even if there is no parent.
  if (shareable && sharedContent_) shareable->markAsSharedContent();
  if (!parentActionRunner_) return;
  const auto item = as<NativeClickMetricsItem>(action);
  // Worked out before the view and the sender are moved away below. The caller's location is
  // ignored, and an action that isn't a click metrics item gets none.
  auto location = item ? locationFieldsCreationBlock_(item, view, from) : std::nullopt;
  parentActionRunner_->sendMetrics(std::move(action), std::move(from), impressionsTracker_, std::move(view),
                                   std::move(location));
}

void PageActionRunner::send(std::vector<MetricsData> metricsData, Any from, Ref<ImpressionsTracker>) {
  if (parentActionRunner_) parentActionRunner_->send(std::move(metricsData), std::move(from), impressionsTracker_);
}

}
