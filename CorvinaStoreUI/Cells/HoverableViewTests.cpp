#include "CorvinaStoreUI/Cells/HoverableView.h"

#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "CorvinaStoreUI/Controls/GestureRecognizerHandler.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"
#include "Platform/UIKit/UIScrollView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaStoreUI {
namespace {

class Row : public UIView, public HoverableView {
 public:
  void init(CGRect frame) override {
    UIView::init(frame);
    installHoverGestureRecognizer();
  }
  bool isHovering() const override { return hovers; }
  void setHovering(bool isHovering) override {
    hovers = isHovering;
    duration = UIView::inheritedAnimationDuration();
    changes++;
  }
  void updateMouseHover(bool, UIHoverGestureRecognizer&) override { moves++; }
  bool hovers = false;
  double duration = 0;
  int changes = 0, moves = 0;
};

struct HoverableViewTest : testing::Test {
  HoverableViewTest() { resetSystem(); }
  ~HoverableViewTest() override { window->setHidden(true); }
  void show(bool supportsPointer = true) {
    Platform::current().supportsPointer = supportsPointer;
    window->makeKeyAndVisible();
    window->addSubview(page);
    page->setContentSize({300, 2000});
    for (CGFloat y : {0, 100}) {
      rows.push_back(make<Row>(CGRect(0, y, 300, 100)));
      page->addSubview(rows.back());
    }
  }
  Ref<UIWindow> window = make<UIWindow>();
  Ref<UIScrollView> page = make<UIScrollView>(CGRect(0, 0, 300, 500));
  std::vector<Ref<Row>> rows;
};

TEST_F(HoverableViewTest, FollowsThePointer) {
  show();
  auto& input = InputDispatcher::shared();
  input.pointerMoved({50, 50});
  EXPECT_TRUE(rows[0]->isHovering());
  EXPECT_EQ(rows[0]->duration, 0.12);
  input.pointerMoved({60, 50});
  EXPECT_EQ(rows[0]->changes, 1);
  EXPECT_EQ(rows[0]->moves, 2);
  input.pointerMoved({50, 150});
  EXPECT_FALSE(rows[0]->isHovering());
  EXPECT_TRUE(rows[1]->isHovering());

  updateHoverStateRecursively(page, true);
  EXPECT_TRUE(rows[1]->isHovering());
  page->setContentOffset({0, 100});  // the pointer rests, the rows move on
  updateHoverStateRecursively(page, true);
  EXPECT_FALSE(rows[1]->isHovering());

  input.pointerMoved({50, 40});
  setHovering(*rows[1], false, false);
  EXPECT_FALSE(rows[1]->isHovering());
  EXPECT_EQ(rows[1]->duration, 0);
}

TEST_F(HoverableViewTest, StaysAsItIsWithoutAPointer) {
  show(false);
  InputDispatcher::shared().pointerMoved({50, 50});
  setHovering(*rows[0], true, true);
  EXPECT_EQ(rows[0]->changes, 0);
}

TEST_F(HoverableViewTest, AGestureRunsAllItsHandlersAndLetsThemGo) {
  show();
  const auto kept = std::make_shared<int>(0);
  {
    const auto tap = make<UITapGestureRecognizer>();
    for (int i = 0; i < 2; i++) addHandler(*tap, [kept](UIGestureRecognizer&, UIGestureRecognizer::State) { ++*kept; });
    rows[0]->addGestureRecognizer(tap);
    InputDispatcher::shared().tap(rows[0].get());
    EXPECT_EQ(*kept, 2);
    rows[0]->removeGestureRecognizer(tap);
    InputDispatcher::shared().reset();
  }
  EXPECT_EQ(kept.use_count(), 1);
}

}
}
