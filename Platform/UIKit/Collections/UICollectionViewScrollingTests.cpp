// Pages whose rows turn out quite different from their estimates, scrolled in every way: what was in sight and stays in
// sight moves as one, by the scroll itself.
#include <gtest/gtest.h>

#include <cmath>
#include <map>
#include <random>
#include <set>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Collections/UICollectionViewCompositionalLayout.h"
#include "Platform/UIKit/Collections/UICollectionViewDataSource.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/PopupSource.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
using Dimension = NSCollectionLayoutDimension;
// The window is 500 high, so between the insets `top` and `bottom` there is room from 40 to 470 on
// screen.
constexpr double frame = 1 / 60.0, tolerance = 1e-3, top = 40, bottom = 30;

// Stands for rows and headers alike. Its preferred height depends on the width it is given, and
// `places` counts how often it was given attributes, so a test can tell a view left alone from one
// placed again.
class View : public UICollectionViewCell {
 public:
  double height = 0;
  int places = 0;
  Ref<UIView> button = make<UIView>(CGRect(100, 0, 40, 10));
  void init(CGRect frame) override {
    UICollectionViewCell::init(frame);
    addSubview(button);
  }
  void applyLayoutAttributes(const UICollectionViewLayoutAttributes&) override {
    places++;
    invalidateIntrinsicContentSize();  // as new content does
  }
  UICollectionViewLayoutAttributes preferredLayoutAttributesFitting(
      const UICollectionViewLayoutAttributes& attributes) override {
    auto preferred = attributes;
    // A height of 90 is meant for a width of 300: at 500 it becomes 54, at 200 it becomes 135.
    preferred.frame.size.height = std::ceil(height * 300 / attributes.frame.width());  // as a text does
    return preferred;
  }
};

class UICollectionViewScrollingTest : public testing::Test, public UICollectionViewDataSource {
 protected:
  // The seed decides the whole page. Odd seeds have rows 10 to 1209 high, even ones 10 to 99; the
  // estimate is 300 where the seed divides by 3 and 80 elsewhere; headers are pinned where it
  // divides by 4. Seed 0 thus estimates far too much, while seed 1 has rows of up to 1209 where 80
  // was expected.
  void show(unsigned seed) {
    resetUIKit();
    random.seed(seed);
    heights.clear();
    const double longest = seed % 2 ? 1200 : 90;
    for (int section = 0; section < 12; section++) {
      heights.emplace_back();
      // The number of rows, 5 to 24, is drawn once, before their heights. All draws come from one
      // generator, so another order of draws gives other pages for the same seeds.
      for (int i = 5 + below(20); i > 0; i--) heights.back().push_back(10 + below(longest));
    }
    window = make<UIWindow>(CGRect(0, 0, 300, 500));
    window->setSafeAreaInsets({top, 0, bottom, 0});
    window->setHidden(false);
    NSCollectionLayoutItem row;
    row.layoutSize = {Dimension::fractionalWidth(1), Dimension::estimated(seed % 3 ? 80 : 300)};
    NSCollectionLayoutSection section(row);
    section.boundarySupplementaryItems = {
        {.layoutSize = {Dimension::fractionalWidth(1), Dimension::estimated(20)}, .elementKind = "header"}};
    section.boundarySupplementaryItems[0].pinToVisibleBounds = seed % 4 == 0;
    // The provider holds its own copy of `section`, as the local one ends with this function.
    view = make<UICollectionView>(window->bounds(),
                                  make<UICollectionViewCompositionalLayout>([=](NSInteger, auto&) { return section; }));
    view->registerCell<View>("row");
    view->registerSupplementaryView<View>("header", "header");
    view->setDataSource(Weak<UICollectionViewDataSource>(source));
    window->addSubview(view);
    window->layoutIfNeeded();
  }
  // Relies on a test having called `show`, since there is no window before.
  ~UICollectionViewScrollingTest() override {
    window->setHidden(true);
    resetUIKit();
  }

  NSInteger numberOfSections(UICollectionView&) override { return heights.size(); }
  NSInteger numberOfItemsInSection(UICollectionView&, NSInteger section) override { return heights[section].size(); }
  Ref<UICollectionViewCell> cellForItemAt(UICollectionView& of, const IndexPath& path) override {
    auto cell = as<View>(of.dequeueReusableCell("row", path));
    // A reused cell still has the height of the row it stood for before, so it is set again for
    // each path.
    cell->height = heights[path.section()][path.item()];
    made.insert(path);
    return cell;
  }
  Ref<UICollectionReusableView> viewForSupplementaryElement(UICollectionView& of, const std::string& kind,
                                                            const IndexPath& path) override {
    auto header = as<View>(of.dequeueReusableSupplementaryView(kind, "header", path));
    // From 30 in the first section to 107 in the twelfth, where 20 was estimated, so headers shift
    // what follows them just as rows do.
    header->height = 30 + path.section() * 7;
    madeHeaders.insert(path);
    return header;
  }

  // From 0 to `limit` - 1, so `limit` has to be at least 1.
  int below(int limit) { return std::uniform_int_distribution<int>(0, limit - 1)(random); }
  IndexPath anyItem() {
    const auto section = below(heights.size());
    // Paths are built from item and section, in this order. A section has at least 5 rows, so the
    // draw is never from an empty range.
    return IndexPath(below(heights[section].size()), section);
  }
  std::map<IndexPath, double> rowsInSight() {  // by their tops on screen
    std::map<IndexPath, double> rows;
    // Frames are in the page's coordinates; less the offset they are on screen. A row at 950 is at
    // 50 when the offset is 900.
    for (auto& path : view->indexPathsForVisibleItems())
      rows[path] = view->cellForItem(path)->frame().minY() - view->contentOffset().y;
    return rows;
  }
  // How far the rows have moved that are in sight before and after; none if there are none.
  std::optional<double> distanceMoved(const std::function<void()>& by) {
    const auto before = rowsInSight();
    by();
    // Rows that come into sight are measured in this layout, and that is when those already there
    // could be pushed aside.
    window->layoutIfNeeded();
    std::optional<double> distance;
    for (auto& [path, y] : rowsInSight()) {
      const auto old = before.find(path);
      if (old == before.end()) continue;
      // The first row found in both sets the distance and the others have to match it. Tops of 100
      // and 180 that become 60 and 140 give -40: a scroll down moves rows up, so the sign is
      // opposite to the offset's.
      if (!distance) distance = y - old->second;
      EXPECT_NEAR(y - old->second, *distance, tolerance) << path.description();
    }
    return distance;
  }
  bool isNearAnEnd(double distance) {
    const auto y = view->contentOffset().y;
    // The offset runs from -40 to the content's height + 30 - 500, so for content 2000 high the
    // ends are -40 and 1530.
    return y <= -top + distance || y >= view->contentSize().height + bottom - 500 - distance;
  }
  // A row counts as shown if it fits between 40 and 470, or, where it is too high for that, if its
  // top stands at 40. The assertion leaves just this function, so callers go on to their own check
  // for failures.
  void checkIsShown(const IndexPath& path) {
    const auto cell = view->cellForItem(path);
    ASSERT_TRUE(cell) << path.description();
    const auto y = cell->frame().minY() - view->contentOffset().y, end = y + cell->frame().height();
    EXPECT_GE(y, top - tolerance);
    EXPECT_TRUE(end <= 500 - bottom + tolerance || std::abs(y - top) < tolerance) << y << " to " << end;
  }

  std::mt19937 random{};
  std::vector<std::vector<double>> heights{};
  std::set<IndexPath> made{}, madeHeaders{};
  // The fixture belongs to the test framework, so this reference must not delete it. It is
  // declared before the window and the view, and so outlives them.
  Ref<UICollectionViewDataSource> source{this, [](auto*) {}};
  Ref<UIWindow> window{};
  Ref<UICollectionView> view{};
};

// Random walks over 24 pages. Any step can leave rows above with mere estimates, which the next
// step then has to correct without a jump on screen.
TEST_F(UICollectionViewScrollingTest, whatStaysInSightMovesByTheScrollAlone) {
  for (unsigned seed = 0; seed < 24; seed++) {
    show(seed);
    for (int step = 0; step < 60; step++) {
      SCOPED_TRACE("seed " + std::to_string(seed) + ", step " + std::to_string(step));
      // Cases 4 and 5 both fall to the wheel, which makes it a third of the steps.
      switch (below(6)) {
        case 0: {  // far at once: exactly there, but for the ends
          const double y = below(view->contentSize().height);
          // The distance is of no use here, since the end may stop the jump early. What counts is
          // the check inside, that rows seen before and after move together.
          distanceMoved([&] { view->setContentOffset({0, y}); });
          break;
        }
        case 1: {
          const auto path = anyItem();
          view->scrollToItem(path, UICollectionView::ScrollPosition::none, false);
          window->layoutIfNeeded();
          checkIsShown(path);
          break;
        }
        case 2: {
          const auto path = anyItem();
          view->scrollToItem(path, UICollectionView::ScrollPosition::none, true);
          // An animated scroll arrives over time, so the run loop has to turn before the row is
          // looked for.
          RunLoop::main().run(1);
          checkIsShown(path);
          break;
        }
        case 3:
          view->scrollToTop(below(2));
          RunLoop::main().run(1);
          EXPECT_EQ(view->contentOffset().y, -top);
          break;
        default:
          for (int i = 0; i < 8; i++) {  // a wheel
            // From -250 to 149, so it goes up more often than down, towards rows that a jump may
            // have passed over unmeasured.
            const double by = below(400) - 250;
            // Near an end the scroll may be cut short, and then the rows rightly move by less than
            // `by`.
            const bool hasRoom = !isNearAnEnd(std::abs(by));
            const auto moved = distanceMoved([&] { view->scrollBy({0, by}); });
            // The ends are looked at once more afterwards, because heights measured on the way can
            // bring an end closer than it seemed.
            if (moved && hasRoom && !isNearAnEnd(0)) {
              EXPECT_NEAR(*moved, -by, tolerance);
            }
          }
      }
      // Later steps build on the offset of this one, so after a failure they would tell nothing
      // new.
      if (HasFailure()) return;
    }
  }
}

TEST_F(UICollectionViewScrollingTest, aKeyScrollsByAPageHoweverHighItsRowsTurnOutToBe) {
  // 500 - 40 - 30 - 60 = 370: a page is what shows between the insets, less 60 that stay in sight.
  constexpr double page = 500 - top - bottom - 60;
  const auto press = [](Key key) {
    InputDispatcher::shared().keyPressed({key});
    RunLoop::main().run(1);
  };
  for (unsigned seed = 0; seed < 8; seed++) {
    SCOPED_TRACE(seed);
    show(seed);
    window->makeKeyAndVisible();
    // From the end upwards, the rows that come into sight have just their estimates until then.
    press(Key::end);
    // If no row stays in sight there is no distance, and the 0 taken for it fails the comparison.
    for (int pages = 0; pages < 10; pages++)
      EXPECT_NEAR(distanceMoved([&] { press(Key::pageUp); }).value_or(0), page, 1) << pages;
  }
}

// A frame is in the page's coordinates, so a plain scroll leaves it as it is, and then the row
// must not be given attributes again. Views are told apart by address; one whose frame has
// changed, as a reused one's does, is left out.
TEST_F(UICollectionViewScrollingTest, aRowThatStaysWhereItIsHearsNothingOfTheScroll) {
  show(1);
  view->setContentOffset({0, 900});
  window->layoutIfNeeded();
  for (int step = 0; step < 60; step++) {
    std::map<View*, std::pair<CGRect, int>> before;
    for (auto& path : view->indexPathsForVisibleItems()) {
      auto* row = static_cast<View*>(view->cellForItem(path).get());
      before[row] = {row->frame(), row->places};
    }
    view->scrollBy({0, 25});
    window->layoutIfNeeded();
    for (auto& path : view->indexPathsForVisibleItems()) {
      auto* row = static_cast<View*>(view->cellForItem(path).get());
      const auto old = before.find(row);
      if (old != before.end() && old->second.first == row->frame()) {
        EXPECT_EQ(row->places, old->second.second);
      }
    }
  }
}

// Steps of 12 points, down and then back up. Work is to be spread out: a single step makes at most
// one row or header, and it makes it outside what is visible.
TEST_F(UICollectionViewScrollingTest, aRowIsMadeBeforeItComesIntoSight) {
  show(2);
  for (const double by : {12., -12.}) {
    for (int step = 0; step < 120; step++) {
      // Emptied before the scroll, so that both sets hold what this one step has made.
      made.clear();
      madeHeaders.clear();
      view->scrollBy({0, by});
      window->layoutIfNeeded();
      EXPECT_LE(made.size() + madeHeaders.size(), 1) << step;
      constexpr int start = 20;  // until then the first ones are caught up with
      // The direction changes after 120 steps, so the grace of 20 steps is given twice, once each
      // way.
      if (step < start) continue;
      for (const auto& path : view->indexPathsForVisibleItems()) EXPECT_FALSE(made.contains(path)) << step;
      for (const auto& header : view->visibleSupplementaryViews("header"))
        EXPECT_FALSE(madeHeaders.contains(header->layoutAttributes().indexPath)) << step;
    }
  }
}

// The last one is in front, and gets the touches where two overlap. What is only made ahead isn't on the page.
TEST_F(UICollectionViewScrollingTest, rowsStandInTheOrderInWhichTheyCameIntoSight) {
  show(2);
  for (int step = 0; step < 120; step++) {
    view->scrollBy({0, 12});
    window->layoutIfNeeded();
    if (step % 40 == 20) RunLoop::main().run(2);  // what was made ahead is too old now, what follows isn't
    std::vector<IndexPath> paths;
    for (const auto& subview : view->subviews()) {
      const auto row = as<View>(subview);
      const bool isHeader = row && row->layoutAttributes().representedElementKind;
      // A row that the view knows no path for enters as an empty path, so it makes the comparison
      // below fail instead of going unnoticed.
      if (row && !isHeader) paths.push_back(view->indexPath(*row).value_or(IndexPath()));
    }
    // The lists must be equal in order and in length: a row made ahead that stood among the
    // subviews would be one too many.
    EXPECT_TRUE(paths == view->indexPathsForVisibleItems()) << step;
  }
}

TEST_F(UICollectionViewScrollingTest, aFlingNeverLeaps) {
  for (unsigned seed = 0; seed < 24; seed++) {
    show(seed);
    for (int fling = 0; fling < 8; fling++) {
      SCOPED_TRACE("seed " + std::to_string(seed) + ", fling " + std::to_string(fling));
      if (below(2)) view->setContentOffset({0, double(below(view->contentSize().height))});
      window->layoutIfNeeded();
      // True for 1 and 2, so two flings in three go up, where unmeasured rows are more likely to
      // turn up.
      const bool isUp = below(3);
      auto& input = InputDispatcher::shared();
      distanceMoved([&] { input.drag(window.get(), {150, isUp ? 100.0 : 400.0}, {150, isUp ? 400.0 : 100.0}); });
      double last = 300;
      // At most 89 frames, about one and a half seconds, so the next drag often comes while the
      // page still moves.
      for (int i = below(90); i > 0; i--) {
        const auto moved = distanceMoved([] { RunLoop::main().run(frame); });
        if (!moved) continue;
        EXPECT_LE(std::abs(*moved), isNearAnEnd(0) ? 300 : last + 1.5);  // a spring is there
        // A frame without motion doesn't count as the last step, or the next one that moves would
        // look like a leap from zero.
        if (*moved != 0) last = std::abs(*moved);
      }
      if (HasFailure()) return;
    }
  }
}

TEST_F(UICollectionViewScrollingTest, whatIsReadStaysThereInAnotherWidth) {
  for (unsigned seed = 0; seed < 24; seed++) {
    show(seed);
    // Item 3 of section 6 exists for any seed, as there are 12 sections of at least 5 rows.
    view->scrollToItem({3, 6}, UICollectionView::ScrollPosition::none, false);
    view->scrollBy({0, 17});
    window->layoutIfNeeded();
    // The row one point under the bar. At x = 150 it lies inside all three widths.
    auto below = [&](double bar) { return view->indexPathForItem({150, view->contentOffset().y + bar + 1}); };
    const auto read = below(top);
    ASSERT_TRUE(read);
    const auto before = rowsInSight()[*read];
    // Both the width and the bar change, so heights above the row change as well: 90 becomes 54,
    // then 135, then 90 again. The last pair restores the first page, so after it the exact place
    // can be compared.
    for (const auto& [width, bar] : {std::pair(500.0, 10.0), {200.0, 70.0}, {300.0, top}}) {
      window->setSafeAreaInsets({bar, 0, bottom, 0});
      view->setFrame({0, 0, width, 500});
      window->layoutIfNeeded();
      EXPECT_EQ(below(bar), read) << "seed " << seed << ", width " << width;
    }
    EXPECT_NEAR(rowsInSight()[*read], before, tolerance) << "seed " << seed << ", turned back";
  }
}

TEST_F(UICollectionViewScrollingTest, whatAMenuBelongsToStaysInSight) {
  for (unsigned seed = 0; seed < 24; seed++) {
    show(seed);
    if (seed % 2) view->scrollToItem({3, 6}, UICollectionView::ScrollPosition::none, false);
    std::pair<double, IndexPath> lowest{};
    // Of the rows that start above 460 the one furthest down is taken, as it is the first to be
    // lost when the page gets lower. Tops of 130, 420 and 465 give 420.
    for (const auto& [path, y] : rowsInSight())
      if (y < 500 - bottom - 10) lowest = std::max(lowest, {y, path});
    if (lowest.first < top) continue;  // one row fills the page
    // The source is made from the button inside the cell, not from the cell.
    const PopupSource source(as<View>(view->cellForItem(lowest.second))->button);
    const auto before = source.placeIn(*window);
    ASSERT_TRUE(before);
    for (const auto& [size, isReloaded] :
         {std::pair(CGSize{500, 200}, false), {{500, 160}, false}, {{200, 300}, true}, {{300, 500}, true}}) {
      SCOPED_TRACE("seed " + std::to_string(seed) + ", height " + std::to_string(size.height));
      view->setFrame({{}, size});
      if (isReloaded) view->reloadData();
      window->layoutIfNeeded();
      const auto shown = as<View>(view->cellForItem(lowest.second));
      ASSERT_TRUE(shown);
      // After a reload another cell may stand for the row, so the source has to lead to the button
      // of the cell that is there now.
      EXPECT_EQ(source.view(), shown->button);
      const auto y = source.placeIn(*window)->midY();
      EXPECT_GE(y, top);
      EXPECT_LE(y, size.height - view->adjustedContentInset().bottom);
    }
    // The last size is that of the window again, so the button has to be back where it began.
    EXPECT_NEAR(source.placeIn(*window)->midY(), before->midY(), tolerance) << "seed " << seed << ", turned back";
  }
}

TEST_F(UICollectionViewScrollingTest, aFingerThatStopsAFlingTapsNothing) {
  show(1);
  auto& input = InputDispatcher::shared();
  input.drag(window.get(), {150, 400}, {150, 100});
  // Short enough that the fling is still going when the finger comes down.
  RunLoop::main().run(0.2);
  input.tap(window.get(), CGPoint{150, 250});
  EXPECT_TRUE(view->indexPathsForSelectedItems().empty());
  const auto y = view->contentOffset().y;
  RunLoop::main().run(1);
  // The same offset a second later shows that the touch has ended the fling for good.
  EXPECT_EQ(view->contentOffset().y, y);
  // The same tap on the resting page does select, so it was the motion that kept the first one
  // from doing so.
  input.tap(window.get(), CGPoint{150, 250});
  EXPECT_EQ(view->indexPathsForSelectedItems().size(), 1);
}
}

}
