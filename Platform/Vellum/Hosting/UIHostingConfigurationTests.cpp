/*
 * Checks collection view cells whose content is a hosted view, with row heights that are estimated
 * first and then measured. HostedPage is the setup for the longer tests: observed episodes, a
 * diffable source that configures reused cells, and a record of the rows that have appeared. Those
 * tests disturb the page by scrolling, growing rows, applying snapshots or letting go of it, and
 * then compare the record with the rows in sight or look for anything left behind.
 */
#include "Platform/Vellum/Hosting/UIHostingConfiguration.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <numeric>
#include <random>
#include <set>

#include "Platform/Foundation/Combine/Published.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Collections/UICollectionViewCompositionalLayout.h"
#include "Platform/UIKit/Collections/UICollectionViewDiffableDataSource.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/Vellum/Testing.h"
#include "Platform/Vellum/Vellum.h"

namespace CorvinaKit::Vellum {
namespace {

class Rows : public Object, public UICollectionViewDataSource {
 public:
  std::vector<CGFloat> heights{20, 50, 30};

 private:
  NSInteger numberOfSections(UICollectionView&) override { return 1; }
  NSInteger numberOfItemsInSection(UICollectionView&, NSInteger) override { return heights.size(); }
  Ref<UICollectionViewCell> cellForItemAt(UICollectionView& view, const IndexPath& path) override {
    auto cell = view.dequeueReusableCell("cell", path);
    cell->setContentConfiguration(UIHostingConfiguration{box(40, heights[path.item()])});
    return cell;
  }
};

TEST(UIHostingConfigurationTests, cellsAreAsHighAsWhatTheyHost) {
  resetUIKit();
  auto window = make<UIWindow>(CGRect(0, 0, 300, 500));
  auto rows = make<Rows>();
  auto view = make<UICollectionView>(
      window->bounds(), make<UICollectionViewCompositionalLayout>([](auto, auto&) {
        NSCollectionLayoutItem row;
        row.layoutSize = {NSCollectionLayoutDimension::fractionalWidth(1), NSCollectionLayoutDimension::estimated(44)};
        return NSCollectionLayoutSection(row);
      }));
  view->registerCell<UICollectionViewCell>("cell");
  view->setDataSource(rows);
  window->addSubview(view);
  window->layoutIfNeeded();
  auto top = [&](NSInteger row) { return view->cellForItem({row, 0})->frame().minY(); };
  // The measured heights 20, 50 and 30 replace the estimate of 44: the second row starts at 20,
  // the third at 20 + 50, and the content ends at 100.
  EXPECT_EQ(top(1), 20);
  EXPECT_EQ(top(2), 70);
  EXPECT_EQ(view->contentSize().height, 100);

  auto cell = view->cellForItem({0, 0});
  // Configuring a visible cell again must move the rows below it, without a reload and in the same
  // cell.
  cell->setContentConfiguration(UIHostingConfiguration{box(40, 35)});
  window->layoutIfNeeded();
  EXPECT_EQ(top(1), 35);
  EXPECT_EQ(view->cellForItem({0, 0}), cell);
}

class Episode : public Object, public Combine::ObservableObject {
 public:
  int length = 1;
  void grow() {
    objectWillChange().send();
    // Gives a different length whenever it is called and stays between 7 and 66 here: 1 becomes 8,
    // and 66 becomes 13.
    length = length % 60 + 7;
  }
};

class HostedPage {  // rows that are written as views, each watching its episode
 public:
  HostedPage() {
    resetUIKit();
    for (int i = 0; i < 200; i++) {
      episodes.push_back(make<Episode>());
      // Lengths start between 1 and 60; item 9 gets 1 + 63 % 60, which is 4.
      episodes.back()->length = 1 + i * 7 % 60;
    }
    view->registerCell<UICollectionViewCell>("cell");
    source = make<Source>(view, [this](UICollectionView& view, const IndexPath& path, int item) {
      auto cell = view.dequeueReusableCell("cell", path);
      cell->setContentConfiguration(UIHostingConfiguration{row(item)});
      return cell;
    });
    window->addSubview(view);
    window->setHidden(false);
  }
  ~HostedPage() {
    if (window) window->setHidden(true);
    resetUIKit();
  }

  View row(int item) {
    struct Row {
      int item = 0;
      ObservedObject<Episode> episode;
      View body() const {
        // There is at least one x after the number, so a test can tell item 7 from item 71 by the
        // prefix "7x".
        auto text = std::to_string(item) + std::string(std::size_t(episode->length), 'x');
        // Items divisible by three get a second line, so rows differ in structure as well as in
        // length.
        return VStack({Letters{text}, item % 3 ? View() : View(Letters{"more"})});
      }
    };
    return View(Row{item, episodes[std::size_t(item)]})
        .onAppear([this, item] {
          appeared.insert(item);
          if (onAppear) onAppear();
        })
        .onDisappear([this, item] {
          // Takes out a single entry; erasing by value would remove all equal ones and hide a row
          // that appeared twice. The entry must exist, so a row may disappear only after it has
          // appeared.
          appeared.erase(appeared.find(item));
          if (onDisappear) onDisappear();
        });
  }
  void show(std::vector<int> items, bool animated) {
    Source::Snapshot snapshot;
    snapshot.appendSections({0});
    snapshot.appendItems(items);
    source->apply(snapshot, animated);
  }
  // May be called more than once, and from within the page's own callbacks; the window is hidden
  // before the references are dropped.
  void letGo() {
    if (window) window->setHidden(true);
    view = nullptr;
    window = nullptr;
  }

  using Source = UICollectionViewDiffableDataSource<int, int>;
  std::vector<Ref<Episode>> episodes{};
  std::multiset<int> appeared{};
  Block onAppear{}, onDisappear{};
  // Must stay declared before the collection view, which takes its bounds from the window.
  Ref<UIWindow> window = make<UIWindow>(CGRect(0, 0, 200, 400));
  Ref<UICollectionView> view = make<UICollectionView>(
      window->bounds(), make<UICollectionViewCompositionalLayout>([](auto, auto&) {
        NSCollectionLayoutItem row;
        row.layoutSize = {NSCollectionLayoutDimension::fractionalWidth(1), NSCollectionLayoutDimension::estimated(44)};
        return NSCollectionLayoutSection(row);
      }));
  Ref<Source> source{};
};

TEST(UIHostingConfigurationTests, reusedCellsShowTheirItemWhateverHappens) {
  HostedPage page;
  std::mt19937 random(3);
  auto below = [&](int limit) { return int(random() % unsigned(limit)); };
  std::vector<int> items(200);
  std::iota(items.begin(), items.end(), 0);
  for (int step = 0; step < 400; step++) {
    SCOPED_TRACE(step);
    if (step % 10 == 0) {
      // Shuffles a beginning of random length, then shows the first 100 to 199 items, animated
      // about half the time.
      std::shuffle(items.begin(), items.begin() + below(200), random);
      page.show({items.begin(), items.begin() + 100 + below(100)}, below(2));
    }
    auto& view = *page.view;
    if (below(3) == 0) page.episodes[std::size_t(below(200))]->grow();
    if (below(2) == 0)
      if (auto path = page.source->indexPath(items[0])) page.episodes[std::size_t(items[0])]->grow();
    // A new width between 120 and 199 can wrap the texts differently and so change the row
    // heights.
    if (below(20) == 0) view.setFrame({0, 0, 120.0 + below(80), 400});
    // Moves by -200 to 299, so on the whole the page drifts down, within 0 and 3000.
    view.setContentOffset({0, std::clamp(view.contentOffset().y + below(500) - 200, 0.0, 3000.0)});
    page.window->layoutIfNeeded();
    // Gives animations a second to end. The record of appeared rows is compared in these steps
    // alone.
    if (step % 10 == 9) RunLoop::main().run(1);

    std::multiset<int> shown;
    // A negative value marks the first cell, which has none above it to touch.
    CGFloat y = -1;
    for (auto& cell : view.visibleCells()) {
      auto item = *page.source->itemIdentifier(*view.indexPath(*cell));
      shown.insert(item);
      auto frame = cell->frame();
      // A reused cell must be as high as its row measured afresh at that width, with nothing left
      // of the item it showed before.
      EXPECT_EQ(frame.height(), sizeOf(page.row(item), {frame.width(), 0}).height);
      EXPECT_TRUE(y < 0 || frame.minY() == y);
      y = frame.maxY();
      auto texts = accessibilityElements(*cell);
      ASSERT_FALSE(texts.empty());
      EXPECT_TRUE(texts.front()->accessibilityLabel()->starts_with(std::to_string(item) + "x"));
    }
    EXPECT_TRUE(step % 10 != 9 || page.appeared == shown);
  }
}

TEST(UIHostingConfigurationTests, rowsAppearAsTheyComeIntoSightThoughTheyAreMadeAhead) {
  HostedPage page;
  std::vector<int> items(200);
  std::iota(items.begin(), items.end(), 0);
  page.show(items, false);
  for (int step = 0; step < 200; step++) {
    // Goes down 120 steps of 12 to 1440, then back up 80 steps to 480, so rows enter at both
    // edges.
    page.view->scrollBy({0, step < 120 ? 12. : -12.});
    page.window->layoutIfNeeded();
    std::multiset<int> shown;
    for (const auto& path : page.view->indexPathsForVisibleItems()) shown.insert(*page.source->itemIdentifier(path));
    // Rows made ahead of time but still out of sight must not have appeared yet.
    EXPECT_EQ(page.appeared, shown) << step;
  }
}

TEST(UIHostingConfigurationTests, aPageMayGoInTheMiddleOfAnything) {
  std::vector<int> items(100);
  std::iota(items.begin(), items.end(), 0);
  // The page goes during the first appearance, during a disappearance, or amid an animated scroll,
  // an animated snapshot or an animated change of height.
  for (int moment = 0; moment < 5; moment++) {
    SCOPED_TRACE(moment);
    HostedPage page;
    auto letGo = [&] { page.letGo(); };
    if (moment == 0) page.onAppear = letGo;
    page.show(items, false);
    if (moment == 1) page.onDisappear = letGo;
    if (moment == 2) page.view->setContentOffset({0, 500}, true);
    if (moment == 3) page.show({50, 3, 2, 1}, true);
    if (moment == 4) withAnimation(Animation::default_(), [&] { page.episodes[1]->grow(); });
    // With moment 0 the page may already have let go of its view.
    if (page.view) page.view->setContentOffset({0, page.view->contentOffset().y + 300});
    // The local reference keeps the window alive while it lays out, as a callback may make the
    // page drop it.
    if (auto window = page.window) window->layoutIfNeeded();
    Weak<UICollectionView> view = page.view;
    RunLoop::main().run(0.1);
    page.letGo();
    RunLoop::main().run(1);
    // After another second nothing may still hold the view, and all rows that appeared must have
    // disappeared.
    EXPECT_TRUE(view.expired());
    EXPECT_TRUE(page.appeared.empty());
  }
}

}
}
