/*
 * Puts InformationView into a window and checks it as a user meets it: taps run actions, long text
 * can be scrolled, and sizes and positions come out as exact numbers. Labels and buttons are
 * filled by apply, laid out by the window or by layoutIfNeeded, and then tapped or measured. Tests
 * change the device and the text size without putting them back, and rely on resetSystem at the
 * start of the next one.
 */
#include "CorvinaStoreUI/Pages/InformationView.h"

#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Containers.h"
#include "AppFamily/MercatorKit/Actions/DialogActions.h"
#include "AppFamily/MercatorKit/Presenters/ErrorPresenter.h"
#include "CorvinaStoreUI/Testing.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Foundation/Any.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIContentSizeCategory.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIImageView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Style = InformationView::Style;

// The title may be missing, which the height test needs. ClosureAction hands its closure an Any,
// which is dropped here so that tests can pass plain blocks.
Ref<ClosureAction> action(
    std::optional<std::string> title, Block perform = [] {}) {
  return make<ClosureAction>(std::move(title), [perform = std::move(perform)](const Any&) { perform(); });
}

struct InformationViewTest : testing::Test {
  InformationViewTest() {
    resetSystem();
    window->makeKeyAndVisible();
  }
  ~InformationViewTest() override { window->setHidden(true); }

  void show(const Ref<InformationView>& information) {  // as pages do
    window->setRootViewController(make<OverlayViewController>(make<VerticallyCenteredView>(information)));
    window->layoutIfNeeded();
  }

  Ref<UIWindow> window = make<UIWindow>();
};

TEST_F(InformationViewTest, runsTheActionOfATappedButton) {
  const auto information = make<InformationView>(Style::error);
  std::vector<std::string> performed;
  // Replaces the contents from inside the tap, so the button and its action are taken away while
  // that action is still running.
  const auto replaceAll = [&] {
    performed.push_back("first");
    information->apply("Done", "", std::nullopt, std::nullopt);
  };
  information->apply("Nothing Here", "",
                     {{action("First", replaceAll), action("Second", [&] { performed.push_back("second"); })}},
                     "magnifyingglass");
  show(information);
  EXPECT_EQ(UIAccessibility::posted().back().text, "Nothing Here");
  // A copy, not a reference: apply empties the view's own list, and the removed buttons are still
  // needed for the checks below.
  const auto buttons = information->actionButtons();
  EXPECT_EQ(buttons[0]->titleLabel()->textColor()->resolvedColor(window->traitCollection()),
            window->tintColor()->resolvedColor(window->traitCollection()));
  const auto below = CGPoint{buttons[1]->bounds().midX(), buttons[1]->bounds().maxY() + 7};
  InputDispatcher::shared().tap(buttons[1].get(), below);  // fingers may miss a little
  InputDispatcher::shared().tap(buttons[0].get());
  EXPECT_THAT(performed, testing::ElementsAre("second", "first"));
  EXPECT_TRUE(information->actionButtons().empty());
  EXPECT_FALSE(buttons[0]->superview());
  // A removed button that still sends its event must run nothing, so the count stays at 2.
  buttons[1]->sendActions(UIControl::Event::touchUpInside);
  EXPECT_EQ(performed.size(), 2);
}

TEST_F(InformationViewTest, canBeScrolledWhereTheTextIsTooLarge) {
  const auto information = make<InformationView>(Style::error);
  std::string longText;
  // 60 sentences of 38 characters make 2280, more than the window can show, so the button below
  // them starts out of sight.
  for (int i = 0; i < 60; i++) longText += "One more reason why there is nothing. ";
  int taps = 0;
  information->apply("Title", longText, {{action("First", [&] { taps++; })}}, std::nullopt);
  show(information);
  const auto button = information->actionButtons()[0];
  // With a null view, convertTo gives window coordinates. Just the top left corner of the button
  // is tested.
  const auto isSeen = [&] { return window->bounds().contains(button->convertTo(button->bounds(), nullptr).origin); };
  EXPECT_FALSE(isSeen());
  InputDispatcher::shared().drag(window.get(), {200, 700}, {200, 50});
  RunLoop::main().run(2);
  EXPECT_TRUE(isSeen());
  InputDispatcher::shared().tap(button.get());
  EXPECT_EQ(taps, 1);
}

TEST_F(InformationViewTest, tellsItsHeightWithoutAView) {
  const auto height = [](const InformationView::Actions& actions, bool showImage = false, CGFloat width = 390) {
    return InformationView::height(width, "Title", "Subtitle", actions, Style::default_, showImage);
  };
  const auto plain = height(std::nullopt);
  EXPECT_EQ(height(std::nullopt, true), plain + 68);
  // A list that is present but empty takes 30 more than no list at all, and so does one whose
  // single action has no title.
  EXPECT_EQ(height(InformationView::Actions(std::in_place)), plain + 30);
  EXPECT_EQ(height({{action(std::nullopt)}}), plain + 30);
  // What one button adds beyond the 30 that the list itself costs. Three buttons then take 30 + 3
  // * button + 40, which leaves 20 for each of the two gaps between them.
  const auto button = height({{action("One")}}) - plain - 30;
  EXPECT_GT(button, 10);
  EXPECT_NEAR(height({{action("One"), action("Two"), action("Three")}}), plain + 30 + 3 * button + 40, 2);
  EXPECT_GE(height(std::nullopt, false, 0), 65);  // before the first layout

  UIContentSizeCategoryPreference::system().setPreferredContentSizeCategory(
      UIContentSizeCategory::extraExtraExtraLarge);
  // Both heights are measured again at the larger size, so the growth of title and subtitle
  // cancels out and the button's alone is compared.
  EXPECT_GT(height({{action("One")}}) - height(std::nullopt) - 30, button);
}

TEST_F(InformationViewTest, standsInAColumnInTheMiddle) {
  const auto information = make<InformationView>(CGRect(1, 2, 3, 4));
  EXPECT_EQ(information->frame(), CGRect());
  const std::string longText = "A subtitle that takes more than one line on any phone that people carry about.";
  information->apply("Title", longText, std::nullopt, std::nullopt);
  information->setFrame({0, 0, 300, 500});
  information->layoutIfNeeded();
  EXPECT_EQ(information->titleLabel()->frame().minY(), 30);
  // 300 - 220 leaves 40 on each side, with the middle at 150.
  EXPECT_EQ(information->subtitleLabel()->frame().width(), 220);
  EXPECT_EQ(information->subtitleLabel()->frame().midX(), 150);

  Device::mac().becomeCurrent();
  for (const auto style : {Style::default_, Style::error}) {
    const auto onMac = make<InformationView>(style);
    onMac->apply("Title", longText, std::nullopt, "magnifyingglass");
    onMac->setFrame({0, 0, 1000, 500});
    onMac->layoutIfNeeded();
    // The image is centred at (1000 - 63) / 2 = 468.5 and ends at 30 + 63 = 93. The title follows
    // 20 below it in the error style, at 113, and 5 below it in the default one, at 98.
    EXPECT_EQ(onMac->imageView()->frame(), CGRect(468.5, 30, 63, 63));
    EXPECT_EQ(onMac->titleLabel()->frame().minY(), style == Style::error ? 113 : 98);
    EXPECT_LE(onMac->subtitleLabel()->frame().width(), style == Style::error ? 440 : 450);
  }
}

TEST_F(InformationViewTest, fillsAnEmptyPageInEachForm) {
  const auto showPage = [](const Ref<UIWindow>& shown) {
    const auto coordinator = make<InformationViewCoordinator>(
        "No Downloaded Episodes", "Episodes that you download can be played without a connection.");
    coordinator->setSystemImageName("cloud.and.arrow.down");
    coordinator->setActions({{action("Browse Shows"), action("Show All Episodes of Your Library")}});
    const auto information = make<InformationView>(Style::error);
    information->apply(*coordinator);
    shown->setRootViewController(make<OverlayViewController>(make<VerticallyCenteredView>(information)));
  };
  showInEachForm("information", showPage, [](const Ref<UIWindow>& shown, const std::string& form) {
    SCOPED_TRACE(form);
    EXPECT_THAT(cutTexts(*shown), testing::IsEmpty());
  });
}

}
}
