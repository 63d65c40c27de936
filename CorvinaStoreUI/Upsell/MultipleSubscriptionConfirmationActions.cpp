/*
 * Carries out the ways of leaving the sheet: to all channels, to one channel, or to nothing. Each
 * goes through close(), and navigation waits in its completion, so that it starts from the app's
 * root once the sheet is out of the way. Clicks are reported under the sheet's page fields. init()
 * and setSheet() have to come before a button is used, since the metrics controller and the sheet
 * come from them.
 */
#include "CorvinaStoreUI/Upsell/MultipleSubscriptionConfirmationActions.h"

#include <utility>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/CorvinaUI/MediaLibraryStorageController.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Metrics/MetricsController.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Navigation/TabMenu.h"
#include "CorvinaStoreUI/Navigation/RootSplitViewController.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/UIKit/Controllers/UIViewController.h"

namespace CorvinaKit::CorvinaStoreUI {

using Tab = NavigationTab::Kind;

static const JSON pageFields{{"pageType", "Prompt"}, {"pageId", "MultipleSubscriptionsFound"}};

void MultipleSubscriptionConfirmationActions::init(Ref<BaseObjectGraph> graph,
                                                   Ref<MetricsController> metricsController) {
  graph_ = std::move(graph);
  metricsController_ = std::move(metricsController);
}

ClickMetricsEvent MultipleSubscriptionConfirmationActions::clickMetricsEvent(const std::string& actionType,
                                                                             const std::string& target) {
  ClickMetricsEvent event{
      "click",
      {{"eventType", "click"}, {"actionType", actionType}, {"targetType", "button"}, {"targetId", target}},
      {sidewindReferral}};
  event.fields.update(pageFields);
  return event;
}

// Only the first entry of the metrics gets the sheet's page fields, and an action without metrics
// stays as it is. The metrics are changed as a copy, which is why they are set again at the end.
void MultipleSubscriptionConfirmationActions::setPage(Action& action) {
  auto metrics = action.actionMetrics();
  if (metrics.data.empty()) return;
  metrics.data[0].fields.update(pageFields);
  action.setActionMetrics(std::move(metrics));
}

// The sheet is held weakly. Once it has gone there is nothing to dismiss, and the block isn't run
// either, so no navigation follows.
void MultipleSubscriptionConfirmationActions::close(Block then) {
  if (const auto sheet = sheet_.lock()) sheet->dismiss(true, std::move(then));
}

static void run(const Ref<Action>& action, const Ref<UIViewController>& root) {
  if (const auto runner = nearestActionRunner(*root))
    runner->perform(action, root, ActionRunner::Origin::interaction, nullptr);
}

void MultipleSubscriptionConfirmationActions::seeAllChannels() {
  // The strong reference keeps this object, whose graph is needed at the end, alive until the
  // dismissal is over.
  close([self = strong(this)] {
    const auto root = appRootViewController();
    if (!root) return;
    const auto split = as<RootSplitViewController>(root);
    const bool hasOwnRow = split && split->interfaceMode() == InterfaceMode::sidebar;
    // With a sidebar the tab for channels is chosen directly. Elsewhere the page of channels is
    // opened within the library tab, so the action is wrapped in a tab change below. The click
    // metrics sit on the inner action in both cases.
    const Ref<Action> channels =
        hasOwnRow ? Ref<Action>(make<TabChangeAction>(Tab::channels)) : make<FlowAction>(FlowPage::channels);
    channels->setActionMetrics({{clickMetricsEvent("navigate", "SeeAllMyChannels").metricsData()}});
    run(hasOwnRow ? channels : make<TabChangeAction>(Tab::library, std::vector{channels}), root);
    make<TabMenuProvider>(self->graph_, NSUserDefaults::standard(),
                          MediaLibraryStorageController::shouldShowStorageTip(), InterfaceMode::tabBar)
        ->show(Tab::channels);
  });
}

void MultipleSubscriptionConfirmationActions::decline() {
  // Recorded before closing, so the click counts even if the sheet is gone already.
  metricsController_->record({clickMetricsEvent("dismiss", "NotNow").metricsData()}, strong(this));
  close();
}

void MultipleSubscriptionConfirmationActions::show(Ref<LegacyChannelLockup> channel) {
  close([channel = std::move(channel)] {
    const auto root = appRootViewController();
    const auto action = channel->clickAction();
    // This is found out only after the dismissal, so a channel that leads nowhere still closes the
    // sheet and leaves just a line in the log.
    if (!root || !action) {
      return Loggers::purchases().error(
          "Cannot go to channel page because either the rootVC was nil or the channel "
          "lockup did not have a click action.");
    }
    setPage(*action);
    run(make<TabChangeAction>(Tab::current, std::vector{action}), root);
  });
}

}
