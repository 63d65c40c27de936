/*
 * Dispatches an action to the `run` overload for its type, with a context of runner, sender and
 * view through which the handler reaches the navigation or sends further actions. What no overload
 * takes goes to the next runner above the target, as metrics do at once. Both ways share one list
 * of subjects on their way up, which stops a chain that loops. Once the target is gone, actions
 * and metrics are dropped and the lookups give null.
 */
#include "CorvinaStoreUI/Actions/FlowActionRunner.h"

#include <algorithm>
#include <typeinfo>
#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Metrics/ClickMetricsEvent.h"
#include "CorvinaStoreUI/Actions/ActionDispatch.h"
#include "CorvinaStoreUI/Actions/DialogActionHandlers.h"
#include "CorvinaStoreUI/Actions/MenuActionHandlers.h"
#include "CorvinaStoreUI/Actions/NavigationActionHandlers.h"
#include "CorvinaStoreUI/Actions/PlayActionHandlers.h"
#include "CorvinaStoreUI/Controls/Overflow/ModelViewOverflowTransitioning.h"
#include "CorvinaStoreUI/Navigation/FlowController.h"
#include "CorvinaStoreUI/Navigation/MakeActionRunner.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/UIKit/Controllers/UIViewController.h"

namespace CorvinaKit::CorvinaStoreUI {

static void run(const Ref<ClosureAction>& action, const ActionContext& context) {
  if (const auto closure = action->closure()) closure(context.sender);
}

static void run(const Ref<CompoundAction>& action, const ActionContext& context) {
  // The list is copied because an action may change it while it runs. Each part goes through
  // `handle` again, so one this runner doesn't know is still handed up by itself.
  for (const auto& each : std::vector(action->actions())) context.runner->handle(each, context.sender, context.view);
}

static bool onlyHasAName(const Action& action) {  // that of a menu, or of something that can't be tapped
  // Exact types are compared, as a cast would also accept subclasses and so silence the error for
  // an action nobody knows.
  return typeid(action) == typeid(Action) || typeid(action) == typeid(MenuAction);
}

Ref<ActionRunner> makeActionRunner(const Weak<UIResponder>& target) { return make<FlowActionRunner>(target); }

void FlowActionRunner::init(Weak<UIResponder> target) {
  target_ = std::move(target);
  overflowTransitioning_ = make<ModelViewOverflowTransitioning>();
}

void FlowActionRunner::handle(Ref<Action> action, Any from, Ref<UIView> view) {
  if (!action || !target()) return;
  const ActionContext context{strong(this), from, view};
  const bool isKnown =
      runAsFirstOf<FlowAction, TabChangeAction, SheetAction, AlertAction, PresentNowPlayingAction,
                   ShowLibraryPodcastAction, PlayAction, PlayPauseAction, LibraryPlayAction, LibraryPlayPauseAction,
                   PlayStationAction, PlayPauseStationAction, PodcastPlayAction, StoreEpisodePlayAction,
                   SeekToTimestampAndPlayAction, PlayPauseQueueAction, ClosureAction, PopoverAction, TextFieldAction,
                   EpisodeContextAction, PodcastContextAction, LibraryEpisodeContextAction, LibraryPodcastContextAction,
                   NavigateBackAction, ShareSheetAction, DismissAction, CompoundAction, OverflowAction, LoadingAction>(
          action, context);
  // A detected cycle counts as handed up too, so its own error isn't followed by a second one
  // here.
  if (isKnown || handUp(action.get(), [&](ActionRunner& next) { next.handle(action, from, view); })) return;
  if (!onlyHasAName(*action)) MCRLog("No action runner knows " + typeName(*action), LogType::error);
}

void FlowActionRunner::sendMetrics(Ref<Action> action, Any from, Ref<ImpressionsTracker> impressionsTracker,
                                   Ref<UIView> view, std::optional<ChildAndParentLocation> locationFields) {
  handUp(action.get(),
         [&](ActionRunner& next) { next.sendMetrics(action, from, impressionsTracker, view, locationFields); });
}

void FlowActionRunner::send(std::vector<MetricsData> metricsData, Any from, Ref<ImpressionsTracker> tracker) {
  // A batch of metrics has no identity of its own, so the address of the list stands for it: a
  // `send` that comes back here while another is going up is taken for a cycle.
  handUp(&handedUp_, [&](ActionRunner& next) { next.send(metricsData, from, tracker); });
}

// Runners whose chain leads back here would hand the same thing round for ever.
bool FlowActionRunner::handUp(const void* subject, const std::function<void(ActionRunner&)>& call) {
  // `call` may release the last owner of this runner, and `handedUp_` is still needed afterwards.
  const auto self = strong(this);
  const auto target = this->target();
  // The search starts above the target, as the target itself would lead straight back to this
  // runner.
  const auto next = target ? nearestActionRunner(target->next()) : nullptr;
  if (!next) return false;
  if (std::ranges::find(handedUp_, subject) != handedUp_.end()) {
    MCRLog(
        "A direct cycle has been detected in the action runner responder chain. Action propgation has been "
        "stopped, possibly prematurely. The action will not be handled.",
        LogType::error);
    return true;
  }
  // The subject stays listed while the call lasts. If A hands an action to B and B's chain leads
  // back to A, A finds it here, logs and answers true, and both calls unwind.
  handedUp_.push_back(subject);
  call(*next);
  handedUp_.pop_back();
  return true;
}

Ref<FlowController> FlowActionRunner::flowController() const {
  const auto target = this->target();
  return target ? nearestFlowController(*target) : nullptr;
}

Ref<UIViewController> FlowActionRunner::presenter() const {
  const auto target = this->target();
  if (const auto controller = as<UIViewController>(target)) return controller;
  return target ? appRootViewController() : nullptr;
}

void FlowActionRunner::show(Ref<UIViewController> controller) const {
  if (const auto flow = flowController()) flow->show({FlowDestination::ViewController{std::move(controller)}}, {}, {});
}

}
