/*
 * Checks the header buttons by placing them in a real navigation bar in a window, then tapping
 * them and looking at what the recording services, logs and accessibility posts have noted. The
 * fixture's show turns an item into the view that the bar displays. Standalone buttons and the
 * rules of the follow button's state are tested directly, without the bar.
 */
#include "CorvinaStoreUI/Headers/HeaderButtonItems.h"

#include <gmock/gmock.h>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Models/HeaderButtonItem.h"
#include "AppFamily/MercatorKit/Models/ShowOffer.h"
#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "CorvinaStoreUI/Controls/Bars/MXShadowlessNavigationBar.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/BookmarkNavButton.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/FollowNavButton.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controllers/UINavigationItem.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/MenuPresenter.h"
#include "Platform/UIKit/Controls/UIFeedbackGenerator.h"
#include "Platform/UIKit/UIAccessible.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Item = HeaderButtonItem;
using testing::ElementsAre;

// Refuses a menu for all models, which is how a test gets a context menu button that can't be
// made.
struct MenulessEpisodes : RecordingEpisodeController {
  bool hasMenu(Model) override { return false; }
};

struct HeaderButtonItemsTest : testing::Test {
  HeaderButtonItemsTest() {
    resetSystem();
    graph = testObjectGraph();
    library = graph->inject<RecordingLibrary>();
    window->addSubview(bar);
    window->makeKeyAndVisible();
  }
  // Takes the key window off the screen, so that it doesn't receive the taps of the next test.
  ~HeaderButtonItemsTest() override { window->setHidden(true); }

  // Lays the item out beside a back button, so that a touch area is tested with a neighbour close
  // by. The bar needs its frame and a turn of the run loop before the view has its final size.
  Ref<UIView> show(Item item) {
    const auto barItem = makeBarButtonItem(item, page, graph),
               neighbour = makeBarButtonItem({Item::Back()}, page, graph);
    const auto navigationItem = make<UINavigationItem>();
    navigationItem->setRightBarButtonItems({barItem, neighbour});
    bar->setItems({navigationItem}, false);
    bar->setFrame({{0, 47}, bar->sizeThatFits(window->bounds().size)});
    RunLoop::main().turn();
    return barItem->viewForBar();
  }
  Ref<BaseObjectGraph> graph;
  Ref<RecordingLibrary> library;
  Ref<UIViewController> page = make<UIViewController>();
  Ref<UIWindow> window = make<UIWindow>();
  Ref<MXShadowlessNavigationBar> bar = make<MXShadowlessNavigationBar>(CGRect{});
};

TEST_F(HeaderButtonItemsTest, aShowIsFollowedAndThenHasAMenu) {
  const auto button = as<FollowNavButton>(show({Item::Follow{"show"}}));
  ASSERT_TRUE(button);
  EXPECT_EQ(button->accessibilityLabel(), "Follow");
  // The button starts wide, with its word written out, and shrinks to the round size once the show
  // is followed.
  EXPECT_GT(button->bounds().width(), 60);
  InputDispatcher::shared().tap(button.get());
  EXPECT_THAT(FeedbackLog::played(), ElementsAre("notification success"));
  // Straight after the tap the button is only loading. The library's answer is seen after the run
  // loop has had time to run.
  EXPECT_EQ(button->accessibilityIdentifier(), "corvina.followNavButton[followState=loading]");
  RunLoop::main().run(2);
  EXPECT_THAT(library->calls(), ElementsAre("follow(show, false)"));
  EXPECT_EQ(button->accessibilityLabel(), "Following");
  EXPECT_EQ(button->bounds().size, GlyphButton::navBarSize);

  InputDispatcher::shared().tap(button.get());
  RunLoop::main().run(1);
  EXPECT_TRUE(MenuPresenter::shared().isOpen());
  EXPECT_EQ(MenuPresenter::shared().elements().size(), 2u);
  MenuPresenter::shared().close();
  RunLoop::main().run(1);
  // The second tap opened the menu and did not follow again, so the library still has just the one
  // call.
  EXPECT_EQ(library->calls().size(), 1u);
}

TEST_F(HeaderButtonItemsTest, anEpisodeIsSavedAndSaysSo) {
  const OrrinId episode{"42"};
  const auto button = as<BookmarkNavButton>(show({Item::Bookmark{episode}}));
  ASSERT_TRUE(button);
  // Kept for comparison, so that the test doesn't depend on the wording of the value.
  const auto before = button->accessibilityValue();
  InputDispatcher::shared().tap(button.get());
  EXPECT_THAT(library->calls(), ElementsAre("setBookmarked(42, true)"));
  // Drops what was posted up to now, so that only the change of state below can account for a
  // post.
  UIAccessibility::reset();
  // The test makes the change of state itself: the tap is checked by the call it records, the new
  // look by this transition.
  library->episodeBookmarkStateController()->stateMachine(episode)->transition(EpisodeBookmarkState::bookmarked);
  RunLoop::main().run(1);
  EXPECT_EQ(button->glyph(), Glyph::HeaderButtons::bookmarked);
  EXPECT_NE(button->accessibilityValue(), before);
  ASSERT_FALSE(UIAccessibility::posted().empty());
  EXPECT_EQ(UIAccessibility::posted().back().object.lock(), button);
}

TEST_F(HeaderButtonItemsTest, everyRoundButtonHasANameAndIsBigEnoughToHit) {
  const auto action = make<FlowAction>(FlowPage::search);
  // Shown as a glyph, the button may speak this title but must not draw it, which is checked
  // below.
  action->setTitle("A title that would lie across the symbol");
  const std::vector<Item> items{{Item::Back()},
                                {Item::UpNextSettings()},
                                {Item::Follow{"show"}},
                                {Item::Download{"episode"}},
                                {Item::Bookmark{OrrinId{"42"}}},
                                {Item::ActionButton{action, true}},
                                {Item::ContextMenu{make<ShowOffer>()}}};
  for (const auto& item : items) {
    // Names the kind by its index in the variant, as a failure in the loop would not tell which
    // item it was.
    SCOPED_TRACE(item.type.index());
    const auto button = show(item);
    EXPECT_NE(button->accessibilityLabel().value_or(""), "");
    const auto symbol = as<UIButton>(button);
    // Null for views that aren't UIButtons, and the check for a title then passes by itself.
    EXPECT_FALSE(symbol && symbol->title(UIControl::State::normal));
    EXPECT_EQ(button->bounds().height(), 28);
    EXPECT_GE(button->bounds().width(), 28);
    // The points lie 6 above, 5 below and 6 to the right of a button 28 high, all within the 8
    // points by which its touch area is widened.
    for (const CGPoint beside : {CGPoint{14, -6}, CGPoint{14, 33}, CGPoint{button->bounds().width() + 6, 14}}) {
      const auto hit = window->hitTest(button->convertTo(CGRect(beside, {}), window.get()).origin, nullptr);
      // The hit may be a view inside the button, so being contained in it is enough.
      EXPECT_TRUE(hit && button->contains(*hit));
    }
  }
}

TEST_F(HeaderButtonItemsTest, headersPlaceOnlySomeOfThem) {
  LogCapture log;
  for (const Item& item : {Item{Item::Download{"episode"}}, Item{Item::Bookmark{OrrinId{"42"}}},
                           Item{Item::ContextMenu{make<ShowOffer>()}}}) {
    const auto button = as<StyledHeaderButton>(makeStandaloneButton(item, graph));
    ASSERT_TRUE(button);
    EXPECT_EQ(button->platterFillColor(), Theme::tintedPlatterColor());
  }
  // Still empty here, so the lines counted below come from the refusals alone.
  EXPECT_TRUE(log.lines().empty());
  EXPECT_FALSE(makeStandaloneButton({Item::Edit()}, graph));
  EXPECT_FALSE(makeBarButtonItem({Item::Edit()}, page, graph)) << "nobody would hear of it";
  // A graph with the menuless controller added, used only for the last two calls; the fixture's
  // own graph stays in use for the others.
  const auto menuless = graph->adding(Dependency::satisfying<EpisodeControllerProtocol>(make<MenulessEpisodes>()));
  EXPECT_FALSE(makeStandaloneButton({Item::ContextMenu{make<ShowOffer>()}}, menuless));
  // The one line is from the edit item that headers don't support. Neither the edit item without a
  // handler nor the standalone menu button added one.
  EXPECT_EQ(log.lines().size(), 1u);
  EXPECT_FALSE(makeBarButtonItem({Item::ContextMenu{make<ShowOffer>()}}, page, menuless));
  // In the bar, the same failure to make a menu button is logged.
  EXPECT_EQ(log.lines().size(), 2u);
}

TEST_F(HeaderButtonItemsTest, saysWhatDownloadsOfAFollowedShowDo) {
  using Kind = FollowButtonState::Kind;
  using Downloads = FollowButtonState::AutoDownload;
  const FollowState followed{FollowState::Kind::followed}, paused{FollowState::Kind::followed, true};
  // Reduces each case to the three things that decide it: the follow state, the limit of downloads
  // and the room left on the device.
  const auto downloads = [](const FollowState& state, int limit, CapacityLevel level) {
    return FollowButtonState::from(state, {limit}, level).autoDownload;
  };
  EXPECT_EQ(downloads(followed, 5, CapacityLevel::enough), Downloads::on);
  EXPECT_EQ(downloads(paused, 5, CapacityLevel::enough), Downloads::paused);
  // Little room has the same effect as pausing by hand, though the show itself isn't paused.
  EXPECT_EQ(downloads(followed, 5, CapacityLevel::low), Downloads::paused);
  // A limit of 0 comes first: the show is paused as well, yet its downloads count as off.
  EXPECT_EQ(downloads(paused, 0, CapacityLevel::enough), Downloads::off);

  const FollowButtonState loading{Kind::loading}, follow{Kind::follow};
  EXPECT_TRUE(follow.changesNothingAfter(follow));
  EXPECT_FALSE(follow.changesNothingAfter(loading));
  // Loading counts as a change even after loading, whereas follow after follow does not.
  EXPECT_FALSE(loading.changesNothingAfter(loading));
}

}
}
