/*
 * Shows one page laid out as a table and checks that views are asked for only where the delegate
 * gives a height. `Account` is data source and delegate in one and logs each header or footer that
 * is displayed, with its frame. The test lays the page out once and compares the log, the frames,
 * the content size and the separators with sums of the heights given.
 */
#include "Platform/UIKit/Collections/UICollectionViewTableLayout.h"

#include <gmock/gmock.h>

#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Collections/UICollectionViewDataSource.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
class Account : public Object,
                public UICollectionViewDataSource,
                public UICollectionViewDelegate,
                public UICollectionViewDelegateTableLayout {
 public:
  std::vector<std::string> log{};

 private:
  NSInteger numberOfSections(UICollectionView&) override { return 2; }
  // Two rows in the first section, one in the second.
  NSInteger numberOfItemsInSection(UICollectionView&, NSInteger section) override { return 2 - section; }
  Ref<UICollectionViewCell> cellForItemAt(UICollectionView& view, const IndexPath& path) override {
    return view.dequeueReusableCell("row", path);
  }
  Ref<UICollectionReusableView> viewForSupplementaryElement(UICollectionView& view, const std::string& kind,
                                                            const IndexPath& path) override {
    // An empty path means the header of the table itself. No view is registered for it, so it is
    // made directly.
    if (path.count() == 0) return make<UICollectionViewTableHeaderFooterView>("");
    auto header = view.dequeueReusableSupplementaryView(kind, "header", path);
    EXPECT_EQ(header->reuseIdentifier(), "header");
    // The content view has to have followed to the full 300 by 30 by the time the view is
    // dequeued.
    EXPECT_EQ(as<UICollectionViewTableHeaderFooterView>(header)->contentView()->bounds(), CGRect(0, 0, 300, 30));
    return header;
  }
  void willDisplaySupplementaryView(UICollectionView&, const Ref<UICollectionReusableView>& view,
                                    const std::string& kind, const IndexPath& path) override {
    log.push_back(kind + path.description() + NSStringFromRect(view->frame()));
  }
  CGFloat heightForHeaderViewInTableLayout(UICollectionView&) override { return 80; }
  CGFloat heightForFooterViewInTableLayout(UICollectionView&) override { return 0; }
  // The second section has no header, so a request for one would show as a further entry in the
  // log.
  CGFloat heightForHeaderInSection(UICollectionView&, NSInteger section) override { return section == 0 ? 30 : 0; }
  CGFloat heightForFooterInSection(UICollectionView&, NSInteger) override { return 0; }
  // Rows of 44 and 45 differ, so a row placed by its neighbour's height would be noticed.
  CGFloat heightForRowAt(UICollectionView&, const IndexPath& path) override { return 44 + path.item(); }
};

TEST(UICollectionViewTableLayoutTest, asksForViewsOnlyWhereThereIsHeight) {
  resetUIKit();
  auto window = make<UIWindow>(CGRect(0, 0, 300, 500));
  auto layout = make<UICollectionViewTableLayout>();
  auto view = make<UICollectionView>(window->bounds(), layout);
  auto account = make<Account>();
  view->registerCell<UICollectionViewCell>("row");
  view->registerSupplementaryView<UICollectionViewTableHeaderFooterView>(UICollectionElementKindSectionHeader,
                                                                         "header");
  view->setDataSource(account);
  view->setDelegate(account);
  window->addSubview(view);
  window->layoutIfNeeded();
  // The whole log: 80 for the table's header, then 30 for the first section's. The footers and the
  // second section's header have a height of 0 and must not turn up.
  EXPECT_THAT(account->log, testing::ElementsAre(UICollectionViewTableElementKindHeader + "[]{{0, 0}, {300, 80}}",
                                                 UICollectionElementKindSectionHeader + "[0, 0]{{0, 80}, {300, 30}}"));
  // 80 + 30 = 110 for the headers, then 44 and 45 for the first section, puts the second section's
  // row at 199 and the end at 243.
  EXPECT_EQ(view->cellForItem({0, 1})->frame(), CGRect(0, 110 + 44 + 45, 300, 44));
  EXPECT_EQ(view->contentSize().height, 110 + 44 + 45 + 44);

  auto separators = [&](NSInteger row) { return view->cellForItem({row, 0})->layoutAttributes().separators; };
  EXPECT_TRUE(separators(0));
  EXPECT_FALSE(separators(1));
}
}

}
