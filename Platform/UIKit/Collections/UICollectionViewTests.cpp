#include "Platform/UIKit/Collections/UICollectionView.h"

#include <gmock/gmock.h>

#include <numeric>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Collections/UICollectionViewCompositionalLayout.h"
#include "Platform/UIKit/Collections/UICollectionViewDataSource.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {
using Dimension = NSCollectionLayoutDimension;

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
  int made = 0;
  std::function<void(const std::string&)> onMessage{};

  NSInteger numberOfSections(UICollectionView&) override { return heights.size(); }
  NSInteger numberOfItemsInSection(UICollectionView&, NSInteger section) override { return heights[section].size(); }
  Ref<UICollectionViewCell> cellForItemAt(UICollectionView& view, const IndexPath& path) override {
    made++;
    auto cell = as<Cell>(view.dequeueReusableCell("cell", path));
    cell->height = heights[path.section()][path.item()];
    return cell;
  }
  void willDisplay(UICollectionView&, const Ref<UICollectionViewCell>&, const IndexPath& path) override {
    note("show " + path.description());
  }
  void didEndDisplaying(UICollectionView&, const Ref<UICollectionViewCell>&, const IndexPath& path) override {
    note("end " + path.description());
  }
  void didSelectItemAt(UICollectionView&, const IndexPath& path) override { note("select " + path.description()); }
  void didDeselectItemAt(UICollectionView&, const IndexPath& path) override { note("deselect " + path.description()); }

 private:
  void note(const std::string& message) {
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
  void show(UICollectionViewCompositionalLayout::SectionProvider provider) {
    view = make<UICollectionView>(window->bounds(), make<UICollectionViewCompositionalLayout>(std::move(provider)));
    view->registerCell<Cell>("cell");
    view->setDataSource(page);
    view->setDelegate(page);
    window->addSubview(view);
    window->layoutIfNeeded();
  }
  static NSCollectionLayoutSection rows(double estimate) {
    NSCollectionLayoutItem row;
    row.layoutSize = {Dimension::fractionalWidth(1), Dimension::estimated(estimate)};
    return NSCollectionLayoutSection(row);
  }
  Ref<UIWindow> window{};
  Ref<UICollectionView> view{};
  Ref<Page> page = make<Page>();
};

TEST_F(UICollectionViewTest, MakesOnlyRowsInSightAtTheirOwnHeight) {
  std::vector<double> heights;
  for (int i = 0; i < 200; i++) heights.push_back(60 + i * 37 % 81);
  page->heights = {heights};
  show([](NSInteger, auto&) { return rows(44); });
  double y = 0;
  NSInteger i = 0;
  for (; y < 500; y += heights[i++]) EXPECT_EQ(view->cellForItem({i, 0})->frame(), CGRect(0, y, 300, heights[i]));
  EXPECT_EQ(view->visibleCells().size(), i);
  EXPECT_EQ(page->made, i);
  EXPECT_EQ(view->contentSize().height, y + (200 - i) * 44);

  // Scrolling up through rows that were never measured doesn't move the ones being read.
  view->setContentOffset({0, 5000});
  window->layoutIfNeeded();
  for (int step = 0; step < 40; step++) {
    auto cell = view->visibleCells()[1];
    auto path = *view->indexPath(*cell);
    auto before = cell->frame().minY() - view->contentOffset().y;
    view->setContentOffset({0, view->contentOffset().y - 30});
    window->layoutIfNeeded();
    ASSERT_NEAR(view->cellForItem(path)->frame().minY() - view->contentOffset().y, before + 30, 1e-6);
  }
  EXPECT_LT(page->made, 60);
}

}
