/*
 * Drives the review sheet, and the store's plainer composer, through a running test app: taps and
 * typed text go in, and the tests look at the screen, the log, the posted announcements and the
 * requests that the store has recorded. What the store answers at reviewURL is chosen beforehand
 * by its document, failure and delay, so these have to be set before the sheet is opened or Submit
 * is tapped. Answers that take time need the main run loop to run, which submit does for as long
 * as it is told. A test that wants another device calls start first, because that replaces both
 * the app and the store.
 */
#include "CorvinaStoreUI/Reviews/WriteReviewViewController.h"

#include <gmock/gmock.h>

#include <algorithm>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Store/ClientConfiguration.h"
#include "AppFamily/MercatorKit/Store/FileStoreDataProvider.h"
#include "AppFamily/Services/ACAccountStore.h"
#include "CorvinaStoreUI/Debug/MercatorDiagnostics.h"
#include "CorvinaStoreUI/Navigation/FlowNavigationController.h"
#include "CorvinaStoreUI/Navigation/RootSplitViewController.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Reviews/StarRatingControl.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Accessibility/AccessibleElements.h"
#include "Platform/UIKit/Controllers/UIAlertController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UITextField.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIScrollView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::IsEmpty;

// The sheet is opened with "?id=5" behind this address, but documents, failures and the logged
// line go by the bare form.
const URL reviewURL = URL::parse("https://catalogue.example/reviews/mine/5").value();
// The rating is a share of five stars: 0.7 * 5 = 3.5, which the sheet shows as 4 stars and sends
// back as 0.8. The metadata has no field in the sheet and still has to come back unchanged.
const JSON storedReview{{"title", "More, please"},
                        {"body", "I have had three bowls."},
                        {"nickname", "spoon"},
                        {"rating", 0.7},
                        {"metadata", {{"version", 1}}}};

// Searches depth first and returns the first match, or null if there is none. It compares the
// title for the normal state, so a disabled button is found as well.
Ref<UIButton> buttonTitled(const std::string& title, const UIView& in) {
  for (const auto& view : in.subviews()) {
    const auto button = as<UIButton>(view);
    if (button && button->title(UIControl::State::normal) == title) return button;
    if (auto found = buttonTitled(title, *view)) return found;
  }
  return nullptr;
}

// Starts on a Mac with no review in the store. Members go in reverse order, so the sheet and the
// store are let go before the app.
struct WriteReviewTest : testing::Test {
  WriteReviewTest() {
    resetSystem();
    start(Device::mac());
  }
  void start(const Device& device) {
    // Without this the new app would be made while the old one is still alive, since an assignment
    // evaluates its right side first.
    app = nullptr;
    app = make<TestApp>(device);
    make<ClientConfiguration>(make<MercatorDiagnostics>(), nullptr, nullptr);
    // Taken from the new app's graph, so documents set before start do not count for it.
    store = app->graph()->inject<FileStoreDataProvider>();
    store->setDocument(reviewURL, JSON::object());  // there is none yet
  }
  void open() {
    const auto action = make<FlowAction>(FlowPage::writeReviewMac);
    action->setPageUrl(URL::parse(reviewURL.absoluteString() + "?id=5"));
    action->setPageData(std::string("The Soup Hour"));
    action->setPresentationContext(FlowPresentationContext::presentModalFormSheet);
    app->run(action);
    // The sheet comes inside a navigation controller. If something else was presented, sheet
    // becomes null and the assertion below fails.
    const auto stack = as<UINavigationController>(app->splitView()->presentedViewController());
    sheet = stack ? as<WriteReviewViewController>(stack->topViewController()) : nullptr;
    ASSERT_TRUE(sheet);
  }
  // Opens the other page, which has no WriteReviewViewController; sheet is left as it was, and
  // tests reach the composer through presentedViewController.
  void openComposer() {
    const auto action = make<FlowAction>(FlowPage::writeReview);
    action->setPageUrl(reviewURL);
    action->setPresentationContext(FlowPresentationContext::presentModalFormSheet);
    app->run(action);
    RunLoop::main().run(1);
    ASSERT_TRUE(isOpen());
  }
  bool isOpen() const { return app->splitView()->presentedViewController() != nullptr; }
  // With a rest shorter than the store's delay, the test gets to look while the answer is still
  // outstanding.
  void submit(double rest = 2) {
    InputDispatcher::shared().tap(buttonTitled("Submit", *sheet->view()).get());
    RunLoop::main().run(rest);
  }
  // Looks through the whole list of posted announcements, so the thanks need not be the latest
  // one.
  static bool isThanked() {  // by a screen reader
    return std::ranges::any_of(UIAccessibility::posted(),
                               [](const auto& posted) { return posted.text.starts_with("Rating Submitted"); });
  }
  // Leaves out the requests that load a review, but keeps those that the store failed or refused,
  // in the order in which they were made.
  std::vector<JSON> sent() const {
    std::vector<JSON> reviews;
    for (const auto& request : store->requests())
      if (request.method == "POST") reviews.push_back(parseJSON(request.body).value());
    return reviews;
  }

  Ref<TestApp> app;
  Ref<FileStoreDataProvider> store;
  Ref<WriteReviewViewController> sheet;
};

// Send closes the composer for empty and blank text too, but only "Good" brings up a further
// window, which is taken as the sign of thanks.
TEST_F(WriteReviewTest, thanksOnlyThoseWhoHaveWrittenWithTheStoresComposer) {
  start(Device::phone());
  for (const std::string text : {"", "  ", "Good"}) {
    openComposer();
    // Counted while the composer is already open, so that its own presentation cannot pass for the
    // thanks.
    const auto windows = UIApplication::shared()->windows().size();
    InputDispatcher::shared().type(text);
    InputDispatcher::shared().tap(buttonTitled("Send", *app->splitView()->presentedViewController()->view()).get());
    RunLoop::main().run(1);
    EXPECT_FALSE(isOpen());
    EXPECT_EQ(UIApplication::shared()->windows().size() > windows, text == "Good") << text;
  }
  RunLoop::main().run(3);
}

// An answer with an "error" is a refusal although the request itself went through. The composer
// then stays, shows the store's words in an alert, and can send the same text again.
TEST_F(WriteReviewTest, theStoresComposerKeepsWhatTheStoreRefuses) {
  start(Device::phone());
  openComposer();
  const auto composer = app->splitView()->presentedViewController();
  const auto send = [&] {
    InputDispatcher::shared().tap(buttonTitled("Send", *composer->view()).get());
    RunLoop::main().run(1);
  };
  InputDispatcher::shared().type("Good");
  store->setDocument(reviewURL, {{"error", "Too short"}});
  const LogCapture log;
  send();
  for (const auto& line : log.lines())
    EXPECT_EQ(line.publicMessage.find("Too short"), std::string::npos) << "it may quote the review";
  ASSERT_TRUE(isOpen());
  const auto alert = as<UIAlertController>(composer->presentedViewController());
  ASSERT_TRUE(alert);
  // Exactly one element may carry the message, so it is not read out a second time from the
  // composer beneath.
  EXPECT_EQ(std::ranges::count(accessibleElements(), "Too short", &AccessibleElement::name), 1);
  // The alert lies on top of the composer and has to go before Send is tapped again.
  alert->tap(*alert->actions()[0]);
  RunLoop::main().run(1);
  store->setDocument(reviewURL, JSON::object());
  send();
  EXPECT_FALSE(isOpen());
  // The first is the refused one, the second the one that was taken; the composer sends nothing
  // but the body.
  EXPECT_THAT(sent(), testing::ElementsAre(JSON{{"body", "Good"}}, JSON{{"body", "Good"}}));
  RunLoop::main().run(3);
}

TEST_F(WriteReviewTest, changesTheReviewThatThereIs) {
  store->setDocument(reviewURL, storedReview);
  open();
  EXPECT_EQ(sheet->headingLabel()->text(), "Edit Your Review");
  EXPECT_EQ(sheet->showLabel()->text(), "The Soup Hour");
  EXPECT_EQ(sheet->titleTextField()->text(), "More, please");
  EXPECT_EQ(sheet->ratingControl()->rating(), 4u);
  EXPECT_TRUE(sheet->nicknameTextField()->isHidden());
  EXPECT_FALSE(sheet->isModalInPresentation()) << "nothing to lose yet";
  // The field is hidden because the stored review has a nickname. What is put into it must not be
  // sent: the request below still says "spoon".
  sheet->nicknameTextField()->setText("ladle");

  // Far to the right on the first line, the tap puts the caret behind the stored text, so the
  // typing is appended.
  InputDispatcher::shared().tap(sheet->bodyTextView().get(), CGPoint{250, 10});
  InputDispatcher::shared().type(" Four!");
  submit();
  // Starting from the stored review makes the test also demand that title, nickname and metadata
  // go back untouched.
  auto expected = storedReview;
  expected["body"] = "I have had three bowls. Four!";
  expected["rating"] = 0.8;
  EXPECT_THAT(sent(), testing::ElementsAre(expected));
  EXPECT_FALSE(isOpen());
}

// Takes one sheet through a missing star, a failure, a refusal and at last an accepted review. It
// has to stay open until the last of these, with a message that fits each case.
TEST_F(WriteReviewTest, sendsANewOneOnceAndStaysOpenUntilItIsTaken) {
  open();
  EXPECT_TRUE(sheet->titleTextField()->isFirstResponder()) << "one can write at once";
  EXPECT_FALSE(sheet->nicknameTextField()->isHidden());
  submit();
  EXPECT_TRUE(isOpen());
  EXPECT_EQ(sheet->errorLabel()->text(), "Tap a star to rate this show.");
  EXPECT_FALSE(sheet->errorLabel()->isHidden());

  const auto& stars = sheet->ratingControl();
  // Two points from the right edge lies the fifth star, hence the rating of 5 / 5 = 1 in the last
  // request.
  InputDispatcher::shared().tap(stars.get(), CGPoint{stars->bounds().maxX() - 2, 4});
  EXPECT_TRUE(sheet->errorLabel()->isHidden()) << "there is one now";
  EXPECT_TRUE(sheet->isModalInPresentation());
  InputDispatcher::shared().tap(sheet->nicknameTextField().get());
  InputDispatcher::shared().type("ladle");
  store->setFailure(reviewURL, make<Error>("The store is closed"));
  // The cause of a failure goes to the log together with the address, while the listener reads a
  // general line.
  const LogCapture log;
  submit();
  EXPECT_GT(
      std::ranges::count(log.lines(), reviewURL.absoluteString() + ": The store is closed", &LogLine::publicMessage),
      0);
  EXPECT_EQ(sheet->errorLabel()->text(), "Please try again later.");
  EXPECT_FALSE(isThanked());
  store->setFailure(reviewURL, nullptr);
  store->setDocument(reviewURL, {{"error", "Too long"}});
  submit();
  EXPECT_EQ(sheet->errorLabel()->text(), "Too long");
  store->setDocument(reviewURL, JSON::object());
  store->setDelay(1);
  // The answer takes a second, so after 0.1 the review is still on its way when Submit is tapped
  // again; the two seconds of that second call see the answer arrive.
  submit(0.1);
  submit();
  EXPECT_FALSE(isOpen());
  RunLoop::main().run(1);
  EXPECT_TRUE(isThanked()) << "once the store has accepted it";
  // These are the failed, the refused and the accepted one. The tap without a star and the tap
  // during sending add none.
  ASSERT_EQ(sent().size(), 3u) << "one for each answer";
  EXPECT_EQ(sent()[2]["nickname"], "ladle");
  EXPECT_EQ(sent()[2]["rating"], 1);
  EXPECT_EQ(sent()[2]["title"], "");
}

// The listener is faster than the store: title and body are typed before the earlier review
// arrives. The answer may then fill in only what was not touched, here the rating.
TEST_F(WriteReviewTest, aLateAnswerKeepsWhatHasBeenWritten) {
  store->setDocument(reviewURL, storedReview);
  store->setDelay(3);
  open();
  InputDispatcher::shared().tap(sheet->titleTextField().get());
  InputDispatcher::shared().type("Enough");
  InputDispatcher::shared().tap(sheet->bodyTextView().get());
  InputDispatcher::shared().type("Two will do.");
  submit(0.5);
  EXPECT_TRUE(sent().empty()) << "nobody knows yet what it would replace";
  // Makes 3.5 seconds since Submit's tap, which is past the delay of 3.
  RunLoop::main().run(3);
  EXPECT_EQ(sheet->titleTextField()->text(), "Enough");
  EXPECT_EQ(sheet->bodyTextView()->text(), "Two will do.");
  EXPECT_EQ(sheet->ratingControl()->rating(), 4u) << "the rest as it was";

  open();  // closed before the answer comes
  // Watches whether the load that is still outstanding keeps the closed sheet alive; it must be
  // gone after 0.9 of the 3 seconds.
  const Weak<WriteReviewViewController> closed = sheet;
  InputDispatcher::shared().tap(buttonTitled("Cancel", *sheet->view()).get());
  // The fixture's own reference would otherwise hold the sheet.
  sheet = nullptr;
  RunLoop::main().run(0.9);
  EXPECT_TRUE(closed.expired());
  // Lets the answer come in when its sheet no longer exists.
  RunLoop::main().run(3);
}

// After a failed load, Submit first has to find out what it would replace. Where there is an
// earlier review, it is shown and a second Submit sends the change; where there is none, the new
// review goes out at once and the sheet closes.
TEST_F(WriteReviewTest, replacesNothingThatCouldNotBeLoaded) {
  for (const auto& earlier : {storedReview, JSON::object()}) {
    store->setDocument(reviewURL, earlier);
    // The failure takes precedence over the document, which is answered once the failure is lifted
    // below.
    store->setFailure(reviewURL, make<Error>("The store is closed"));
    open();
    EXPECT_FALSE(sheet->errorLabel()->isHidden());
    InputDispatcher::shared().tap(sheet->bodyTextView().get());
    InputDispatcher::shared().type("Two will do.");
    const auto& stars = sheet->ratingControl();
    // In the other round no star is tapped, so the rating has to come from the stored review.
    if (earlier.empty()) InputDispatcher::shared().tap(stars.get(), CGPoint{stars->bounds().maxX() - 2, 4});
    submit();
    EXPECT_FALSE(sheet->errorLabel()->isHidden());
    store->setFailure(reviewURL, nullptr);
    store->setDelay(1);
    submit(0.5);
    EXPECT_TRUE(sheet->errorLabel()->isHidden());
    EXPECT_FALSE(buttonTitled("Submit", *sheet->view())->isEnabled()) << "it is on its way";
    // Long enough for two answers of a second each: the load, and in the round without an earlier
    // review the sending that follows it.
    RunLoop::main().run(3);
    store->setDelay(0);
    EXPECT_EQ(isOpen(), !earlier.empty()) << "the listener sees an earlier one first";
    EXPECT_EQ(sheet->titleTextField()->text().value_or(""), earlier.empty() ? "" : "More, please");
    EXPECT_EQ(sheet->bodyTextView()->text(), "Two will do.");
    if (!isOpen()) continue;
    EXPECT_FALSE(sheet->errorLabel()->isHidden()) << "which says why nothing was sent";
    EXPECT_TRUE(sent().empty());
    submit();
  }
  // The store is the same in both rounds, and each sends one. The first joins the stored title to
  // the body typed here.
  ASSERT_EQ(sent().size(), 2u);
  EXPECT_EQ(sent()[0]["title"], "More, please");
}

// Submitting after the session has ended brings up the sign-in form. If the same account returns,
// the sheet is still there; if another one signs in, it is closed.
TEST_F(WriteReviewTest, whoseSessionHasEndedGoesOnWritingAfterSigningIn) {
  for (const auto& next : {"ida", "ada"}) {
    SCOPED_TRACE(next);
    // The round before leaves its failure behind, and with it this sheet could not load.
    store->setFailure(reviewURL, nullptr);
    ACAccountStore::setActiveAccount("ida");
    open();
    sheet->ratingControl()->setRating(4);
    // No field is tapped first: with no earlier review the title field has the focus on opening.
    InputDispatcher::shared().type("Good");
    store->setFailure(reviewURL, make<SignedOutError>());
    ACAccountStore::sessionDidEnd();
    submit();
    // The form is presented by what the split view presents, so it lies on the review rather than
    // in its place.
    const auto form = app->splitView()->presentedViewController()->presentedViewController();
    ASSERT_TRUE(form);
    EXPECT_EQ(as<UINavigationController>(form)->topViewController()->title(), "Account");
    ACAccountStore::setActiveAccount(next);
    RunLoop::main().run(1);
    // next is a char pointer; as a string the name is compared by its letters and not by its
    // address.
    EXPECT_EQ(isOpen(), next == std::string("ida")) << "nobody sends what somebody else has written";
    if (isOpen()) app->splitView()->dismiss(false);
  }
}

// Both pages behave alike on a tablet: a tap outside closes a sheet in which nothing was typed,
// even one that shows a stored review, and leaves one with typing open.
TEST_F(WriteReviewTest, aTapBesideItLosesNothingThatIsWritten) {
  start(Device::tablet());
  store->setDocument(reviewURL, storedReview);
  for (const auto page : {FlowPage::writeReviewMac, FlowPage::writeReview}) {
    const auto action = make<FlowAction>(page);
    action->setPageUrl(URL::parse(reviewURL.absoluteString() + "?id=5"));
    for (const bool isWritten : {true, false}) {
      app->run(action);
      const auto review = app->splitView()->presentedViewController()->view();
      if (isWritten) {
        InputDispatcher::shared().tap(review.get());
        InputDispatcher::shared().type("Four!");
      }
      // The corner of the window, which a form sheet in the middle of a tablet does not reach.
      InputDispatcher::shared().tap(app->window().get(), CGPoint{5, 5});
      RunLoop::main().run(1);
      EXPECT_EQ(isOpen(), isWritten);
      // Cancel closes it in spite of the text, so the next round starts with nothing presented.
      if (isWritten) InputDispatcher::shared().tap(buttonTitled("Cancel", *review).get());
      RunLoop::main().run(1);
    }
  }
}

TEST_F(WriteReviewTest, scrollsOnAPhoneOnItsSide) {
  for (const auto size : {CGSize{844, 390}, {667, 375}, {568, 320}}) {
    auto device = Device::phone();
    device.size = size;
    start(device);
    open();
    EXPECT_GE(sheet->bodyTextView()->bounds().height(), 80) << size.width;
    const auto scrollView = nearest<UIScrollView>(*sheet->titleTextField());
    // Moves the content far from its start, so that the error is in view only if submitting
    // without a star leaves or brings it there.
    scrollView->setContentOffset({0, 1000});
    submit();
    const auto seen = scrollView->convertToScreen(scrollView->bounds());
    const auto error = sheet->errorLabel()->convertToScreen(sheet->errorLabel()->bounds());
    // An empty rectangle would pass the next check without being visible.
    EXPECT_GT(error.height(), 10) << size.width;
    // The intersection equals the error's own rectangle only if no part of it is cut off.
    EXPECT_EQ(seen.intersection(error), error) << size.width;
  }
}

TEST_F(WriteReviewTest, isWholeOnEachDevice) {
  for (const auto& device : {Device::phone(), Device::tablet(), Device::mac()}) {
    start(device);
    open();
    // Without a star this shows the error, so the layout is measured at its fullest.
    submit();
    const auto view = sheet->view();
    EXPECT_THAT(cutTexts(*view), IsEmpty());
    if (device != Device::phone()) {
      EXPECT_EQ(view->bounds().size, (CGSize{440, 400}));
    }
    EXPECT_GE(sheet->bodyTextView()->bounds().height(), 80);
    for (const auto& part : std::initializer_list<Ref<UIView>>{sheet->ratingControl(), sheet->bodyTextView(),
                                                               buttonTitled("Submit", *view)}) {
      const auto place = part->convertTo(part->bounds(), view.get());
      EXPECT_EQ(view->bounds().intersection(place), place);
    }
    // Content as high as the scroll view itself leaves nothing to scroll to.
    const auto scrollView = nearest<UIScrollView>(*sheet->titleTextField());
    EXPECT_EQ(scrollView->contentSize().height, scrollView->bounds().height()) << "all is seen, with the error";
  }
}

}
}
