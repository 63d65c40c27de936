/*
 * Drives the account page as a person would, with taps and keys sent through the input dispatcher,
 * while a store that reads files gives the answers. The fixture opens the page in a test app, and
 * its helpers find rows, write the credentials and collect texts. Tests let time pass by running
 * the main run loop, so the store's delays and the lengths of these runs belong together: changing
 * one can move a check to the wrong side of an answer. The last test does without the app and puts
 * the page into windows of many forms.
 */
#include "CorvinaStoreUI/Account/AccountViewController.h"

#include <gmock/gmock.h>

#include <cmath>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Store/FileStoreDataProvider.h"
#include "AppFamily/MercatorKit/Store/NetworkObserver.h"
#include "AppFamily/Services/ACAccountStore.h"
#include "CorvinaStoreUI/Account/AccountDetailCollectionViewCell.h"
#include "CorvinaStoreUI/Account/AccountSectionSupplementaryView.h"
#include "CorvinaStoreUI/Cells/TextInputCollectionViewCell.h"
#include "CorvinaStoreUI/Navigation/FlowNavigationController.h"
#include "CorvinaStoreUI/Navigation/RootSplitViewController.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Primitives/PageTraitEnvironment.h"
#include "CorvinaStoreUI/Shelves/DividerView.h"
#include "CorvinaStoreUI/Testing.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Foundation/LSApplicationWorkspace.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Controllers/UIAlertController.h"
#include "Platform/UIKit/Controllers/UINavigationBar.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UITextField.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

const URL accountURL = URL::parse("https://catalogue.example/account").value();
// Signing in asks this address, so a document or failure set for it decides how the attempt ends.
const URL sessionURL = URL::parse("https://catalogue.example/account/session").value();

struct AccountPageTest : testing::Test {
  AccountPageTest() {
    resetSystem();
    open(Device::phone());
  }
  void open(const Device& device) {
    // Lets go of the old page and app first. Assigning the new app directly would build it while
    // the old one is still alive.
    page = nullptr;
    app = nullptr;
    app = make<TestApp>(device);
    store = app->graph()->inject<FileStoreDataProvider>();
    app->run(make<FlowAction>(FlowPage::account));
    const auto stack = as<UINavigationController>(app->splitView()->presentedViewController());
    page = stack ? as<AccountViewController>(stack->topViewController()) : nullptr;
    ASSERT_TRUE(page);
  }
  // Null when the row isn't there or holds another kind of cell, which also tells the sign-in form
  // from the page of someone signed in.
  template <class Cell> Ref<Cell> row(NSInteger item, NSInteger section) const {
    return as<Cell>(page->collectionView()->cellForItem({item, section}));
  }
  // The rest is how long the run loop goes on after the tap. A rest of 0 lets a test act before
  // anything else happens.
  static void tap(const Ref<UIView>& view, double rest = 2) {
    ASSERT_TRUE(view);
    InputDispatcher::shared().tap(view.get());
    RunLoop::main().run(rest);
  }
  // The first enter moves on from the name to the password, so the second text needs no tap. It
  // stops before sending, so that tests can choose how to do that.
  void writeCredentials() {
    tap(row<TextInputCollectionViewCell>(0, 0)->textInputField(), 0);
    InputDispatcher::shared().type("ida");
    InputDispatcher::shared().keyPressed({Key::enter});
    InputDispatcher::shared().type("secret");
  }
  void signIn() {  // by the keys alone, once the first field has been tapped
    writeCredentials();
    InputDispatcher::shared().keyPressed({Key::enter});
  }
  // Walks the tree depth first and takes a label before its own subviews, so the order is that of
  // the view tree. Empty labels are left out, hidden ones are not.
  static std::vector<std::string> texts(const UIView& in) {
    std::vector<std::string> found;
    for (const auto& view : in.subviews()) {
      const auto label = as<UILabel>(view);
      if (label && !label->text().value_or("").empty()) found.push_back(*label->text());
      for (auto& text : texts(*view)) found.push_back(std::move(text));
    }
    return found;
  }

  // Members are destroyed in reverse order, so the page and the store references go before the
  // app.
  Ref<TestApp> app;
  Ref<FileStoreDataProvider> store;
  Ref<AccountViewController> page;
};

TEST_F(AccountPageTest, signsInAndOut) {
  EXPECT_TRUE(row<TextInputCollectionViewCell>(0, 0)->textInputField()->isFirstResponder()) << "to write at once";
  const auto button = row<AccountDetailCollectionViewCell>(0, 1);
  tap(button);
  EXPECT_FALSE(ACAccountStore::activeAccount()) << "without a name";
  // Holds the answer back for 1 second: the check after 0.5 falls while the request is under way,
  // and the ones after 3 more come when it has ended.
  store->setDelay(1);
  signIn();
  EXPECT_TRUE(page->authenticating());
  RunLoop::main().run(0.5);
  EXPECT_FALSE(row<TextInputCollectionViewCell>(1, 0)->textInputField()->isFirstResponder());
  RunLoop::main().run(3);
  EXPECT_FALSE(page->authenticating());
  EXPECT_EQ(ACAccountStore::activeAccount(), "ida");
  EXPECT_THAT(texts(*row<AccountDetailCollectionViewCell>(0, 0)), ElementsAre("ida", "Signed in"));

  // Something opened while signed in. Signing out has to bring the stack back to its root alone.
  app->stack()->pushViewController(make<UIViewController>(), false);
  tap(row<AccountDetailCollectionViewCell>(0, 1));
  EXPECT_FALSE(ACAccountStore::activeAccount());
  EXPECT_EQ(app->stack()->viewControllers().size(), 1u) << "nobody sees what ida has opened";
  ASSERT_TRUE(row<TextInputCollectionViewCell>(0, 0));
  EXPECT_EQ(row<TextInputCollectionViewCell>(0, 0)->textInputField()->text().value_or(""), "");
}

TEST_F(AccountPageTest, whoIsTypingGoesOnWhenItsSizeChanges) {
  // Types once before and once after the first change of width. The name has to end up as
  // "idaida", which fails if the focus doesn't come back after the reload.
  const auto type = [&](NSInteger item, const std::string& text) {
    tap(row<TextInputCollectionViewCell>(item, 0)->textInputField(), 0);
    for (const CGFloat width : {700, 390}) {
      InputDispatcher::shared().type(text);
      app->resize(width);
      // Looked up anew after each change, as the reload may have put another cell in this place.
      const auto cell = row<TextInputCollectionViewCell>(item, 0);
      EXPECT_EQ(cell->layoutMargins(), pageTraits(page)->pageMarginInsets());
    }
    EXPECT_EQ(row<TextInputCollectionViewCell>(item, 0)->textInputField()->text(), text + text);
  };
  type(0, "ida");
  type(1, "secret");
}

TEST_F(AccountPageTest, theLineBetweenTheFieldsBeginsAtTheirCaptions) {
  for (const auto size : {CGSize{390, 844}, CGSize{844, 390}}) {
    auto device = Device::phone();
    device.size = size;
    open(device);
    const auto cell = row<TextInputCollectionViewCell>(0, 0);
    ASSERT_TRUE(cell);
    // Takes the last subview of the content view for the line, so a view added after it would
    // upset this check.
    EXPECT_EQ(cell->contentView()->subviews().back()->frame().minX(), cell->textLabel()->frame().minX());
  }
}

TEST_F(AccountPageTest, saysWhatWentWrong) {
  // Tells by the tint whether the button invites a tap. It finds the label by its exact text, and
  // false can also mean that no label reads "Sign In".
  const auto offersToSignIn = [&] {
    const auto cell = row<AccountDetailCollectionViewCell>(0, 1);
    for (const auto& part : cell->contentView()->subviews())
      if (const auto label = as<UILabel>(part); label && label->text() == "Sign In")
        return label->textColorFollowsTintColor();
    return false;
  };
  // Here the store answers with a refusal. Further down it fails to answer at all, which leads to
  // other texts.
  store->setDocument(sessionURL, {{"error", "No such account"}});
  store->setDelay(1);
  signIn();
  // Half of the delay of 1 second has passed; the next run takes it to 1.5, after the answer.
  RunLoop::main().run(0.5);
  EXPECT_FALSE(offersToSignIn()) << "it is already asking";
  RunLoop::main().run(1);
  store->setDelay(0);
  EXPECT_TRUE(offersToSignIn());
  // Either the page or its navigation controller may be the one that presents, so both are asked.
  const auto presentedAlert = [&] {
    const auto own = page->presentedViewController();
    return as<UIAlertController>(own ? own : page->navigationController()->presentedViewController());
  };
  const auto alert = presentedAlert();
  ASSERT_TRUE(alert);
  EXPECT_EQ(alert->title(), "Couldn’t Sign In");
  EXPECT_THAT(texts(*alert->view()), Contains("Check your account name and password, then try again."));
  alert->tap(*alert->actions()[0]);
  // Gives the alert time to go away, so that the next tap reaches the row beneath it.
  RunLoop::main().run(1);
  store->setFailure(sessionURL, make<Error>("Out of order"));  // which is for the log
  // The failure stays the same in both rounds; only the reachability decides which text is shown.
  for (const bool isOnline : {true, false}) {
    NetworkObserver::setReachable(isOnline);
    tap(row<AccountDetailCollectionViewCell>(0, 1));
    const auto unanswered = presentedAlert();
    ASSERT_TRUE(unanswered);
    EXPECT_THAT(texts(*unanswered->view()), Contains(isOnline ? "Please try again later." : "You’re Offline"));
    unanswered->tap(*unanswered->actions()[0]);
    RunLoop::main().run(1);
  }
  // Reachability is set through a static call and doesn't belong to the fixture's store, so it is
  // put back by hand.
  NetworkObserver::setReachable(true);
  store->setFailure(sessionURL, nullptr);
  EXPECT_EQ(row<TextInputCollectionViewCell>(0, 0)->textInputField()->text(), "ida") << "to be put right";
}

TEST_F(AccountPageTest, oneCanSignOutWithoutTheAccountsDocument) {
  // Only the account's document fails. The session address still answers, so signing in works and
  // the page has to do with the name it knows.
  store->setFailure(accountURL, make<Error>("The store is closed"));
  signIn();
  RunLoop::main().run(1);
  EXPECT_THAT(texts(*row<AccountDetailCollectionViewCell>(0, 0)), Contains("ida"));
  tap(row<AccountDetailCollectionViewCell>(0, 1));
  EXPECT_FALSE(ACAccountStore::activeAccount());
  EXPECT_TRUE(row<TextInputCollectionViewCell>(0, 0));
}

TEST_F(AccountPageTest, signOutIsThereAtOnceAndDoesNotMove) {
  // One link is enough for a third section, which can't appear before this document has arrived.
  store->setDocument(accountURL, {{"links", JSON::array({{{"title", "Redeem"}, {"action", {{"type", "Action"}}}}})}});
  writeCredentials();
  RunLoop::main().run(0.1);
  const auto signIn = row<AccountDetailCollectionViewCell>(0, 1);
  // The place on the screen is taken before signing in, so that all three presses hit the same
  // point whatever row stands there later.
  const auto button = signIn->convertToScreen(signIn->bounds());
  // The presses fall at 0, 0.2 and 0.8 seconds. The first one signs in, and the two that follow
  // must not sign out again.
  for (const double pause : {0.2, 0.6, 0.2}) {  // all but the first one where "Sign Out" is now
    InputDispatcher::shared().pressed({button.midX(), button.midY()});
    InputDispatcher::shared().released({button.midX(), button.midY()});
    // Set after the first press, so the sign-in is answered without delay while the account's
    // document takes 10 seconds.
    store->setDelay(10);
    RunLoop::main().run(pause);
  }
  EXPECT_EQ(ACAccountStore::activeAccount(), "ida");
  // Remembered while the document is still on its way, to compare once the links have come in
  // below.
  const auto signOut = row<AccountDetailCollectionViewCell>(0, 1)->frame();
  EXPECT_EQ(page->collectionView()->numberOfSections(), 2);
  RunLoop::main().run(10);
  EXPECT_EQ(page->collectionView()->numberOfSections(), 3);
  EXPECT_EQ(row<AccountDetailCollectionViewCell>(0, 1)->frame(), signOut);
  tap(row<AccountDetailCollectionViewCell>(0, 1));
  EXPECT_FALSE(ACAccountStore::activeAccount());
}

TEST_F(AccountPageTest, returnAfterSigningInByKeysDoesNotSignOut) {
  writeCredentials();
  // Tab leaves the password field, the first enter signs in, and the second one comes when the
  // same row offers to sign out. The 2 seconds between them let the answer arrive first.
  for (const auto key : {Key::tab, Key::enter, Key::enter}) {
    InputDispatcher::shared().keyPressed({key});
    RunLoop::main().run(2);
  }
  EXPECT_EQ(ACAccountStore::activeAccount(), "ida");
}

TEST_F(AccountPageTest, signsInThoughItIsClosedBeforeTheAnswer) {
  store->setDelay(1);
  signIn();
  page->navigationController()->dismiss(true);
  // Drops the fixture's own reference, so the test doesn't keep the page alive while the request
  // is under way.
  page = nullptr;
  // Just short of the delay of 1 second, which shows that the account isn't set before the answer.
  RunLoop::main().run(0.9);
  EXPECT_FALSE(ACAccountStore::activeAccount());
  RunLoop::main().run(2);
  EXPECT_EQ(ACAccountStore::activeAccount(), "ida");
}

TEST_F(AccountPageTest, eachGroupOfRowsStandsBetweenWholeLines) {
  // Set before opening again, as the page made by the fixture began with nobody signed in.
  ACAccountStore::setActiveAccount("ida");
  open(Device::phone());  // with two links
  RunLoop::main().run(1);
  // Collects the left edges of the visible lines in the order of the subviews: 0 is a line from
  // edge to edge, the margin one that begins at the title.
  const auto startsOfLines = [&](NSInteger item, NSInteger section) {
    std::vector<CGFloat> starts;
    for (const auto& part : row<AccountDetailCollectionViewCell>(item, section)->contentView()->subviews())
      if (as<DividerView>(part) && !part->isHidden()) starts.push_back(part->frame().minX());
    return starts;
  };
  const auto margin = pageTraits(page)->pageMarginInsets().left;
  EXPECT_THAT(startsOfLines(0, 0), ElementsAre(0, 0));
  EXPECT_THAT(startsOfLines(0, 1), ElementsAre(0, 0));
  // Two links share the line between them. The upper row draws it, starting at the margin, so the
  // lower row has only its closing line.
  EXPECT_THAT(startsOfLines(0, 2), ElementsAre(0, margin));
  EXPECT_THAT(startsOfLines(1, 2), ElementsAre(0));
}

TEST_F(AccountPageTest, linksLeadOn) {
  // The target of the latest request to the workspace, or an empty text if there has been none.
  const auto opened = [] {
    const auto& requests = LSApplicationWorkspace::defaultWorkspace().requests();
    return requests.empty() ? "" : requests.back().target;
  };
  // The footer is a supplementary view and not a cell, so row() can't find it and the subviews are
  // searched instead.
  for (const auto& view : page->collectionView()->subviews()) {
    const auto footer = as<AccountSectionSupplementaryView>(view);
    if (footer && footer->titleLabel()->text()) tap(footer->titleLabel());
  }
  EXPECT_EQ(opened(), "https://help.example/password");

  // One link stays within the app and the other leaves it, so one is checked by the navigation
  // stack and the other by the workspace's requests.
  const JSON subscriptions{{"type", "FlowAction"}, {"page", "financeSubscriptions"}};
  const JSON help{{"type", "ExternalUrlAction"}, {"url", "https://help.example/redeem"}};
  store->setDocument(accountURL,
                     {{"links", JSON::array({{{"title", "Subscriptions"}, {"action", subscriptions}},
                                             {{"title", "Redeem"}, {"kind", "action"}, {"action", help}}})}});
  signIn();
  RunLoop::main().run(1);
  tap(row<AccountDetailCollectionViewCell>(1, 2));
  EXPECT_EQ(opened(), "https://help.example/redeem");
  const auto stack = page->navigationController();
  // Section 1 is left out because a tap there signs out.
  for (const NSInteger section : {0, 2}) {  // the settings, the subscriptions
    tap(row<AccountDetailCollectionViewCell>(0, section));
    EXPECT_NE(stack->topViewController(), page);
    // Goes back so that the next round starts from the account page again.
    tap(stack->navigationBar()->backButton());
    EXPECT_EQ(stack->topViewController(), page);
  }
}

TEST_F(AccountPageTest, rowsHoldTheirTextsWithinThePagesMargins) {
  page = nullptr;
  app = nullptr;
  for (const bool isSignedIn : {false, true}) {
    const auto show = [&](const Ref<UIWindow>& window) {
      // The account has to be there before the services and the page are made, so that the page
      // starts out signed in.
      if (isSignedIn) ACAccountStore::setActiveAccount("ida@example.com");
      const auto graph = startServicesOfTestApp();
      page = make<AccountViewController>(graph->inject<FileStoreDataProvider>());
      const auto stack = make<UINavigationController>();
      stack->setViewControllers({page});
      window->setRootViewController(stack);
    };
    const auto check = [&](const Ref<UIWindow>& window, const std::string& form) {
      SCOPED_TRACE(form);
      EXPECT_THAT(cutTexts(*window), IsEmpty());
      const auto margin = pageTraits(page)->pageMarginInsets().left;
      for (const auto& cell : page->collectionView()->visibleCells()) {
        EXPECT_EQ(cell->layoutMargins().left, margin);
        // Hidden parts may keep a frame that no longer fits, so only the visible ones have to end
        // within the cell.
        for (const auto& part : cell->contentView()->subviews())
          EXPECT_TRUE(part->isHidden() || part->frame().maxY() <= cell->bounds().height());
        if (const auto row = as<TextInputCollectionViewCell>(cell)) {
          EXPECT_EQ(row->textInputField()->font()->pointSize(), row->textLabel()->font()->pointSize());
          const auto& field = row->textInputField();
          // Reckons with a text centred in its field: half a line height up from the middle is the
          // top of the line, and the ascender leads down to the baseline. With a middle of 22,
          // line height 20 and ascender 16 that is 22 + 16 - 10 = 28.
          const auto baseline = field->frame().midY() + field->font()->ascender() - field->font()->lineHeight() / 2;
          const auto caption = row->textLabel()->frame().minY() + row->textLabel()->firstBaselineFromTop();
          // More than one ascender below the caption's baseline counts as a line of its own. With
          // a caption at 28 and an ascender of 16, a field at 44 still stands beside it and one at
          // 45 is below.
          const bool isBelow = baseline > caption + field->font()->ascender();  // large texts leave no room beside them
          EXPECT_EQ(isBelow, form == "phone largest text");
          EXPECT_TRUE(isBelow || std::abs(baseline - caption) < 0.6);
        }
      }
    };
    showInEachForm(isSignedIn ? "account" : "sign-in", show, check);
    // Lets go of the last page before the next round sets up its own.
    page = nullptr;
  }
}

}
}
