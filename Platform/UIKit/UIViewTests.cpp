#include "Platform/UIKit/UIView.h"

#include <gmock/gmock.h>

#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

TEST(UIViewTests, Links) {
  resetUIKit();
  auto window = make<UIWindow>();
  auto view = make<UIView>(CGRect(1, 2, 3, 4));
  window->addSubview(view);
  window->layoutIfNeeded();
  EXPECT_EQ(view->frame(), CGRect(1, 2, 3, 4));
}
