/*
 * Checks the distances, backgrounds, headers, row lines, column widths and paging that the
 * provider gives to shelves. Some tests ask it directly for the layout of a section and compare
 * the numbers; others look at the cells and supplementary views that the page really shows. In
 * both cases the shelves have to be shown first, because a section depends on its neighbours. A
 * test for a particular device makes that device current before it creates the page.
 */
#include "CorvinaStoreUI/Shelves/ShelvesViewProvider.h"

#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/KestrelUI/Automation.h"
#include "CorvinaStoreUI/Cells/IsDisplayingCell.h"
#include "CorvinaStoreUI/Cells/ShelvesViewVellumHelperCell.h"
#include "CorvinaStoreUI/Shelves/ShelfPageControl.h"
#include "CorvinaStoreUI/Shelves/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "CorvinaStoreUI/Text/Dimension.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Testing.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Background = ModernShelf::Background;
using ItemKind = ModernShelf::ItemKind;
using ItemPresentation = ModernShelf::ItemPresentation;
using Orientation = ItemPresentation::Orientation;

// The system is reset before each test, so a device that one test made current doesn't carry over
// to the next.
struct ShelvesViewProviderTest : testing::Test {
  ShelvesViewProviderTest() { resetSystem(); }
  static ModernShelf shelf(const std::string& identifier, ItemPresentation presentation, bool hasHeader = true) {
    auto shelf = testShelf(identifier, 12, presentation);
    if (hasHeader) shelf.header = Header{.title = identifier};
    return shelf;
  }
  // Calls layout() with the size and traits of the page, as the collection view would. The index
  // is that of a shelf already shown.
  static NSCollectionLayoutSection section(ShelvesTestPage& page, int index) {
    return page.provider->layout(
        page.collection->converter().section(index),
        {.container = {page.view->bounds().size}, .traitCollection = page.view->traitCollection()});
  }
};

TEST_F(ShelvesViewProviderTest, aShelfKnowsItsNeighbours) {
  const ItemPresentation plain{.itemKind = ItemKind::brick, .orientation = Orientation::horizontal};
  auto coloured = plain, gradient = plain;
  coloured.background = Background{Background::Kind::secondary};
  gradient.background = Background{Background::Kind::featuredGradient};
  ShelvesTestPage page;
  // The order gives each shelf another pair of neighbours: an untitled one, a titled one, a change
  // of colour, and the same colour without a title.
  page.show({shelf("first", plain, false), shelf("same", plain, false), shelf("titled", plain),
             shelf("coloured", coloured), shelf("last", coloured, false)});
  const auto bottom = [&](int index) { return section(page, index).contentInsets.bottom; };
  // The first shelf has neither a title nor a shelf before it, so it gets the row spacing at the
  // top. The third has both and gets 0.
  EXPECT_EQ(section(page, 0).contentInsets.top, 20);
  EXPECT_EQ(bottom(0), 20);  // as between rows
  EXPECT_EQ(bottom(1), 32);  // a title follows
  EXPECT_EQ(section(page, 2).contentInsets.top, 0);
  EXPECT_EQ(bottom(4), 20);

  const auto headerKind = [&](int index) { return section(page, index).boundarySupplementaryItems.at(0).elementKind; };
  EXPECT_THAT(headerKind(2), testing::StartsWith("ShelfHeader.false.marginToMargin."));
  // The empty separator options for a change of background end up as none in the element kind.
  EXPECT_THAT(headerKind(3), testing::StartsWith("ShelfHeader.false.none."));  // the colour changes there
  EXPECT_TRUE(section(page, 4).boundarySupplementaryItems.empty());
  // The fourth shelf is neither first nor last, so its colour goes only one point below its
  // section. The fifth is the last and continues for 1000. Sideways both cover the margin of 20.
  EXPECT_EQ(section(page, 3).decorationItems.at(0).contentInsets, NSDirectionalEdgeInsets(0, -20, -1, -20));
  EXPECT_EQ(section(page, 4).decorationItems.at(0).contentInsets, NSDirectionalEdgeInsets(0, -20, -1000, -20));

  // Alone on the page, this shelf is first and last at once, yet a gradient isn't extended.
  page.show({shelf("only", gradient)});
  EXPECT_EQ(section(page, 0).decorationItems.at(0).contentInsets, NSDirectionalEdgeInsets(0, -20, -1, -20));
}

TEST_F(ShelvesViewProviderTest, whatAPinnedTitleLiesOnCoversTheWholePage) {
  ShelvesTestPage page;
  for (const auto& presentation :
       {ItemPresentation{.itemKind = ItemKind::linkList}, ItemPresentation{.itemKind = ItemKind::brick},
        ItemPresentation{.itemKind = ItemKind::brick, .orientation = Orientation::horizontal}}) {
    page.show({shelf("titled", presentation)});
    const auto kind = section(page, 0).boundarySupplementaryItems.at(0).elementKind;
    const auto header = as<ModernTitleHeaderView>(page.view->supplementaryView(kind, {0, 0}));
    ASSERT_TRUE(header);
    // The header has to be as wide as the view while its title still begins at the margin of 20.
    // Otherwise the cells would show beside a pinned title as they pass under it.
    EXPECT_EQ(header->frame().width(), page.view->bounds().width());
    EXPECT_EQ(header->accessibilityTitleLabel()->convertTo(CGPoint(), page.view.get()).x, 20);
  }
}

TEST_F(ShelvesViewProviderTest, linesBetweenRowsBeginAtThePagesMargin) {
  for (const auto& [size, margin] : {std::pair(CGSize{390, 844}, 20.0), {CGSize{844, 390}, 47 + 34.0}}) {
    auto device = Device::phone();
    device.size = size;
    device.becomeCurrent();
    ShelvesTestPage page;
    page.show({testShelf("rows", 3, {.itemKind = ItemKind::episodeSingleShow})});
    // The second row is examined because the first has a rule of its own for the line above it.
    // The trailing inset of 0 shows that on narrow pages the line runs to the edge.
    const auto lines = page.view->cellForItem({1, 0})->layoutAttributes().separators;
    ASSERT_TRUE(lines);
    EXPECT_EQ(lines->topSeparatorInsets, NSDirectionalEdgeInsets(0, margin, 0, 0));
  }
}

TEST_F(ShelvesViewProviderTest, theLastShelfIsTheLastOnTheMacToo) {  // where an empty section follows
  Device::mac().becomeCurrent();
  ShelvesTestPage page;
  page.show({shelf("rows", {.itemKind = ItemKind::episode, .background = Background{Background::Kind::secondary}})});
  // The point of the test is the section that follows, so it must exist. Without it the shelf
  // would be the last anyway and the checks below would prove nothing.
  ASSERT_TRUE(page.collection->converter().section(1));
  EXPECT_EQ(section(page, 0).decorationItems.at(0).contentInsets.bottom, -1000);
  EXPECT_EQ(section(page, 0).contentInsets.bottom, Dimension::bodySpacing20().value(page.view->traitCollection()));
}

// At a scale of 1.25 a pixel is 0.8 points, so column widths seldom fall on whole pixels. Each
// column loses less than 0.8 by rounding down, but four could together end almost 3.2 points short
// if the gaps didn't take up the loss.
TEST_F(ShelvesViewProviderTest, theLastColumnEndsWhereThePageDoesAtAnyScale) {
  for (const CGFloat width : {981, 983, 985}) {
    auto device = Device::mac();
    device.size.width = width;
    device.scale = 1.25;
    device.becomeCurrent();
    ShelvesTestPage page;
    page.show({testShelf("columns", 9, {.itemKind = ItemKind::largeLockup, .orientation = Orientation::horizontal})});
    const auto pageSize = PageSize::of(*page.view);
    const auto pixel = 1 / device.scale, end = pageSize.width - pageSize.margins();
    CGFloat last = 0;
    for (const auto& path : page.view->indexPathsForVisibleItems()) {
      const auto cell = page.view->cellForItem(path);
      const auto right = cell->convertTo(CGPoint(cell->bounds().width(), 0), page.view.get()).x;
      // Columns that reach beyond the page are visible too and are left out here. What remains is
      // the right edge of the last whole column, which may be off by a pixel at most.
      if (right <= end + pixel) last = std::max(last, right);
    }
    EXPECT_NEAR(last, end, pixel) << width;
  }
}

TEST_F(ShelvesViewProviderTest, declarativeCellsKnowTheirSizeAndThatTheyAreSeen) {
  ShelvesTestPage page;
  page.show({testShelf("round", 30, {.itemKind = ItemKind::circleLockup, .orientation = Orientation::horizontal})});
  const auto cell = as<ShelvesViewVellumHelperCell>(page.view->cellForItem(IndexPath(0, 0)));
  ASSERT_TRUE(cell);
  EXPECT_EQ(cell->configurationState().value<CGSize>(ShelvesViewVellumHelperCell::cellSizeKey), cell->bounds().size);
  EXPECT_TRUE(cell->traitCollection().value<IsDisplayingCellTrait>());
  // Without animation and with a forced layout pass, the first cell is gone at once and the test
  // needn't wait.
  page.view->scrollToItem(IndexPath(29, 0), UICollectionView::ScrollPosition::left, false);
  page.window->layoutIfNeeded();
  // Neither may hold any longer: the cell has no index path, and its trait no longer says that it
  // is displayed.
  EXPECT_FALSE(page.view->indexPath(*cell) || cell->traitCollection().value<IsDisplayingCellTrait>());
}

TEST_F(ShelvesViewProviderTest, aShelfWithRowsHasAsManyAsItCanFill) {
  ShelvesTestPage page;
  // The height of the group is the height of all its rows, so it tells how many there are.
  const auto height = [&](int items) {
    page.show({testShelf("rows " + std::to_string(items), items,
                         {.itemKind = ItemKind::brick, .orientation = Orientation::horizontal, .rows = 3})});
    return section(page, 0).group.layoutSize.height.value;
  };
  // A single item can't fill more than one row, which gives the height of a row to reckon with.
  const auto row = height(1);
  EXPECT_GT(row, 0);
  // The page fits two of these columns, so 3 items leave a second row unfilled and 4 fill it. 40
  // items would fill twenty rows but are held to the three asked for, with a height of three rows
  // and two gaps of 20.
  for (const auto& [items, rows] : std::map<int, int>{{3, 1}, {4, 2}, {40, 3}})
    EXPECT_NEAR(height(items), rows * row + (rows - 1) * 20, 0.01) << items;
}

TEST_F(ShelvesViewProviderTest, turningToNarrowChangesTheKindsOfCells) {
  Device::tablet().becomeCurrent();
  ShelvesTestPage page;
  page.show({testShelf("show", 1, {.itemKind = ItemKind::showHeaderHorizontal})});
  const auto kind = [&] {
    return automationSemantics(*page.view->cellForItem(IndexPath(0, 0))).attributes.at(1).second;  // the item kind
  };
  const auto wide = kind();
  auto narrow = Device::tablet();
  narrow.size.width = 390;
  // The page stays the same and only its width changes, so the shelf must exchange the cell it
  // already shows.
  page.turn(narrow);
  EXPECT_EQ(page.view->traitCollection().horizontalSizeClass, UIUserInterfaceSizeClass::compact);
  EXPECT_NE(kind(), wide);
  EXPECT_EQ(page.view->layoutMargins().left, 20);
}

TEST_F(ShelvesViewProviderTest, pagesThroughAShelf) {
  Device::mac().becomeCurrent();
  for (const auto rightToLeft : {false, true}) {
    SCOPED_TRACE(rightToLeft);
    ShelvesTestPage page;
    if (rightToLeft) page.view->setSemanticContentAttribute(UIView::SemanticContentAttribute::forceRightToLeft);
    // The first shelf has several pages, the second fits whole, and the long list makes the page
    // high enough to scroll up and down.
    page.show({testShelf("wide", 17, {.itemKind = ItemKind::brick, .orientation = Orientation::horizontal}),
               testShelf("short", 2, {.itemKind = ItemKind::brick, .orientation = Orientation::horizontal}),
               testShelf("list", 30, {.itemKind = ItemKind::episode})});
    // Scrolling to an item could also move the page vertically to bring the shelf fully into view.
    // With the page 50 points down, each press can check that it doesn't.
    constexpr CGFloat partlyHidden = 50;
    page.scroll(partlyHidden);
    const auto controlOf = [&](NSInteger shelf) {
      return as<ShelfPageControl>(page.view->supplementaryView(ShelfPageControl::elementKind, {0, shelf}));
    };
    const auto control = controlOf(0), ofShort = controlOf(1);
    ASSERT_TRUE(control && ofShort);
    EXPECT_TRUE(ofShort->pageControls()->leftButton()->isHidden()) << "all of it is in sight";
    const auto& buttons = *control->pageControls();
    // Onward means towards higher items, which is left when the page runs from right to left. The
    // directions of the buttons themselves are always those on the screen.
    const auto onward = rightToLeft ? HorizontalScrollDirection::left : HorizontalScrollDirection::right;
    const auto back = rightToLeft ? HorizontalScrollDirection::right : HorizontalScrollDirection::left;
    // Presses a button as a user would and returns the lowest item of the first shelf still
    // visible. The pointer must be over the control before the tap, since the buttons appear only
    // then, and the second wait lets the scrolling finish.
    const auto press = [&](HorizontalScrollDirection direction) {
      const auto& button = direction == HorizontalScrollDirection::left ? buttons.leftButton() : buttons.rightButton();
      InputDispatcher::shared().pointerMoved(control->convertTo(CGPoint(200, 50), nullptr));
      RunLoop::main().run(1);  // the buttons appear
      InputDispatcher::shared().tap(button.get());
      RunLoop::main().run(1);
      page.window->layoutIfNeeded();
      // Higher than any index in the shelf, so that the first visible item replaces it.
      int first = 100;
      for (const auto& path : page.view->indexPathsForVisibleItems())
        if (path.section() == 0) first = std::min<int>(first, path.item());
      EXPECT_EQ(page.view->contentOffset().y, partlyHidden);
      return first;
    };
    EXPECT_THAT(buttons.availableScrollDirections(), testing::ElementsAre(onward));
    const auto fitting = PageSize{page.view->bounds().width()}.columnInfo(Grid::f).columns;
    // The page moves on by as many items as fit. If four fit, item 4 stands in front and item 3 is
    // the lowest one still visible.
    EXPECT_EQ(press(onward), fitting - 1);  // the one before still glides out under the margin
    EXPECT_THAT(buttons.availableScrollDirections(), testing::SizeIs(2));
    while (buttons.availableScrollDirections().contains(onward)) press(onward);
    // These loops end only when the direction is withdrawn, so they also test that the arrows are
    // updated during scrolling. The last of the 17 items and then the first must be reached.
    EXPECT_TRUE(page.view->cellForItem(IndexPath(16, 0)));
    while (buttons.availableScrollDirections().contains(back)) press(back);
    EXPECT_TRUE(page.view->cellForItem(IndexPath(0, 0)));
  }
}

TEST_F(ShelvesViewProviderTest, looksRightWithAnyBackground) {
  std::unique_ptr<ShelvesTestPage> page;
  const auto show = [&](const Ref<UIWindow>& window) {
    // The page is kept outside the function because the window is examined after it returns. The
    // old one is let go before the next is made.
    page.reset();
    page = std::make_unique<ShelvesTestPage>();
    window->setRootViewController(page->controller);
    const ItemPresentation lockups{.itemKind = ItemKind::largeLockup, .orientation = Orientation::horizontal};
    const ItemPresentation rows{.itemKind = ItemKind::episode};
    std::vector<ModernShelf> shelves;
    const auto add = [&](const std::string& name, ItemPresentation presentation, std::optional<Background> background) {
      presentation.background = background;
      shelves.push_back(shelf(name, presentation));
      // A shelf comes with 12 items. Nine are enough for one that scrolls sideways, and two rows
      // keep the others short.
      shelves.back().items.resize(presentation.orientation == Orientation::horizontal ? 9 : 2);
    };
    // In this order the titles go through all three distances: spacious above each coloured shelf,
    // extra spacious after one, which includes the gradient, and medium for the last, since a
    // gradient doesn't count as coloured.
    add("Secondary", lockups, Background{Background::Kind::secondary});
    add("Plain rows", rows, {});
    add("Faded", rows, Background{Background::Kind::hexColorFaded, HexColor{200, 40, 40, 255}});
    add("Gradient", lockups, Background{Background::Kind::featuredGradient});
    add("Plain", lockups, {});
    page->show(shelves);
  };
  showInEachForm("shelf backgrounds", show, [](const Ref<UIWindow>& window, const std::string& form) {
    // Looks for texts that don't fit in their place and names the form in which they were found.
    EXPECT_THAT(cutTexts(*window), testing::IsEmpty()) << form;
  });
}

}
}
