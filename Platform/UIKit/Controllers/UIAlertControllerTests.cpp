/*
 * Presents alerts and sheets on a window and answers them with touches and keys, checking which
 * handler runs, how often and when. The fixture supplies window and page; handlers made by note
 * write to done. After each input settle lets the run loop carry out the dismissal and the
 * handler, and then done is compared.
 */
#include "Platform/UIKit/Controllers/UIAlertController.h"

#include <gmock/gmock.h>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UITextField.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
using testing::ElementsAre;

class UIAlertControllerTest : public testing::Test {
 protected:
  UIAlertControllerTest() {
    resetUIKit();
    window->setRootViewController(page);
    window->makeKeyAndVisible();
    RunLoop::main().turn();
  }
  ~UIAlertControllerTest() override {
    window->setHidden(true);
    resetUIKit();
  }
  // Checks the moment as well: if the page still presents something when the handler runs, the
  // entry reads "remove too early" and the comparison fails.
  Block note(const std::string& what) {
    return [this, what] { done.push_back(what + (page->presentedViewController() ? " too early" : "")); };
  }
  void press(const Ref<UIAlertController>& alert, const std::string& title) {  // where a finger would
    // Searches the view tree with a stack and taps the first accessible element with that label.
    // Views that carry the label but are no element themselves are passed over.
    for (std::vector<Ref<UIView>> views{alert->view()}; !views.empty();) {
      auto view = views.back();
      views.pop_back();
      if (view->accessibilityLabel() == title && view->isAccessibilityElement())
        return InputDispatcher::shared().tap(view.get());
      for (auto& subview : view->subviews()) views.push_back(subview);
    }
    ADD_FAILURE() << "no " << title;
  }
  // Half a second is meant to outlast the animation, after which the handler runs.
  void settle() { RunLoop::main().run(0.5); }

  Ref<UIWindow> window = make<UIWindow>();
  Ref<UIViewController> page = make<UIViewController>();
  std::vector<std::string> done;
};

TEST_F(UIAlertControllerTest, runsOneHandlerWhenItIsGoneAndForgetsTheOthers) {
  // Watches the object without keeping it, to show at the end whether the handlers have been let
  // go.
  Weak<Object> captured;
  {
    auto object = make<Object>();
    captured = object;
    auto alert = make<UIAlertController>("Remove Download?", std::nullopt, UIAlertControllerStyle::alert);
    auto next = make<UIAlertController>("Removed", std::nullopt, UIAlertControllerStyle::alert);
    // Presents the next alert from inside the handler, which needs the first one to be gone from
    // the page.
    auto remove = [=, this] {
      note("remove")();
      page->present(next, true);
    };
    // This handler holds its own alert, a circle that only dropping the handler can break.
    alert->addAction(make<UIAlertAction>("Cancel", UIAlertActionStyle::cancel, [object, alert] {}));
    alert->addAction(make<UIAlertAction>("Remove", UIAlertActionStyle::destructive, remove));
    page->present(alert, true);
    settle();
    InputDispatcher::shared().tap(window.get(), CGPoint{5, 5});
    settle();
    EXPECT_EQ(page->presentedViewController(), alert);  // it wants an answer
    press(alert, "Remove");
    // The second answer arrives while the first is being carried out, and must be ignored.
    alert->tap(*alert->actions().front());
    settle();
    EXPECT_THAT(done, ElementsAre("remove"));
    EXPECT_EQ(page->presentedViewController(), next);
  }
  InputDispatcher::shared().tap(window.get(), CGPoint{5, 5});  // one without actions goes
  settle();
  EXPECT_EQ(page->presentedViewController(), nullptr);
  // The Cancel handler never ran, yet what it captured is free.
  EXPECT_TRUE(captured.expired());
}

TEST_F(UIAlertControllerTest, beginsWithCancelWhereTwoButtonsStandSideBySide) {
  // Both orders of adding must give the same place on screen.
  for (const bool isCancelFirst : {true, false}) {
    const auto alert = make<UIAlertController>("Remove?", std::nullopt, UIAlertControllerStyle::alert);
    const auto cancel = make<UIAlertAction>("Cancel", UIAlertActionStyle::cancel, note("cancel"));
    const auto remove = make<UIAlertAction>("Remove", UIAlertActionStyle::destructive, note("remove"));
    for (const auto& action : {isCancelFirst ? cancel : remove, isCancelFirst ? remove : cancel})
      alert->addAction(action);
    page->present(alert, true);
    settle();
    // Hits the lower left corner, 20 points in from both edges, where the left button stands.
    InputDispatcher::shared().tap(alert->view().get(), CGPoint{20, alert->view()->bounds().maxY() - 20});
    settle();
  }
  EXPECT_THAT(done, ElementsAre("cancel", "cancel"));
}

TEST_F(UIAlertControllerTest, takesTextAndReturn) {
  auto alert = make<UIAlertController>("Add a Show by URL", std::nullopt, UIAlertControllerStyle::alert);
  auto follow = make<UIAlertAction>("Follow", UIAlertActionStyle::default_, note("follow"));
  // Return finds the preferred action but tap turns it away, so the alert must still be there
  // after the first line is typed.
  follow->setEnabled(false);
  alert->addTextField([](UITextField& field) { field.setPlaceholder("URL"); });
  alert->addAction(follow);
  alert->setPreferredAction(follow);
  page->present(alert, true);
  InputDispatcher::shared().type("example.com\n");
  settle();
  EXPECT_EQ(page->presentedViewController(), alert);
  follow->setEnabled(true);
  // The first Return answers and the second comes too late, so "follow" is noted once.
  InputDispatcher::shared().type("\n\n");
  settle();
  EXPECT_THAT(done, ElementsAre("follow"));
  // None of the three Returns has ended up in the text.
  EXPECT_EQ(alert->textFields().front()->text(), "example.com");
}

TEST_F(UIAlertControllerTest, countsEscapeAsCancel) {
  // In the first pass the only action is destructive, which Escape must not trigger, so the alert
  // stays; in the second, "Keep" takes it.
  for (bool canBeCancelled : {false, true}) {
    auto alert = make<UIAlertController>("Remove?", std::nullopt, UIAlertControllerStyle::alert);
    alert->addTextField([](UITextField&) {});
    alert->addAction(make<UIAlertAction>("Remove", UIAlertActionStyle::destructive, note("remove")));
    if (canBeCancelled) alert->addAction(make<UIAlertAction>("Keep", UIAlertActionStyle::cancel, note("keep")));
    page->present(alert, true);
    settle();
    InputDispatcher::shared().keyPressed({Key::escape});
    settle();
    EXPECT_EQ(page->presentedViewController() == nullptr, canBeCancelled);
    // Clears away the alert that stayed, so the next pass can present its own; no handler runs for
    // this.
    page->dismiss(false);
  }
  EXPECT_THAT(done, ElementsAre("keep"));
}

TEST_F(UIAlertControllerTest, takesReturnAndEscapeForItsOnlyButton) {
  // There is no cancel action here: both keys reach the button because it is the only one and not
  // destructive.
  for (const auto key : {Key::enter, Key::escape}) {
    const auto alert = make<UIAlertController>("Nothing was found", std::nullopt, UIAlertControllerStyle::alert);
    alert->addAction(make<UIAlertAction>("OK", UIAlertActionStyle::default_, note("ok")));
    page->present(alert, true);
    settle();
    InputDispatcher::shared().keyPressed({key});
    settle();
  }
  EXPECT_THAT(done, ElementsAre("ok", "ok"));
}

TEST_F(UIAlertControllerTest, countsATapBesideASheetAsCancel) {
  auto sheet = make<UIAlertController>(std::nullopt, std::nullopt, UIAlertControllerStyle::actionSheet);
  // A sheet has its popover controller before it is presented, so a caller can set it up in time.
  EXPECT_NE(sheet->popoverPresentationController(), nullptr);
  EXPECT_EQ(sheet->modalPresentationStyle(), UIModalPresentationStyle::custom);
  sheet->addAction(make<UIAlertAction>("Cancel", UIAlertActionStyle::cancel, note("cancel")));
  sheet->addAction(make<UIAlertAction>("Report", UIAlertActionStyle::default_, note("report")));
  page->present(sheet, true);
  settle();
  // The point lies outside the sheet, and the tap must run the cancel handler rather than merely
  // close it.
  InputDispatcher::shared().tap(window.get(), CGPoint{5, 5});
  settle();
  EXPECT_THAT(done, ElementsAre("cancel"));
}
}

}
