/*
 * Moves between pages by finding a flow controller through the runner and asking it to show, pop,
 * dismiss or switch tabs. Flow and popover actions share one function that turns the action into a
 * destination. A tab change first looks beneath open sheets for the flow to use, then lets the
 * episode controller prepare before the change is made.
 */
#include "CorvinaStoreUI/Actions/NavigationActionHandlers.h"

#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Services/EpisodeControllerProtocol.h"
#include "CorvinaStoreUI/Actions/FlowActionRunner.h"
#include "CorvinaStoreUI/Navigation/FlowController.h"
#include "CorvinaStoreUI/Navigation/TabbedInterfaceController.h"
#include "Platform/UIKit/Controllers/UIViewController.h"

namespace CorvinaKit::CorvinaStoreUI {

static void show(const FlowAction& action, const ActionContext& context, const Any& popoverSource,
                 const Any& hintsSender, const FlowController::Referrer& referrer) {
  const auto destination = FlowDestination::fromFlowAction(action, context.sender);
  if (!destination) {
    // Names the part the action lacks: with a URL it is the data, with data alone the URL, and
    // with neither it is both.
    const auto without = action.pageUrl()              ? "pageData"
                         : action.pageData().isEmpty() ? "pageUrl or pageData"
                                                       : "pageUrl";
    return MCRLog("Could not create destination for " + action.description() + " without " + without, LogType::error);
  }
  if (const auto flow = context.runner->flowController())
    flow->show(*destination, presentationHints(action, popoverSource, hintsSender), referrer);
}

void run(const Ref<FlowAction>& action, const ActionContext& context) {
  show(*action, context, {}, context.sender, action->referrerUrl());
}

void run(const Ref<PopoverAction>& action, const ActionContext& context) {
  // The sender goes in as the popover's source here, whereas a plain flow action passes it for the
  // hints.
  if (const auto flowAction = action->flowAction()) show(*flowAction, context, context.sender, {}, {});
}

// A sheet that leads to another tab is closed first, and its own way there with it.
static Ref<FlowController> flowControllerBeneathSheets(const FlowActionRunner& runner) {
  auto container = as<UIViewController>(runner.target());
  Ref<UIViewController> beneath;
  while (container && !as<TabbedInterfaceController>(container)) {
    // Only a controller without a parent is asked who presented it. With sheet B over sheet A over
    // page P, `beneath` is first A and then P, so P's flow is used. If no tabbed controller turns
    // up, the climb ends with `beneath` null and the runner's own flow is taken.
    if (!container->parent()) beneath = container->presentingViewController();
    container = container->parent() ? container->parent() : beneath;
  }
  return beneath ? nearestFlowController(*beneath) : runner.flowController();
}

void run(const Ref<TabChangeAction>& action, const ActionContext& context) {
  const auto flow = flowControllerBeneathSheets(*context.runner);
  if (!flow) return;
  // The block holds the flow and the action by value, so both last until the episode controller
  // calls it.
  flow->episodeController()->prepareForTabChange(true, [flow, action] {
    flow->change(action->navigationTab(), action->actions(), action->popToRoot(), action->preserveTransientView(),
                 action->userInitiated());
  });
}

void run(const Ref<NavigateBackAction>& action, const ActionContext& context) {
  if (const auto flow = context.runner->flowController()) flow->pop(action->animationBehavior());
}

void run(const Ref<DismissAction>& action, const ActionContext& context) {
  const auto controller = context.sender.as<UIViewController>();
  const auto flow = controller ? context.runner->flowController() : nullptr;
  if (flow) flow->dismiss(controller, action->animationBehavior());
}

void run(const Ref<PresentNowPlayingAction>&, const ActionContext& context) {
  if (const auto flow = context.runner->flowController()) flow->episodeController()->presentNowPlaying(true);
}

}
