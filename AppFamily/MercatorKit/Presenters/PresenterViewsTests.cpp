/*
 * Drives the account, loading-page and error presenters against a provider filled with documents
 * and failures, and checks what they tell their view. A recording view writes calls into one list,
 * and a turn of the main run loop hands that list over, so expectations cover the order of calls
 * as well as their number. The signed-in account and the network state are static and shared
 * between tests, which is why the fixture starts with resetFamily. Answers arrive through the run
 * loop: a test first prepares the provider, then acts, then runs the loop, then looks.
 */
#include "AppFamily/MercatorKit/Presenters/AccountPresenter.h"

#include <gmock/gmock.h>

#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Presenters/ErrorPresenter.h"
#include "AppFamily/MercatorKit/Presenters/LoadingPagePresenter.h"
#include "AppFamily/MercatorKit/Store/FileStoreDataProvider.h"
#include "AppFamily/Services/ACAccountStore.h"
#include "AppFamily/Testing.h"
#include "Platform/Foundation/IndexPath.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/UIImage.h"

namespace CorvinaKit::MercatorKit {
namespace {

using testing::ElementsAre;

// One object plays both kinds of view, so calls made through different interfaces land in the same
// list and keep their order.
struct RecordingView : Object, AccountPresenterView, ErrorPresenterView {
  void showLoading() override { calls.push_back("showLoading"); }
  void hideLoading() override { calls.push_back("hideLoading"); }
  void show(Ref<Error>) override { calls.push_back("show"); }
  void perform(Ref<Action> action, Any) override {
    calls.push_back("perform");
    performed = action;
  }
  void reloadData() override { calls.push_back("reloadData"); }
  void reload(NSInteger section) override { calls.push_back("reload " + std::to_string(section)); }
  bool authenticating() const override { return isAuthenticating; }
  // This leaves no entry in calls; tests read isAuthenticating itself.
  void setAuthenticating(bool authenticating) override { isAuthenticating = authenticating; }
  void showSignInErrorText(const std::string&) override { calls.push_back("showSignInErrorText"); }
  void reload() override { calls.push_back("reload"); }
  void internetDidBecomeReachable() override { calls.push_back("internetDidBecomeReachable"); }

  // Runs what is waiting on the main loop, then empties the list while returning it, so each turn
  // reports only what came after the one before.
  std::vector<std::string> turn() {
    RunLoop::main().run(0);
    return std::exchange(calls, {});
  }
  std::vector<std::string> calls;
  Ref<Action> performed;
  bool isAuthenticating = false;
};

struct PresenterViewsTest : testing::Test {
  PresenterViewsTest() {
    resetFamily();
    provider = make<FileStoreDataProvider>("PresenterViewsTests");
    view = make<RecordingView>();
  }
  Ref<FileStoreDataProvider> provider;
  // The tests pass this on as weak references, so the fixture's own reference has to keep the view
  // alive.
  Ref<RecordingView> view;
};

TEST_F(PresenterViewsTest, signsInAndOut) {
  const auto account = URL::parse("https://catalogue.example/account").value();
  // The second link has no action and must not become an item, which is why section 2 is later
  // expected to hold one item, not two.
  provider->setDocument(
      account, {{"links", {{{"title", "Purchases"}, {"action", {{"type", "FlowAction"}}}}, {{"title", "broken"}}}}});
  const auto session = URL::parse("https://catalogue.example/account/session").value();
  // Starting signed in lets the test end the session while the presenter is already loaded.
  ACAccountStore::setActiveAccount("ida");
  const auto presenter = make<AccountPresenter>(provider, "https://catalogue.example/lost");
  presenter->setView(weak<PresenterView>(view.get()));
  presenter->setAccountView(weak<AccountPresenterView>(view.get()));
  presenter->setReasonToSignIn("Sign in to buy");
  EXPECT_EQ(presenter->numberOfSections(), 0);
  presenter->didLoad();
  EXPECT_EQ(presenter->footerText(0), std::nullopt);
  ACAccountStore::setActiveAccount(std::nullopt);  // the store has ended the session
  // Asked without a turn of the loop in between: the presenter has to follow the account at once.
  EXPECT_EQ(presenter->numberOfSections(), 2);
  EXPECT_EQ(presenter->footerText(0), "Sign in to buy");
  // Drops the calls made so far, so that the next list holds only the effects of typing.
  view->turn();

  presenter->setAccountName("ada");
  presenter->setPassword("s");
  presenter->setPassword("secret");
  // Three edits give a single reload of section 1, since signing in becomes possible once and a
  // longer password changes nothing about that.
  EXPECT_THAT(view->turn(), ElementsAre("reload 1"));
  // An answer with an "error" text counts as a refusal even though the request itself succeeded.
  provider->setDocument(session, {{"error", "No such account"}});
  presenter->signIn();
  // Checked before the loop runs, while the answer is still outstanding; a second sign-in must not
  // be possible then.
  EXPECT_TRUE(view->isAuthenticating);
  EXPECT_FALSE(presenter->canSignIn());
  EXPECT_THAT(view->turn(), ElementsAre("reload 1", "reload 1", "showSignInErrorText"))
      << "the button, out and in again";
  EXPECT_EQ(ACAccountStore::activeAccount(), std::nullopt);

  // An empty object has no "error" and so means success. The account page fails at the same time,
  // to show that signing in does not depend on it.
  provider->setDocument(session, JSON::object());
  provider->setFailure(account, make<Error>());
  // IndexPath takes the item first and the section second, so this presses the first item of
  // section 1, the sign-in button.
  presenter->didSelectItem(IndexPath(0, 1));
  RunLoop::main().run(0);
  EXPECT_EQ(ACAccountStore::activeAccount(), "ada");
  EXPECT_EQ(presenter->password(), std::nullopt);
  EXPECT_EQ(presenter->numberOfSections(), 2) << "who it is and a way out, though the account can't be loaded";
  provider->setFailure(account, nullptr);
  presenter->reload(true);
  RunLoop::main().run(0);
  ASSERT_EQ(presenter->numberOfSections(), 3);
  EXPECT_EQ(presenter->numberOfItems(2), 1);
  EXPECT_EQ(presenter->title(IndexPath(0, 2)), "Purchases");
  // An item past the end gives no title instead of failing.
  EXPECT_EQ(presenter->title(IndexPath(5, 2)), std::nullopt);
  presenter->didSelectItem(IndexPath(0, 2));
  EXPECT_TRUE(as<FlowAction>(view->performed));
  EXPECT_EQ(presenter->accountImage()->size(), CGSize(40, 40));
  // Item 0 of section 1 now signs out. A second press meant for the sign-in button would undo the
  // sign-in, so the item refuses selection until some time has passed.
  EXPECT_FALSE(presenter->shouldSelectItem(IndexPath(0, 1))) << "who presses there means “Sign In”";
  RunLoop::main().run(1);
  EXPECT_TRUE(presenter->shouldSelectItem(IndexPath(0, 1)));
  ASSERT_TRUE(presenter->shouldSelectItem(IndexPath(0, 0)));
  presenter->didSelectItem(IndexPath(0, 0));
  EXPECT_EQ(as<FlowAction>(view->performed)->page(), FlowPage::finance);
  // The same index path that signed in above signs out here, because the presenter decides by the
  // active account.
  presenter->didSelectItem(IndexPath(0, 1));
  EXPECT_EQ(ACAccountStore::activeAccount(), std::nullopt);
  EXPECT_EQ(presenter->numberOfSections(), 2);
  EXPECT_EQ(presenter->footerText(0), std::nullopt) << "nobody asks any more";
  EXPECT_EQ(provider->requests().back().url, session);
  EXPECT_EQ(provider->requests().back().method, "DELETE");
}

// The account of the later signIn call must win, whatever the order of the answers.
TEST_F(PresenterViewsTest, theLastToSignInStaysWhoeverIsAnsweredFirst) {
  provider->setDocument(URL::parse("https://catalogue.example/account/session").value(), JSON::object());
  const auto signIn = [&](const std::string& name, double delay) {
    const auto presenter = make<AccountPresenter>(provider, std::nullopt);
    presenter->setAccountName(name);
    presenter->setPassword("secret");
    // The delay has to be set before signIn, so that each request gets its own.
    provider->setDelay(delay);
    presenter->signIn();
  };
  // With 5 and 1 the answer for "ida" comes after the one for "ada" and must not replace it; with
  // 1 and 5 the answers keep the order of the calls.
  for (const auto& [first, second] : {std::pair(5, 1), {1, 5}}) {
    ACAccountStore::setActiveAccount(std::nullopt);
    signIn("ida", first);
    signIn("ada", second);
    RunLoop::main().run(10);
    EXPECT_EQ(ACAccountStore::activeAccount(), "ada");
  }
}

TEST_F(PresenterViewsTest, turnsAnAddressIntoAPageOrAnError) {
  const auto address = URL::parse("https://catalogue.example/somewhere").value();
  const auto presenter = make<LoadingPagePresenter>(provider, address, true);
  presenter->setView(weak<PresenterView>(view.get()));
  presenter->start();
  // No document is set for the address yet, so the first start ends in show, with the error.
  EXPECT_THAT(view->turn(), ElementsAre("showLoading", "hideLoading", "show"));
  provider->setDocument(address, {{"id", "a"}, {"flowPage", "unknown"}, {"shelves", JSON::array()}});
  presenter->start();
  // A second start during a running load adds nothing: the list below has one showLoading, not
  // two.
  presenter->start();
  EXPECT_THAT(view->turn(), ElementsAre("showLoading", "hideLoading", "perform"));
  const auto action = as<FlowAction>(view->performed);
  // The document's "flowPage" is a name the app does not know, and the action falls back to the
  // plain page.
  EXPECT_EQ(action->page(), FlowPage::page);
  EXPECT_EQ(action->pageUrl(), address);
}

TEST_F(PresenterViewsTest, aLinkThatWasRefusedOpensForWhoHasSignedInMeanwhile) {
  const auto address = URL::parse("https://catalogue.example/somewhere").value();
  provider->setDocument(address, {{"id", "a"}, {"shelves", JSON::array()}});
  const auto presenter = make<LoadingPagePresenter>(provider, address, false);
  presenter->setView(weak<PresenterView>(view.get()));
  // In the second round the same "ida" is active before and after, so comparing account names
  // would not reveal the new sign-in.
  for (const auto& before : {std::optional<std::string>(), std::optional<std::string>("ida")}) {
    ACAccountStore::setActiveAccount(before);
    provider->setFailure(address, make<SignedOutError>());
    presenter->start();
    // Lifted before the loop runs: the first request is refused, and the repeated one, seen as the
    // second showLoading, finds the document.
    provider->setFailure(address, nullptr);
    ACAccountStore::sessionDidEnd();
    ACAccountStore::setActiveAccount("ida");
    EXPECT_THAT(view->turn(), ElementsAre("showLoading", "showLoading", "hideLoading", "perform"));
  }
}

TEST_F(PresenterViewsTest, aLinkThatIsRefusedAgainEndsInAnErrorWhoeverSignsIn) {
  // Here every load looks as if somebody had signed in meanwhile. Were that alone enough to try
  // again, loading would not end, so exactly two attempts are expected before the error.
  struct App : FileStoreDataProvider {  // signs in by itself whenever the store ends the session
    Later<JSONObject> load(StoreRequest request) override {
      ACAccountStore::sessionDidEnd();
      ACAccountStore::setActiveAccount("ida");
      return FileStoreDataProvider::load(std::move(request));
    }
  };
  const auto presenter = make<LoadingPagePresenter>(make<App>("PresenterViewsTests"), URL::parse("a:b").value(), false);
  presenter->setView(weak<PresenterView>(view.get()));
  presenter->start();
  EXPECT_THAT(view->turn(), ElementsAre("showLoading", "showLoading", "hideLoading", "show"));
}

TEST_F(PresenterViewsTest, namesTheCauseOfAnErrorAndItsEnd) {
  const auto presenter = make<ErrorPresenter>(make<NetworkObserver>(), ErrorPresenter::ReachabilityType::network);
  presenter->setView(weak<ErrorPresenterView>(view.get()));
  presenter->setError(make<Error>("internal"));
  EXPECT_THAT(view->turn(), ElementsAre("reload"));
  // The error's own text must not reach the reader as it is.
  EXPECT_NE(presenter->message(), "internal");
  EXPECT_FALSE(presenter->settingsURL());
  MCRAirplaneModeInquiry::isOn() = true;
  NetworkObserver::setReachable(false);
  // Holds before the loop has run; the reload that tells the view about it is only collected
  // afterwards.
  EXPECT_TRUE(presenter->settingsURL());
  EXPECT_THAT(view->turn(), ElementsAre("reload"));
  NetworkObserver::setReachable(true);
  // The view is reloaded before it hears that the network is back.
  EXPECT_THAT(view->turn(), ElementsAre("reload", "internetDidBecomeReachable"));
}

}
}
