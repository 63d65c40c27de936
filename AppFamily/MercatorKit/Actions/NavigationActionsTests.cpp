/*
 * Tests flows from two sides: page data that is read from JSON into the right type, and the fields
 * that a flow gives to the metrics. The first test passes one JSONContext through its steps, and
 * reading problems pile up in it, so the expected counts depend on the order of the steps.
 */
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"

#include <gtest/gtest.h>

#include "AppFamily/MercatorKit/Base/ModelReader.h"
#include "AppFamily/MercatorKit/Models/ChannelDetail.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Models/StationDetail.h"
#include "AppFamily/Testing.h"

namespace CorvinaKit::MercatorKit {
namespace {

Ref<FlowAction> flow(JSON fields, JSONContext& context) {
  fields["type"] = "FlowAction";
  // Taking the value fails the test if no action could be read. Problems inside the page data do
  // not go that far and show up as incidents.
  return fromJSON<FlowAction>(fields, context).value();
}

TEST(NavigationActionsTest, flowsTakePageDataAlong) {
  resetFamily();
  JSONContext context;
  const auto station = flow({{"page", "station"}, {"pageData", {{"type", "StationDetail"}, {"uuid", "s"}}}}, context);
  ASSERT_TRUE(station->pageDataAs<StationDetail>());
  EXPECT_EQ(station->pageDataAs<StationDetail>()->uuid(), "s");
  // Asking for the wrong type gives null, and the next lines show that a fallback takes its place.
  EXPECT_FALSE(station->pageDataAs<ChannelDetail>());
  const auto fallback = make<ChannelDetail>();
  EXPECT_EQ(station->pageDataAs<ChannelDetail>(fallback), fallback);

  const auto filtered = flow({{"page", "seeAllEpisodes"}, {"pageData", "unplayed"}}, context);
  EXPECT_EQ(filtered->pageDataAs<EpisodeUserFilter>(), EpisodeUserFilter{"unplayed"});
  // The 7 is no channel: it costs one incident, and A and B still arrive.
  const auto channels = JSON::array({{{"title", "A"}}, 7, {{"title", "B"}}});
  const auto found = flow({{"page", "multipleSubscriptionConfirmation"}, {"pageData", channels}}, context);
  EXPECT_EQ(found->pageDataAs<std::vector<Ref<LegacyChannelLockup>>>()->size(), 2u);
  EXPECT_EQ(context.incidents.size(), 1u);

  // An object without a type leaves the page data empty and adds the second incident, but the flow
  // itself is read.
  EXPECT_TRUE(flow({{"page", "station"}, {"pageData", {{"uuid", "s"}}}}, context)->pageData().isEmpty());
  EXPECT_EQ(context.incidents.size(), 2u);
}

TEST(NavigationActionsTest, flowsDescribeTheirClicks) {
  const auto detail = make<StationDetail>();
  detail->setUuid("morning walk");
  const auto action = FlowAction::station(detail, FlowPresentationContext::infer, false);
  EXPECT_EQ(action->pageUrl()->absoluteString(), "library://station/morning%20walk");
  EXPECT_EQ(action->description(), "MercatorKit.FlowAction to station");
  // The action has no uniqueId, so its address serves as the target.
  EXPECT_EQ(action->generateMetricsData(nullptr, false, {}, {}).fields["targetId"], "library://station/morning%20walk");
  action->setImpressionMetrics(ImpressionMetrics{.id = {"7"}, .fields = {{"name", "Morning"}}});
  // The impression metrics supply id "7" in place of the address, and the name. Position and view
  // are added to them.
  const auto child = action->locationFields(3, {}, InteractionContext::View::episodeRow);
  EXPECT_EQ(child.fields, (JSON{{"id", "7"}, {"name", "Morning"}, {"locationPosition", 3}, {"view", "episodeRow"}}));
  const auto data = action->generateMetricsData(nullptr, true, {}, ChildAndParentLocation{child, LocationFields{}});
  // The child comes first and its parent second, here as an empty object.
  EXPECT_EQ(data.fields["location"], JSON::array({child.fields, JSON::object()}));
  EXPECT_TRUE(data.includingFields.contains(impressionsRequest));
}

}
}
