/*
 * Runs the actions that need the library or the runner's target, leaves the others to
 * `FlowActionRunner`, and sends metrics to the pipeline. An action is matched against a fixed list
 * of types, and only one that fits none of them goes on to the base class. Metrics start in
 * `sendMetrics`, which settles whether a play/pause tap is called play or pause, and end in
 * `send`, which adds the fields that events share. `init` has to supply the pipeline and the
 * library before either is used.
 */
#include "CorvinaStoreUI/Actions/RootActionRunner.h"

#include <utility>

#include "AppFamily/CorvinaFoundation/EpisodeStateMachine.h"
#include "AppFamily/KestrelEngine/MetricsPipeline.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Actions/PlayActions.h"
#include "AppFamily/MercatorKit/Metrics/MetricsController.h"
#include "AppFamily/MercatorKit/Services/LibraryServices.h"
#include "CorvinaStoreUI/Actions/ActionMetricsData.h"
#include "CorvinaStoreUI/Actions/LibraryActionHandlers.h"
#include "CorvinaStoreUI/Actions/RequestActionHandlers.h"
#include "CorvinaStoreUI/Navigation/PopProviding.h"
#include "Platform/UIKit/UIResponder.h"

namespace CorvinaKit::CorvinaStoreUI {

static void run(const Ref<SearchAction>& action, const RootActionContext& context) {
  if (const auto performer = as<SearchPerforming>(context.runner->target())) performer->perform(action, context.sender);
}

static void run(const Ref<PopToRootAction>& action, const RootActionContext& context) {
  const auto target = context.runner->target();
  // Every behavior except `never` is animated.
  if (target) popToRoot(*target, action->animationBehavior() != FlowAnimationBehavior::never);
}

// Doing nothing still counts as handling, which keeps the action from reaching `FlowActionRunner`.
static void run(const Ref<UpsellDismissingAction>&, const RootActionContext&) {}  // the sheet that it closes has gone

void RootActionRunner::init(Weak<UIResponder> target, Ref<MetricsPipeline> metricsPipeline,
                            Ref<LibraryDataProviderProtocol> libraryDataProvider) {
  metricsPipeline_ = std::move(metricsPipeline);
  libraryDataProvider_ = std::move(libraryDataProvider);
  FlowActionRunner::init(std::move(target));
}

void RootActionRunner::handle(Ref<Action> action, Any from, Ref<UIView> view) {
  // The strong reference keeps this runner alive for callbacks that copy the context, such as the
  // one waiting for an HTTP answer. The sender and the view are copied, not moved, as the fallback
  // below may still need them.
  const RootActionContext context{{strong(this), from, view}, libraryDataProvider_};
  // A type added to this list also needs a `run` overload that accepts a `RootActionContext`.
  const bool isKnown =
      runAsFirstOf<ExternalUrlAction, HttpAction, HttpTemplateAction, PodcastOfferAction, EpisodeOfferAction,
                   LibraryEpisodeOfferAction, LibraryPodcastOfferAction, LibraryPodcastUnfollowAction,
                   ChannelOfferAction, SearchAction, PopToRootAction, OpenExternalAppAction, OAuthAction,
                   UpsellDismissingAction, ResumeOAuthAction>(action, context);
  if (!isKnown) FlowActionRunner::handle(std::move(action), std::move(from), std::move(view));
}

// The event names what the tap does, so it depends on what the listener saw.
static void nameWhatPlayPauseDoes(const Ref<Action>& action, LibraryDataProviderProtocol& library) {
  const auto isPlaying = [&](const EpisodeStateIdentifier& episode) {
    return library.episodePlayStateController()->stateMachine(episode)->currentState().isEpisodePlaying();
  };
  if (const auto fromLibrary = as<LibraryPlayPauseAction>(action))
    return fromLibrary->updateMetrics(isPlaying(fromLibrary->episodeUuid()));

  auto metrics = action->actionMetrics();
  // Guards the `front()` below, which needs at least one entry.
  if (metrics.data.empty()) return;
  const auto playPause = as<PlayPauseAction>(action);
  const auto queue = as<PlayPauseQueueAction>(action);
  if (!playPause && !queue) return;
  // The two types keep the episode under different getters, and either may give none.
  const auto episode = playPause ? playPause->episodeIdentifier() : queue->contentId();
  // A playing episode gives "pause"; one that isn't playing, or an action without an id, gives
  // "play".
  const bool pauses = episode && isPlaying(*episode);
  metrics.data.front().fields["actionType"] = pauses ? "pause" : "play";
  // `metrics` is a copy, so the new name counts only once it is set back on the action.
  action->setActionMetrics(std::move(metrics));
}

void RootActionRunner::sendMetrics(Ref<Action> action, Any from, Ref<ImpressionsTracker> impressionsTracker,
                                   Ref<UIView> view, std::optional<ChildAndParentLocation> locationFields) {
  if (!action) return;
  // Has to precede `metricsData`, which builds the events from the action. The state is read at
  // this moment, so a call made after playback has changed could give the opposite name.
  nameWhatPlayPauseDoes(action, *libraryDataProvider_);
  send(metricsData(action, from, impressionsTracker, view, locationFields), from, impressionsTracker);
}

void RootActionRunner::send(std::vector<MetricsData> metricsData, Any, Ref<ImpressionsTracker> impressionsTracker) {
  // Read once per call, so all events sent together share the same page fields.
  const auto& activity = MetricsActivity::current();
  const auto context = MetricsFieldsContext::createFieldsContext(std::move(impressionsTracker),
                                                                 {{"participatingInSidewindReferral", false},
                                                                  {"pageFields", activity.pageFields},
                                                                  {"preloaded", activity.preloaded}});
  for (const auto& data : metricsData) {
    // An event with an id of its own gets a context extended by it; the shared context stays
    // unchanged for the events that follow.
    const auto& own = data.contextualOrrinId
                          ? context.addingValue(*data.contextualOrrinId, MetricsFieldsContext::orrinIdStringKey)
                          : context;
    metricsPipeline_->processAsync(data, own.values);
  }
}

}
