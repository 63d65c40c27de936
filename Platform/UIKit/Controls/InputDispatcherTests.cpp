/*
 * Drives the shared InputDispatcher with made-up clicks, drags, wheel turns and pointer moves over
 * a 400 by 600 window. Views, recognisers and actions write a word into events as they are called,
 * and many tests compare that list, so both the order and what is absent are checked. The fixture
 * resets UIKit before and after each test, since the dispatcher remembers clicks, hover and scroll
 * axis. RunLoop::main().run() lets time pass, and its durations are to be read against the
 * dispatcher's limits.
 */
#include "Platform/UIKit/Controls/InputDispatcher.h"

#include <gmock/gmock.h>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UIHoverGestureRecognizer.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Controls/UIPanGestureRecognizer.h"
#include "Platform/UIKit/Controls/UIPointerInteraction.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"
#include "Platform/UIKit/Controls/UITouch.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIScrollView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
using testing::ElementsAre;
using testing::IsEmpty;

std::vector<std::string> events;

class TouchedView : public UIView {
 public:
  void touchesBegan(const std::vector<Ref<UITouch>>&, UIEvent*) override { events.push_back("began"); }
  void touchesMoved(const std::vector<Ref<UITouch>>&, UIEvent*) override { events.push_back("moved"); }
  void touchesEnded(const std::vector<Ref<UITouch>>&, UIEvent*) override { events.push_back("ended"); }
  void touchesCancelled(const std::vector<Ref<UITouch>>&, UIEvent*) override { events.push_back("cancelled"); }
};

class Recorder : public Object {
 public:
  void row() { events.push_back("row"); }
  void label() { events.push_back("label"); }
  void state(UIGestureRecognizer* recognizer) {
    // Indexed by the state's number, so the order here must be that of UIGestureRecognizer::State.
    static constexpr const char* names[] = {"possible", "began", "changed", "ended", "cancelled", "failed"};
    events.push_back(names[static_cast<int>(recognizer->state())]);
  }
};

struct Refusing : Object, UIGestureRecognizerDelegate {
  bool gestureRecognizerShouldBegin(UIGestureRecognizer&) override { return false; }
};

class InputDispatcherTest : public testing::Test {
 protected:
  InputDispatcherTest() {
    resetUIKit();
    events.clear();
    window_->makeKeyAndVisible();
  }
  ~InputDispatcherTest() override { resetUIKit(); }

  // Without a parent the view goes into the window. Frames are in the parent's coordinates, and
  // what is added later lies on top, which the double click tests rely on.
  template <class T = UIView> Ref<T> add(CGRect frame, const Ref<UIView>& to = nullptr) {
    auto view = make<T>(frame);
    (to ? *to : *window_).addSubview(view);
    return view;
  }
  template <class T = UITapGestureRecognizer> Ref<T> recognize(UIView& view, void (Recorder::*method)()) {
    auto recognizer = make<T>(TargetAction(recorder_.get(), method));
    view.addGestureRecognizer(recognizer);
    return recognizer;
  }
  template <class T> Ref<T> recordStates(UIView& view) {
    auto recognizer = make<T>(TargetAction(recorder_.get(), &Recorder::state));
    view.addGestureRecognizer(recognizer);
    return recognizer;
  }

  InputDispatcher& input_ = InputDispatcher::shared();
  Ref<UIWindow> window_ = make<UIWindow>(CGRect(0, 0, 400, 600));
  Ref<Recorder> recorder_ = make<Recorder>();
};

TEST_F(InputDispatcherTest, aControlInARowKeepsItsTapsWhileItIsEnabled) {
  auto row = add({0, 0, 400, 100});
  auto control = add<UIControl>({300, 0, 100, 100}, row);
  auto text = add({0, 0, 100, 100}, row);
  recognize(*row, &Recorder::row);
  recognize(*text, &Recorder::label);
  control->addAction(make<UIAction>("", [](UIAction&) { events.push_back("control"); }),
                     UIControl::Event::touchUpInside);

  // The row's middle is (200, 50), right of the text and left of the control, so the third tap
  // hits the row itself. Once disabled, the control leaves its tap to the row around it.
  input_.tap(control.get());
  input_.tap(text.get());
  input_.tap(row.get());
  control->setEnabled(false);
  input_.tap(control.get());
  EXPECT_THAT(events, ElementsAre("control", "label", "row", "row"));
}

TEST_F(InputDispatcherTest, theRestOfADoubleClickIsNotForWhatTheFirstClickUncovers) {
  const auto below = add<UIControl>({0, 0, 100, 100}), above = add<UIControl>({0, 0, 100, 100});
  const auto record = [](const Ref<UIControl>& control, const std::string& name, const Block& then) {
    control->addAction(make<UIAction>("",
                                      [=](UIAction&) {
                                        events.push_back(name);
                                        then();
                                      }),
                       UIControl::Event::touchUpInside);
  };
  record(below, "below", [] {});
  record(above, "above", [above = above.get()] { above->setAlpha(0); });
  // Three clicks with no time between. The first hides above, so the other two would hit below,
  // but what the first one hit no longer contains what is there. After a second without clicks a
  // new series starts, and as below stays as it is, both clicks count.
  input_.tap(above.get(), {}, 3);
  EXPECT_THAT(events, ElementsAre("above"));
  RunLoop::main().run(1);
  input_.tap(below.get(), {}, 2);
  EXPECT_THAT(events, ElementsAre("above", "below", "below"));
}

TEST_F(InputDispatcherTest, aDoubleClickOnPlayDoesNotPause) {
  const auto play = add<UIControl>({0, 0, 100, 100}), skip = add<UIControl>({0, 100, 100, 100});
  play->setAccessibilityLabel("Play");
  play->addAction(make<UIAction>("",
                                 [play = play.get()](UIAction&) {
                                   events.push_back(*play->accessibilityLabel());
                                   play->setAccessibilityLabel(events.back() == "Play" ? "Pause" : "Play");
                                 }),
                  UIControl::Event::touchUpInside);
  skip->addAction(make<UIAction>("", [](UIAction&) { events.push_back("Skip"); }), UIControl::Event::touchUpInside);
  // The first click turns Play into Pause, so the second finds other words and is dropped; Skip
  // keeps its words and gets both. The single click a second later starts a new series and acts on
  // what the button then says.
  input_.tap(play.get(), {}, 2);
  input_.tap(skip.get(), {}, 2);
  RunLoop::main().run(1);
  input_.tap(play.get());
  EXPECT_THAT(events, ElementsAre("Play", "Skip", "Skip", "Pause"));
}

TEST_F(InputDispatcherTest, quickClicksGoThroughTheSpeedsOfAPlayer) {
  const auto speed = add<UIControl>({0, 0, 100, 100});
  int clicks = 0;
  const auto show = [&] { speed->setAccessibilityLabel(std::to_string(clicks) + " ×"); };
  speed->addAction(make<UIAction>("",
                                  [&](UIAction&) {
                                    ++clicks;
                                    show();
                                  }),
                   UIControl::Event::touchUpInside);
  show();
  // A click every 0.2 s continues the series and is later than the 0.1 s that a result needs to
  // show. The second finds 1 × instead of 0 × and is dropped; from the third on the count is above
  // 2, so changed words no longer matter: 1 + 6 = 7.
  for (int i = 0; i < 8; ++i) {
    input_.tap(speed.get());
    RunLoop::main().run(0.2);
  }
  EXPECT_EQ(clicks, 7);  // all but the second one, which may belong to a double click
}

TEST_F(InputDispatcherTest, aDoubleClickTurnsAButtonOnAndMovesAScaleTwice) {
  for (const bool isButton : {true, false}) {
    const auto control = add<UIControl>({0, 0, 100, 100});
    control->setAccessibilityLabel("Save");
    control->setAccessibilityTraits(isButton ? UIAccessibilityTraits::button : UIAccessibilityTraits::none);
    int taps = 0;
    control->addAction(make<UIAction>("", [&, control = control.get()](
                                              UIAction&) { control->setAccessibilityValue(std::to_string(++taps)); }),
                       UIControl::Event::touchUpInside);
    // Each tap changes the value. For a button that is part of its words, so the second click is
    // dropped: 1 tap, and 2 after the pause. Without the trait the value is left out: 2 taps, then
    // 3.
    input_.tap(control.get(), {}, 2);
    EXPECT_EQ(taps, isButton ? 1 : 2);
    RunLoop::main().run(1);
    input_.tap(control.get());
    EXPECT_EQ(taps, isButton ? 2 : 3);
    RunLoop::main().run(1);
  }
}

TEST_F(InputDispatcherTest, aFlickAndATouchThatStopsThePageAreNoTaps) {
  const auto list = add<UIScrollView>({0, 0, 400, 600});
  list->setContentSize({400, 90000});
  const auto row = add<UIControl>({0, 0, 400, 90000}, list);
  row->setAccessibilityLabel("Row");
  row->addAction(make<UIAction>("", [](UIAction&) { events.push_back("row"); }), UIControl::Event::touchUpInside);
  // The row fills all the content, so a flick taken for a tap would show up in events. The offset
  // must pass the drag's own 100 points or come close, even when the page was still gliding
  // before.
  for (int flick = 1; flick < 4; ++flick) {
    const auto before = list->contentOffset().y;
    input_.drag(window_.get(), {200, 400}, {200, 300});
    RunLoop::main().run(0.1);
    EXPECT_GT(list->contentOffset().y, before + 90) << flick;
  }
  // Lands on a gliding page: it stops and the row hears nothing. The next tap finds the page at
  // rest and acts, though it comes soon after at the same place.
  input_.tap(window_.get(), CGPoint{200, 400});
  const auto stopped = list->contentOffset().y;
  RunLoop::main().run(0.1);
  EXPECT_EQ(list->contentOffset().y, stopped);
  EXPECT_THAT(events, IsEmpty());
  input_.tap(window_.get(), CGPoint{200, 400});
  EXPECT_THAT(events, ElementsAre("row"));
}

TEST_F(InputDispatcherTest, aRecogniserThatRefusesLeavesTheTouchToItsView) {
  auto list = add<UIScrollView>({0, 0, 400, 600});
  list->setContentSize({400, 2000});
  auto cell = add<TouchedView>({0, 0, 400, 600}, list);
  auto tap = recognize(*cell, &Recorder::row);
  input_.tap(cell.get());
  EXPECT_THAT(events, ElementsAre("began", "cancelled", "row"));

  events.clear();
  auto refusing = make<Refusing>();
  tap->setDelegate(refusing);
  input_.tap(cell.get());
  EXPECT_THAT(events, ElementsAre("began", "ended"));

  events.clear();
  input_.drag(cell.get(), {200, 300}, {200, 200});
  EXPECT_THAT(events, ElementsAre("began", "cancelled"));
  EXPECT_GT(list->contentOffset().y, 50);
}

TEST_F(InputDispatcherTest, aDoubleTapHoldsBackClicksOnlyWhileItsFlagsSaySo) {
  auto view = add<TouchedView>({0, 0, 100, 100});
  auto twice = recognize(*view, &Recorder::row);
  twice->setNumberOfTapsRequired(2);

  // The end of a single click is held back while a second one may follow. The pause runs out
  // between 0.34 and 0.36 s; then the double tap fails and the view gets its ended.
  input_.tap(view.get());
  EXPECT_THAT(events, ElementsAre("began"));
  RunLoop::main().run(0.34);
  EXPECT_EQ(events.size(), 1);
  RunLoop::main().run(0.02);
  EXPECT_THAT(events, ElementsAre("began", "ended"));

  events.clear();
  // Just one began: the second press waits behind the first touch, and the recognised double tap
  // then takes the touch from the view. The order of action and cancelling is left open.
  input_.tap(view.get(), {}, 2);
  RunLoop::main().run(1);
  EXPECT_THAT(events, testing::UnorderedElementsAre("began", "row", "cancelled"));

  events.clear();
  input_.tap(view.get(), CGPoint{10, 10});
  input_.tap(view.get(), CGPoint{90, 90});  // too far away
  EXPECT_THAT(events, ElementsAre("began", "ended", "began", "ended"));

  events.clear();
  RunLoop::main().run(1);
  twice->setDelaysTouchesEnded(false);
  twice->setCancelsTouchesInView(false);
  // With both flags off nothing is held back or taken away: the view sees both clicks whole, with
  // the action before the second one's end.
  input_.tap(view.get(), {}, 2);
  EXPECT_THAT(events, ElementsAre("began", "ended", "began", "row", "ended"));
}

TEST_F(InputDispatcherTest, aPanGoesOnWhateverItsFirstHandlerDoes) {
  class Card : public UIView {
   public:
    void pan(UIPanGestureRecognizer* pan) {
      translations.push_back(pan->translation(nullptr));
      // At the first call the card moves into another view and stops taking touches. A new hit
      // test would now miss it, so the rest of the gesture must follow the route made at the
      // press.
      if (pan->state() != UIGestureRecognizer::State::began) return;
      auto other = make<UIView>(CGRect(50, 50, 300, 300));
      superview()->addSubview(other);
      other->addSubview(strong<UIView>(this));
      setUserInteractionEnabled(false);
    }
    std::vector<CGPoint> translations{};
  };
  auto card = add<Card>({0, 0, 300, 300});
  auto control = add<UIControl>({0, 0, 300, 300}, card);
  control->addAction(make<UIAction>("", [](UIAction&) { events.push_back("cancel"); }), UIControl::Event::touchCancel);
  auto pan = make<UIPanGestureRecognizer>(TargetAction(card.get(), &Card::pan));
  card->addGestureRecognizer(pan);
  recordStates<UIPanGestureRecognizer>(*card);  // it is prevented by the first

  // 80 points in 4 steps are 20 a frame, or 1200 a second. The pan begins at the first step and
  // counts from there, so that one reads 0, the next ones 20, 40 and 60, and the release at the
  // last place repeats 60.
  input_.drag(card.get(), {100, 100}, {100, 180}, 4);
  EXPECT_THAT(card->translations,
              ElementsAre(CGPoint{0, 0}, CGPoint{0, 20}, CGPoint{0, 40}, CGPoint{0, 60}, CGPoint{0, 60}));
  EXPECT_THAT(events, ElementsAre("cancel"));
  EXPECT_NEAR(pan->velocity(nullptr).y, 20 * 60, 1);
  // Back to possible, as deliver() starts a decided recogniser again once no route follows it.
  EXPECT_EQ(pan->state(), UIGestureRecognizer::State::possible);
}

TEST_F(InputDispatcherTest, anEdgePanWinsOverScrollingFromItsEdgeOnly) {
  auto list = add<UIScrollView>({0, 0, 400, 600});
  list->setContentSize({4000, 600});
  auto pan = recordStates<UIScreenEdgePanGestureRecognizer>(*window_);
  pan->setEdges(UIRectEdge::left);
  // Once in steps of 5 points and once in a single jump of 40, where the pan has one move to win
  // before the list does. The number of changes may differ, so just began and ended are required.
  for (const auto steps : {8, 1}) {
    input_.drag(list.get(), {5, 300}, {45, 300}, steps);
    EXPECT_THAT(events, testing::IsSupersetOf({"began", "ended"}));
    EXPECT_EQ(list->contentOffset().x, 0);
    events.clear();
  }
  input_.drag(list.get(), {300, 300}, {200, 300}, 8);
  EXPECT_THAT(events, IsEmpty());
  EXPECT_GT(list->contentOffset().x, 50);
}

TEST_F(InputDispatcherTest, hoverChangesWithThePointerAlone) {
  auto outer = add({0, 0, 200, 200}), inner = add({0, 0, 100, 100}, outer);
  auto hover = recordStates<UIHoverGestureRecognizer>(*inner);
  input_.pointerMoved({50, 50});
  input_.pointerMoved({60, 50});
  // The view moves under a resting pointer but still contains it: 60 lies between 40 and 140. That
  // reports nothing, yet the location is taken anew, 60 - 40 = 20. At 10 the pointer is out of it.
  inner->setFrame({40, 0, 100, 100});
  RunLoop::main().run(0.1);
  EXPECT_THAT(events, ElementsAre("began", "changed"));
  EXPECT_EQ(hover->location(inner.get()), (CGPoint{20, 50}));
  input_.pointerMoved({10, 50});
  EXPECT_THAT(events, ElementsAre("began", "changed", "ended"));
  input_.pointerMoved({60, 50});
  input_.pointerLeft();
  EXPECT_EQ(events.size(), 5);
}

struct Styling : Object, UIPointerInteractionDelegate {
  std::optional<UIPointerStyle> styleFor(UIPointerInteraction& interaction, const UIPointerRegion&) override {
    const auto view = interaction.view();
    return UIPointerStyle{.preview = make<UITargetedPreview>(view), .shape = UIPointerShape{view->frame()}};
  }
};

TEST_F(InputDispatcherTest, theMarkUnderARestingPointerFollowsTheSizeOfItsView) {
  window_->setTraitOverrides({.userInterfaceIdiom = UIUserInterfaceIdiom::pad});
  const auto view = add({0, 0, 100, 50});
  const auto styling = make<Styling>();
  view->addInteraction(make<UIPointerInteraction>(weak<UIPointerInteractionDelegate>(styling.get())));
  input_.pointerMoved({10, 10});
  for (const CGFloat width : {100, 40}) {
    view->setFrame({0, 0, width, 50});
    RunLoop::main().run(1);
    ASSERT_FALSE(view->layer()->sublayers().empty());
    EXPECT_EQ(view->layer()->sublayers().back()->frame().width(), width);
  }
}

TEST_F(InputDispatcherTest, whatReactsIsMarkedUnderThePointer) {
  window_->setTraitOverrides({.userInterfaceIdiom = UIUserInterfaceIdiom::pad});
  const auto button = add<UIButton>({0, 0, 50, 50}), silent = add<UIButton>({100, 0, 50, 50});
  const auto card = add({0, 100, 100, 100}), inside = add({0, 0, 50, 50}, card);
  const auto control = add<UIControl>({200, 0, 100, 50});
  const auto look = add<UIButton>({20, 10, 40, 30}, control);
  look->setUserInteractionEnabled(false);
  for (const auto& each : {button, silent, look}) each->setTitle("Play", UIControl::State::normal);
  silent->setPointerInteractionEnabled(false);
  card->setHoverStyle(UIHoverStyle{});
  // Each subview brings a layer of its own, so more sublayers than subviews means a mark. inside
  // is in the list to show that the mark goes to the card with the hover style and not to the view
  // that was hit.
  const auto marked = [&](CGPoint pointer) {
    input_.pointerMoved(pointer);
    RunLoop::main().run(0.5);
    std::vector<Ref<UIView>> found;
    for (const auto& view : std::vector<Ref<UIView>>{button, silent, card, inside, control})
      if (view->layer()->sublayers().size() > view->subviews().size()) found.push_back(view);
    return found;
  };
  EXPECT_THAT(marked({10, 10}), ElementsAre(button));
  EXPECT_THAT(marked({110, 10}), IsEmpty());
  EXPECT_THAT(marked({10, 110}), ElementsAre(card));
  // look takes no touches, so the pointer hits the control, which is marked on account of the
  // button in it. With that button hidden the control gets no mark.
  EXPECT_THAT(marked({210, 10}), ElementsAre(control));
  look->setHidden(true);
  EXPECT_THAT(marked({210, 10}), IsEmpty());
  button->setEnabled(false);
  EXPECT_THAT(marked({10, 10}), IsEmpty());
  window_->setTraitOverrides({.userInterfaceIdiom = UIUserInterfaceIdiom::phone});
  EXPECT_THAT(marked({10, 110}), IsEmpty()) << "a finger hides what it is on";
}

TEST_F(InputDispatcherTest, findsWhatComesUnderAPointerThatRests) {
  const auto list = add<UIScrollView>({0, 0, 100, 100});
  list->setContentSize({100, 400});
  recordStates<UIHoverGestureRecognizer>(*add({0, 200, 100, 100}, list));
  input_.pointerMoved({50, 50});
  // Brings the recogniser's view, at 200 to 300 in the content, to 0 to 100 under a pointer that
  // stays at 50. No pointer event tells of it; the dispatcher has to look again by itself.
  list->setContentOffset({0, 200});
  RunLoop::main().run(0.5);
  EXPECT_THAT(events, ElementsAre("began"));
  list->setContentOffset({});
  RunLoop::main().run(0.5);
  EXPECT_THAT(events, ElementsAre("began", "ended"));

  const auto bars = add({200, 0, 10, 10});  // which never rest
  list->setContentOffset({0, 200});
  // A layout every 0.05 s never leaves the 0.1 s of rest, so the look has to come from the limit
  // of 0.5 s. The 14 rounds last 0.7 s, enough to pass it.
  for (int i = 1; i < 15; i++) {
    bars->setNeedsLayout();
    RunLoop::main().run(0.05);
  }
  EXPECT_THAT(events, ElementsAre("began", "ended", "began"));
}

TEST_F(InputDispatcherTest, theMarkKeepsTheSizeOfWhatReacts) {
  window_->setTraitOverrides({.userInterfaceIdiom = UIUserInterfaceIdiom::pad});
  const auto card = add({0, 0, 50, 50});
  card->setHoverStyle(UIHoverStyle{});
  input_.pointerMoved({10, 10});
  card->setFrame({0, 0, 100, 50});
  card->layoutIfNeeded();
  // Shorter than the 0.1 s before the dispatcher looks under the pointer, so the new width can't
  // wait for that look.
  RunLoop::main().run(0.05);
  EXPECT_EQ(card->layer()->sublayers().at(0)->frame().width(), 100);
}

TEST_F(InputDispatcherTest, thePointerHasTheStyleOfTheRegionBelowIt) {
  struct Styles : Object, UIPointerInteractionDelegate {
    std::optional<UIPointerRegion> regionFor(UIPointerInteraction&, CGPoint at, const UIPointerRegion& all) override {
      if (at.x > 80) return std::nullopt;
      return at.x > 40 ? UIPointerRegion{{40, 0, 40, 100}, "link"} : all;
    }
    std::optional<UIPointerStyle> styleFor(UIPointerInteraction&, const UIPointerRegion& region) override {
      return region.identifier == "link" ? std::optional(UIPointerStyle{}) : std::nullopt;
    }
    void willEnter(UIPointerInteraction&, const UIPointerRegion& region) override {
      events.push_back("enter " + region.identifier);
    }
    void willExit(UIPointerInteraction&, const UIPointerRegion& region) override {
      events.push_back("exit " + region.identifier);
    }
  };
  auto styles = make<Styles>();
  auto interaction = make<UIPointerInteraction>(styles);
  add({0, 0, 100, 100})->addInteraction(interaction);
  // 10 and 20 lie in the same region, which is entered once; 50 is in the link, so one is left and
  // the other entered. At 90 there is no region, and the style goes with it.
  for (CGFloat x : {10, 20, 50}) input_.pointerMoved({x, 50});
  EXPECT_TRUE(interaction->currentStyle());
  input_.pointerMoved({90, 50});
  EXPECT_FALSE(interaction->currentStyle());
  EXPECT_THAT(events, ElementsAre("enter ", "exit ", "enter link", "exit link"));
}

TEST_F(InputDispatcherTest, endsGesturesThatAreSwitchedOffOrLoseTheirView) {
  auto view = add({0, 0, 100, 100});
  auto pan = recordStates<UIPanGestureRecognizer>(*view);
  input_.pressed({10, 10});
  pan->setEnabled(false);  // it had not begun
  input_.released({10, 10});
  EXPECT_THAT(events, IsEmpty());

  pan->setEnabled(true);
  input_.pressed({10, 10});
  input_.pointerMoved({50, 10});
  // Taking the recogniser off its view cancels it; the move and the release after that add
  // nothing.
  view->removeGestureRecognizer(pan);
  input_.pointerMoved({60, 10});
  input_.released({60, 10});
  EXPECT_THAT(events, ElementsAre("began", "cancelled"));

  events.clear();
  view->addGestureRecognizer(pan);
  input_.pressed({10, 10});
  input_.pointerMoved({50, 10});
  // Removing the view is different: the pan that has begun goes on to changed and ends with the
  // cancel.
  view->removeFromSuperview();
  view.reset();
  input_.pointerMoved({60, 10});
  input_.cancelled();
  EXPECT_THAT(events, ElementsAre("began", "changed", "cancelled"));
}

TEST_F(InputDispatcherTest, theWheelMovesTheNearestListThatCanFollow) {
  auto page = add<UIScrollView>({0, 0, 400, 600});
  page->setContentSize({400, 1000});
  auto shelf = add<UIScrollView>({0, 0, 400, 200}, page);
  shelf->setContentSize({1000, 200});
  input_.wheelTurned({100, 100}, {30, 0});
  // Longer than the 0.2 s that end a gesture, so the next turn picks its axis anew. The shelf's
  // content is as high as the shelf, so a vertical turn passes on to the page.
  RunLoop::main().run(1);
  input_.wheelTurned({100, 100}, {0, 40});
  EXPECT_EQ(shelf->contentOffset(), (CGPoint{30, 0}));
  EXPECT_EQ(page->contentOffset(), (CGPoint{0, 40}));
}

TEST_F(InputDispatcherTest, aTapElsewhereEndsTheWaitForASecondOne) {
  auto view = add<TouchedView>({0, 0, 100, 100});
  auto other = add({0, 100, 100, 100});
  // Both recognisers wait for a second click. The press elsewhere fails them, and the ended that
  // was held back comes without any time passing.
  for (int i = 0; i < 2; i++) recognize(*view, &Recorder::row)->setNumberOfTapsRequired(2);
  input_.tap(view.get());
  EXPECT_THAT(events, ElementsAre("began"));
  input_.tap(other.get());
  EXPECT_THAT(events, ElementsAre("began", "ended"));
}

TEST_F(InputDispatcherTest, aTrackpadScrollsAlongOneAxisForTheWholeGesture) {
  auto page = add<UIScrollView>({0, 0, 400, 600});
  page->setContentSize({400, 5000});
  auto shelf = add<UIScrollView>({0, 0, 400, 200}, page);
  shelf->setContentSize({5000, 200});
  const auto turn = [&](CGPoint delta, std::uint32_t modifiers = 0) {
    input_.wheelTurned({100, 100}, delta, modifiers);
    RunLoop::main().run(0.02);
    return CGPoint{shelf->contentOffset().x, page->contentOffset().y};
  };
  // Equal parts count as vertical. {30, 9} then goes mostly sideways, but its 31 points stay below
  // the 40 that change the axis, so only its 9 are scrolled: 21 + 9 = 30.
  EXPECT_EQ(turn({1, 1}), (CGPoint{0, 1}));
  EXPECT_EQ(turn({2, 20}), (CGPoint{0, 21}));
  EXPECT_EQ(turn({30, 9}), (CGPoint{0, 30}));
  RunLoop::main().run(1);
  EXPECT_EQ(turn({30, 9}), (CGPoint{30, 30}));
  // After the pause {30, 9} has made the gesture sideways. {1, 20} puts about 20 points aside, too
  // few; {1, 30} makes it {2, 50}, over 40, and that same turn already scrolls down by 30.
  EXPECT_EQ(turn({1, 20}), (CGPoint{31, 30}));
  EXPECT_EQ(turn({1, 30}), (CGPoint{31, 60})) << "a clear way is meant";
  RunLoop::main().run(1);
  // Shift turns {0, 60} into {60, 0}: 31 + 60 = 91.
  EXPECT_EQ(turn({0, 60}, KeyModifiers::shift), (CGPoint{91, 60}));
}
}

}
