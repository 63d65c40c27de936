
/*
 * Checks the button presenters against a recording library and an object graph that is made anew
 * for each test. One Watcher plays the delegates and views and writes what it is told as strings,
 * so a test compares a whole sequence at once. Where the library would report progress, tests move
 * the state machines by hand. Tests that follow a show run the main run loop to let the answer
 * arrive before they look at the outcome.
 */
#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/DeviceCapacity.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Buttons/BookmarkButtonPresenter.h"
#include "AppFamily/MercatorKit/Buttons/DownloadButtonPresenter.h"
#include "AppFamily/MercatorKit/Buttons/FollowButtonPresenter.h"
#include "AppFamily/MercatorKit/Buttons/PodcastOfferButtonPresenter.h"
#include "AppFamily/MercatorKit/Metrics/MetricsController.h"
#include "AppFamily/MercatorKit/Metrics/Recorders.h"
#include "AppFamily/MercatorKit/Models/OfferDisplayProperties.h"
#include "AppFamily/MercatorKit/Models/ShowOffer.h"
#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "AppFamily/Testing.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controls/UIMenu.h"

namespace CorvinaKit::MercatorKit {
namespace {

using testing::ElementsAre;

// Drives the error path of a follow. The call isn't passed to the base class, so this override
// records nothing.
struct FailingLibrary : RecordingLibrary {
  Later<bool> follow(const std::string&, bool) override {
    const auto answer = make<Promise<bool>>();
    // Rejected before anyone listens, so the presenter's callback has to work for an answer that
    // is already there.
    answer->reject(make<Error>());
    return answer;
  }
};

// Plays all roles in one object, so calls to the view and to the delegate land in one list and
// their order is checked too.
struct Watcher : Object,
                 FollowButtonPresenterDelegate,
                 BookmarkButtonPresenterDelegate,
                 BookmarkButtonView,
                 DownloadButtonView,
                 PodcastOfferButtonPresenterView {
  void followStateDidChange(FollowState state, ZTPodcastEpisodeLimit limit, CapacityLevel capacity) override {
    states.push_back(caseName(state.kind));
    // Text is added only for what is out of the ordinary. A followed show without automatic
    // downloads gives "followed without downloads"; with downloads and enough room it is just
    // "followed".
    if (!limit.allowsAutomaticDownloads()) states.back() += " without downloads";
    if (capacity != CapacityLevel::enough) states.back() += ", " + caseName(capacity) + " on room";
    // Runs after the state is noted and while the presenter is still inside its transition, so a
    // test can drop the presenter at that very moment.
    if (state.kind == FollowState::Kind::inProgress && didStart) didStart();
  }
  void didWireView(BookmarkButtonPresenter&, EpisodeBookmarkState state) override {
    states.push_back("wired " + caseName(state));
  }
  void stateDidChange(BookmarkButtonPresenter&, EpisodeBookmarkState state) override {
    states.push_back("changed " + caseName(state));
  }
  void update(bool isBookmarked) override { states.push_back(isBookmarked ? "on" : "off"); }
  void update(DownloadButtonState state) override {
    states.push_back(caseName(state.kind) + " " + describe(state.fraction));
  }
  // The space is there even without a title, which is why a test expects "following " with a blank
  // at the end.
  void update(PodcastOfferState state) override { states.push_back(caseName(state.kind) + " " + state.title); }
  void showLoading() override {}
  void hideLoading() override {}
  void show(Ref<Error>) override {}
  void show(const std::string&, Theme) override {}
  void showProgress(double) override {}
  void showRedownload() override {}
  void perform(Ref<Action> action, Any) override { states.push_back("perform " + action->title().value()); }
  // Kept so that a test can send the tap itself.
  void addButtonTapped(TargetAction action) override { tap = action; }
  // Clears the action whatever target is passed, so an empty target afterwards shows that the
  // presenter has let go.
  void removeAllActions(const Object*) override { tap = {}; }

  // Hands over what was noted and leaves the list empty, so a later check would see only what came
  // after.
  std::vector<std::string> next() { return std::exchange(states, {}); }
  std::vector<std::string> states;
  Block didStart;
  TargetAction tap;
};

struct ButtonPresentersTest : testing::Test {
  ButtonPresentersTest() {
    resetFamily();
    graph = testObjectGraph();
    // Taken from the graph that the presenters get, so its calls are the ones they make.
    library = graph->inject<RecordingLibrary>();
  }
  Ref<BaseObjectGraph> graph;
  Ref<RecordingLibrary> library;
  Ref<Watcher> watcher = make<Watcher>();
};

// The first presenter is dropped while it reports inProgress. The second finds the show still
// pending, so its follow is ignored, and it hears "followed" when the first request is answered.
// The last follow is ignored too, as the show is followed by then. That leaves one library call
// for three follows.
TEST_F(ButtonPresentersTest, aFollowGoesOnWithoutItsPresenter) {
  auto presenter = make<FollowButtonPresenter>("show", false, graph);
  presenter->setDelegate(watcher);
  watcher->didStart = [&] { presenter.reset(); };  // as a view does that is evaluated anew
  presenter->follow();
  EXPECT_FALSE(presenter);
  // Cleared before the next setDelegate, which reports inProgress again and would otherwise reset
  // the second presenter as well.
  watcher->didStart = {};
  presenter = make<FollowButtonPresenter>("show", false, graph);
  presenter->setDelegate(watcher);
  presenter->follow();
  RunLoop::main().run(0);
  presenter->follow();
  EXPECT_THAT(watcher->next(), ElementsAre("notFollowed", "inProgress", "inProgress", "followed"));
  EXPECT_THAT(library->calls(), ElementsAre("follow(show, false)"));
  EXPECT_EQ(presenter->menu()->children().size(), 2u);
}

// The rejection brings back the state from before the request, which is the one that follow
// accepts.
TEST_F(ButtonPresentersTest, aFailedFollowCanBeRepeated) {
  const auto failing = make<FailingLibrary>();
  // The metrics controller gets the graph from before this assignment, as graph is replaced only
  // after the whole expression is evaluated.
  graph = graph->adding(Dependency::satisfying<LibraryActionControllerProtocol>(failing))
              ->adding(Dependency::satisfying<MetricsController>(make<MetricsController>(graph)));
  const auto presenter = make<FollowButtonPresenter>("show", false, graph);
  presenter->setDelegate(watcher);
  // Context and location are passed, though empty, so that the steps which add them to the event
  // run too.
  presenter->follow(InteractionContext(), {}, ChildAndParentLocation());
  RunLoop::main().run(0);
  EXPECT_THAT(watcher->next(), ElementsAre("notFollowed", "inProgress", "notFollowed"));
  // The click is there although the follow failed, because it is recorded before the library is
  // asked.
  EXPECT_EQ(graph->inject<InMemoryMetricsRecorder>()->events().at(0)["targetId"], "show");
}

TEST_F(ButtonPresentersTest, showsThatArentInTheStoreAreFollowedEachByItsFeed) {
  const auto offer = [](const char* feed) {
    const auto show = make<ShowOffer>();
    show->setFeedUrl(URL::parse(feed));
    return show;
  };
  const auto followed = make<FollowButtonPresenter>(offer("https://a.example/feed"), false, graph);
  followed->follow();
  RunLoop::main().run(0);
  // The two nils are the id and the location, which this offer was never given. The first false
  // says that it isn't explicit, the second that no success HUD is wanted.
  EXPECT_THAT(library->calls(), ElementsAre("subscribe(https://a.example/feed, nil, nil, false, false)"));
  EXPECT_EQ(followed->state().kind, FollowState::Kind::followed);
  const auto other = make<FollowButtonPresenter>(offer("https://b.example/feed"), false, graph);
  EXPECT_EQ(other->state().kind, FollowState::Kind::notFollowed);

  const auto nameless = make<FollowButtonPresenter>(make<ShowOffer>(), false, graph);
  const LogCapture log;
  nameless->follow();
  RunLoop::main().run(0);
  EXPECT_EQ(nameless->state().kind, FollowState::Kind::notFollowed) << "or all others would be followed, too";
  EXPECT_EQ(library->calls().size(), 1U);
  EXPECT_THAT(log.lines(), ElementsAre(testing::Field(&LogLine::type, LogType::error)));
}

TEST_F(ButtonPresentersTest, aFollowedShowTellsWhetherItsEpisodesAreDownloaded) {
  const auto presenter = make<FollowButtonPresenter>("show", false, graph);
  presenter->setDelegate(watcher);
  // The presenter observes this same machine, as both look it up by "show".
  const auto show = library->showStateController()->stateMachine("show");
  show->transition({ShowState::InLibrary{.isFollowed = true, .episodeLimit = {0}}});
  show->transition({ShowState::InLibrary{.isFollowed = true}});
  deviceCapacityLevel()->send(CapacityLevel::low);
  EXPECT_THAT(watcher->next(),
              ElementsAre("notFollowed", "followed without downloads", "followed", "followed, low on room"));
}

// The recording library notes a tap without changing the state, so the test makes the transition
// itself. Only then does the second tap ask for false. "on" comes before "changed bookmarked"
// because the view is told first.
TEST_F(ButtonPresentersTest, bookmarksFollowTheEpisode) {
  const EpisodeStateIdentifier episode = OrrinId{"42"};
  const auto presenter = make<BookmarkButtonPresenter>(episode, graph);
  presenter->setDelegate(watcher);
  presenter->setView(watcher);
  presenter->tap();
  library->episodeBookmarkStateController()->stateMachine(episode)->transition(EpisodeBookmarkState::bookmarked);
  presenter->tap();
  EXPECT_THAT(watcher->next(), ElementsAre("wired notBookmarked", "off", "on", "changed bookmarked"));
  EXPECT_THAT(library->calls(), ElementsAre("setBookmarked(42, true)", "setBookmarked(42, false)"));
}

// The first tap downloads "file", the name in the Downloadable state, and not "uuid". Waiting and
// running both cancel. The last tap adds no call, and as the watcher is no UIView, no menu opens
// either. notDownloaded is seen twice: once from setView, once from the move to Downloadable,
// which maps to the same kind.
TEST_F(ButtonPresentersTest, aDownloadStartsAndStops) {
  const auto presenter = make<DownloadButtonPresenter>("uuid", graph);
  const auto machine = library->episodeDownloadStateController()->stateMachine("uuid");
  presenter->setView(watcher);
  machine->transition({EpisodeDownloadState::Downloadable{"file"}});
  presenter->tap();
  machine->transition({EpisodeDownloadState::Downloading{.isIndeterminate = true}});
  presenter->tap();
  machine->transition({EpisodeDownloadState::Downloading{0.5}});
  presenter->tap();
  machine->transition({EpisodeDownloadState::Downloaded()});
  presenter->tap();
  EXPECT_THAT(watcher->next(),
              ElementsAre("notDownloaded 0.0", "notDownloaded 0.0", "waiting 0.0", "running 0.5", "downloaded 0.0"));
  EXPECT_THAT(library->calls(), ElementsAre("download(file, true)", "cancelDownload(uuid)", "cancelDownload(uuid)"));
}

TEST_F(ButtonPresentersTest, anOfferButtonShowsWhetherTheShowIsFollowed) {
  const auto show = make<ShowOffer>();
  show->setOrrinId({"1"});
  const auto action = make<Action>();
  action->setTitle("Follow");
  const auto presenter = make<PodcastOfferButtonPresenter>(OfferDisplayProperties{.showOffer = show, .title = "Get"},
                                                           action, library->showStateController());
  presenter->setView(watcher);
  // Sends the stored action as a button would. It reaches didTap, which hands the offer's action
  // back to the watcher.
  watcher->tap.send(watcher.get());
  library->showStateController()->stateMachine(OrrinId{"1"})->transition({ShowState::InLibrary{.isFollowed = true}});
  EXPECT_THAT(watcher->next(), ElementsAre("notFollowing Get", "perform Follow", "following "));
  // Passing no view has to take the action off the watcher, which the empty target then proves.
  presenter->setView({});
  EXPECT_FALSE(watcher->tap.target());
}

}
}
