/*
 * These tests compare what a label says about its text with what it really draws. paint() draws it
 * into a picture and returns the area that got ink, which is then held against the measured
 * baselines and rectangles. Each test starts with a new label after a reset of UIKit. The last one
 * paints a whole window in the middle of an animation.
 */
#include "Platform/UIKit/Controls/UILabel.h"

#include <gmock/gmock.h>

#include <cfloat>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/NSStringDrawing.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {

// Left-to-right and right-to-left script are mixed, so that line breaking is compared for both.
const std::string title = "The harbour station never stopped broadcasting, תחנת הרדיו של הנמל, for 12 years.";

CGRect paint(UILabel& label) {
  return Painting("label", label.bounds().size, [&](CGContext&) { label.draw(label.bounds()); }).inkedArea();
}

class UILabelTest : public testing::Test {
 protected:
  UILabelTest() {
    resetUIKit();
    label_ = make<UILabel>();
  }
  Ref<UILabel> label_;
};

TEST_F(UILabelTest, drawsItsBaselineWhereTheLayoutPutIt) {
  label_->setFrame({0, 0, 300, 200});
  for (auto size : {11.0, 17.0, 28.5}) {
    label_->setFont(UIFont::systemFont(size));
    for (int lines : {1, 2}) {
      label_->setNumberOfLines(lines);
      // These capitals stand on the baseline with nothing below it, so the lower edge of the ink
      // is the last baseline.
      label_->setText(lines == 1 ? "HEN" : "HEN HEN HEN HEN HEN HEN");
      // The width grows with the font, 66 at 11 points for example, so the longer text needs its
      // second line at every size.
      auto fitting = label_->sizeThatFits({size * 6, 0});
      auto first = label_->firstBaselineFromTop(), last = fitting.height - label_->lastBaselineFromBottom();
      // With one line both baselines coincide; with two they are one line height apart.
      EXPECT_NEAR(last - first, (lines - 1) * label_->font()->lineHeight(), 0.01);
      label_->setFrame({{0, 0}, fitting});
      EXPECT_NEAR(paint(*label_).maxY(), last, 0.51) << size << " " << lines;
      // The frame has changed since, but the baseline still belongs to the width measured before.
      EXPECT_EQ(label_->firstBaselineFromTop(), first);
    }
  }
}

TEST_F(UILabelTest, measuresAsStringsDo) {
  AttributedString text(title, {{NSAttributedStringKey::font, UIFont::systemFont(17)}});
  label_->setText(title);
  for (int lines : {1, 3, 0}) {
    label_->setNumberOfLines(lines);
    NSStringDrawingContext context{.maximumNumberOfLines = lines};
    for (CGFloat width : {120.0, 300.0}) {
      auto measured = boundingRect(text, {width, DBL_MAX}, NSStringDrawingOptions::usesLineFragmentOrigin, &context);
      auto fitting = label_->sizeThatFits({width, DBL_MAX});
      EXPECT_GE(fitting.height, measured.height());
      // The label may round its height up, but by less than one point.
      EXPECT_LT(fitting.height, measured.height() + 1);
      auto shown = int(fitting.height / label_->font()->lineHeight());
      // With a limit, the title must fill all its lines even at the width of 300. With 0 the count
      // is open and is only compared with itself.
      EXPECT_EQ(shown, lines ? lines : shown);
      // So great a height counts as unlimited, so the text isn't centred in it, and this rectangle
      // isn't rounded as the fitting is.
      EXPECT_NEAR(label_->textRect({0, 0, width, FLT_MAX}, lines).height(), measured.height(), 1e-9);
    }
  }
  label_->setNumberOfLines(0);
  auto natural = label_->intrinsicContentSize();
  // A width of 0 sets no limit, so the result is the intrinsic size. Measuring again with that
  // size must not break the line.
  EXPECT_EQ(label_->sizeThatFits({}), natural);
  EXPECT_EQ(label_->sizeThatFits(natural), natural);
  EXPECT_LT(natural.height, 2 * label_->font()->lineHeight());
}

TEST_F(UILabelTest, keepsAnAttributedTextUntilAPlainOneComes) {
  auto underlined = make<NSAttributedString>("Show", TextAttributes{{NSAttributedStringKey::underlineStyle, 1}});
  label_->setAttributedText(underlined);
  EXPECT_EQ(label_->attributedText(), underlined);
  EXPECT_EQ(label_->text(), "Show");
  auto size = label_->sizeThatFits({});
  label_->setFont(UIFont::boldSystemFont(34));  // the text names none
  EXPECT_GT(label_->sizeThatFits({}).height, 1.9 * size.height);
  label_->setText("Show");
  // A plain text replaces the attributed one instead of taking over its attributes.
  EXPECT_FALSE(label_->attributedText());
  label_->setText(std::nullopt);
  EXPECT_FALSE(label_->text());
  EXPECT_EQ(label_->sizeThatFits({100, 100}), CGSize{});
  // Without text the size is zero, but there is still a first baseline, which comes from the font.
  EXPECT_GT(label_->firstBaselineFromTop(), 0);
}

TEST_F(UILabelTest, standsInTheMiddleOfATallerFrameAndShrinksOnItsBaseline) {
  label_->setText("HEN HEN HEN HEN");
  auto fitting = label_->sizeThatFits({});
  label_->setFrame({0, 0, fitting.width, 101});
  auto full = paint(*label_);
  EXPECT_NEAR(full.midY(), label_->textRect(label_->bounds()).midY(), 1);
  // Half of 101 is 50.5.
  EXPECT_NEAR(label_->textRect(label_->bounds()).midY(), 50.5, 0.01);

  // At 0.6 of the width the line has to shrink to about 0.6 of its size. Its lower edge must stay
  // where the full-size text had it, so the text doesn't shrink towards the middle.
  label_->setFrame({0, 0, fitting.width * 0.6, 101});
  label_->setAdjustsFontSizeToFitWidth(true);
  auto small = paint(*label_);
  EXPECT_NEAR(small.maxY(), full.maxY(), 0.51);
  EXPECT_NEAR(small.height(), 0.6 * full.height(), 0.75);
  // Shrinking happens only in drawing; the label still asks for room for the full size.
  EXPECT_EQ(label_->sizeThatFits({}), fitting);
}

TEST_F(UILabelTest, followsTheTextSize) {
  UITraitCollection large{.preferredContentSizeCategory = UIContentSizeCategory::large};
  label_->setTraitOverrides({.preferredContentSizeCategory = UIContentSizeCategory::accessibilityLarge});
  label_->setFont(UIFont::preferredFont(UIFontTextStyle::body, large));
  // The font was made for the large category, so the override has no effect until the label is
  // told to adjust.
  EXPECT_EQ(label_->font()->pointSize(), 17);
  label_->setAdjustsFontForContentSizeCategory(true);
  EXPECT_GT(label_->font()->pointSize(), 30);
}

TEST_F(UILabelTest, itsTextStaysInItsFrameWhileThatChanges) {
  const auto window = make<UIWindow>(CGRect(0, 0, 300, 200));
  window->setHidden(false);
  window->addSubview(label_);
  label_->setText("HEN HEN HEN HEN HEN HEN");
  label_->setNumberOfLines(0);
  const auto wide = label_->sizeThatFits({300, 0}), narrow = label_->sizeThatFits({100, 0});
  // The two heights must differ clearly, or text that moves during the animation would go
  // unnoticed.
  ASSERT_GT(narrow.height, 2 * wide.height);
  auto ink = [&](const std::string& moment) {
    // Each call lets 0.1 seconds pass, so the three moments below fall about 0.1, 0.2 and 0.3
    // seconds into an animation of 0.4.
    RunLoop::main().run(0.1);
    auto paint = [&](CGContext& context) { window->paint(context); };
    return Painting("label " + moment, window->bounds().size, paint).inkedArea();
  };
  label_->setFrame({{0, 0}, wide});
  const auto top = ink("wide").minY();
  UIView::animate(0.4, [&] { label_->setFrame({{0, 0}, narrow}); });
  for (auto moment : {"narrower", "narrower still", "almost narrow"}) EXPECT_NEAR(ink(moment).minY(), top, 1) << moment;
  // The first animation has to finish before the way back starts.
  RunLoop::main().run(1);
  UIView::animate(0.4, [&] { label_->setFrame({{0, 0}, wide}); });
  // On the way back the short text stands in the middle of a frame that is still tall, so it may
  // be lower than at the end but not above the frame.
  for (auto moment : {"wider", "wider still", "almost wide"}) EXPECT_GE(ink(moment).minY(), top - 1) << moment;
  window->setHidden(true);
}
}

}
