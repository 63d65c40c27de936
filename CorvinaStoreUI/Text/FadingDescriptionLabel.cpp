/*
 * Shows a text of up to three lines whose last line makes room for a button when the text is cut.
 * Each layout pass measures the text without a height limit and, if it needs more than it has,
 * places the button on the last baseline and cuts the label's mask out beside it. The button goes
 * first, since the size of the cutout follows from its frame and from the alignment of the mask.
 */
#include "CorvinaStoreUI/Text/FadingDescriptionLabel.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "AppFamily/CorvinaUI/Fonts.h"
#include "AppFamily/CorvinaUI/LanguageAwareString.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "CorvinaStoreUI/Primitives/CornerFadeView.h"
#include "CorvinaStoreUI/Primitives/ViewHelpers.h"
#include "CorvinaStoreUI/Text/DynamicTypeButton.h"
#include "CorvinaStoreUI/Text/TextFonts.h"
#include "CorvinaStoreUI/Text/TextMeasurement.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UILabel.h"

namespace CorvinaKit::CorvinaStoreUI {

using Alignment = CornerFadeView::Alignment;

void FadingDescriptionLabel::init(CGRect frame) {
  moreButton_ = make<DynamicTypeButton>(IdiomSpecificFontUseCase::footnoteEmph());
  moreButton_->setTitle(localizedString("DESCRIPTION_MORE_BUTTON_TITLE"), UIControl::State::normal);
  moreButton_->setTitleColor(UIColor::label(), UIControl::State::normal);
  moreButton_->setAccessibilityIdentifier("corvina.descriptionMoreButton");
  descriptionLabel_ = make<UILabel>();
  descriptionLabel_->setNumberOfLines(3);
  descriptionLabel_->setLineBreakMode(NSLineBreakMode::byWordWrapping);  // without dots: there is the button
  descriptionLabel_->setFont(Fonts::subhead());
  descriptionLabel_->setAdjustsFontForContentSizeCategory(true);
  descriptionMask_ = make<CornerFadeView>();
  descriptionMask_->setFadeLength(fadeLength);
  UIView::init(frame);

  descriptionLabel_->setMask(descriptionMask_);
  addSubview(descriptionLabel_);
  addSubview(moreButton_);
  // Only the label is laid out by constraints. The button and the mask get their frames in
  // layoutSubviews, so they stay out of this list.
  disableTranslatesAutoresizingMaskIntoConstraints({descriptionLabel_});
  NSLayoutConstraint::activate(fullSizeSubviewConstraints(*this, descriptionLabel_));
}

// The label scales its own font by itself, but fonts inside an attributed text have to be replaced
// here. Without a label or a text there is nothing to do.
void FadingDescriptionLabel::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UIView::traitCollectionDidChange(previous);
  const auto text = descriptionLabel_ ? descriptionLabel_->attributedText() : nullptr;
  if (!text) return;
  const auto adjusted = withTextSizeOf(traitCollection(), text);
  if (adjusted != text) descriptionLabel_->setAttributedText(adjusted);
}

void FadingDescriptionLabel::layoutSubviews() {
  UIView::layoutSubviews();
  const auto text = descriptionLabel_->bounds();
  descriptionMask_->setFrame(text);
  const CGSize unlimited{text.width(), std::numeric_limits<CGFloat>::max()};
  const bool isWhole = measuredRect(*descriptionLabel_, unlimited, {}).height() - text.height() < epsilon;
  moreButton_->setHidden(isWhole);
  if (!isWhole) placeMoreButton();
  descriptionMask_->setSafetyCutoutSize(isWhole ? CGSize() : cutoutSize());
}

// The label fills this view, so its baseline holds in the view's coordinates too. Sets the
// alignment of the mask as well, which cutoutSize reads afterwards.
void FadingDescriptionLabel::placeMoreButton() {
  const auto text = descriptionLabel_->frame();
  const auto size = moreButton_->sizeThatFits(text.size);
  // The padding is counted here as in cutoutSize, so that the side is chosen for the width really
  // taken from the line.
  const bool isAtLeft = isMoreAtLeft(size.width + safetyPadding);
  placeByBaseline(*moreButton_,
                  {isAtLeft ? text.minX() : text.maxX() - size.width, descriptionLabel_->lastBaselineMaxY()}, size);
  descriptionMask_->setAlignment(isAtLeft ? Alignment::bottomLeft : Alignment::bottomRight);
}

// The side depends on the text as well as on the interface: a long Hebrew line ends at the left on
// an English phone too.
bool FadingDescriptionLabel::isMoreAtLeft(CGFloat moreWidth) const {
  const auto& label = *descriptionLabel_;
  const auto attributed = label.attributedText();
  const auto text = LanguageAwareString{attributed ? attributed->value() : AttributedString(label.text().value_or(""))}
                        .withAttributes({{NSAttributedStringKey::font, label.font()}});
  return endsAtLeft({text, label.numberOfLines(), label.bounds().width(), moreWidth, label.lineBreakMode()},
                    effectiveUserInterfaceLayoutDirection());
}

CGSize FadingDescriptionLabel::cutoutSize() const {  // as wide as the button, as high as the last line
  const auto& label = *descriptionLabel_;
  const auto attributed = label.attributedText();
  // The font at the start of the text stands for all of it. Without one there, the label's font
  // counts.
  const auto firstAttributes = attributed ? attributed->value().attributes(0) : TextAttributes();
  const auto* ownFont = valueOf<Ref<UIFont>>(firstAttributes, NSAttributedStringKey::font);
  const auto& font = ownFont ? *ownFont : label.font();

  // The descender is negative, so subtracting it leads down to the bottom of the line: baseline
  // 55, descender -5 and line height 20 give a top of 40.
  const auto lastLineTop = std::ceil(label.lastBaselineMaxY() - font->descender() - font->lineHeight());
  const auto corner = descriptionMask_->pinnedCorner();
  const auto button = label.convertFrom(moreButton_->bounds(), moreButton_.get());
  // At the right, a corner at 150 and a button from 110 give 40, with padding 44. At the left, a
  // button up to 80 gives 80 - 50 = 30, with padding 34; one up to 40 gives 0, not -10, and so 4.
  const auto width = descriptionMask_->alignment() == Alignment::bottomRight
                         ? corner.x - button.minX()
                         : std::max(button.maxX() - corner.x - fadeLength / 2, 0.0);  // the mask adds half a fade there
  return {width + safetyPadding, corner.y - lastLineTop};
}

// Size and baselines are those of the text alone, so the button never changes the layout around
// this view.
CGSize FadingDescriptionLabel::intrinsicContentSize() const { return descriptionLabel_->intrinsicContentSize(); }
Ref<UIView> FadingDescriptionLabel::viewForFirstBaselineLayout() { return descriptionLabel_; }
Ref<UIView> FadingDescriptionLabel::viewForLastBaselineLayout() { return descriptionLabel_; }

}
