/*
 * Checks how a MetricsEvent sorts the keys of a JSON event into element, timing and common ones,
 * and which text it gives for a value. The first test lets a TermCollector see two events before
 * it builds a MetricsEvent from each of them, and then builds one without terms. The second test
 * looks up single keys of one event.
 */
#include "CorvinaStoreUI/Debug/MetricsEvent.h"

#include <gmock/gmock.h>

#include "Platform/Foundation/Date.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST(MetricsEventTest, showsFirstWhatTellsItFromOthers) {
  const JSON page{{"eventType", "page"}, {"pageContext", "Browse"}, {"page", "top"},
                  {"eventTime", 1},      {"xpSendMethod", "post"},  {"app", "x"}},
      click{{"eventType", "click"}, {"pageContext", "Browse"}, {"target", "play"}, {"eventTime", 3},
            {"startTime", 2},       {"clientId", "7"},         {"app", "x"}};
  TermCollector terms;
  terms.collectTermsFrom({page, click});
  const MetricsEvent first(page, terms), second(click, terms);
  // The value of pageContext is the same in both events and it still counts as an element key,
  // while app, also the same in both, is a common one. Equal values alone don't decide the group.
  EXPECT_THAT(first.sortedElementKeys(), ElementsAre("eventType", "page", "pageContext"));
  EXPECT_THAT(first.sortedTimingKeys(), ElementsAre("eventTime"));
  EXPECT_THAT(first.sortedCommonKeys(), ElementsAre("app", "xpSendMethod"));
  // By the alphabet eventTime would come first; here startTime with 2 precedes eventTime with 3.
  EXPECT_THAT(second.sortedTimingKeys(), ElementsAre("startTime", "eventTime"));
  const MetricsEvent nested(click);
  // Without terms all seven keys of the click are element keys, its two times included.
  EXPECT_EQ(nested.sortedElementKeys().size(), 7u);
  EXPECT_THAT(nested.sortedCommonKeys(), IsEmpty());
}

TEST(MetricsEventTest, showsValuesAsTexts) {
  const JSON array = JSON::array({1});
  const MetricsEvent event({{"loadTime", 1700000000280},
                            {"timestamp", 1700000000000},
                            {"share", 0.25},
                            {"whole", 3.0},
                            {"isNew", true},
                            {"query", nullptr},
                            {"page", "top"},
                            {"items", array}});
  // The load time is in milliseconds: 1700000000 whole seconds and 280 ms, which the pattern
  // spells out as .28. The timestamp is just as large but stays a plain number, and the array
  // comes back as JSON instead of text.
  const std::vector<std::pair<std::string, JSON>> shown = {{"loadTime", dateText({1700000000}, "dd/MM HH:mm:ss.28")},
                                                           {"timestamp", "1700000000000"},
                                                           {"share", "0.25"},
                                                           {"whole", "3"},
                                                           {"isNew", "1"},
                                                           {"query", "Null"},
                                                           {"page", "top"},
                                                           {"items", array}};
  for (const auto& [key, value] : shown) EXPECT_EQ(event[key], value) << key;
}

}
}
