/*
 * Checks, with one view in one window, that the colours follow the window's style and that the
 * locations come and go with the gradient.
 */
#include "CorvinaStoreUI/Controls/GradientView.h"

#include <gtest/gtest.h>

#include "AppFamily/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

TEST(GradientView, followsTheAppearance) {
  resetFamily();
  using Colors = std::vector<Ref<UIColor>>;
  const Colors light{UIColor::white(), UIColor::red()}, dark{UIColor::black(), UIColor::red()};
  const auto window = make<UIWindow>(CGRect(0, 0, 100, 100));
  const auto view = make<GradientView>();
  window->addSubview(view);
  window->setHidden(false);
  // The style is set on the window and reaches the view as an inherited trait; the run loop turns
  // once so that this happens before the colours are read.
  const auto colorsIn = [&](UIUserInterfaceStyle style) {
    window->setOverrideUserInterfaceStyle(style);
    RunLoop::main().turn();
    return view->colors();
  };
  view->setGradient(Gradient{.colors = light, .darkColors = dark, .locations = {{0.2, 0.7}}});
  EXPECT_EQ(colorsIn(UIUserInterfaceStyle::dark), dark);
  EXPECT_EQ(colorsIn(UIUserInterfaceStyle::light), light);
  EXPECT_EQ(view->locations(), (std::vector<CGFloat>{0.2, 0.7}));
  // Without dark colours the light ones serve both styles, and the earlier 0.2 and 0.7 must not
  // linger.
  view->setGradient(Gradient{.colors = light});
  EXPECT_EQ(colorsIn(UIUserInterfaceStyle::dark), light);
  EXPECT_EQ(view->locations(), std::nullopt);
  view->setGradient(std::nullopt);
  EXPECT_EQ(view->colors(), light) << "the last one stays";
  resetFamily();
}

}
}
