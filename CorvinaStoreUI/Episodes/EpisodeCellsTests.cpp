// Rows of episodes: in every state, at every text size, and used again for another episode.
#include <gmock/gmock.h>

#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "CorvinaStoreUI/Artwork/CachingArtworkView.h"
#include "CorvinaStoreUI/Episodes/ChartEpisodeCell.h"
#include "CorvinaStoreUI/Episodes/EpisodeEyebrowView.h"
#include "CorvinaStoreUI/Episodes/EpisodeInfoView.h"
#include "CorvinaStoreUI/Episodes/EpisodeView.h"
#include "CorvinaStoreUI/Episodes/MultiShowEpisodeCell.h"
#include "CorvinaStoreUI/Episodes/OldEpisodeCell.h"
#include "CorvinaStoreUI/Episodes/SingleShowEpisodeCell.h"
#include "CorvinaStoreUI/Episodes/Testing.h"
#include "CorvinaStoreUI/Playback/PlayControlsStackView.h"
#include "CorvinaStoreUI/Testing.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "CorvinaStoreUI/Text/MarkedLabel.h"
#include "Platform/Foundation/FeatureFlags.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using State = EpisodePlayState;
using Kind = ModernShelf::ItemKind;
using EpisodeCellsTest = EpisodeRowsTest;

// Lays out four kinds of row for a short, unplayed episode and for a long-titled, playing one,
// with the new features off and then on. In every form the text has to end above the controls, and
// the controls inside the row.
TEST_F(EpisodeCellsTest, keepsTextsAndControlsInTheRow) {
  for (const bool hasNewFeatures : {false, true}) {
    // Lives outside both lambdas, because show fills it and the check reads it afterwards.
    Ref<Rows> rows;
    const auto show = [&](const Ref<UIWindow>& window) {
      // Has to come before the cells are made: EpisodeInfoView asks for newPlayButton while it
      // builds its lines, and a later change wouldn't rebuild them.
      for (const auto* flag : {"newPlayButton", "episodeArtwork"}) FeatureFlags::set("Corvina", flag, hasNewFeatures);
      start();
      rows = make<Rows>(window->bounds());
      window->addSubview(rows);
      // The first argument is the identifier that testEpisode takes as its third, which is how a
      // state finds its episode.
      play("new", {State::NotStarted{}});
      play("current", {State::Current{30, 1140}});
      for (const auto& item :
           {testEpisode("Hands", longSummary, "new"), testEpisode(longTitle, longSummary, "current")}) {
        item->setDedupedEpisodeArtwork(ArtworkModel{.urlTemplate = "symbol://waveform"});
        rows->add(Kind::episode, cell<MultiShowEpisodeCell>(Kind::episode, item));
        rows->add(Kind::episodeMultiShow, cell<MultiShowEpisodeCell>(Kind::episodeMultiShow, item));
        rows->add(Kind::episodeSingleShow, cell<SingleShowEpisodeCell>(Kind::episodeSingleShow, item));
        rows->add(Kind::episodeChart, cell<ChartEpisodeCell>(Kind::episodeChart, item));
      }
    };
    const auto name = std::string("episode rows") + (hasNewFeatures ? " with new features" : "");
    showInEachForm(name, show, [&](const Ref<UIWindow>&, const std::string& form) {
      SCOPED_TRACE(form);
      for (const auto& each : rows->rows) {
        const auto row = as<EpisodeRowCell>(each.cell);
        if (!row) continue;
        const auto text = row->episodeInfoView()->frame(), controls = row->playControlsView()->frame();
        EXPECT_LE(text.maxY(), controls.minY());
        EXPECT_LE(controls.maxY(), row->bounds().height());
        if (const auto withArtwork = as<SingleShowEpisodeCell>(row)) {
          EXPECT_EQ(withArtwork->artworkView()->isHidden(), !hasNewFeatures);
          // Without the new features the artwork is hidden, so its frame may lie anywhere.
          EXPECT_FALSE(hasNewFeatures && withArtwork->artworkView()->frame().intersects(text));
          // Rows with artwork are done here; how title and summary share their lines is checked
          // for the others.
          continue;
        }
        const auto title = row->episodeInfoView()->titleLabel(), summary = row->episodeInfoView()->descriptionLabel();
        // The summary must be gone exactly when the title wraps. Half a line of tolerance keeps
        // rounding out of it: at a line height of 20 the limit is 30, so one line (20) stays below
        // it and two lines (40) are above.
        EXPECT_EQ(summary->isHidden(), title->frame().height() > 1.5 * title->font()->lineHeight());
      }
    });
  }
}

// Search results show title, summary and second summary below each other. Both summaries must be
// visible even under the long title, and none may begin before the one above it ends.
TEST_F(EpisodeCellsTest, foundEpisodesShareTheirLines) {
  Ref<Rows> rows;
  const auto show = [&](const Ref<UIWindow>& window) {
    start();
    rows = make<Rows>(window->bounds());
    window->addSubview(rows);
    play("current", {State::Current{30, 1140}});
    for (const auto& item :
         {testEpisode("Hands", longSummary, "new"), testEpisode(longTitle, longSummary, "current")}) {
      item->setTranscript(LanguageAwareString{{"and <mark timestamp=\"12\">down</mark> again. " + longSummary}});
      item->setSecondSummary(LanguageAwareString{{"Found in the <mark>transcript</mark>"}});
      rows->add(Kind::episodeSearchList, cell<OldEpisodeCell>(Kind::episodeSearchList, item));
      rows->add(Kind::episodeSearchGrid, cell<OldEpisodeCell>(Kind::episodeSearchGrid, item));
    }
  };
  showInEachForm("found episodes", show, [&](const Ref<UIWindow>&, const std::string& form) {
    SCOPED_TRACE(form);
    for (const auto& [kind, each, type, isFitted] : rows->rows) {
      const auto view = as<OldEpisodeCell>(each)->episodeView();
      EXPECT_FALSE(view->secondSummaryLabel()->isHidden());
      EXPECT_FALSE(view->summaryLabel()->isHidden());
      EXPECT_GE(view->summaryLabel()->frame().minY(), view->titleLabel()->frame().maxY());
      EXPECT_GE(view->secondSummaryLabel()->frame().minY(), view->summaryLabel()->frame().maxY());
      // A row is as high as its texts; a tile is as high as others of its kind, and its line begins under the text.
      if (kind == Kind::episodeSearchList) {
        EXPECT_LE(view->secondSummaryLabel()->frame().maxY(), view->bounds().maxY());
      } else {
        // leadingRect makes x count from the leading edge, so that the comparison with the
        // separator's inset also holds from right to left.
        EXPECT_EQ(type->shelfCell({.itemKind = kind}, each->traitCollection()).grid()->rowSeparatorLeadingInset,
                  leadingRect(view->titleLabel()->frame(), *view).minX());
      }
    }
  });
}

// Takes one row through the play states, then out of its window and back, and at last to another
// episode. Font, mark and caption must follow while the lines stay where they are.
TEST_F(EpisodeCellsTest, followsPlaybackWhileItIsSeen) {
  const auto window = make<UIWindow>();
  window->makeKeyAndVisible();
  auto episode = testEpisode("Hands", "", "1");
  episode->setListContext(EyebrowBuilder::Hearken());
  const auto row = cell<MultiShowEpisodeCell>(Kind::episode, episode);
  window->addSubview(row);
  const auto& info = *row->episodeInfoView();
  struct Case {
    State state;
    const char* captionText;
    bool isEmphasised = false, showsMark = false;
  };
  RunLoop::main().run(1);
  // The caption's label begins at y 0 of the eyebrow, so its first baseline alone is the position
  // that later sums of minY and baseline are compared with.
  const auto baseline = info.eyebrowView()->label()->firstBaselineFromTop(), titleY = info.titleLabel()->frame().minY();
  const auto expectToFollow = [&] {
    // The list begins and ends with NotStarted, so it also covers the way back from Played, and it
    // can run a second time. Started{40, 100} leaves 60 seconds, hence 1M LEFT.
    for (const auto& [state, captionText, isEmphasised, showsMark] :
         {Case{{State::NotStarted{}}, "TODAY · 19M", true},
          Case{{State::Preparing{}}, "TODAY · NOW PLAYING", false, true},
          Case{{State::Current{1, 100}}, "TODAY · NOW PLAYING", false, true},
          Case{{State::Started{40, 100}}, "TODAY · 1M LEFT"}, Case{{State::Played{}}, "TODAY · PLAYED"},
          Case{{State::NotStarted{}}, "TODAY · 19M", true}}) {
      play("1", state);
      // A changed caption or font only marks views for layout, so the frames are right after the
      // run loop has had its turn.
      RunLoop::main().run(1);
      EXPECT_EQ(info.titleLabel()->fontUseCase() == unplayedEpisodeTitleFontUseCase(), isEmphasised);
      EXPECT_EQ(info.eyebrowView()->showsNowPlayingMark(), showsMark);
      const auto& caption = *info.eyebrowView()->label();
      EXPECT_EQ(caption.text(), captionText);
      EXPECT_EQ(caption.frame().minY() + caption.firstBaselineFromTop(), baseline);  // no line jumps
      EXPECT_EQ(info.titleLabel()->frame().minY(), titleY);
    }
  };
  expectToFollow();
  row->removeFromSuperview();  // another page covers it
  // Arrives while the row has no window and has dropped its caption subscriptions; they begin
  // again once it's back.
  play("1", {State::Played{}});
  window->addSubview(row);
  expectToFollow();

  // Gives up the strong reference held here, so that the weak one shows whether the row or its
  // subscriptions still hold the episode.
  const Weak<LegacyEpisodeLockup> before = std::exchange(episode, nullptr);
  row->applyModel(make<LegacyEpisodeLockup>());  // that nobody can play
  EXPECT_TRUE(before.expired());  // nothing follows it any longer
  // A state for the former identifier, which must not reach the row now that it has another model.
  play("1", {State::Current{1, 100}});
  RunLoop::main().run(1);
  EXPECT_FALSE(info.eyebrowView()->showsNowPlayingMark());
  // Without caption, checkmark and mark the eyebrow hides itself.
  EXPECT_TRUE(info.eyebrowView()->isHidden());
  window->setHidden(true);
}

// A title can need another line when its font changes after layout. A row that goes from played to
// not started must end with the same text area as one made in the new state.
TEST_F(EpisodeCellsTest, makesRoomForATitleThatGetsBold) {
  FeatureFlags::set("Corvina", "newPlayButton", true);
  start();
  const auto page = make<UIView>(CGRect(0, 0, 390, 800));
  const auto textAreaOf = [&](const auto& row) {
    page->addSubview(row);
    page->layoutIfNeeded();
    return row->episodeInfoView()->frame();
  };
  const auto check = [&]<class Cell>(Kind kind) {
    std::string title;
    while (title.size() < 40) {  // one of these wraps by the change alone
      // Adds a space after every five letters, as in "nnnnn nnnnn", so the title has places to
      // wrap and grows by one character up to 40.
      title += title.size() % 6 == 5 ? ' ' : 'n';
      // The title is its own identifier here, so no state is left over from a shorter title.
      play(title, {State::Played{}});
      const auto episode = testEpisode(title, "", title);
      const auto row = cell<Cell>(kind, episode);
      // The result isn't needed, but the row must be laid out with the played font before the
      // state changes; otherwise there would be no old layout to replace.
      textAreaOf(row);
      play(title, {State::NotStarted{}});
      EXPECT_EQ(textAreaOf(row), textAreaOf(cell<Cell>(kind, episode))) << CorvinaKit::describe(kind) << title;
    }
  };
  // Cell can't be deduced from the arguments, so the lambda's call operator has to be named to
  // pass it.
  check.template operator()<ChartEpisodeCell>(Kind::episodeChart);
  check.template operator()<MultiShowEpisodeCell>(Kind::episode);
  check.template operator()<SingleShowEpisodeCell>(Kind::episodeSingleShow);
}

// One and two digits share a column, and three need a wider one. The last pair has equal digit
// counts but unequal byte counts: the Arabic digits take two bytes each in UTF-8, six in all.
TEST_F(EpisodeCellsTest, titlesOfAChartLineUpWhileTheirPlacesHaveAsManyDigits) {
  const auto titleX = [&](const std::string& place) {
    const auto episode = testEpisode("Hands", "", "1");
    episode->setOrdinal(place);
    const auto row = cell<ChartEpisodeCell>(Kind::episodeChart, episode);
    row->layoutIfNeeded();
    return row->episodeInfoView()->frame().minX();
  };
  EXPECT_EQ(titleX("7"), titleX("10"));
  EXPECT_LT(titleX("10"), titleX("111"));
  EXPECT_EQ(titleX("111"), titleX("١١١"));
}

// The date must be in a visible label whether the length is 600 seconds, zero or absent. Zero is
// still a value and goes through durationString, while an absent one leaves the caption alone in
// the footer.
TEST_F(EpisodeCellsTest, aChartTellsTheDateOfWhatHasNoLength) {
  const auto view = make<EpisodeInfoView>(EpisodeInfoViewStyle::chart, EpisodeInfoViewCapabilities(), graph);
  const auto episode = testEpisode("Hands", "", "1");
  for (const std::optional<double> length : {std::optional(600.0), std::optional(0.0), std::optional<double>()}) {
    episode->setDuration(length);
    view->apply(episode);
    std::string texts;
    // The eyebrow isn't a UILabel, so its own caption can't satisfy the expectation.
    for (const auto& each : view->subviews())
      if (const auto label = as<UILabel>(each); label && !label->isHidden()) texts += label->text().value_or("") + "|";
    EXPECT_THAT(texts, testing::HasSubstr("Today")) << length.value_or(-1);
  }
}

// Title and identifier stay the same while the summary changes, so a measurement remembered by
// either of them would give a wrong height. Going back to the first summary must give the first
// height again.
TEST_F(EpisodeCellsTest, measuresEpisodesOfTheSameTitleApart) {
  const auto view = make<EpisodeInfoView>(EpisodeInfoViewStyle::singleShow, EpisodeInfoViewCapabilities(), graph);
  const auto height = [&](const std::string& title, const std::string& summary) {
    view->apply(testEpisode(title, summary, "1"));
    return view->prepareForLayout(200).height;
  };
  const auto low = height("Trailer", "Soon.");
  EXPECT_GT(height("Trailer", longSummary), low);
  EXPECT_EQ(height("Trailer", "Soon."), low);
  EXPECT_LT(height("Trailer", ""), low);
  // Called to apply the long title, which the next line measures at widths of 0 and 1.
  height(longTitle, "");
  EXPECT_EQ(view->prepareForLayout(0), view->prepareForLayout(1));  // no room isn't all of it
  EXPECT_GT(height("", longSummary), height("", ""));  // of an episode without a title there may be more to see
  // Before any apply the labels and the eyebrow are hidden, so nothing takes up space.
  EXPECT_EQ(make<EpisodeInfoView>(EpisodeInfoViewStyle::singleShow, EpisodeInfoViewCapabilities(), graph)
                ->prepareForLayout(200),
            CGSize());
}

}
}
