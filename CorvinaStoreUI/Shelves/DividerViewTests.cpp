/*
 * Checks the divider's height and the frame of its line in both reading directions, then the
 * height of a bare line on a Mac.
 */
#include <gtest/gtest.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "CorvinaStoreUI/Shelves/DividerView.h"
#include "CorvinaStoreUI/Testing.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

TEST(DividerViewTest, hasItsLineInTheMiddleFromWhereTheTextBegins) {
  for (const auto rightToLeft : {false, true}) {
    resetSystem();
    const auto divider = make<DividerView>();
    if (rightToLeft) divider->setSemanticContentAttribute(UIView::SemanticContentAttribute::forceRightToLeft);
    divider->setSeparatorInset({0, 20, 0, 0});
    // The regular style's 30 points of room and a line of 0.5.
    EXPECT_EQ(divider->sizeThatFits({320, 0}), CGSize(320, 30.5));
    divider->setFrame({0, 0, 320, 30.5});
    divider->layoutIfNeeded();
    // The middle is at 15.25, and half the line above it is 15.
    EXPECT_EQ(divider->subviews().at(0)->frame(), CGRect(rightToLeft ? 0 : 20, 15, 300, 0.5));
  }
  Device::mac().becomeCurrent();
  const auto divider = make<DividerView>();
  divider->setStyle(DividerView::Style::dividerOnly);
  // No room, and a line of 1 point.
  EXPECT_EQ(divider->sizeThatFits({320, 0}), CGSize(320, 1));
}

}
}
