/*
 * Paints alerts, action sheets, sheets and popovers as they look over a small navigation screen,
 * on three devices and in several appearances. The fixture builds the window from the test
 * parameter, and the tests mostly hand controllers to `show`, which presents, lets the run loop
 * pass, paints and dismisses again. One parameter set gives eight pictures: two alerts, two action
 * sheets, and four of sheets and popovers. The device, the appearance and the given words together
 * name a picture.
 */
#include <gtest/gtest.h>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controllers/SKAccountPageViewController.h"
#include "Platform/UIKit/Controllers/SKComposeReviewViewController.h"
#include "Platform/UIKit/Controllers/UIActivityViewController.h"
#include "Platform/UIKit/Controllers/UIAlertController.h"
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controllers/UINavigationItem.h"
#include "Platform/UIKit/Controllers/UIPopoverPresentationController.h"
#include "Platform/UIKit/Controls/UITextField.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
struct Device {
  const char* name;
  UIUserInterfaceIdiom idiom;
  CGSize size;
};

class PresentationPictureTest : public testing::TestWithParam<std::tuple<Device, std::string>> {
 protected:
  PresentationPictureTest() {
    resetUIKit();
    auto& [device, appearance] = GetParam();
    // The appearance is looked up by name, so the strings in the instantiations below have to be
    // keys of this table.
    auto traits = appearancesToPaint().at(appearance);
    traits.userInterfaceIdiom = device.idiom;
    bool isPhone = device.idiom == UIUserInterfaceIdiom::phone;
    // The size class follows from the idiom, not from the width, so tablet and mac both count as
    // regular.
    traits.horizontalSizeClass = isPhone ? UIUserInterfaceSizeClass::compact : UIUserInterfaceSizeClass::regular;
    window->resize(device.size, traits);
    if (isPhone) window->setSafeAreaInsets({47, 0, 34, 0});
    page->setTitle("Episodes");
    page->view()->setBackgroundColor(UIColor::systemBackground());
    page->navigationItem()->setRightBarButtonItem(more);
    stack->setViewControllers({page});
    window->setRootViewController(stack);
    window->makeKeyAndVisible();
    RunLoop::main().turn();
  }
  ~PresentationPictureTest() override {
    window->setHidden(true);
    resetUIKit();
  }

  // Paints the window once `after` seconds of the run loop have passed. The default of 0.5 is
  // longer than the built-in motions, which take 0.35 or 0.2, so the picture shows the screen at
  // rest. Two calls with the same `what` would give the same name, for instance "presented phone
  // dark alert".
  void paint(const std::string& what, double after = 0.5) {
    RunLoop::main().run(after);
    auto& [device, appearance] = GetParam();
    Painting(std::string("presented ") + device.name + " " + appearance + " " + what, window->bounds().size,
             [&](CGContext& context) { window->paint(context); });
    // Only an alert controller is searched for cut texts; for anything else both sides are empty
    // lists and the check passes.
    auto alert = as<UIAlertController>(page->presentedViewController());
    EXPECT_EQ(alert ? cutTexts(*alert->view()) : std::vector<std::string>(), std::vector<std::string>());
  }
  void show(const Ref<UIViewController>& controller, const std::string& what) {
    page->present(controller, true);
    paint(what);
    // Not animated, so that the page is free again for the next controller of the same test.
    stack->dismiss(false);
  }

  Ref<UIWindow> window = make<UIWindow>();
  Ref<UIViewController> page = make<UIViewController>();
  Ref<UINavigationController> stack = make<UINavigationController>();
  Ref<UIBarButtonItem> more = make<UIBarButtonItem>(std::nullopt, UIImage::systemNamed("ellipsis"), nullptr, nullptr);
};

TEST_P(PresentationPictureTest, showsAlerts) {
  auto alert = make<UIAlertController>("Remove Download?", "The episode can be downloaded again at any time.",
                                       UIAlertControllerStyle::alert);
  alert->addAction(make<UIAlertAction>("Cancel", UIAlertActionStyle::cancel));
  alert->addAction(make<UIAlertAction>("Remove", UIAlertActionStyle::destructive));
  show(alert, "alert");

  auto form = make<UIAlertController>("Sign In", "To see your subscriptions.", UIAlertControllerStyle::alert);
  window->performAsCurrent([&] {
    form->addTextField([](UITextField& field) { field.setPlaceholder("Account"); });
    form->addTextField([](UITextField& field) {
      field.setText("secret");
      field.setSecureTextEntry(true);
    });
  });
  auto signIn = make<UIAlertAction>("Sign In", UIAlertActionStyle::default_);
  form->addAction(make<UIAlertAction>("Cancel", UIAlertActionStyle::cancel));
  form->addAction(signIn);
  form->addAction(make<UIAlertAction>("I Have Forgotten My Password", UIAlertActionStyle::default_));
  form->setPreferredAction(signIn);
  // Preferred and disabled at once, so the picture shows how the two go together.
  signIn->setEnabled(false);
  show(form, "alert with fields");
}

TEST_P(PresentationPictureTest, showsActionSheets) {
  // The same sheet twice: once tied to the bar button, once with no anchor set.
  for (bool hasAnchor : {true, false}) {
    auto sheet = make<UIAlertController>("Report a Concern", "What is wrong with this episode?",
                                         UIAlertControllerStyle::actionSheet);
    sheet->addAction(make<UIAlertAction>("Cancel", UIAlertActionStyle::cancel));
    for (auto title : {"It doesn't play", "It is offensive", "Something else"})
      sheet->addAction(make<UIAlertAction>(title, UIAlertActionStyle::default_));
    sheet->addAction(make<UIAlertAction>("Delete", UIAlertActionStyle::destructive));
    // Cancel is action 0 and "It doesn't play" is 1, so the check mark goes to "It is offensive".
    sheet->actions()[2]->setChecked(true);
    if (hasAnchor) sheet->popoverPresentationController()->setBarButtonItem(more);
    show(sheet, hasAnchor ? "action sheet" : "action sheet without anchor");
  }
}

TEST_P(PresentationPictureTest, showsSheetsAndPopovers) {
  auto review = make<SKComposeReviewViewController>(URL::parse("https://example.com/shows/42/review"));
  page->present(review, true);
  // 0.15 seconds falls within the opening of 0.35; the next call runs 0.5 more and finds the sheet
  // at rest.
  paint("sheet opening", 0.15);
  paint("sheet");
  stack->dismiss(false);
  auto account = make<SKAccountPageViewController>(URL::parse("https://example.com/account"));
  account->setModalPresentationStyle(UIModalPresentationStyle::formSheet);
  show(account, "form sheet");
  auto share = make<UIActivityViewController>(std::vector<Any>{std::string("A show")});
  share->setModalPresentationStyle(UIModalPresentationStyle::popover);
  share->popoverPresentationController()->setBarButtonItem(more);
  share->setExcludedActivityTypes({UIActivityType::print, UIActivityType::saveToCameraRoll});
  show(share, "share sheet");
}

constexpr Device phone{"phone", UIUserInterfaceIdiom::phone, {390, 844}};
constexpr Device tablet{"tablet", UIUserInterfaceIdiom::pad, {1024, 768}};
constexpr Device mac{"mac", UIUserInterfaceIdiom::mac, {1000, 700}};

// One phone with four appearances, then two wide devices with two each: eight parameter sets, so
// 64 pictures in all.
INSTANTIATE_TEST_SUITE_P(Phone, PresentationPictureTest,
                         testing::Combine(testing::Values(phone),
                                          testing::Values("light", "dark", "right to left", "largest text")));
INSTANTIATE_TEST_SUITE_P(Wide, PresentationPictureTest,
                         testing::Combine(testing::Values(tablet, mac), testing::Values("light", "dark")));
}

}
