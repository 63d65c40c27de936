/*
 * Checks the library handlers from outside: a state is set in a recording library, an action is
 * sent through a runner, and the recorded calls, purchase endings or spoken announcements are
 * compared. The fixture's app serves all tests, and the one about purchase endings also wires up a
 * runner of its own round a library that refuses. Announcements, reachability and the shared flow
 * controller are global, so the order of steps within a test matters.
 */
#include "CorvinaStoreUI/Actions/LibraryActionHandlers.h"

#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/EpisodeStateMachine.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/KestrelEngine/MetricsPipeline.h"
#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "AppFamily/MercatorKit/Store/NetworkObserver.h"
#include "CorvinaStoreUI/Actions/RootActionRunner.h"
#include "CorvinaStoreUI/Navigation/RootFlowController.h"
#include "CorvinaStoreUI/Navigation/RootSplitViewController.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controllers/UIAlertController.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/UIAccessible.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::ElementsAre;

// Answers a purchase at once, inside the call, with `answer`. The override records nothing, so
// `calls()` shows only what was done besides the purchase.
struct DecliningLibrary : RecordingLibrary {
  void purchaseItem(std::string, std::optional<std::string>, std::function<void(Ref<Error>)> completion) override {
    completion(answer);
  }
  Ref<Error> answer = make<Error>("declined");
};

struct LibraryActionHandlersTest : testing::Test {
  LibraryActionHandlersTest() {
    resetSystem();
    app = make<TestApp>(Device::phone());
  }

  // Whoever sends the action, as buttons, menus and rows do, the library's own state counts.
  template <class State>
  std::string happensWith(const Ref<Action>& action, const Ref<EpisodeStateMachine<State>>& of,
                          const State& state) const {
    const auto library = app->graph()->inject<RecordingLibrary>();
    of->transition(state);
    // Counted after the transition, so only calls made by the action are seen. Of several, the
    // last is returned; an empty string means there was none.
    const auto before = library->calls().size();
    app->run(action, app->page()->view());
    return library->calls().size() == before ? "" : library->calls().back();
  }
  Ref<TestApp> app;
};

TEST_F(LibraryActionHandlersTest, aTapDoesWhatItsButtonShows) {
  const auto library = app->graph()->inject<RecordingLibrary>();
  const auto offer = make<EpisodeOfferAction>();
  offer->setContentId({"5"});
  using Download = EpisodeDownloadState;
  const auto episode = library->episodeDownloadStateController()->stateMachine(OrrinId{"5"});
  // The "d" comes from the state, not from the action, whose content id is 5; the cancellation
  // below names the 5.
  EXPECT_EQ(happensWith(offer, episode, Download{Download::Downloadable{"d"}}), "download(d, false)");
  EXPECT_EQ(happensWith(offer, episode, Download{Download::Downloading{}}), "cancelDownload(5)");
  EXPECT_EQ(happensWith(offer, episode, Download{Download::Unknown{}}), "");
  // The handler only asks for a state refresh here, which isn't among the recorded calls.
  EXPECT_EQ(happensWith(offer, episode, Download{Download::Downloaded{}}), "");

  const auto follow = make<LibraryPodcastOfferAction>();
  const auto unfollow = make<LibraryPodcastUnfollowAction>();
  follow->setPodcastUuid("p");
  unfollow->setPodcastUuid("p");
  const ShowState followed{ShowState::InLibrary{.isFollowed = true}}, pending{ShowState::FollowPending{}};
  // The same "p" is tried as a uuid and as a store number; in the second round the handler finds
  // no follow under the uuid and looks again.
  for (const EpisodeStateIdentifier& id : {EpisodeStateIdentifier("p"), EpisodeStateIdentifier(OrrinId{"p"})}) {
    const auto show = library->showStateController()->stateMachine(id);
    EXPECT_EQ(happensWith(follow, show, ShowState{ShowState::NotFollowed{}}), "follow(p, false)");
    EXPECT_EQ(happensWith(follow, show, ShowState{ShowState::InLibrary{}}), "follow(p, false)");
    EXPECT_EQ(happensWith(follow, show, pending), "");
    EXPECT_EQ(happensWith(follow, show, followed), "");
    EXPECT_EQ(happensWith(unfollow, show, followed), "unfollow(p)");
    EXPECT_EQ(happensWith(unfollow, show, pending), "");
    // Otherwise the pending state left under the uuid would be found first in the next round and
    // hide the one under the number.
    show->transition({ShowState::NotFollowed{}});
  }
}

TEST_F(LibraryActionHandlersTest, whoWaitsForAPurchaseAlwaysHearsOfItsEnd) {
  const LogCapture log;
  const auto offer = make<ChannelOfferAction>();
  std::vector<bool> ends;
  const auto waiting = offer->addCompletionHandler([&](bool success) { ends.push_back(success); });
  app->run(offer);
  EXPECT_THAT(ends, ElementsAre(true));

  const auto library = make<DecliningLibrary>();
  const auto page = make<UIViewController>();
  const auto graph = app->graph()->adding(Dependency::satisfying<LibraryDataProviderProtocol>(library));
  // The handler takes its library from the flow controller, so the refusing library has to be in
  // the graph of the shared one.
  RootFlowController::setShared(make<RootFlowController>(page, graph));
  const auto runner = make<RootActionRunner>(page, graph->inject<MetricsPipeline>(), library);
  runner->handle(offer, {}, nullptr);
  RunLoop::main().run(1);
  EXPECT_FALSE(UIAccessibility::posted().empty());
  // Clears what the failure announced, so that the next check sees the cancellation alone.
  UIAccessibility::reset();
  library->answer = make<PurchaseCancelled>();  // by closing the payment sheet
  runner->handle(offer, {}, nullptr);
  RunLoop::main().run(1);
  EXPECT_TRUE(UIAccessibility::posted().empty()) << "neither thanks nor a fault";
  RootFlowController::setShared(nullptr);
  runner->handle(offer, {}, nullptr);  // nobody could sell it
  RunLoop::main().run(1);
  // In order: sold by the app's library, declined, cancelled, and no library to ask.
  EXPECT_THAT(ends, ElementsAre(true, false, false, false));
  // No follow and no feed update came after the failed purchases.
  EXPECT_THAT(library->calls(), testing::IsEmpty());
}

TEST_F(LibraryActionHandlersTest, theListenerHearsHowAPurchaseEnded) {
  const auto library = app->graph()->inject<RecordingLibrary>();
  struct Case {
    bool isSelling, isOnline;
    std::string said;
  };
  for (const auto& [isSelling, isOnline, said] :
       {Case{true, true, "You’re subscribed"}, Case{false, true, "Something Went Wrong, Please try again later."},
        Case{false, false, "Something Went Wrong, You’re Offline"}}) {
    SCOPED_TRACE(said);
    library->setSelling(isSelling);
    NetworkObserver::setReachable(isOnline);
    app->run(make<ChannelOfferAction>());
    // An assertion that ends the test, because `back()` below needs at least one announcement.
    ASSERT_FALSE(UIAccessibility::posted().empty());
    EXPECT_EQ(UIAccessibility::posted().back().text, said);
    const auto alert = as<UIAlertController>(app->splitView()->presentedViewController());
    EXPECT_EQ(!alert, isSelling);
    // The alert has to go, or the next case could find it still presented.
    if (alert) alert->dismiss(false);
  }
  NetworkObserver::setReachable(true);
}

TEST_F(LibraryActionHandlersTest, aChannelIsBoughtOnceAtATimeWhateverThePage) {
  const auto offer = [](const std::string& channel, const std::string& plan) {
    const auto offer = make<ChannelOfferAction>();
    offer->setChannelOrrinId(OrrinId{channel});
    offer->setBuyParams(plan);
    return offer;
  };
  const auto sheet = offer("9001", "monthly"), banner = offer("9001", "yearly"), other = offer("9002", "monthly");
  std::vector<bool> ends;
  const auto waiting = banner->addCompletionHandler([&](bool success) { ends.push_back(success); });
  // Starts the purchase without asking the library, so it stays open until the test ends it.
  sheet->begin();
  // Running goes by channel: the yearly plan for 9001 is held up by the monthly one for 9001,
  // while 9002 stays free.
  EXPECT_TRUE(banner->isRunning());
  EXPECT_FALSE(banner->isBeingBought());
  EXPECT_FALSE(other->isRunning());
  const auto purchases = [&] { return app->graph()->inject<RecordingLibrary>()->calls().size(); };
  const auto before = purchases();
  app->run(banner);
  EXPECT_EQ(purchases(), before);
  EXPECT_THAT(ends, testing::IsEmpty());
  // Ending the sheet's purchase also reaches the handler that was added to the banner, once the
  // run loop has had a turn.
  sheet->performCompletionHandlers(true);
  RunLoop::main().run(0);
  EXPECT_THAT(ends, ElementsAre(true));
  EXPECT_FALSE(banner->isRunning());
}

}
}
