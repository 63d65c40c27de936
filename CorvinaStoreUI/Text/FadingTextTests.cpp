/*
 * Paints fading texts and judges them by the area that has ink: a faded end leaves a gap at the
 * edge where the text ends, while its beginning stays close to the other edge. The cases cover
 * both writing directions, interfaces that run against the text, and texts with line breaks of
 * their own.
 */
#include "CorvinaStoreUI/Text/FadingText.h"

#include <gmock/gmock.h>

#include <string>

#include "AppFamily/Testing.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/Vellum/Drawing/Text.h"
#include "Platform/Vellum/Testing.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using namespace Vellum;

// The first paragraph is too long for one line of 300, so a height of one line cuts the text in
// the middle of a sentence.
const std::string englishParagraph =
                      "Astronomers count the stars that a child born today will still be able to see at eighteen, and "
                      "find that half of them will have gone.\nWhat can be done about it?",
                  hebrewParagraph =
                      "אסטרונומים סופרים את הכוכבים שילד שנולד היום עוד יוכל לראות בגיל שמונה עשרה, ומגלים שמחציתם "
                      "ייעלמו עד אז.\nמה אפשר לעשות?";

TEST(FadingTextTests, cutTextsFadeTowardsTheirEnd) {
  resetFamily();
  for (auto& [name, traits] : appearancesToPaint()) {
    SCOPED_TRACE(name);
    const bool isRightToLeft = name == "right to left";
    const auto text = View(FadingText(isRightToLeft ? hebrewParagraph : englishParagraph, Color::primary()));
    // Proposing a height of 1 yields the height of a single line at this text size.
    const auto lineHeight = sizeOf(text.dynamicTypeSize(traits.preferredContentSizeCategory), {300, 1}).height;
    auto inkedArea = [&](const std::string& what, int lines) {
      const CGSize size{300, lines * lineHeight};
      TestHost host(text, size, traits);
      auto paint = [&](CGContext& context) { host.window->paint(context); };
      return Painting("fading text " + name + ", " + what, size, paint).inkedArea();
    };
    // Only the last of the three lines fades, so the full lines above still give a wide area.
    EXPECT_GT(inkedArea("three lines", 3).width(), 250);  // those above aren't touched
    const auto cut = inkedArea("one line", 1);
    // The end is at the left for Hebrew, at the right for English. At least 25 of the 300 points
    // there have to be empty, and at most 15 at the beginning.
    EXPECT_GT(isRightToLeft ? cut.minX() : 300 - cut.maxX(), 25);
    EXPECT_LT(isRightToLeft ? 300 - cut.maxX() : cut.minX(), 15);
    // Thirty lines are more than the text needs, so nothing may fade and the widest line reaches
    // nearly across.
    EXPECT_GT(inkedArea("whole", 30).width(), 270);
  }
}

TEST(FadingTextTests, aCutTextShowsItsBeginningWhateverTheInterface) {
  resetFamily();
  const auto rightToLeft = appearancesToPaint().at("right to left");
  // Each text meets the interface of the other direction, so its end lies at the leading side of
  // the layout.
  for (const auto& [text, traits, isEnglish] :
       {std::tuple(englishParagraph, rightToLeft, true), {hebrewParagraph, UITraitCollection(), false}}) {
    const auto view = View(FadingText(text, Color::black()));
    const CGSize size{300, sizeOf(view, {300, 1}).height};
    TestHost host(view, size, traits);
    const Painting painting(isEnglish ? "fading English text in Hebrew" : "fading Hebrew text in English", size,
                            [&](CGContext& context) { host.window->paint(context); });
    const auto shown = painting.inkedArea();
    // English keeps its beginning at the left and fades at the right although the interface runs
    // from right to left; Hebrew is the mirror image.
    EXPECT_LT(isEnglish ? shown.minX() : 300 - shown.maxX(), 15);
    EXPECT_GT(isEnglish ? 300 - shown.maxX() : shown.minX(), 25);
  }
}

// Three equal lines in a height for two: the first has to reach the right edge in full. Were the
// marker two lines high, that line would fade as well and its ink would end too early.
TEST(FadingTextTests, onlyTheLastLineFadesHoweverTheTextIsBroken) {
  resetFamily();
  const std::string line = "HHHHHHHHHH";
  const auto lineSize = sizeOf(Text(line), {});
  const auto text = FadingText(line + "\n" + line + "\n" + line, Color::black());
  TestHost host(text, {lineSize.width, 2 * lineSize.height});
  const Painting painting("fading text, two of three paragraphs", host.view->bounds().size,
                          [&](CGContext& context) { host.window->paint(context); });
  EXPECT_GT(painting.inkedArea().maxX(), lineSize.width - 5);
  // An empty text takes no room, even when offered plenty.
  EXPECT_EQ(sizeOf(FadingText("", Color::black()), {300, 300}), CGSize());
}

}
}
