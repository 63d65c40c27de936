/*
 * Taps buttons in a visible window and compares their spinners with what a recording page was
 * asked to run. The fixture builds page and window, and its tap lays out, sends the touch and lets
 * the run loop work. One test leads two kinds of button through the life of an action: without a
 * runner, started, tapped again, ended, emptied and refilled. The other checks that an emptied
 * link does nothing.
 */
#include "CorvinaStoreUI/Controls/IntermediateButton.h"

#include <gmock/gmock.h>

#include "AppFamily/MercatorKit/Actions/LibraryActions.h"
#include "CorvinaStoreUI/Actions/Testing.h"
#include "CorvinaStoreUI/Controls/ChevronButton.h"
#include "CorvinaStoreUI/Controls/CircularProgressView.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/RoundHeaderButton.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/VEVButtonContainer.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

struct IntermediateButtonTest : testing::Test {
  IntermediateButtonTest() {
    resetSystem();
    window->addSubview(page);
    window->makeKeyAndVisible();
  }
  // Takes the window off the screen before the next test puts up its own.
  ~IntermediateButtonTest() override { window->setHidden(true); }
  void tap(const Ref<UIView>& view) {
    // A view that was just added needs its final frame before a touch can find it.
    window->layoutIfNeeded();
    InputDispatcher::shared().tap(view.get());
    RunLoop::main().run(0.1);
  }
  Ref<RecordingPage> page = make<RecordingPage>(CGRect(0, 0, 390, 844));
  Ref<UIWindow> window = make<UIWindow>();
};

TEST_F(IntermediateButtonTest, isBusyUntilItsActionIsThrough) {
  const auto round = make<RoundHeaderButton>(CGRect(20, 100, 200, 44));
  const auto vibrant = make<VEVButtonContainer>(VEVButtonStyle{.spinnerSize = CGSize{20, 20}});
  vibrant->setFrame({20, 200, 200, 44});
  // The round button is its own content button, while the other one holds its button inside, so
  // both the default hooks and the overridden ones are run.
  for (const auto& view : {Ref<UIView>(round), Ref<UIView>(vibrant)}) {
    const auto button = as<IntermediateButton>(view);
    const auto action = make<ChannelOfferAction>();
    action->setTitle("Subscribe");
    button->setAction(action);
    EXPECT_EQ(button->contentButton()->titleLabel()->text(), "Subscribe");
    tap(view);  // there is nobody yet who could run it
    // Both outcomes are right: without a runner the spinner needn't have been made at all.
    EXPECT_TRUE(!button->progressView() || button->progressView()->isHidden());
    page->addSubview(view);
    // Both passes share the page, so the counts below have to start from nothing.
    page->runner->actions.clear();
    tap(view);
    ASSERT_TRUE(button->progressView());
    EXPECT_FALSE(button->progressView()->isHidden());
    EXPECT_EQ(button->progressView()->tintColor(), button->contentButton()->titleLabel()->textColor());
    // The 20 comes from the style above, the 28 from the default away from the Mac.
    EXPECT_EQ(button->progressView()->bounds().width(), view == vibrant ? 20 : 28);
    // The action is still running, so this tap must be swallowed and the count stay at 1.
    tap(view);
    EXPECT_EQ(page->runner->actions.size(), 1u);
    action->performCompletionHandlers(false);
    RunLoop::main().run(0.1);
    EXPECT_TRUE(button->progressView()->isHidden());
    // The end of the first run must leave the button usable: the second run makes the count 2 and
    // isn't ended here.
    tap(view);
    EXPECT_EQ(page->runner->actions.size(), 2u);
    // Emptied in the middle of that run, the button must drop its spinner without waiting for the
    // end.
    button->setAction(nullptr);
    EXPECT_TRUE(button->progressView()->isHidden());
    // Started without a tap, so the spinner can come only from setAction asking whether the action
    // runs.
    action->begin();
    button->setAction(action);  // as when a row comes back
    EXPECT_FALSE(button->progressView()->isHidden());
    // Success ends the spinner just as the failure above did.
    action->performCompletionHandlers(true);
    RunLoop::main().run(0.1);
    EXPECT_TRUE(button->progressView()->isHidden());
  }
}

TEST_F(IntermediateButtonTest, aReusedLinkLeadsNowhereWithoutAction) {
  const auto link = make<ChevronButton>(CGRect(20, 100, 200, 40));
  page->addSubview(link);
  const auto action = make<Action>();
  action->setTitle("Last Show");
  link->setAction(action);
  tap(link);
  EXPECT_EQ(page->runner->actions.size(), 1u);
  // The count stays at 1 after this, so the old handler went along with the title.
  link->setAction(nullptr);
  tap(link);
  EXPECT_EQ(page->runner->actions.size(), 1u);
  EXPECT_EQ(link->title(), std::nullopt);
}

}
}
