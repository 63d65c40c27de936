/*
 * Tests the text buttons in real windows: the font follows the system's text size, touch insets
 * move the area that can be hit and its outline, and the fade is checked by the colours it paints.
 * The fixture resets the system around each test, as text size, device and defaults belong to the
 * process.
 */
#include "CorvinaStoreUI/Text/DynamicTypeButton.h"

#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "CorvinaStoreUI/Testing.h"
#include "CorvinaStoreUI/Text/FadeInDynamicTypeButton.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Layers/CAGradientLayer.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Category = UIContentSizeCategory;

struct DynamicTypeButtonTest : testing::Test {
  DynamicTypeButtonTest() { resetSystem(); }
  ~DynamicTypeButtonTest() override {
    choose(Category::large);
    resetSystem();
  }
  static void choose(Category category) {
    UIContentSizeCategoryPreference::system().setPreferredContentSizeCategory(category);
  }
};

TEST_F(DynamicTypeButtonTest, followsTheSystemsTextSize) {
  for (const auto& device : {Device::phone(), Device::mac()}) {
    device.becomeCurrent();
    const auto window = make<UIWindow>();
    const auto button = make<DynamicTypeButton>(IdiomSpecificFontUseCase::bodyTextStyle());
    const auto size = [&] { return button->titleLabel()->font()->pointSize(); };
    window->setTraitOverrides({.preferredContentSizeCategory = Category::small});
    window->addSubview(button);
    window->makeKeyAndVisible();
    // 23 is the body size of the largest ordinary text; the accessibility size chosen below counts
    // as no more than that.
    const CGFloat usual = isMac() ? 13 : 17, large = isMac() ? 17.5 : 23;
    EXPECT_EQ(size(), usual) << "whatever its own traits say";
    // The override goes before the new size is chosen, because it would hide the change from the
    // button's traits.
    window->setTraitOverrides({});
    choose(Category::accessibilityLarge);
    EXPECT_EQ(size(), large);
    button->setFontUseCase(std::nullopt);
    // With no use case the font stays large although the system returns to its usual size, which
    // also readies the next device.
    choose(Category::large);
    EXPECT_EQ(size(), large);
    window->setHidden(true);
  }
}

TEST_F(DynamicTypeButtonTest, showsDevelopersWhereItCanBeHit) {
  const auto button = make<ButtonWithTouchInsets>(CGRect(0, 0, 40, 20));
  // Layout has to run first, as it is what gives the outline its frame.
  const auto outlines = [&] {
    button->layoutIfNeeded();
    std::vector<CGRect> frames;
    for (const auto& view : button->subviews()) frames.push_back(view->frame());
    return frames;
  };
  const UIEdgeInsets aroundIt{-10, -4, -10, -6};
  button->setTouchInsets(aroundIt);
  EXPECT_THAT(outlines(), testing::IsEmpty());
  NSUserDefaults::standard()->set("showButtonTouchInsets", true);
  // Two calls in a row, to show that the second replaces the first one's outline.
  button->setTouchInsets(UIEdgeInsets{});
  button->setTouchInsets(aroundIt);
  // From a button of 40 by 20: the width is 40 + 4 + 6 = 50 and the height 20 + 10 + 10 = 40,
  // starting at (-4, -10). It thus ends at x 46 and y 30, which puts the next two points just
  // inside and just below.
  EXPECT_THAT(outlines(), testing::ElementsAre(CGRect(-4, -10, 50, 40)));
  EXPECT_EQ(button->hitTest({45, 29}, nullptr), button);
  EXPECT_FALSE(button->hitTest({45, 31}, nullptr));
  button->setTouchInsets(std::nullopt);
  EXPECT_THAT(outlines(), testing::IsEmpty());
  EXPECT_FALSE(button->pointInside({45, 10}, nullptr));
}

TEST_F(DynamicTypeButtonTest, canFadeInOverAText) {
  using Position = FadeInDynamicTypeButton::FadeInPosition;
  const auto window = make<UIWindow>(CGRect(0, 0, 300, 40));
  const auto button = make<FadeInDynamicTypeButton>(IdiomSpecificFontUseCase::bodyTextStyle(), UIColor::black());
  window->setBackgroundColor(UIColor::white());
  window->addSubview(button);
  window->setHidden(false);
  button->setFrame({100, 0, 100, 40});
  const auto greys = [&](const std::string& name) {
    window->layoutIfNeeded();
    const Painting painting(name, window->bounds().size, [&](CGContext& context) { window->paint(context); });
    std::vector<int> tenths;
    // The button covers 100 to 200, so three points lie left of it, one in it and three to the
    // right. Tenths of red run from 0, the black of the button, to 10, the white of the window.
    for (const auto x : {50, 80, 98, 150, 202, 220, 250})
      tenths.push_back(int(painting.color({CGFloat(x), 20}).red * 10));
    return tenths;
  };
  // The fade is two lines wide and lies wholly outside the button's bounds, hence the negative x
  // below. Of the points on its side, the nearest is all but black, the middle one grey and the
  // farthest still white.
  const auto width = 2 * button->fontUseCase()->font()->lineHeight();
  EXPECT_THAT(greys("fade on the left"),
              testing::ElementsAre(10, testing::AllOf(testing::Gt(0), testing::Lt(10)), 0, 0, 10, 10, 10));
  EXPECT_EQ(button->fadeLayer()->frame(), CGRect(-width, 0, width, 40));
  button->setFadeInPosition(Position::right);
  EXPECT_THAT(greys("fade on the right"),
              testing::ElementsAre(10, 10, 10, 0, testing::Lt(2), testing::AllOf(testing::Gt(2), testing::Lt(10)), 10));

  // The fade alone takes no touches; only the insets extend the area, here by 8 points to the
  // left, which takes in -5.
  EXPECT_FALSE(button->pointInside({-5, 20}, nullptr));
  button->setTouchInsets(UIEdgeInsets{0, -8, 0, 0});
  EXPECT_TRUE(button->pointInside({-5, 20}, nullptr));
  window->setHidden(true);
}

}
}
