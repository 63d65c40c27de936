/*
 * Checks how actions and test URLs become destinations, and when two destinations count as the
 * same page. The fixture's helpers build an action, then either check the alternative it leads to
 * or return the single log line that explains why there is none. Log captures are opened just
 * before the call under test, so that they hold only its lines.
 */
#include "CorvinaStoreUI/Navigation/FlowDestination.h"

#include <gmock/gmock.h>

#include "AppFamily/MercatorKit/Models/PodcastDetail.h"
#include "AppFamily/MercatorKit/Models/StationDetail.h"
#include "AppFamily/MercatorKit/Store/Page.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using D = FlowDestination;

struct FlowDestinationTest : testing::Test {
  FlowDestinationTest() { resetSystem(); }

  // An empty url leaves the action without a page URL, which is how the tests get the "Missing
  // URL" and "Missing uuid" cases.
  static Ref<FlowAction> action(FlowPage page, const std::string& url = {}, Any data = {}) {
    const auto action = make<FlowAction>(page, std::move(data));
    if (!url.empty()) action->setPageUrl(URL::parse(url));
    return action;
  }
  // Expects no destination and exactly one log line, so a failure that logs nothing or logs twice
  // shows up as "not one line".
  static std::string reason(const Ref<FlowAction>& action, const Any& sender = {}) {  // why there is no destination
    const LogCapture log;
    EXPECT_FALSE(D::fromFlowAction(*action, sender));
    return log.lines().size() == 1 ? log.lines()[0].message : "not one line";
  }
  template <class Case> static bool leadsTo(const Ref<FlowAction>& action, const Any& sender = {}) {
    const auto destination = D::fromFlowAction(*action, sender);
    return destination && std::holds_alternative<Case>(destination->value);
  }
};

// Runs through the whole enum with no URL, data or sender, so a new page is covered at once: it
// must either open without a log line or fail with exactly one.
TEST_F(FlowDestinationTest, everyPageOpensOrSaysWhatItLacks) {
  for (const auto page : allCases<FlowPage>()) {
    const auto missing = action(page);
    const LogCapture log;
    const auto isMade = D::fromFlowAction(*missing, {}).has_value();
    EXPECT_EQ(log.lines().size(), isMade ? 0u : 1u) << caseName(page);
  }
}

TEST_F(FlowDestinationTest, takesItsDataFromTheActionOrTheSender) {
  const auto show = make<PodcastDetail>();
  EXPECT_TRUE(leadsTo<D::Podcast>(action(FlowPage::podcast, "uuid", show)));
  EXPECT_TRUE(leadsTo<D::Podcast>(action(FlowPage::podcast), show));
  EXPECT_TRUE(leadsTo<D::PodcastUUID>(action(FlowPage::podcast, "uuid")));
  EXPECT_EQ(reason(action(FlowPage::podcast)), "Missing sidepacked data");
  EXPECT_EQ(reason(action(FlowPage::station, {}, make<StationDetail>())), "Missing URL for station");
  // The filter is passed as the sender here, not as the action's data, and must not be accepted.
  EXPECT_EQ(reason(action(FlowPage::seeAllEpisodes, "uuid"), EpisodeUserFilter{"new"}), "Missing filter");
  EXPECT_EQ(reason(action(FlowPage::stationEpisodeDetails)),
            "Station Show episode details requires StationEpisodeDetailsFlowAction");
  // The first "id" has no value, and the second must not stand in for it.
  EXPECT_EQ(reason(action(FlowPage::writeReviewMac, "https://catalogue.example/review?id&id=2")),
            "Unable to find orrin id for writeReviewMac");
}

TEST_F(FlowDestinationTest, showsNoControllerThatIsShownAlready) {
  const auto page = make<UIViewController>();
  EXPECT_TRUE(leadsTo<D::ViewController>(action(FlowPage::viewController), page));
  const auto stack = make<UINavigationController>();
  // Being in a stack gives the page a parent, which is enough to make it count as in use.
  stack->setViewControllers({page});
  EXPECT_EQ(reason(action(FlowPage::viewController), page), "Missing view controller to present for viewController");
}

TEST_F(FlowDestinationTest, recognisesPagesByTheirUrlElseByThePageItself) {
  const auto first = make<Page>(), second = make<Page>();
  const auto url = URL::parse("https://catalogue.example/a");
  EXPECT_TRUE(D{D::Page(first, url)}.isSamePage(D{D::Page(second, url)}));
  EXPECT_TRUE(D{D::Page(first)}.isSamePage(D{D::Page(first)}));
  EXPECT_FALSE(D{D::Page(first)}.isSamePage(D{D::Page(second)}));
  // Same page and same URL, but different alternatives.
  EXPECT_FALSE(D{D::Page(first, url)}.isSamePage(D{D::TopLevelPage{{first, url}}}));
  EXPECT_FALSE(D{D::Library{}}.isSamePage(D{D::Library{}}));
}

TEST_F(FlowDestinationTest, declinesUnknownTestUrlsWithoutNamingThem) {
  EXPECT_TRUE(std::holds_alternative<D::Shows>(D::fromTestUrl(*URL::parse("corvina-qpt://library/shows"))->value));
  EXPECT_TRUE(std::holds_alternative<D::Unknown>(D::fromTestUrl(*URL::parse("https://library/shows"))->value));
  // Opened after the two calls above, so that only the declined URL is counted.
  const LogCapture log;
  EXPECT_FALSE(D::fromTestUrl(*URL::parse("corvina-qpt://library/secret")));
  ASSERT_EQ(log.lines().size(), 1u);
  EXPECT_THAT(log.lines()[0].publicMessage, testing::Not(testing::HasSubstr("secret")));
}

}
}
