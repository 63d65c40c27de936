/*
 * Checks which calls a child controller gets, and in which order, when a container embeds it by
 * hand and when the window is shown or hidden. Each test starts from a visible window with an
 * empty host, and the calls logged so far are thrown away. takeCalls() is read after each step, so
 * an expectation covers that step alone. A turn of the main run loop is needed before appearing is
 * complete.
 */
#include "Platform/UIKit/Controllers/UIViewController.h"

#include <gmock/gmock.h>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controllers/Testing.h"
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controllers/UINavigationItem.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
using testing::ElementsAre;

class Host : public UIViewController {  // embeds whatever content it has as soon as there is a view
 public:
  void viewDidLoad() override { embed(); }
  void setContent(Ref<UIViewController> content) {
    content_ = std::move(content);
    embed();
  }

 private:
  // Asking for view() may load it, which calls viewDidLoad() and so embed() again. addChild()
  // comes first so that the inner call finds the parent set and returns; otherwise the content
  // would be added twice.
  void embed() {
    if (!content_ || content_->parent().get() == this) return;
    addChild(content_);
    view()->addSubview(content_->view());
    content_->didMove(strong<UIViewController>(this));
  }
  Ref<UIViewController> content_{};
};

class UIViewControllerTest : public testing::Test {
 protected:
  // The host is shown without content, so the child is still untouched when a test begins.
  UIViewControllerTest() {
    resetUIKit();
    window->setRootViewController(host);
    window->makeKeyAndVisible();
    RunLoop::main().turn();
    takeCalls();
  }
  ~UIViewControllerTest() override {
    window->setHidden(true);
    resetUIKit();
  }
  Ref<UIWindow> window = make<UIWindow>();
  Ref<Host> host = make<Host>();
  Ref<LoggedController> child = make<LoggedController>("Child");
};

TEST_F(UIViewControllerTest, tellsAChildThatIsPutInAndTakenOutByHand) {
  // The host is already on screen, so the child is told that it will appear while its view is
  // added, before didMove(). That it did appear follows only with the next turn of the run loop.
  host->setContent(child);
  EXPECT_THAT(takeCalls(), ElementsAre("Child will move in", "Child loaded", "Child will appear", "Child did move in"));
  RunLoop::main().turn();
  EXPECT_THAT(takeCalls(), ElementsAre("Child did appear"));

  window->setHidden(true);
  EXPECT_THAT(takeCalls(), ElementsAre("Child will disappear", "Child did disappear"));
  window->setHidden(false);
  RunLoop::main().turn();
  EXPECT_THAT(takeCalls(), ElementsAre("Child will appear", "Child did appear"));

  // Taking out by hand goes in this order: announce, remove the view, then leave the parent.
  // Removing the view brings both disappearing calls at once, without a turn of the run loop.
  child->willMove(nullptr);
  child->view()->removeFromSuperview();
  child->removeFromParent();
  EXPECT_THAT(takeCalls(),
              ElementsAre("Child will move out", "Child will disappear", "Child did disappear", "Child did move out"));
}

// Here setContent() itself triggers the loading. Outside a window the child moves in but doesn't
// appear; those calls come once the host is made the root.
TEST_F(UIViewControllerTest, embedsOnceThoughLoadingDoesSoInTheMiddle) {
  auto unloaded = make<Host>();
  unloaded->setContent(child);
  EXPECT_EQ(unloaded->view()->subviews().size(), 1u);
  EXPECT_THAT(takeCalls(), ElementsAre("Child will move in", "Child loaded", "Child did move in"));
  window->setRootViewController(unloaded);
  RunLoop::main().turn();
  EXPECT_THAT(takeCalls(), ElementsAre("Child will appear", "Child did appear"));
}

TEST_F(UIViewControllerTest, lendsItsTitleAndEditingStateToTheBar) {
  child->setTitle("Shows");
  EXPECT_EQ(child->navigationItem()->title(), "Shows");
  auto edit = child->editButtonItem();
  EXPECT_EQ(edit->systemItem(), UIBarButtonSystemItem::edit);
  edit->tap();
  EXPECT_TRUE(child->isEditing());
  EXPECT_EQ(edit->title(), "Done");
  edit->tap();
  EXPECT_FALSE(child->isEditing());
  // Neither the title, the bar item nor editing may load the view as a side effect.
  EXPECT_FALSE(child->isViewLoaded());
}
}

}
