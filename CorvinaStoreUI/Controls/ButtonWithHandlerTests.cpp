/*
 * Tests that a tap runs the closure set last, on a plain UIButton through the free functions and
 * on a BlurIconButton through its own setter, and that bar button items run the closure they were
 * made with. The last test measures the blur button: its size, its hit area, its painted colours
 * and what is left of it in a tiny frame. The fixture resets the system, picks a tablet and shows
 * a window, because taps and pointer moves go through the shared InputDispatcher and need a laid
 * out view on screen.
 */
#include "CorvinaStoreUI/Controls/ButtonWithHandler.h"

#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "CorvinaStoreUI/Controls/BlurIconButton.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/BarButtonItems.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

struct ButtonWithHandlerTest : testing::Test {
  ButtonWithHandlerTest() {
    resetSystem();
    Device::tablet().becomeCurrent();
    window = make<UIWindow>();
    window->makeKeyAndVisible();
  }
  ~ButtonWithHandlerTest() override {
    window->setHidden(true);
    resetSystem();
  }
  Ref<UIWindow> window;
};

TEST_F(ButtonWithHandlerTest, runsTheLastOneWhateverTheButton) {
  const auto plain = make<UIButton>();
  const auto disc = make<BlurIconButton>(UIImage::systemNamed("play.fill"));
  // One setter is a free function and the other a method, so both are wrapped to fit the same
  // loop.
  const std::pair<Ref<UIView>, std::function<void(ButtonHandler)>> buttons[] = {
      {plain, [&](ButtonHandler handler) { setHandler(*plain, std::move(handler)); }},
      {disc, [&](ButtonHandler handler) { disc->setHandler(std::move(handler)); }}};
  for (const auto& [view, set] : buttons) {
    window->addSubview(view);
    view->setFrame({20, 20, 60, 60});
    window->layoutIfNeeded();
    std::vector<std::string> calls;
    const auto handler = [&](const std::string& name) {
      return [&, name](UIView& sender) { calls.push_back(name + (&sender == view.get() ? "" : " of another")); };
    };
    const auto tap = [&] { InputDispatcher::shared().tap(view.get()); };
    // This action stands for a target added by someone else: replacing or clearing the handler
    // must leave it in place.
    if (const auto control = as<UIControl>(view))
      control->addAction(make<UIAction>("", [&](UIAction&) { calls.push_back("action"); }),
                         UIControl::Event::primaryActionTriggered);
    const bool hasAction = as<UIControl>(view) != nullptr;
    set(handler("first"));
    set(handler("second"));
    tap();
    // The action was added before the handler and so comes first; "first" is absent because the
    // second set took its place.
    EXPECT_EQ(calls, hasAction ? std::vector<std::string>({"action", "second"}) : std::vector<std::string>({"second"}));
    set(nullptr);
    calls.clear();
    tap();
    // The bool counts as 1 or 0: once the handler is cleared, a control still runs its own action
    // and another view runs nothing.
    EXPECT_EQ(calls.size(), hasAction);
    view->removeFromSuperview();
    RunLoop::main().run(1);  // else the next tap is the rest of a double click
  }
  EXPECT_FALSE(handlerOf(*plain));
}

TEST_F(ButtonWithHandlerTest, worksInBars) {
  int taps = 0;
  const auto count = [&] { taps++; };
  barButtonItem(UIBarButtonSystemItem::done, count)->tap();
  barButtonItem(UIImage::systemNamed("play.fill"), count)->tap();
  const auto titled = barButtonItem("Title", count);
  titled->tap();
  EXPECT_EQ(titled->title(), "Title");
  EXPECT_EQ(taps, 3);
  // Nothing is expected after this tap; the point is that an item with an empty closure gets
  // through it without a throw.
  barButtonItem(UIBarButtonSystemItem::done, nullptr)->tap();
}

TEST_F(ButtonWithHandlerTest, isADiscOverArtwork) {
  const auto button = make<BlurIconButton>(UIImage::systemNamed("play.fill"), CGSize{30, 30});
  window->setBackgroundColor(UIColor::black());
  window->addSubview(button);
  window->layoutIfNeeded();
  EXPECT_EQ(button->sizeThatFits({100, 100}), CGSize(30, 30));
  EXPECT_EQ(button->sizeThatFits({20, 20}), CGSize(20, 20));
  // In a disc 30 across, (1, 1) is almost 20 from the centre and misses the radius of 15, while
  // (15, 1) is 14 away and hits.
  EXPECT_FALSE(button->pointInside({1, 1}, nullptr));
  EXPECT_TRUE(button->pointInside({15, 1}, nullptr));
  button->setLayoutMargins({8, 8, 8, 8});
  button->setFrame({20, 20, 46, 46});
  window->layoutIfNeeded();
  // The margins leave 46 - 16 = 30 for the disc, yet its surroundings now count as a hit, corners
  // included.
  EXPECT_TRUE(button->pointInside({1, 1}, nullptr));

  // The centre is at 20 + 23 = 43, so (43, 33) lies 10 above it, within the radius of 15.
  const auto edge = [&](const std::string& name) {  // of the disc, beside the icon
    return Painting(name, {86, 86}, [&](CGContext& context) { window->paint(context); }).color({43, 33});
  };
  EXPECT_PRED2(isNear, edge("blur icon button"), (CGColor{0.2, 0.2, 0.2, 1}));
  InputDispatcher::shared().pointerMoved({43, 43});
  EXPECT_PRED2(isNear, edge("blur icon button hovered"), Theme::appTintColor()->cgColor());
  // Margins of 16 in a frame of 10 would leave -6; the size must stop at zero.
  button->setFrame({20, 20, 10, 10});
  window->layoutIfNeeded();
  EXPECT_EQ(button->subviews().at(0)->bounds().size, CGSize());
}

}
}
