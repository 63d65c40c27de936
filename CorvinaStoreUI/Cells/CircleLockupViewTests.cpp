#include "CorvinaStoreUI/Cells/CircleLockupView.h"

#include <gtest/gtest.h>

#include "AppFamily/CorvinaUI/SizeClass.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Graphics/NSStringDrawing.h"
#include "Platform/Graphics/UIFont.h"

namespace CorvinaStoreUI {
namespace {

TEST(CircleLockupView, hasRoomForTheNamesOfChannels) {
  resetSystem();
  constexpr CGFloat padding = 8;
  using enum UIContentSizeCategory;
  for (const auto category : {extraSmall, large, extraExtraLarge, extraExtraExtraLarge}) {  // that pages go up to
    const UITraitCollection traits{.userInterfaceIdiom = UIUserInterfaceIdiom::phone,
                                   .preferredContentSizeCategory = category};
    const auto cell = CircleLockupView::shelfCell({.itemKind = ModernShelf::ItemKind::channelLockup}, traits);
    const auto column = PageSize{390}.columnInfo(cell.grid()->columns).columnWidth;
    const auto font = UIFont::preferredFont(UIFontTextStyle::footnote, traits);
    const auto name = textSize("Lanternfold", {{NSAttributedStringKey::font, font}}).width;
    EXPECT_LE(name, column - 2 * padding) << describe(category);
  }
}

}
}
