#include "CorvinaStoreUI/Controls/IntermediateButton.h"

#include <gmock/gmock.h>

#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Actions/LibraryActions.h"
#include "CorvinaStoreUI/Controls/ChevronButton.h"
#include "CorvinaStoreUI/Controls/MultiViewHostingPalette.h"
#include "CorvinaStoreUI/Controls/RoundHeaderButton.h"
#include "CorvinaStoreUI/Controls/VEVButtonContainer.h"
#include "CorvinaStoreUI/Playback/CircularProgressView.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaStoreUI {
namespace {

struct Runner : ActionRunner {
  void handle(Ref<Action> action, Any, Ref<UIView>) override { handled.push_back(action); }
  std::vector<Ref<Action>> handled;
};
struct Page : UIViewController, ActionRunnerProvider {
  Ref<ActionRunner> actionRunner() override { return runner; }
  Ref<Runner> runner = make<Runner>();
};

struct IntermediateButtonTest : testing::Test {
  IntermediateButtonTest() {
    resetSystem();
    window->setRootViewController(page);
    window->makeKeyAndVisible();
  }
  ~IntermediateButtonTest() override { window->setHidden(true); }
  void tap(const Ref<UIView>& view) {
    window->layoutIfNeeded();
    InputDispatcher::shared().tap(view.get());
    RunLoop::main().run(0.1);
  }
  Ref<Page> page = make<Page>();
  Ref<UIWindow> window = make<UIWindow>();
};

TEST_F(IntermediateButtonTest, isBusyUntilItsActionIsThrough) {
  const auto round = make<RoundHeaderButton>(CGRect(20, 100, 200, 44));
  const auto vibrant = make<VEVButtonContainer>(VEVButtonStyle{.spinnerSize = CGSize{20, 20}});
  vibrant->setFrame({20, 200, 200, 44});
  for (const auto& view : {Ref<UIView>(round), Ref<UIView>(vibrant)}) {
    const auto button = as<IntermediateButton>(view);
    const auto action = make<ChannelOfferAction>();
    button->setAction(action);
    tap(view);  // there is nobody yet who could run it
    EXPECT_TRUE(!button->progressView() || button->progressView()->isHidden());
    page->view()->addSubview(view);
    page->runner->handled.clear();
    tap(view);
    ASSERT_TRUE(button->progressView());
    EXPECT_FALSE(button->progressView()->isHidden());
    EXPECT_EQ(button->progressView()->tintColor(), button->contentButton()->titleLabel()->textColor());
    EXPECT_EQ(button->progressView()->bounds().width(), view == vibrant ? 20 : 28);
    tap(view);
    EXPECT_EQ(page->runner->handled.size(), 1u);
    action->performCompletionHandlers(false);
    RunLoop::main().run(0.1);
    EXPECT_TRUE(button->progressView()->isHidden());
    tap(view);
    EXPECT_EQ(page->runner->handled.size(), 2u);
    button->setAction(nullptr);
    EXPECT_TRUE(button->progressView()->isHidden());
  }
}

TEST_F(IntermediateButtonTest, aReusedLinkLeadsNowhereWithoutAction) {
  const auto link = make<ChevronButton>(CGRect(20, 100, 200, 40));
  page->view()->addSubview(link);
  const auto action = make<Action>();
  action->setTitle("Last Show");
  link->setAction(action);
  tap(link);
  EXPECT_EQ(page->runner->handled.size(), 1u);
  link->setAction(nullptr);
  tap(link);
  EXPECT_EQ(page->runner->handled.size(), 1u);
  EXPECT_EQ(link->title(), std::nullopt);
}

TEST_F(IntermediateButtonTest, aPaletteStaysAsHighAsTheViewThatShows) {
  const auto palette = make<MultiViewHostingPalette>();
  const auto scope = make<UIView>(), filter = make<UIView>();
  palette->add(scope, {.preferredHeight = 44, .insets = {8, 0, 4, 0}});
  palette->add(filter, {.preferredHeight = 30});
  palette->show(scope);
  EXPECT_EQ(palette->preferredHeight(), 56);
  palette->remove(filter);
  EXPECT_EQ(palette->preferredHeight(), 56);
  palette->show(filter);
  palette->remove(filter);
  EXPECT_EQ(palette->preferredHeight(), 56);
  palette->remove(scope);
  EXPECT_EQ(palette->preferredHeight(), 0);
}

}
}
