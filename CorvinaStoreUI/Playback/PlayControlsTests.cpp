// The controls under an episode's title, with the playback status and the badges in them.
#include "AppFamily/MercatorKit/Base/Text.h"
#include "CorvinaStoreUI/Playback/EpisodePlayProgressView.h"
#include "CorvinaStoreUI/Playback/EpisodeStateControlsStackView.h"
#include "CorvinaStoreUI/Playback/InlineNowPlayingIndicator.h"
#include "CorvinaStoreUI/Playback/PlayButton.h"
#include "CorvinaStoreUI/Playback/PlayControlsStackView.h"
#include "CorvinaStoreUI/Playback/PlaybackStatusView.h"
#include "CorvinaStoreUI/Playback/Testing.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Testing.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// Builds rows on a page whose runner records actions, and changes play and download states through
// the library's controllers as the rows would see them change.
struct PlayControlsTest : PlaybackTest {
  struct Row {
    Ref<PlayControlsPresenter> presenter;
    Ref<PlayControlsStackView> view;
  };
  // Gives a row that is attached and on the page but has no episode yet, so that tests can set
  // states, delegates or actions before configure. The insets are top, leading, bottom and
  // trailing: a row of 320 by 28 takes touches from -10 to 360 across and from -3 to 68 down.
  Row row(PlayControlsStyle style, CGFloat width = 320) const {
    const auto& icons = style == PlayControlsStyle::full || style == PlayControlsStyle::oldFull
                            ? PlayControlsIconsSet::medium()
                            : PlayControlsIconsSet::large();
    const auto presenter = make<PlayControlsPresenter>(style, icons, graph);
    const auto view = make<PlayControlsStackView>(presenter, NSDirectionalEdgeInsets{-3, -10, -40, -40});
    view->setFrame({20, 100, width, 28});
    page->view()->addSubview(view);
    return {presenter, view};
  }
  // Moves the state machine directly, without a tap on the badge.
  void download(const std::string& id, EpisodeDownloadState state) const {
    library->episodeDownloadStateController()->stateMachine(OrrinId{id})->transition(std::move(state));
  }
};

// The old button and the row's recognizer both lead to performPlayPauseAction, so a tap on the
// button could run the action twice. Taps on the status run it as well, while those on the badges
// must not.
TEST_F(PlayControlsTest, aTapTogglesOnceAndLeavesTheBadgesAlone) {
  const auto [presenter, view] = row(PlayControlsStyle::oldFull);
  presenter->configure(episode("1"));
  RunLoop::main().run(0.1);
  // Empties the record while counting it, so each expectation sees just the taps since the
  // previous one.
  const auto taps = [&] { return std::exchange(page->runner->actions, {}).size(); };
  auto& finger = InputDispatcher::shared();
  finger.tap(view->oldPlayPauseButton().get());
  RunLoop::main().run(1);
  EXPECT_EQ(taps(), 1u);
  finger.tap(view->playbackStatusView().get());
  RunLoop::main().run(1);
  EXPECT_EQ(taps(), 1u);
  // -2 and 60 lie outside the 28 points of the row but within its insets, which end at -3 and 68.
  for (const CGFloat y : {-2, 1, 14, 27, 60}) {  // in the whole height of the row, not only of the glyphs
    // Counted back from the trailing edge: -20 is 20 points beyond it, at 340, and 10 lies inside,
    // at 310.
    for (const CGFloat fromEnd : {-20, 10}) {
      const CGPoint at{view->bounds().maxX() - fromEnd, y};
      finger.tap(view.get(), at);
      RunLoop::main().run(1);
      EXPECT_EQ(taps(), 0u);
      const auto hit = view->hitTest(at, nullptr);
      // Running no action is not enough, as a touch that hit nothing would do the same; the badges
      // must have received it.
      EXPECT_TRUE(hit && view->episodeStateControls()->contains(*hit)) << y;
    }
  }
}

// Takes one row through three episodes and checks that nothing of the earlier ones stays or still
// arrives.
TEST_F(PlayControlsTest, aReusedRowFollowsItsNewEpisode) {
  struct Delegate : Object, PlayControlsPresenterDelegate {
    void playControlsPresenterDidUpdate(PlayControlsPresenter&, PlayButtonState state) override {
      states.push_back(state);
    }
    std::vector<PlayButtonState> states{};
  };
  const auto [presenter, view] = row(PlayControlsStyle::oldFull);
  const auto delegate = make<Delegate>();
  presenter->setDelegate(delegate);
  play("1", {State::Current{900, 1800}});
  presenter->configure(episode("1"));
  // The state is there as soon as configure returns, without the run loop.
  EXPECT_EQ(presenter->playButtonState(), PlayButtonState::pause);
  EXPECT_EQ(view->oldPlayPauseButton()->accessibilityLabel(), "Pause");

  presenter->configure(episode("2"));
  EXPECT_EQ(presenter->playButtonState(), PlayButtonState::play);
  EXPECT_EQ(view->playbackStatusView()->playState(), PlayState{PlayState::Unplayed{}});
  // The first episode goes on playing, but the row follows the second one now and must ignore it.
  play("1", {State::Current{901, 1800}});
  EXPECT_EQ(presenter->playButtonState(), PlayButtonState::play);

  // Puts the row into pause, so that the next configure has a playing state to clear.
  play("2", {State::Current{900, 1800}});
  const auto unknown = episode("");
  unknown->setMediaType(EpisodeMediaType::document);
  presenter->configure(unknown);  // which nobody can follow
  EXPECT_EQ(view->playbackStatusView()->playState(), PlayState{PlayState::Undefined{}});
  EXPECT_FALSE(view->infoLabel()->isHidden());
  // The last configure reports twice: first the media type becomes document, then playing turns
  // from true to false. The news of the first episode after the change adds no entry.
  EXPECT_EQ(delegate->states, (std::vector{PlayButtonState::pause, PlayButtonState::play, PlayButtonState::pause,
                                           PlayButtonState::document, PlayButtonState::document}));
}

// The status starts without a bar and gets one when playback begins. While that is animated, the
// bar must not run over the time.
TEST_F(PlayControlsTest, aBarThatComesGrowsBesideTheTime) {
  const auto [presenter, view] = row(PlayControlsStyle::oldFull);
  presenter->configure(episode("1"));
  RunLoop::main().run(1);
  play("1", {State::Current{900, 1800}});
  // The presentation layer has the frame as it is on screen during the animation, whereas the
  // view's own bounds already have their final size.
  const auto shown = [](const UIView& view) { return view.layer()->presentation()->frame(); };
  const auto& status = *view->playbackStatusView();
  EXPECT_LT(shown(*status.progressView()).width(), status.progressView()->bounds().width());
  // Looks at the first third of a second, 20 frames at 60 a second.
  for (int frame = 0; frame < 20; ++frame) {
    EXPECT_LE(shown(*status.progressView()).maxX(), shown(*status.timeLabel()).minX()) << frame;
    RunLoop::main().run(1.0 / 60);
  }
}

TEST_F(PlayControlsTest, whatCannotBePlayedHasNoButtonAndLeavesTapsToItsRow) {
  struct Row : Object {
    void open() { timesOpened++; }
    int timesOpened = 0;
  };
  const auto around = make<Row>();
  // Stands for the surrounding row: its count shows whether a tap was passed over by the controls.
  page->view()->addGestureRecognizer(make<UITapGestureRecognizer>(TargetAction(around.get(), &Row::open)));
  const auto unplayable = episode("1");
  // Leaves the presenter without an action, which hides the button and makes the row refuse the
  // tap.
  unplayable->setPlayAction(nullptr);
  for (const auto style : {PlayControlsStyle::full, PlayControlsStyle::oldFull}) {
    const auto [presenter, view] = row(style);
    const UIView& button = style == PlayControlsStyle::full ? *view->playButton() : *view->oldPlayPauseButton();
    // The order covers reuse both ways: the button has to appear after an episode without an
    // action and go again before one.
    for (const auto& each : {unplayable, episode("2"), unplayable}) {
      presenter->configure(each);
      EXPECT_EQ(button.isHidden(), each == unplayable);
      RunLoop::main().run(0.1);
      around->timesOpened = 0;
      // Near the leading edge at half the height, where the button stands if there is one.
      InputDispatcher::shared().tap(view.get(), CGPoint{4, 14});
      RunLoop::main().run(1);
      // The comparison is with 1 or 0, so a tap that opens the row twice fails too.
      EXPECT_EQ(around->timesOpened, each == unplayable);
    }
  }
}

// Follows the bookmark and download badges through hovering, downloading and a missing
// entitlement, in a style that closes the gaps and one that keeps them.
TEST_F(PlayControlsTest, badgesShowWhatThereIsToSay) {
  for (const auto style : {PlayControlsStyle::full, PlayControlsStyle::compact}) {
    // In compact an unused badge is transparent but keeps its place; in full it is hidden, and the
    // others move up.
    const bool keepsPlaces = style == PlayControlsStyle::compact;
    // The number of the style serves as the identifier, 0 for full and 2 for compact, so the
    // states set for one style do not reach the other.
    const auto id = std::to_string(int(style));
    const auto [presenter, view] = row(style);
    presenter->configure(episode(id));
    const auto& badges = *view->episodeStateControls();
    const UIView& bookmark = *badges.bookmarkBadge();
    const auto& download = *badges.downloadBadge();
    EXPECT_EQ(download.alpha(), 0);
    EXPECT_EQ(download.isHidden(), !keepsPlaces);
    this->download(id, {EpisodeDownloadState::Downloading{0.4}});
    EXPECT_EQ(download.alpha(), 1);
    EXPECT_FALSE(download.isHidden());
    EXPECT_TRUE(download.progressView());
    // A running download brings out its own badge and leaves the bookmark alone.
    EXPECT_EQ(bookmark.alpha(), 0);

    presenter->setHoveringOverSuperview(true);
    // Hovering shows the bookmark although the episode is not bookmarked yet, so that it can be
    // clicked.
    EXPECT_EQ(bookmark.alpha(), 1);
    RunLoop::main().run(1);
    InputDispatcher::shared().tap(badges.bookmarkBadge().get());
    EXPECT_THAT(library->calls(), testing::Contains("setBookmarked(" + id + ", true)"));
    // The tap is checked by the call it makes to the library; the state itself is set here.
    library->episodeBookmarkStateController()->stateMachine(OrrinId{id})->transition(EpisodeBookmarkState::bookmarked);
    this->download(id, {EpisodeDownloadState::Downloaded{}});
    presenter->setHoveringOverSuperview(false);
    // Hovering has ended, so the badge now stays because of the bookmark.
    EXPECT_EQ(bookmark.alpha(), 1);

    const auto paid = episode(id);
    paid->setEpisodeEntitlementState(ZTEpisodeEntitlementState::notEntitled);
    presenter->configure(paid);
    // The episode is still downloaded at this point, yet without an entitlement its badge goes.
    EXPECT_EQ(download.alpha(), 0);
    EXPECT_EQ(download.isHidden(), !keepsPlaces);  // their durations stand in one column
    // The next row gets the same frame on the page.
    view->removeFromSuperview();
  }
}

// Narrows a status view step by step: first the text is shortened, then the bar goes, then the
// text. Widening it again must restore everything.
TEST_F(PlayControlsTest, theTimeLeftGivesWayToTheBarAndComesBack) {
  const auto view = make<PlaybackStatusView>(PlaybackStatusView::StyleOptions::progress |
                                             PlaybackStatusView::StyleOptions::timeRemaining |
                                             PlaybackStatusView::StyleOptions::abbreviateToFit);
  // Without an episode the view asks for no height.
  EXPECT_EQ(view->intrinsicContentSize().height, 0);
  page->view()->addSubview(view);
  // 900 of 4500 seconds are played, which gives a progress of 0.2 and leaves 3600.
  play("1", {State::Started{900, 4500}});
  view->apply(*episode("1"));
  EXPECT_GT(view->intrinsicContentSize().height, 10);
  // Lays the view out at a width and returns the visible text, or an empty one if the label is
  // hidden.
  const auto show = [&](CGFloat width) {
    view->setFrame({0, 100, width, 20});
    RunLoop::main().run(0.1);
    return view->timeLabel()->isHidden() ? "" : view->timeLabel()->text().value_or("");
  };
  const auto full = show(300);
  EXPECT_EQ(full, Localization::timeRemaining(3600));
  EXPECT_EQ(view->progressView()->frame().width(), 86);
  // The bar ends at 86 and the text starts 10 points after it.
  EXPECT_EQ(view->timeLabel()->frame().minX(), 96);
  EXPECT_EQ(view->progressView()->progress(), 0.2f);
  const auto abbreviated = show(110);
  EXPECT_EQ(abbreviated, Localization::timeRemaining(3600, false, true));
  EXPECT_FALSE(view->progressView()->isHidden());
  // The text stays in its short form, and the bar makes room for it.
  EXPECT_EQ(show(40), abbreviated);
  EXPECT_TRUE(view->progressView()->isHidden());
  EXPECT_EQ(show(5), "");
  EXPECT_EQ(show(300), full);
  EXPECT_FALSE(view->progressView()->isHidden());

  // A position past the end would make the time left 4500 - 5000 = -500.
  play("1", {State::Started{5000, 4500}});  // leaves it as it was
  EXPECT_EQ(show(300), full);
}

// Checks which mark the indicator shows for a player state, and in what order its coordinator
// hears about the changes.
TEST_F(PlayControlsTest, theInlineMarkFollowsThePlayer) {
  struct Screens : TestLibraryViewControllers {
    Ref<NowPlayingIndicatorInlineProtocol> makeInlineNowPlayingIndicator() override {
      return make<TestNowPlayingMark>();
    }
  };
  // Notes each message as a letter: w before a change, c during it, d when it is done and S when a
  // later change overtook it.
  struct Line : Object, InlineNowPlayingIndicatorCoordinating, PlaybackStatusViewProtocol {
    void inlineNowPlayingIndicatorWillChangeFrom(InlineNowPlayingIndicator&, State, State) override { told += "w"; }
    void inlineNowPlayingIndicatorChangingFrom(InlineNowPlayingIndicator&, State, State) override { told += "c"; }
    void inlineNowPlayingIndicatorDidChangeFrom(InlineNowPlayingIndicator&, State, State, bool superseded) override {
      told += superseded ? "S" : "d";
    }
    void playStateDidChange(const EpisodePlayState&) override { states++; }
    std::string told{};
    int states = 0;
  };
  RootFlowController::setShared(make<RootFlowController>(
      page, graph->adding(Dependency::satisfying<LibraryViewControllerProviderProtocol>(make<Screens>()))));
  const auto line = make<Line>();
  const auto indicator = make<InlineNowPlayingIndicator>(line, line);
  indicator->observePlayState(OrrinId{"1"});
  // Nothing plays yet, so there is no mark, but the line has already been given its first state.
  EXPECT_FALSE(indicator->nowPlayingIndicator());
  EXPECT_EQ(line->states, 1);

  page->view()->addSubview(indicator->view());
  play("1", {State::Preparing{}});
  EXPECT_EQ(indicator->nowPlayingIndicator()->state(), NowPlayingIndicatorState::buffering);
  play("1", {State::Current{}});
  RunLoop::main().run(1);
  // Buffering begins with w and c. Playing starts before that is done and adds its own w and c;
  // then the first change ends as S and the second as d.
  EXPECT_EQ(line->told, "wcwcSd");
  indicator->stopObserving();
  EXPECT_EQ(indicator->state(), NowPlayingIndicatorState::inactive);
  // The run loop is not run in between, so the whole change has to happen within stopObserving.
  EXPECT_EQ(line->told, "wcwcSdwcd");  // at once
}

// Each style in each state, one below the other.
struct Sheet : UIView {
  void add(const Ref<UIView>& view) {
    addSubview(view);
    // Keeps the order of adding, which is the order from top to bottom.
    views.push_back(view);
  }
  void layoutSubviews() override {
    UIView::layoutSubviews();
    CGFloat y = 50;
    for (const auto& view : views) {
      // Views that ask for less than 28 get 28, the height that row() uses.
      const auto height = std::max<CGFloat>(view->systemLayoutSizeFitting({}).height, 28);
      // 16 points stay free on both sides, up to a width of 420: a sheet of 390 gives 358, one of
      // 1000 gives 420.
      view->setFrame(leadingRect({16, y, std::min<CGFloat>(bounds().width() - 32, 420), height}, *this));
      y += height + 8;
    }
  }
  std::vector<Ref<UIView>> views{};
};

// Draws the styles and states on one sheet for each form and checks that no text is cut off.
TEST_F(PlayControlsTest, showsEveryStateInEachForm) {
  // The states are set before the rows exist, so each row has its state from configure on. Nothing
  // is set for "new".
  play("part", {State::Started{600, 1800}});
  play("playing", {State::Current{600, 1800}});
  play("loading", {State::Current{600, 1800, false, true}});
  play("elsewhere", {State::Current{600, 1800, false, false, true}});
  play("played", {State::Played{}});
  download("part", {EpisodeDownloadState::Downloading{0.6}});
  download("played", {EpisodeDownloadState::Downloaded{}});
  std::vector<Ref<PlayControlsPresenter>> presenters;
  showInEachForm(
      "play controls",
      [&](const Ref<UIWindow>& window) {
        const auto sheet = make<Sheet>();
        const auto add = [&](PlayControlsStyle style, const std::string& id) {
          const auto [presenter, view] = row(style);
          presenter->configure(episode(id));
          presenters.push_back(presenter);
          // Takes the view off the page, where row() had put it, since a view has one superview.
          sheet->add(view);
        };
        for (const auto* id : {"new", "part", "playing", "loading", "elsewhere", "played"})
          add(PlayControlsStyle::full, id);
        for (const auto* id : {"new", "part", "playing", "played"}) add(PlayControlsStyle::oldFull, id);
        for (const auto style : {PlayControlsStyle::compact, PlayControlsStyle::onlyProgress}) add(style, "part");
        for (const auto* id : {"part", "playing"}) {
          const auto box = make<UIView>();
          box->setBackgroundColor(UIColor::rgb(0.2, 0.45, 0.4));
          const auto button = make<PlayButton>(PlayButton::Data::from(*episode(id)), PlayButton::Theme::onHero, graph);
          button->setTintColor(UIColor::rgb(0.1, 0.35, 0.3));
          // Otherwise the button's frame would become constraints that compete with the two below.
          button->setTranslatesAutoresizingMaskIntoConstraints(false);
          box->addSubview(button);
          button->leadingAnchor().constraintEqualTo(box->leadingAnchor())->setActive(true);
          // Pinned at its leading edge and its middle alone, the button keeps its own width inside
          // the box.
          button->centerYAnchor().constraintEqualTo(box->centerYAnchor())->setActive(true);
          sheet->add(box);
        }
        sheet->setFrame(window->bounds());
        // Lets the sheet follow the window if its size changes.
        sheet->setAutoresizingMask(UIView::AutoresizingMask::flexibleWidth | UIView::AutoresizingMask::flexibleHeight);
        window->addSubview(sheet);
      },
      [&](const Ref<UIWindow>& window, const std::string& form) {
        // The name of the form is added to the message, as the same check runs for several.
        EXPECT_THAT(cutTexts(*window), testing::IsEmpty()) << form;
      });
}

}
}
