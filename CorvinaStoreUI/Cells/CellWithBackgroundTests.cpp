/*
 * Selects rows in a real collection view and reads the corners, lines and states that result. The
 * list has two sections of two rows, which the helpers address by places 0 to 3 from top to
 * bottom. Rows sit in container cells, so neighbors are found through the embedded view. The main
 * loop has to run after the cells are made, since their first attempt to find neighbors comes too
 * early. The last test checks the margins of previews.
 */
#include "CorvinaStoreUI/Cells/CellWithBackground.h"

#include <gmock/gmock.h>

#include "CorvinaStoreUI/Cells/ContainerCell.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Collections/UICollectionViewCompositionalLayout.h"
#include "Platform/UIKit/Collections/UICollectionViewDataSource.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::ElementsAre;

// Must be a view as well as a neighbor, because CellWithBackgroundNeighbor casts itself to UIView
// to find its list.
struct Row : UIView, CellWithBackgroundNeighbor {
  using UIView::init;
  void init(CGRect frame) override {
    UIView::init(frame);
    addSubview(background);
  }
  Ref<UIView> backgroundView() const override { return background; }
  Ref<UIView> background = make<UIView>();
};

struct RowCell : UICollectionViewCell, ContainerCell {
  using UICollectionViewCell::init;
  void init(CGRect frame) override {
    UICollectionViewCell::init(frame);
    contentView()->addSubview(row);
    contentView()->addSubview(line);
  }
  Ref<UIView> embeddedView() const override { return row; }
  Ref<UIView> separator() const override { return line; }
  // Four different numbers, so that sides mixed up on the way would show.
  UIEdgeInsets previewInsets() const override { return {1, 2, 3, 4}; }
  Ref<Row> row = make<Row>();
  Ref<UIView> line = make<UIView>();
};

struct List : Object, UICollectionViewDataSource {
  NSInteger numberOfSections(UICollectionView&) override { return 2; }
  NSInteger numberOfItemsInSection(UICollectionView&, NSInteger) override { return 2; }
  Ref<UICollectionViewCell> cellForItemAt(UICollectionView& view, const IndexPath& path) override {
    const auto cell = view.dequeueConfiguredReusableCell(cells, path, 0);
    // The list doesn't have the cell yet at this point, so this leads to the second attempt in
    // updateNeighbors.
    cell->row->updateBackground();  // as when its model is applied
    return cell;
  }
  UICollectionView::CellRegistration<RowCell, int> cells{[](RowCell&, const IndexPath&, int) {}};
};

struct CellWithBackgroundTest : testing::Test {
  CellWithBackgroundTest() {
    resetSystem();
    const auto layout =
        make<UICollectionViewCompositionalLayout>([](NSInteger, const NSCollectionLayoutEnvironment& environment) {
          return NSCollectionLayoutSection::list(
              UICollectionLayoutListConfiguration(UICollectionLayoutListConfiguration::Appearance::plain), environment);
        });
    view = make<UICollectionView>(CGRect(0, 0, 300, 400), layout);
    view->setDataSource(list);
    window->addSubview(view);
    window->makeKeyAndVisible();
    // Gives the attempts that were put off their turn, so that tests start with rows that know
    // their neighbors.
    RunLoop::main().run(0.1);
  }
  ~CellWithBackgroundTest() override {
    window->setHidden(true);
    resetSystem();
  }

  // The item comes first and the section second: place 2 is item 0 of section 1, right below place
  // 1.
  Ref<RowCell> cell(int place) const { return as<RowCell>(view->cellForItem({place % 2, place / 2})); }
  void select(int place, bool isSelected) const {
    cell(place)->row->setSelected(isSelected);
    // Asked for by hand, as the corners and lines follow updateBackground and not the selection
    // alone.
    cell(place)->row->updateBackground();
  }
  std::vector<std::uint32_t> corners() const {
    std::vector<std::uint32_t> corners;
    for (int i = 0; i < 4; i++) corners.push_back(cell(i)->row->background->layer()->maskedCorners());
    return corners;
  }
  std::vector<bool> lines() const {
    std::vector<bool> lines;
    // Judged by alpha, so a line that is transparent counts as hidden.
    for (int i = 0; i < 4; i++) lines.push_back(cell(i)->line->alpha() > 0);
    return lines;
  }

  Ref<UIWindow> window = make<UIWindow>();
  Ref<List> list = make<List>();
  Ref<UICollectionView> view;
};

TEST_F(CellWithBackgroundTest, selectedNeighborsMakeOneBlock) {
  constexpr auto all = UIRectCorner::allCorners, top = UIRectCorner::topLeft | UIRectCorner::topRight,
                 bottom = UIRectCorner::bottomLeft | UIRectCorner::bottomRight;
  // One after the other, so each new row also has to correct the one above it: row 1 is round at
  // the bottom until row 2 joins.
  for (const int place : {1, 2, 3}) select(place, true);  // in two sections
  EXPECT_THAT(corners(), ElementsAre(all, top, UIRectCorner::none, bottom));
  // Row 0 is not selected, but its line touches the selected row 1.
  EXPECT_THAT(lines(), ElementsAre(false, false, false, false));
  EXPECT_EQ(cell(2)->row->background->backgroundColor(), Theme::appTintColor());
  select(2, false);
  EXPECT_THAT(corners(), ElementsAre(all, all, all, all));
  // Rows 1 and 3 hide their own lines, and rows 0 and 2 lose theirs to the selected row below.
  EXPECT_THAT(lines(), ElementsAre(false, false, false, false));
  select(1, false);
  // Rows 0 and 1 have no background at or below them any more; row 3 still hides its line and that
  // of row 2.
  EXPECT_THAT(lines(), ElementsAre(true, true, false, false));
}

TEST_F(CellWithBackgroundTest, aRowThatIsBeingMadeMeetsItsNeighborsATurnLater) {
  select(0, true);
  view->reloadData();
  view->layoutIfNeeded();
  // Without an update here, so the states can only come from the second attempt. Whichever row has
  // its turn last completes both: it reads the state of the other and writes its own there.
  for (const int place : {0, 1}) cell(place)->row->setSelected(true);  // between the two attempts
  RunLoop::main().run(0.1);
  EXPECT_EQ(cell(0)->row->neighborsWithBackgrounds().below, CellWithBackgroundNeighbor::BackgroundState::selected);
}

TEST_F(CellWithBackgroundTest, aPreviewHasTheMarginsOfItsCellUnlessTheViewKnowsBetter) {
  EXPECT_EQ(cell(0)->previewMargins(), UIEdgeInsets(1, 2, 3, 4));
  // A view that has its own say about previews and answers none.
  struct Bare : UIView, ContextMenuPreviewView {
    void setInContextMenu(bool) override {}
    std::optional<UIEdgeInsets> previewMargins() const override { return std::nullopt; }
  };
  struct BareCell : Object, ContainerCell {
    Ref<UIView> embeddedView() const override { return view; }
    UIEdgeInsets previewInsets() const override { return {1, 2, 3, 4}; }
    Ref<UIView> view = make<Bare>();
  };
  // The none of the view is passed on, although the cell has insets to offer.
  EXPECT_FALSE(make<BareCell>()->previewMargins());
}

}
}
