/*
 * Checks that channel names fit the cards: first by measuring a name against the column width,
 * then by hosting a real lockup and reading the height of its title.
 */
#include "CorvinaStoreUI/Cells/CircleLockupView.h"

#include <gtest/gtest.h>

#include "AppFamily/CorvinaUI/SizeClass.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Graphics/NSStringDrawing.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/Vellum/Testing.h"
#include "Platform/Vellum/Vellum.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

TEST(CircleLockupView, hasRoomForTheNamesOfChannels) {
  resetSystem();
  // Repeats the card padding of the implementation, which is private to it; the two must change
  // together.
  constexpr CGFloat padding = 8;
  using enum UIContentSizeCategory;
  for (const auto category : {extraSmall, large, extraExtraLarge, extraExtraExtraLarge}) {  // that pages go up to
    const UITraitCollection traits{.userInterfaceIdiom = UIUserInterfaceIdiom::phone,
                                   .preferredContentSizeCategory = category};
    const auto cell = CircleLockupView::shelfCell({.itemKind = ModernShelf::ItemKind::channelLockup}, traits);
    const auto column = PageSize{390}.columnInfo(cell.grid()->columns).columnWidth;
    // Footnote is the style that metrics() gives to a channelLockup.
    const auto font = UIFont::preferredFont(UIFontTextStyle::footnote, traits);
    const auto name = textSize("Lanternfold", {{NSAttributedStringKey::font, font}}).width;
    EXPECT_LE(name, column - 2 * padding) << describe(category);
  }
}

// Searches depth first and returns 0 if no view has the text, which then fails the caller's lower
// bound.
CGFloat heightOfText(const std::string& text, const UIView& in) {  // the lockup as a whole is called so, too
  for (const auto& view : in.subviews())
    if (const auto height = heightOfText(text, *view); height > 0) return height;
  return in.accessibilityLabel() == text ? in.bounds().height() : 0;
}

TEST(CircleLockupView, keepsTheWordsOfANameWholeIfAllOfItThenFits) {
  resetSystem();
  // After the card's padding, 90 leaves 74 points for the title.
  constexpr CGSize narrow{90, 180};
  const UITraitCollection traits{.userInterfaceIdiom = UIUserInterfaceIdiom::phone,
                                 .preferredContentSizeCategory = UIContentSizeCategory::extraExtraExtraLarge};
  const auto lineHeight = UIFont::preferredFont(UIFontTextStyle::footnote, traits)->lineHeight();
  struct Case {
    std::string name;
    bool isSmaller;
    int lines;
  };
  // In turn: a word that fits once shrunk, a name that wraps at full size, and a word too long
  // even for the smallest size, which therefore stays large and breaks.
  for (const auto& [name, isSmaller, lines] : {Case{"Lanternfold", true, 1}, Case{"深夜地图集电台", false, 2},
                                               Case{"Donaudampfschifffahrtsgesellschaft", false, 2}}) {
    SCOPED_TRACE(name);
    const auto channel = make<LegacyLockup>();
    channel->setTitle(name);
    const auto lockup = Vellum::View(CircleLockupView({.itemKind = ModernShelf::ItemKind::channelLockup}, channel))
                            .environment<CellSizeKey>(narrow);
    const Vellum::TestHost host(lockup, narrow, traits);
    const auto height = heightOfText(name, *host.view);
    // With a line height of 20, one shrunken line must lie between 10 and 19, and two full lines
    // must reach at least 39.
    EXPECT_GT(height, (lines - 0.5) * lineHeight);
    EXPECT_EQ(height < lines * lineHeight - 1, isSmaller);
  }
}

}
}
