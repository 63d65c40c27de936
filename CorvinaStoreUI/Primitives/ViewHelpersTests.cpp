/*
 * Checks that filling constraints wait for a superview and follow the reading direction, and that
 * only a known, different text size counts as a change.
 */
#include "CorvinaStoreUI/Primitives/ViewHelpers.h"

#include <gtest/gtest.h>

#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

TEST(ViewHelpers, fillASuperviewIfThereIsOne) {
  const auto around = make<UIView>(CGRect(0, 0, 100, 50)), view = make<UIView>();
  addConstraintsFillingSuperview(*view);
  // The call without a superview must leave the view's mask switched on.
  EXPECT_TRUE(view->translatesAutoresizingMaskIntoConstraints());
  around->setSemanticContentAttribute(UIView::SemanticContentAttribute::forceRightToLeft);
  around->addSubview(view);
  view->setSemanticContentAttribute(UIView::SemanticContentAttribute::forceRightToLeft);
  addConstraintsFillingSuperview(*view, {1, 2, 3, 4});
  around->layoutIfNeeded();
  // From right to left the trailing inset of 4 lies on the left, so x is 4. The width is 100 - 2 -
  // 4 = 94, the height 50 - 1 - 3 = 46.
  EXPECT_EQ(view->frame(), CGRect(4, 1, 94, 46));
}

TEST(ViewHelpers, onlyAnotherTextSizeDiffers) {
  const UITraitCollection small{.preferredContentSizeCategory = UIContentSizeCategory::small},
      large{.preferredContentSizeCategory = UIContentSizeCategory::large};
  EXPECT_TRUE(hasDifferentTextSize(large, small));
  EXPECT_FALSE(hasDifferentTextSize(large, large));
  EXPECT_FALSE(hasDifferentTextSize(large, std::nullopt));
}

}
}
