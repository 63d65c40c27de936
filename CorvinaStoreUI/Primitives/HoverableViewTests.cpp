#include "CorvinaStoreUI/Primitives/HoverableView.h"

#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "CorvinaStoreUI/Cells/CellWithBackground.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

struct Row : UIView, CellWithBackground {
  void init(CGRect frame) override {
    UIView::init(frame);
    installHoverGestureRecognizer();
  }
  void setHovering(bool isHovering) override {
    HoverableView::setHovering(isHovering);
    animationDuration = UIView::inheritedAnimationDuration();
  }
  void updateMouseHover(bool, UIHoverGestureRecognizer&) override { moves++; }
  Ref<UIView> backgroundView() const override { return background; }
  void updateBackground() override { updates++; }

  double animationDuration = 0;
  int moves = 0, updates = 0;
  Ref<UIView> background = make<UIView>();
};

struct HoverableViewTest : testing::Test {
  void show(const Device& device) {
    resetSystem();
    device.becomeCurrent();
    window = make<UIWindow>();
    row = make<Row>(CGRect(100, 100, 200, 50));
    window->makeKeyAndVisible();
    window->addSubview(row);
  }
  ~HoverableViewTest() override {
    window->setHidden(true);
    resetSystem();
  }

  InputDispatcher& input = InputDispatcher::shared();
  Ref<UIWindow> window;
  Ref<Row> row;
};

TEST_F(HoverableViewTest, changeGentlyWithThePointer) {
  show(Device::mac());
  input.pointerMoved({150, 120});
  EXPECT_TRUE(row->isHovering());
  EXPECT_EQ(row->animationDuration, 0.12);
  input.pointerMoved({160, 120});
  EXPECT_EQ(row->moves, 2);
  EXPECT_EQ(row->updates, 1);
  input.pointerMoved({10, 10});
  EXPECT_FALSE(row->isHovering());
}

TEST_F(HoverableViewTest, areLeftWhenTheyMoveAwayOrAreReused) {
  show(Device::mac());
  input.pointerMoved({150, 120});
  updateHoverStateRecursively(window, true);
  EXPECT_TRUE(row->isHovering()) << "still below the pointer";
  row->setFrame({100, 300, 200, 50});
  updateHoverStateRecursively(window, true);
  EXPECT_FALSE(row->isHovering());
  EXPECT_EQ(row->animationDuration, 0.12);

  setHovering(*row, true, true);
  setHovering(*row, false, false);
  EXPECT_FALSE(row->isHovering());
  EXPECT_EQ(row->animationDuration, 0);
}

TEST_F(HoverableViewTest, stayAsTheyAreWithoutAPointer) {
  show(Device::phone());
  setHovering(*row, true, false);
  EXPECT_FALSE(row->isHovering());
  EXPECT_FALSE(firstHoverGestureRecognizer(*row));
}

}
}
