/*
 * Drives the coordinator with a real scroll view and navigation bar but a fake header cell and bar
 * button, which record what they are given. The fixture connects them and makes a coordinator,
 * which applies itself at once; scrollTo then moves the page and reports the scroll by hand. The
 * tests follow the handover from header to bar, pages too short to finish it, a header without
 * height and the overrides of internal builds.
 */
#include "CorvinaStoreUI/Shelves/ModernUberScrollCoordinator.h"

#include <gmock/gmock.h>

#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Models/Headers.h"
#include "CorvinaStoreUI/Controls/Bars/MXShadowlessNavigationBar.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/StyledHeaderButton.h"
#include "CorvinaStoreUI/Headers/UberCell.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controllers/UINavigationItem.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/UIScrollView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

struct Cell : Object, UberCell {
  void offsetChanged(UIScrollView&) override { offsetChanges++; }
  CGFloat fadeOut() const override { return fade; }
  void setFadeOut(CGFloat fadeOut) override { fade = fadeOut; }
  CGFloat uberHeight() const override { return height; }
  UberStyle uberStyle() const override { return style; }
  // A dark header goes with the light status bar and the white buttons expected near the top.
  UIUserInterfaceStyle interfaceStyle() const override { return UIUserInterfaceStyle::dark; }
  // The fade starts outside 0 to 1, so a value that was never set cannot pass for a result. With a
  // height of 400, the bar's range from 240 to 320 is 0.6 to 0.8 of the header.
  CGFloat fade = -1, height = 400;
  UberStyle style = UberStyle::standard;
  int offsetChanges = 0;
};

// Keeps only the blur and the look; the platter colour and the group name are ignored. The tint is
// that of the real UIView beneath.
struct Button : UIView, StyledHeaderButton {
  void setBlurEffect(Ref<UIVisualEffect> effect) override { blur = effect; }
  GlyphButtonStyle style() const override { return look; }
  void setStyle(GlyphButtonStyle style) override { look = style; }
  Ref<UIColor> platterFillColor() const override { return nullptr; }
  void setPlatterFillColor(Ref<UIColor>) override {}
  std::optional<std::string> vevGroupName() const override { return {}; }
  void setVevGroupName(std::optional<std::string>) override {}
  Ref<UIVisualEffect> blur;
  GlyphButtonStyle look = GlyphButtonStyle::default_;
};

struct ModernUberScrollCoordinatorTest : testing::Test {
  ModernUberScrollCoordinatorTest() {
    resetSystem();
    item->setRightBarButtonItem(make<UIBarButtonItem>(button));
    bar->pushItem(item, false);
    scrollView->setFrame({0, 0, 390, 800});
    scrollView->setContentSize({390, 3000});
    // The button, the item and the content size must be in place by now, since making the
    // coordinator already applies the configuration.
    coordinator = makeCoordinator();
  }
  ~ModernUberScrollCoordinatorTest() override { resetSystem(); }
  Ref<ModernUberScrollCoordinator> makeCoordinator() {
    // The coordinator holds cell and bar weakly, so the fixture's Refs keep them alive.
    return make<ModernUberScrollCoordinator>(cell, bar, scrollView,
                                             [this](UIStatusBarStyle style) { statusBar = style; });
  }
  void scrollTo(CGFloat offset) {
    scrollView->setContentOffset({0, offset});
    coordinator->scrollViewDidScroll(*scrollView);
  }

  Ref<Cell> cell = make<Cell>();
  Ref<Button> button = make<Button>();
  Ref<UINavigationItem> item = make<UINavigationItem>();
  Ref<MXShadowlessNavigationBar> bar = make<MXShadowlessNavigationBar>();
  Ref<UIScrollView> scrollView = make<UIScrollView>();
  // Starts at a value other than the one expected at the top, so lightContent there proves that
  // the handler was called.
  UIStatusBarStyle statusBar = UIStatusBarStyle::default_;
  Ref<ModernUberScrollCoordinator> coordinator;
};

TEST_F(ModernUberScrollCoordinatorTest, theBarTakesOverFromTheHeader) {
  EXPECT_EQ(bar->titleOpacity(), 0);  // at once, without any scrolling
  EXPECT_EQ(statusBar, UIStatusBarStyle::lightContent);
  EXPECT_EQ(button->look, GlyphButtonStyle::blurryBackground);
  EXPECT_TRUE(button->blur);
  EXPECT_EQ(button->tintColor(), UIColor::white());
  struct Case {
    CGFloat offset, bar, header;
    UIStatusBarStyle statusBar;
  };
  // Status bar and tint switch at 240, where the bar is still clear. At 280 it is halfway from 240
  // to 320, so its opacity is 40 / 80 = 0.5, while the header has not begun to fade.
  for (const auto& [offset, barOpacity, fadeOut, style] :
       {Case{239, 0, 0, UIStatusBarStyle::lightContent}, Case{240, 0, 0, UIStatusBarStyle::default_},
        Case{280, 0.5, 0, UIStatusBarStyle::default_}, Case{380, 1, 1, UIStatusBarStyle::default_}}) {
    SCOPED_TRACE(offset);
    scrollTo(offset);
    EXPECT_NEAR(bar->titleOpacity(), barOpacity, 1e-9);
    EXPECT_NEAR(item->manualScrollEdgeAppearanceProgress(), barOpacity, 1e-9);
    EXPECT_NEAR(cell->fade, fadeOut, 1e-9);
    EXPECT_EQ(statusBar, style);
    EXPECT_EQ(button->tintColor(), offset < 240 ? UIColor::white() : Theme::appTintColor()) << "on a light disc";
  }
  EXPECT_EQ(button->look, GlyphButtonStyle::filledBackground);
  EXPECT_FALSE(button->blur);

  coordinator->setActive(false);
  scrollTo(0);
  // An active coordinator would have brought this to 0 at the top.
  EXPECT_EQ(bar->titleOpacity(), 1);
  bar->pushItem(make<UINavigationItem>(), false);
  // Cleared by hand, so the 1 below can only come from the push.
  bar->setTitleOpacity(0);
  bar->pushItem(make<UINavigationItem>(), false);
  EXPECT_EQ(bar->titleOpacity(), 1);  // a new page shows its title
}

TEST_F(ModernUberScrollCoordinatorTest, aShortPageEndsWithACompleteBar) {
  constexpr CGFloat inTheMiddle = 260;  // of what lies between 240 and 320
  // The page can scroll no further than 260, where the bar alone would have reached 20 / 80 =
  // 0.25. At the very end it is completed instead, so that it does not rest half faded.
  scrollView->setContentSize({390, 800 + inTheMiddle});
  scrollTo(inTheMiddle);
  EXPECT_EQ(bar->titleOpacity(), 1);
  EXPECT_EQ(item->manualScrollEdgeAppearanceProgress(), 1);
  scrollTo(200);
  EXPECT_EQ(bar->titleOpacity(), 0);

  // The style is read on each scroll, so the same coordinator switches to another configuration.
  cell->style = UberStyle::episode;
  constexpr CGFloat beforeTheTitle = 220;  // the bar begins at 200, title and buttons at 240
  scrollView->setContentSize({390, 800 + beforeTheTitle});
  // Past the bar's start at 200 but short of the end at 220, so the buttons keep their first look.
  scrollTo(210);
  EXPECT_EQ(button->look, GlyphButtonStyle::blurryBackground);
  EXPECT_EQ(button->tintColor(), UIColor::white()) << "on a dark disc";
  scrollTo(beforeTheTitle);
  EXPECT_EQ(bar->titleOpacity(), 1);
  EXPECT_EQ(button->look, GlyphButtonStyle::filledBackground);
  EXPECT_EQ(button->tintColor(), Theme::appTintColor());
  EXPECT_EQ(cell->fade, 0) << "what is still seen of the header stays";
}

// A height of zero leaves no distance over which to fade, so the bar is complete and the header
// gone even at the top.
TEST_F(ModernUberScrollCoordinatorTest, aHeaderWithoutHeightIsGone) {
  cell->height = 0;
  scrollTo(0);
  EXPECT_EQ(bar->titleOpacity(), 1);
  EXPECT_EQ(cell->fade, 1);
}

TEST_F(ModernUberScrollCoordinatorTest, internalBuildsMayChangeIt) {
  // Stored before the build type changes, so the first coordinator shows that other builds ignore
  // the settings. The text in place of a number must not spoil the reading of the rest.
  NSUserDefaults::standard()->set("standardConfigBaseKey",
                                  {{"statusBarModeThresholdStart", 0.4}, {"tintColorStart", "no number"}});
  coordinator = makeCoordinator();
  scrollTo(80);
  EXPECT_EQ(bar->titleOpacity(), 0);
  MCRBuildTypeGetCurrent() = MCRBuildTypeInternal;
  // The earlier coordinator has kept its configuration, so a new one is needed. The page still
  // stands at 80, and the new coordinator applies itself there without another scroll.
  coordinator = makeCoordinator();
  EXPECT_NEAR(bar->titleOpacity(), 0.5, 1e-9);
  EXPECT_EQ(statusBar, UIStatusBarStyle::lightContent);
  EXPECT_EQ(UberScrollConfiguration::debugSetting(UberStyle::standard), "Standard Config Base Key");
}

}
}
