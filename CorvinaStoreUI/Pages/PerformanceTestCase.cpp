/*
 * Turns the harness's options, a JSON object of texts, into a PerformanceTestCase. from() settles
 * the tab first and then lets one helper each work out the kind of test, the destination and the
 * presentation. Apart from the tab, a missing or unreadable option doesn't reject the test but
 * falls back to false, 0, infer or no value.
 */
#include "CorvinaStoreUI/Pages/PerformanceTestCase.h"

#include <algorithm>
#include <charconv>
#include <string_view>

#include "AppFamily/MercatorKit/Store/Page.h"
#include "Platform/Foundation/Describe.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// Only the exact text counts: "yes", "1", a JSON true or a missing key are all false.
bool isYes(const JSON& options, const char* key) { return stringAt(options, key) == "YES"; }

// Gives 0 for whatever isn't entirely a number that fits an int: "12abc" stops before its end,
// "2147483648" is one too large, and " 4" fails because from_chars skips no spaces.
int wholeNumber(const JSON& options, const char* key) {
  const auto option = stringAt(options, key).value_or("");
  auto digits = std::string_view(option);
  // from_chars takes a minus but no plus, so one plus is removed. "+5" becomes "5", while "+-4"
  // keeps its plus and fails instead of passing as -4.
  if (digits.starts_with('+') && !digits.starts_with("+-")) digits.remove_prefix(1);
  int number = 0;
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
  return error == std::errc() && end == digits.data() + digits.size() ? number : 0;
}

// The order matters: a name that starts with NowPlaying wins over the resize option, and scrolling
// is what remains.
PerformanceTestCase::TestType testType(const std::string& name, const JSON& options) {
  if (name.starts_with("NowPlaying")) return NowPlayingTest{};
  // Zero sizes that are present, which don't compare equal to the absent sizes of a plain
  // ResizeTest{}.
  if (isYes(options, "resize")) return ResizeTest{CGSize{}, CGSize{}};
  return ScrollTest{wholeNumber(options, "scrollIterations"), wholeNumber(options, "length"),
                    wholeNumber(options, "scrollDelta")};
}

std::optional<FlowDestination> storedCharts(const std::string& fileName) {
  const auto document = jsonObjectFromFile(fileName);
  JSONContext context;
  // A file that can't be read as JSON is treated like an empty object, so both cases end at the
  // check for a page below.
  const auto page = fromJSON<Page>(document.value_or(JSON::object()), context);
  if (!page) return std::nullopt;
  return FlowDestination::fromFlowAction(*make<FlowAction>(FlowPage::modernTopCharts, Any(page.value())), {});
}

std::optional<FlowDestination> destinationOfTest(const JSON& options) {
  const auto url = stringAt(options, "pushToUrl");
  // A URL that parses decides the outcome, even if no destination comes of it; the charts file is
  // tried only when the URL is missing or doesn't parse.
  if (const auto parsed = url ? URL::parse(*url) : std::nullopt) return FlowDestination::fromTestUrl(*parsed);
  const auto fileName = stringAt(options, "pageDataFileName");
  const bool isCharts = stringAt(options, "flowPage") == caseName(FlowPage::modernTopCharts);
  return isCharts && fileName ? storedCharts(*fileName) : std::nullopt;
}

FlowPresentationContext presentationOfTest(const JSON& options) {
  const auto contexts = allCases<FlowPresentationContext>();
  const auto found = std::ranges::find(contexts, stringAt(options, "presentation"),
                                       [](auto context) { return std::optional(caseName(context)); });
  return found == contexts.end() ? FlowPresentationContext::infer : *found;
}

}

std::optional<PerformanceTestCase> PerformanceTestCase::from(const std::string& name, const JSON& options) {
  // Without options the name is ignored: even "NowPlaying" gives a resize test.
  if (options.empty())
    return PerformanceTestCase{.name = name, .type = ResizeTest{}, .tab = NavigationTab::Kind::bookmarks};
  const auto tab = stringAt(options, "tab");
  if (!tab) return std::nullopt;
  const auto lumen = stringAt(options, "useTumbrel");
  // Three states: a missing option stays unset, "YES" is true, and other texts such as "1" are
  // false.
  return PerformanceTestCase{.name = name,
                             .type = testType(name, options),
                             .shouldUseLumen = lumen ? std::optional(*lumen == "YES") : std::nullopt,
                             .tab = NavigationTab::fromStringValue(*tab),
                             .popToRoot = isYes(options, "popToRoot"),
                             .flowDestination = destinationOfTest(options),
                             .presentation = presentationOfTest(options),
                             .searchTerm = stringAt(options, "searchTerm"),
                             .editing = isYes(options, "editing")};
}

}
