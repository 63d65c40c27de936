/*
 * Checks that accessibility text sizes read back as the largest ordinary one, both from the system
 * preference and from a window's traits, though the test itself installs nothing, and that an
 * ordinary size passes unchanged.
 */
#include <gmock/gmock.h>

#include "AppFamily/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {

using Category = UIContentSizeCategory;

TEST(AccessibilitySizing, endsAtTheLargestOrdinaryTextWithoutBeingAskedTo) {
  resetFamily();
  auto& system = UIContentSizeCategoryPreference::system();
  const auto window = make<UIWindow>();
  for (const auto& [chosen, seen] :
       {std::pair(Category::accessibilityExtraExtraExtraLarge, Category::extraExtraExtraLarge),
        std::pair(Category::accessibilityMedium, Category::extraExtraExtraLarge),
        std::pair(Category::small, Category::small)}) {
    system.setPreferredContentSizeCategory(chosen);
    EXPECT_EQ(system.preferredContentSizeCategory(), seen);
    EXPECT_EQ(window->traitCollection().preferredContentSizeCategory, seen);
  }
  // The preference outlives the test, so later ones get the usual size back.
  system.setPreferredContentSizeCategory(Category::large);
}

}

}
