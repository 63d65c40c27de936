// The rows of episode lists on the Mac, in a page of such lists.
#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "CorvinaStoreUI/Actions/Testing.h"
#include "CorvinaStoreUI/Controls/GlyphButton.h"
#include "CorvinaStoreUI/Episodes/EpisodeInfoView.h"
#include "CorvinaStoreUI/Episodes/MultiShowMacEpisodeCell.h"
#include "CorvinaStoreUI/Episodes/SingleShowMacEpisodeCell.h"
#include "CorvinaStoreUI/Episodes/SwooshMacEpisodeCell.h"
#include "CorvinaStoreUI/Episodes/Testing.h"
#include "CorvinaStoreUI/Playback/PlayControlsStackView.h"
#include "CorvinaStoreUI/Playback/PlaybackStatusView.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Collections/UICollectionLayoutListConfiguration.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Collections/UICollectionViewCompositionalLayout.h"
#include "Platform/UIKit/Collections/UICollectionViewDataSource.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Kind = ModernShelf::ItemKind;
using Play = EpisodePlayState;
using testing::ElementsAre;
using testing::IsEmpty;

// One section of the page: the kind its cells are configured with, how they are made, and whether
// they stand in a list or a strip.
struct EpisodeList {
  Kind kind{};
  // A plain function pointer, which the lambda in listOf can become because it captures nothing.
  Ref<UICollectionViewCell> (*makeCell)(CGRect frame) = nullptr;
  bool isStrip = false;
};
template <class Cell> EpisodeList listOf(Kind kind) {
  // The cell type alone decides the layout: tiles of SwooshMacEpisodeCell go into a strip, the
  // others into a list. The pointer to the factory keeps the cell type, which the struct itself no
  // longer knows.
  return {kind, [](CGRect frame) { return Ref<UICollectionViewCell>(make<Cell>(frame)); },
          std::is_same_v<Cell, SwooshMacEpisodeCell>};
}

struct EpisodePage : RecordingPage, UICollectionViewDataSource {  // the same episodes in each list
  void init(CGRect frame, Ref<BaseObjectGraph> objectGraph, std::vector<Ref<LegacyEpisodeLockup>> shown,
            std::vector<EpisodeList> in) {
    // The data is in place before the collection view exists, as that view asks for sections and
    // items through the callbacks below.
    graph = std::move(objectGraph);
    episodes = std::move(shown);
    lists = std::move(in);
    RecordingPage::init(frame);
    setAutoresizingMask(AutoresizingMask::flexibleWidth | AutoresizingMask::flexibleHeight);
    // The page owns this view, so the view gets weak references back, here and as its data source;
    // strong ones would keep both alive in a ring.
    view =
        make<UICollectionView>(bounds(), make<UICollectionViewCompositionalLayout>(weakly(this, &EpisodePage::layout)));
    view->setAutoresizingMask(autoresizingMask());
    view->setLayoutMargins({0, margin, 0, margin});
    // Each section has its own reuse identifier, its index. A cell made for one section is
    // therefore not handed to another, where its type would be wrong.
    for (std::size_t i = 0; i < lists.size(); i++) view->registerCell(lists[i].makeCell, std::to_string(i));
    view->setDataSource(weak<UICollectionViewDataSource>(this));
    addSubview(view);
  }
  std::optional<NSCollectionLayoutSection> layout(NSInteger section, const NSCollectionLayoutEnvironment& environment) {
    if (!lists[section].isStrip) {
      UICollectionLayoutListConfiguration list(UICollectionLayoutListConfiguration::Appearance::plain);
      list.itemSeparatorHandler = [](const IndexPath&, UIListSeparatorConfiguration separators) {
        // Ends the separators 40 points before the edge, at the same margin as the content.
        separators.bottomSeparatorInsets.trailing = margin;
        return separators;
      };
      return NSCollectionLayoutSection::list(list, environment);
    }
    // Taken from the cell's own description, so the strip gives a tile the height it asks for. The
    // empty presentation is enough for that.
    const auto height = SwooshMacEpisodeCell::shelfCell({}, environment.traitCollection).grid()->cellHeight.absolute;
    const NSCollectionLayoutSize size{NSCollectionLayoutDimension::absolute(380),
                                      NSCollectionLayoutDimension::absolute(height)};
    // One tile in each group, so the spacing between groups is the spacing between tiles and
    // scrolling stops at the start of a tile.
    NSCollectionLayoutSection strip(NSCollectionLayoutGroup::vertical(size, NSCollectionLayoutItem{size}, 1));
    strip.interGroupSpacing = 20;
    // The strip thus begins at the page's margin of 40, in line with the lists.
    strip.contentInsetsReference = UIContentInsetsReference::layoutMargins;
    strip.orthogonalScrollingBehavior =
        NSCollectionLayoutSection::OrthogonalScrollingBehavior::continuousGroupLeadingBoundary;
    return strip;
  }
  NSInteger numberOfSections(UICollectionView&) override { return NSInteger(lists.size()); }
  NSInteger numberOfItemsInSection(UICollectionView&, NSInteger) override { return NSInteger(episodes.size()); }
  Ref<UICollectionViewCell> cellForItemAt(UICollectionView& view, const IndexPath& path) override {
    const auto cell = view.dequeueReusableCell(std::to_string(path.section()), path);
    const auto shelfCell = as<ShelfUIKitCell>(cell);
    // Configuring comes first because a Mac row makes its views there, and applying an episode
    // needs them.
    shelfCell->configure({.itemKind = lists[path.section()].kind}, graph);
    shelfCell->applyShelfItem(episodes[path.item()]);
    return cell;
  }
  Ref<UICollectionReusableView> viewForSupplementaryElement(UICollectionView&, const std::string&,
                                                            const IndexPath&) override {
    return nullptr;
  }
  // Asks the collection view for a cell it already has, so the run loop must have turned since the
  // page was shown. The item comes before the section, as in IndexPath.
  template <class Cell> Ref<Cell> cell(int item, int section) const {
    return as<Cell>(view->cellForItem(IndexPath(item, section)));
  }

  static constexpr CGFloat margin = 40;
  Ref<BaseObjectGraph> graph;
  std::vector<Ref<LegacyEpisodeLockup>> episodes;
  std::vector<EpisodeList> lists;
  Ref<UICollectionView> view;
};

struct MacEpisodeCellsTest : EpisodeRowsTest {
  Ref<EpisodePage> show(const Ref<UIWindow>& window, std::vector<EpisodeList> lists) {
    start();
    // The states are set before the page exists, so rows find them when they first get their
    // episodes. The keys match the ids of the three episodes below.
    play("current", {Play::Current{400, 1140}});
    play("started", {Play::Started{400, 1140}});
    play("new", {Play::NotStarted{}});
    std::vector<Ref<LegacyEpisodeLockup>> episodes;
    for (const auto& episode :
         {testEpisode("Hands", longSummary, "new"), testEpisode("Feet", "", "started"),
          testEpisode(longTitle + ". " + longTitle, longSummary + " " + longSummary, "current")}) {
      // All episodes share one action. A test can compare with it directly, but has to know from
      // its own clicks which row played.
      episode->setPlayAction(playAction);
      episodes.push_back(episode);
    }
    const auto page = make<EpisodePage>(window->bounds(), graph, std::move(episodes), std::move(lists));
    window->addSubview(page);
    return page;
  }
  Ref<Action> playAction = make<FlowAction>();
};

TEST_F(MacEpisodeCellsTest, aClickSelectsARowAndASecondOnePlaysIt) {
  Device::mac().becomeCurrent();
  const auto window = make<UIWindow>();
  window->makeKeyAndVisible();
  // Both kinds of row go through the same clicks, one section each, since the behaviour belongs to
  // their common base.
  const auto page = show(window, {listOf<SingleShowMacEpisodeCell>(Kind::episodeSingleShow),
                                  listOf<MultiShowMacEpisodeCell>(Kind::episodeMultiShow)});
  RunLoop::main().run(1);
  auto& input = InputDispatcher::shared();
  auto& played = page->runner->actions;
  for (int section = 0; section < 2; section++) {
    const IndexPath path(0, section);
    const auto row = page->cell<MacEpisodeCell>(0, section);
    const auto text = row->convertTo(CGPoint{300, 40}, nullptr);
    const auto& controls = row->playControlsView();
    const auto time = controls->playbackStatusView()->convertTo(CGPoint{10, 5}, nullptr);
    // Once on the text and once on the time in the controls, which must not keep the click from
    // the row.
    for (const auto& place : {text, time}) {
      // The first place leaves the row selected, so the second would prove nothing without this.
      page->view->deselectItem(path, false);
      played.clear();
      input.pointerMoved(place);
      input.tap(window.get(), place);
      // Checked before the run loop turns: selection and the colours of the texts must not wait to
      // see whether another click follows.
      EXPECT_THAT(page->view->indexPathsForSelectedItems(), ElementsAre(path));  // without waiting for a second click
      EXPECT_EQ(row->episodeInfoView()->titleLabel()->textColor(), UIColor::white());
      EXPECT_EQ(controls->playbackStatusView()->theme(), PlaybackStatusTheme::selected());
      RunLoop::main().run(1);
      // The pointer is still over the row, so this also shows that the tint of the selection wins
      // over the hover colour.
      EXPECT_EQ(row->backgroundConfiguration()->backgroundColor, Theme::appTintColor()) << "also below the pointer";
      // The loop has turned, so a play action that was merely delayed would have been recorded by
      // now.
      EXPECT_THAT(played, IsEmpty());
      input.tap(window.get(), place, 2);
      RunLoop::main().run(1);
      // Exactly one action for the two clicks, not one for each.
      EXPECT_THAT(played, ElementsAre(playAction));
    }
  }

  page->view->setAllowsMultipleSelection(true);
  const auto click = [&](int item, std::uint32_t modifiers) {
    const auto place = page->cell<MacEpisodeCell>(item, 0)->convertTo(CGPoint{300, 40}, nullptr);
    // Pressed and released separately, because the modifier keys go with the press.
    input.pressed(place, PointerButton::primary, modifiers);
    input.released(place);
    RunLoop::main().run(1);
    return page->view->indexPathsForSelectedItems();
  };
  EXPECT_THAT(click(0, 0), ElementsAre(IndexPath(0, 0)));
  // Command adds an unselected row and, in the next line, takes a selected one away, leaving the
  // others alone.
  EXPECT_THAT(click(1, KeyModifiers::command), ElementsAre(IndexPath(0, 0), IndexPath(1, 0)));
  EXPECT_THAT(click(0, KeyModifiers::command), ElementsAre(IndexPath(1, 0)));
  EXPECT_THAT(click(2, 0), ElementsAre(IndexPath(2, 0)));
  // The plain click before this one set the fixed end at item 2, so shift selects from 0 to 2. The
  // next shift click, on 1, measures from 2 again and drops 0 instead of adding to the range.
  EXPECT_THAT(click(0, KeyModifiers::shift), ElementsAre(IndexPath(0, 0), IndexPath(1, 0), IndexPath(2, 0)));
  EXPECT_THAT(click(1, KeyModifiers::shift), ElementsAre(IndexPath(1, 0), IndexPath(2, 0)));  // from the same end
  EXPECT_THAT(click(2, 0), ElementsAre(IndexPath(2, 0)));

  played.clear();
  // The arrow moves the selection from item 2 to item 1 without playing; the enter key then plays
  // the selected row once.
  input.keyPressed({Key::up});
  RunLoop::main().run(1);
  EXPECT_THAT(page->view->indexPathsForSelectedItems(), ElementsAre(IndexPath(1, 0)));
  EXPECT_THAT(played, IsEmpty());
  input.keyPressed({Key::enter});
  RunLoop::main().run(1);
  EXPECT_THAT(played, ElementsAre(playAction));

  const auto row = page->cell<SingleShowMacEpisodeCell>(2, 0);
  // The button appears with the pointer, so the pointer has to rest on the row before the button
  // can be checked and clicked.
  input.pointerMoved(row->convertTo(CGPoint{300, 40}, nullptr));
  RunLoop::main().run(1);
  ASSERT_FALSE(row->playPauseButton()->isHidden());
  played.clear();
  input.tap(row->playPauseButton().get(), std::nullopt, 2);  // which takes both clicks, and the row none
  RunLoop::main().run(1);
  // One action for each click on the button. A third would mean that the row had also taken the
  // pair as its double click.
  EXPECT_THAT(played, ElementsAre(playAction, playAction));
  played.clear();
  // Even a disabled button must keep the clicks to itself; if they fell through, the row would
  // play on the second one.
  row->playPauseButton()->setEnabled(false);
  input.tap(row->playPauseButton().get(), std::nullopt, 2);
  RunLoop::main().run(1);
  EXPECT_THAT(played, IsEmpty());
  // The same row gets its episode again, first without an action and then with one. The pointer
  // has not moved, so the button must hide and return through the new data alone.
  for (const auto& action : {Ref<Action>(), playAction}) {  // as the page's next documents have it
    page->episodes[2]->setPlayAction(action);
    row->applyModel(page->episodes[2]);
    EXPECT_EQ(row->playPauseButton()->isHidden(), !action);
  }
  input.pointerLeft();
  window->setHidden(true);
}

TEST_F(MacEpisodeCellsTest, aTileShowsItsBadgesOverTheEndOfTheText) {
  Device::mac().becomeCurrent();
  const auto window = make<UIWindow>();
  window->makeKeyAndVisible();
  const auto page = show(window, {listOf<SwooshMacEpisodeCell>(Kind::episode)});
  RunLoop::main().run(1);
  const auto tile = page->cell<SwooshMacEpisodeCell>(0, 0);
  // The pointer has not entered the tile yet, so the badges must start out hidden and not just
  // become so after hovering.
  EXPECT_TRUE(tile->badgesView()->isHidden());
  InputDispatcher::shared().pointerMoved(tile->convertTo(CGPoint{200, 30}, nullptr));
  RunLoop::main().run(1);
  EXPECT_FALSE(tile->badgesView()->isHidden());
  // The badges end exactly where the tile ends, without a margin.
  EXPECT_EQ(tile->badgesView()->frame().maxX(), tile->bounds().maxX());
  InputDispatcher::shared().pointerLeft();
  RunLoop::main().run(1);
  EXPECT_TRUE(tile->badgesView()->isHidden());
  window->setHidden(true);
}

TEST_F(MacEpisodeCellsTest, keepTextsApartFromControls) {
  Ref<EpisodePage> page;
  // Reads page when it is called, not when it is made, so the show functions below must have set
  // it first.
  const auto check = [&](const Ref<UIWindow>&, const std::string& form) {
    SCOPED_TRACE(form);
    for (const auto& path : page->view->indexPathsForVisibleItems()) {
      const auto cell = page->view->cellForItem(path);
      const auto row = as<MacEpisodeCell>(cell);
      const auto tile = as<SwooshMacEpisodeCell>(cell);
      // Each cell is either a row or a tile, and the two share no base with these views, so one of
      // the casts gives null and picks the other side.
      const auto text = (row ? row->episodeInfoView() : tile->episodeInfoView())->frame();
      const auto controls = (row ? row->playControlsView() : tile->progressView())->frame();
      EXPECT_TRUE(text.intersection(controls).isEmpty());
      // Uniting the frames with the bounds gives the bounds again only if both frames lie inside
      // the cell. Together with the line above: no overlap and nothing outside.
      EXPECT_EQ(text.united(controls).united(cell->bounds()), cell->bounds());
      // Goes on for the first item of a list only, the episode that has not been started.
      if (!row || path.item() > 0) continue;
      const auto& status = *row->playControlsView()->playbackStatusView();  // without a bar: level with the badges
      // Converted to the cell first, as the label's frame is in the coordinates of the status
      // view. One point of difference is allowed for rounding.
      EXPECT_NEAR(status.convertTo(status.timeLabel()->frame(), cell.get()).midY(), controls.midY(), 1);
    }
  };
  const auto showLists = [&](const Ref<UIWindow>& window) {
    page = show(window, {listOf<SingleShowMacEpisodeCell>(Kind::episodeSingleShow),
                         listOf<MultiShowMacEpisodeCell>(Kind::episodeMultiShow)});
    // Set before the rows are selected, as the second selection would otherwise replace the first.
    page->view->setAllowsMultipleSelection(true);
    // One selected row in each list, with different episodes, so selected and unselected rows are
    // checked side by side.
    for (const auto& path : {IndexPath(1, 0), IndexPath(2, 1)})
      page->view->selectItem(path, false, UICollectionView::ScrollPosition::none);
  };
  showInEachForm("episode lists", showLists, check, {"mac"});
  const auto showTiles = [&](const Ref<UIWindow>& window) {
    // The same tile under two kinds, since the kind goes into its configuration and can change
    // what it shows.
    page =
        show(window, {listOf<SwooshMacEpisodeCell>(Kind::episode), listOf<SwooshMacEpisodeCell>(Kind::episodeChart)});
  };
  showInEachForm("episode tiles", showTiles, check, {"mac"});
}

}
}
