// Play buttons of headers, heroes and search results.
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Models/Episode.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "CorvinaStoreUI/Playback/CompactPlayButton.h"
#include "CorvinaStoreUI/Playback/DownloadProgressViewStyle.h"
#include "CorvinaStoreUI/Playback/PlayButtonWrapper.h"
#include "CorvinaStoreUI/Playback/SmartPlayButtonController.h"
#include "CorvinaStoreUI/Playback/Testing.h"
#include "Platform/Foundation/FeatureFlags.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIFeedbackGenerator.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/Vellum/Testing.h"
#include "Platform/Vellum/Vellum.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// Puts a button on the fixture's page, so that a tap on it runs its action through the page's
// runner, where the tests look it up. The controller is built from the graph as it is at that
// moment, so a test that needs another dependency must replace the graph before it asks for a
// controller.
struct SmartPlayButtonTest : PlaybackTest {
  SmartPlayButtonTest() {
    button->setFrame({20, 100, 200, 44});
    page->view()->addSubview(button);
  }
  Ref<SmartPlayButtonController> controller(SmartPlayContext context,
                                            SmartPlayPlatformContext platform = SmartPlayPlatformContext::iOS) const {
    return make<SmartPlayButtonController>(button, context, platform, graph);
  }
  std::string title() const { return button->title(UIControl::State::normal).value_or(""); }
  Ref<UIButton> button = make<UIButton>();
};

// Each row gives one episode and the title expected on a phone and on a car display. The rows
// cover a serial show with and without its season and number, trailers with and without a season,
// and an episodic show set to begin with its first or its latest episode.
TEST_F(SmartPlayButtonTest, saysWhichEpisodeAShowBeginsWith) {
  using Type = EpisodeType;
  struct Case {
    SmartPlayEpisode episode;
    std::string title, onCarDisplay;
  };
  const auto serial = [](Type type, std::optional<std::int64_t> season, std::optional<std::int64_t> number) {
    return SmartPlayEpisode{.type = type, .showType = ShowType::serial, .number = number, .seasonNumber = season};
  };
  for (const auto& [episode, title, onCarDisplay] : {
           Case{serial(Type::full, 1, 1), "First Episode", "First Episode"},
           Case{serial(Type::full, 2, 3), "S2, E3", "Next Episode"},
           Case{serial(Type::full, 2024, 12), "S2024, E12", "Next Episode"},
           Case{serial(Type::full, 2, {}), "Play", "Play"},
           Case{serial(Type::full, {}, 3), "Play", "Play"},
           Case{serial(Type::trailer, 3, {}), "Season 3 Trailer", "Season 3 Trailer"},
           Case{serial(Type::trailer, {}, {}), "Play Trailer", "Trailer"},
           Case{{.type = Type::trailer}, "Play Trailer", "Trailer"},
           Case{{.showTypeSetting = 4}, "Play", "First Episode"},
           Case{{.showTypeSetting = 1}, "Latest Episode", "Latest Episode"},
       }) {
    for (const auto platform : {SmartPlayPlatformContext::iOS, SmartPlayPlatformContext::carDisplay}) {
      const auto controller = this->controller(SmartPlayContext::showPage, platform);
      // Without an identifier or an action there is nothing to follow, so configuring leaves the
      // state unknown. That is why the title for an episode not yet started is asked for directly.
      controller->configure(episode, nullptr);
      EXPECT_EQ(controller->buttonTitle({State::NotStarted{}}),
                platform == SmartPlayPlatformContext::iOS ? title : onCarDisplay);
    }
  }
}

TEST_F(SmartPlayButtonTest, followsItsEpisodeAndPlaysIt) {
  const auto controller = this->controller(SmartPlayContext::episodePage);
  // The controller looks the machine up by the same identifier, so transitions made here reach the
  // button.
  const auto machine = library->episodePlayStateController()->stateMachine(std::string("a"));
  controller->configure(SmartPlayEpisode{.uuid = "a"}, nullptr);
  // The fourth row differs from the third only in being paused. That must be enough to redraw the
  // title, although two reports of a current episode usually count as the same.
  for (const auto& [state, title] : {std::pair{State{State::NotStarted{}}, "Play"},
                                     {State{State::Preparing{}}, "Pause"},
                                     {State{State::Current{1, 10}}, "Pause"},
                                     {State{State::Current{1, 10, true}}, "Resume"},
                                     {State{State::Started{1, 10}}, "Resume"},
                                     {State{State::Played{}}, "Play Again"}}) {
    machine->transition(state);
    EXPECT_EQ(this->title(), title);
  }
  // The header gave no action, so the tap has to run the one that the controller made for the
  // library.
  InputDispatcher::shared().tap(button.get());
  ASSERT_EQ(page->runner->actions.size(), 1u);
  const auto action = as<LibraryPlayPauseAction>(page->runner->actions.front());
  EXPECT_TRUE(action && action->isSmartPlayButton() && action->episodeUuid() == "a");

  // The empty identifier counts as none and the button can't run this action, so nothing is left
  // to play and the button is dimmed.
  controller->configure(SmartPlayEpisode{.uuid = ""}, make<PlayStationAction>());
  EXPECT_EQ(button->alpha(), 0.5);
  // The first episode plays on, but its presenter was dropped; if it were still attached, the
  // title would turn to "Pause".
  machine->transition({State::Current{1, 10}});
  EXPECT_EQ(title(), "Play");
  const auto flow = make<FlowAction>();
  flow->setTitle("Open");
  // With no episode to follow, the button takes the title of the action itself.
  controller->configure(std::nullopt, flow);
  EXPECT_EQ(title(), "Open");
  // Holds right away although the button fades in, because an animated property has its final
  // value as soon as the animation is set up.
  EXPECT_EQ(button->alpha(), 1);

  const auto playPause = make<PlayPauseAction>();
  playPause->setContentId({"5"});
  playPause->setTitle("Hear It");
  library->episodePlayStateController()->stateMachine(OrrinId{"5"})->transition({State::NotStarted{}});
  // This action names an episode of the store, whose state is followed by its content identifier.
  // It isn't played from the library, so its own title stands in place of the localized one.
  controller->configure(std::nullopt, playPause);
  EXPECT_EQ(title(), "Hear It");
  RunLoop::main().run(1);  // else it would be a double tap
  InputDispatcher::shared().tap(button.get());
  EXPECT_EQ(page->runner->actions.back(), playPause);
}

TEST_F(SmartPlayButtonTest, playsFromTheStoreWhatTheLibraryDoesNotKnow) {
  const auto controller = this->controller(SmartPlayContext::showPage);
  const auto ofStore = make<PlayPauseAction>();
  ofStore->setContentId({"5"});
  const auto configure = [&] { controller->configure(SmartPlayEpisode{.uuid = "a"}, ofStore); };
  // Nothing has given episode "a" a state yet, so the library doesn't know it and the header's
  // action is kept.
  configure();
  InputDispatcher::shared().tap(button.get());
  EXPECT_EQ(page->runner->actions.back(), ofStore);
  // The button follows the episode that the header's action names, not the one with the identifier
  // "a".
  library->episodePlayStateController()->stateMachine(OrrinId{"5"})->transition({State::Current{1, 10}});
  EXPECT_EQ(title(), "Pause");
  // A known state alone doesn't switch the action. The choice between library and store is made in
  // configure, which therefore has to run again.
  library->episodePlayStateController()->stateMachine(std::string("a"))->transition({State::NotStarted{}});
  configure();
  RunLoop::main().run(1);
  InputDispatcher::shared().tap(button.get());
  EXPECT_TRUE(as<LibraryPlayPauseAction>(page->runner->actions.back()));
}

TEST_F(SmartPlayButtonTest, promisesTheFreeTrialOfItsOwnChannelAlone) {
  // A store whose answers stay open: each load is recorded as an unresolved promise, so the test
  // decides when and in which order they arrive.
  struct Offers : Object, StoreDataProvider {
    Later<JSONObject> load(StoreRequest) override {
      requests.push_back(make<Promise<JSONObject>>());
      return requests.back();
    }
    Later<std::string> loadData(URL) override { return make<Promise<std::string>>(); }
    Combine::AnyPublisher<URL> changes() override { return *make<Combine::PassthroughSubject<URL>>(); }
    std::optional<MCRBagContract> bagContract() override { return std::nullopt; }
    std::vector<Later<JSONObject>> requests{};
  };
  const auto store = make<Offers>();
  // The controller takes the store from the graph when it is made, so the graph has to be extended
  // before that.
  graph = graph->adding(Dependency::satisfying<StoreDataProvider>(store));
  const auto controller = this->controller(SmartPlayContext::episodePage);
  // An offer is asked for only if the listener isn't entitled to the episode and both its channel
  // and its identifier are known. The not started state makes the controller work out the title
  // that sends the request.
  const auto configure = [&](const std::string& uuid) {
    library->episodePlayStateController()->stateMachine(uuid)->transition({State::NotStarted{}});
    controller->configure(
        SmartPlayEpisode{
            .entitlementState = ZTEpisodeEntitlementState::notEntitled, .channelOrrinId = OrrinId{"5"}, .uuid = uuid},
        nullptr);
  };
  const auto answer = parseJSON(R"({"offers": [{"isFreeTrial": false}, {"isFreeTrial": true}]})").value();
  configure("a");
  EXPECT_EQ(title(), "Play…");
  configure("b");
  // One request for each episode configured. Both name the same channel, so what tells the answers
  // apart is the request they belong to and not the channel.
  ASSERT_EQ(store->requests.size(), 2u);
  // The answer for "a" comes while "b" is shown. It contains a free trial, so the title would
  // change if the late answer weren't dropped.
  store->requests[0]->resolve(answer);
  RunLoop::main().run(0.1);
  EXPECT_EQ(title(), "Play…");
  store->requests[1]->resolve(answer);
  RunLoop::main().run(0.1);
  EXPECT_EQ(title(), "Try It Free");
}

TEST_F(SmartPlayButtonTest, aHeroTakesTouchesBesideItsButtonAlone) {
  // The negative padding takes back in the layout what the hit test insets add around the button,
  // so the same values serve for both.
  const NSDirectionalEdgeInsets insets{-14, -16, -16, -8};
  const auto hero = Vellum::View(PlayButtonWrapper{.data = PlayButton::Data::from(*episode("1")),
                                                   .theme = PlayButton::Theme::onHero,
                                                   .graph = graph,
                                                   .hitTestInsets = insets})
                        .padding(insets);
  const Vellum::TestHost host(hero, {300, 100});
  Ref<LeadingTopBottomWrapper> wrapper;
  // Walks the whole view tree, because the wrapper sits somewhere below the hosting view. It is a
  // std::function so that it can call itself.
  const std::function<void(const Ref<UIView>&)> find = [&](const Ref<UIView>& view) {
    if (const auto found = as<LeadingTopBottomWrapper>(view)) wrapper = found;
    for (const auto& subview : view->subviews()) find(subview);
  };
  find(host.view);
  ASSERT_TRUE(wrapper);
  const auto& button = wrapper->view();
  // The button lies inside the wrapper by the leading and top insets with their signs turned, 16
  // and 14.
  EXPECT_EQ(button->frame().origin, (CGPoint{16, 14}));
  EXPECT_EQ(button->frame().size, button->intrinsicContentSize());
  // The first point is beside the button but within the widened area; the second is outside the
  // wrapper and belongs to what lies next to it.
  EXPECT_TRUE(wrapper->pointInside({1, 1}, nullptr));
  EXPECT_FALSE(wrapper->pointInside({-5, 10}, nullptr));  // of its neighbour

  const auto narrow = button->frame().width();
  // 900 of 1800 seconds leave 15 minutes. The button has to grow to show them, and its
  // accessibility action has to name them.
  play("1", {State::Started{900, 1800}});
  RunLoop::main().run(1);
  EXPECT_GT(button->frame().width(), narrow + 20);
  ASSERT_EQ(button->accessibilityCustomActions().size(), 1u);
  EXPECT_EQ(button->accessibilityCustomActions().front().name, "Play, 15 minutes left");

  host.window->setTraitOverrides({.layoutDirection = UIUserInterfaceLayoutDirection::rightToLeft});
  RunLoop::main().run(1);
  // From right to left the leading edge is on the right, so the inset of 16 is measured from
  // there.
  EXPECT_NEAR(wrapper->bounds().width() - button->frame().maxX(), 16, 0.01);
}

TEST_F(SmartPlayButtonTest, aRowThatIsReadOutAsOneOffersItsPlayButton) {
  const auto row = [&](const Ref<LegacyEpisodeLockup>& episode) {
    // The row finds its runner through the environment. Handing it the page's runner makes the
    // actions show up where the test counts them.
    const auto runner = make<NearestActionRunnerAction>([runner = page->runner] { return runner; });
    return Vellum::HStack({Vellum::Text("Onion"),
                           Vellum::View(CompactPlayButton(episode, CompactPlayButton::Standalone{}, graph))})
        .accessibilityElement(Vellum::AccessibilityChildBehavior::combine)
        .environment<NearestActionRunnerKey>(runner);
  };
  // Combining the children leaves a single element, so the play button can be reached only as a
  // custom action of the row. Reading it anew each time shows the name that is current at that
  // moment.
  const auto action = [](const Vellum::TestHost& host) {
    return Vellum::accessibilityElements(*host.view).at(0)->accessibilityCustomActions().at(0);
  };
  const Vellum::TestHost host(row(episode("1")), {300, 100});
  EXPECT_EQ(Vellum::accessibilityElements(*host.view).at(0)->accessibilityLabel(), "Onion");
  EXPECT_EQ(action(host).name, "Play");
  action(host).handler();
  EXPECT_EQ(page->runner->actions.size(), 1u);
  play("1", {State::Current{10, 100}});
  RunLoop::main().run(0.1);
  EXPECT_EQ(action(host).name, "Pause");

  const auto document = episode("2");  // of the library, whose actions don't tell
  document->setMediaType(EpisodeMediaType::document);
  EXPECT_EQ(action(Vellum::TestHost(row(document), {300, 100})).name, "Open");

  const auto unplayable = episode("3");
  unplayable->setPlayAction(nullptr);
  const auto button = Vellum::View(CompactPlayButton(unplayable, CompactPlayButton::Standalone{}, graph));
  // An episode without a play action gets no button at all, so it takes no room in its row either.
  EXPECT_EQ(Vellum::sizeOf(button, {100, 100}), CGSize());
}

TEST_F(SmartPlayButtonTest, aFingerNeedNotHitTheSymbolOfARow) {
  const auto runner = make<NearestActionRunnerAction>([runner = page->runner] { return runner; });
  const Vellum::TestHost host(Vellum::View(CompactPlayButton(episode("1"), CompactPlayButton::Standalone{}, graph))
                                  .environment<NearestActionRunnerKey>(runner),
                              {100, 100});
  // The symbol is centred at 50, so the taps land at 70 and 74. One action is expected of the two,
  // which puts the edge of the touch area between them, as for a target 44 wide that reaches 22 to
  // each side.
  for (const CGFloat beside : {20, 24}) InputDispatcher::shared().tap(host.view.get(), CGPoint{50 + beside, 50});
  EXPECT_EQ(page->runner->actions.size(), 1u);
}

TEST_F(SmartPlayButtonTest, declarativeButtonsAndRingsInEachForm) {
  // Set before anything is drawn, so that each form shows one episode playing beside one that is
  // new.
  play("playing", {State::Current{10, 100}});
  showInEachForm(
      "declarative playback",
      [&](const Ref<UIWindow>& window) {
        using namespace Vellum;
        const auto compact = [&](const char* id, CompactPlayButton::Style style) {
          return View(CompactPlayButton(episode(id), style, graph)).frame({.width = 60, .height = 60});
        };
        // Without a fraction the ring has no known progress; the other values show it partly
        // filled and complete.
        const auto ring = [](std::optional<double> fraction) {
          return View(ProgressView(fraction)).progressViewStyle(DownloadProgressViewStyle{}).frame({.width = 40});
        };
        const auto host = make<HostingView>(VStack(
            {HStack({compact("new", CompactPlayButton::Standalone{}),
                     compact("playing", CompactPlayButton::Standalone{}), compact("new", CompactPlayButton::Overlay{8}),
                     compact("playing", CompactPlayButton::Overlay{8})}),
             HStack({ring({}), ring(0.3), ring(0.8), ring(1)}).foregroundStyle(Color::tertiary())}));
        host->setFrame(window->bounds());
        window->addSubview(host);
      },
      [](const Ref<UIWindow>& window, const std::string&) { EXPECT_THAT(cutTexts(*window), testing::IsEmpty()); });
}

}
}
