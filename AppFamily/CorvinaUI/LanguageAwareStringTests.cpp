/*
 * Checks the directions of paragraphs and lines, and how a new font and other attributes mix with
 * those a text already has.
 */
#include "AppFamily/CorvinaUI/LanguageAwareString.h"

#include <gmock/gmock.h>

#include "Platform/Graphics/UIFont.h"

namespace CorvinaKit::CorvinaUI {
namespace {

using testing::ElementsAre;
using Direction = UIUserInterfaceLayoutDirection;
using Key = NSAttributedStringKey;

TEST(LanguageAwareString, givesEachParagraphTheDirectionOfItsFirstLetter) {
  // The digit and punctuation before the first Hebrew letter do not count. The third paragraph has
  // no letter, so it stays unspecified.
  AttributedString text("1. שלום world\nHello שלום\n…\nשלום");
  // Covers the last word, whose explicit direction must survive although its letters say the
  // opposite.
  text.addAttribute(Key::paragraphStyle, NSParagraphStyle{.baseWritingDirection = Direction::leftToRight},
                    {text.length() - 4, 4});
  // The first paragraph is 3 + 4 + 1 + 5 + 1 = 14 units long, so this range, 3 to 18, reaches four
  // units into the second and must come back as one run.
  text.addAttribute(Key::kern, 2, {3, 15});
  const auto directed = LanguageAwareString{text}.attributedString()->value();
  std::vector<Direction> directions;
  for (const auto& run : directed.runs(Key::paragraphStyle, text.fullRange()))
    directions.push_back(run.value ? run.value->as<NSParagraphStyle>()->baseWritingDirection : Direction::unspecified);
  EXPECT_THAT(directions, ElementsAre(Direction::rightToLeft, Direction::leftToRight, Direction::unspecified,
                                      Direction::leftToRight));
  EXPECT_EQ(directed.string(), text.string());
  EXPECT_EQ(directed.runs(Key::kern, text.fullRange()).at(1).range, NSRange(3, 15)) << "across two paragraphs";

  const LanguageAwareString mixed{"Hello\nשלום"};
  const auto direction = [&](int line) { return mixed.writingDirection(line, 300, NSLineBreakMode::byWordWrapping); };
  EXPECT_EQ(direction(0), Direction::leftToRight);
  EXPECT_EQ(direction(1), Direction::rightToLeft);
  EXPECT_EQ(direction(9), Direction::rightToLeft) << "the last line";
  EXPECT_EQ(LanguageAwareString().writingDirection(0, 300, NSLineBreakMode::byWordWrapping), Direction::leftToRight);
}

TEST(LanguageAwareString, takesAFontButStaysBold) {
  AttributedString text("plain bold", {{Key::kern, 2}});
  // Only the last four characters are bold, so index 7 falls inside them and index 0 has no font
  // of its own.
  text.addAttribute(Key::font, UIFont::boldSystemFont(11), {6, 4});
  const auto font = UIFont::systemFont(20);
  const auto styled = LanguageAwareString{text}.withAttributes({{Key::font, font}, {Key::kern, 1}}).text;
  const auto fontAt = [&](NSInteger at) { return *valueOf<Ref<UIFont>>(styled.attributes(at), Key::font); };
  EXPECT_EQ(fontAt(0), font);
  EXPECT_EQ(fontAt(7)->pointSize(), 20);
  EXPECT_EQ(fontAt(7)->fontDescriptor().weight, UIFontWeight::bold);
  // The text's own 2 wins over the 1 passed in.
  EXPECT_EQ(*valueOf<double>(styled.attributes(0), Key::kern), 2);
}

}
}
