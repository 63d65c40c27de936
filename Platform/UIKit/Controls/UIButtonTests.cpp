/*
 * Checks how a button measures, places and updates its content, both with the older per-state
 * setters and with a configuration. The tests mostly set properties, then compare the frames of
 * the button's image view and title label with sums worked out by hand. Expected text sizes come
 * from the label or the font itself, so no test depends on the exact metrics of a typeface.
 * Direction is forced wherever the mirrored case matters.
 */
#include "Platform/UIKit/Controls/UIButton.h"

#include <gmock/gmock.h>

#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIImageView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
using State = UIControl::State;
using Alignment = UIControl::ContentHorizontalAlignment;

// Calls resetUIKit before and after each test, so that shared state does not pass from one to the
// next. Member initializers run before the constructor body, so image_ already exists when the
// first reset happens.
class UIButtonTest : public testing::Test {
 protected:
  UIButtonTest() { resetUIKit(); }
  ~UIButtonTest() override { resetUIKit(); }
  Ref<UIImage> image_ = UIGraphicsImageRenderer({20, 10}).image([] {});
};

TEST_F(UIButtonTest, placesImageAndTitleByTheirInsets) {
  auto button = make<UIButton>();
  button->setImage(image_, State::normal);
  button->setTitle("Play", State::normal);
  auto plain = button->sizeThatFits({});
  auto title = button->titleLabel()->sizeThatFits({});
  // Without insets the two parts stand side by side with no gap: the widths add up, and the taller
  // part gives the height.
  EXPECT_EQ(plain, (CGSize{20 + title.width, std::max<CGFloat>(10, title.height)}));

  // The usual way to a gap of 9, from both sides.
  for (bool isRightToLeft : {false, true}) {
    using enum UIView::SemanticContentAttribute;
    // Left to right, the content inset moves image and title 9 to the right, and the image's own
    // insets of -9 and 9 bring the image back to 0. Opposite insets on the two sides move it
    // without changing its width, so only the content inset makes the button wider. Right to left
    // is the mirror image.
    CGFloat left = isRightToLeft ? 0 : 9, right = isRightToLeft ? 9 : 0, shift = isRightToLeft ? 9 : -9;
    button->setSemanticContentAttribute(isRightToLeft ? forceRightToLeft : forceLeftToRight);
    button->setContentEdgeInsets({0, left, 0, right});
    button->setImageEdgeInsets({0, shift, 0, -shift});
    auto size = button->sizeThatFits({});
    EXPECT_EQ(size.width, plain.width + 9);
    button->setFrame({{0, 0}, size});
    auto image = button->imageView()->frame(), label = button->titleLabel()->frame();
    // The gap lies between the edges that face each other, and these swap with the direction.
    EXPECT_EQ(isRightToLeft ? image.minX() - label.maxX() : label.minX() - image.maxX(), 9);
    EXPECT_EQ(isRightToLeft ? image.maxX() : image.minX(), isRightToLeft ? size.width : 0);
  }
}

TEST_F(UIButtonTest, alignsAndShrinksItsContent) {
  auto button = make<UIButton>(CGRect(0, 0, 200, 40));
  button->setImage(image_, State::normal);
  struct Case {
    Alignment alignment;
    CGFloat leftToRight, rightToLeft;
  };
  // The image is 20 wide in a button of 200, so centred it starts at (200 - 20) / 2 = 90 and at
  // the far side at 180. Left and right ignore the direction, while leading and trailing swap.
  // Vertically it always starts at (40 - 10) / 2 = 15.
  for (auto [alignment, leftToRight, rightToLeft] : {Case{Alignment::center, 90, 90},
                                                     {Alignment::left, 0, 0},
                                                     {Alignment::right, 180, 180},
                                                     {Alignment::leading, 0, 180},
                                                     {Alignment::trailing, 180, 0}}) {
    button->setContentHorizontalAlignment(alignment);
    button->setSemanticContentAttribute(UIView::SemanticContentAttribute::forceLeftToRight);
    EXPECT_EQ(button->imageView()->frame(), CGRect(leftToRight, 15, 20, 10)) << int(alignment);
    button->setSemanticContentAttribute(UIView::SemanticContentAttribute::forceRightToLeft);
    EXPECT_EQ(button->imageView()->frame(), CGRect(rightToLeft, 15, 20, 10)) << int(alignment);
  }
  // Insets of 18 above and below leave 40 - 36 = 4 of height, less than the image's 10, so it is
  // squeezed to 4 while its width stays 20.
  button->setImageEdgeInsets({18, 0, 18, 0});
  EXPECT_EQ(button->imageView()->frame().size, (CGSize{20, 4}));

  button->setImage(nullptr, State::normal);
  button->setTitle("A title that is much too long for this button", State::normal);
  // A truncated title need not fill the width exactly, hence the tolerance of 5. Once the font may
  // shrink, the label is expected to take exactly 200.
  EXPECT_NEAR(button->titleLabel()->frame().width(), 200, 5);
  button->titleLabel()->setAdjustsFontSizeToFitWidth(true);
  button->layoutIfNeeded();
  EXPECT_EQ(button->titleLabel()->frame().width(), 200);
  // Zero lines means no limit, so the title wraps. More than 1.9 line heights shows that at least
  // a second line was measured.
  button->titleLabel()->setNumberOfLines(0);
  EXPECT_GT(button->sizeThatFits({200, 0}).height, 1.9 * button->titleLabel()->font()->lineHeight());
}

TEST_F(UIButtonTest, itsBaselineIsThatOfTheTitleWhereverThatStands) {
  auto button = make<UIButton>();
  button->setTitle("Play", State::normal);
  button->titleLabel()->setFont(UIFont::systemFont(30));
  // A height of 0 stands for a button that was not given one: its baseline is then expected as if
  // it had its fitting height.
  for (CGFloat height : {0.0, 36.0, 100.0}) {
    button->setFrame({0, 0, 200, height});
    auto own = height > 0 ? height : button->sizeThatFits({}).height;
    auto first = button->firstBaselineFromTop();
    // The line is centred, so its top lies at own / 2 - lineHeight / 2, and the baseline is one
    // ascender below that.
    EXPECT_NEAR(first, own / 2 + UIFont::systemFont(30)->ascender() - UIFont::systemFont(30)->lineHeight() / 2, 1);
    // With a single line the first and last baselines are the same, so the distances from top and
    // bottom add up to the height.
    EXPECT_NEAR(first + button->lastBaselineFromBottom(), own, 0.01);
  }
}

TEST_F(UIButtonTest, keepsValuesForNormalAndDisabled) {
  auto button = make<UIButton>();
  button->setTitle("Follow", State::normal);
  button->setTitleColor(UIColor::red(), State::normal);
  // Nothing was set for selected, so the title for normal has to show.
  button->setSelected(true);
  EXPECT_EQ(button->titleLabel()->text(), "Follow");
  button->setTitle("Offline", State::disabled);
  // The button is still selected, so its state now holds two flags, and the title for disabled
  // must be found all the same. The colour was set for normal only and falls back on its own,
  // apart from the title.
  button->setEnabled(false);
  EXPECT_EQ(button->titleLabel()->text(), "Offline");
  EXPECT_EQ(button->titleLabel()->textColor(), UIColor::red());
  EXPECT_EQ(button->accessibilityLabel(), "Offline");

  auto configured = make<UIButton>(UIButton::Configuration::plain(), make<UIAction>("Share", image_, nullptr));
  EXPECT_EQ(configured->title(State::normal), "Share");
  EXPECT_EQ(configured->image(State::normal), image_);
  // The setter for normal must write through to the configuration, or the two would disagree about
  // the title.
  configured->setTitle("Send", State::normal);
  EXPECT_EQ(configured->configuration()->title, "Send");
}

TEST_F(UIButtonTest, measuresAConfigurationAsItIsShown) {
  auto size = 10.0;
  auto configuration = UIButton::Configuration::gray();
  configuration.title = "Latest Episode";
  configuration.image = image_;
  configuration.imagePadding = 6;
  configuration.contentInsets = {4, 30, 4, 10};
  // The transformer captures size by reference, so the later change to 30 reaches the button
  // without setting the configuration again. The test passes only if measuring runs the
  // transformer anew.
  configuration.titleTextAttributesTransformer = [&](auto& style) { style.font = UIFont::systemFont(size); };
  auto button = make<UIButton>(configuration);
  auto small = button->sizeThatFits({}).width;
  size = 30;
  button->sizeToFit();
  EXPECT_GT(button->frame().width(), small * 1.5);
  EXPECT_EQ(button->imageView()->frame().minX(), 30);
  // The leading inset of 30, the image's 20 and the padding of 6 make 56.
  EXPECT_EQ(button->titleLabel()->frame().minX(), 56);
  EXPECT_EQ(button->titleLabel()->frame().maxX(), button->frame().width() - 10);

  configuration.imagePlacement = UIButton::Configuration::ImagePlacement::trailing;
  // The button keeps its frame here: the same parts in the other order need the same width.
  button->setConfiguration(configuration);
  EXPECT_EQ(button->titleLabel()->frame().minX(), 30);
  EXPECT_EQ(button->imageView()->frame().maxX(), button->frame().width() - 10);
}

TEST_F(UIButtonTest, updatesItsConfigurationOncePerChange) {
  // Changes its own configuration from within the update, as subclasses commonly do. The exact
  // counts below also show that this setConfiguration does not start another update.
  class Filter : public UIButton {
   public:
    void updateConfiguration() override {
      updates++;
      auto own = configuration();
      if (!own) return;
      own->baseForegroundColor = isSelected() ? UIColor::white() : UIColor::label();
      setConfiguration(own);
    }
    int updates = 0;
  };
  auto button = make<Filter>(UIButton::Configuration::plain());
  button->setTitle("Unplayed", State::normal);
  // Creation and setTitle may have caused updates already, so only the difference from here on
  // counts.
  auto before = button->updates;
  button->setSelected(true);
  // The flag is set already, so UIControl::setFlag returns before it reports a change.
  button->setSelected(true);
  EXPECT_EQ(button->updates, before + 1);
  EXPECT_EQ(button->titleLabel()->textColor(), UIColor::white());
  button->setTintColor(UIColor::red());
  EXPECT_EQ(button->updates, before + 2);
}
}

}
