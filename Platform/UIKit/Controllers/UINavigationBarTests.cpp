/*
 * Checks how a navigation bar places, drops and shows its parts, in a phone window of 390 by 844
 * points and without a navigation controller. The fixture puts a bar with large titles switched on
 * into that window. A test hands items to the bar, calls layOut(), which sizes the bar and turns
 * the run loop, and then reads frames, texts or hit tests.
 */
#include "Platform/UIKit/Controllers/UINavigationBar.h"

#include <gmock/gmock.h>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controllers/UINavigationBarTitleView.h"
#include "Platform/UIKit/Controllers/UINavigationItem.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UITouch.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
using Items = std::vector<Ref<UIBarButtonItem>>;

class UINavigationBarTest : public testing::Test {
 protected:
  UINavigationBarTest() {
    resetUIKit();
    window->resize({390, 844}, {.userInterfaceIdiom = UIUserInterfaceIdiom::phone,
                                .userInterfaceStyle = UIUserInterfaceStyle::light,
                                .layoutDirection = UIUserInterfaceLayoutDirection::leftToRight,
                                .displayScale = 2});
    window->setBackgroundColor(UIColor::systemBackground());
    window->addSubview(bar);
    window->makeKeyAndVisible();
    bar->setPrefersLargeTitles(true);
  }
  ~UINavigationBarTest() override {
    bar->removeFromSuperview();
    resetUIKit();
  }

  void layOut() {
    // Does what the owner of a bar has to do: asks for the fitting size, sets the frame below 47
    // points left for the status bar, and lets pending work run in one turn of the loop.
    auto size = bar->sizeThatFits(window->bounds().size);
    bar->setFrame({{0, 47}, size});
    RunLoop::main().turn();
  }
  Ref<UIWindow> window = make<UIWindow>();
  Ref<UINavigationBar> bar = make<UINavigationBar>();
  Ref<UINavigationItem> library = make<UINavigationItem>(), shows = make<UINavigationItem>();
};

TEST_F(UINavigationBarTest, centresTheTitleBetweenTheItems) {
  auto spacer = make<UIView>(CGRect(0, 0, 0, 1)), custom = make<UIView>(CGRect(0, 0, 100, 30)),
       filter = make<UIView>(CGRect(0, 0, 30, 30));
  library->setTitle("Library");
  library->setLargeTitleDisplayMode(UILargeTitleDisplayMode::never);
  library->setRightBarButtonItems({make<UIBarButtonItem>(spacer), make<UIBarButtonItem>(custom)});
  bar->setItems({library}, false);
  bar->setAccessoryViews({filter});
  layOut();
  // Counted from the right edge: a margin of 16, the empty spacer, a gap of 8, then the 100 wide
  // view, so it starts at 266. The first item in the list is the outermost. A height of 30 in a
  // row of 44 leaves 7 above.
  EXPECT_EQ(custom->convertTo(custom->bounds(), bar.get()), CGRect(390 - 16 - 8 - 100, 7, 100, 30));
  EXPECT_EQ(filter->convertTo(filter->bounds(), bar.get()), CGRect(390 - 16 - 8 - 100 - 8 - 30, 7, 30, 30));

  auto title = make<UIView>(CGRect(0, 0, 200, 20));
  library->setTitleView(title);
  layOut();
  // Centred, the title would span 95 to 295 and run into the filter at 228, so it moves left and
  // ends 8 before it, at 220. Without the items it returns to (390 - 200) / 2 = 95.
  EXPECT_EQ(title->frame(), CGRect(390 - 16 - 8 - 100 - 8 - 30 - 8 - 200, 12, 200, 20)) << "gives way to the items";
  library->setRightBarButtonItems({});
  bar->setAccessoryViews({});
  layOut();
  EXPECT_EQ(title->frame(), CGRect(95, 12, 200, 20));
  EXPECT_EQ(custom->superview(), nullptr);
}

TEST_F(UINavigationBarTest, leavesOutTheInnermostButtonsWhereItIsNarrow) {
  Items buttons;
  for (int count = 0; count < 10; ++count) buttons.push_back(make<UIBarButtonItem>(make<UIView>(CGRect(0, 0, 40, 30))));
  shows->setRightBarButtonItems(buttons);
  bar->setItems({library, shows}, false);
  // With buttons of 40, gaps of 8 and a margin of 16, seven take 328 of the 374 points at width
  // 390, while eight would need 376 even without a back button. The second 390 checks that buttons
  // also go again after a wide layout. At 60 one button stays.
  for (const auto& [width, count] : {std::pair(390, 7), {844, 10}, {390, 7}, {60, 1}}) {
    SCOPED_TRACE(width);
    window->resize({CGFloat(width), 844}, window->traitCollection());
    layOut();
    const auto back = bar->backButton();
    const auto place = back->convertTo(back->bounds(), bar.get());
    EXPECT_EQ(place.minX(), 16);
    for (int index = 0; index < 10; ++index) {
      const auto view = buttons[index]->view();
      EXPECT_EQ(bool(view), index < count) << index;
      // Margins of 16 on both sides and a button of 40 already make 72, so at 60 no gap can be
      // kept.
      if (!view || width == 60) continue;
      EXPECT_GE(view->convertTo(view->bounds(), bar.get()).minX(), place.maxX() + 8);
    }
  }
}

TEST_F(UINavigationBarTest, theWordBesideTheArrowGoesBeforeATitleIsCut) {
  library->setTitle("Browse");
  library->setLargeTitleDisplayMode(UILargeTitleDisplayMode::never);
  shows->setTitle("Small Hours Atlas");
  bar->setItems({library, shows}, false);
  // The last width repeats the first, since the word has to come back once there is room again.
  for (const auto& [width, word] : {std::pair(70, "Browse"), {140, ""}, {70, "Browse"}}) {
    SCOPED_TRACE(width);
    shows->setRightBarButtonItems({make<UIBarButtonItem>(make<UIView>(CGRect(0, 0, width, 28)))});
    layOut();
    EXPECT_EQ(bar->backButton()->title(UIControl::State::normal).value_or(""), word);
    EXPECT_THAT(cutTexts(*bar), testing::IsEmpty());
  }
}

class WideTitle : public UINavigationBarTitleView {
 public:
  void contentDidChange() override { ++changes; }
  int changes = 0;
};

TEST_F(UINavigationBarTest, lendsItsBackButtonToAWideTitleView) {
  auto title = make<WideTitle>();
  library->setTitle("Library");
  shows->setTitleView(title);
  bar->setItems({library, shows}, false);
  layOut();
  EXPECT_EQ(title->frame(), CGRect(0, 0, 390, 44));
  ASSERT_TRUE(title->backButtonRect());
  EXPECT_EQ(title->backButtonRect()->minX(), 16);
  EXPECT_EQ(title->changes, 1);
  auto at = CGPoint{20, 22};
  EXPECT_EQ(bar->hitTest(at, nullptr), bar->backButton());
  title->setBackButtonAlpha(0);
  // A back button made invisible by the title view mustn't catch touches either, so the point goes
  // to the title view.
  EXPECT_EQ(bar->hitTest(at, nullptr), title);
  library->setTitle("All");
  layOut();
  EXPECT_EQ(title->changes, 2);
  EXPECT_EQ(bar->hitTest(at, nullptr), title) << "the new look keeps the alpha";

  title->setBackButtonAlpha(1);
  InputDispatcher::shared().tap(bar->backButton().get());
  EXPECT_EQ(bar->topItem(), library);
  layOut();
  EXPECT_EQ(title->backButtonRect(), std::nullopt);
}

TEST_F(UINavigationBarTest, showsLargeTitlesAsTheItemsSay) {
  using enum UILargeTitleDisplayMode;
  struct Case {
    std::vector<UILargeTitleDisplayMode> modes;
    bool isLarge;
  };
  // The last mode belongs to the item on top. Automatic takes over the nearest decided mode below
  // it, so never, always, automatic ends up large; with nothing below, it is large as the bar
  // prefers. A decided mode on top wins over those below.
  for (auto& [modes, isLarge] : std::vector<Case>{{{automatic}, true},
                                                  {{never, automatic}, false},
                                                  {{never, always, automatic}, true},
                                                  {{always, never}, false}}) {
    std::vector<Ref<UINavigationItem>> items;
    for (auto mode : modes) {
      items.push_back(make<UINavigationItem>());
      items.back()->setLargeTitleDisplayMode(mode);
      items.back()->setTitle("Library");
    }
    bar->setItems(items, false);
    EXPECT_EQ(bar->fullHeight(), isLarge ? 96 : 44) << testing::PrintToString(modes.size());
    layOut();
    EXPECT_THAT(cutTexts(*bar), testing::IsEmpty());
  }
}

TEST_F(UINavigationBarTest, isLowWherePagesAre) {
  library->setTitle("Library");
  library->setRightBarButtonItems({make<UIBarButtonItem>("Edit")});
  bar->setItems({library}, false);
  layOut();
  auto turned = window->traitCollection();
  turned.verticalSizeClass = UIUserInterfaceSizeClass::compact;
  // Both sets of traits are copied before the first pass, so the second pass gets the ones from
  // before the turn and the bar must grow from 32 back to 96.
  for (const auto& [traits, height] : {std::pair(turned, 32), {window->traitCollection(), 96}}) {
    window->resize({844, 390}, traits);
    layOut();
    EXPECT_EQ(bar->bounds().height(), height);
    EXPECT_THAT(cutTexts(*bar), testing::IsEmpty());
    const auto edit = library->rightBarButtonItem()->view();
    EXPECT_EQ(edit->convertTo(edit->bounds(), bar.get()).midY(), height == 32 ? 16 : 22);
  }
}

TEST_F(UINavigationBarTest, coversTheStatusBarForFingersToo) {
  const auto row = make<UIView>(window->bounds());
  window->insertSubviewAt(row, 0);
  library->setLargeTitleDisplayMode(UILargeTitleDisplayMode::never);
  bar->setItems({library}, false);
  layOut();
  UIEvent event;
  // The point lies at y 20, above the bar's frame that starts at 47. At rest a touch there reaches
  // the row; once the page is scrolled by 50 the bar takes it.
  const auto hit = [&] { return window->hitTest({100, 20}, &event); };
  EXPECT_EQ(hit(), row);
  bar->setScrolledDistance(50);
  RunLoop::main().turn();
  EXPECT_EQ(hit(), bar);
}
}

}
