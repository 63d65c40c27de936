/*
 * Checks that ranges count UTF-16 units, that runs split and join as attributes change, and that
 * copies stay independent. Long texts are compared with a plain substring to test the stored
 * places, and attribute values are tested by themselves.
 */
#include "Platform/Graphics/AttributedString.h"

#include <gmock/gmock.h>

#include "Platform/Foundation/Text.h"

namespace CorvinaKit {

namespace {
using Key = NSAttributedStringKey;

TEST(AttributedString, keepsRunsWhileTheyAreLoopedOver) {
  AttributedString text("😀 one two");  // the emoji takes two units
  text.addAttribute(Key::link, "a", {3, 3});
  text.addAttribute(Key::kern, 2, {0, 100});
  // Two units for the emoji and eight for the rest; the range of 100 above is cut to these.
  EXPECT_EQ(text.length(), 10);
  EXPECT_EQ(text.substring({3, 3}).string(), "one");

  int seen = 0;
  for (const auto& run : text.runs(text.fullRange())) {
    ++seen;
    text.removeAttribute(Key::kern, run.range);
    text.addAttribute(Key::underlineStyle, 1, run.range);
  }
  // The link parts the text into {0, 3}, {3, 3} and {6, 4}. The loop goes over these even though
  // the text changes meanwhile.
  EXPECT_EQ(seen, 3);
  // The link still splits the text, but for this one key the equal values are joined.
  EXPECT_EQ(text.runs(Key::underlineStyle, {0, NSNotFound}).size(), 1u);

  auto links = text.runs(Key::link, {1, 4});
  ASSERT_EQ(links.size(), 2u);
  EXPECT_FALSE(links[0].value);
  EXPECT_EQ(links[0].range, (NSRange{1, 2}));
  EXPECT_EQ(links[1].range, (NSRange{3, 2}));
  text.removeAttribute(Key::link, text.fullRange());
  EXPECT_EQ(text, AttributedString("😀 one two", {{Key::underlineStyle, 1}}));
}

TEST(AttributedString, clampsRangesAndJoinsTexts) {
  AttributedString text("ab", {{Key::kern, 1}});
  // Starts at the very end of the two letters, so nothing is left of the range; the next one has a
  // negative length.
  text.addAttribute(Key::kern, 3, {2, 5});
  text.addAttribute(Key::kern, 3, {-4, -1});
  EXPECT_EQ(text, AttributedString("ab", {{Key::kern, 1.0}}));
  EXPECT_TRUE(text.attributes(2).empty());
  EXPECT_TRUE(text.runs({7, 1}).empty());

  auto joined = text + AttributedString(NSTextAttachment{}) + AttributedString() + text;
  EXPECT_EQ(joined.length(), 5);
  // The empty text adds no run, and the attachment keeps the letters on both sides apart.
  EXPECT_EQ(joined.runs(joined.fullRange()).size(), 3u);
  EXPECT_NE(joined.attributes(2).at(Key::attachment).as<NSTextAttachment>(), nullptr);
  EXPECT_EQ(joined.substring({3, 2}), text);
  // The range ends in the middle of the emoji, which is then taken whole: 1 + 2 units.
  EXPECT_EQ(AttributedString("a😀").substring({0, 2}).length(), 3);
}

TEST(AttributedString, changesWithoutItsCopies) {
  const AttributedString text("one two", {{Key::kern, 1}});
  auto copy = text, other = copy;
  copy.addAttribute(Key::link, "a", {0, 3});
  other = copy;
  other.addAttribute(Key::kern, 2, other.fullRange());
  // A text appended to itself must not read runs it is just adding.
  other.append(other);
  EXPECT_EQ(text, AttributedString("one two", {{Key::kern, 1}}));
  EXPECT_EQ(copy.runs().size(), 2u);
  EXPECT_EQ(*valueOf<double>(copy.attributes(0), Key::kern), 1);
  EXPECT_EQ(other.string(), "one twoone two");
  // Link and no link, twice; the seam joins nothing, as one side has a link and the other none.
  EXPECT_EQ(other.runs().size(), 4u);
  const auto moved = std::move(other);
  EXPECT_EQ(moved.length(), 14);
}

TEST(AttributedString, findsPartsOfLongTexts) {
  std::string part;
  for (int i = 0; i < 300; ++i) part += "a😀é";
  AttributedString text;
  for (int i = 0; i < 5; ++i) text.append({part + "b", {{Key::kern, i}}});
  // "a😀é" has 1 + 2 + 1 units, and each part ends with a "b".
  EXPECT_EQ(text.length(), 5 * (300 * 4 + 1));
  // Steps of 83 begin at varying distances from the places, and within an emoji as well, as at
  // 166.
  for (NSInteger start = 0; start < text.length(); start += 83)
    for (const NSInteger length : {1, 2, 700}) {
      const auto found = text.substring({start, length});
      ASSERT_EQ(found.string(), substring(text.string(), {start, length})) << start << " " << length;
      EXPECT_EQ(found.length(), utf16Length(found.string()));
    }
}

TEST(AttributeValue, comparesAndHashesByTypeAndValue) {
  EXPECT_EQ(AttributeValue(1), AttributeValue(1.0));
  EXPECT_EQ(AttributeValue("x"), AttributeValue(std::string("x")));
  EXPECT_FALSE(AttributeValue("1") == AttributeValue(1));
  EXPECT_EQ(AttributeValue(NSParagraphStyle{}).hash(), AttributeValue(NSParagraphStyle{}).hash());
  struct WithoutHash {
    bool operator==(const WithoutHash&) const = default;
  };
  EXPECT_FALSE(AttributeValue(WithoutHash{}).hash());
  EXPECT_EQ(AttributeValue(1).as<std::string>(), nullptr);
}
}

}
