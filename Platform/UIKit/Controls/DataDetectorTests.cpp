/*
 * Runs the detectors over short texts full of borderline cases and compares the complete list of
 * links, so a link too many fails as well as a missing one. found() writes each link as its text
 * and its URL, which checks the range and the target in one string.
 */
#include "Platform/UIKit/Controls/DataDetector.h"

#include <gmock/gmock.h>

#include "Platform/Foundation/Text.h"

namespace CorvinaKit {

namespace {
using testing::ElementsAre;

// Cuts the text out again by the link's UTF-16 range, so a range counted in bytes would show as a
// wrong text.
std::vector<std::string> found(std::string_view text, const std::vector<DetectedLink>& links) {
  std::vector<std::string> result;
  for (const auto& link : links) result.push_back(substring(text, link.range) + " " + link.url.absoluteString());
  return result;
}

TEST(DataDetector, findsWebAddresses) {
  auto addresses = [](std::string_view text) { return found(text, detectWebAddresses(text)); };
  // The emoji in front makes bytes and units differ. Brackets within the path stay, those around
  // an address and the full stop go.
  EXPECT_THAT(addresses("😀 See https://a.example/x_(y)?q=1. Or (www.b.example), or show.fm/live!"),
              ElementsAre("https://a.example/x_(y)?q=1 https://a.example/x_(y)?q=1",
                          "www.b.example https://www.b.example", "show.fm/live https://show.fm/live"));
  // Each piece fails for its own reason, among them a capital ending, one-letter parts, digits as
  // an ending, a mailbox without a dot, a scheme with nothing behind it and a host behind a slash.
  EXPECT_THAT(
      addresses("the season.It/she was fun, e.g./i.e. 3.50/h, end.Next a@show https:// ... .com v1.2.it's AC/DC.com"),
      ElementsAre());
  EXPECT_THAT(addresses("Node.js/Express, main.cpp/h, setup.exe/dmg"), ElementsAre());
  EXPECT_THAT(addresses("“show.fm” •www.b.example Web:SHOW.COM/A HTTPS://c.example… mail@b.example, d.com)))"),
              ElementsAre("show.fm https://show.fm", "www.b.example https://www.b.example",
                          "SHOW.COM/A https://SHOW.COM/A", "HTTPS://c.example https://c.example",
                          "mail@b.example mailto:mail@b.example", "d.com https://d.com"));
  // Endings such as "md" and "py" belong to countries as well and are accepted with a path. The
  // link's text keeps "%" as written while the URL has it escaped.
  EXPECT_THAT(addresses("youtu.be/x, example.ch/100%! forms.gle/AbC wdr.koeln/x a.md/x a.com.py/x"),
              ElementsAre("youtu.be/x https://youtu.be/x", "example.ch/100% https://example.ch/100%25",
                          "forms.gle/AbC https://forms.gle/AbC", "wdr.koeln/x https://wdr.koeln/x",
                          "a.md/x https://a.md/x", "a.com.py/x https://a.com.py/x"));
  // Without spaces, only the kind of the characters shows where an address begins and ends.
  EXPECT_THAT(addresses("詳しくはhttps://a.example/qをご覧ください。番組show.fm、https://b.example/café"),
              ElementsAre("https://a.example/q https://a.example/q", "show.fm https://show.fm",
                          "https://b.example/café https://b.example/caf%C3%A9"));
}

TEST(DataDetector, findsPhoneNumbers) {
  auto numbers = [](std::string_view text) { return found(text, detectPhoneNumbers(text)); };
  EXPECT_THAT(numbers("Call (555) 010-4477 or +49 30 1234567, 1-800-555-0199."),
              ElementsAre("(555) 010-4477 tel:5550104477", "+49 30 1234567 tel:+49301234567",
                          "1-800-555-0199 tel:18005550199"));
  // Refused for grouping, a colon behind, commas, a letter in front, or being one single group.
  EXPECT_THAT(numbers("2019-2020, 00:12:34, 1,000,000,000, 10.12.2020, id5550104477, 12345678901234567890"),
              ElementsAre());
}
}

}
