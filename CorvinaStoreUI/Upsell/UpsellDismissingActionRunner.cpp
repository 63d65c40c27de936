#include "CorvinaStoreUI/Upsell/UpsellDismissingActionRunner.h"

#include <utility>

#include "AppFamily/MercatorKit/Actions/DialogActions.h"
#include "AppFamily/MercatorKit/Actions/LibraryActions.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Actions/RequestActions.h"
#include "CorvinaStoreUI/Navigation/FlowNavigationController.h"

namespace CorvinaKit::CorvinaStoreUI {

void UpsellDismissingActionRunner::init(Ref<ActionRunner> parentActionRunner, Weak<UIViewController> viewController) {
  parentActionRunner_ = std::move(parentActionRunner);
  viewController_ = std::move(viewController);
}

static bool runsOverTheSheet(const Ref<Action>& action) {
  return as<ChannelOfferAction>(action) || as<ExternalUrlAction>(action) || as<OpenExternalAppAction>(action);
}

// Runs on the tab that shows once the sheet has gone. Its click was reported by the sheet: parts of a compound action
// send no metrics of their own.
static Ref<Action> onCurrentTab(Ref<Action> action) {
  const auto withoutMetrics = make<CompoundAction>();
  withoutMetrics->setActions({std::move(action)});
  return make<TabChangeAction>(NavigationTab(NavigationTab::Kind::current), std::vector<Ref<Action>>{withoutMetrics});
}

void UpsellDismissingActionRunner::handle(Ref<Action> action, Any from, Ref<UIView> view) {
  if (runsOverTheSheet(action)) {
    if (parentActionRunner_) parentActionRunner_->handle(std::move(action), std::move(from), std::move(view));
    return;
  }
  const auto sheet = viewController_.lock();
  if (!sheet) return;
  const bool wasOpenedByAPage = as<FlowNavigationController>(sheet->presentingViewController()) != nullptr;
  if (!wasOpenedByAPage) action = onCurrentTab(std::move(action));
  sheet->dismiss(true, [parent = parentActionRunner_, action, from] {
    if (parent) parent->handle(action, from, nullptr);
  });
}

void UpsellDismissingActionRunner::sendMetrics(Ref<Action> action, Any from, Ref<ImpressionsTracker> impressionsTracker,
                                               Ref<UIView> view, std::optional<ChildAndParentLocation> locationFields) {
  if (parentActionRunner_)
    parentActionRunner_->sendMetrics(std::move(action), std::move(from), std::move(impressionsTracker), std::move(view),
                                     std::move(locationFields));
}

void UpsellDismissingActionRunner::send(std::vector<MetricsData> metricsData, Any from,
                                        Ref<ImpressionsTracker> impressionsTracker) {
  if (parentActionRunner_)
    parentActionRunner_->send(std::move(metricsData), std::move(from), std::move(impressionsTracker));
}

}
