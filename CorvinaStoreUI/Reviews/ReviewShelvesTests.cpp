// The shelves of ratings and reviews on pages of the store.
#include <gmock/gmock.h>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/DialogActions.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Actions/RequestActions.h"
#include "AppFamily/MercatorKit/Presenters/StorePagePresenter.h"
#include "AppFamily/MercatorKit/Store/FileStoreDataProvider.h"
#include "CorvinaStoreUI/Controls/Overflow/ModelViewOverflowViewController.h"
#include "CorvinaStoreUI/Navigation/FlowNavigationController.h"
#include "CorvinaStoreUI/Navigation/RootSplitViewController.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Pages/ModernPageViewController.h"
#include "CorvinaStoreUI/Reviews/ComposeReviewViewController.h"
#include "CorvinaStoreUI/Reviews/ModernProductReviewCollectionViewCell.h"
#include "CorvinaStoreUI/Reviews/ProductRatingCollectionViewCell.h"
#include "CorvinaStoreUI/Reviews/ProductReviewActionsCell.h"
#include "CorvinaStoreUI/Reviews/ProductTapToRateCollectionViewCell.h"
#include "CorvinaStoreUI/Reviews/RatingRowView.h"
#include "CorvinaStoreUI/Reviews/StarRatingControl.h"
#include "CorvinaStoreUI/Testing.h"
#include "CorvinaStoreUI/Text/DynamicTypeButton.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "CorvinaStoreUI/Text/FadeInDynamicTypeButton.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Controllers/UIAlertController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIProgressView.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using ReviewCell = ModernProductReviewCollectionViewCell;
using testing::Each;
using testing::ElementsAre;
using testing::IsEmpty;

const URL pageURL = URL::parse("https://catalogue.example/reviewed").value();
const URL ratingURL = URL::parse("https://catalogue.example/rate").value();

std::string longText() {
  std::string text;
  for (int i = 0; i < 120; i++) text += "Soup and weather. ";
  return text;
}

JSON review(const std::string& title, const std::string& text) {
  return {{"identifier", title}, {"title", title}, {"dateText", "Feb 28"},    {"reviewerName", "ladle"},
          {"rating", 4},         {"body", text},   {"mayExpandInPlace", true}};
}
JSON shelf(const std::string& kind, std::vector<JSON> items, const std::string& orientation = "vertical") {
  return {{"identifier", kind}, {"itemKind", kind}, {"orientation", orientation}, {"items", std::move(items)}};
}
JSON link(const std::string& title) {
  return {{"type", "FlowAction"}, {"page", "page"}, {"title", title}, {"pageUrl", "https://catalogue.example/browse"}};
}

// The tests count on this order from top to bottom: 0 is the long review in the list, 1 the short
// one, 2 the long one in the horizontal shelf, which alone has a click action.
JSON reviewedPage() {
  auto across = review("Across", longText());
  across["clickAction"] = link("See All");
  return {{"id", "reviewed"},
          {"title", "Soup Weather"},
          {"shelves", JSON::array({shelf("reviewsList", {review("Long", longText()), review("Short", "More, please.")}),
                                   shelf("reviews", {across}, "horizontal")})}};
}

struct ReviewsOnPagesTest : testing::Test {
  ReviewsOnPagesTest() { resetSystem(); }
  void open(const Device& device, const JSON& page) {
    app = make<TestApp>(device);
    store = app->graph()->inject<FileStoreDataProvider>();
    // The document has to be in the store before the action runs, or the page would find nothing
    // to load.
    store->setDocument(pageURL, page);
    const auto action = make<FlowAction>(FlowPage::page);
    action->setPageUrl(pageURL);
    app->run(action);
  }
  Ref<UICollectionView> collection() const { return as<UICollectionViewController>(app->page())->collectionView(); }
  // Takes the cells now on screen and sorts them by their top edge, since visibleCells() promises
  // no order. The tests call this anew after a tap, as another cell may have taken the place.
  template <class Cell> std::vector<Ref<Cell>> cells() const {  // from top to bottom
    std::vector<Ref<Cell>> found;
    for (const auto& each : collection()->visibleCells())
      if (const auto cell = as<Cell>(each)) found.push_back(cell);
    std::ranges::sort(found, {}, [](const auto& cell) { return cell->convertToScreen(cell->bounds()).minY(); });
    return found;
  }
  static void tap(const Ref<UIView>& view, CGPoint at = {30, 40}) {
    InputDispatcher::shared().tap(view.get(), at);
    RunLoop::main().run(2);
  }
  Ref<UIViewController> presented() const { return app->splitView()->presentedViewController(); }

  Ref<TestApp> app;
  Ref<FileStoreDataProvider> store;
};

// On a phone, a tap unfolds a long review in the list, opens nothing for a short one, and in the
// horizontal shelf follows the click action to another page.
TEST_F(ReviewsOnPagesTest, unfoldInTheListOfANarrowPage) {
  open(Device::phone(), reviewedPage());
  const auto pages = app->stack()->viewControllers().size();
  ASSERT_EQ(cells<ReviewCell>().size(), 3u);
  EXPECT_FALSE(cells<ReviewCell>()[0]->more()->isHidden());
  tap(cells<ReviewCell>()[1]);
  EXPECT_EQ(app->stack()->viewControllers().size(), pages) << "all of it is there";
  tap(cells<ReviewCell>()[2]);
  EXPECT_EQ(app->stack()->viewControllers().size(), pages + 1) << "side by side they can't grow";
  app->stack()->popViewController(false);
  RunLoop::main().run(1);

  tap(cells<ReviewCell>()[0]);
  const auto unfolded = cells<ReviewCell>()[0];
  EXPECT_TRUE(unfolded->more()->isHidden());
  EXPECT_THAT(cutTexts(*unfolded), IsEmpty());
  EXPECT_GE(unfolded->bounds().height(), unfolded->body()->frame().maxY());

  auto page = reviewedPage();
  // Takes the flag from the first review and the link from the last; both are still expected to
  // unfold where they are.
  page["shelves"][0]["items"][0].erase("mayExpandInPlace");
  page["shelves"][1]["items"][0].erase("clickAction");
  open(Device::phone(), page);
  // The lower one goes first, because the upper one pushes what is below it down as it grows,
  // perhaps off the screen and out of cells().
  for (const auto place : {2, 0}) {  // also one that leads nowhere else, in a shelf that grows with it
    tap(cells<ReviewCell>()[place]);
    EXPECT_FALSE(presented()) << "nothing there would close it";
    const auto cell = cells<ReviewCell>()[place];
    EXPECT_TRUE(cell->more()->isHidden());
    EXPECT_GE(cell->bounds().height(), cell->body()->frame().maxY());
  }
}

// On wide screens a cut review opens whole in a panel, and a short one opens nothing. The window
// is made narrow first and then wide again, to see that the cells follow a change of size class.
TEST_F(ReviewsOnPagesTest, openAPanelOnAWidePage) {
  for (const auto& device : {Device::tablet(), Device::mac()}) {
    open(device, reviewedPage());
    app->resize(500);
    // Whether 500 is compact may depend on the device, so the tap is made just where it unfolds
    // the review and opens no panel.
    if (cells<ReviewCell>()[0]->traitCollection().horizontalSizeClass == UIUserInterfaceSizeClass::compact)
      tap(cells<ReviewCell>()[0]);  // what was unfolded there is cut again where it is wide
    app->resize(device.size.width);
    for (const auto& cell : {cells<ReviewCell>()[0], cells<ReviewCell>()[2]}) {
      ASSERT_FALSE(cell->more()->isHidden());
      tap(cell);
      const auto panel = as<ModelViewOverflowViewController>(presented());
      ASSERT_TRUE(panel);
      EXPECT_THAT(cutTexts(*panel->modelView()), IsEmpty());
      const auto whole = as<ReviewCell>(panel->modelView());
      EXPECT_TRUE(whole->more()->isHidden());
      EXPECT_GE(whole->bounds().height(), whole->body()->frame().maxY());
      panel->dismissAnimated();
      RunLoop::main().run(2);
      EXPECT_FALSE(cell->isHidden());
    }
    tap(cells<ReviewCell>()[1]);
    EXPECT_FALSE(presented());
    // Lets go of this app before open() makes the next; the assignment there would keep the old
    // one until the new one stands.
    app = nullptr;
  }
}

TEST_F(ReviewsOnPagesTest, sayWhatTheyShow) {
  open(Device::phone(), reviewedPage());
  // The spoken text joins title, stars, date, reviewer and body in this order; the full stop at
  // the end is the review's own.
  EXPECT_EQ(cells<ReviewCell>()[1]->accessibilityLabel(), "Short, 4 stars, Feb 28, ladle, More, please.");
}

// Rating

JSON pageToRate() {
  // The parameter names the field that takes the number of stars, as text: a tap on the fourth
  // star sends {"rating":"4"}. By the identifier the cell can tell that a reread page still has
  // the same show.
  const JSON rate{{"identifier", "rate-soup"},
                  {"url", ratingURL.absoluteString()},
                  {"method", "POST"},
                  {"parameters", JSON::array({{{"key", "rating"}, {"target", "jsonBody"}}})}};
  return {
      {"id", "reviewed"},
      {"shelves",
       JSON::array({shelf("tapToRate", {{{"identifier", "rate"}, {"title", "Tap to Rate"}, {"rateAction", rate}}})})}};
}

// Starts on a phone with a page that has just the tap-to-rate shelf and no earlier rating. A test
// that opens another page must fetch the cell again.
struct TapToRateTest : ReviewsOnPagesTest {
  TapToRateTest() {
    open(Device::phone(), pageToRate());
    cell = cells<ProductTapToRateCollectionViewCell>().at(0);
  }
  void rate(unsigned stars, double rest = 1) {
    const auto& control = *cell->ratingControl();
    const auto row = control.intrinsicContentSize().width;
    // Aims at the middle of a star in a row centred in the control. With five stars, a row of 200
    // and a control 300 wide, the fourth is at 50 + 200 × 3.5 / 5 = 190.
    const auto x = (control.bounds().width() - row) / 2 + row * (stars - 0.5) / StarRatingControl::starCount;
    InputDispatcher::shared().tap(cell->ratingControl().get(), CGPoint{x, 10});
    RunLoop::main().run(rest);
  }
  std::vector<std::string> sent() const {
    std::vector<std::string> bodies;
    for (const auto& request : store->requests())
      if (request.url == ratingURL) bodies.push_back(request.body);
    return bodies;
  }
  static std::ptrdiff_t thanks() {  // by a screen reader
    return std::ranges::count_if(UIAccessibility::posted(),
                                 [](const auto& posted) { return posted.text.starts_with("Rating Submitted"); });
  }
  Ref<ProductTapToRateCollectionViewCell> cell;
};

// Takes one cell through ratings that are accepted, refused and answered out of order. State
// carries over, so a step starts from the rating accepted before it.
TEST_F(TapToRateTest, showsWhatTheStoreHasAccepted) {
  rate(4);
  EXPECT_THAT(sent(), ElementsAre(R"({"rating":"4"})"));
  EXPECT_EQ(cell->titleLabel()->text(), "Thank you for your rating");
  RunLoop::main().run(2);
  EXPECT_EQ(thanks(), 1);

  store->setFailure(ratingURL, make<Error>("The store is closed"));
  rate(2, 3);
  EXPECT_EQ(thanks(), 1) << "nothing to thank for";
  EXPECT_EQ(cell->ratingControl()->rating(), 4u);
  EXPECT_EQ(cell->titleLabel()->text(), "Your rating couldn’t be sent");
  store->setFailure(ratingURL, nullptr);
  // An answer that arrives but holds an error has to count as a refusal too, though the request
  // itself didn't fail.
  store->setDocument(ratingURL, {{"error", "Twice in a day"}});
  rate(2, 3);
  EXPECT_EQ(thanks(), 1);
  EXPECT_EQ(cell->titleLabel()->text(), "Your rating couldn’t be sent");
  store->setDocument(ratingURL, JSON::object());
  rate(2);
  EXPECT_EQ(cell->ratingControl()->rating(), 2u);
  // The four are 4, 2, 2 and 2. A refusal puts the stars back to 4, so the next tap on 2 is a
  // change again and gets sent.
  EXPECT_EQ(sent().size(), 4u) << "the same star counts again after a failure";

  store->setDelay(1);
  // The 3 is still waiting when the 5 is refused, which puts the stars back to 2. Its acceptance
  // then finds 2 showing and moves them to 3. The failure set in between is meant for the 5 alone.
  rate(3, 0.1);
  store->setDelay(0);
  store->setFailure(ratingURL, make<Error>("The store is closed"));
  rate(5, 2);
  EXPECT_EQ(cell->ratingControl()->rating(), 3u) << "accepted after the next one was refused";

  store->setFailure(ratingURL, nullptr);
  store->setDelay(1);
  // These are requests 7 and 8 of this cell: the 5 is accepted at once, the 1 nearly a second
  // later. As 7 is lower than the last accepted number, its answer is dropped.
  rate(1, 0.1);
  store->setDelay(0);
  rate(5, 2);
  EXPECT_EQ(cell->ratingControl()->rating(), 5u) << "the answer to the first came last";
}

TEST_F(TapToRateTest, showsWhatTheListenerHasGivenBefore) {
  auto page = pageToRate();
  page["shelves"][0]["items"][0]["rating"] = 3;
  open(Device::phone(), page);
  cell = cells<ProductTapToRateCollectionViewCell>().at(0);
  EXPECT_EQ(cell->ratingControl()->rating(), 3u);
  store->setFailure(ratingURL, make<Error>("The store is closed"));
  rate(5);
  EXPECT_EQ(cell->ratingControl()->rating(), 3u);

  // An explicit 0 differs from a missing rating: the action is the same, so without a value the
  // cell would leave the stars as they are.
  page["shelves"][0]["items"][0]["rating"] = 0;  // taken back, elsewhere or here
  store->setDocument(pageURL, page);
  RunLoop::main().run(1);
  EXPECT_EQ(cells<ProductTapToRateCollectionViewCell>().at(0)->ratingControl()->rating(), 0u);
}

// Gives the cell another model while a request waits, once to be accepted and once refused. The
// new model has no rate action, so it doesn't match the one that was sent, and the answer is
// ignored.
TEST_F(TapToRateTest, aLateAnswerIsNotForTheNextShow) {
  const auto other = make<TapToRate>();
  other->setTitle("Rate Moss, Mostly");
  for (const bool fails : {false, true}) {
    if (fails) store->setFailure(ratingURL, make<Error>("The store is closed"));
    store->setDelay(1);
    rate(4, 0.1);
    cell->applyModel(other);
    EXPECT_EQ(cell->ratingControl()->rating(), 0u);
    // Four stars set by hand, so that a refusal taken for this show would be seen putting them
    // back to 0; either answer would also change the title.
    cell->ratingControl()->setRating(4);
    RunLoop::main().run(2);
    EXPECT_EQ(cell->titleLabel()->text(), "Rate Moss, Mostly");
    EXPECT_EQ(cell->ratingControl()->rating(), 4u);
    open(Device::phone(), pageToRate());
    cell = cells<ProductTapToRateCollectionViewCell>().at(0);
  }
}

TEST_F(ReviewsOnPagesTest, areSentByTheStoresOwnForm) {
  open(Device::phone(), reviewedPage());
  const auto form = make<FlowAction>(FlowPage::writeReview);
  form->setPageUrl(ratingURL);
  app->run(form);
  const auto tapSend = [&] {
    const auto width = app->window()->bounds().width();
    const auto bar = presented()->view()->convertToScreen(presented()->view()->bounds());
    // Hits the send button by its place, 35 from the window's right edge and 25 below the top of
    // the form, then runs the loop for the answer.
    InputDispatcher::shared().tap(app->window().get(), CGPoint{width - 35, bar.minY() + 25});
    RunLoop::main().run(2);
  };
  InputDispatcher::shared().type("More soup");
  store->setFailure(ratingURL, make<Error>("The store is closed"));
  tapSend();
  ASSERT_TRUE(presented()) << "with what was written";
  EXPECT_TRUE(as<UIAlertController>(presented()->presentedViewController()));
  // Called on a controller that presents another, dismiss closes the one on top, so the alert goes
  // and the form stays.
  presented()->dismiss(false);
  store->setFailure(ratingURL, nullptr);
  tapSend();
  EXPECT_EQ(store->requests().back().body, R"({"body":"More soup"})");
  EXPECT_EQ(store->requests().back().headers.at("Content-Type"), "application/json");
  EXPECT_FALSE(as<ComposeReviewViewController>(presented()));
}

// Single cells

struct ReviewCellsTest : testing::Test {
  ReviewCellsTest() { resetSystem(); }
};

// A bar's progress is its count divided by the total: 60 of 100 is 0.6. Four counts instead of
// five, a total of 0 and missing counts are expected to give empty bars.
TEST_F(ReviewCellsTest, barsShowTheShareOfEachRating) {
  const auto cell = make<ProductRatingCollectionViewCell>(CGRect(0, 0, 350, 75));
  const auto shares = [&](std::optional<std::vector<int>> counts, int total) {
    const auto ratings = make<Ratings>();
    ratings->setTotal(total);
    ratings->setCountsPerStar(std::move(counts));
    cell->applyModel(ratings);
    std::vector<double> shares;
    for (const auto& row : cell->ratingRows()) shares.push_back(row->barView()->progress());
    return shares;
  };
  EXPECT_THAT(shares({{60, 20, 10, 5, 5}}, 100), ElementsAre(0.6, 0.2, 0.1, 0.05, 0.05));
  EXPECT_THAT(shares({{60, 20, 10, 10}}, 100), Each(0)) << "nothing of the show before";
  shares({{60, 20, 10, 5, 5}}, 100);
  EXPECT_THAT(shares({{1, 1, 1, 1, 1}}, 0), Each(0));
  EXPECT_THAT(shares(std::nullopt, 100), Each(0));
}

// 500 words overflow the cell, so the last visible line is full. The button stands at its end by
// the direction of the text, whatever the interface's: right of the middle, 175, for English, left
// of it for Hebrew.
TEST_F(ReviewCellsTest, moreStandsWhereTheTextEnds) {
  const auto window = make<UIWindow>();
  for (const auto direction :
       {UIUserInterfaceLayoutDirection::leftToRight, UIUserInterfaceLayoutDirection::rightToLeft}) {
    window->setTraitOverrides({.layoutDirection = direction});
    for (const auto& [word, endsAtLeft] : {std::pair("Soup ", false), std::pair("מרק ", true)}) {
      const auto review = make<Review>();
      std::string text;
      for (int i = 0; i < 500; ++i) text += word;
      review->setBody(text);
      const auto cell = make<ReviewCell>(CGRect(0, 0, 350, 300));
      window->addSubview(cell);
      cell->applyModel(review);
      cell->layoutIfNeeded();
      EXPECT_EQ(cell->more()->frame().midX() < 175, endsAtLeft) << word;
    }
  }
}

// Lines of one word leave room beside them, so the button goes to the far side from where they
// begin: left in a right-to-left interface, right otherwise, in either script.
TEST_F(ReviewCellsTest, moreLeavesAShortLineWhole) {
  const auto window = make<UIWindow>();
  for (const bool isRightToLeft : {false, true}) {
    using Direction = UIUserInterfaceLayoutDirection;
    window->setTraitOverrides({.layoutDirection = isRightToLeft ? Direction::rightToLeft : Direction::leftToRight});
    for (const std::string word : {"Soup", "מרק"}) {  // all lines stand where the interface begins
      const auto review = make<Review>();
      std::string text;
      for (int i = 0; i < 50; ++i) text += word + "\n";
      review->setBody(text);
      const auto cell = make<ReviewCell>(CGRect(0, 0, 350, 300));
      window->addSubview(cell);
      cell->applyModel(review);
      cell->layoutIfNeeded();
      EXPECT_EQ(cell->more()->frame().midX() < 175, isRightToLeft) << word;
    }
  }
}

TEST_F(ReviewCellsTest, linksThatDontFitStandBelowEachOther) {
  const auto actions = make<ReviewActions>();
  const auto titled = [](const std::string& title) {
    const auto action = make<Action>();
    action->setTitle(title);
    return action;
  };
  actions->setWriteReviewAction(titled("Write a Review"));
  actions->setSupportAction(titled("Get Help"));
  const auto cell = make<ProductReviewActionsCell>(CGRect(0, 0, 350, 32));
  // Sets the width, asks for the fitting height, then lays out in that frame. applyModel() comes
  // first because hidden buttons take no part in the measuring.
  const auto place = [&](CGFloat width) {
    cell->applyModel(actions);
    cell->setFrame({0, 0, width, 32});
    const auto height = cell->preferredLayoutAttributesFitting({.frame = cell->frame()}).frame.height();
    cell->setFrame({0, 0, width, height});
    cell->layoutIfNeeded();
    return height;
  };
  const auto &write = cell->writeReviewButton(), &support = cell->supportButton();
  const auto line = place(350);
  EXPECT_EQ(write->frame().minY(), support->frame().minY());
  EXPECT_EQ(support->frame().maxX(), 350);
  EXPECT_EQ(place(200), 2 * line);
  EXPECT_GE(support->frame().minY(), write->frame().maxY());
  EXPECT_EQ(support->frame().minX(), 0);
  EXPECT_LE(support->frame().maxY(), 2 * line);
  actions->setSupportAction(nullptr);
  EXPECT_EQ(place(200), line) << "a hidden link needs no room";

  // The cell gets its changed traits through the window; the larger text size has to make
  // showGlyphs() draw the glyph again, without a new model.
  const auto window = make<UIWindow>();
  window->addSubview(cell);
  const auto glyphHeight = [&] { return write->configuration()->image->size().height; };
  const auto usual = glyphHeight();
  window->setTraitOverrides({.preferredContentSizeCategory = UIContentSizeCategory::extraExtraExtraLarge});
  EXPECT_GT(glyphHeight(), usual) << "with its text";
}

TEST_F(ReviewCellsTest, areWholeInEachForm) {
  const auto text = longText();
  auto page = reviewedPage();
  auto& shelves = page["shelves"];
  const JSON ratings{
      {"identifier", "ratings"}, {"average", 3.9}, {"total", 1100}, {"countsPerStar", {600, 200, 100, 100, 100}}};
  const JSON actions{
      {"identifier", "actions"}, {"writeReviewAction", link("Write a Review")}, {"supportAction", link("Get Help")}};
  // The new array is built from the old shelves before it replaces them, so shelves may be read
  // here though it refers to what is being assigned.
  page["shelves"] = JSON::array({shelf("ratings", {ratings}), pageToRate()["shelves"][0], shelves[1],
                                 shelf("reviewActions", {actions}), shelves[0]});
  const auto show = [&](const Ref<UIWindow>& window) {
    const auto graph = startServicesOfTestApp();
    graph->inject<FileStoreDataProvider>()->setDocument(pageURL, page);
    window->setRootViewController(
        make<ModernPageViewController<StorePagePresenter>>(make<StorePagePresenter>(graph, pageURL), graph));
  };
  showInEachForm("reviews", show, [&](const Ref<UIWindow>& window, const std::string& form) {
    SCOPED_TRACE(form);
    // The long review bodies may be cut and nothing else; a title or link that is cut fails here.
    // The check also holds if nothing is cut.
    EXPECT_THAT(cutTexts(*window), Each(text)) << "which ends in more";
    const auto collection = as<UICollectionViewController>(window->rootViewController())->collectionView();
    for (const auto& cell : collection->visibleCells()) {
      const auto review = as<ReviewCell>(cell);
      EXPECT_LE(review ? review->body()->frame().maxY() : 0, cell->bounds().height());
    }
  });
}

}
}
