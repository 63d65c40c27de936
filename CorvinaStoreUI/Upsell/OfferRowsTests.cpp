// The rows by which pages offer a subscription, or pass on a message of the store.
#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Metrics/Recorders.h"
#include "CorvinaStoreUI/Actions/Testing.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "CorvinaStoreUI/Upsell/EpisodeUpsellBannerCell.h"
#include "CorvinaStoreUI/Upsell/HMSBannerCell.h"
#include "Platform/Foundation/LSApplicationWorkspace.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// Gives the tests a page with a controller, in a visible window with the test app's services
// running. The view, page and window are member initialisers and so exist before resetSystem runs,
// while the graph is assigned after it. The view's runner records the actions that rows send,
// which lets a test read what a tap has set off.
struct OfferRowsTest : testing::Test {
  OfferRowsTest() {
    resetSystem();
    graph = startServicesOfTestApp();
    page->setView(view);
    window->setRootViewController(page);
    window->makeKeyAndVisible();
  }
  ~OfferRowsTest() override { window->setHidden(true); }

  Ref<BaseObjectGraph> graph;
  Ref<RecordingPage> view = make<RecordingPage>();
  Ref<UIViewController> page = make<UIViewController>();
  Ref<UIWindow> window = make<UIWindow>();
};

// Taps the same spot twice, first without and then with a dismiss action. The end of the row must
// belong to the offer as long as it cannot be declined, and to the cross as soon as it can.
TEST_F(OfferRowsTest, ofEpisodesOpenTheOfferAndCanBeDeclined) {
  // The titles tell the recorded actions apart. They are also required, since tapAtEnd
  // dereferences the title.
  const auto titled = [](const std::string& title) {
    const auto action = make<Action>();
    action->setTitle(title);
    return action;
  };
  const auto offer = make<EpisodeUpsellBannerModel>();
  offer->setPrimaryAction(titled("open"));
  const auto cell = make<EpisodeUpsellBannerCell>(CGRect(0, 100, 350, 64));
  view->addSubview(cell);
  const auto tapAtEnd = [&] {
    // Applied anew on each call, because the test changes the same offer object between taps.
    cell->applyModel(offer);
    // The cross has to be in its place before the tap looks for what lies under the point.
    window->layoutIfNeeded();
    // Drops what the former tap recorded, so that entry 0 belongs to this one. If the tap sets off
    // nothing, at(0) throws and the test fails there.
    view->runner->actions.clear();
    // The row is 350 wide, so 346 is 4 points from its end.
    InputDispatcher::shared().tap(cell.get(), CGPoint{346, 50});  // beside the cross, if there is one
    return *view->runner->actions.at(0)->title();
  };
  EXPECT_EQ(tapAtEnd(), "open");
  offer->setDismissAction(titled("decline"));
  EXPECT_EQ(tapAtEnd(), "decline");
}

TEST_F(OfferRowsTest, inEachForm) {
  // The fixture's window steps aside, as showInEachForm hands over windows of its own; the
  // lambdas' parameter hides the member of the same name.
  window->setHidden(true);
  showInEachForm(
      "offer rows",
      [&](const Ref<UIWindow>& window) {
        const auto offer = make<EpisodeUpsellBannerModel>();
        offer->setSubscriptionTitle("Lantern Late");
        offer->setShowSpecificUpsellCopy("More of The 23:40 Sleeper with Lantern Late.");
        // An empty action is enough to make the row dismissible, so the long copy is tested with
        // less room beside it.
        offer->setDismissAction(make<Action>());
        const auto row = make<EpisodeUpsellBannerCell>(CGRect(20, 100, 350, Platform::preferred(64.0, 66.0)));
        row->applyModel(offer);
        const auto request = make<HMSDialogRequest>();
        request->setIdentifier("welcome");
        request->setTitle("Pick up where you left off");
        request->setMessage("Your shows and your place in every episode are kept on this device.");
        request->setActions({{"go", "Your Account", {}}});
        const auto message = make<HMSBannerCell>(CGRect(20, 200, 350, 250));
        message->configure({}, graph);
        message->applyModel(request);
        window->addSubview(row);
        window->addSubview(message);
      },
      [](const Ref<UIWindow>& window, const std::string& form) {
        // The matcher prints the texts that were cut, and the form tells in which setting it
        // happened.
        EXPECT_THAT(cutTexts(*window), testing::IsEmpty()) << form;
      });
}

// Follows a message from its arrival on the page to its removal: its controller becomes a child of
// the page's, its button opens the URL and is recorded, and taking the cell away leaves the page
// without children.
TEST_F(OfferRowsTest, withMessagesBelongToThePageWhileTheyAreOnIt) {
  const auto request = make<HMSDialogRequest>();
  request->setIdentifier("welcome");
  request->setActions({{"go", "Go There", URL::parse("https://catalogue.example/account")}});
  const auto cell = make<HMSBannerCell>(CGRect(0, 100, 350, 120));
  cell->configure({}, graph);
  cell->applyModel(request);
  view->addSubview(cell);
  RunLoop::main().run(1);
  const auto message = cell->messageViewController();
  EXPECT_EQ(message->parent(), page);
  // Applying the same request again must keep the controller, not put a second one in its place.
  cell->applyModel(request);
  EXPECT_EQ(cell->messageViewController(), message);

  // A std::function, because a lambda held by auto could not call itself by name. It searches
  // depth first, checks a view before what is inside it, and returns null if there is no button.
  std::function<Ref<UIButton>(const UIView&)> button = [&](const UIView& in) -> Ref<UIButton> {
    for (const auto& each : in.subviews()) {
      if (const auto found = as<UIButton>(each)) return found;
      if (const auto found = button(*each)) return found;
    }
    return nullptr;
  };
  InputDispatcher::shared().tap(button(*cell).get());
  // Lets the main loop finish what the tap has begun before requests and events are read.
  RunLoop::main().run(1);
  const auto& opened = LSApplicationWorkspace::defaultWorkspace().requests();
  // An ASSERT, since the next check reads entry 0 and must not run on an empty list.
  ASSERT_EQ(opened.size(), 1u);
  EXPECT_EQ(opened[0].target, "https://catalogue.example/account");
  const auto events = graph->inject<InMemoryMetricsRecorder>()->events();
  ASSERT_FALSE(events.empty());
  // Looks at the last event, as others may have been recorded before the tap. Its targetId is the
  // first field of the request's action, "go", and not the button's title.
  EXPECT_EQ(stringAt(events.back(), "targetType"), "banner");
  EXPECT_EQ(stringAt(events.back(), "targetId"), "go");

  cell->removeFromSuperview();
  EXPECT_THAT(page->children(), testing::IsEmpty());
}

}
}
