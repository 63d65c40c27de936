// What the texts of an episode do under a pointer, and in a window that leaves them no room.
#include "CorvinaStoreUI/Episodes/EpisodeView.h"

#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Actions/PlayActions.h"
#include "CorvinaStoreUI/Actions/Testing.h"
#include "CorvinaStoreUI/Episodes/ChartEpisodeCell.h"
#include "CorvinaStoreUI/Episodes/EpisodeInfoView.h"
#include "CorvinaStoreUI/Episodes/MultiShowEpisodeCell.h"
#include "CorvinaStoreUI/Episodes/MultiShowMacEpisodeCell.h"
#include "CorvinaStoreUI/Episodes/OldEpisodeCell.h"
#include "CorvinaStoreUI/Episodes/SingleShowEpisodeCell.h"
#include "CorvinaStoreUI/Episodes/SingleShowMacEpisodeCell.h"
#include "CorvinaStoreUI/Episodes/SwooshMacEpisodeCell.h"
#include "CorvinaStoreUI/Episodes/Testing.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "CorvinaStoreUI/Text/MarkedLabel.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Kind = ModernShelf::ItemKind;
using testing::ElementsAre;

// Each test gets a key window on the Mac with a page whose runner records actions instead of a
// real screen. The device is set before any view is made, so the views come up in their Mac form.
struct EpisodeViewTest : EpisodeRowsTest {
  EpisodeViewTest() {
    Device::mac().becomeCurrent();
    start();
    window = make<UIWindow>();
    page = make<RecordingPage>(window->bounds());
    window->addSubview(page);
    window->makeKeyAndVisible();
  }
  ~EpisodeViewTest() override {
    // The dispatcher is shared, so a pointer left inside this window would carry over into the
    // next test.
    InputDispatcher::shared().pointerLeft();
    window->setHidden(true);
  }
  // Answers just what this click ran, as earlier records are cleared first. The pointer moves to
  // the spot before the tap, as it would for a person, and the run loop turns before the records
  // are read.
  std::vector<Ref<Action>> actionsOf(const Ref<UIView>& view, int clicks = 1) {
    page->runner->actions.clear();
    InputDispatcher::shared().pointerMoved(view->convertTo(CGPoint{5, 5}, nullptr));
    InputDispatcher::shared().tap(view.get(), CGPoint{5, 5}, clicks);
    RunLoop::main().run(1);
    return page->runner->actions;
  }

  Ref<UIWindow> window;
  Ref<RecordingPage> page;
};

TEST_F(EpisodeViewTest, theTitleIsALinkWhileItsEpisodeHasAnActionForIt) {
  const auto linked = testEpisode("Hands", longSummary, "1"), plain = testEpisode("Hands", longSummary, "2");
  linked->setTitleAction(make<Action>());
  const auto check = [&](const auto& view) {
    page->addSubview(view);
    // The plain episode stands between two uses of the linked one, so the same view must both drop
    // its link and take it up again.
    for (const auto& episode : {linked, plain, linked}) {
      view->apply(episode);
      view->setFrame({20, 60, 500, 102});
      view->layoutIfNeeded();
      EXPECT_EQ(actionsOf(view->titleLabel()).size(), episode == linked ? 1u : 0u);
      EXPECT_EQ(view->titleLabel()->isUserInteractionEnabled(), episode == linked);  // else a click selects the row
    }
    view->removeFromSuperview();
  };
  // The check is generic because the two views share no type here beyond having apply and a title
  // label. Both must treat the title alike.
  check(make<EpisodeInfoView>(EpisodeInfoViewStyle::macEpisodeList, EpisodeInfoViewCapabilities{.hoverable = true},
                              graph));
  check(make<EpisodeView>(EpisodeView::Style::searchRow));
}

TEST_F(EpisodeViewTest, aDoubleClickPlaysButNotOnTheButtonOfTheMenu) {
  const auto episode = testEpisode("Hands", longSummary, "1");
  const auto play = make<Action>(), menu = make<Action>();
  episode->setPlayAction(play);
  episode->setContextAction(menu);
  for (const auto kind : {Kind::episodeSearchList, Kind::episodeSearchGrid}) {
    const auto row = cell<OldEpisodeCell>(kind, episode);
    page->addSubview(row);
    row->setFrame({20, 60, 500, 130});
    row->layoutIfNeeded();
    const auto& view = *row->episodeView();
    // The two clicks together play once, and nothing else runs with it.
    EXPECT_THAT(actionsOf(view.summaryLabel(), 2), ElementsAre(play));
    // The button answers each click by itself, so the menu's action comes twice and the play
    // action not at all.
    EXPECT_THAT(actionsOf(view.contextButton(), 2), ElementsAre(menu, menu));
    row->removeFromSuperview();
  }
}

// The marked word opens the transcript, so a click near the corner of the summary lands on it. One
// click must give exactly one action, carrying the episode's id and the 12.5 of the mark.
TEST_F(EpisodeViewTest, playsFromAMomentThatItsTranscriptNames) {
  const auto episode = testEpisode("Hands", longSummary, "1");
  episode->setOrrinId(OrrinId{"7"});
  episode->setTranscript(LanguageAwareString("<mark timestamp=\"12.5\">Down</mark> again."));
  const auto view = make<EpisodeView>(EpisodeView::Style::searchRow);
  page->addSubview(view);
  view->apply(episode);
  view->setFrame({20, 60, 500, 102});
  view->layoutIfNeeded();
  const auto actions = actionsOf(view->summaryLabel());
  ASSERT_EQ(actions.size(), 1u);
  const auto seek = as<SeekToTimestampAndPlayAction>(actions[0]);
  // Stops here if the action is of another kind, since the lines below read from it.
  ASSERT_TRUE(seek);
  EXPECT_EQ(seek->episodeId(), episode->orrinId());
  EXPECT_EQ(seek->timestamp(), 12.5);
}

TEST_F(EpisodeViewTest, playsAndPausesWithoutAPointer) {
  const auto episode = testEpisode("Hands", longSummary, "1");
  episode->setPlayAction(make<Action>());
  const auto view = make<EpisodeView>(EpisodeView::Style::searchRow);
  page->addSubview(view);
  view->apply(episode);
  view->accessibilityPerformPlayPauseAction();
  // Nothing plays yet, so the episode's own action goes through the page's runner.
  EXPECT_THAT(page->runner->actions, ElementsAre(episode->playAction()));
  // From here the state alone has changed; the episode is not applied again. The view must follow
  // it, and the same call must now pause through the controller.
  play("1", {EpisodePlayState::Current{1, 100}});
  EXPECT_TRUE(view->accessibilityIsPlaying());
  view->accessibilityPerformPlayPauseAction();
  EXPECT_THAT(graph->inject<RecordingEpisodeController>()->calls(), ElementsAre("pause()"));
}

TEST_F(EpisodeViewTest, aNarrowWindowLeavesTheTextsALimit) {
  const auto episode = testEpisode(longTitle, longSummary, "1");
  const auto check = [&](const Ref<UICollectionViewCell>& cell, const Ref<DynamicTypeLabel>& title) {
    page->addSubview(cell);
    // Narrower than or barely as wide as what artwork and margins need, so the width left for
    // texts falls to its lower limit. Each cell goes through all three widths in turn, without
    // being made anew.
    for (const CGFloat width : {0, 60, 130}) {
      cell->setFrame({20, 60, width, 122});
      cell->layoutIfNeeded();
      // At a width of 0 the title may still be one point wide, the least that the layouts give.
      EXPECT_LE(title->frame().width(), std::max<CGFloat>(width, 1));
      // At one point of width, text without a limit on its lines would grow far beyond this
      // height.
      EXPECT_LT(cell->preferredLayoutAttributesFitting({.frame = cell->frame()}).frame.height(), 400);
    }
    cell->removeFromSuperview();
  };
  // These cells keep their title in an episodeInfoView; the search cells below have an episodeView
  // instead and pass their title directly.
  const auto checkRow = [&](const auto& row) { check(row, row->episodeInfoView()->titleLabel()); };
  for (const auto kind : {Kind::episode, Kind::episodeMultiShow}) checkRow(cell<MultiShowEpisodeCell>(kind, episode));
  checkRow(cell<SingleShowEpisodeCell>(Kind::episodeSingleShow, episode));
  checkRow(cell<ChartEpisodeCell>(Kind::episodeChart, episode));
  checkRow(cell<SingleShowMacEpisodeCell>(Kind::episodeSingleShow, episode));
  checkRow(cell<MultiShowMacEpisodeCell>(Kind::episodeMultiShow, episode));
  checkRow(cell<SwooshMacEpisodeCell>(Kind::episode, episode));
  for (const auto kind : {Kind::episodeSearchList, Kind::episodeSearchGrid}) {
    const auto found = cell<OldEpisodeCell>(kind, episode);
    check(found, found->episodeView()->titleLabel());
  }
}

}
}
