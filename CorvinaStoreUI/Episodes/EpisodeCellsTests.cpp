// Rows of episodes: in every state, at every text size, and used again for another episode.
#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "CorvinaStoreUI/Episodes/ChartEpisodeCell.h"
#include "CorvinaStoreUI/Episodes/EpisodeEyebrowView.h"
#include "CorvinaStoreUI/Episodes/EpisodeInfoView.h"
#include "CorvinaStoreUI/Episodes/MultiShowEpisodeCell.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Playback/PlayControlsStackView.h"
#include "CorvinaStoreUI/Testing.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaStoreUI {
namespace {

using State = EpisodePlayState;
using Kind = ModernShelf::ItemKind;

const std::string longTitle = "Entry Seven: The Ninety-Second Step, and What the Keeper Heard Below It";
const std::string longSummary = "Down. Then down again, past the door that nobody had painted, and on to the water.";

Ref<LibraryEpisodeLockup> episode(const std::string& title, const std::string& summary, const std::string& uuid) {
  const auto lockup = make<LibraryEpisodeLockup>();
  lockup->setTitle(title);
  lockup->setSummary(LanguageAwareString{{summary}});
  lockup->setCaption("Today");
  lockup->setDuration(1140);
  lockup->setOrdinal("7");
  lockup->setUuid(uuid);
  return lockup;
}

struct EpisodeCellsTest : testing::Test {
  EpisodeCellsTest() {
    resetSystem();
    start();
  }
  ~EpisodeCellsTest() override { resetSystem(); }
  void start() {
    graph = startServicesOfTestApp();
    library = graph->inject<RecordingLibrary>();
  }
  void play(const std::string& uuid, State state) {
    library->episodePlayStateController()->stateMachine(uuid)->transition(std::move(state));
  }
  template <class Cell> Ref<Cell> cell(Kind kind, const Ref<LegacyEpisodeLockup>& item, CGPoint at, UIView& in) {
    const auto cell = make<Cell>(CGRect(at, {in.bounds().width() - 2 * at.x, 50}));
    in.addSubview(cell);
    cell->configure({.itemKind = kind}, graph);
    cell->applyModel(item);
    auto frame = cell->frame();
    frame.size.height = cell->preferredLayoutAttributesFitting({.frame = frame}).frame.height();
    const auto estimate = Cell::cellHeight({.itemKind = kind}, in.traitCollection()).absolute;
    if (estimate > 0) frame.size.height = estimate;  // as grids do, which ask no cell
    cell->setFrame(frame);
    return cell;
  }

  Ref<BaseObjectGraph> graph;
  Ref<RecordingLibrary> library;
};

TEST_F(EpisodeCellsTest, keepsTextsAndControlsInTheRow) {
  std::vector<Ref<UICollectionViewCell>> cells;
  const auto show = [&](const Ref<UIWindow>& window) {
    start();
    cells.clear();
    CGFloat y = 50;
    const auto add = [&](const Ref<UICollectionViewCell>& cell) {
      cells.push_back(cell);
      y = cell->frame().maxY() + 10;
    };
    play("new", {State::NotStarted{}});
    play("current", {State::Current{30, 1140}});
    for (const auto& item : {episode("Hands", longSummary, "new"), episode(longTitle, longSummary, "current")}) {
      add(cell<MultiShowEpisodeCell>(Kind::episode, item, {20, y}, *window));
      add(cell<MultiShowEpisodeCell>(Kind::episodeMultiShow, item, {20, y}, *window));
      add(cell<ChartEpisodeCell>(Kind::episodeChart, item, {20, y}, *window));
    }
  };
  showInEachForm("episode rows", show, [&](const Ref<UIWindow>&, const std::string& form) {
    SCOPED_TRACE(form);
    for (const auto& each : cells) {
      const auto row = as<MultiShowEpisodeCell>(each);
      if (!row) continue;
      const auto text = row->episodeInfoView()->frame(), controls = row->playControlsView()->frame();
      EXPECT_LE(text.maxY(), controls.minY());
      EXPECT_LE(controls.maxY(), row->bounds().height());
      const auto title = row->episodeInfoView()->titleLabel(), summary = row->episodeInfoView()->descriptionLabel();
      EXPECT_EQ(summary->isHidden(), title->frame().height() > 1.5 * title->font()->lineHeight());
    }
  });
}

TEST_F(EpisodeCellsTest, followsPlaybackWhileItIsSeen) {
  const auto window = make<UIWindow>();
  window->makeKeyAndVisible();
  const auto row = cell<MultiShowEpisodeCell>(Kind::episode, episode("Hands", "", "1"), {0, 0}, *window);
  const auto& info = *row->episodeInfoView();
  struct Case {
    State state;
    bool isEmphasised = false, showsMark = false;
  };
  const auto expectToFollow = [&] {
    for (const auto& [state, isEmphasised, showsMark] :
         {Case{{State::NotStarted{}}, true}, Case{{State::Preparing{}}, false, true},
          Case{{State::Current{1, 100}}, false, true}, Case{{State::Started{1, 100}}}, Case{{State::Played{}}},
          Case{{State::NotStarted{}}, true}}) {
      play("1", state);
      RunLoop::main().run(1);
      EXPECT_EQ(info.titleLabel()->fontUseCase() == unplayedEpisodeTitleFontUseCase(), isEmphasised);
      EXPECT_EQ(info.eyebrowView()->showsNowPlayingMark(), showsMark);
      EXPECT_EQ(info.eyebrowView()->label()->text(), "TODAY");
    }
  };
  expectToFollow();
  row->removeFromSuperview();  // another page covers it
  play("1", {State::Played{}});
  window->addSubview(row);
  expectToFollow();

  row->prepareForReuse();
  row->applyModel(make<LegacyEpisodeLockup>());  // that nobody can play
  play("1", {State::Current{1, 100}});
  RunLoop::main().run(1);
  EXPECT_FALSE(info.eyebrowView()->showsNowPlayingMark());
  EXPECT_TRUE(info.eyebrowView()->isHidden());
  window->setHidden(true);
}

TEST_F(EpisodeCellsTest, measuresEpisodesOfTheSameTitleApart) {
  const auto view = make<EpisodeInfoView>(EpisodeInfoViewStyle::singleShow, EpisodeInfoViewCapabilities(), graph);
  const auto height = [&](const std::string& title, const std::string& summary) {
    view->apply(episode(title, summary, "1"));
    return view->prepareForLayout(200).height;
  };
  const auto low = height("Trailer", "Soon.");
  EXPECT_GT(height("Trailer", longSummary), low);
  EXPECT_EQ(height("Trailer", "Soon."), low);
  EXPECT_LT(height("Trailer", ""), low);
  EXPECT_EQ(height("", longSummary), 0);
}

}
}
