/*
 * Tests the layout helpers and the automation semantics against exact values. Measured text is
 * compared with a real label, separators and mirrored rectangles with frames worked out by hand,
 * and semantics with what was stored on the object.
 */
#include <gtest/gtest.h>

#include "AppFamily/KestrelUI/Automation.h"
#include "AppFamily/KestrelUI/Separator.h"
#include "AppFamily/KestrelUI/TextMeasurable.h"
#include "Platform/Graphics/AttributedString.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controls/UILabel.h"

namespace CorvinaKit::KestrelUI {
namespace {

TEST(TextMeasurable, agreesWithALabel) {
  const std::string text = "A long line of text that has to be broken several times before it is shown";
  const auto font = UIFont::preferredFont(UIFontTextStyle::callout);
  const auto label = make<UILabel>();
  label->setFont(font);
  label->setText(text);
  // One line, at most three, and 0, which for a label means no limit.
  for (const int lines : {1, 3, 0}) {
    label->setNumberOfLines(lines);
    // The label's own traits are passed on, so both sides resolve fonts and sizes alike.
    const auto measured = measure(text, font, {160, 0}, lines, label->traitCollection());
    const auto size = label->sizeThatFits({160, 0});
    EXPECT_EQ(CGSize(measured.width, measured.height), size) << lines;
    EXPECT_EQ(measured.firstBaseline, label->firstBaselineFromTop());
    EXPECT_EQ(measured.descent, label->lastBaselineFromBottom());
  }
}

TEST(Separator, liesInsideTheEdge) {
  const UITraitCollection traits{.displayScale = 2};
  const CGRect row{10, 20, 300, 50};
  // At scale 2 the line is 1 / 2 = 0.5 points high and starts at the row's top, 20.
  EXPECT_EQ((Separator{Separator::Position::top}.frame(row, traits)), CGRect(10, 20, 300, 0.5));
  // A separator lies at the bottom unless told otherwise: 20 + 50 - 0.5 = 69.5, so it ends exactly
  // at the row's edge.
  EXPECT_EQ(Separator().frame(row, traits), CGRect(10, 69.5, 300, 0.5));
}

TEST(LayoutDirection, mirrorsInTheGivenRect) {
  const CGRect rect{10, 5, 20, 20}, page{0, 0, 100, 50};
  // The gap of 10 on the left becomes a gap of 10 on the right: 0 + 100 - 30 = 70.
  EXPECT_EQ(withLayoutDirection(rect, UIUserInterfaceLayoutDirection::rightToLeft, page), CGRect(70, 5, 20, 20));
  EXPECT_EQ(withLayoutDirection(rect, UIUserInterfaceLayoutDirection::leftToRight, page), rect);
}

TEST(Automation, describesAnyObject) {
  const auto object = make<Object>();
  EXPECT_EQ(automationSemantics(*object), AutomationSemantics());
  const auto semantics = AutomationSemantics::page("Browse").attribute("sections", 3);
  setAutomationSemantics(*object, semantics);
  EXPECT_EQ(automationSemantics(*object), semantics);
  // Attributes keep their order, and an id that was not given is still listed, as null.
  EXPECT_EQ(semantics.attributes, (std::vector<std::pair<std::string, JSON>>{
                                      {"type", "page"}, {"name", "Browse"}, {"id", nullptr}, {"sections", 3}}));
}

}
}
