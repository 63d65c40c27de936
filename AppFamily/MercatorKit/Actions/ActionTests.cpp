/*
 * Tests the way from a tap on a button to the runner, which writes down its calls instead of
 * acting. The fixture puts the button into a view without a runner, inside a view with one, so a
 * tap also shows that the search climbs past a provider that has nothing to offer.
 */
#include "AppFamily/MercatorKit/Actions/Action.h"

#include <gmock/gmock.h>

#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Metrics/ClickMetricsEvent.h"
#include "AppFamily/Testing.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UIMenu.h"

namespace CorvinaKit::MercatorKit {
namespace {

using testing::ElementsAre;

struct RecordingRunner : ActionRunner {
  void sendMetrics(Ref<Action> action, Any, Ref<ImpressionsTracker>, Ref<UIView>,
                   std::optional<ChildAndParentLocation>) override {
    // The title is read without a check, so an action that is run in these tests must have one.
    calls.push_back("metrics " + *action->title());
  }
  void handle(Ref<Action> action, Any, Ref<UIView>) override { calls.push_back("handle " + *action->title()); }
  std::vector<std::string> calls;
};
struct RunnerView : UIView, ActionRunnerProvider {
  Ref<ActionRunner> actionRunner() override { return runner; }
  Ref<ActionRunner> runner;
};

struct ActionTest : testing::Test {
  ActionTest() {
    resetFamily();
    outer = make<RunnerView>();
    // The runner exists already: its member initializer ran before the body of this constructor.
    outer->runner = runner;
    inner = make<RunnerView>();  // without a runner, and so passed over
    outer->addSubview(inner);
    button = make<UIButton>();
    inner->addSubview(button);
  }
  static Ref<Action> action(const std::string& title) {
    const auto action = make<Action>();
    action->setTitle(title);
    return action;
  }
  Ref<RecordingRunner> runner = make<RecordingRunner>();
  Ref<RunnerView> outer, inner;
  Ref<UIButton> button;
};

TEST_F(ActionTest, runsTheLatestActionOfAButtonMetricsFirst) {
  setAction(*button, action("first"), false);
  setAction(*button, action("second"), true);
  button->sendActions(UIControl::Event::primaryActionTriggered);
  // The first action is gone and the second ran once, with its metrics ahead of the handling.
  EXPECT_THAT(runner->calls, ElementsAre("metrics second", "handle second"));
  EXPECT_EQ(button->title(UIControl::State::normal), "second");
  // A null action takes away the handler and, because of the last argument, the title.
  setAction(*button, nullptr, true);
  EXPECT_FALSE(button->hasActions(UIControl::Event::primaryActionTriggered));
  EXPECT_EQ(button->title(UIControl::State::normal), std::nullopt);
}

TEST_F(ActionTest, opensAMenuOfItsChildren) {
  const auto parent = action("parent"), submenu = action("submenu");
  // Having a child is what turns this action into a submenu, as no style asks for one.
  submenu->setMenuChildren({action("leaf")});
  submenu->menuChildren()[0]->setPresentationStyle(ActionPresentationStyle::destructive);
  parent->setMenuChildren({action("child"), submenu});
  setAction(*button, parent, false);
  ASSERT_TRUE(button->menu());
  EXPECT_TRUE(button->showsMenuAsPrimaryAction());
  const auto children = button->menu()->children();
  // Index 1 is the submenu, after the plain "child". Its first entry is the leaf.
  const auto leaf = as<UIAction>(as<UIMenu>(children.at(1))->children().at(0));
  EXPECT_TRUE(leaf->isDestructive());
  // The menu was made without a target, so the search for a runner starts at the button passed
  // here as sender.
  leaf->perform(button);
  EXPECT_THAT(runner->calls, ElementsAre("metrics leaf", "handle leaf"));
}

}
}
