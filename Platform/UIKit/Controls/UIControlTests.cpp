/*
 * Checks the events of UIControl and of some controls built on it, by sending simulated input and
 * comparing a log of what was called. Handlers, tracking hooks and targets append words to one
 * shared list, so a single comparison covers both which calls came and in what order. The list is
 * cleared between the steps of a test, because taps and drags only add to it.
 */
#include "Platform/UIKit/Controls/UIControl.h"

#include <gmock/gmock.h>

#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Controls/UIProgressView.h"
#include "Platform/UIKit/Controls/UISegmentedControl.h"
#include "Platform/UIKit/Controls/UISwitch.h"
#include "Platform/UIKit/Controls/UITouch.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
using testing::ElementsAre;
using Event = UIControl::Event;

// Global because the helper classes below write to it without knowing the test; the fixture
// empties it for each one.
std::vector<std::string> heard;

class TracedControl : public UIControl {
 public:
  // Logs every call, even one that changes nothing, which is why a drag that ends outside shows
  // "plain" twice.
  void setHighlighted(bool isHighlighted) override {
    UIControl::setHighlighted(isHighlighted);
    heard.push_back(isHighlighted ? "highlight" : "plain");
  }
  bool beginTracking(UITouch&, UIEvent*) override {
    heard.push_back("begin");
    return true;
  }
  bool continueTracking(UITouch&, UIEvent*) override { return goesOn; }
  void endTracking(UITouch*, UIEvent*) override { heard.push_back("end"); }
  void cancelTracking(UIEvent*) override { heard.push_back("cancel"); }
  bool goesOn = true;
};

class Target : public Object {
 public:
  void first() { heard.push_back("first"); }
  // Takes a UIButton, so the log shows whether a sender of that type arrived.
  void second(UIButton* sender) { heard.push_back(sender ? "second" : "second without sender"); }
};

class UIControlTest : public testing::Test {
 protected:
  UIControlTest() {
    resetUIKit();
    // The log outlives each test, so whatever the last one left has to go. The window was made
    // before this body ran, but is shown only after the reset.
    heard.clear();
    window_->makeKeyAndVisible();
  }
  ~UIControlTest() override { resetUIKit(); }
  void log(UIControl& control, std::string name, std::uint32_t events) {
    // The name is captured by copy, since the action lives on after this call returns.
    control.addAction(make<UIAction>("", [name](UIAction&) { heard.push_back(name); }), events);
  }
  InputDispatcher& input_ = InputDispatcher::shared();
  Ref<UIWindow> window_ = make<UIWindow>(CGRect(0, 0, 400, 600));
  Ref<Target> target_ = make<Target>();
};

TEST_F(UIControlTest, tellsOfATouchInOrder) {
  auto control = make<TracedControl>(CGRect(100, 100, 100, 100));
  window_->addSubview(control);
  log(*control, "down", Event::touchDown);
  log(*control, "inside", Event::touchUpInside);
  log(*control, "outside", Event::touchUpOutside);
  log(*control, "exit", Event::touchDragExit);
  log(*control, "cancelled", Event::touchCancel);

  input_.tap(control.get());
  // Highlighting and tracking are over before the handlers for the tap run.
  EXPECT_THAT(heard, ElementsAre("begin", "highlight", "down", "plain", "end", "inside"));
  heard.clear();
  // The drag ends at x 150, beyond the control's width of 100. The first "plain" comes from
  // crossing the edge, the second from lifting the finger.
  input_.drag(control.get(), {50, 50}, {150, 50}, 2);
  EXPECT_THAT(heard, ElementsAre("begin", "highlight", "down", "plain", "exit", "plain", "end", "outside"));
  heard.clear();
  // The drag stays inside, so only the refusal to go on can end it. After the cancel no touch is
  // tracked, and the remaining input adds nothing.
  control->goesOn = false;
  input_.drag(control.get(), {50, 50}, {60, 50}, 2);
  EXPECT_THAT(heard, ElementsAre("begin", "highlight", "down", "plain", "cancel", "cancelled"));
}

TEST_F(UIControlTest, callsEachHandlerOnceInOrderOfAddition) {
  auto button = make<UIButton>(CGRect(0, 0, 100, 100));
  window_->addSubview(button);
  button->addTarget({target_.get(), &Target::first}, Event::primaryActionTriggered);
  // A tap on a button sends both of these events at once, yet the action must be heard once.
  log(*button, "action", Event::touchUpInside | Event::primaryActionTriggered);
  button->addTarget({target_.get(), &Target::second}, Event::touchUpInside);
  // The same target and method again, which must merge with the entry before.
  button->addTarget({target_.get(), &Target::second}, Event::touchUpInside);
  auto gone = make<Target>();
  button->addTarget({gone.get(), &Target::first}, Event::touchUpInside);
  // The button does not keep its targets alive, so this one is gone before the tap and must stay
  // silent.
  gone.reset();
  input_.tap(button.get());
  EXPECT_THAT(heard, ElementsAre("first", "action", "second"));

  auto control = make<UIControl>();
  control->addTarget({target_.get(), &Target::second}, Event::valueChanged);
  heard.clear();
  control->sendActions(Event::valueChanged);
  // The sender is a plain UIControl and not a UIButton, so the target gets null in its place.
  EXPECT_THAT(heard, ElementsAre("second without sender"));

  // Null stands for all handlers, but only for this event. "second" had no other and goes, while
  // "action" still has primaryActionTriggered and "first" never used touchUpInside.
  button->removeTarget(nullptr, Event::touchUpInside);
  heard.clear();
  input_.tap(button.get());
  EXPECT_THAT(heard, ElementsAre("first", "action"));
  button->removeTarget(nullptr, ~0u);
  EXPECT_FALSE(button->hasActions(~0u));
}

TEST_F(UIControlTest, survivesAHandlerThatRemovesEverything) {
  auto control = make<UIControl>(CGRect(0, 0, 100, 100));
  window_->addSubview(control);
  control->addAction(make<UIAction>("",
                                    [&](UIAction&) {
                                      heard.push_back("last");
                                      // Leaving the window in the middle of the send must not
                                      // cancel the touch, which has ended by now.
                                      control->removeFromSuperview();
                                      // Empties the events of the "never" handler while the send
                                      // is still going on, so its turn is skipped.
                                      control->removeTarget(nullptr, Event::touchUpInside);
                                      // Drops the test's own reference, so the control has to keep
                                      // itself alive until its touch methods return.
                                      control.reset();
                                    }),
                     Event::touchUpInside);
  log(*control, "never", Event::touchUpInside);
  input_.tap(control.get());
  EXPECT_THAT(heard, ElementsAre("last"));
}

TEST_F(UIControlTest, valuesReportOnlyWhatThePersonDoes) {
  auto toggle = make<UISwitch>(CGRect(0, 0, 50, 30));
  auto segments = make<UISegmentedControl>(std::vector<std::string>{"All", "Unplayed", "Saved"});
  segments->setFrame({0, 100, 300, 32});
  for (const Ref<UIControl>& control : {Ref<UIControl>(toggle), Ref<UIControl>(segments)}) {
    window_->addSubview(control);
    log(*control, "changed", Event::valueChanged);
  }
  // Values set by code must not send valueChanged, or a handler that sets the value could call
  // itself again.
  toggle->setOn(true);
  segments->setSelectedSegmentIndex(1);
  EXPECT_TRUE(heard.empty());

  input_.tap(toggle.get());
  EXPECT_FALSE(toggle->isOn());
  input_.tap(segments.get(), CGPoint{150, 16});  // selected already
  // The one entry is from the switch: x 150 of 300 falls in the middle segment, which was selected
  // already, and choosing it again is no change.
  EXPECT_EQ(heard.size(), 1);
  input_.tap(segments.get(), CGPoint{290, 16});
  EXPECT_EQ(segments->selectedSegmentIndex(), 2);
  segments->setSemanticContentAttribute(UIView::SemanticContentAttribute::forceRightToLeft);
  // The same point as before now falls on the first segment, because the order is mirrored.
  input_.tap(segments.get(), CGPoint{290, 16});
  EXPECT_EQ(segments->selectedSegmentIndex(), 0);
  EXPECT_EQ(heard.size(), 3);
  // There are only three segments, so 7 selects none, which reads back as -1.
  segments->setSelectedSegmentIndex(7);
  EXPECT_EQ(segments->selectedSegmentIndex(), -1);

  auto progress = make<UIProgressView>();
  // Values are kept within 0 and 1: 7 becomes 1 and -1 becomes 0. NaN compares false with
  // everything, so it could slip through a plain range check; it must become 0.
  for (auto [set, kept] : {std::pair(0.5, 0.5), {7.0, 1.0}, {-1.0, 0.0}, {std::nan(""), 0.0}}) {
    progress->setProgress(set);
    EXPECT_EQ(progress->progress(), kept);
  }
}
}

}
