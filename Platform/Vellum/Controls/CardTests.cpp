/*
 * Paints a sample card in light, dark, right-to-left and largest-text looks and checks where its
 * texts land. Each look is laid out twice: a first host only measures the height the card wants at
 * a width of 375, and a second one of exactly that size is painted and checked. The card itself
 * combines an image drawn in code, three texts and a button, and arranges them by text size.
 */
#include <gmock/gmock.h>

#include <map>

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGPath.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/Vellum/Testing.h"
#include "Platform/Vellum/Vellum.h"

namespace CorvinaKit::Vellum {
namespace {

Image artwork() {
  return Image(CGSize{100, 100}, [](CGContext& context) {
    context.drawLinearGradient({{{0.95, 0.45, 0.3}, {0.45, 0.15, 0.5}}, {}}, {0, 0}, {100, 100});
    context.setFillColor({1, 1, 1, 0.85});
    for (int bar = 0; bar < 5; ++bar) {
      // Multiplying by 3 modulo 5 mixes the order of the heights: bars 0 to 4 get 20, 56, 32, 68
      // and 44.
      CGFloat height = 20 + 12 * (bar * 3 % 5);
      // Each bar is centred on y = 50. The last one starts at 74 and ends at 82, which leaves 18
      // on the right as on the left.
      context.fill(CGPath::roundedRect(CGRect(18 + 14 * bar, 50 - height / 2, 8, height), 4));
    }
  });
}

struct Card {  // a picture, three texts and a button
  std::string show{}, title{}, summary{}, play{};
  Environment<DynamicTypeSizeKey> textSize{};
  ScaledMetric gap{12};

  View body() const {
    // At accessibility sizes the picture moves above the texts, which then have the card's full
    // width instead of what a 96 wide picture leaves.
    bool isLarge = isAccessibilityCategory(textSize());
    auto picture =
        artwork().resizable().aspectRatio(1, ContentMode::fit).frame({.width = 96}).clipShape(RoundedRectangle(10));
    auto texts = VStack(
        HorizontalAlignment::leading, 2,
        {Text(show).font(Font::footnote()).foregroundStyle(Color::secondary()).lineLimit(1),
         Text(title).font(Font::title3().bold()).lineLimit(isLarge ? 0 : 2),
         Text(summary).font(Font::subheadline()).foregroundStyle(Color::secondary()).lineLimit(isLarge ? 0 : 3)});
    auto button = Button(
        [] {},
        HStack(VerticalAlignment::center, 6, {Image::systemName("play").symbolVariant("fill"), Text(play).bold()})
            .padding(Edge::horizontal, 16)
            .padding(Edge::vertical, 8)
            .background(RoundedRectangle(infinity).fill(ShapeStyle(Color::tint()).opacity(0.15))));
    auto top = isLarge ? View(VStack(HorizontalAlignment::leading, gap(), {picture, texts}))
                       : View(HStack(VerticalAlignment::top, gap(), {picture, texts}));
    // The background sits between two paddings of 16, so the contents keep 16 from the card's edge
    // and 32 from the host's.
    return VStack(HorizontalAlignment::leading, gap(), {top, button})
        .frame({.maxWidth = infinity, .alignment = Alignment::topLeading})
        .padding(16)
        .background(RoundedRectangle(16).fill(Color(UIColor::secondarySystemGroupedBackground())))
        .padding(16);
  }
};

TEST(CardTests, aCardIsWholeInEveryAppearance) {
  resetUIKit();
  struct Look {
    const char* name;
    UITraitCollection traits;
    Card card;
  };
  Card english{"The Daily Orbit", "Why the night sky is getting brighter",
               "Astronomers count the stars that a child born today will still be able to see at eighteen.", "Play"};
  Card hebrew{"מסלול יומי", "מדוע שמי הלילה מתבהרים", "אסטרונומים סופרים את הכוכבים שילד שנולד היום עוד יוכל לראות.",
              "השמעה"};
  Look looks[] = {{"light", {.userInterfaceStyle = UIUserInterfaceStyle::light}, english},
                  {"dark", {.userInterfaceStyle = UIUserInterfaceStyle::dark}, english},
                  {"right to left", {.layoutDirection = UIUserInterfaceLayoutDirection::rightToLeft}, hebrew},
                  {"largest text",
                   {.preferredContentSizeCategory = UIContentSizeCategory::accessibilityExtraExtraExtraLarge},
                   english}};
  for (auto& [name, traits, card] : looks) {
    SCOPED_TRACE(name);
    // The height of 100 is only a placeholder; the height that counts comes from sizeThatFits()
    // below.
    TestHost measured(card, {375, 100}, traits);
    CGSize size{375, measured.view->sizeThatFits({375, 0}).height};
    TestHost host(View(card).background(Color(UIColor::systemGroupedBackground())), size, traits);
    host.window->setFrame({{}, size});
    Painting("card " + std::string(name), size, [&](CGContext& context) { host.window->paint(context); });

    // The order is also the reading order, with the button's title last.
    EXPECT_EQ(host.texts(), card.show + "|" + card.title + "|" + card.summary + "|" + card.play);
    // Starts with no height at the top edge, so the first text passes the same check as the
    // others.
    auto previous = CGRect(0, 0, 375, 0);
    for (auto& frame : host.frames()) {
      // Half a point of overlap is tolerated.
      EXPECT_GE(frame.minY(), previous.maxY() - 0.5);  // below each other
      // Both sides use the same 32, so the check holds for the right-to-left card too.
      EXPECT_GE(frame.minX(), 32);
      EXPECT_LE(frame.maxX(), 375 - 32);
      previous = frame;
    }
    EXPECT_LE(previous.maxY(), size.height - 32);
  }
}

}
}
