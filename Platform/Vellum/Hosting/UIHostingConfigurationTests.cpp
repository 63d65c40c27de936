#include "Platform/Vellum/Hosting/UIHostingConfiguration.h"

#include <gmock/gmock.h>

#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Collections/UICollectionViewCompositionalLayout.h"
#include "Platform/UIKit/Collections/UICollectionViewDataSource.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/Vellum/Testing.h"

namespace Vellum {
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

TEST(UIHostingConfigurationTests, CellsAreAsHighAsWhatTheyHost) {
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
  EXPECT_EQ(top(1), 20);
  EXPECT_EQ(top(2), 70);
  EXPECT_EQ(view->contentSize().height, 100);

  auto cell = view->cellForItem({0, 0});
  cell->setContentConfiguration(UIHostingConfiguration{box(40, 35)});
  window->layoutIfNeeded();
  EXPECT_EQ(top(1), 35);
  EXPECT_EQ(view->cellForItem({0, 0}), cell);
}

}
}
