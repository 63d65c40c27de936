/*
 * Lays the description out in a real window at several widths and checks the cutout of its mask
 * against the frame of the button. One description serves all steps, so each sets the text, traits
 * or window size it needs before it measures again.
 */
#include "CorvinaStoreUI/Text/FadingDescriptionLabel.h"

#include <gmock/gmock.h>

#include "AppFamily/CorvinaUI/Fonts.h"
#include "CorvinaStoreUI/Primitives/CornerFadeView.h"
#include "CorvinaStoreUI/Testing.h"
#include "CorvinaStoreUI/Text/DynamicTypeButton.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

TEST(FadingDescriptionLabel, fadesBeforeMoreOnlyWhenTextIsCut) {
  resetSystem();
  const auto window = make<UIWindow>();
  window->makeKeyAndVisible();
  const auto description = make<FadingDescriptionLabel>();
  auto& label = *description->descriptionLabel();
  const auto& button = *description->moreButton();
  window->addSubview(description);
  // Gives the view the height that the label asks for at this width, which its three lines limit,
  // so a narrow width cuts the text. Each call also checks that the button is hidden exactly when
  // there is no cutout.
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
  // The 4 is the safety padding beside the button.
  EXPECT_NEAR(size.width, button.frame().width() + 4, 0.01);
  EXPECT_LE(size.height, label.font()->lineHeight() + 1);
  EXPECT_NEAR(button.frame().maxY() - button.lastBaselineFromBottom(), label.lastBaselineMaxY(), 0.5);

  // In another font than the label's own.
  const TextAttributes large{{NSAttributedStringKey::font, UIFont::systemFont(30)}};
  description->descriptionLabel()->setAttributedText(make<NSAttributedString>(text, large));
  // A line in a 30 point font is higher than 30, so the height has to come from the font in the
  // text.
  EXPECT_GT(cutout(400).height, 30);

  // The text grows with its button.
  using Category = UIContentSizeCategory;
  const TextAttributes bold{
      {NSAttributedStringKey::font, Fonts::preferred(UIFontTextStyle::body, UIFontSymbolicTraits::bold)}};
  // The two cases grow in different ways: plain text through the label's own font, attributed text
  // through traitCollectionDidChange.
  for (const bool isAttributed : {false, true}) {
    window->setTraitOverrides({.preferredContentSizeCategory = Category::large});
    isAttributed ? label.setAttributedText(make<NSAttributedString>(text, bold)) : label.setText(text);
    const auto before = cutout(150).height;
    window->setTraitOverrides({.preferredContentSizeCategory = Category::extraExtraExtraLarge});
    EXPECT_GT(cutout(150).height, before + 3);
  }
  // The enlarged text size must not reach the checks below.
  window->setTraitOverrides({});

  // At the end of the text, on a phone in any language.
  for (const auto direction :
       {UIUserInterfaceLayoutDirection::leftToRight, UIUserInterfaceLayoutDirection::rightToLeft}) {
    window->resize({400, 300}, {.layoutDirection = direction});
    label.setText(text);
    cutout(150);
    // English ends at the right in both interfaces, Hebrew below at the left.
    EXPECT_EQ(button.frame().maxX(), 150);
    label.setText("טקסט שצריך יותר משלוש שורות בעמוד צר, אבל לא בעמוד רחב, כמו הטקסט הזה שממשיך עוד ועוד ועוד");
    cutout(150);
    EXPECT_EQ(button.frame().minX(), 0);
    EXPECT_EQ(as<CornerFadeView>(label.mask())->pinnedCorner().x, 0);
    // The third line shown is the short second "Soup.", which leaves room on either side. Here the
    // interface decides: the button stands at the right in a left-to-right one, at the left
    // otherwise.
    label.setText("Soup.\nIt rains.\nSoup.\nThere is more.");
    cutout(150);
    const bool isRightToLeft = direction == UIUserInterfaceLayoutDirection::rightToLeft;
    EXPECT_EQ(isRightToLeft ? button.frame().minX() : 150 - button.frame().maxX(), 0) << "beside a short line";
  }
  window->setHidden(true);
}

}
}
