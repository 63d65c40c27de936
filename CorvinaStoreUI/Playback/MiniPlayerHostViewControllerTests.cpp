#include "CorvinaStoreUI/Playback/MiniPlayerHostViewController.h"

#include <gmock/gmock.h>

#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controls/UIInteraction.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// Records the insets it is given and holds one interaction, which tearDown() gives away and leaves
// null, so a later match proves that setUp() brought it back.
struct TestMiniPlayer : UIViewController, MiniPlayerControllerProtocol {
  UIEdgeInsets insets{};
  Ref<UIInteraction> interaction = make<UIInteraction>();
  void setContentInsets(UIEdgeInsets insets) override { this->insets = insets; }
  Ref<UIInteraction> tearDown() override { return std::exchange(interaction, nullptr); }
  void setUp(Ref<UIInteraction> interaction) override { this->interaction = std::move(interaction); }
};

TEST(MiniPlayerHostViewControllerTest, keepsRoomForThePlayerUnderWhateverItShows) {
  resetSystem();
  const auto player = make<TestMiniPlayer>();
  const auto first = make<UIViewController>(), second = make<UIViewController>();
  const auto host = make<MiniPlayerHostViewController>(first, player);
  const auto window = make<UIWindow>();
  window->setRootViewController(host);
  window->makeKeyAndVisible();
  RunLoop::main().run(1);
  // The first pass sets the controller that is already there and must change nothing; the second
  // really replaces it.
  for (const auto& content : {first, second}) {
    host->setContentViewController(content);
    RunLoop::main().run(1);
    EXPECT_EQ(content->parent(), host);
    EXPECT_EQ(content->view()->frame(), host->view()->bounds());
    EXPECT_EQ(content->view()->safeAreaInsets().bottom, 34 + 65);  // the phone's own, and the player
    // The last subview is the frontmost, so the player must still cover content that was added
    // after it.
    EXPECT_EQ(host->view()->subviews().back(), player->view());
  }
  // The replaced controller must have been let go.
  EXPECT_FALSE(first->parent());
  EXPECT_EQ(player->view()->frame(), CGRect(0, 844 - 34 - 65, 390, 34 + 65));
  EXPECT_EQ(player->insets, (UIEdgeInsets{0, 20, 0, 20}));

  const auto interaction = host->tearDown();
  EXPECT_TRUE(interaction);
  host->setUp(interaction);
  EXPECT_EQ(player->interaction, interaction);
  window->setHidden(true);
}

}
}
