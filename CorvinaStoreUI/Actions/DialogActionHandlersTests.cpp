/*
 * Opens dialogs in a whole app on a tablet and works them as a listener would, with typing, keys
 * and taps, then checks what was called, sent or left on the screen. The base fixture runs an
 * action and hands back the alert that came up, and a tap on one of its buttons also runs the main
 * loop, since some answers are only dealt with there. The request tests add a form that each of
 * them may change before opening it.
 */
#include "CorvinaStoreUI/Actions/DialogActionHandlers.h"

#include <gmock/gmock.h>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/RequestActions.h"
#include "AppFamily/MercatorKit/Store/FileStoreDataProvider.h"
#include "CorvinaStoreUI/Controls/Overflow/ModelViewOverflowViewController.h"
#include "CorvinaStoreUI/Navigation/RootSplitViewController.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"
#include "Platform/UIKit/Controllers/UIAlertController.h"
#include "Platform/UIKit/Controllers/UIPopoverPresentationController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UITextField.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::ElementsAre;
using Texts = std::vector<std::optional<std::string>>;

struct DialogActionHandlersTest : testing::Test {
  DialogActionHandlersTest() {
    resetSystem();
    app = make<TestApp>(Device::tablet());
  }

  // Answers null if nothing is presented or if it isn't an alert, so a test asserts the result
  // before it looks inside.
  Ref<UIAlertController> open(const Ref<Action>& action, Any from = {}) const {
    app->run(action, std::move(from));
    return as<UIAlertController>(app->splitView()->presentedViewController());
  }
  static void tap(const Ref<UIAlertController>& alert, const std::string& title) {
    // Goes through a copy of the buttons, since the tap may close the alert while the loop is
    // still running. A title that no button has taps nothing, which shows only in the expectations
    // that follow.
    for (const auto& action : std::vector(alert->actions()))
      if (action->title() == title) alert->tap(*action);
    RunLoop::main().run(2);
  }
  // The action notes its title when it runs. The list is held by reference and has to outlive the
  // action, while the title is copied.
  static Ref<ClosureAction> noting(std::vector<std::string>& calls, const std::string& title) {
    return make<ClosureAction>(title, [&calls, title](const Any&) { calls.push_back(title); });
  }
  Ref<TestApp> app;
};

TEST_F(DialogActionHandlersTest, sheetsOpenBesideTheirSenderAndRunWhatIsChosen) {
  std::vector<std::string> calls;
  const auto sheet = make<SheetAction>();
  const auto remove = noting(calls, "Remove"), current = noting(calls, "Newest First");
  remove->setPresentationStyle(ActionPresentationStyle::destructive);
  current->setPresentationStyle(ActionPresentationStyle::checked);
  sheet->setActions({remove, current});
  const auto button = make<UIView>(CGRect{10, 20, 40, 20});
  app->page()->view()->addSubview(button);

  const auto shown = open(sheet, button);
  ASSERT_TRUE(shown);
  // The view passed as the sender is what the sheet points at.
  EXPECT_EQ(shown->popoverPresentationController()->sourceView(), button);
  EXPECT_EQ(shown->actions()[0]->style(), UIAlertActionStyle::destructive);
  EXPECT_TRUE(shown->actions()[1]->isChecked());
  tap(shown, "Newest First");
  EXPECT_THAT(calls, ElementsAre("Newest First"));
  EXPECT_FALSE(app->splitView()->presentedViewController());
}

TEST_F(DialogActionHandlersTest, aQuestionIsAnsweredOnceByTextOrCancel) {
  std::vector<std::string> calls;
  Texts answers;
  const auto question = make<TextFieldAction>();
  question->setOkButtonTitle("Save");
  question->setCancelable(true);
  // The closure hands back an action each time, even for no text, so the test can tell an answer
  // that was taken from an action that was run.
  question->setOkClosure([&](const std::optional<std::string>& text) {
    answers.push_back(text);
    return noting(calls, "saved");
  });
  question->setCancelClosure([&] { return noting(calls, "cancelled"); });

  auto shown = open(question);
  ASSERT_TRUE(shown);
  // The field takes typing as soon as the alert is up, without a tap on it first.
  InputDispatcher::shared().type("Night");
  tap(shown, "Save");
  // Opening the same question again starts with an empty field; "Night" from the first round isn't
  // kept.
  shown = open(question);
  tap(shown, "Save");  // empty: nothing follows
  tap(open(question), "Cancel");
  // Three openings give two answers, because Cancel doesn't call the closure for OK. They give two
  // actions, because the one handed back for the empty text was not run.
  EXPECT_THAT(answers, ElementsAre("Night", std::nullopt));
  EXPECT_THAT(calls, ElementsAre("saved", "cancelled"));
}

TEST_F(DialogActionHandlersTest, withoutANameThereIsNothingToSave) {
  Texts answers;
  const auto question = make<TextFieldAction>();
  question->setOkButtonTitle("Save");
  question->setAsksForName(true);
  question->setOkClosure([&](const std::optional<std::string>& text) -> Ref<Action> {
    answers.push_back(text);
    return nullptr;
  });
  const auto shown = open(question);
  ASSERT_TRUE(shown);
  auto& input = InputDispatcher::shared();
  // The question isn't cancelable, so this is its only button.
  const auto save = shown->actions().front();
  EXPECT_FALSE(save->isEnabled());
  input.type("  ");
  EXPECT_FALSE(save->isEnabled());
  // The key would press the preferred button, but that is disabled by the two spaces, so the alert
  // stays and no answer is given.
  input.keyPressed({Key::enter});
  RunLoop::main().run(1);
  EXPECT_TRUE(app->splitView()->presentedViewController());
  input.type("N");
  EXPECT_TRUE(save->isEnabled());
  input.keyPressed({Key::enter});
  RunLoop::main().run(1);
  // The spaces only count when deciding whether there is a name. The text itself arrives
  // untrimmed.
  EXPECT_THAT(answers, ElementsAre("  N"));
}

// Stands in the panel with a fixed height of 300 at whatever width it is offered. Its content
// doesn't matter, so apply() leaves it empty.
struct LongText : UICollectionViewCell, AnyOverflowModelView {
  CGSize size(const Ref<ExpressibleByJSON>&, const PageTraitEnvironment&, CGSize fitting) override {
    return {fitting.width, 300};
  }
  void apply(const Ref<ExpressibleByJSON>&, bool, bool) override {}
};

TEST_F(DialogActionHandlersTest, panelsOpenAgainAndAgain) {
  const auto graph = app->graph();
  const auto cell = [](CGRect frame) -> Ref<UICollectionViewCell> { return make<LongText>(frame); };
  // The second round shows that closing a panel leaves the app ready to open the next, with its
  // own transition again.
  for (int round = 0; round < 2; ++round) {
    app->run(make<OverflowAction>(make<Model>(), cell, graph));
    const auto panel = as<ModelViewOverflowViewController>(app->splitView()->presentedViewController());
    ASSERT_TRUE(panel);
    EXPECT_TRUE(panel->transitioningDelegate());
    panel->dismissAnimated();
    RunLoop::main().run(2);
    EXPECT_FALSE(app->splitView()->presentedViewController());
  }
  // Without a function that makes the cell there is nothing to show, and no panel opens.
  app->run(make<OverflowAction>(make<Model>(), nullptr, graph));
  EXPECT_FALSE(app->splitView()->presentedViewController());
}

struct RequestFormTest : DialogActionHandlersTest {
  RequestFormTest() {
    form->setUrl("https://catalogue.example/report");
    // Only the reason is required and limited. The name is neither, so it can stay empty without
    // holding back the OK button.
    form->setParameters({{.key = "reason", .isRequired = true, .maximumLength = 6}, {.key = "name"}});
    const auto failure = make<AlertAction>();
    failure->setTitle("Not sent");
    failure->setCancelable(true);
    form->setFailureAction(failure);
  }
  const Ref<HttpTemplateAction> form = make<HttpTemplateAction>();
};

TEST_F(RequestFormTest, sendsOnceAllThatIsRequiredIsThere) {
  const auto store = app->graph()->inject<FileStoreDataProvider>();
  const auto shown = open(form);
  ASSERT_TRUE(shown);
  // Cancel comes first in the form, so OK is the second button.
  const auto ok = shown->actions()[1];
  EXPECT_FALSE(ok->isEnabled());
  InputDispatcher::shared().type("a");
  EXPECT_TRUE(ok->isEnabled());
  // The button follows the text both ways: once the only letter is deleted, the required field is
  // empty again and OK is disabled.
  InputDispatcher::shared().keyPressed({.key = Key::backspace});
  EXPECT_FALSE(ok->isEnabled());
  InputDispatcher::shared().type("toolong");  // a sixth letter doesn't fit, nor does the seventh
  EXPECT_EQ(shown->textFields()[0]->text(), "toolo");
  form->setParameters({});  // others may change the action meanwhile

  const LogCapture log;
  tap(shown, "OK");
  // The fields are those that the form had when it opened. The empty name is sent as well, and
  // name comes before reason although the form lists them the other way round.
  EXPECT_EQ(store->requests().back().url.absoluteString(), "https://catalogue.example/report?name=&reason=toolo");
  // Without this check the loop below would pass on an empty log and show nothing about what was
  // typed.
  EXPECT_FALSE(log.lines().empty());
  for (const auto& line : log.lines()) EXPECT_THAT(line.publicMessage, testing::Not(testing::HasSubstr("toolo")));
}

TEST_F(RequestFormTest, isCancelledByEscape) {
  ASSERT_TRUE(open(form));
  InputDispatcher::shared().keyPressed({Key::escape});
  RunLoop::main().run(1);
  EXPECT_FALSE(app->splitView()->presentedViewController());
}

// Without fields OK can be tapped at once. With no address to send to, the failure action runs,
// and its alert is what is presented next.
TEST_F(RequestFormTest, saysSoWhenThereIsNothingToSend) {
  const LogCapture log;
  form->setUrl("");
  form->setParameters({});
  tap(open(form), "OK");
  const auto failure = as<UIAlertController>(app->splitView()->presentedViewController());
  ASSERT_TRUE(failure);
  EXPECT_EQ(failure->title(), "Not sent");
}

}
}
