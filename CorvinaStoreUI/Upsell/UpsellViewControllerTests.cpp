/*
 * Checks what an offer's page sells, when it closes, where it leads and whether its texts and
 * buttons fit. The fixture runs a whole test app: an offer is opened through a flow action, its
 * buttons are tapped through the input dispatcher, and the outcome is read from the recorded
 * library calls and metrics events. The layout tests at the end partly do without the app and
 * present the page over a bare window. Device, text size and recorders are shared state, so each
 * test starts by resetting the system.
 */
#include "CorvinaStoreUI/Upsell/UpsellViewController.h"

#include <gmock/gmock.h>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/LibraryActions.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Base/ModelReader.h"
#include "AppFamily/MercatorKit/Metrics/Recorders.h"
#include "AppFamily/MercatorKit/Models/UpsellInformation.h"
#include "AppFamily/MercatorKit/Models/UpsellSubscriptionPlan.h"
#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "CorvinaStoreUI/Controls/GlyphButton.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/RoundHeaderButton.h"
#include "CorvinaStoreUI/Navigation/FlowNavigationController.h"
#include "CorvinaStoreUI/Navigation/RootSplitViewController.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "CorvinaStoreUI/Upsell/UpsellArtwork.h"
#include "CorvinaStoreUI/Upsell/UpsellInfoContainerView.h"
#include "CorvinaStoreUI/Upsell/UpsellSubscriptionPlanButton.h"
#include "CorvinaStoreUI/Upsell/UpsellSubscriptionPlansView.h"
#include "CorvinaStoreUI/Upsell/UpsellTitleBar.h"
#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The size given is the picture's own, which sets its proportions. The braces in the template stay
// unfilled here.
ArtworkModel picture(const std::string& name, CGSize size) {
  return {.urlTemplate = "https://catalogue.example/art/" + name + "/{w}x{h}{c}.{f}",
          .width = size.width,
          .height = size.height,
          .backgroundColor = UIColor::rgb(0.1, 0.2, 0.4)};
}

// The title doubles as the id and the buy parameters of the action, so a recorded purchase can be
// compared with the title of the plan directly.
Ref<UpsellSubscriptionPlan> plan(const std::string& title, const std::string& price) {
  const auto plan = make<UpsellSubscriptionPlan>();
  plan->setTitle(title);
  plan->setSubtitle(price);
  plan->setCtaTitle("Buy " + title);
  const auto action = make<ChannelOfferAction>();
  action->setUniqueId(title);
  action->setBuyParams(title);
  plan->setOfferAction(action);
  return plan;
}

// Goes through the JSON reader instead of the setters, so that the rules for dropping or keeping
// incomplete plans apply. A document that can't be parsed makes value() fail.
std::vector<Ref<UpsellSubscriptionPlan>> plansIn(const std::string& document) {
  JSONContext context;
  const JSON offer{{"subscriptionPlans", parseJSON(document).value()}};
  return fromJSON<UpsellInformation>(offer, context).value()->subscriptionPlans();
}

// Takes zero to three plans; a larger number would fill the list with null plans. With two or
// three, Yearly is the recommended one. With one, just Monthly is left and nothing is recommended.
Ref<UpsellInformation> offer(int plans, int covers) {
  const auto offer = make<UpsellInformation>();
  offer->setTitle("Lantern Late");
  offer->setSubtitle("2.99 a month. Cancel whenever you like.");
  offer->setCaption("Lanternfold");
  offer->setCtaTitle("Subscribe");
  offer->setProductId("lantern");
  offer->setSeeAllAction(make<FlowAction>(FlowPage::shows));
  std::vector all{plan("Monthly", "2.99 a month"), plan("Yearly", "29.99 a year"), plan("Family", "49.99 a year")};
  // All three plans exist at this point, so index 1 is valid even if the resize below drops that
  // plan.
  all[1]->setRecommended(true);
  all[1]->setCallout("Best value");
  all.resize(plans);
  offer->setSubscriptionPlans(all);
  std::vector<ArtworkModel> shows;
  for (int i = 0; i < covers; i++) shows.push_back(picture("soup-weather", {600, 600}));
  offer->setShowGridArtworks(shows);
  return offer;
}

// Returns the page before it is presented. The presentation waits in the main queue, so the caller
// still has to make the window visible and let the run loop turn before it looks at the layout.
Ref<UpsellViewController> showOver(const Ref<UIWindow>& window, const Ref<UpsellInformation>& offer) {
  const auto root = make<UIViewController>();
  window->setRootViewController(root);
  const auto page = make<UpsellViewController>(offer, startServicesOfTestApp());
  page->setModalPresentationStyle(UIModalPresentationStyle::formSheet);
  // Captures root and page by value, which keeps both alive until the block has run.
  DispatchQueue::main().async([=] { root->present(page, false); });
  return page;
}

struct UpsellPageTest : testing::Test {
  UpsellPageTest() { start(Device::phone()); }
  void start(const Device& device) {
    // The old app goes before the system is reset and the new one comes after it, so the new app
    // starts from fresh state and no two apps exist at once.
    app.reset();
    resetSystem();
    app = make<TestApp>(device);
  }
  // Takes the same way as the app: a flow action whose page depends on whether the offer confirms
  // a found subscription. The result is null if nothing was presented, hence the ASSERT_TRUE in
  // some tests.
  Ref<UpsellViewController> open(const Ref<UpsellInformation>& information) {
    const auto flow = make<FlowAction>(information->isForConfirmationSheet() ? FlowPage::singleSubscriptionConfirmation
                                                                             : FlowPage::upsell);
    flow->setPageData(information);
    flow->setPresentationContext(FlowPresentationContext::presentModalFormSheet);
    app->run(flow);
    const auto sheet = app->splitView()->presentedViewController();
    // The presented controller is a container, and the page is its first child.
    return sheet ? as<UpsellViewController>(sheet->children().front()) : nullptr;
  }
  // Lets the main loop run after the tap, so that purchases, animations and closing have happened
  // before the test looks.
  void tap(const Ref<UIView>& view) {
    InputDispatcher::shared().tap(view.get());
    RunLoop::main().run(2);
  }
  bool isOpen() const { return app->splitView()->presentedViewController() != nullptr; }
  // Reads what was bought, in order, from the text of the recorded calls. "purchaseItem(" has 13
  // characters, so in "purchaseItem(Yearly, ..." the name starts at 13, the comma is at 19, and 19
  // - 13 = 6 characters give "Yearly".
  std::vector<std::string> purchases() const {
    std::vector<std::string> purchases;
    for (const auto& call : app->graph()->inject<RecordingLibrary>()->calls())
      if (call.starts_with("purchaseItem(")) purchases.push_back(call.substr(13, call.find(',') - 13));
    return purchases;
  }
  // Empty both when nothing was recorded and when the last event has no name.
  std::string lastEvent() const {
    const auto events = app->graph()->inject<InMemoryMetricsRecorder>()->events();
    return events.empty() ? "" : stringAt(events.back(), "name").value_or("");
  }

  Ref<TestApp> app;
};

// Covers which plan is marked at first, what the button says, and that a tap on another plan
// changes what is bought. The marked plan and the bought one must agree each time.
TEST_F(UpsellPageTest, buysThePlanThatIsMarked) {
  struct Case {
    const char* name;
    // A plain function pointer, so the lambdas below can't capture anything and work on the offer
    // alone.
    void (*change)(UpsellInformation& offer);
    std::string bought, title;
  };
  // The first recommended plan wins, and its own words replace those of the offer on the button.
  // With no recommended plan that can be bought, the first plan is marked and the button keeps the
  // offer's "Subscribe".
  const Case cases[] = {
      {"one recommended", [](UpsellInformation&) {}, "Yearly", "Buy Yearly"},
      {"none", [](UpsellInformation& offer) { offer.subscriptionPlans()[1]->setRecommended(false); }, "Monthly",
       "Subscribe"},
      {"both", [](UpsellInformation& offer) { offer.subscriptionPlans()[0]->setRecommended(true); }, "Monthly",
       "Buy Monthly"},
      {"one not for sale", [](UpsellInformation& offer) { offer.subscriptionPlans()[1]->setOfferAction(nullptr); },
       "Monthly", "Subscribe"},
      {"another action", [](UpsellInformation& offer) { offer.setCtaAction(plan("Weekly", "")->offerAction()); },
       "Yearly", "Buy Yearly"},
      {"a single plan",
       [](UpsellInformation& offer) {
         // Without plans the offer's own action is bought. In the case above, the plans take
         // precedence over that same action.
         offer.setSubscriptionPlans({});
         offer.setCtaAction(plan("Weekly", "")->offerAction());
       },
       "Weekly", "Subscribe"},
      {"a button without a title",
       [](UpsellInformation& offer) {
         offer.setSubscriptionPlans({});
         offer.setCtaTitle("");
         offer.setCtaAction(plan("Weekly", "")->offerAction());
         // The offer has no words for the button here, so those of the action are used.
         offer.ctaAction()->setTitle("Try It");
       },
       "Weekly", "Try It"},
      {"a single plan without words",
       [](UpsellInformation& offer) {
         offer.setCtaTitle("");
         // Neither the offer nor the plan has any words, yet the button must not be blank. It also
         // shows that a plan without a name is kept when it is the only one.
         offer.setSubscriptionPlans(plansIn(R"([{"offerAction": {"buyParams": "Weekly"}}])"));
       },
       "Weekly", "Subscribe"},
      {"plans without words for the button",
       [](UpsellInformation& offer) {
         offer.setCtaTitle("");
         // With the button's words gone from both the offer and its plans, the name of the marked
         // plan is what remains.
         for (const auto& plan : offer.subscriptionPlans()) plan->setCtaTitle("");
       },
       "Yearly", "Yearly"}};
  for (const auto& each : cases) {
    SCOPED_TRACE(each.name);
    // A new app for each case, or the purchases of the case before would still be in the recorder.
    start(Device::phone());
    const auto information = offer(2, 0);
    // The change comes before the page is opened, since the title and the mark are checked as they
    // are at first.
    each.change(*information);
    const auto page = open(information);
    ASSERT_TRUE(page);
    const auto& info = page->infoContainerView();
    // Gathers the titles of all selected buttons rather than the first, so that two marked plans
    // would fail the test. Reads the buttons anew at each call.
    const auto marked = [&] {
      std::vector<std::string> titles;
      if (info->upsellSubscriptionPlansView())
        for (const auto& button : info->upsellSubscriptionPlansView()->subscriptionPlanButtons())
          if (button->isSelected()) titles.push_back(button->subscriptionPlan()->title());
      return titles;
    };
    EXPECT_EQ(info->subscribeButton()->title(UIControl::State::normal), each.title);
    tap(info->subscribeButton());
    EXPECT_THAT(purchases(), ElementsAre(each.bought));
    // The rest needs plan buttons, which an offer without a plans view doesn't have.
    if (!info->upsellSubscriptionPlansView()) continue;
    EXPECT_THAT(marked(), ElementsAre(each.bought));
    // The first plan is Monthly in each case that gets here with several plans. Where Monthly was
    // bought already, the list must hold it twice.
    tap(info->upsellSubscriptionPlansView()->subscriptionPlanButtons()[0]);
    tap(info->subscribeButton());
    EXPECT_THAT(purchases(), ElementsAre(each.bought, "Monthly"));
    EXPECT_THAT(marked(), ElementsAre("Monthly"));
  }
  // Two of the three come through. The same lack of words was accepted above for a plan that stood
  // alone.
  EXPECT_EQ(plansIn(R"([{"title": "Yearly"}, {"subtitle": "3.99 a month"}, {}])").size(), 2U)
      << "beside others, each needs a name";
  start(Device::phone());
  // No plans and no action of the offer's own either, so the button hides instead of doing
  // nothing.
  EXPECT_TRUE(open(offer(0, 0))->infoContainerView()->subscribeButton()->isHidden()) << "with nothing to buy";
}

// A purchase that is still under way when the page opens must block a second one, and its failure
// must free the page again.
TEST_F(UpsellPageTest, sellsNothingTwiceThatIsOpenedAgainTooSoon) {
  const auto information = offer(2, 0);
  const auto& monthly = information->subscriptionPlans()[0]->offerAction();
  // Begun before the page exists, as if the offer had been closed and opened again during the
  // purchase.
  monthly->begin();
  const auto info = open(information)->infoContainerView();
  const auto& plans = info->upsellSubscriptionPlansView()->subscriptionPlanButtons();
  tap(plans[1]);
  tap(info->subscribeButton());
  // The mark is on Monthly, the plan being bought, though Yearly is the recommended one. Tapping
  // Yearly didn't move it.
  EXPECT_TRUE(plans[0]->isSelected());
  EXPECT_THAT(purchases(), IsEmpty());
  // Reports failure, so nothing was bought and the plans can be chosen again. After this the same
  // two taps do buy Yearly.
  monthly->performCompletionHandlers(false);
  RunLoop::main().run(1);
  tap(plans[1]);
  tap(info->subscribeButton());
  EXPECT_THAT(purchases(), ElementsAre("Yearly"));
}

// The three ways out run one after another in the same app, so each step relies on the one before
// having closed its page.
TEST_F(UpsellPageTest, closesByItsCrossByItsLinkAndAfterThePurchase) {
  for (const auto& device : {Device::phone(), Device::tablet(), Device::mac()}) {
    SCOPED_TRACE(device.size.width);
    start(device);
    tap(open(offer(2, 5))->artworkHeader()->titleBar()->closeButton());
    EXPECT_FALSE(isOpen());
    EXPECT_EQ(lastEvent(), "upsellDismissClickEvent");
    tap(open(offer(1, 0))->infoContainerView()->seeAllButton());
    EXPECT_FALSE(isOpen());
    // The channel's page was pushed on top of the root, which makes two.
    EXPECT_EQ(app->stack()->viewControllers().size(), 2u);

    const auto page = open(offer(2, 0));
    const auto library = app->graph()->inject<RecordingLibrary>();
    // Somebody else's product must not close the page. The next announcement carries "lantern",
    // the product id of the offer.
    library->announceEntitledProducts({"another"});
    RunLoop::main().run(1);
    EXPECT_TRUE(isOpen());
    // The page has to go even when it isn't the topmost controller, and what it presents has to go
    // with it.
    page->present(make<UIViewController>(), false);  // such as the receipt
    library->announceEntitledProducts({"another", "lantern"});
    RunLoop::main().run(2);
    EXPECT_FALSE(isOpen());
  }
}

// Here the two buttons change their roles: the main one leads to the channel and the other just
// closes. Nothing may be bought, although the offer still carries its plans.
TEST_F(UpsellPageTest, aSubscriptionThatWasFoundLeadsToItsChannel) {
  const auto found = offer(2, 0);
  found->setForConfirmationSheet(true);
  found->setCtaTitle("See Channel");
  const auto page = open(found);
  EXPECT_FALSE(page->infoContainerView()->upsellSubscriptionPlansView());
  tap(page->infoContainerView()->seeAllButton());  // "Not Now"
  EXPECT_FALSE(isOpen());
  // Still the root alone, so this button closed the page without following the see-all action.
  EXPECT_EQ(app->stack()->viewControllers().size(), 1u);
  tap(open(found)->infoContainerView()->subscribeButton());
  EXPECT_FALSE(isOpen());
  EXPECT_EQ(app->stack()->viewControllers().size(), 2u);
  EXPECT_THAT(purchases(), IsEmpty());

  // Without that action there is no channel to go to. The main button hides, and the other must
  // still close the page.
  found->setSeeAllAction(nullptr);
  const auto withoutChannel = open(found)->infoContainerView();
  EXPECT_TRUE(withoutChannel->subscribeButton()->isHidden());
  tap(withoutChannel->seeAllButton());
  EXPECT_FALSE(isOpen());
}

// Each offer stands for a different header: a logo over covers, an editorial picture, a cover
// before a dark or a light background, and none with long texts. Beyond the pictures, no text may
// be cut off in any form.
TEST(UpsellPage, looksRightInEachForm) {
  resetSystem();
  const auto withLogo = offer(2, 5), editorial = offer(1, 1), cover = offer(2, 2), light = offer(1, 0);
  withLogo->setLogoArtwork(picture("lantern-nameplate", {400, 100}));
  withLogo->setBackgroundColor(UIColor::rgb(0.08, 0.13, 0.24));
  editorial->setBackgroundArtwork(picture("saltmarsh-sheet", {1080, 1080}));
  editorial->setBackgroundArtworkIsFromEditorial(true);
  cover->setBackgroundArtwork(picture("ledger", {400, 400}));
  light->setBackgroundArtwork(picture("orbitale", {400, 400}));
  light->setBackgroundColor(UIColor::rgb(0.8, 0.95, 0.97));
  // Three plans with a long title and long prices, to crowd the page as far as this set goes.
  const auto wordy = offer(3, 0);
  wordy->setTitle("The Lantern Late Society for Sleepless Travellers");
  for (const auto& plan : wordy->subscriptionPlans()) plan->setSubtitle("CHF 12.50 pro Monat nach der Probewoche");
  for (const auto& [name, information] :
       {std::pair("logo", withLogo), std::pair("picture", editorial), std::pair("cover", cover),
        std::pair("light cover", light), std::pair("three plans", wordy)})
    showInEachForm(
        std::string("offer with ") + name, [&](const Ref<UIWindow>& window) { showOver(window, information); },
        [&](const Ref<UIWindow>& window, const std::string& form) {
          EXPECT_THAT(cutTexts(*window), IsEmpty()) << name << ", " << form;
        });
}

// Runs two lists of names in four sizes and two text sizes, sixteen pages in all. The list of
// plans may scroll, but no name may be cut and the marked plan must be in view.
TEST_F(UpsellPageTest, plansKeepTheirNamesAndCanAllBeChosen) {
  const std::vector<std::string> english{"Monthly", "Yearly", "Yearly with Friends"},
      german{"Monatsabonnement", "Jahresabonnement", "Familienjahresabonnement",
             "Fördermitgliedschaft für Freundinnen und Freunde", "Studierendenabonnement"};
  for (const auto& names : {english, german})
    for (const CGSize size : {CGSize{390, 844}, {320, 568}, {844, 390}, {568, 320}})
      for (const auto textSize :
           {UIContentSizeCategory::large, UIContentSizeCategory::accessibilityExtraExtraExtraLarge}) {
        SCOPED_TRACE(names.back() + " at " + std::to_string(int(size.width)) + ", text size " +
                     std::to_string(int(textSize)));
        auto device = Device::phone();
        device.size = size;
        start(device);
        // Has to follow start(), which resets the system, and come before the page is opened.
        UIContentSizeCategoryPreference::system().setPreferredContentSizeCategory(textSize);
        const auto information = offer(0, 0);
        std::vector<Ref<UpsellSubscriptionPlan>> plans;
        for (const auto& name : names) {
          plans.push_back(plan(name, "29.90 a year"));
          plans.back()->setCtaTitle("Buy");
        }
        // The last plan is the hardest to show: if the list is too long for its view, it must
        // already be scrolled down when the page opens.
        plans.back()->setRecommended(true);
        information->setSubscriptionPlans(plans);
        const auto page = open(information);
        ASSERT_TRUE(page);
        EXPECT_THAT(cutTexts(*page->view()), IsEmpty());
        const auto& view = page->infoContainerView()->upsellSubscriptionPlansView();
        // True when the whole button lies within the visible part of the list. The edge is widened
        // by one point on each side, so that rounding doesn't count as being cut off.
        const auto isSeen = [&](const Ref<UIView>& button) {
          const auto place = button->convertTo(button->bounds(), view.get());
          return view->bounds().insetBy(-1, -1).intersection(place) == place;
        };
        const auto& buttons = view->subscriptionPlanButtons();
        EXPECT_TRUE(isSeen(buttons.back())) << "which would be bought";
        // The first plan may be out of view now. It must be reachable, and a tap there must land
        // on it.
        view->scrollToTop(false);
        EXPECT_TRUE(isSeen(buttons.front()));
        tap(buttons.front());
        EXPECT_TRUE(buttons.front()->isSelected());
      }
}

// Three devices with three pairs of offer and text size, each taken through five window sizes.
// What is needed to buy or leave must stay within the window without scrolling.
TEST(UpsellPage, keepsPriceAndButtonsInLowAndNarrowWindows) {
  resetSystem();
  const auto withLogo = offer(2, 5), cover = offer(2, 0);
  withLogo->setLogoArtwork(picture("lantern-nameplate", {400, 100}));
  cover->setBackgroundArtwork(picture("ledger", {400, 400}));
  for (const auto& device : {Device::phone(), Device::tablet(), Device::mac()})
    for (const auto& [information, textSize] : {std::pair(withLogo, UIContentSizeCategory::large),
                                                {cover, UIContentSizeCategory::large},
                                                {withLogo, UIContentSizeCategory::accessibilityExtraExtraExtraLarge}}) {
      device.becomeCurrent();
      // Set after the device has become current and before the page is made, so that the first
      // layout uses it.
      UIContentSizeCategoryPreference::system().setPreferredContentSizeCategory(textSize);
      const auto window = make<UIWindow>();
      const auto page = showOver(window, information);
      window->makeKeyAndVisible();
      // The same page goes through the sizes in turn, so each layout starts from the remains of
      // the one before, as when a device is turned or a window is dragged.
      for (const CGSize size : {CGSize{844, 390}, {320, 480}, {700, 360}, {390, 844}, {320, 568}}) {
        SCOPED_TRACE(CorvinaKit::describe(device.size) + " to " + CorvinaKit::describe(size));
        // A copy, so the other traits of the device stay and the next size starts from the
        // original again.
        auto turned = device;
        turned.size = size;
        turned.becomeCurrent();
        RunLoop::main().run(2);
        const auto& info = page->infoContainerView();
        for (const Ref<UIView>& view : {Ref<UIView>(info->subscribeButton()), Ref<UIView>(info->seeAllButton()),
                                        info->subviews()[0], Ref<UIView>(info->upsellSubscriptionPlansView()),
                                        Ref<UIView>(page->artworkHeader()->titleBar()->closeButton())}) {
          // In window coordinates, which a null target stands for. The intersection equals the
          // place itself just when nothing sticks out.
          const auto place = view->convertTo(view->bounds(), nullptr);
          EXPECT_EQ(place.intersection(CGRect({}, size)), place)
              << typeName(*view) << " at " << CorvinaKit::describe(place);
          // A view squeezed to no height would pass the check above, so it also needs some height.
          EXPECT_GT(place.height(), 10) << typeName(*view);
        }
        EXPECT_THAT(cutTexts(*info), IsEmpty());
      }
      // Takes the window off the screen before the next round makes its own.
      window->setHidden(true);
    }
  // The last device and text size would otherwise carry over into whichever test runs next.
  resetSystem();
}

}
}
