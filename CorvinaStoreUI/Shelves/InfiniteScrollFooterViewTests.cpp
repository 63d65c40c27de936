/*
 * Checks that a running indicator stops both when the footer is removed and when it is prepared
 * for reuse.
 */
#include "CorvinaStoreUI/Shelves/InfiniteScrollFooterView.h"

#include <gmock/gmock.h>

#include "CorvinaStoreUI/Testing.h"
#include "Platform/UIKit/UIActivityIndicatorView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

TEST(InfiniteScrollFooterView, turnsNoLongerThanItIsSeen) {
  resetSystem();
  const auto window = make<UIWindow>();
  const auto footer = make<InfiniteScrollFooterView>();
  const auto& wheel = *footer->activityIndicator();
  // The offered height of 500 is ignored.
  EXPECT_EQ(footer->sizeThatFits({0, 500}), (CGSize{0, 32}));
  // In the second round the footer stays in the window, so prepareForReuse alone has to stop it.
  for (const auto& leave : {Block([&] { footer->removeFromSuperview(); }), Block([&] { footer->prepareForReuse(); })}) {
    window->addSubview(footer);
    footer->activityIndicator()->startAnimating();
    EXPECT_TRUE(wheel.isAnimating());
    leave();
    EXPECT_FALSE(wheel.isAnimating());
  }
}

}
}
