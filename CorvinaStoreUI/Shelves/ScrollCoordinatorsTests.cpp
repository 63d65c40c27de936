/*
 * Drives the infinite and the compound scroll coordinators by calling their scroll callbacks
 * directly, with a scroll view 300 wide and 700 high. Small fakes record the outcome: one counts
 * requests for a page, the other runs a block whenever it hears of scrolling. Each test gets a
 * fixture of its own, which resets the system before the test body runs.
 */
#include <gmock/gmock.h>

#include "AppFamily/MercatorKit/Presenters/ModernPagePresenter.h"
#include "CorvinaStoreUI/Shelves/CompoundScrollCoordinator.h"
#include "CorvinaStoreUI/Shelves/InfiniteScrollCoordinator.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/UIKit/UIScrollView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

struct ScrollCoordinatorsTest : testing::Test {
  ScrollCoordinatorsTest() { resetSystem(); }
  Ref<UIScrollView> scrollView = make<UIScrollView>(CGRect(0, 0, 300, 700));
};

// Starts out ready to load. A request is only counted and never sets isLoading, so the test alone
// decides that state.
struct PaginatedContent : Object, PaginatedPresenter {
  bool isLoading = false, hasNext = true;
  int asked = 0;
  bool isLoadingNextPage() const override { return isLoading; }
  bool hasNextPage() const override { return hasNext; }
  void loadNextPage() override { asked++; }
};

TEST_F(ScrollCoordinatorsTest, asksForTheNextPageBeforeTheEndIsInSight) {
  const auto content = make<PaginatedContent>();
  const auto coordinator = make<InfiniteScrollCoordinator>(content);
  const auto asksAt = [&](CGFloat height, CGFloat offset) {
    scrollView->setContentSize({300, height});
    scrollView->setContentOffset({0, offset});
    // Cleared after the size and offset are set, so that only the callback below counts; it must
    // ask exactly once.
    content->asked = 0;
    coordinator->scrollViewDidScroll(*scrollView);
    return content->asked == 1;
  };
  // At offset 800 there are 2000 - 800 - 700 = 500 points left below the window, which is near
  // enough; at 799 there are 501, which is not.
  EXPECT_TRUE(asksAt(2000, 800));
  EXPECT_FALSE(asksAt(2000, 799));
  // Content shorter than the window asks at once, but empty content asks only after the setting
  // below.
  EXPECT_TRUE(asksAt(300, 0));
  EXPECT_FALSE(asksAt(0, 0));
  coordinator->setShouldPrepareNextPageWithoutContent(true);
  EXPECT_TRUE(asksAt(0, 0));

  content->isLoading = true;
  EXPECT_FALSE(asksAt(2000, 800));
  content->isLoading = content->hasNext = false;
  EXPECT_FALSE(asksAt(2000, 800));
  content->hasNext = true;
  coordinator->setEnabled(false);
  EXPECT_FALSE(asksAt(2000, 800));
}

TEST_F(ScrollCoordinatorsTest, runsWhatWaitsForTheEndOfADecelerationOnce) {
  const auto coordinator = make<InfiniteScrollCoordinator>(make<PaginatedContent>());
  std::vector<int> ran;
  coordinator->addAfterDecelerationBlock([&] {
    ran.push_back(1);
    // A block added while the others run waits for the next end of a deceleration, so 3 is not in
    // the first round.
    coordinator->addAfterDecelerationBlock([&] { ran.push_back(3); });
  });
  coordinator->addAfterDecelerationBlock([&] { ran.push_back(2); });
  coordinator->scrollViewDidEndDecelerating(*scrollView);
  EXPECT_THAT(ran, testing::ElementsAre(1, 2));
  coordinator->scrollViewDidEndDecelerating(*scrollView);
  // Nothing is left to run by now, which shows that blocks are dropped once run.
  coordinator->scrollViewDidEndDecelerating(*scrollView);
  EXPECT_THAT(ran, testing::ElementsAre(1, 2, 3));
}

struct Handler : Object, ScrollCoordinatorProtocol {
  Block handler{};
  void init(Block block) { handler = std::move(block); }
  void scrollViewDidScroll(UIScrollView&) override { handler(); }
};

TEST_F(ScrollCoordinatorsTest, aCoordinatorMayChangeTheListWhileItIsCalled) {
  const auto compound = make<CompoundScrollCoordinator>();
  std::string heard;
  const auto last = make<Handler>([&] { heard += "c"; });
  const auto added = make<Handler>([&] { heard += "d"; });
  compound->add(make<Handler>([&] {
    heard += "a";
    // The first round still reaches "c" after its removal and does not yet reach "d", hence "ac";
    // the second adds "ad".
    compound->removeAll([&](const ScrollCoordinatorProtocol& child) { return &child == last.get(); });
    compound->add(added);
  }));
  compound->add(last);
  // Added twice on purpose: "c" must still be heard once.
  compound->add(last);
  compound->scrollViewDidScroll(*scrollView);
  EXPECT_EQ(heard, "ac");
  compound->scrollViewDidScroll(*scrollView);
  EXPECT_EQ(heard, "acad");
}

}
}
