/*
 * Tests the control first alone over a few lockups, then on whole pages of shelves, by moving a
 * pointer, tapping buttons and comparing painted colours. The fixture holds the window, a plain
 * view as the page, the control and the directions it was asked to scroll in. After a pointer move
 * the run loop is given time, so that hovering and alpha have settled before they are checked.
 */
#include "CorvinaStoreUI/Shelves/ShelfPageControl.h"

#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Shelves/PageButtonsControl.h"
#include "CorvinaStoreUI/Shelves/ShelfBackgroundView.h"
#include "CorvinaStoreUI/Shelves/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Direction = HorizontalScrollDirection;
using Background = ModernShelf::Background;

// Lockups that run on under the margins of a page, and the control over them.
struct ShelfPageControlTest : testing::Test {
  ShelfPageControlTest() {
    resetSystem();
    // Comes before the control is added to the page, since it looks only then whether the platform
    // has a pointer.
    Device::mac().becomeCurrent();
    window->setBackgroundColor(Theme::backgroundColor());
    window->addSubview(page);
    page->setFrame({0, 0, 500, 400});
    // Leaves the margins at exactly 40 on each side, on which the coordinates in the tests rely.
    page->setInsetsLayoutMarginsFromSafeArea(false);
    page->setLayoutMargins({0, 40, 0, 40});
    for (int i = -1; i < 5; i++) {
      // The first lockup spans x -70 to 30 and the last 480 to 580, so both margins have something
      // beneath them.
      const auto lockup = make<UIView>(CGRect(40 + i * 110, 100, 100, 100));
      lockup->setBackgroundColor(UIColor::hsb(0.1 + i * 0.13, 0.6, 0.8, 1));
      page->addSubview(lockup);
    }
    page->addSubview(control);
    // Covers y 100 to 220 over the full width, above the lockups as it is added after them.
    control->setFrame({0, 100, 500, 120});
    control->setVerticalButtonInsets({0, 0, 20, 0});
    control->setShelfBackground({});
    control->pageControls()->setScrollHandle([this](Direction direction) { scrolled.push_back(direction); });
    // Right only, so the left button has nowhere to go.
    control->pageControls()->setAvailableScrollDirections({Direction::right});
    window->makeKeyAndVisible();
    RunLoop::main().run(0.1);
  }
  ~ShelfPageControlTest() override {
    window->setHidden(true);
    resetSystem();
  }
  void movePointer(CGPoint to) {
    input.pointerMoved(to);
    RunLoop::main().run(1);
  }

  InputDispatcher& input = InputDispatcher::shared();
  Ref<UIWindow> window = make<UIWindow>();
  Ref<UIView> page = make<UIView>();
  Ref<ShelfPageControl> control = make<ShelfPageControl>();
  // Filled by the scroll handle, in the order of the taps.
  std::vector<Direction> scrolled;
};

TEST_F(ShelfPageControlTest, buttonsShowWhileThePointerIsOverTheShelf) {
  const auto& buttons = *control->pageControls();
  EXPECT_EQ(buttons.alpha(), 0);
  // Hovering goes by the control's bounds, so it works here although pointInside refuses this
  // point.
  movePointer({250, 150});  // over the lockups, which keep their touches
  EXPECT_EQ(buttons.alpha(), 1);
  EXPECT_FALSE(control->contains(*window->hitTest({250, 150}, nullptr)));
  {
    const Painting painting("shelf under the pointer", {500, 300}, [&](CGContext& context) { window->paint(context); });
    // At x 5 the first lockup lies below, but the fade is solid up to x 25. The point at x 45 is
    // past the margin, where a lockup must show.
    EXPECT_PRED2(isNear, painting.color({5, 110}), (CGColor{1, 1, 1}));  // nothing runs on under the margin
    EXPECT_FALSE(isNear(painting.color({45, 150}), {1, 1, 1}));
  }
  const auto isMarked = [&](UIButton& button, CGFloat x) {
    movePointer({x, 150});
    // Each subview brings one layer, so any layer beyond their number is the mark of the button
    // under the pointer.
    return button.layer()->sublayers().size() > button.subviews().size();
  };
  EXPECT_TRUE(isMarked(*buttons.rightButton(), 480));
  EXPECT_FALSE(isMarked(*buttons.leftButton(), 20));
  input.tap(buttons.rightButton().get());
  input.tap(buttons.leftButton().get());  // there is nothing more
  EXPECT_THAT(scrolled, testing::ElementsAre(Direction::right));
  // Below the control, which ends at y 220.
  movePointer({250, 300});
  EXPECT_EQ(buttons.alpha(), 0);
  movePointer({250, 150});
  control->setFrame({0, 400, 500, 120});  // scrolled away
  // The pointer has not moved and sends no event, so the hover state has to be brought up to date
  // by hand.
  updateHoverStateRecursively(page, true);
  RunLoop::main().run(1);
  EXPECT_EQ(buttons.alpha(), 0);
  control->setFrame({0, 100, 500, 120});
  // One point from its last place, so that the pointer does move.
  movePointer({250, 151});
  input.pointerLeft();
  RunLoop::main().run(1);
  EXPECT_EQ(buttons.alpha(), 0);
}

TEST_F(ShelfPageControlTest, takesTheBackgroundOfItsShelf) {
  // The page is a plain view here, so keepToShelf finds no background and the strips take the
  // height of the band.
  control->setShelfBackground(Background{Background::Kind::featuredGradient});
  control->setHovering(true);
  RunLoop::main().run(1);
  // Nothing is compared; the gradient only has to be painted without failing.
  Painting("shelf with a gradient", {500, 300}, [&](CGContext& context) { window->paint(context); });
  // Takes marginFade through its case for a margin of zero.
  page->setLayoutMargins({});  // nothing to show and nothing to divide by
  RunLoop::main().run(1);
  EXPECT_EQ(control->pageControls()->leftButton()->bounds().width(), 0);
  // didMoveToSuperview has to take the recognizer off the page it leaves.
  control->removeFromSuperview();
  EXPECT_TRUE(page->gestureRecognizers().empty());
}

// The next brick runs on under the right margin. If the strip covers it fully, both edges have the
// same colour in every row.
TEST(ShelfPageControl, coversTheNextCardOnAGradient) {
  resetSystem();
  Device::mac().becomeCurrent();
  {
    // Lives in a block of its own, so that it is gone before the system is reset.
    ShelvesTestPage page;
    const ModernShelf::ItemPresentation bricks{.itemKind = ModernShelf::ItemKind::brick,
                                               .orientation = ModernShelf::ItemPresentation::Orientation::horizontal};
    // The two shelves differ in their background alone, so the gradient starts in the middle of
    // the page, below a shelf without one.
    auto onGradient = bricks;
    onGradient.background = Background{Background::Kind::featuredGradient};
    page.show({testShelf("above", 17, bricks), testShelf("below", 17, onGradient)});
    // At such offsets artwork may be drawn one pixel higher than the strip, which is why
    // layoutSubviews extends it by a point at the top.
    for (const CGFloat offset : {0.0, 0.3, 0.5, 0.7}) {  // between pixels, too
      page.scroll(offset);
      RunLoop::main().run(1);
      const auto size = Device::mac().size;
      const Painting painting("bricks on a gradient", size, [&](CGContext& context) { page.window->paint(context); });
      for (CGFloat y = 0; y < size.height; y += 0.5)
        ASSERT_PRED2(isNear, painting.color({size.width - 3, y}), painting.color({3, y})) << y;
    }
  }
  resetSystem();
}

// The shelf with the secondary background stands between one without any and one with a gradient,
// so its strips meet a different neighbour at each end.
TEST(ShelfPageControl, appearsOnAPageUnderThePointer) {
  resetSystem();
  Device::mac().becomeCurrent();
  {
    ShelvesTestPage page;
    std::vector<ModernShelf> shelves;
    for (const auto& [title, background] :
         std::initializer_list<std::pair<const char*, std::optional<Background::Kind>>>{
             {"New & Noteworthy", {}},
             {"Out of Doors", Background::Kind::secondary},
             {"For Bedtime", Background::Kind::featuredGradient}}) {
      auto shelf = testShelf(title, 17,
                             {.itemKind = ModernShelf::ItemKind::brick,
                              .orientation = ModernShelf::ItemPresentation::Orientation::horizontal});
      if (background) shelf.itemPresentation.background = ModernShelf::Background{*background};
      shelf.header = Header{.title = title, .subtitle = "Seventeen shows"};
      shelves.push_back(std::move(shelf));
    }
    page.show(shelves);
    // Section 1 is the middle shelf, \"Out of Doors\".
    const auto control =
        as<ShelfPageControl>(page.view->supplementaryView(ShelfPageControl::elementKind, IndexPath(0, 1)));
    ASSERT_TRUE(control);
    // The point is given within the control and converted to the window's coordinates, so it holds
    // wherever the layout puts the shelf.
    InputDispatcher::shared().pointerMoved(control->convertTo(CGPoint{300, 60}, nullptr));
    RunLoop::main().run(1);
    EXPECT_TRUE(control->isHovering());
    const Painting painting("page under the pointer", Device::mac().size,
                            [&](CGContext& context) { page.window->paint(context); });
    for (const auto& view : page.view->subviews()) {  // the margins change their colour where the shelves do
      const auto background = as<ShelfBackgroundView>(view);
      // The other shelves' backgrounds are passed over, as a gradient has no single colour to
      // compare with.
      if (!background || background->background()->kind != Background::Kind::secondary) continue;
      const auto band = background->convertTo(background->bounds(), nullptr);
      const auto inside = painting.color({5, band.midY()});
      // The margin keeps the shelf's colour up to its edges and loses it just outside. Without the
      // trimming in keepToShelf the strips would reach 40 points too far.
      for (const auto y : {band.minY() + 1, band.maxY() - 2}) EXPECT_PRED2(isNear, painting.color({5, y}), inside);
      for (const auto y : {band.minY() - 1, band.maxY() + 1}) EXPECT_FALSE(isNear(painting.color({5, y}), inside));
    }
    // Only one shelf may hover at a time. The neighbours' strips can reach past their bounds, but
    // hovering goes by the bounds.
    for (const int other : {0, 2})
      EXPECT_FALSE(
          as<ShelfPageControl>(page.view->supplementaryView(ShelfPageControl::elementKind, IndexPath(0, other)))
              ->isHovering());
  }
  resetSystem();
}

}
}
