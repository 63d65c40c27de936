/*
 * Lays out a sheet and an upsell banner in a window, presses their buttons and paints the screen.
 * The buttons are found by walking the view tree, so the tests depend on the order of the
 * subviews.
 */
#include "AppFamily/CorvinaUI/ModalSheet.h"

#include <gtest/gtest.h>

#include "AppFamily/CorvinaUI/EpisodeUpsellBannerView.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/Testing.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/UIKit/Accessibility/AccessibleElements.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Layout/UILayoutGuide.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaUI {
namespace {

// Goes depth first: a match comes before those inside it, and siblings keep their order. The view
// passed in is not tested itself.
template <class T> std::vector<Ref<T>> allInside(const UIView& view) {
  std::vector<Ref<T>> found;
  for (const auto& subview : view.subviews()) {
    if (const auto match = as<T>(subview)) found.push_back(match);
    const auto inside = allInside<T>(*subview);
    found.insert(found.end(), inside.begin(), inside.end());
  }
  return found;
}

struct ModalSheetTest : testing::Test {
  ModalSheetTest() {
    resetFamily();
    window->setRootViewController(root);
    window->makeKeyAndVisible();
  }
  void paint(const std::string& name) {
    // Layout has to be settled first, or the picture could show old frames.
    window->layoutIfNeeded();
    Painting(
        name, UIScreen::main()->bounds().size, [](CGContext& context) { UIScreen::main()->paint(context); }, true);
  }
  Ref<UIWindow> window = make<UIWindow>();
  Ref<UIViewController> root = make<UIViewController>();
};

TEST_F(ModalSheetTest, isAsLargeAsItsContentAsks) {
  int saves = 0;
  const auto sheet = make<ModalSheet>(std::vector<ModalSheet::Action>{
      {"Cancel", ModalSheet::Action::Type::cancel},
      {"Save", ModalSheet::Action::Type::primary, [&](ModalSheet&) { ++saves; }},
  });
  const auto text = make<MacTextView>();
  text->setText("A review");
  addConstrainedSubviews(*sheet->view(), {text});
  // The text must already share the sheet's view with the guide when the constraints below are
  // activated.
  const auto guide = sheet->marginGuide();
  auto constraints = sizeConstraints(*text, {300, 100});
  constraints.push_back(text->topAnchor().constraintEqualTo(guide->topAnchor()));
  constraints.push_back(text->bottomAnchor().constraintEqualTo(guide->bottomAnchor()));
  constraints.push_back(text->leadingAnchor().constraintEqualTo(guide->leadingAnchor()));
  constraints.push_back(text->trailingAnchor().constraintEqualTo(guide->trailingAnchor()));
  NSLayoutConstraint::activate(constraints);

  // The buttons come in the order of the actions, so index 1 is Save.
  const auto buttons = allInside<UIButton>(*sheet->view());
  ASSERT_EQ(buttons.size(), 2u);
  const auto size = sheet->view()->systemLayoutSizeFitting({});
  // The width is 20 + 300 + 20, as the buttons need no more room than the text. In height there is
  // a margin above the text, between text and buttons, and below.
  EXPECT_EQ(size, CGSize(340, 20 + 100 + 20 + buttons[0]->intrinsicContentSize().height + 20));
  buttons[1]->sendActions(UIControl::Event::primaryActionTriggered);
  EXPECT_EQ(saves, 1);

  // The view goes straight into the window at the size just measured, without being presented.
  sheet->view()->setFrame({{20, 100}, size});
  root->view()->addSubview(sheet->view());
  paint("ModalSheet");
}

TEST_F(ModalSheetTest, bannerTellsATapFromClosing) {
  const auto banner =
      make<EpisodeUpsellBannerView>(CGRect(0, 60, 390, 64), EpisodeUpsellBannerView::BannerType::episodeDetail);
  int taps = 0, closings = 0;
  banner->apply(
      "Night Trains Plus", "Every episode without advertisements and a week earlier", [&] { ++taps; },
      [&] { ++closings; });
  root->view()->addSubview(banner);
  paint("EpisodeUpsellBannerView");
  EXPECT_EQ(banner->artworkContainerView()->frame().size, CGSize(44, 44));
  const auto close = allInside<UIButton>(*banner).front();
  // In the banner's coordinates the button must begin within the last 60 of the 390 points.
  EXPECT_GT(close->convertTo(close->bounds(), banner.get()).minX(), 330);
  close->sendActions(UIControl::Event::primaryActionTriggered);
  EXPECT_EQ(closings, 1);
  // Closing must not count as a tap on the banner too.
  EXPECT_EQ(taps, 0);
  // The offer is one element, its name being title and text joined by a comma, and pressing it
  // must have the effect of a tap.
  const auto offer = accessibleElements().front();
  EXPECT_EQ(offer.name, "Night Trains Plus, Every episode without advertisements and a week earlier");
  EXPECT_TRUE(offer.isPressable);
  offer.press();
  EXPECT_EQ(taps, 1);
}

}
}
