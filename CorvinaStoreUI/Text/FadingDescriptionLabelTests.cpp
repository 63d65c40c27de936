#include "CorvinaStoreUI/Text/FadingDescriptionLabel.h"

#include <gmock/gmock.h>

#include "CorvinaStoreUI/Controls/DynamicTypeButton.h"
#include "CorvinaStoreUI/Primitives/CornerFadeView.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaStoreUI {
namespace {

TEST(FadingDescriptionLabel, fadesBeforeMoreOnlyWhenTextIsCut) {
  resetSystem();
  const auto window = make<UIWindow>();
  window->makeKeyAndVisible();
  const auto description = make<FadingDescriptionLabel>();
  const auto& label = *description->descriptionLabel();
  const auto& button = *description->moreButton();
  window->addSubview(description);
  const auto cutout = [&](CGFloat width) {
    description->setFrame({0, 0, width, label.sizeThatFits({width, 0}).height});
    window->layoutIfNeeded();
    const auto size = as<CornerFadeView>(label.mask())->safetyCutoutSize();
    EXPECT_EQ(button.isHidden(), size == CGSize());
    return size;
  };
  const std::string text = "A text that takes more than three lines of a narrow page, but not of a wide one, like this";
  description->descriptionLabel()->setText(text);
  EXPECT_EQ(cutout(800), CGSize());
  const auto size = cutout(150);
  EXPECT_NEAR(size.width, button.frame().width() + 4, 0.01);
  EXPECT_LE(size.height, label.font()->lineHeight() + 1);
  EXPECT_NEAR(button.frame().maxY() - button.lastBaselineFromBottom(), label.lastBaselineMaxY(), 0.5);

  // In another font than the label's own.
  const TextAttributes large{{NSAttributedStringKey::font, UIFont::systemFont(30)}};
  description->descriptionLabel()->setAttributedText(make<NSAttributedString>(text, large));
  EXPECT_GT(cutout(400).height, 30);
  window->setHidden(true);
}

}
}
