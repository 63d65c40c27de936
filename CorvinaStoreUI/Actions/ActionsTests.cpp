// What a tap asks for happens, whatever kind of action a catalogue document brings, and however damaged it is.
#include <gmock/gmock.h>

#include <algorithm>

#include "AppFamily/CorvinaFoundation/EpisodeStateMachine.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/KestrelEngine/MetricsPipeline.h"
#include "AppFamily/MercatorKit/Actions/DialogActions.h"
#include "AppFamily/MercatorKit/Actions/LibraryActions.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Actions/PlayActions.h"
#include "AppFamily/MercatorKit/Actions/RequestActions.h"
#include "AppFamily/MercatorKit/Base/ModelTypes.h"
#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "AppFamily/MercatorKit/Store/FileStoreDataProvider.h"
#include "AppFamily/Services/ACAccountStore.h"
#include "CorvinaStoreUI/Account/AccountSectionSupplementaryView.h"
#include "CorvinaStoreUI/Account/AccountViewController.h"
#include "CorvinaStoreUI/Actions/RootActionRunner.h"
#include "CorvinaStoreUI/Navigation/FlowNavigationController.h"
#include "CorvinaStoreUI/Navigation/RootFlowController.h"
#include "CorvinaStoreUI/Navigation/RootSplitViewController.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Foundation/LSApplicationWorkspace.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Foundation/Text.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Controllers/UIAlertController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UITextField.h"
#include "Platform/UIKit/UIScene.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::ElementsAre;

// One document and the trace it should leave. The trace follows the order in which happensWith()
// collects things, not the order in time: player calls, library calls, opened addresses and apps,
// what is presented, a new page, a toast.
struct Case {
  const char* action;
  const char* expected;  // what the services were asked for and what opened
};

const Case cases[] = {
    // Navigation
    {R"({"type":"FlowAction","page":"shows"})", "a page"},
    {R"({"type":"FlowAction","page":"shows","presentationContext":"presentModal"})", "FlowNavigationController"},
    {R"({"type":"PopoverAction","flowAction":{"type":"FlowAction","page":"shows",
         "presentationContext":"presentPopover"}})",
     "FlowNavigationController"},
    {R"({"type":"TabChangeAction","navigationTab":"browse","actions":[{"type":"FlowAction","page":"shows"}]})",
     "prepareForTabChange(true); a page"},
    {R"({"type":"StationEpisodeDetailsFlowAction","page":"stationEpisodeDetails","pageUrl":"e","stationUuid":"s"})",
     "episodeDetails(e, s); a page"},
    {R"({"type":"StationShowEpisodesFlowAction","page":"stationShowEpisodes","stationUuid":"s","stationShowUuid":"t",
         "podcastUuid":"p"})",
     "a page"},
    {R"({"type":"NavigateBackAction"})", ""},
    {R"({"type":"DismissAction"})", ""},
    {R"({"type":"PopToRootAction"})", ""},
    {R"({"type":"SearchAction","term":"trains"})", ""},
    {R"({"type":"PresentNowPlayingAction"})", "presentNowPlaying(true)"},
    {R"({"type":"UpsellDismissingAction"})", ""},
    {R"({"type":"MenuAction"})", ""},
    {R"({"type":"Action","title":"nothing"})", ""},
    // Dialogs
    {R"({"type":"SheetAction","sheetTitle":"Sort","isCancelable":true,
         "actions":[{"type":"PresentNowPlayingAction","title":"Player"}]})",
     "Sort [Player, Cancel]"},
    {R"({"type":"SheetAction","sheetTitle":"No way on","actions":[]})", "No way on [Cancel]"},
    {R"({"type":"AlertAction","title":"Thanks","isCancelable":true})", "Thanks [OK]"},
    {R"({"type":"AlertAction","title":"No way on"})", "No way on [OK]"},
    {R"({"type":"AlertAction","title":"Sure?","isCancelable":true,
         "buttonActions":[{"type":"PresentNowPlayingAction","title":"Yes"}]})",
     "Sure? [Cancel, Yes]"},
    {R"({"type":"AlertAction","title":"Sent","style":"toast"})", "a toast"},
    {R"({"type":"AlertAction","title":"Sign in to buy","style":"authenticate"})",
     "the account's page, Account, Sign in to buy"},
    {R"({"type":"AlertAction","title":"Unused","style":"authneticateEnableAccountCreation"})",
     "the account's page, Account"},
    {R"({"type":"ShareSheetAction","data":{"items":[{"text":"Night Trains"}]}})", "ActivityViewController"},
    {R"({"type":"CompoundAction","actions":[{"type":"PresentNowPlayingAction"},{"type":"CompoundAction","actions":[
         {"type":"ExternalUrlAction","url":"https://a.example/"}]},{"type":"StoreEpisodePlayAction","episodeId":"5"}]})",
     "presentNowPlaying(true); playEpisode(5); url https://a.example/"},
    // Playback
    {R"({"type":"PlayAction","episodeOffer":{"orrinId":"5"}})", "playOffer(5)"},
    {R"({"type":"PlayPauseAction","episodeOffer":{"orrinId":"5"}})", "playOffer(5)"},
    {R"({"type":"PlayPauseQueueAction","episodeOffer":{"orrinId":"5"}})", "playOffer(5, nil)"},
    {R"({"type":"LibraryPlayAction","episodeUuid":"e"})", "play(e, nil, false, 0, nil, nil)"},
    {R"({"type":"LibraryPlayPauseAction","episodeUuid":"e","isWidgetPlayButton":true,"isSmartPlayButton":true})",
     "play(e, nil, true, 0, nil, 15)"},
    {R"({"type":"PlayStationAction","stationUuid":"s"})", "playStation(s, nil)"},
    {R"({"type":"PlayPauseStationAction","stationUuid":"s","episodeUuid":"e"})", "playStation(s, e)"},
    {R"({"type":"PodcastPlayAction","showId":"7"})", "playShow(7)"},
    {R"({"type":"StoreEpisodePlayAction","episodeId":"5"})", "playEpisode(5)"},
    {R"({"type":"SeekToTimestampAndPlayAction","episodeId":"5","timestamp":12.5})", "seekAndPlay(5, 12.5)"},
    {R"({"type":"ShowLibraryPodcastAction","podcastUUID":"p"})", "showLibraryPodcast(p, 2, false)"},
    // Menus
    {R"({"type":"EpisodeContextAction","episodeOffer":{"orrinId":"5"}})", "presentEpisodeOfferActions(5)"},
    {R"({"type":"PodcastContextAction","podcastOffer":{"orrinId":"7"}})", "presentShowOfferActions(7)"},
    {R"({"type":"LibraryEpisodeContextAction","episodeUuid":"e"})", "presentLibraryEpisodeActions(e, nil)"},
    {R"({"type":"LibraryPodcastContextAction","podcastUuid":"p"})", "presentLibraryShowActions(p, nil)"},
    // The library
    {R"({"type":"PodcastOfferAction","podcastOffer":{"orrinId":"7","contentRating":"explicit"}})",
     "subscribe(nil, 7, nil, true, false)"},
    {R"({"type":"PodcastOfferAction","podcastOffer":{"feedUrl":"https://a.example/feed"}})",
     "subscribe(https://a.example/feed, nil, nil, false, false)"},
    {R"({"type":"PodcastOfferAction","podcastOffer":{}})", ""},
    {R"({"type":"EpisodeOfferAction","contentId":"5"})", "download(what the state names, false)"},
    {R"({"type":"LibraryEpisodeOfferAction","episodeUuid":"e"})", "download(e, false)"},
    {R"({"type":"LibraryPodcastOfferAction","podcastUuid":"p"})", ""},
    {R"({"type":"LibraryPodcastUnfollowAction","podcastUuid":"p"})", "unfollow(p)"},
    {R"({"type":"ChannelOfferAction","buyParams":"b","showOrrinId":"7"})",
     "purchaseItem(b, <scene>); subscribe(nil, 7, nil, false, true); updateAllFeeds()"},
    // Beyond the app
    {R"({"type":"ExternalUrlAction","url":"https://a.example/?token=secret"})", "url https://a.example/?token=secret"},
    {R"({"type":"ExternalUrlAction","url":"a.example/b"})", "url https://a.example/b"},
    {R"({"type":"ExternalUrlAction","url":"//a.example/b"})", "url https://a.example/b"},
    {R"({"type":"ExternalUrlAction","url":"https://a.example/","isSensitive":true})",
     "sensitiveURL https://a.example/"},
    {R"({"type":"ExternalUrlAction","url":"https://a.example/","requiresSignedInUser":true})",
     "the account's page, Account"},
    {R"({"type":"OpenExternalAppAction","bundleId":"b"})", "application b"},
    {R"({"type":"OpenExternalAppAction","bundleId":"b","requiresSignedInUser":true})", "the account's page, Account"},
    {R"({"type":"OAuthAction","oAuthOrrinId":"9","authorizationURL":"https://a.example/?code=secret"})",
     "the account's page, Account"},
    {R"({"type":"ResumeOAuthAction","redirectURL":"https://a.example/?code=secret#secret"})",
     "resumeThirdPartySubscription(https://a.example/?code=secret#secret)"},
    {R"({"type":"HttpAction","request":{"url":"https://catalogue.example/rate?note=secret","method":"POST"},
         "successAction":{"type":"AlertAction","title":"Rated","isCancelable":true}})",
     "Rated [OK]"},
    {R"({"type":"HttpAction","request":{"url":"https://catalogue.example/nowhere?note=secret"},
         "failureAction":{"type":"AlertAction","title":"Not rated","isCancelable":true}})",
     "Not rated [OK]"},
    {R"({"type":"HttpTemplateAction","title":"Report","url":"https://catalogue.example/report"})",
     "Report [Cancel, OK]"},
};

struct ActionsTest : testing::Test {
  ActionsTest() {
    resetSystem();
    app = make<TestApp>(Device::phone());
    library = app->graph()->inject<RecordingLibrary>();
    player = app->graph()->inject<RecordingEpisodeController>();
    // The cases name episodes in two ways, by the id "5" and by the uuid "e", so both get a state
    // from which a download can start. The text given here is what the EpisodeOfferAction case
    // expects as the argument of download().
    for (const auto& episode : {EpisodeStateIdentifier(OrrinId{"5"}), EpisodeStateIdentifier("e")})
      library->episodeDownloadStateController()->stateMachine(episode)->transition(
          {EpisodeDownloadState::Downloadable{"what the state names"}});
    // The case that unfollows show "p" needs a show that is in the library and followed.
    library->showStateController()->stateMachine("p")->transition({ShowState::InLibrary{.isFollowed = true}});
  }

  // Answers null both when the document can't be read and when reading it gives no action, so a
  // caller that feeds it damaged documents has just one thing to check.
  static Ref<Action> read(const JSON& json) {
    JSONContext context;
    const auto action = fromJSON<Action>(json, context);
    return action ? action.value() : nullptr;
  }

  // Runs it and puts everything back.
  std::string happensWith(const Ref<Action>& action, const Any& from) {
    // The recorders keep their calls from one action to the next. These counts mark where the new
    // ones begin.
    const auto playerCalls = player->calls().size(), libraryCalls = library->calls().size();
    const auto requests = LSApplicationWorkspace::defaultWorkspace().requests().size();
    const auto page = app->page();
    runAction(action, from, *page->view());
    RunLoop::main().run(1.5);  // a toast still shows
    std::vector<std::string> happened;
    // "since" is the number of calls there were before the run, and so the index of the first new
    // one: with 3 before and 5 after, those at 3 and 4 are added.
    const auto add = [&](const std::vector<std::string>& calls, std::size_t since) {
      happened.insert(happened.end(), calls.begin() + std::ptrdiff_t(since), calls.end());
    };
    add(player->calls(), playerCalls);
    add(library->calls(), libraryCalls);
    // Addresses and apps handed to the system are written as their kind and target, such as
    // "application b".
    for (auto index = requests; index < LSApplicationWorkspace::defaultWorkspace().requests().size(); ++index) {
      const auto& request = LSApplicationWorkspace::defaultWorkspace().requests()[index];
      happened.push_back(caseName(request.kind) + " " + request.target);
    }
    // The controller is described while it is still presented, and then dismissed without
    // animation, so that the next action starts with nothing on top.
    if (const auto presented = app->splitView()->presentedViewController()) {
      happened.push_back(description(presented));
      app->splitView()->dismiss(false);
    }
    // The page now showing is compared with the one from before the run. This has to come before
    // the stack is popped to its root, which would hide the difference.
    if (app->page() != page) happened.push_back("a page");
    // A toast is known by its window, the only thing here that makes a second one. Its text isn't
    // looked at.
    if (UIApplication::shared()->windows().size() > 1) happened.push_back("a toast");
    app->stack()->popToRootViewController(false);
    // The wait lets a toast go away and transitions end. A window left over from this action would
    // be counted as a toast of the next one.
    RunLoop::main().run(3);
    return joined(happened, "; ");
  }

  // There are three forms of answer: the account's page with its title and, where there is one,
  // the reason for asking; an alert as its title and buttons, such as "Sure? [Cancel, Yes]"; and
  // the bare type name for everything else. A missing title is written as "nil".
  static std::string description(const Ref<UIViewController>& presented) {
    const auto stack = as<UINavigationController>(presented);
    if (const auto account = stack ? as<AccountViewController>(stack->topViewController()) : nullptr) {
      // The reason to sign in stands in the footer of the first section. For the alert "Sign in to
      // buy" that is the action's title; without a reason the label has no text, and the answer
      // ends after the page's title.
      const auto below = account->collectionView()->supplementaryView(UICollectionElementKindSectionFooter, {0, 0});
      const auto reason = as<AccountSectionSupplementaryView>(below)->titleLabel()->text();
      return "the account's page, " + account->title().value_or("nil") + (reason ? ", " + *reason : "");
    }
    const auto alert = as<UIAlertController>(presented);
    if (!alert) return typeName(*presented);
    std::vector<std::string> buttons;
    for (const auto& action : alert->actions()) buttons.push_back(action->title().value_or("nil"));
    return alert->title().value_or("nil") + " [" + joined(buttons, ", ") + "]";
  }

  Ref<UIAlertController> alert() const { return as<UIAlertController>(app->splitView()->presentedViewController()); }

  Ref<TestApp> app;
  // Both recorders are taken from the app's own graph, so what the actions ask for while the app
  // runs them ends up here.
  Ref<RecordingLibrary> library;
  Ref<RecordingEpisodeController> player;
};

// Makes one object of each model type and, if it is an action, looks for its name in the table.
// The whole text "type":"PlayAction" is searched for, quotes included, so LibraryPlayAction
// doesn't pass for PlayAction. A space after the colon in a new case would keep it from being
// found. Actions nested in another one count as well.
TEST(Actions, haveALineAbove) {
  std::string lines;
  for (const auto& each : cases) lines += each.action;
  for (const auto& type : modelTypes()) {
    const bool isAction = as<Action>(modelMaker(type)()) != nullptr;
    EXPECT_TRUE(!isAction || lines.find("\"type\":\"" + type + "\"") != std::string::npos)
        << "Each kind of action has a line in this file; none has " << type;
  }
}

// Runs the whole table in one app, one case after the other, so happensWith() has to leave nothing
// behind for the next.
TEST_F(ActionsTest, everyKindDoesItsWork) {
  const LogCapture log;
  // This document lets the HttpAction to "rate" succeed and lead to "Rated". Nothing is set for
  // "nowhere", so that request fails and leads to "Not rated". The word "secret" is in the answer
  // as well as in addresses of the table, so the check of the log below covers both.
  app->graph()->inject<FileStoreDataProvider>()->setDocument(*URL::parse("https://catalogue.example/rate"),
                                                             {{"secret", true}});
  // The identifier belongs to the running window, so the table can only hold "<scene>" in its
  // place.
  const auto scene = app->window()->windowScene()->persistentIdentifier();
  for (const auto& [text, expected] : cases) {
    const auto action = read(parseJSON(text).value());
    ASSERT_TRUE(action) << text;
    EXPECT_EQ(happensWith(action, app->page()->view()), replacingAll(expected, "<scene>", scene)) << text;
  }
  // Two texts of each log line are checked for different things: the public one must not repeat
  // the "secret" of an address or answer, and the full one must not say that an action found no
  // runner.
  for (const auto& line : log.lines()) {
    EXPECT_THAT(line.publicMessage, testing::Not(testing::HasSubstr("secret")));
    EXPECT_THAT(line.message, testing::Not(testing::HasSubstr("No action runner knows")));
  }
}

// Calls with the document once for each value in it, at any depth, that is missing or of another type.
void forEachDamage(JSON& document, JSON& part, const std::function<void()>& damaged) {
  // Arrays are walked as well, so that the actions in a list are damaged from within and not only
  // the list as a whole.
  if (part.isArray())
    for (auto& element : part) forEachDamage(document, element, damaged);
  // The members are copied first, because the loop below erases and restores them in the very
  // object that it would otherwise be walking through.
  std::vector<std::pair<std::string, JSON>> members;
  for (const auto& [key, value] : part.items()) members.emplace_back(key, value);
  for (const auto& [key, value] : members) {
    // The type stays whole at every depth, since it decides which kind of action is read. Without
    // it the damage to the other members would no longer be tried on that kind.
    if (key == "type") continue;
    // The inner values come first, while this one is still whole. Each call restores what it
    // changed, so just one value is damaged at any time.
    forEachDamage(document, part[key], damaged);
    // An array with a number in it is neither a text, a number, a flag nor an object. Where a list
    // is expected, as in "actions", the 7 is an element of the wrong type. A document with the
    // single member "showId" thus gives two calls: one with [7] in its place and one without it.
    part[key] = JSON::array({7});
    damaged();
    part.erase(key);
    damaged();
    part[key] = value;
  }
}

// What a damaged action does is not compared with anything, since a missing value may well change
// it. It only has to get through, and the app has to work as before at the end.
TEST_F(ActionsTest, damagedDocumentsDoNoHarm) {
  const LogCapture log;
  for (const auto& each : cases) {
    auto document = parseJSON(each.action).value();
    // The document is passed both as the whole and as the part to begin with. Parts are references
    // into it, so reading the whole always sees the present damage.
    forEachDamage(document, document, [&] {
      const auto action = read(document);
      if (!action) return;
      happensWith(action, app->page()->view());
      // The second run has no sender, which takes the ways that have no view or button to open
      // from.
      happensWith(action, {});
    });
  }
  // A whole action still has its usual effect, so nothing before it left the app stuck.
  EXPECT_EQ(happensWith(make<PresentNowPlayingAction>(), {}), "presentNowPlaying(true)");
}

TEST_F(ActionsTest, nothingHappensWithoutAPlaceForIt) {
  const LogCapture log;
  // The view is a temporary that nothing else here holds, so the runner is left without a target
  // as soon as it has been made.
  const auto runner = make<RootActionRunner>(make<UIView>(), app->graph()->inject<MetricsPipeline>(), library);
  for (const auto& each : cases) {
    const auto action = read(parseJSON(each.action).value());
    // Counted anew for each case, so that one unexpected call fails that case alone and the
    // message names it.
    const auto playerCalls = player->calls().size();
    runner->handle(action, app->page()->view(), nullptr);  // its target has gone
    EXPECT_EQ(player->calls().size(), playerCalls) << each.action;
  }
}

}
}
