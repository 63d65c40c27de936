#include "AppFamily/MercatorKit/Metrics/MetricsController.h"

#include <gmock/gmock.h>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Metrics/ClickMetricsEvent.h"
#include "AppFamily/MercatorKit/Metrics/ImpressionsCalculator.h"
#include "AppFamily/MercatorKit/Metrics/Recorders.h"
#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "AppFamily/Testing.h"
#include "Platform/Foundation/RunLoop.h"

namespace CorvinaKit::MercatorKit {
namespace {

using testing::ElementsAre;

struct MetricsControllerTest : testing::Test {
  MetricsControllerTest() {
    resetFamily();
    graph = testObjectGraph();
    controller = make<MetricsController>(graph);
    controller->setPageEnterGate(make<ModernMetricsPageEnterGate>(controller));
  }
  std::vector<JSON> events() {
    RunLoop::main().run(0);
    const auto& all = graph->inject<InMemoryMetricsRecorder>()->events();
    const std::vector<JSON> fresh(all.begin() + std::ptrdiff_t(count), all.end());
    count = all.size();
    return fresh;
  }
  std::vector<std::string> types() {
    std::vector<std::string> types;
    for (const auto& event : events())
      types.push_back(stringAt(event, "eventType").value_or("") + " " + stringAt(event, "pageId").value_or("-"));
    return types;
  }
  void show(const std::string& pageId) { controller->setPage(make<NativeMetricsPage>(PageFields{pageId})); }

  Ref<BaseObjectGraph> graph;
  Ref<MetricsController> controller;
  std::size_t count = 0;
};

TEST_F(MetricsControllerTest, reportsEachAppearanceOfAPageOnce) {
  controller->handle(PageEvent::appear);
  EXPECT_THAT(types(), ElementsAre());
  show("A");
  controller->handle(PageEvent::appear);  // as pages do when their content has come
  show("A");
  EXPECT_THAT(types(), ElementsAre("page A"));
  controller->handle(PageEvent::disappear);
  controller->handle(PageEvent::appear);
  EXPECT_THAT(types(), ElementsAre("page A"));
  controller->setSendsPageTransitions(false);  // the search goes on to its results
  show("B");
  controller->setSendsPageTransitions(true);
  controller->handle(PageEvent::appear);
  EXPECT_THAT(types(), ElementsAre("page B"));
}

TEST_F(MetricsControllerTest, reportsWhatWasSeenWhenThePageGoes) {
  show("A");
  controller->handle(PageEvent::appear);
  controller->impressionsCalculator()->addElement({.id = {"1"}, .parentID = "shelf", .fields = {{"name", "One"}}}, {});
  controller->addAdHocImpressionToCalculator({.channelOrrinId = "9"}, 0, {0, 0, 50, 50});
  events();
  controller->handle(PageEvent::background);
  const auto reported = events();
  ASSERT_EQ(reported.size(), 1u);
  EXPECT_EQ(reported[0]["eventType"], "impressions");
  EXPECT_EQ(reported[0]["pageId"], "A");
  EXPECT_EQ(reported[0]["impressions"].size(), 2u);
  EXPECT_EQ(reported[0]["impressions"][0], (JSON{{"id", "1"}, {"parentId", "shelf"}, {"name", "One"}}));
  controller->handle(PageEvent::active);
  controller->setRecordsImpressions(false);
  controller->handle(PageEvent::disappear);
  EXPECT_THAT(events(), ElementsAre());
}

TEST_F(MetricsControllerTest, eventsNameTheTabInWhichTheyHappened) {
  auto& tab = MetricsActivity::current().pageContext;
  tab = "Browse";
  show("A");
  controller->handle(PageEvent::appear);
  controller->impressionsCalculator()->addElement({.id = {"1"}}, {});
  const auto another = make<MetricsController>(graph);
  tab = "Search";  // while the first page is still there
  controller->handle(PageEvent::disappear);
  another->setPage(make<NativeMetricsPage>(PageFields{"B"}));
  another->handle(PageEvent::appear);
  another->record({ClickMetricsEvent{"tap", {}, {pageFieldsRequest}}.metricsData()});
  tab = "Library";
  std::vector<std::string> tabs;
  for (const auto& event : events()) tabs.push_back(event["eventType"].dump() + event["pageContext"].dump());
  EXPECT_THAT(tabs, ElementsAre(R"("page""Browse")", R"("impressions""Browse")", R"("click""Search")"));
}

TEST_F(MetricsControllerTest, thePageBelowASheetIsTheCurrentOneAgain) {
  const auto current = [] { return stringAt(MetricsActivity::current().pageFields, "pageId"); };
  show("A");
  controller->handle(PageEvent::appear);
  const auto sheet = make<MetricsController>(graph);
  sheet->setPage(make<NativeMetricsPage>(PageFields{"sheet"}));
  sheet->handle(PageEvent::appear);
  sheet->handle(PageEvent::appear);
  EXPECT_EQ(current(), "sheet");
  sheet->handle(PageEvent::disappear);
  EXPECT_EQ(current(), "A");

  sheet->handle(PageEvent::appear);
  controller->handle(PageEvent::disappear);  // it was no sheet
  sheet->handle(PageEvent::disappear);
  EXPECT_EQ(current(), "sheet") << "until the next page comes";
}

TEST_F(MetricsControllerTest, leavesSecretsOut) {
  show("A");
  const ClickMetricsEvent click{
      "openLink",
      {{"pageUrl", "https://catalogue.example/a?token=secret#x"},
       {"feed", "https://ida:secret@feeds.example/a"},
       {"question", "Who? a=b"},
       {"details", {{"links", {"corvina://callback?code=secret", "What? No://", "/a?token=secret"}}}}}};
  controller->record({click.metricsData()});
  const auto recorded = events();
  ASSERT_EQ(recorded.size(), 1u);
  EXPECT_EQ(recorded[0]["pageUrl"], "https://catalogue.example/a");
  EXPECT_EQ(recorded[0]["feed"], "https://feeds.example/a");
  EXPECT_EQ(recorded[0]["question"], "Who? a=b");
  EXPECT_EQ(recorded[0]["topic"], defaultEventTopic);
  EXPECT_EQ(recorded[0].dump().find("secret"), std::string::npos);
  EXPECT_FALSE(recorded[0].contains("pageId"));  // which only events have that ask for it
}

}
}
