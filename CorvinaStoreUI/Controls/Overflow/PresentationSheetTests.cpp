/*
 * Paints cards, overflows and HUDs in motion, one sheet for each, with a row for every appearance
 * and a column for every moment. A row sets up a device and a window, opens the thing to be shown,
 * lets the run loop pass from moment to moment, and closes before its last picture. Besides the
 * pictures, it checks that nothing stays presented and no further window is left. Device and text
 * size are global, so the system is reset before the first sheet and after each.
 */
#include <gtest/gtest.h>

#include <utility>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/MercatorKit/Models/Review.h"
#include "CorvinaStoreUI/Controls/Overflow/ModelViewOverflowTransitioning.h"
#include "CorvinaStoreUI/Controls/Overflow/ModelViewOverflowViewController.h"
#include "CorvinaStoreUI/Controls/Presentation/CardTransitioningDelegate.h"
#include "CorvinaStoreUI/Controls/Presentation/HUDViewController.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// The font follows the current traits, so this must be called while the right window is current.
// Zero lines means no limit.
Ref<UILabel> text(const std::string& words, int times) {
  const auto label = make<UILabel>();
  std::string all;
  for (int time = 0; time < times; ++time) all += words + " ";
  label->setFont(UIFont::preferredFont(UIFontTextStyle::body, UITraitCollection::current()));
  label->setNumberOfLines(0);
  label->setText(all);
  return label;
}

// Stands in for a cell of a page that can also be shown alone: its text takes three lines when
// collapsed and as many as it needs when expanded.
struct TextCell : UICollectionViewCell, AnyOverflowModelView {
  static constexpr CGFloat margin = 20;
  void init(CGRect frame) override {
    UICollectionViewCell::init(frame);
    setBackgroundColor(UIColor::secondarySystemBackground());
    contentView()->addSubview(label);
  }
  CGSize size(const Ref<ExpressibleByJSON>&, const PageTraitEnvironment&, CGSize fitting) override {
    // The label is measured at the width it will really get, then the margins are added: a width
    // of 600 leaves 560 for the text, and a text 100 high makes the cell 140 high.
    return {fitting.width, label->sizeThatFits({fitting.width - 2 * margin, 10000}).height + 2 * margin};
  }
  void apply(const Ref<ExpressibleByJSON>&, bool isExpanded, bool) override {
    label->setNumberOfLines(isExpanded ? 0 : 3);
  }
  void layoutSubviews() override {
    UICollectionViewCell::layoutSubviews();
    label->setFrame(bounds().insetBy(margin, margin));
  }
  Ref<UILabel> label = text("A voice like a warm lamp in a dark kitchen.", 8);
};

// What lies over a page, twice while it opens, open, and while it closes.
void paintMotion(const std::string& name, const std::vector<double>& moments,
                 const std::function<Block(const Ref<UIViewController>& page)>& open) {
  constexpr CGFloat reduction = 0.3, gap = 10;
  auto device = Device::tablet();
  // Four pictures in a row, each at 30 percent with a gap of 10. A device of 1000 by 800 gives
  // pictures of 300 by 240 and a sheet of 1240 by 1000.
  const CGSize size{device.size.width * reduction, device.size.height * reduction};
  const CGSize sheet{4 * (size.width + gap), 4 * (size.height + gap)};
  Painting(
      name, sheet,
      [&](CGContext&) {
        int row = 0;
        for (const auto& [_, traits] : appearancesToPaint()) {
          device.style = traits.userInterfaceStyle;
          device.direction = traits.layoutDirection;
          UIContentSizeCategoryPreference::system().setPreferredContentSizeCategory(
              traits.preferredContentSizeCategory);
          // Before the window is made, so that it takes its size and traits from this device.
          device.becomeCurrent();
          const auto window = make<UIWindow>();
          const auto page = make<UIViewController>();
          page->view()->setBackgroundColor(UIColor::systemBackground());
          window->setRootViewController(page);
          window->makeKeyAndVisible();
          window->performAsCurrent([&] {
            const auto label = text("The page below goes on with its own story.", 60);
            label->setFrame(window->bounds().insetBy(40, 40));
            page->view()->addSubview(label);
          });
          RunLoop::main().run(0.1);
          Block close;
          // Also run as current, since the cell of an overflow makes its text, and picks its font,
          // while it is created.
          window->performAsCurrent([&] { close = open(page); });
          int column = 0;
          double now = 0;
          for (const auto moment : moments) {
            // Only the last picture shows the closing, so the time between the third and fourth
            // moments is how far it has got.
            if (column == 3) close();
            // Moments count from the opening, but the loop needs the time since the last picture.
            // For 0.06, 0.15, 1 and 1.06 it runs 0.06, 0.09, 0.85 and 0.06 seconds.
            RunLoop::main().run(moment - std::exchange(now, moment));
            const auto context = make<CGContext>(device.size, 1, true);
            // The whole screen and not just the page's window, so that what lies in another window
            // is painted too.
            UIScreen::main()->paint(*context);
            make<UIImage>(context->image(), 1)
                ->draw(CGRect({column++ * (size.width + gap), row * (size.height + gap)}, size));
          }
          // Long enough for the closing to end, and for a HUD to leave by itself, before the row
          // is checked.
          RunLoop::main().run(4);
          EXPECT_FALSE(page->presentedViewController());
          EXPECT_EQ(UIApplication::shared()->windows().size(), 1u);
          window->setHidden(true);
          row++;
        }
      },
      true);
  resetSystem();
}

TEST(PresentationSheet, showsEveryMomentOfTheirMotion) {
  resetSystem();
  const auto present = [](const Ref<UIViewController>& page, const Ref<UIViewController>& shown,
                          const Ref<UIViewControllerTransitioningDelegate>& delegate) -> Block {
    shown->setModalPresentationStyle(UIModalPresentationStyle::custom);
    shown->setTransitioningDelegate(delegate);
    page->present(shown, true);
    // Keeps the delegate alive until the closing has asked it for its animation; the callers pass
    // one that they don't hold themselves.
    return [page, delegate] { page->dismiss(true); };
  };
  paintMotion("motion of a card", {0.06, 0.15, 1, 1.06}, [&](const Ref<UIViewController>& page) {
    const auto card = make<UIViewController>();
    card->view()->setBackgroundColor(UIColor::systemBackground());
    return present(page, card, TransitioningDelegateProvider::delegateForContext(FlowPresentationContext::presentCard));
  });
  // The overflow is photographed 0.12 seconds into its closing. It has no selected cell, so it
  // fades at its place.
  paintMotion("motion of an overflow", {0.08, 0.18, 1.5, 1.62}, [&](const Ref<UIViewController>& page) {
    const auto makeCell = [](CGRect frame) { return make<TextCell>(frame); };
    return present(page, make<ModelViewOverflowViewController>(make<Review>(), makeCell, nullptr),
                   make<ModelViewOverflowTransitioning>());
  });
  paintMotion("motion of a HUD", {0.1, 0.3, 1.1, 1.75}, [](const Ref<UIViewController>&) -> Block {
    make<HUDViewController>(HUDType::following())->present();
    // Nothing to close here: a HUD isn't presented by the page and goes away on its own.
    return [] {};
  });
}

}
}
