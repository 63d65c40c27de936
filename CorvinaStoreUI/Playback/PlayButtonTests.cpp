/*
 * Drives play buttons through play states, taps, reuse and changes of window or scene, and checks
 * what they show, run and listen to. States are given with play, which reaches a button through
 * its presenter, and the run loop is then run so that animations and deferred work can finish
 * before the result is read. Ownership is checked with weak references that must expire, and
 * sampling by the listener counts that the receiver logs.
 */
#include "CorvinaStoreUI/Playback/PlayButton.h"

#include "CorvinaStoreUI/Playback/PlayButtonParts.h"
#include "CorvinaStoreUI/Playback/Testing.h"
#include "CorvinaStoreUI/Playback/WaveformPlayIndicator.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Media/AVPlayer.h"
#include "Platform/Media/Testing.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIFeedbackGenerator.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/UIScene.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

struct PlayButtonTest : PlaybackTest {
  // The button goes into the page's view at once, because its bars take sound only inside a
  // window.
  Ref<PlayButton> button(const std::string& id) const {
    const auto button = make<PlayButton>(PlayButton::Data::from(*episode(id)), PlayButton::Theme::standard, graph);
    button->setFrame({20, 100, 120, 28});
    page->view()->addSubview(button);
    return button;
  }
  std::string listeners() const {  // what the receiver said last
    // Searches from the newest line back. The prefix is 34 characters long, so what follows it is
    // the count. "none" means that no count was ever logged, unlike "0", which means that the last
    // listener has left.
    for (auto line = log.lines().rbegin(); line != log.lines().rend(); ++line)
      if (line->message.starts_with("SampleReceiver continuation count ")) return line->message.substr(34);
    return "none";
  }
  LogCapture log{};
};

TEST_F(PlayButtonTest, tellsEachState) {
  const auto data = *PlayButton::Data::from(*episode("1"));
  struct Case {
    State state;
    std::string text, label;
    float progress;  // below 0: none shown
  };
  // The odd values matter most. Preparing at 0 of 0 takes the 30 minutes of the episode, while
  // Started at 20 of 0 does not. 1740.4 of 1800 leaves 59.6 seconds, which must round to 1:00 and
  // not 0:60. A position past the end, a negative one and NaN fall back to a word.
  for (const auto& [state, text, label, progress] : {
           Case{{State::Unknown{}}, "30m", "Play, 30 minutes left", -1},
           Case{{State::NotStarted{}}, "30m", "Play, 30 minutes left", -1},
           Case{{State::Preparing{0, 0}}, "30m", "Playing, 30 minutes left", -1},
           Case{{State::Started{900, 1800}}, "15m", "Play, 15 minutes left", 0.5},
           Case{{State::Started{1795, 1800}}, "0:05", "Play, 5 seconds left", 1795 / 1800.f},
           Case{{State::Started{1740.4, 1800}}, "1:00", "Play, 1 minute 0 sec left", 1740.4f / 1800},
           Case{{State::Started{40, 3680}}, "1h 1m", "Play, 1 hour 1 min left", 40 / 3680.f},
           Case{{State::Started{20, 0}}, "Play", "Play", -1},
           Case{{State::Started{2000, 1800}}, "Play", "Play", -1},
           Case{{State::Current{1680, 1800}}, "2:00", "Playing, 2 minutes 0 sec left", 1680 / 1800.f},
           Case{{State::Current{-5, 1800}}, "Pause", "Play", -1},
           Case{{State::Current{NAN, NAN}}, "Pause", "Play", -1},
           Case{{State::Played{}}, "30m", "Replay, 30 minutes", -1},
       }) {
    const auto shown = PlayButtonAppearance::make(data, state);
    EXPECT_EQ(shown.text, text);
    EXPECT_EQ(shown.accessibilityLabel, label);
    // A hidden bar is compared as -1, so the progress stored behind it does not matter.
    EXPECT_EQ(shown.showingProgress ? shown.progress : -1, progress) << label;
  }
  auto trailer = data;
  trailer.label = "Trailer";
  EXPECT_EQ(PlayButtonAppearance::make(trailer, {}).text, "Trailer");
  // The document type has to win over both the label and the playing state.
  trailer.mediaType = EpisodeMediaType::document;
  EXPECT_EQ(PlayButtonAppearance::make(trailer, {State::Current{}}).text, "Open");
}

TEST_F(PlayButtonTest, followsTheEpisodeThatItIsGiven) {
  const auto button = this->button("1");
  play("1", {State::Current{60, 1800}});
  EXPECT_EQ(button->accessibilityLabel(), "Playing, 29 minutes left");
  const auto presenter = button->presenter();
  // The same episode with a longer duration: the presenter must stay, and with it the link to the
  // state machine.
  button->setData(PlayButton::Data::from(*episode("1", 3600)));
  EXPECT_EQ(button->presenter(), presenter);
  play("1", {State::NotStarted{}});
  EXPECT_EQ(button->buttonState().text, "1h");  // the newer duration

  button->setData(PlayButton::Data::from(*episode("2")));
  // The button now belongs to episode 2, so news of episode 1 must leave it at 30m.
  play("1", {State::Current{60, 1800}});
  EXPECT_EQ(button->buttonState().text, "30m");
  play("2", {State::Current{60, 1800}});
  button->setData({});
  EXPECT_EQ(button->buttonState(), PlayButtonAppearance::unknown());
  // Without data a tap has nothing to run, and must not give feedback either.
  button->trigger();
  EXPECT_TRUE(FeedbackLog::played().empty());
}

TEST_F(PlayButtonTest, aTapPlaysOrPauses) {
  const auto button = this->button("7");
  InputDispatcher::shared().tap(button.get());
  ASSERT_EQ(page->runner->actions.size(), 1u);
  // The runner must get the play or pause action taken out of the episode's action, not the outer
  // one.
  const auto action = as<PlayPauseAction>(page->runner->actions.front());
  ASSERT_TRUE(action);
  EXPECT_EQ(action->episodeIdentifier(), EpisodeStateIdentifier(OrrinId{"7"}));
  EXPECT_THAT(FeedbackLog::played(), testing::ElementsAre("impact light"));
}

TEST_F(PlayButtonTest, mayEndInItsOwnTapAndInAChangeOfItsState) {
  struct Ending : ActionRunner {
    // The runner removes the tapped button while its tap is still being handled.
    void handle(Ref<Action>, Any, Ref<UIView> view) override { view->removeFromSuperview(); }
  };
  struct EndingPage : UIViewController, ActionRunnerProvider {
    Ref<ActionRunner> actionRunner() override { return make<Ending>(); }
  };
  const auto ending = make<EndingPage>();
  window->setRootViewController(ending);
  const auto add = [&] {
    const auto button = this->button("1");
    ending->view()->addSubview(button);
    // Returning a weak reference leaves the superview to keep the button alive, so removal can
    // really end it.
    return Weak<PlayButton>(button);
  };
  const auto tapped = add();
  InputDispatcher::shared().tap(tapped.lock().get());
  RunLoop::main().run(1);
  EXPECT_TRUE(tapped.expired());

  const auto changed = add();
  struct Row : UIView {
    void layoutSubviews() override {
      // Layout empties the row, so the button may lose its superview in the midst of a change of
      // state.
      for (const auto& view : subviews()) view->removeFromSuperview();
    }
  };
  const auto row = make<Row>();
  ending->view()->addSubview(row);
  row->addSubview(changed.lock());
  play("1", {State::Current{900, 1800}});
  RunLoop::main().run(2);
  EXPECT_TRUE(changed.expired());
}

TEST_F(PlayButtonTest, listensOnlyWhileItsBarsAreInSight) {
  // A real tone is played so that the waveform checked below can differ from zero.
  const ToneFile tone(10);
  const auto player = make<AVPlayer>(tone.url());
  player->play();
  const auto button = this->button("1");
  const auto tick = [] { RunLoop::main().run(0.5); };
  tick();
  // No bars have been shown yet, so nothing has subscribed.
  EXPECT_EQ(listeners(), "none");
  play("1", {State::Current{60, 1800}});
  tick();
  EXPECT_EQ(listeners(), "1");
  EXPECT_GT(button->waveformView()->waveform()->maxAbsoluteDifferenceFrom(ZTVRUWaveformData::zero()), 0);

  button->removeFromSuperview();
  tick();
  EXPECT_EQ(listeners(), "0");
  page->view()->addSubview(button);
  tick();
  EXPECT_EQ(listeners(), "1");
  // The button stays in its window here; the scene alone has to stop the sampling, and to start it
  // again.
  UIWindowScene::main()->setActivationState(UIScene::ActivationState::background);
  tick();
  EXPECT_EQ(listeners(), "0");
  UIWindowScene::main()->setActivationState(UIScene::ActivationState::foregroundActive);
  tick();
  EXPECT_EQ(listeners(), "1");
  // Paused and not buffering, the button shows its play symbol instead of bars, which ends the
  // listening.
  play("1", {State::Current{60, 1800, true}});
  tick();
  EXPECT_EQ(listeners(), "0");
}

TEST_F(PlayButtonTest, aReusedRowHearsTheNewEpisodeAlone) {
  play("1", {State::Current{60, 1800}});
  play("2", {State::Current{60, 1800}});
  auto button = this->button("1");
  RunLoop::main().run(0.5);
  const auto first = Weak<PlayButtonPresenter>(button->presenter());
  // With the icon unchanged, nothing about the bars themselves tells the new presenter to start,
  // yet it has to sample, and the old one has to go.
  button->setData(PlayButton::Data::from(*episode("2")));  // the icon stays the same
  EXPECT_TRUE(first.expired());
  RunLoop::main().run(0.5);
  EXPECT_TRUE(button->presenter()->isSampling());
  // A count of 2 would mean that the first presenter's subscription had outlived it.
  EXPECT_EQ(listeners(), "1");

  const auto released = Weak<PlayButton>(button);
  button->removeFromSuperview();
  // The test's own reference must go too, or the button could not expire.
  button = nullptr;
  RunLoop::main().run(2);
  EXPECT_TRUE(released.expired());
  EXPECT_EQ(listeners(), "0");
}

TEST_F(PlayButtonTest, aTickOfTheClockConcernsTheRowThatPlaysAlone) {
  struct CountingButton : PlayButton {
    void updateConfiguration() override { updates++; }
    int updates = 0;
  };
  std::vector<Ref<CountingButton>> rows;
  for (int i = 0; i < 200; i++) {
    rows.push_back(
        make<CountingButton>(PlayButton::Data::from(*episode(std::to_string(i))), PlayButton::Theme::standard, graph));
    page->view()->addSubview(rows.back());
  }
  RunLoop::main().run(0.1);
  // Clears the updates from setting the rows up, so that only the ticks below are counted.
  for (const auto& row : rows) row->updates = 0;
  for (int second = 0; second < 5; second++) {
    // The time left goes from 100 to 96 seconds, so the title changes on each tick. Running the
    // loop in between keeps two ticks from merging into one update.
    play("7", {State::Current{1700. + second, 1800}});
    RunLoop::main().run(1);
  }
  for (std::size_t i = 0; i < rows.size(); i++) EXPECT_EQ(rows[i]->updates, i == 7 ? 5 : 0) << i;
}

TEST_F(PlayButtonTest, growsWithItsTitleAndTheTextSize) {
  const auto button = this->button("1");
  EXPECT_GE(button->intrinsicContentSize().height, 28);
  const auto narrow = button->intrinsicContentSize().width;
  play("1", {State::Started{900, 1800}});
  // The bar alone is 25 points wide, so growing by more than that shows that the space around it
  // counts too.
  EXPECT_GT(button->intrinsicContentSize().width, narrow + 25);
  // Gives the move to the new state time to end before frame and opacity are read.
  RunLoop::main().run(1);
  EXPECT_EQ(button->progressView()->frame().width(), 25);
  EXPECT_EQ(button->progressView()->alpha(), 1);
  play("1", {State::Played{}});
  RunLoop::main().run(1);
  // The bar is faded out rather than taken away, so it can still be asked for its opacity.
  EXPECT_EQ(button->progressView()->alpha(), 0);
}

}
}
