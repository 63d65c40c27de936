/*
 * Carries out follows, downloads and purchases through the library that the runner's flow
 * controller provides. Follow requests are sent off and only their errors logged, while
 * unfollowing and buying go on in a callback once the library answers. Without a flow controller
 * the handlers do nothing, except that a purchase reports failure to whoever waits for it. A
 * purchase brackets its work with `begin` and `performCompletionHandlers`, so that a second one is
 * turned away meanwhile.
 */
#include "CorvinaStoreUI/Actions/LibraryActionHandlers.h"

#include <optional>
#include <string>

#include "AppFamily/CorvinaFoundation/EpisodeStateMachine.h"
#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaFoundation/PurchaseControllerProtocol.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/KestrelEngine/Promise.h"
#include "AppFamily/MercatorKit/Actions/DialogActions.h"
#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Models/ShowOffer.h"
#include "AppFamily/MercatorKit/Services/Following.h"
#include "AppFamily/MercatorKit/Services/LibraryServices.h"
#include "CorvinaStoreUI/Actions/FlowActionRunner.h"
#include "CorvinaStoreUI/Navigation/BaseFlowController.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/UIKit/Accessibility/Announcements.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIScene.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {

static Ref<LibraryDataProviderProtocol> libraryOf(const ActionContext& context) {
  const auto flow = context.runner->flowController();
  return flow ? flow->libraryDataProvider() : nullptr;
}

static void logFailure(const Later<bool>& answer) {
  answerOf(answer)->then([](const Result<bool>& result) {
    // An answer of false passes unlogged; only an error is written down.
    if (!result) Loggers::purchases().error("Couldn't follow: %{public}@", result.error()->localizedDescription());
  });
}

void run(const Ref<PodcastOfferAction>& action, const ActionContext& context) {
  const auto library = libraryOf(context);
  const auto offer = action->podcastOffer();
  if (!library || !offer) return;
  logFailure(follow(*offer, *library->libraryActionController(), action->displaySuccessHUD()));
}

// `toDownload`: what the library is asked for; none: what the state names.
static void downloadOrCancel(const EpisodeStateIdentifier& episode, const std::optional<std::string>& toDownload,
                             const ActionContext& context) {
  const auto library = libraryOf(context);
  if (!library) return;
  // Read at the time of the tap, so the same action starts a download at first and cancels it on a
  // second tap while it runs.
  const auto state = library->episodeDownloadStateController()->stateMachine(episode)->currentState();
  match(
      state.value, [](const EpisodeDownloadState::Unknown&) {},
      [&](const EpisodeDownloadState::Downloadable& downloadable) {
        // An `EpisodeOfferAction` passes no identifier to download, so the state's own is used:
        // content id 5 in the state `Downloadable{"d"}` downloads "d".
        library->libraryActionController()->download(toDownload.value_or(downloadable.episode), false);
      },
      [&](const EpisodeDownloadState::Downloading&) { library->libraryActionController()->cancelDownload(episode); },
      [&](const EpisodeDownloadState::Downloaded&) {
        library->episodeDownloadStateController()->refreshState(episode);
      });
}

void run(const Ref<EpisodeOfferAction>& action, const ActionContext& context) {
  downloadOrCancel(action->contentId(), {}, context);
}

void run(const Ref<LibraryEpisodeOfferAction>& action, const ActionContext& context) {
  downloadOrCancel(action->episodeUuid(), action->episodeUuid(), context);
}

// Pages of the library name a show by its uuid, those of the store by its number there.
static ShowState stateOf(const std::string& show, LibraryDataProviderProtocol& library) {
  const auto states = library.showStateController();
  const auto state = states->stateMachine(show)->currentState();
  // `NotFollowed` or `Unknown` under the uuid proves nothing, as the string may be a store number,
  // so it is looked up again as an `OrrinId`. If "p" is unknown as a uuid but followed as a
  // number, the answer is followed. Any other state found first is final, `FollowPending`
  // included.
  const bool isElsewhere = state == ShowState{ShowState::NotFollowed{}} || state == ShowState{ShowState::Unknown{}};
  return isElsewhere ? states->stateMachine(OrrinId{show})->currentState() : state;
}

void run(const Ref<LibraryPodcastOfferAction>& action, const ActionContext& context) {
  const auto library = libraryOf(context);
  if (!library) return;
  const auto state = stateOf(action->podcastUuid(), *library);
  // A pending follow doesn't count as subscribed, so without this check a second tap would ask for
  // it again.
  const bool isPending = std::holds_alternative<ShowState::FollowPending>(state.value);
  if (!isPending && !state.isSubscribed())
    logFailure(library->libraryActionController()->follow(action->podcastUuid(), action->displaySuccessHUD()));
}

void run(const Ref<LibraryPodcastUnfollowAction>& action, const ActionContext& context) {
  // `BaseFlowController` is needed for its dependency graph; with another kind of flow controller
  // nothing happens.
  const auto flow = as<BaseFlowController>(context.runner->flowController());
  if (!flow || !stateOf(action->podcastUuid(), *flow->libraryDataProvider()).isSubscribed()) return;
  // Fetched before the request and held by the callback, which then needs neither the flow
  // controller nor its graph when the answer comes.
  const auto removal = flow->dependencyGraph()->inject<LibraryRemovalControllerProtocol>();
  const auto unfollowed =
      answerOf(flow->libraryDataProvider()->libraryActionController()->unfollow(action->podcastUuid()));
  unfollowed->then([action, removal](const Result<bool>& result) {
    if (!result) return Loggers::purchases().error("%{public}@", result.error()->localizedDescription());
    if (!result.value()) MCRLog("Unsubscribe unsuccessful", LogType::error);
    // Without a source there is nowhere to present from, so no controller is asked for; if the
    // removal controller gives null, nothing is shown.
    const auto next = action->source() ? removal->viewController(action->podcastUuid()) : nullptr;
    if (next) action->source()->present(next);
  });
}

static std::optional<std::string> sceneIdentifier(const Ref<UIView>& view) {
  // The view's own window comes first, so that with several windows open the purchase names the
  // scene it was started in. The delegate's window stands in for a missing view or one that is in
  // no window.
  auto window = view ? view->window() : nullptr;
  if (!window) window = UIApplication::shared()->delegateWindow();
  const auto scene = window ? window->windowScene() : nullptr;
  return scene ? std::optional(scene->persistentIdentifier()) : std::nullopt;
}

static void tellThatPurchaseFailed(const Error& error, const ActionContext& context) {
  const auto alert = make<AlertAction>();
  alert->setTitle(localizedString("ERROR_TITLE"));
  alert->setMessage(explanation(error));
  context.runner->handle(alert, context.sender, nullptr);
}

static void didPurchase(const ChannelOfferAction& action, const ActionContext& context, const Ref<Error>& error) {
  const auto& logger = Loggers::purchases();
  // Must precede the general check, since a cancellation arrives as an error too and would
  // otherwise bring up the failure alert.
  if (as<PurchaseCancelled>(error)) return logger.log(LogType::default_, "The purchase was cancelled.");
  if (error) {
    logger.error("ChannelOfferAction: purchase failed with error: %{public}s", error->localizedDescription());
    return tellThatPurchaseFailed(*error, context);
  }
  announce(localizedString("PURCHASE_SUCCEEDED"), {});
  // Looked up again because the flow controller may have gone while the payment ran; the purchase
  // is then still announced, but nothing is followed or updated.
  const auto library = libraryOf(context);
  const auto controller = library ? library->libraryActionController() : nullptr;
  if (action.showOrrinId() && controller) {
    logger.log(LogType::default_, "Following show %s for new subscription.", *action.showOrrinId());
    logFailure(controller->subscribe({}, action.showOrrinId(), {}, false, true));
  }
  if (!isFeatureEnabled(Corvina::storeBothFreeAndPaidURLs)) {
    logger.log(LogType::default_, "Updating all feeds for subscription change.");
    if (controller) controller->updateAllFeeds();
  }
  logger.log(LogType::default_, "Successfully purchased item.");
}

void run(const Ref<ChannelOfferAction>& action, const ActionContext& context) {
  const auto& logger = Loggers::purchases();
  // Only for the log, where 0 stands for a missing or unreadable number.
  const auto channel = action->channelOrrinId() ? action->channelOrrinId()->longValue().value_or(0) : 0;
  logger.log(LogType::default_, "Handling ChannelOfferAction for channel: %lld", channel);
  const auto library = libraryOf(context);
  if (!library) {
    logger.error("Could not find flow controller when handling action.");
    return action->performCompletionHandlers(false);  // a button is waiting
  }
  if (action->isRunning()) return;  // from another page; whoever waits hears of its end
  // Has to precede `purchaseItem`, which may answer before it returns; begun afterwards, a
  // finished purchase would count as running and block the next one.
  action->begin();
  library->purchaseController()->purchaseItem(action->buyParams(), sceneIdentifier(context.view),
                                              [action, context](const Ref<Error>& error) {
                                                // The outcome is told and the follow-up work started
                                                // before the completion handlers are called. A
                                                // cancellation reaches them as false, just like a
                                                // failure.
                                                didPurchase(*action, context, error);
                                                action->performCompletionHandlers(!error);
                                              });
}

}
