/*
 * Checks how text is measured, laid out and painted. The tests lean on comparisons, with the line
 * height of the body font or with the size of another text, so few of them depend on exact font
 * metrics. Plain measuring goes through sizeOf, while tests that need traits, laid out frames or
 * ink build a TestHost.
 */
#include "Platform/Vellum/Drawing/Text.h"

#include <gmock/gmock.h>

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/Vellum/Testing.h"
#include "Platform/Vellum/Vellum.h"

namespace CorvinaKit::Vellum {
namespace {

class TextTests : public testing::Test {
 protected:
  void SetUp() override { resetUIKit(); }
  const std::string words = "several words that need more than one line";
  CGFloat line = UIFont::preferredFont(UIFontTextStyle::body)->lineHeight();
};

TEST_F(TextTests, showsAsManyLinesAsLimitAndHeightAllow) {
  // A zero length in the offer sets no limit on that side, so these words come out as one line.
  auto whole = sizeOf(Text(words), {0, 0});
  EXPECT_NEAR(whole.height, line, 0.001);
  EXPECT_EQ(whole.width * 2, std::round(whole.width * 2));  // a whole number of pixels
  // Rounded to hundredths and not to whole lines, so that a height of two and a half lines would
  // fail as 2.5.
  auto lines = [&](const View& view, CGSize offer) {
    return std::round(sizeOf(view, offer).height / line * 100) / 100;
  };
  EXPECT_EQ(lines(Text(words), {whole.width / 2.5, 0}), 3);
  EXPECT_EQ(lines(Text(words).lineLimit(2), {whole.width / 2.5, 0}), 2);
  // A height may fall a little short of a line: 0.4 less than three lines still shows three, 0.6
  // less shows two.
  EXPECT_EQ(lines(Text(words), {whole.width / 2.5, 3 * line - 0.4}), 3);
  EXPECT_EQ(lines(Text(words), {whole.width / 2.5, 3 * line - 0.6}), 2);
  EXPECT_EQ(lines(Text(words), {whole.width / 2.5, 1}), 1);
  EXPECT_EQ(lines(Text("a\nb"), {0, 0}), 2);
  EXPECT_LE(sizeOf(Text(words), {33.3, 0}).width, 33.3);
  // Empty text takes no room at all, not even the height of a line.
  EXPECT_EQ(sizeOf(Text(""), {0, 0}), CGSize());
}

TEST_F(TextTests, aStretchKeepsItsOwnFont) {
  auto width = [](const View& view) { return sizeOf(view, {0, 0}).width; };
  auto plain = width(Text("title")), bold = width(Text("title").bold());
  EXPECT_GT(bold, plain);
  // Widths are rounded to half points, so the sum of two rounded widths may differ slightly from
  // the width of the whole.
  EXPECT_NEAR(width(Text("title").bold() + Text("title")), bold + plain, 1);
  EXPECT_EQ(width(View(Text("title")).bold()), bold);
  EXPECT_GT(sizeOf(Text("a") + Text("b").font(Font::largeTitle()), {0, 0}).height, line * 1.5);
  EXPECT_EQ(width(Text("title").font(Font::footnote())), width(View(Text("title")).font(Font::footnote())));
}

TEST_F(TextTests, upperCaseIsSeenNotRead) {
  TestHost host(Text("title").textCase(TextCase::uppercase));
  // The host reports the string as it was written, while the frame is as wide as the capitals.
  EXPECT_EQ(host.texts(), "title");
  EXPECT_GT(host.frames()[0].width(), sizeOf(Text("title"), {0, 0}).width);
}

TEST_F(TextTests, followsTheTextSize) {
  TestHost host(Text("title"), {500, 500}, {.preferredContentSizeCategory = UIContentSizeCategory::large});
  auto before = host.frames()[0].height();
  host.window->setTraitOverrides({.preferredContentSizeCategory = UIContentSizeCategory::accessibilityLarge});
  host.layOut();
  EXPECT_GT(host.frames()[0].height(), before * 1.5);
}

TEST_F(TextTests, aLineThatIsClippedShowsItsBeginning) {
  AttributedString text(
      "שששששששש........................................",
      {{NSAttributedStringKey::paragraphStyle, NSParagraphStyle{.lineBreakMode = NSLineBreakMode::byClipping}}});
  // Read from right to left, the text begins with its tall letters at the right edge. If the
  // clipped line showed its end instead, there would be just low dots, and the inked area would
  // stay flat.
  TestHost host(Text(text), {50, line}, {.layoutDirection = UIUserInterfaceLayoutDirection::rightToLeft});
  Painting painting("clipped text", {50, line}, [&](CGContext& context) { host.window->paint(context); });
  EXPECT_GT(painting.inkedArea().height(), 8);  // letters, not dots
}

TEST_F(TextTests, aSymbolStandsInTheTextAndFollowsItsFont) {
  auto text = Text("Play ") + Text(Image::systemName("play"));
  // Subtracting the width of the words in the same font leaves the width that the symbol adds.
  auto size = [&](Font font) {
    return sizeOf(text.font(font), {0, 0}).width - sizeOf(Text("Play ").font(font), {0, 0}).width;
  };
  EXPECT_GT(size(Font::footnote()), 5);
  EXPECT_GT(size(Font::largeTitle()), 2 * size(Font::footnote()));
}

}
}
