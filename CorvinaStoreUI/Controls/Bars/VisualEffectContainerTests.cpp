/*
 * Checks in a visible window that the content gets the intended light or dark style and that
 * layout margins add to the intrinsic size.
 */
#include "CorvinaStoreUI/Controls/Bars/VisualEffectContainer.h"

#include <gtest/gtest.h>

#include "CorvinaStoreUI/Testing.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/UIVisualEffect.h"
#include "Platform/UIKit/UIVisualEffectView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Style = UIUserInterfaceStyle;

TEST(VisualEffectContainer, isLightOrDarkAsItWasTold) {
  resetSystem();
  const auto window = make<UIWindow>();
  window->makeKeyAndVisible();
  const auto blur = make<UIBlurEffect>(UIBlurEffectStyle::systemThickMaterial);
  const auto label = make<UILabel>();
  label->setText("New");
  const auto container = make<VisualEffectContainerView<UILabel>>(
      label, makeBlurAndVibrancyViews(blur, make<UIVibrancyEffect>(blur, UIVibrancyEffectStyle::label)));
  window->addSubview(container);
  // Sets the style of the surroundings and reads what arrives at the label, the innermost view, so
  // both effect views are covered on the way.
  const auto styleIn = [&](Style around) {
    window->setOverrideUserInterfaceStyle(around);
    return label->traitCollection().userInterfaceStyle;
  };
  EXPECT_EQ(styleIn(Style::light), Style::light);
  EXPECT_EQ(styleIn(Style::dark), Style::dark);
  // The window is still dark here, so the first check shows that the new behavior applies at once
  // and the second that it follows a change of the surroundings.
  container->setInterfaceStyleBehavior(VisualEffectContainerBase::Inverted());
  EXPECT_EQ(styleIn(Style::dark), Style::light);
  EXPECT_EQ(styleIn(Style::light), Style::dark);
  // A fixed style wins whatever the window says.
  container->setInterfaceStyleBehavior(Style::dark);
  EXPECT_EQ(styleIn(Style::dark), Style::dark);
  EXPECT_EQ(styleIn(Style::light), Style::dark);

  const auto size = label->intrinsicContentSize();
  // The container starts without margins; 8 on each side then adds 16 to both width and height.
  EXPECT_EQ(container->intrinsicContentSize(), size);
  container->setLayoutMargins({8, 8, 8, 8});
  EXPECT_EQ(container->intrinsicContentSize(), CGSize(size.width + 16, size.height + 16));
  window->setHidden(true);
}

}
}
