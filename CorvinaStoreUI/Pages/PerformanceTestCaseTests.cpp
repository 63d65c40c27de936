/*
 * Checks what PerformanceTestCase::from() makes of the harness's texts: the plain fields and their
 * fallbacks, the kind of test with its numbers, and a charts page read from a file. Unusable texts
 * are expected to fall back to a default; only a missing tab, or one that isn't text, gives no
 * test case.
 */
#include "CorvinaStoreUI/Pages/PerformanceTestCase.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Kind = NavigationTab::Kind;

TEST(PerformanceTestCaseTest, readsWhatTheHarnessAsksFor) {
  const auto plain = PerformanceTestCase::from("NowPlaying", JSON::object());
  ASSERT_TRUE(plain);
  // The name alone would mean a NowPlayingTest; with no options it isn't looked at.
  EXPECT_EQ(plain->type, PerformanceTestCase::TestType(ResizeTest{}));
  EXPECT_EQ(plain->tab, Kind::bookmarks);
  EXPECT_FALSE(PerformanceTestCase::from("Scroll", {{"resize", "YES"}}));
  // A tab that is a number counts as missing.
  EXPECT_FALSE(PerformanceTestCase::from("Scroll", {{"tab", 3}}));

  const auto test = PerformanceTestCase::from("Scroll", {{"tab", "browse"},
                                                         {"popToRoot", "YES"},
                                                         {"editing", "yes"},
                                                         {"useTumbrel", "1"},
                                                         {"presentation", "presentModalCard"},
                                                         {"searchTerm", "moss"},
                                                         {"pushToUrl", "corvina-qpt://library/shows"}});
  ASSERT_TRUE(test);
  EXPECT_EQ(test->tab, Kind::browse);
  EXPECT_TRUE(test->popToRoot);
  // "yes" isn't "YES", and just below "1" sets the optional to false instead of leaving it empty.
  EXPECT_FALSE(test->editing);
  EXPECT_EQ(test->shouldUseLumen, false);
  EXPECT_EQ(test->presentation, FlowPresentationContext::presentModalCard);
  EXPECT_EQ(test->searchTerm, "moss");
  ASSERT_TRUE(test->flowDestination);
  EXPECT_EQ(test->flowDestination->description(), "Shows");
  // An empty tab is still a tab, so there is a test case to look into; the capital P makes the
  // presentation unknown.
  EXPECT_EQ(PerformanceTestCase::from("x", {{"tab", ""}, {"presentation", "PresentModalCard"}})->presentation,
            FlowPresentationContext::infer);
}

TEST(PerformanceTestCaseTest, knowsTheKindOfTest) {
  // Adds the tab that from() insists on, so the result can be dereferenced unchecked.
  const auto type = [](const std::string& name, JSON options) {
    options["tab"] = "browse";
    return PerformanceTestCase::from(name, options)->type;
  };
  using Type = PerformanceTestCase::TestType;
  // The name beats the resize option, but only in this spelling: with a small n, as in the next
  // check, the option decides.
  EXPECT_EQ(type("NowPlayingOpen", {{"resize", "YES"}}), Type(NowPlayingTest{}));
  EXPECT_EQ(type("nowPlayingOpen", {{"resize", "YES"}}), Type(ResizeTest{CGSize{}, CGSize{}}));
  // Each text goes in as the length, with the other two numbers left out and hence 0. The last
  // entry is a JSON number, not a text, and so counts as missing.
  for (const auto& [text, number] : {std::pair<JSON, int>{"+5", 5},
                                     {"-3", -3},
                                     {"2147483648", 0},
                                     {"12abc", 0},
                                     {" 4", 0},
                                     {"", 0},
                                     {"+-4", 0},
                                     {7, 0}})
    EXPECT_EQ(type("Scroll", {{"length", text}}), Type(ScrollTest{0, number, 0})) << text;
}

TEST(PerformanceTestCaseTest, opensChartsFromAFile) {
  const auto destination = [](const char* page, const std::string& content) {
    const auto file = std::filesystem::path(testing::TempDir()) / "charts of a speed test.json";
    // The stream is a temporary, so it is flushed and closed at the end of this statement, before
    // from() opens the file.
    std::ofstream(file) << content;
    const auto test = PerformanceTestCase::from(
        "Scroll", {{"tab", "browse"}, {"flowPage", page}, {"pageDataFileName", file.string()}});
    // The file can go already, because from() has read the page into the destination.
    std::filesystem::remove(file);
    return test->flowDestination ? test->flowDestination->description() : "";
  };
  const std::string charts = R"({"id": "charts", "shelves": []})";
  EXPECT_EQ(destination("modernTopCharts", charts), "ModernTopCharts");
  // Broken JSON, an object that is no page, and a flow page other than the charts all leave the
  // destination empty.
  EXPECT_EQ(destination("modernTopCharts", "{"), "");
  EXPECT_EQ(destination("modernTopCharts", "{}"), "");
  EXPECT_EQ(destination("library", charts), "");
}

}
}
