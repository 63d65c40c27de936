/*
 * Checks both grid specs at the limits of their width ranges and compares column widths with
 * hand-worked values. The last test follows a controller's page traits through a resize, to tell
 * live answers from kept ones. The fixture fixes the display scale, as column widths are rounded
 * to its pixels.
 */
#include "CorvinaStoreUI/Primitives/GridSpec.h"

#include <gmock/gmock.h>

#include <limits>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "CorvinaStoreUI/Primitives/PageTraitEnvironment.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Type = GridSpecType;
constexpr auto vertical = ModelViewLayoutAxis::vertical, horizontal = ModelViewLayoutAxis::horizontal;
UITraitCollection phone() { return {.userInterfaceIdiom = UIUserInterfaceIdiom::phone}; }
UITraitCollection tablet() {
  return {.userInterfaceIdiom = UIUserInterfaceIdiom::pad, .horizontalSizeClass = UIUserInterfaceSizeClass::regular};
}

struct GridSpecTest : testing::Test {
  GridSpecTest() {
    resetSystem();
    Device{.scale = 3}.becomeCurrent();
  }
  // Keeps the device chosen here from reaching later tests.
  ~GridSpecTest() override { resetSystem(); }
  StandardGridSpec standard;
  MacGridSpec mac;
};

TEST_F(GridSpecTest, columnsAndMarginsGoByTheWidthOfThePage) {
  struct Case {
    CGFloat width, margin;
    int columns, narrowColumns;
  };
  // Mostly the first width of each range, with 374.5 just below a limit. The negative width falls
  // into the first range, and infinity takes the entry for no width.
  for (const auto& [width, margin, columns, narrowColumns] :
       {Case{-5, 16, 2, 3}, Case{374.5, 16, 2, 3}, Case{375, 20, 2, 3}, Case{461, 34, 3, 4}, Case{737, 34, 4, 5},
        Case{835, 52, 5, 6}, Case{1025, 52, 6, 8}, Case{std::numeric_limits<CGFloat>::infinity(), 34, 5, 8}}) {
    SCOPED_TRACE(width);
    EXPECT_EQ(standard.basePageMargin({width, 800}), margin);
    EXPECT_EQ(standard.lockupGridColumnCount({width, 800}, Type::gridB), columns);
    EXPECT_EQ(standard.lockupGridColumnCount({width, 800}, Type::gridC), narrowColumns);
  }
}

TEST_F(GridSpecTest, columnsFillThePage) {
  // (390 - 2 × 20 - 20) / 2. The vertical axis matters: the gutter of 10 for horizontal shelves
  // would give 170.
  EXPECT_EQ(standard.pageColumnWidth({390, 844}, phone(), vertical, Type::gridB), 165);
  EXPECT_EQ(standard.pageColumnWidth({390, 844}, phone(), vertical, Type::storeContent), 350);
  EXPECT_EQ(standard.pageColumnWidth({768, 1024}, tablet(), vertical, Type::storeContent), 340);
  // Two units of 176 and a margin of 22. The landscape page below has units of 160 and a margin of
  // 24.
  EXPECT_EQ(standard.pageColumnWidth({834, 1112}, tablet(), vertical, Type::storeContent), 374);
  EXPECT_EQ(standard.pageColumnWidth({1366, 1024}, tablet(), vertical, Type::storeContent), 344);
  // The margins of 16 alone exceed the page, so the negative rest must become 0 here and in the
  // next line.
  EXPECT_EQ(standard.pageColumnWidth({20, 800}, phone(), vertical, Type::storeContent), 0);
  EXPECT_EQ(standard.pageColumnWidth({20, 800}, phone(), vertical, Type::gridB), 0);
  // 1.33 columns have a third of a gutter: (390 - 40 - 10 / 3) / 1.33 is about 260.6, or 260.3 in
  // whole pixels, just over 260.
  EXPECT_GT(standard.pageColumnWidth({390, 844}, phone(), horizontal, Type::gridD), 390 / 1.5);  // the next one shows
  // Margins of 180 leave 1640; less four gutters of 20, that is 1560 for five columns.
  EXPECT_EQ(mac.pageColumnWidth({2000, 1000}, {}, vertical, Type::gridC), 312);
  // Two columns share 1000 - 2 × 40 - 20 = 900.
  EXPECT_EQ(mac.pageColumnWidth({1000, 800}, {}, vertical, Type::gridA), 450);
  EXPECT_EQ(mac.lockupGridColumnCount({999.5, 800}, Type::gridB), 2);
  EXPECT_EQ(mac.lockupGridColumnCount({1000, 800}, Type::gridB), 3);
  EXPECT_EQ(mac.lockupGridColumnCount({1320, 800}, Type::gridH), 10);

  const LogCapture log;
  // gridA has no margin in the standard spec, so it logs an error and still answers with that of
  // store content, 10 on a phone of this width.
  EXPECT_EQ(standard.pageColumnMargin({390, 844}, phone(), vertical, Type::gridA), 10);
  ASSERT_EQ(log.lines().size(), 1u);
  EXPECT_EQ(log.lines()[0].message, "Grid gridA is not used on iOS. This is a programming error.");
}

TEST_F(GridSpecTest, controllersMeasureThemselvesAndSnapshotsStay) {
  Device::tablet().becomeCurrent();
  const auto window = make<UIWindow>();
  const auto controller = make<UIViewController>();
  window->setRootViewController(controller);
  window->makeKeyAndVisible();
  controller->view()->setFrame({0, 0, 768, 1024});

  const auto page = pageTraits(controller);
  EXPECT_EQ(page->pageMarginInsets().left, 34);
  EXPECT_EQ(page->featuredPageColumnMargin(), 30);
  EXPECT_EQ(page->featuredPageCardLayoutMargins().left, 17);
  // Taken at a width of 768, so it must still report four columns when the view has shrunk to 390,
  // where a fresh count would be two.
  const auto snapshot = page->snapshotPageTraitEnvironment();
  // Counts columns for the coming width of 1024, which gives five, before the view has that size.
  const auto next = page->transitionPageTraitEnvironment({1024, 768});
  controller->view()->setFrame({0, 0, 390, 1024});
  // The page itself reads the view's present width, now 390.
  EXPECT_EQ(page->pageMarginInsets().left, 20);
  EXPECT_EQ(snapshot->lockupGridColumnCount(Type::gridB), 4);
  EXPECT_EQ(next->lockupGridColumnCount(Type::gridB), 5);
  EXPECT_EQ(next->pageMarginInsets().left, 34);  // those of before
  EXPECT_EQ(presentedArticleWidth(*controller), 390);  // never wider than the window
  window->setHidden(true);
}

}
}
