/*
 * Shows a collection view in a window of 300 by 500 and checks what it makes, places, reports and
 * animates while it is scrolled, updated, tapped, swiped and dragged. `Page` is data source and
 * delegate in one: its `heights` are the content, its `log` keeps the messages in their order, and
 * `onMessage` lets a test act in the middle of one. The heights are to be set before `show`, which
 * lays out at once, or be followed by a reload. Layouts have to be run before frames are compared,
 * and animations go on only while the run loop turns.
 */
#include "Platform/UIKit/Accessibility/KeyboardFocus.h"
#include "Platform/UIKit/Collections/UICollectionView.h"

#include <gmock/gmock.h>

#include <cmath>
#include <set>
#include <utility>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Accessibility/AccessibleElements.h"
#include "Platform/UIKit/Collections/UICollectionViewCompositionalLayout.h"
#include "Platform/UIKit/Collections/UICollectionViewDataSource.h"
#include "Platform/UIKit/Controllers/UICollectionViewController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/PopupSource.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIRefreshControl.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {
using Dimension = NSCollectionLayoutDimension;

// Asks for its own height whatever the width, and counts how often it was asked, so that needless
// measuring shows.
class Cell : public UICollectionViewCell {
 public:
  double height = 0;
  int askedForHeight = 0;
  UICollectionViewLayoutAttributes preferredLayoutAttributesFitting(
      const UICollectionViewLayoutAttributes& attributes) override {
    askedForHeight++;
    auto preferred = attributes;
    preferred.frame.size.height = height;
    return preferred;
  }
};

class Page : public Object, public UICollectionViewDataSource, public UICollectionViewDelegate {
 public:
  std::vector<std::vector<double>> heights{};  // by section and item
  std::vector<std::string> log{};
  // Counts requests for a cell, whether the view behind it is new or used again, in sight or made
  // ahead.
  int made = 0;
  std::function<void(const std::string&)> onMessage{};
  std::function<void(Cell&)> onMake{};
  bool allowsSelection = true;

  NSInteger numberOfSections(UICollectionView&) override { return heights.size(); }
  NSInteger numberOfItemsInSection(UICollectionView&, NSInteger section) override { return heights[section].size(); }
  Ref<UICollectionReusableView> viewForSupplementaryElement(UICollectionView& view, const std::string& kind,
                                                            const IndexPath& path) override {
    return view.dequeueReusableSupplementaryView(kind, "view", path);
  }
  Ref<UICollectionViewCell> cellForItemAt(UICollectionView& view, const IndexPath& path) override {
    made++;
    auto cell = as<Cell>(view.dequeueReusableCell("cell", path));
    // Set before `onMake`, so a handler finds the cell with its height.
    cell->height = heights[path.section()][path.item()];
    if (onMake) onMake(*cell);
    return cell;
  }
  void willDisplay(UICollectionView&, const Ref<UICollectionViewCell>&, const IndexPath& path) override {
    // Descriptions have the section first, while paths are built with the item first:
    // `IndexPath(5, 0)` is logged as [0, 5].
    note("show " + path.description());
  }
  void didEndDisplaying(UICollectionView&, const Ref<UICollectionViewCell>&, const IndexPath& path) override {
    note("end " + path.description());
  }
  bool canMoveItemAt(const IndexPath&) override { return true; }
  void moveItem(const IndexPath& from, const IndexPath& to) override {
    note("move " + from.description() + " to " + to.description());
  }
  Menu contextMenuConfigurationForItemAt(UICollectionView&, const IndexPath& path, CGPoint) override {
    note("menu " + path.description());
    return nullptr;
  }
  void scrollViewDidScroll(UIScrollView&) override { note("scroll"); }
  bool shouldSelectItemAt(UICollectionView&, const IndexPath&) override { return allowsSelection; }
  void didSelectItemAt(UICollectionView&, const IndexPath& path) override { note("select " + path.description()); }
  void didDeselectItemAt(UICollectionView&, const IndexPath& path) override { note("deselect " + path.description()); }

 private:
  void note(const std::string& message) {
    // The message is in the log before the handler runs, so whatever the handler sets off is
    // logged after it.
    log.push_back(message);
    if (onMessage) onMessage(message);
  }
};

class UICollectionViewTest : public testing::Test {
 protected:
  UICollectionViewTest() {
    resetUIKit();
    window = make<UIWindow>(CGRect(0, 0, 300, 500));
    window->setHidden(false);
  }
  ~UICollectionViewTest() override {
    window->setHidden(true);
    resetUIKit();
  }
  // Cells and headers are registered before the layout at the end, which already dequeues them.
  void show(UICollectionViewCompositionalLayout::SectionProvider provider) {
    view = make<UICollectionView>(window->bounds(), make<UICollectionViewCompositionalLayout>(std::move(provider)));
    view->registerCell<Cell>("cell");
    view->registerSupplementaryView<UICollectionReusableView>("header", "view");
    view->setDataSource(page);
    view->setDelegate(page);
    window->addSubview(view);
    window->layoutIfNeeded();
  }
  // Rows as wide as the page. The estimate counts until a row has been measured.
  static NSCollectionLayoutSection rows(double estimate) {
    NSCollectionLayoutItem row;
    row.layoutSize = {Dimension::fractionalWidth(1), Dimension::estimated(estimate)};
    return NSCollectionLayoutSection(row);
  }
  static NSCollectionLayoutBoundarySupplementaryItem header(Dimension height) {
    return {.layoutSize = {Dimension::fractionalWidth(1), height}, .elementKind = "header"};
  }
  // Changes the data at once and returns how old paths map to new ones, so it has to be called
  // from within the block given to `performUpdate`. Item 0 of the first section maps to nothing,
  // item 2 to item 1, and other sections keep their paths.
  UICollectionViewUpdate removeFirst() const {  // of the first section's rows
    page->heights[0].erase(page->heights[0].begin());
    UICollectionViewUpdate update;
    update.newSection = [](auto section) { return section; };
    update.newIndexPath = [](auto& path) -> std::optional<IndexPath> {
      if (path.section() > 0) return path;
      return path.item() == 0 ? std::nullopt : std::optional(IndexPath(path.item() - 1, 0));
    };
    update.animated = true;
    return update;
  }
  Ref<UIWindow> window{};
  Ref<UICollectionView> view{};
  Ref<Page> page = make<Page>();
};

TEST_F(UICollectionViewTest, makesOnlyRowsInSightAtTheirOwnHeight) {
  std::vector<double> heights;
  // Heights from 60 to 140 in a mixed order: 60, 97, 134, 90, 127 and so on. None is as low as the
  // estimate of 44.
  for (int i = 0; i < 200; i++) heights.push_back(60 + i * 37 % 81);
  page->heights = {heights};
  show([](NSInteger, auto&) { return rows(44); });
  double y = 0;
  NSInteger i = 0;
  // The tops are 0, 60, 157, 291 and 381, and the fifth row ends at 508, beyond the edge. So `i`
  // ends at 5 and `y` at 508.
  for (; y < 500; y += heights[i++]) EXPECT_EQ(view->cellForItem({i, 0})->frame(), CGRect(0, y, 300, heights[i]));
  EXPECT_EQ(view->visibleCells().size(), i);
  EXPECT_EQ(page->made, i);
  // Measured rows count with their own height, the other 195 with the estimate: 508 + 195 * 44 =
  // 9088.
  EXPECT_EQ(view->contentSize().height, y + (200 - i) * 44);

  // Scrolling up through rows that were never measured doesn't move the ones being read.
  view->setContentOffset({0, 5000});
  window->layoutIfNeeded();
  for (int step = 0; step < 40; step++) {
    auto cell = view->visibleCells()[1];
    auto path = *view->indexPath(*cell);
    auto before = cell->frame().minY() - view->contentOffset().y;
    // The rows that appear above turn out higher than 44, which pushes down all that follows. The
    // offset has to take this up, so that on screen the row moves by the 30 of the scroll alone.
    view->setContentOffset({0, view->contentOffset().y - 30});
    window->layoutIfNeeded();
    ASSERT_NEAR(view->cellForItem(path)->frame().minY() - view->contentOffset().y, before + 30, 1e-6);
  }
  // Of 200 rows, few are made: the jump to 5000 must not make those it passes over.
  EXPECT_LT(page->made, 60);
}

TEST_F(UICollectionViewTest, aFlickThroughRowsNeverMeasuredIsSmooth) {
  std::vector<double> heights;
  for (int i = 0; i < 300; i++) heights.push_back(60 + i * 37 % 81);
  page->heights = {heights};
  show([](NSInteger, auto&) { return rows(44); });
  view->setContentOffset({0, 8000});
  window->layoutIfNeeded();
  // Points are in the view's coordinates, which start at the offset: 8100 is 100 below its upper
  // edge. The finger goes down, so the page runs up into rows with mere estimates.
  InputDispatcher::shared().drag(view.get(), {150, 8100}, {150, 8400});
  double lastStep = 100;
  int frames = 0;
  for (; frames < 60; frames++) {
    auto cell = view->visibleCells()[2];
    auto before = cell->convertTo(CGPoint(), nullptr).y;
    RunLoop::main().run(1 / 60.0);
    // The row may have left the page in this frame, and then it has no place to compare.
    if (!cell->window()) continue;
    auto step = cell->convertTo(CGPoint(), nullptr).y - before;
    // A flick slows down, so no step may go backwards or be longer than the one before. A height
    // corrected on screen would show as either.
    ASSERT_GE(step, 0);
    ASSERT_LE(step, lastStep + 0.01) << frames;
    lastStep = step;
  }
  // After 60 frames the page still moves, so the steps above weren't compared on a page at rest.
  EXPECT_GT(lastStep, 0);
}

TEST_F(UICollectionViewTest, whoTurnsRoundFindsTheRowsThatHeLeft) {
  page->heights = {std::vector<double>(60, 100)};
  show([](NSInteger, auto&) {
    auto section = rows(100);
    section.boundarySupplementaryItems = {header(Dimension::absolute(50))};
    return section;
  });
  const auto scrollTo = [&](double y) {
    view->setContentOffset({0, y});
    window->layoutIfNeeded();
  };
  // Goes down to 450 and back and returns how many cells the way back has made. The count is taken
  // after `meanwhile`, so neither the way down nor what happens there is included.
  const auto madeOnReturn = [&](const Block& meanwhile) {
    scrollTo(450);
    meanwhile();
    const auto before = page->made;
    scrollTo(0);
    return page->made - before;
  };
  const auto title = view->supplementaryView("header", {0, 0});
  const auto first = view->cellForItem({0, 0});
  first->setHighlighted(true);
  page->log.clear();
  // At 450 the page shows items 4 to 8. Items 0 to 3 are gone from the window and have no path,
  // yet coming back to them makes no cell.
  EXPECT_EQ(madeOnReturn([&] { EXPECT_FALSE(first->window() || title->window() || view->indexPath(*first)); }), 0);
  EXPECT_THAT(page->log,
              ElementsAre("scroll", "show [0, 5]", "show [0, 6]", "show [0, 7]", "show [0, 8]", "end [0, 0]",
                          "end [0, 1]", "end [0, 2]", "end [0, 3]", "scroll", "show [0, 0]", "show [0, 1]",
                          "show [0, 2]", "show [0, 3]", "end [0, 5]", "end [0, 6]", "end [0, 7]", "end [0, 8]"));
  EXPECT_EQ(view->supplementaryView("header", {0, 0}), title);
  EXPECT_EQ(view->cellForItem({0, 0}), first);
  EXPECT_EQ(first->frame(), CGRect(0, 50, 300, 100));
  // The same cell has come back, but the highlight belonged to a touch that is over.
  EXPECT_FALSE(first->isHighlighted());

  // What has changed meanwhile shows.
  EXPECT_EQ(madeOnReturn([&] { view->selectItem({0, 0}, false, UICollectionView::ScrollPosition::none); }), 0);
  // The row was selected while it was out of sight, so the cell has to be brought up to date when
  // it is put back.
  EXPECT_TRUE(view->cellForItem({0, 0})->isSelected());
  madeOnReturn([&] { view->setEditing(true); });
  EXPECT_TRUE(view->cellForItem({0, 0})->isEditing());
  EXPECT_FALSE(view->cellForItem({0, 0})->isSelected());
  // After two seconds, an update, a reload or a trip to far rows, the views that had left no
  // longer serve as they were, so at least three of the four rows are made again.
  EXPECT_GE(madeOnReturn([&] { RunLoop::main().run(2); }), 3);
  EXPECT_GE(madeOnReturn([&] { view->performUpdate([&] { return removeFirst(); }, [] {}); }), 3);
  EXPECT_GE(madeOnReturn([&] { view->reloadData(); }), 3);
  EXPECT_GE(madeOnReturn([&] { scrollTo(2500); }), 3);

  // Other places take them before there are more views.
  std::set<const void*> views;
  page->onMake = [&](Cell& cell) { views.insert(&cell); };
  // Goes on by 25 a step but falls back by three steps at the end of each ten: steps 5 to 10 lead
  // to 125, 150, 100, 125, 150 and 250. So rows keep leaving and returning at both edges.
  for (int step = 0; step < 400; step++) scrollTo(25 * (step % 10 < 7 ? step : step - 3));
  // Counted by address: 400 steps have to get by with 25 cells.
  EXPECT_LE(views.size(), 25);
}

TEST_F(UICollectionViewTest, makesTheNextScreensOnceWhileItRests) {
  page->heights = {std::vector<double>(200, 100)};
  show([](NSInteger, auto&) { return rows(100); });
  const auto madeWithin = [&](double seconds) {
    const auto before = page->made;
    RunLoop::main().run(seconds);
    return page->made - before;
  };
  // Sixteen rows of 100 are a little more than three screens.
  constexpr int nextScreens = 16;
  EXPECT_EQ(madeWithin(3), nextScreens);
  // Once they are there, a page at rest has no more to do.
  EXPECT_EQ(madeWithin(10), 0);
  view->setContentOffset({0, 300});
  EXPECT_EQ(madeWithin(3), 3 + 3) << "what came into sight, and as much below";
  view->reloadData();
  // A reload makes the five rows in sight again as well as those ahead.
  EXPECT_EQ(madeWithin(3), 5 + nextScreens);
  // What was made ahead doesn't count as visible.
  EXPECT_EQ(view->visibleCells().size(), 5);
}

TEST_F(UICollectionViewTest, tellsReplacedCellsFromThoseThatLeaveTheScreen) {
  page->heights = {std::vector<double>(20, 100)};
  show([](NSInteger, auto&) { return rows(100); });
  EXPECT_THAT(page->log, ElementsAre("show [0, 0]", "show [0, 1]", "show [0, 2]", "show [0, 3]", "show [0, 4]"));
  page->log.clear();
  auto old = view->cellForItem({1, 0});
  bool isReplaced = false;
  page->onMessage = [&](auto& message) {
    // By the time the old cell is reported gone, the path has to lead to the new one. This is how
    // a delegate can tell a replaced cell from one that has left the screen.
    if (message == "end [0, 1]") isReplaced = view->cellForItem({1, 0}) && view->cellForItem({1, 0}) != old;
  };
  // Serves for sections and for paths: both stay where they are.
  auto same = [](auto place) { return std::optional(place); };
  bool isCompleted = false;
  view->performUpdate(
      [&] {
        return UICollectionViewUpdate{same, same, {IndexPath(1, 0)}};
      },
      [&] { isCompleted = true; });
  // The completion has to have run by the time `performUpdate` returns, as the run loop hasn't
  // turned since.
  EXPECT_TRUE(isCompleted);
  EXPECT_TRUE(isReplaced);
  EXPECT_THAT(page->log, ElementsAre("show [0, 1]", "end [0, 1]"));

  page->log.clear();
  view->setContentOffset({0, 100});
  window->layoutIfNeeded();
  EXPECT_THAT(page->log, ElementsAre("scroll", "show [0, 5]", "end [0, 0]"));

  // A view beyond the edge stays displayed where that is wanted, and nothing is made there.
  page->log.clear();
  // A negative inset widens the visible area, here by 10000 upwards.
  view->setVisibleRectEdgeInsets({-10000, 0, 0, 0});
  view->setContentOffset({0, 1000});
  window->layoutIfNeeded();
  // Items 1 to 5 were displayed at offset 100 and aren't reported as ended. Items 6 to 9, which
  // lie between, aren't made.
  EXPECT_THAT(page->log,
              ElementsAre("scroll", "show [0, 10]", "show [0, 11]", "show [0, 12]", "show [0, 13]", "show [0, 14]"));
  // Five that stayed and five that came.
  EXPECT_EQ(view->visibleCells().size(), 10);
}

TEST_F(UICollectionViewTest, animatedUpdatesGlideAndFadeAndThenEnd) {
  page->heights = {{100, 100, 100}, {100}};
  show([](NSInteger section, auto&) {
    auto description = rows(100);
    if (section == 1) description.boundarySupplementaryItems = {header(Dimension::estimated(40))};
    return description;
  });
  page->log.clear();
  // Taken before the update, as the paths mean other rows afterwards.
  auto kept = view->cellForItem({2, 0}), gone = view->cellForItem({0, 0});
  const auto below = view->supplementaryView("header", {0, 1});
  bool isCompleted = false;
  view->performUpdate([this] { return removeFirst(); }, [&] { isCompleted = true; });
  EXPECT_EQ(view->cellForItem({1, 0}), kept);
  // The frame is at its end at once. What glides is the layer's presentation, from 200 to 100.
  EXPECT_EQ(kept->frame().minY(), 100);
  // The removed row is still fading, so its end isn't reported yet.
  EXPECT_THAT(page->log, IsEmpty());
  RunLoop::main().run(0.15);
  const auto left = kept->layer()->presentation()->frame().minY() - 100;  // of its way
  EXPECT_GT(left, 10);
  // The header below goes from 300 to 200, so it has the same way to go and must have as much of
  // it left.
  EXPECT_NEAR(below->layer()->presentation()->frame().minY() - 200, left, 1e-6) << "they go together";
  EXPECT_TRUE(gone->window());
  EXPECT_FALSE(isCompleted);
  RunLoop::main().run(0.3);
  EXPECT_TRUE(isCompleted);
  EXPECT_FALSE(gone->window());
  // The path reported is the one the row had before it was removed.
  EXPECT_THAT(page->log, ElementsAre("end [0, 0]"));
}

TEST_F(UICollectionViewTest, whatAnUpdateBringsIntoSightMovesInWithTheOthers) {
  // Once as a list and once as a shelf, where the same has to hold sideways.
  for (const bool isShelf : {false, true}) {
    page->heights = {std::vector<double>(20, 100)};
    show([=](NSInteger, auto&) {
      auto section = rows(100);
      if (!isShelf) return section;
      // Five cards of 60 fill the width, just as five rows of 100 fill the height.
      section.group.layoutSize.width = Dimension::absolute(60);
      section.orthogonalScrollingBehavior =
          NSCollectionLayoutSection::OrthogonalScrollingBehavior::continuousGroupLeadingBoundary;
      return section;
    });
    view->performUpdate([this] { return removeFirst(); }, {});
    RunLoop::main().run(0.15);
    const auto left = [&](NSInteger item) {  // of its way
      const auto row = view->cellForItem({item, 0});
      const auto seen = row->layer()->presentation()->frame().origin, end = row->frame().origin;
      return isShelf ? seen.x - end.x : seen.y - end.y;
    };
    // Item 3 was item 4 and in sight before. Item 4 was item 5, beyond the edge, and has to come
    // in at the same distance behind it instead of appearing in place.
    EXPECT_GT(left(3), 10);
    EXPECT_NEAR(left(4), left(3), 1e-6);
    // The next round shows a page of its own in the same window.
    view->removeFromSuperview();
  }
}

TEST_F(UICollectionViewTest, aCardThatAMenuBelongsToStaysInSightInANarrowerPage) {
  page->heights = {std::vector<double>(20, 100)};
  show([](NSInteger, auto&) {
    auto shelf = rows(100);
    shelf.group.layoutSize.width = Dimension::absolute(100);
    shelf.orthogonalScrollingBehavior =
        NSCollectionLayoutSection::OrthogonalScrollingBehavior::continuousGroupLeadingBoundary;
    return shelf;
  });
  // The third card reaches from 200 to 300, so the point is 50 inside it.
  const PopupSource source(view, CGRect(250, 50, 0, 0));  // as a press there
  EXPECT_EQ(source.view(), view->cellForItem({2, 0}));
  view->setFrame({0, 0, 150, 500});
  window->layoutIfNeeded();
  // At a width of 150 the card would be out of sight. The shelf has to scroll by 200, which brings
  // the point from 250 to 50, still 50 inside its card.
  EXPECT_EQ(source.placeIn(*window), CGRect(50, 50, 0, 0));
}

TEST_F(UICollectionViewTest, whatAMenuBelongedToHoldsNothingOnceItIsGone) {
  page->heights = {std::vector<double>(20, 100)};
  show([](NSInteger, auto&) { return rows(100); });
  view->setContentOffset({0, 500});
  window->layoutIfNeeded();
  const PopupSource source(view->cellForItem({9, 0}));
  view->performUpdate(
      [&] {
        auto update = removeFirst();
        // Replaces the mapping so that item 9 goes: 8 stays 8 and 10 becomes 9. `removeFirst` has
        // taken another entry from the heights, which makes no difference as they are equal.
        update.newIndexPath = [](auto& path) -> std::optional<IndexPath> {
          if (path.item() == 9) return std::nullopt;
          return IndexPath(path.item() - (path.item() > 9), 0);
        };
        return update;
      },
      {});
  RunLoop::main().run(1);
  EXPECT_EQ(source.view(), nullptr);
  view->setFrame({0, 0, 300, 200});
  window->layoutIfNeeded();
  // The lower page shows 500 to 700. Had the source still held on to its row at 900, the page
  // would have scrolled to it.
  EXPECT_EQ(view->contentOffset().y, 500);
}

TEST_F(UICollectionViewTest, atItsEndAShorterPageComesDownInOneMotion) {
  // Removing the first row moves those in sight within the content; removing the last one leaves
  // their frames alone. Either way the content ends 100 higher and the offset has to go from 1500
  // to 1400.
  for (const int removed : {0, 19}) {
    page->heights = {std::vector<double>(20, 100)};
    show([](NSInteger, auto&) { return rows(100); });
    view->setContentOffset({0, 1500});
    window->layoutIfNeeded();
    const auto row = view->cellForItem({17, 0});
    const auto y = [&] {
      // The row and the page are animated separately, so the place on screen is the difference of
      // what both show at this moment.
      return row->layer()->presentation()->frame().minY() - view->layer()->presentation()->bounds().minY();
    };
    ASSERT_EQ(y(), 200);
    view->performUpdate(
        [&] {
          auto update = removeFirst();
          update.newIndexPath = [=](auto& path) -> std::optional<IndexPath> {
            if (path.item() == removed) return std::nullopt;
            return IndexPath(path.item() - (path.item() > removed), 0);
          };
          return update;
        },
        {});
    auto before = y();
    EXPECT_NEAR(before, 200, 1) << "it starts from where it was";
    for (int frame = 0; frame < 30; frame++) {
      RunLoop::main().run(1 / 60.0);
      // Both animations have to run alike. If one were ahead of the other, the row would swing
      // back or leap.
      EXPECT_GE(y(), before);
      EXPECT_LE(y(), before + 15);
      before = y();
    }
    // With the first row gone, item 17 goes from 1700 to 1600 while the offset drops as much, so
    // it stays at 200. With the last one gone, it keeps its frame and comes down to 300.
    EXPECT_EQ(before, removed == 0 ? 200 : 300);
    view->removeFromSuperview();
  }
}

TEST_F(UICollectionViewTest, changesAskedForByMessagesWaitForTheEndOfThePass) {
  page->heights = {{100, 100, 100}};
  bool isReloaded = false;
  page->onMessage = [&](auto& message) {
    // Acts on the first such message only, or the reload would set off another one.
    if (message != "show [0, 1]" || std::exchange(isReloaded, true)) return;
    page->heights = {{100}};
    view->reloadData();
    // The data has one row by now, but the view goes by its old count until the pass is over.
    EXPECT_EQ(view->numberOfItems(0), 3);
  };
  show([](NSInteger, auto&) { return rows(100); });
  EXPECT_EQ(view->visibleCells().size(), 1);
  // The first pass goes on to the third row as if nothing had happened. Then the reload shows its
  // one row and reports the end of the three old ones.
  EXPECT_THAT(page->log, ElementsAre("show [0, 0]", "show [0, 1]", "show [0, 2]", "show [0, 0]", "end [0, 0]",
                                     "end [0, 1]", "end [0, 2]"));
}

TEST_F(UICollectionViewTest, cellsAreConfiguredInTheirPlaceAndAskedAgainWhenTheyWantTo) {
  page->heights = {{100, 100, 100}};
  // Runs while the data source is being asked, so the cell has its width, its window and its
  // traits before it is configured.
  page->onMake = [&](Cell& cell) {
    EXPECT_EQ(cell.contentView()->bounds().width(), 300);
    EXPECT_EQ(cell.window(), window);
    EXPECT_EQ(cell.traitCollection(), view->traitCollection());
    cell.invalidateIntrinsicContentSize();  // harmless here
  };
  show([](NSInteger, auto&) { return rows(100); });
  auto cell = as<Cell>(view->cellForItem({0, 0}));
  // The height is asked for once, though the cell has called it into doubt while it was being
  // made.
  EXPECT_EQ(cell->askedForHeight, 1);
  cell->height = 150;
  cell->invalidateIntrinsicContentSize();
  window->layoutIfNeeded();
  // One change leads to one more question, and the cell stays the same: no row is made again.
  EXPECT_EQ(cell->askedForHeight, 2);
  EXPECT_EQ(page->made, 3);
  EXPECT_EQ(view->cellForItem({1, 0})->frame().minY(), 150);
}

TEST_F(UICollectionViewTest, sidewaysSectionsScrollByThemselves) {
  page->heights = {std::vector<double>(20, 100), {100}};
  int reports = 0;
  show([&](NSInteger section, auto&) {
    auto shelf = rows(80);
    // The second section is a plain one below the shelf, to show that it stays put.
    if (section == 1) return shelf;
    shelf.group.layoutSize.width = Dimension::absolute(140);
    shelf.interGroupSpacing = 10;
    shelf.contentInsets = {0, 20, 0, 20};
    shelf.orthogonalScrollingBehavior =
        NSCollectionLayoutSection::OrthogonalScrollingBehavior::continuousGroupLeadingBoundary;
    shelf.visibleItemsInvalidationHandler = [&](auto& items, CGPoint offset, auto&) {
      reports++;
      // The first item handed over is the first one that reaches into sight: it ends beyond the
      // offset and starts no later than the inset of 20 after it.
      EXPECT_GT(items.front().frame.maxX(), offset.x);
      EXPECT_LE(items.front().frame.minX(), offset.x + 20);
    };
    return shelf;
  });
  auto layout = as<UICollectionViewCompositionalLayout>(view->collectionViewLayout());
  // The shelf was estimated at 80 and is 100 high once its cards are measured.
  EXPECT_EQ(view->cellForItem({0, 1})->frame(), CGRect(0, 100, 300, 100));
  EXPECT_EQ(reports, 1);
  page->log.clear();
  view->scrollToItem({2, 0}, UICollectionView::ScrollPosition::left, false);
  window->layoutIfNeeded();
  // Cards are 140 wide with gaps of 10 and start at 20, so the third is at 20 + 2 * 150 = 320.
  // Aligned left it keeps the inset of 20, which makes the offset 300.
  EXPECT_EQ(layout->orthogonalScrollingOffset(0), CGPoint(300, 0));
  EXPECT_EQ(reports, 2);
  // Frames in a shelf are in its own coordinates and don't change as it scrolls. On the page the
  // card is at 320 - 300 = 20.
  EXPECT_EQ(view->cellForItem({2, 0})->frame(), CGRect(320, 0, 140, 100));
  EXPECT_EQ(view->cellForItem({2, 0})->convertTo(CGPoint(), view.get()), CGPoint(20, 0));
  EXPECT_EQ(view->indexPathForItem({30, 50}), IndexPath(2, 0));
  // The area is in the shelf's coordinates too. It ends above 100, so the row of the second
  // section is the one visible cell that isn't found.
  auto found = layout->layoutAttributesForElements(CGRect(300, 0, 300, 50));
  EXPECT_EQ(found.size(), view->visibleCells().size() - 1);
  // The page itself hasn't moved, so its delegate hears nothing of it.
  EXPECT_THAT(page->log, testing::Not(testing::Contains("scroll")));

  // Out of sight and back, it is where it was.
  page->heights[1].resize(20, 100);
  view->reloadSections({1});
  window->layoutIfNeeded();
  for (double y : {1000, 0}) {
    view->setContentOffset({0, y});
    window->layoutIfNeeded();
  }
  EXPECT_EQ(view->cellForItem({2, 0})->convertTo(CGPoint(), view.get()), CGPoint(20, 0));
  InputDispatcher::shared().drag(view.get(), {200, 50}, {140, 50}, 8);
  RunLoop::main().run(5);
  auto rest = layout->orthogonalScrollingOffset(0).x;
  EXPECT_GT(rest, 300);
  // A card and its gap take 150, so a multiple of that is a card's leading edge.
  EXPECT_EQ(std::fmod(rest, 150), 0);
}

TEST_F(UICollectionViewTest, tapsAskTheDelegateAndSelectingInCodeDoesNot) {
  page->heights = {{100, 100, 100}};
  show([](NSInteger, auto&) { return rows(100); });
  page->log.clear();
  view->selectItem({0, 0}, false, UICollectionView::ScrollPosition::none);
  EXPECT_THAT(page->log, IsEmpty());
  EXPECT_TRUE(view->cellForItem({0, 0})->isSelected());
  // The delegate refuses, so the tap has to leave the old selection alone instead of clearing it
  // first.
  page->allowsSelection = false;
  view->tapItem({1, 0});
  EXPECT_THAT(view->indexPathsForSelectedItems(), ElementsAre(IndexPath(0, 0)));
  page->allowsSelection = true;
  InputDispatcher::shared().tap(view->cellForItem({1, 0}).get());
  // With a single selection the old item is reported first, then the new one.
  EXPECT_THAT(page->log, ElementsAre("deselect [0, 0]", "select [0, 1]"));
  page->log.clear();
  InputDispatcher::shared().drag(view.get(), {250, 20}, {100, 20});  // goes aside, where nothing is to be had
  EXPECT_THAT(page->log, IsEmpty());
  EXPECT_FALSE(view->cellForItem({1, 0})->isHighlighted());

  page->log.clear();
  view->setAllowsMultipleSelection(true);
  view->tapItem({2, 0});
  view->tapItem({1, 0});
  // Item 1 is still selected from before, so its tap takes it away, while item 2 has joined it
  // without a deselection.
  EXPECT_THAT(page->log, ElementsAre("select [0, 2]", "deselect [0, 1]"));
  // Changing the mode clears the selection, and as several aren't allowed while editing, the tap
  // that follows does nothing.
  view->setEditing(true);
  view->tapItem({1, 0});
  EXPECT_THAT(view->indexPathsForSelectedItems(), IsEmpty());
}

TEST_F(UICollectionViewTest, rowsMoveWithinTheirSection) {
  page->heights = {{100, 100}, {100, 100}};
  show([](NSInteger, auto&) { return rows(100); });
  page->log.clear();
  // Drags the first row until its centre is at `y` and lets go. `Page` only logs the move and
  // leaves its data alone, so there is again a row at the top afterwards.
  auto move = [&](CGFloat y) {
    EXPECT_TRUE(view->beginMove({0, 0}));
    view->continueMove({150, y});
    EXPECT_EQ(view->cellForItem({0, 0})->center().y, y);
    view->endMove();
    EXPECT_EQ(view->cellForItem({0, 0})->frame().minY(), 0);
  };
  // 350 lies in the second section, which reaches from 200 to 400, so the row goes back and nobody
  // is told.
  move(350);
  EXPECT_THAT(page->log, IsEmpty());
  // 130 lies over the second row of its own section.
  move(130);
  EXPECT_THAT(page->log, ElementsAre("move [0, 0] to [0, 1]"));
}

TEST_F(UICollectionViewTest, aMovedRowGoesFurtherThanOneSees) {
  page->heights = {std::vector<double>(40, 50)};
  show([](NSInteger, auto&) { return rows(50); });
  const auto row = view->cellForItem({1, 0});
  ASSERT_TRUE(view->beginMove({1, 0}));
  view->continueMove({150, 175});
  RunLoop::main().run(0.3);
  // The dragged row has its centre at 175 and so takes the place from 150 to 200. Items 2 and 3
  // move up to 50 and 100, and item 4 stays at 200.
  EXPECT_EQ(view->cellForItem({2, 0})->frame().minY(), 50) << "the others make room";
  EXPECT_EQ(view->cellForItem({4, 0})->frame().minY(), 200);

  // Five points from the lower edge the page scrolls by itself for as long as the finger rests
  // there.
  view->continueMove({150, view->bounds().height() - 5});  // and stays there
  RunLoop::main().run(1);
  const auto scrolled = view->contentOffset().y;
  EXPECT_GT(scrolled, 300);
  InputDispatcher::shared().wheelTurned({150, 100}, {0, 100});
  view->layoutIfNeeded();
  EXPECT_GT(view->contentOffset().y, scrolled);
  EXPECT_TRUE(row->window()) << "its place has gone out of sight, not the row";
  // The page has moved under the finger, so the row has to move with the page's bounds to stay
  // beneath it.
  EXPECT_EQ(row->center().y, view->bounds().maxY() - 5);
  page->log.clear();
  view->endMove();
  // The pattern leaves the end of the target open, as it depends on how far the page has come.
  EXPECT_THAT(page->log, Contains(testing::StartsWith("move [0, 1] to [0, 2")));
  RunLoop::main().run(1);
  EXPECT_FALSE(view->cellForItem({1, 0})) << "it is back in its place, out of sight";
}

TEST_F(UICollectionViewTest, aMovedRowScrollsThePageToTheEndsOfItsSectionInFrontOfAllOthers) {
  page->heights = {std::vector<double>(20, 50), std::vector<double>(20, 50), std::vector<double>(20, 50)};
  show([](NSInteger, auto&) { return rows(50); });
  // The sections are 1000 high each, so the second reaches from 1000 to 2000, and its item 6 is at
  // 1300.
  view->setContentOffset({0, 1200});
  view->layoutIfNeeded();
  const auto row = view->cellForItem({6, 1});
  ASSERT_TRUE(view->beginMove({6, 1}));
  for (const bool isDown : {true, false}) {
    view->continueMove({150, isDown ? view->bounds().maxY() - 5 : view->bounds().minY() + 5});
    RunLoop::main().run(3);
    // Scrolling stops where the section ends, though the page goes on both ways.
    EXPECT_EQ(isDown ? view->bounds().maxY() : view->bounds().minY(), isDown ? 2000 : 1000);
    // The last subview is in front. Rows that come into sight on the way are added later and must
    // not cover it.
    EXPECT_EQ(view->subviews().back(), row);
  }
  view->endMove();
}

TEST_F(UICollectionViewTest, aRowThatIsMovedHidesWhatItPassesOver) {
  page->heights = {{100, 100, 100}};
  show([](NSInteger, auto&) { return rows(100); });
  view->setBackgroundColor(UIColor::white());
  // The first row has no colour of its own, so without something behind it the red would show
  // through.
  view->cellForItem({1, 0})->setBackgroundColor(UIColor::red());
  auto colorOfSecondRow = [&](const std::string& moment) {
    auto paint = [&](CGContext& context) { window->paint(context); };
    return Painting("row " + moment, window->bounds().size, paint).color({150, 150});
  };
  EXPECT_TRUE(view->beginMove({0, 0}));
  // With its centre at 130 the row covers 80 to 180, and with that the point at 150 that is looked
  // at.
  view->continueMove({150, 130});
  EXPECT_PRED2(isNear, colorOfSecondRow("on its way"), UIColor::white()->cgColor());
  view->endMove();
  RunLoop::main().run(1);
  EXPECT_PRED2(isNear, colorOfSecondRow("in its place"), UIColor::red()->cgColor());
  // Whatever was put into the row to hide the others has to be gone again after the move.
  EXPECT_EQ(view->cellForItem({0, 0})->subviews().size(), view->cellForItem({1, 0})->subviews().size());
}

TEST_F(UICollectionViewTest, pulledAsideARowOffersItsActions) {
  page->heights = {{60, 60}};
  using List = UICollectionLayoutListConfiguration;
  show([&](NSInteger, auto& environment) {
    List list(List::Appearance::plain);
    list.trailingSwipeActionsConfigurationProvider =
        [&](const IndexPath& path) -> std::optional<UISwipeActionsConfiguration> {
      if (path.item() == 1) return std::nullopt;
      return UISwipeActionsConfiguration{{{UIContextualAction::Style::normal, "Save", [&] { page->log = {"save"}; }},
                                          {UIContextualAction::Style::destructive, "Delete", {}}}};
    };
    return NSCollectionLayoutSection::list(list, environment);
  });
  // The second item has no actions, and for the side that `true` stands for there is no provider
  // at all.
  EXPECT_FALSE(view->revealSwipeActions({1, 0}, false));
  EXPECT_FALSE(view->revealSwipeActions({0, 0}, true));
  auto row = view->cellForItem({0, 0});
  auto& input = InputDispatcher::shared();
  // Ten moves over a whole second, so that the distance decides on letting go, not the speed.
  auto pull = [&](CGFloat by) {  // slowly; the finger stays down
    input.pressed({250, 30});
    for (int step = 1; step <= 10; step++) {
      RunLoop::main().run(0.1);
      input.pointerMoved({250 + by * step / 10, 30});
    }
  };
  pull(-50);
  EXPECT_NEAR(row->frame().maxX(), 250, 10) << "it follows";
  input.released({200, 30});
  RunLoop::main().run(0.5);
  EXPECT_EQ(row->frame().maxX(), 300) << "let go too early, it goes back";
  pull(-50);
  // A touch taken away has to put the row back just as letting go too early does.
  input.cancelled();
  RunLoop::main().run(0.5);
  EXPECT_EQ(row->frame().maxX(), 300);

  // A pull of 100 is enough to open the row, where one of 50 wasn't.
  input.drag(view.get(), {250, 30}, {150, 30});
  RunLoop::main().run(0.5);
  EXPECT_LT(row->frame().maxX(), 200);
  input.drag(view.get(), {50, 30}, {150, 30});
  RunLoop::main().run(0.5);
  EXPECT_EQ(row->frame().maxX(), 300);
  // 30 points are less than the pull that fell back above, so here it is the speed that opens the
  // row.
  input.drag(view.get(), {250, 30}, {220, 30}, 2);  // short and fast
  RunLoop::main().run(0.5);
  EXPECT_LT(row->frame().maxX(), 200);
  Painting("swipe actions", {300, 120}, [&](CGContext& context) { window->paint(context); });
  // Just right of the row's edge, where the first action is uncovered.
  InputDispatcher::shared().tap(view.get(), CGPoint{row->frame().maxX() + 20, 30});
  RunLoop::main().run(0.5);
  EXPECT_THAT(page->log, ElementsAre("save"));
  EXPECT_EQ(row->frame(), CGRect(0, 0, 300, 60));

  // A button in the other row: a tap on it has to do its own work and close the open row as well.
  const auto other = make<UIButton>(CGRect(0, 0, 60, 60));
  other->addAction(make<UIAction>("", [&](UIAction&) { page->log = {"play"}; }), UIControl::Event::touchUpInside);
  view->cellForItem({1, 0})->contentView()->addSubview(other);
  view->revealSwipeActions({0, 0}, false);
  RunLoop::main().run(0.5);
  input.tap(other.get());
  RunLoop::main().run(0.5);
  EXPECT_THAT(page->log, ElementsAre("play"));
  EXPECT_EQ(row->frame(), CGRect(0, 0, 300, 60)) << "it doesn't stay open behind what goes on elsewhere";

  // Now the button is in the row that opens, and it has the focus while it is pushed out of sight.
  row->contentView()->addSubview(other);
  other->setAccessibilityLabel("Play");
  KeyboardFocus::shared().set(other);
  view->revealSwipeActions({0, 0}, false);
  EXPECT_EQ(KeyboardFocus::shared().element()->accessibilityLabel(), "Save") << "where it was is out of sight";
  input.keyPressed({Key::left});
  EXPECT_EQ(KeyboardFocus::shared().element()->accessibilityLabel(), "Save") << "no key leads there";

  // Runs a layout in the middle of being asked, which must not disturb the opening of the row.
  struct Restless : Object, UICollectionViewDelegate {
    bool shouldHighlightItemAt(UICollectionView& list, const IndexPath&) override {
      list.setNeedsLayout();
      list.layoutIfNeeded();
      return true;
    }
  };
  const auto restless = make<Restless>();
  view->setDelegate(restless);
  EXPECT_TRUE(view->revealSwipeActions({0, 0}, false)) << "whatever is laid out meanwhile";
}

TEST_F(UICollectionViewTest, theActionsOfARowGoOutOfSightWithIt) {
  page->heights = {std::vector<double>(100, 60)};
  using List = UICollectionLayoutListConfiguration;
  show([&](NSInteger, auto& environment) {
    List list(List::Appearance::plain);
    list.trailingSwipeActionsConfigurationProvider = [](const IndexPath&) {
      return std::optional(UISwipeActionsConfiguration{{{UIContextualAction::Style::normal, "Save", {}}}});
    };
    return NSCollectionLayoutSection::list(list, environment);
  });
  const auto isSaveThere = [] {
    // Looks at what can be reached by its name, not at views, so an action that is merely covered
    // still counts.
    return std::ranges::count(accessibleElements(), "Save", &AccessibleElement::name) > 0;
  };
  view->revealSwipeActions({0, 0}, false);
  RunLoop::main().run(0.5);
  EXPECT_TRUE(isSaveThere());
  view->setContentOffset({0, 3000});
  view->layoutIfNeeded();
  EXPECT_FALSE(isSaveThere()) << "the next key would lead there";
  view->setContentOffset({0, 0});
  RunLoop::main().run(0.5);
  // The row has closed on its way out and comes back in its place, not pulled aside.
  EXPECT_EQ(view->cellForItem({0, 0})->frame(), CGRect(0, 0, 300, 60));
}

TEST_F(UICollectionViewTest, aRowDeletedByItsOwnButtonGoesOnOut) {
  using List = UICollectionLayoutListConfiguration;
  // The provider calls this through a reference, so each case can put in what its button does
  // after the page is shown.
  Block remove;
  show([&](NSInteger, auto& environment) {
    List list(List::Appearance::plain);
    list.trailingSwipeActionsConfigurationProvider = [&](const IndexPath&) {
      return std::optional(
          UISwipeActionsConfiguration{{{UIContextualAction::Style::destructive, "Delete", [&] { remove(); }}}});
    };
    return NSCollectionLayoutSection::list(list, environment);
  });
  const auto update = [this] { view->performUpdate([this] { return removeFirst(); }, {}); };
  // From right to left the same is done in mirror image: the pull goes to the right and the
  // actions are at the left.
  for (const bool isRightToLeft : {false, true}) {
    auto traits = window->traitCollection();
    if (isRightToLeft) traits.layoutDirection = UIUserInterfaceLayoutDirection::rightToLeft;
    window->resize(window->bounds().size, traits);
    for (const double wait : {0.0, 0.3}) {  // until the list hears of it
      SCOPED_TRACE(std::to_string(wait) + (isRightToLeft ? ", right to left" : ""));
      page->heights = {{60, 60, 60}};
      view->reloadData();
      window->layoutIfNeeded();
      // Either the row is removed within the action itself or 0.3 seconds later, while it is
      // already on its way out.
      remove = [&] { wait > 0 ? RunLoop::main().perform(update, wait) : update(); };
      const auto row = view->cellForItem({0, 0}), below = view->cellForItem({1, 0});
      // How far the row is from its place as seen at the moment, to either side.
      const auto distance = [&] { return std::abs(row->layer()->presentation()->frame().minX()); };
      InputDispatcher::shared().drag(view.get(), {150, 30}, {isRightToLeft ? 290. : 10, 30});
      RunLoop::main().run(0.5);
      auto before = distance();
      EXPECT_GT(before, 50);
      InputDispatcher::shared().tap(view.get(), CGPoint{isRightToLeft ? 20. : 280, 30});
      for (int frame = 0; frame < 60; frame++) {
        RunLoop::main().run(1 / 60.0);
        if (!row->window()) break;
        // It has to go on outwards from where the finger left it. Going back first, even while the
        // list hasn't heard yet, would fail here.
        EXPECT_GE(distance(), before - 1e-6);
        before = distance();
      }
      EXPECT_GT(before, 200);
      EXPECT_FALSE(row->window());
      EXPECT_EQ(row->transform(), CGAffineTransform()) << "it is used again";
      EXPECT_EQ(below->frame(), CGRect(0, 0, 300, 60));
      // The two rows that are left, and no remains of the actions.
      EXPECT_THAT(view->subviews(), testing::SizeIs(2));
    }
  }

  remove = [] {};  // somebody has decided against it
  const auto row = view->cellForItem({0, 0});
  ASSERT_TRUE(view->revealSwipeActions({0, 0}, false));
  RunLoop::main().run(0.5);
  // The last round was from right to left, so the action is at the left edge.
  InputDispatcher::shared().tap(view.get(), CGPoint{20, 30});
  RunLoop::main().run(2);
  // Nothing was removed, so the row can't stay outside and has to come back by itself.
  EXPECT_EQ(row->frame(), CGRect(0, 0, 300, 60));
}

TEST_F(UICollectionViewTest, itsControllerClearsTheSelectionBeforeItAppears) {
  page->heights = {{60, 60}};
  auto controller =
      make<UICollectionViewController>(make<UICollectionViewCompositionalLayout>([](auto, auto&) { return rows(60); }));
  // The view isn't there until the controller is asked to load it, which becoming the root does.
  EXPECT_FALSE(controller->collectionView());
  window->setRootViewController(controller);
  view = controller->collectionView();
  EXPECT_NE(controller->view(), view);
  view->registerCell<Cell>("cell");
  view->setDataSource(page);
  window->layoutIfNeeded();
  EXPECT_EQ(view->visibleCells().size(), 2);
  view->selectItem({1, 0}, false, UICollectionView::ScrollPosition::none);
  // Called by hand, as if the page were returned to with a row still selected.
  controller->viewWillAppear(false);
  EXPECT_THAT(view->indexPathsForSelectedItems(), IsEmpty());
}

TEST_F(UICollectionViewTest, menusBelongToTheCellThatWasHit) {
  page->heights = {{100}};
  show([](NSInteger, auto&) { return rows(100); });
  page->log.clear();
  // The only row ends at 100, so the second press hits empty space and must not ask for a menu.
  for (double y : {50, 150}) InputDispatcher::shared().pressed({150, y}, PointerButton::secondary);
  EXPECT_THAT(page->log, ElementsAre("menu [0, 0]"));
}

TEST_F(UICollectionViewTest, pinnedHeadersStayUntilTheirSectionEnds) {
  page->heights = {std::vector<double>(10, 100), std::vector<double>(10, 100)};
  show([](NSInteger, auto&) {
    auto section = rows(100);
    section.boundarySupplementaryItems = {header(Dimension::absolute(40))};
    section.boundarySupplementaryItems[0].pinToVisibleBounds = true;
    return section;
  });
  auto top = [&] {
    // The header's place depends on the offset, so a layout has to come before it is read.
    window->layoutIfNeeded();
    return view->supplementaryView("header", {0, 0})->frame().minY() - view->contentOffset().y;
  };
  EXPECT_EQ(top(), 0);
  view->setContentOffset({0, 500});
  EXPECT_EQ(top(), 0);
  // The rows pass beneath the pinned header, so it has to be in front of them.
  EXPECT_EQ(view->subviews().back(), view->supplementaryView("header", {0, 0}));
  view->setContentOffset({0, 1010});
  // The section is 40 + 10 * 100 = 1040 high. Its end pushes the header, 40 high, to 1000 at most,
  // which is 10 above an offset of 1010.
  EXPECT_EQ(top(), -10);

  view->setContentInset({.top = 96});
  view->setShrinkingInset(52);
  view->setRefreshControl(make<UIRefreshControl>());
  for (const bool isRefreshing : {false, true}) {
    SCOPED_TRACE(isRefreshing);
    if (isRefreshing) view->refreshControl()->beginRefreshing();
    // The inset at rest. While refreshing, the control's height is added to it.
    const auto rest = 96 + (isRefreshing ? UIRefreshControl::height : 0);
    // Scrolled by 500, the inset has shrunk by its 52 to 44, and the room for refreshing is gone
    // with it. By 20 it has shrunk by just that, and pulled down by 30 the header goes down with
    // the content.
    for (const auto& [scrolled, place] : {std::pair(500.0, 44.0), {20.0, rest - 20}, {0.0, rest}, {-30.0, rest + 30}}) {
      // The content is at rest at an offset of -`rest`, so scrolling is counted from there.
      view->setContentOffset({0, scrolled - rest});
      EXPECT_EQ(top(), place) << "scrolled by " << scrolled;
    }
  }
}

TEST_F(UICollectionViewTest, aPageMayGoInAnyOfItsMessages) {
  int last = 0;
  // Runs the same steps again and again, and in each run the page goes at a later message. `last`
  // grows with the messages seen, so the loop ends after a run that no longer gets as far as its
  // moment.
  for (int moment = 0; moment <= last; moment++) {
    SCOPED_TRACE(moment);
    int messages = 0;
    page->heights = {std::vector<double>(20, 100), std::vector<double>(20, 60)};
    page->onMessage = [&](auto&) {
      last = std::max(last, messages + 1);
      if (messages++ != moment || !view) return;
      // Drops the test's own reference as well, so the view has to get through the rest of its
      // work without anybody else holding it.
      view->removeFromSuperview();
      view = nullptr;
    };
    std::vector<Block> steps{
        [&] {
          view->setContentOffset({0, 300});
        },
        [&] {
          InputDispatcher::shared().tap(view.get(), CGPoint{150, 350});
        },
        [&] {
          InputDispatcher::shared().tap(view.get(), CGPoint{150, 450});
        },
        [&] {
          InputDispatcher::shared().drag(view.get(), {150, 450}, {150, 350});
        },
        [&] {
          view->beginMove(view->indexPathsForVisibleItems()[1]);
          view->continueMove({150, view->contentOffset().y + 350});
          view->endMove();
        },
        [&] {
          auto same = [](auto place) { return std::optional(place); };
          auto reloaded = view->indexPathsForVisibleItems();
          // Replaces all the rows in sight with an animation, so the page may also go while old
          // and new cells are both there.
          view->performUpdate(
              [&] {
                return UICollectionViewUpdate{same, same, {reloaded.begin(), reloaded.end()}, true};
              },
              {});
        },
        [&] { view->reloadData(); }};
    show([](NSInteger section, auto&) {
      auto description = rows(50);
      if (section == 0) return description;
      description.group.layoutSize.width = Dimension::absolute(140);
      description.orthogonalScrollingBehavior =
          NSCollectionLayoutSection::OrthogonalScrollingBehavior::continuousGroupLeadingBoundary;
      return description;
    });
    for (auto& step : steps) {
      // Once the page has gone, the remaining steps are left out, but the window and the run loop
      // go on, to bring up work that was still waiting.
      if (view) step();
      window->layoutIfNeeded();
      RunLoop::main().run(0.2);
    }
    if (view) view->removeFromSuperview();
    view = nullptr;
    // The handler refers to locals of this round, so it must not outlive it.
    page->onMessage = {};
  }
  // Makes sure that the steps do send messages; with few of them the test would pass without
  // trying much.
  EXPECT_GT(last, 40);
}

TEST_F(UICollectionViewTest, aMessageWhileAShelfScrollsMayAskForALayout) {
  page->heights = {std::vector<double>(20, 100)};
  show([](NSInteger, auto&) {
    auto shelf = rows(100);
    shelf.group.layoutSize.width = Dimension::absolute(140);
    shelf.orthogonalScrollingBehavior =
        NSCollectionLayoutSection::OrthogonalScrollingBehavior::continuousGroupLeadingBoundary;
    return shelf;
  });
  // Lays out within every message, including those sent while cells are being exchanged.
  page->onMessage = [&](auto&) {
    view->setNeedsLayout();
    view->layoutIfNeeded();
  };
  page->log.clear();
  view->scrollToItem({10, 0}, UICollectionView::ScrollPosition::left, false);
  window->layoutIfNeeded();
  // Three cards come and three go, and each is reported once. A nested layout that started over
  // would report some of them twice.
  EXPECT_EQ(page->log.size(), 3 + 3);
  // Item 10 starts at 1400, and the 300 points from there on reach into item 12, which starts at
  // 1680.
  EXPECT_THAT(view->indexPathsForVisibleItems(), ElementsAre(IndexPath(10, 0), IndexPath(11, 0), IndexPath(12, 0)));
}

}

}
