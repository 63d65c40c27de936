#include "Platform/UIKit/UIScrollView.h"

#include <gmock/gmock.h>

#include <cmath>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UITextField.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIRefreshControl.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

using testing::ElementsAre;
using testing::IsEmpty;

namespace {
class Delegate : public Object, public virtual UIScrollViewDelegate, public UIScrollViewScrollObserver {
 public:
  std::vector<std::string> log{};
  std::function<void(UIScrollView&)> onScroll{};
  std::optional<CGPoint> target{};
  CGPoint velocity{};
  int scrolls = 0, observed = 0;

 private:
  void scrollViewDidScroll(UIScrollView& view) override {
    scrolls++;
    if (onScroll) onScroll(view);
  }
  void observeScrollViewDidScroll(UIScrollView&) override { EXPECT_GE(scrolls, ++observed); }
  void scrollViewWillBeginDragging(UIScrollView&) override { log.push_back("begin dragging"); }
  void scrollViewWillEndDragging(UIScrollView&, CGPoint speed, CGPoint& wanted) override {
    velocity = speed;
    if (target) wanted = *target;
  }
  void scrollViewDidEndDragging(UIScrollView&, bool decelerates) override {
    log.push_back(decelerates ? "end dragging, decelerate" : "end dragging");
  }
  void scrollViewWillBeginDecelerating(UIScrollView&) override { log.push_back("begin decelerating"); }
  void scrollViewDidEndDecelerating(UIScrollView&) override { log.push_back("end decelerating"); }
};

class UIScrollViewTest : public testing::Test {
 protected:
  UIScrollViewTest() {
    resetUIKit();
    window = make<UIWindow>(CGRect(0, 0, 300, 500));
    window->setHidden(false);
    view = make<UIScrollView>(window->bounds());
    view->setContentSize({300, 2000});
    delegate = make<Delegate>();
    view->setDelegate(delegate);
    view->addScrollObserver(delegate);
    window->addSubview(view);
    wait(0);
  }
  ~UIScrollViewTest() override { resetUIKit(); }
  void wait(double seconds) { RunLoop::main().run(seconds); }
  void drag(CGPoint from, CGPoint to) { InputDispatcher::shared().drag(window.get(), from, to); }
  CGFloat y() { return view->contentOffset().y; }
  Ref<UIWindow> window{};
  Ref<UIScrollView> view{};
  Ref<Delegate> delegate{};
};

TEST_F(UIScrollViewTest, followsTheFingerAndGoesOnByItself) {
  view->setContentSize({300, 9000});
  drag({100, 400}, {100, 200});
  auto released = y();
  EXPECT_GT(released, 100);
  EXPECT_LE(released, 200);
  EXPECT_THAT(delegate->log, ElementsAre("begin dragging", "end dragging, decelerate", "begin decelerating"));
  auto target = released + delegate->velocity.y * 0.998 / 0.002;
  wait(0.1);
  EXPECT_NEAR(y(), target - (target - released) * std::pow(0.998, 100), 50);  // a frame more or less
  wait(5);
  EXPECT_EQ(y(), std::round(target)) << "between pixels it would look soft";
  EXPECT_EQ(delegate->log.back(), "end decelerating");
  EXPECT_EQ(delegate->log.size(), 4);
  EXPECT_EQ(delegate->observed, delegate->scrolls);
}

TEST_F(UIScrollViewTest, endsWhereTheDelegateWants) {
  delegate->target = CGPoint{0, 700};
  drag({100, 400}, {100, 200});
  wait(5);
  EXPECT_EQ(y(), 700);
  delegate->log.clear();
  delegate->target = CGPoint{0, std::nan("")};
  drag({100, 400}, {100, 200});
  wait(5);
  EXPECT_THAT(delegate->log, ElementsAre("begin dragging", "end dragging"));

  view->setContentOffset({});
  delegate->target.reset();
  delegate->onScroll = [](UIScrollView& view) { view.setContentOffset({0, 5}); };
  drag({100, 400}, {100, 200});
  wait(5);
  EXPECT_EQ(y(), 5);
}

TEST_F(UIScrollViewTest, aFlickBringsTheNextStopAndRestTheNearestOne) {
  struct Stops : Object, UIScrollViewScrollObserver {
    CGFloat apart = 200;
    void observeScrollViewDidScroll(UIScrollView&) override {}
    void observeScrollViewWillRest(UIScrollView&, CGPoint& at) override { at.x = std::round(at.x / apart) * apart; }
  };
  const auto stops = make<Stops>();
  view->addScrollObserver(weak<UIScrollViewScrollObserver>(stops.get()));
  view->setContentSize({2000, 400});
  view->setDecelerationRate(UIScrollView::DecelerationRate::fast);
  const auto x = [&] {
    wait(0.8);
    return view->contentOffset().x;
  };
  drag({250, 100}, {220, 100});
  EXPECT_EQ(x(), 200) << "however short";
  drag({100, 100}, {130, 100});
  EXPECT_EQ(x(), 0);
  auto& input = InputDispatcher::shared();
  for (const CGFloat way : {90, 130}) {
    input.pressed({250, 100});
    for (CGFloat moved = 20; moved <= way; moved += 10) input.pointerMoved({250 - moved, 100});
    wait(0.2);
    input.released({250 - way, 100});
    EXPECT_EQ(x(), way < 100 ? 0 : 200) << "at once, not at a crawl";
  }
  for (const bool leaves : {false, true}) {  // which it may do before it comes to rest
    view->setContentOffset({});
    view->scrollRectToVisible({310, 0, 10, 10});
    if (leaves) view->removeFromSuperview();
    EXPECT_EQ(x(), 200) << leaves;
  }
  window->addSubview(view);
  auto traits = UIScreen::main()->traitCollection();
  traits.displayScale = 1.25;
  UIScreen::main()->configure({300, 500}, traits, {});
  stops->apart = 200.7;
  for (const CGFloat left : {490.8, 491.6}) {  // which leads to the pixel of the stop, and to the next one
    view->setContentOffset({});
    view->scrollRectToVisible({left, 0, 10, 10});
    EXPECT_NEAR(x(), 200.8, 1e-9) << left;
  }
  view->setContentOffset({});
  input.pressed({250, 100});
  for (const CGFloat at : {239, 238}) {
    wait(0.01);
    input.pointerMoved({at, 100});
  }
  input.released({238, 100});
  EXPECT_NEAR(x(), 200.8, 1e-9) << "a flick that moved it by one pixel";
}

TEST_F(UIScrollViewTest, resistsBeyondTheEdgesAndComesBack) {
  view->setAlwaysBounceVertical(true);
  view->setContentSize({300, 100});
  drag({100, 100}, {100, 400});
  EXPECT_LT(y(), -50);
  EXPECT_GT(y(), -200);
  wait(5);
  EXPECT_EQ(y(), 0);
  view->setAlwaysBounceVertical(false);
  drag({100, 100}, {100, 400});
  EXPECT_EQ(y(), 0);

  view->setContentSize({300, 2000});
  view->setContentOffset({0, 600});
  drag({100, 100}, {100, 400});  // a fling arrives there at its own speed
  CGFloat farthest = 0;
  for (int frame = 0; frame < 60; frame++) {
    wait(1 / 60.);
    farthest = std::min(farthest, y());
  }
  EXPECT_LT(farthest, -10);
  EXPECT_GT(farthest, -150);
  EXPECT_EQ(y(), 0);
}

TEST_F(UIScrollViewTest, eachAxisGoesToTheViewThatCanScrollIt) {
  auto row = make<UIScrollView>(CGRect(0, 0, 300, 300));
  row->setContentSize({1000, 300});
  view->addSubview(row);
  drag({200, 250}, {100, 240});
  EXPECT_GT(row->contentOffset().x, 50);
  EXPECT_EQ(row->contentOffset().y, 0);
  EXPECT_EQ(y(), 0);
  row->setContentOffset({});
  drag({200, 250}, {190, 150});
  EXPECT_EQ(row->contentOffset().x, 0);
  EXPECT_GT(y(), 50);
}

TEST_F(UIScrollViewTest, whatRestsAtTheTopStaysThereAndNothingStaysBeyondTheEnd) {
  window->setSafeAreaInsets({47, 0, 34, 0});
  window->layoutIfNeeded();
  EXPECT_EQ(y(), -47);
  view->setContentInset({10, 0, 0, 0});
  EXPECT_EQ(y(), -57);
  EXPECT_EQ(view->adjustedContentInset(), (UIEdgeInsets{57, 0, 34, 0}));
  view->setContentOffset({0, 1534});
  view->setContentSize({300, 1000});
  EXPECT_EQ(y(), 534);
  for (const CGFloat covered : {90, 34}) {  // by something at the lower edge
    window->setSafeAreaInsets({47, 0, covered, 0});
    window->layoutIfNeeded();
    EXPECT_EQ(y(), 500 + covered);
  }
  view->setContentInsetAdjustmentBehavior(UIScrollView::ContentInsetAdjustmentBehavior::never);
  EXPECT_EQ(y(), 500);
  EXPECT_TRUE(view->scrollToTop(false));
  EXPECT_FALSE(view->scrollToTop(false));
  EXPECT_EQ(y(), -10);
  view->setContentOffset({0, 9000});  // by code: not limited
  EXPECT_EQ(y(), 9000);
}

TEST_F(UIScrollViewTest, movesToAnOffsetInSteps) {
  view->setContentOffset({0, 300}, true);
  EXPECT_EQ(y(), 0);
  wait(0.15);
  EXPECT_NEAR(y(), 150, 30);
  EXPECT_NEAR(delegate->scrolls, 9, 1);
  wait(0.2);
  EXPECT_EQ(y(), 300);
  EXPECT_THAT(delegate->log, IsEmpty());
  view->setContentOffset({0, 0}, true);
  view->setContentOffset({0, 40});
  wait(1);
  EXPECT_EQ(y(), 40);
  EXPECT_TRUE(view->scrollBy({0, 5000}));
  EXPECT_EQ(y(), 1500);
  EXPECT_FALSE(view->scrollBy({20, 10}));
}

TEST_F(UIScrollViewTest, slowFingersOnATrackpadMoveItByWholePixels) {
  constexpr CGFloat scale = 1.25, step = 0.3;
  auto traits = UIScreen::main()->traitCollection();
  traits.displayScale = scale;
  UIScreen::main()->configure({300, 500}, traits, {});
  for (int i = 1; i <= 100; ++i) {
    EXPECT_TRUE(view->scrollBy({0, step}));
    EXPECT_NEAR(y() * scale, std::round(y() * scale), 1e-9) << i;
    EXPECT_NEAR(y() * scale, i * step * scale, 0.5 + 1e-9) << i;
  }
}

TEST_F(UIScrollViewTest, pulledFarEnoughItRefreshes) {
  class Page : public Object {
   public:
    int refreshes = 0;
    void refresh() { refreshes++; }
  };
  auto page = make<Page>();
  auto control = make<UIRefreshControl>();
  control->addTarget({page.get(), &Page::refresh}, UIControl::Event::valueChanged);
  view->setRefreshControl(control);
  drag({100, 100}, {100, 140});
  wait(5);
  EXPECT_FALSE(control->isRefreshing());
  drag({100, 100}, {100, 400});
  EXPECT_TRUE(control->isRefreshing());
  EXPECT_EQ(page->refreshes, 1);
  wait(5);
  EXPECT_EQ(y(), -60);
  control->endRefreshing();
  wait(1);
  EXPECT_EQ(y(), 0);
  control->beginRefreshing();
  wait(1);
  EXPECT_EQ(y(), -60);
  EXPECT_EQ(page->refreshes, 1);
  control->endRefreshing();
  wait(1);

  drag({100, 100}, {100, 400});
  wait(0.1);
  EXPECT_LT(y(), -60);
  control->endRefreshing();  // before the content has come to rest
  wait(5);
  EXPECT_EQ(y(), 0);
}

TEST_F(UIScrollViewTest, arrivesOutOfSight) {
  view->setRefreshControl(make<UIRefreshControl>());
  const auto leaveAndComeBack = [&] {
    view->removeFromSuperview();
    wait(1);
    window->addSubview(view);
    wait(1);
    return y();
  };
  view->refreshControl()->beginRefreshing();
  wait(1);
  EXPECT_EQ(y(), -60);
  view->refreshControl()->endRefreshing();
  wait(0.05);
  EXPECT_EQ(leaveAndComeBack(), 0);
  drag({100, 100}, {100, 200});
  EXPECT_EQ(leaveAndComeBack(), 0);
  view->setContentOffset({0, 500}, true);
  wait(0.05);
  EXPECT_EQ(leaveAndComeBack(), 500);
}

TEST_F(UIScrollViewTest, contentKeepsItsMarginsWhileItScrolls) {
  window->setSafeAreaInsets({47, 0, 34, 0});
  view->setDirectionalLayoutMargins({0, 20, 0, 20});
  auto cell = make<UIView>(CGRect(0, 0, 300, 100));
  cell->setPreservesSuperviewLayoutMargins(true);
  view->addSubview(cell);
  window->layoutIfNeeded();
  for (CGFloat offset : {0, 50, -100}) {
    view->setContentOffset({0, offset});
    EXPECT_EQ(cell->safeAreaInsets(), UIEdgeInsets());
    EXPECT_EQ(cell->layoutMargins(), (UIEdgeInsets{8, 20, 8, 20}));
  }
  cell->setTransform(CGAffineTransform::translation(-100, 0));  // pulled aside
  EXPECT_EQ(cell->layoutMargins(), (UIEdgeInsets{8, 20, 8, 20}));
  cell->setTransform({});
  view->setContentInsetAdjustmentBehavior(UIScrollView::ContentInsetAdjustmentBehavior::never);
  EXPECT_EQ(cell->safeAreaInsets(), (UIEdgeInsets{47, 0, 34, 0}));
}

TEST_F(UIScrollViewTest, keysScrollIt) {
  const auto press = [this](Key key, const std::string& text = {}, std::uint32_t modifiers = 0) {
    EXPECT_TRUE(InputDispatcher::shared().keyPressed({key, text, modifiers}));
    wait(1);
    return y();
  };
  window->makeKeyAndVisible();
  EXPECT_EQ(press(Key::down), 60);
  EXPECT_EQ(press(Key::pageDown), 500);
  EXPECT_EQ(press(Key::text, " "), 940);
  EXPECT_EQ(press(Key::text, " ", KeyModifiers::shift), 500);
  EXPECT_EQ(press(Key::pageUp), 60);
  EXPECT_EQ(press(Key::end), 1500);
  EXPECT_EQ(press(Key::up), 1440);
  EXPECT_EQ(press(Key::home), 0);
  for (int repeats = 0; repeats < 20; ++repeats) {
    InputDispatcher::shared().keyPressed({.key = Key::down, .isRepeated = repeats > 0});
    const auto before = y();
    wait(1 / 60.);
    const auto halfWay = y();
    wait(1 / 60.);
    if (repeats < 10) continue;
    EXPECT_NEAR(halfWay - before, 30, 8) << "evenly while the key is held";
    EXPECT_NEAR(y() - halfWay, 30, 8);
  }
  wait(0.7);
  EXPECT_EQ(y(), 1200);
  for (const auto key : {Key::home, Key::end, Key::end, Key::pageDown}) InputDispatcher::shared().keyPressed({key});
  wait(0.1);
  view->setContentSize({300, 3000});
  wait(1);
  EXPECT_EQ(y(), 2500) << "to the end of what has come meanwhile";
  EXPECT_EQ(press(Key::home), 0);
  const auto field = make<UITextField>(CGRect(0, 0, 300, 40));
  window->addSubview(field);
  field->becomeFirstResponder();
  EXPECT_EQ(press(Key::pageDown), 440) << "from wherever the focus is";
  field->removeFromSuperview();
  view->setContentSize({300, 100});
  EXPECT_FALSE(InputDispatcher::shared().keyPressed({Key::pageDown}));
}

TEST_F(UIScrollViewTest, showsThePlaceWhileItMoves) {
  const auto indicator = [this] { return view->layer()->sublayers().back()->presentation(); };
  view->scrollBy({0, 750});
  wait(0.1);
  EXPECT_EQ(indicator()->opacity(), 1);
  EXPECT_NEAR(indicator()->frame().midY() - y(), 250, 1);
  EXPECT_GT(indicator()->frame().minX(), 290);
  wait(2);
  EXPECT_EQ(indicator()->opacity(), 0);
}

TEST_F(UIScrollViewTest, aMouseOnTheMacTakesTheBarAndNotThePage) {
  window->setTraitOverrides({.userInterfaceIdiom = UIUserInterfaceIdiom::mac});
  const auto placeAfterDrag = [&](CGPoint from, CGPoint to) {
    InputDispatcher::shared().drag(window.get(), from, to, 4, UITouchType::indirectPointer);
    return y();
  };
  EXPECT_EQ(placeAfterDrag({100, 400}, {100, 200}), 0);
  EXPECT_EQ(placeAfterDrag({295, 50}, {295, 235}), 0) << "nothing has scrolled yet, so there is no bar";
  view->scrollBy({0, 1});
  EXPECT_NEAR(placeAfterDrag({295, 50}, {250, 235}), 750, 5) << "half of its way";
  EXPECT_EQ(placeAfterDrag({295, 250}, {200, 900}), 1500);
  wait(2);
  EXPECT_EQ(placeAfterDrag({295, 400}, {295, 100}), 1500) << "the bar has gone, since the pointer was elsewhere";
}

TEST_F(UIScrollViewTest, theSidesAreKeptFreeOnce) {
  window->setSafeAreaInsets({0, 47, 21, 47});
  const auto row = make<UIView>(CGRect(0, 0, 300, 40));
  view->addSubview(row);
  window->layoutIfNeeded();
  EXPECT_EQ(view->contentOffset().x, 0);
  EXPECT_EQ(view->adjustedContentInset(), (UIEdgeInsets{0, 0, 21, 0}));
  EXPECT_EQ(row->safeAreaInsets(), (UIEdgeInsets{0, 47, 0, 47}));
  view->setContentSize({900, 2000});
  EXPECT_EQ(view->contentOffset().x, -47);
  EXPECT_EQ(row->safeAreaInsets(), UIEdgeInsets());
}
}

}
