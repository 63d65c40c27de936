/*
 * Checks the palette's preferred height while views are added, shown and removed.
 */
#include "CorvinaStoreUI/Controls/Bars/MultiViewHostingPalette.h"

#include <gtest/gtest.h>

#include "CorvinaStoreUI/Testing.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

TEST(MultiViewHostingPalette, staysAsHighAsTheViewThatShows) {
  resetSystem();
  const auto palette = make<MultiViewHostingPalette>();
  const auto scope = make<UIView>(), filter = make<UIView>();
  palette->add(scope, {.preferredHeight = 44, .insets = {8, 0, 4, 0}});
  palette->add(filter, {.preferredHeight = 30});
  palette->show(scope);
  // 44 plus the insets of 8 above and 4 below.
  EXPECT_EQ(palette->preferredHeight(), 56);
  // filter is not in sight yet, so its removal must not change the height.
  palette->remove(filter);
  EXPECT_EQ(palette->preferredHeight(), 56);
  palette->show(filter);
  palette->remove(filter);
  // scope was never removed and comes back once filter goes.
  EXPECT_EQ(palette->preferredHeight(), 56);
  palette->remove(scope);
  EXPECT_EQ(palette->preferredHeight(), 0);
  palette->show(make<UIView>());  // without having been added
  EXPECT_EQ(palette->preferredHeight(), 32);
}

}
}
