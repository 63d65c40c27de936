/*
 * Puts real buttons into a window, runs the main loop so that animations advance, and compares
 * sizes and paintings. One table of looks feeds the tests, which switch between its entries and
 * check that nothing of the former look stays behind. Further tests follow the loading ring's
 * rotation, the morph from ring to capsule and the growth with the text size. Time matters
 * throughout: a painting taken before the loop has run shows a look halfway.
 */
#include "CorvinaStoreUI/Upsell/OfferButton.h"

#include <gmock/gmock.h>

#include <cmath>

#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIContentSizeCategory.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Theme = OfferButtonPresenterView::Theme;

// The sizes are what intrinsicContentSize should return; the defaults are the button's minimum,
// which the rings and the cloud fall back to.
struct Look {
  const char* name;
  void (*show)(OfferButton& button);
  CGFloat width = 74, height = 28;
};
// Tests pick entries 1, 4 and 7 by position, so a new look belongs at the end. NAN and 7 stand for
// progress out of range, to be shown as empty and full.
const Look looks[] = {{"get", [](OfferButton& button) { button.show("Get", Theme::default_); }, 74, 30},
                      {"subscribe", [](OfferButton& button) { button.show("Subscribe", Theme::filled); }, 104, 30},
                      {"white", [](OfferButton& button) { button.show("Get", Theme::white); }, 74, 30},
                      {"started", [](OfferButton& button) { button.showProgress(NAN); }},
                      {"half", [](OfferButton& button) { button.showProgress(0.5); }},
                      {"done", [](OfferButton& button) { button.showProgress(7); }},
                      {"cloud", [](OfferButton& button) { button.showRedownload(); }},
                      {"loading", [](OfferButton& button) { button.showLoading(); }}};

struct OfferButtonTest : testing::Test {
  OfferButtonTest() {
    resetSystem();
    window->setBackgroundColor(UIColor::rgb(0.9, 0.8, 0.6));
    window->makeKeyAndVisible();
  }
  ~OfferButtonTest() override { window->setHidden(true); }
  // The frame's middle is at x = 10 + 65 = 75, on which the growing test relies. One second of run
  // loop outlasts the 0.3 seconds of the change.
  Ref<OfferButton> button(const Look& look, CGFloat y) {
    const auto button = make<OfferButton>(CGRect(10, y, 130, 40));
    window->addSubview(button);
    look.show(*button);
    RunLoop::main().run(1);
    return button;
  }
  Painting painting(const std::string& name, CGFloat height = 60) {
    return {name, {150, height}, [&](CGContext& context) { window->paint(context); }};
  }
  Ref<UIWindow> window = make<UIWindow>();
};

// Goes through all pairs, a look to itself included. A stroke end, fill or hidden flag left over
// from the former look would make the painting differ from that of a fresh button.
TEST_F(OfferButtonTest, goesFromEachLookToEach) {
  for (const auto& to : looks) {
    auto fresh = button(to, 10);
    EXPECT_EQ(fresh->intrinsicContentSize(), CGSize(to.width, to.height)) << to.name;
    const auto expected = painting("offer button fresh");
    fresh->removeFromSuperview();
    for (const auto& from : looks) {
      const auto changed = button(from, 10);
      to.show(*changed);
      RunLoop::main().run(1);
      // Compares addresses, which works because the loop takes the table's entries by reference.
      const bool isTurning = &to == &looks[7];  // which looks different at each moment
      EXPECT_TRUE(isTurning || painting("offer button changed") == expected) << from.name << " to " << to.name;
      changed->removeFromSuperview();
    }
  }
  CGFloat y = 10;
  // Passes the present y and then moves it on by 45. From 10, eight looks end at 370, which
  // becomes the height of the painting.
  for (const auto& look : looks) button(look, std::exchange(y, y + 45));
  painting("offer button", y);
}

TEST_F(OfferButtonTest, itsRingTurnsOnlyWhileItIsThere) {
  const auto loading = button(looks[7], 10);
  // The ring makes a full turn each second, so after 0.3 seconds its gap has moved by 108 degrees
  // and the two paintings must differ.
  const auto isTurning = [&] {
    const auto before = painting("offer button before");
    RunLoop::main().run(0.3);
    return !(painting("offer button after") == before);
  };
  EXPECT_TRUE(isTurning());
  // The second off the window gives the animation time to end; the ring can turn afterwards only
  // if coming back starts it anew.
  loading->removeFromSuperview();
  RunLoop::main().run(1);
  window->addSubview(loading);
  RunLoop::main().run(1);
  EXPECT_TRUE(isTurning());
  loading->showLoading();
  // The loading look is taken off while its completion block is still pending, which must then add
  // no rotation.
  loading->show("Get", Theme::default_);  // before the ring has begun to turn
  RunLoop::main().run(1);
  EXPECT_FALSE(isTurning());
}

TEST_F(OfferButtonTest, itsRingGrowsIntoTheCapsuleFromTheMiddle) {
  // Without a background the inked area holds nothing but the button.
  window->setBackgroundColor(nullptr);
  for (const auto& ring : {looks[4], looks[7]}) {
    const auto changed = button(ring, 10);
    looks[1].show(*changed);
    // Looks at about 0.05, 0.1, 0.15 and 0.2 seconds, while the change is still under way. An
    // outline growing from a corner would shift the middle.
    for (int frame = 0; frame < 4; ++frame) {
      RunLoop::main().run(0.05);
      EXPECT_NEAR(painting("offer button growing").inkedArea().midX(), 75, 1.5) << ring.name << ", " << frame;
    }
    changed->removeFromSuperview();
  }
}

TEST_F(OfferButtonTest, itsCapsuleGrowsWithTheText) {
  const auto changed = button(looks[1], 10);
  const auto size = changed->intrinsicContentSize();
  auto& getter = UIContentSizeCategoryPreference::getter();
  // The getter is shared beyond this test, so the usual one is kept and put back at the end. The
  // checks between are EXPECTs, which let the test run on to that line after a failure.
  const auto usual = std::exchange(getter, [](const auto&) { return UIContentSizeCategory::accessibilityLarge; });
  UIContentSizeCategoryPreference::system().setPreferredContentSizeCategory(UIContentSizeCategory::accessibilityLarge);
  RunLoop::main().run(1);
  EXPECT_GT(changed->intrinsicContentSize().width, size.width);
  const auto grown = painting("offer button grown");
  changed->removeFromSuperview();
  button(looks[1], 10);
  // A button that grew must look like one created at the large size, so the capsule, not just the
  // reported size, has to follow the text.
  EXPECT_TRUE(painting("offer button as large") == grown);
  getter = usual;
}

}
}
