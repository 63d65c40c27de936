/*
 * Lays out a form row and lets its text field act for it. The height of the row carries the
 * arrangement: a caller asks wantsFieldBelow, sizes the row with estimatedSize, and layoutSubviews
 * puts the field below the caption when the row is higher than a plain one. Both sides therefore
 * have to use the same heights around the baseline. Edits and the return key go from the field to
 * the callbacks, and focus requests go to the field.
 */
#include "CorvinaStoreUI/Cells/TextInputCollectionViewCell.h"

#include <algorithm>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/KestrelUI/Separator.h"
#include "CorvinaStoreUI/Text/Dimension.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Graphics/NSStringDrawing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controls/UITextField.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// Caption, field and row heights all use this one font use case, which keeps them in step.
FontUseCase useCase() { return IdiomSpecificFontUseCase::bodyTextStyle(); }
CGFloat heightAboveBaseline(const UITraitCollection& traits) { return Dimension{30, useCase()}.value(traits); }
CGFloat heightBelowBaseline(const UITraitCollection& traits) { return Dimension{18, useCase()}.value(traits); }
CGFloat heightOfFieldBelow(const UITraitCollection& traits) { return Dimension{28, useCase()}.value(traits); }
constexpr CGFloat gap = 20;

}

// With the plain values a row is 30 + 18 = 48 high, or 76 with the field below. The two flags add
// up to 0, 1 or 2 divider thicknesses.
CGSize TextInputCollectionViewCell::estimatedSize(CGFloat width, bool showsTopDivider, bool showsBottomDivider,
                                                  const UITraitCollection& traits, bool isFieldBelow) {
  return {width, heightAboveBaseline(traits) + heightBelowBaseline(traits) +
                     (isFieldBelow ? heightOfFieldBelow(traits) : 0) +
                     (showsTopDivider + showsBottomDivider) * Separator::thickness(traits)};
}

// One wide caption is enough to decide for all rows. In a width of 375 a caption of 170 needs 190
// with the gap, more than 187.5, so the field goes below; one of 160 needs 180 and does not. No
// captions give false.
bool TextInputCollectionViewCell::wantsFieldBelow(const std::vector<std::string>& captions, CGFloat width,
                                                  const UITraitCollection& traits) {
  const TextAttributes attributes{{NSAttributedStringKey::font, useCase().font(traits)}};
  return std::ranges::any_of(
      captions, [&](const auto& caption) { return textSize(caption, attributes).width + gap > width / 2; });
}

void TextInputCollectionViewCell::init(CGRect frame) {
  using Event = UIControl::Event;
  // The subviews are made before the base is initialised, so an override called from there would
  // find them.
  textLabel_ = make<DynamicTypeLabel>(useCase(), 1);
  textInputField_ = make<UITextField>();
  // The lines start hidden. Divider::isShown reads this state, so there is no second flag to keep
  // in step.
  for (auto* divider : {&topDivider_, &bottomDivider_}) {
    divider->line = make<UIView>();
    divider->line->setBackgroundColor(UIColor::separator());
    divider->line->setHidden(true);
  }
  UICollectionViewCell::init(frame);
  setLayoutMargins({});
  contentView()->setBackgroundColor(UIColor::secondarySystemGroupedBackground());
  textInputField_->setFont(useCase().font());
  textInputField_->setAdjustsFontSizeToFitWidth(true);
  textInputField_->addTarget({this, &TextInputCollectionViewCell::textFieldValueChanged}, Event::editingChanged);
  textInputField_->addTarget({this, &TextInputCollectionViewCell::textFieldEditingDidEndOnExit},
                             Event::editingDidEndOnExit);
  addSubviews(*contentView(), {textLabel_, textInputField_, topDivider_.line, bottomDivider_.line});
}

void TextInputCollectionViewCell::setMinTextLabelWidth(std::optional<CGFloat> width) {
  minTextLabelWidth_ = width;
  setNeedsLayout();
}
void TextInputCollectionViewCell::show(Divider& divider, bool isShown) {
  divider.line->setHidden(!isShown);
  setNeedsLayout();
}
void TextInputCollectionViewCell::inset(Divider& divider, std::optional<UIEdgeInsets> insets) {
  divider.insets = insets;
  setNeedsLayout();
}

// Puts the keyboard settings back, so that a password row, for example, does not pass its secure
// entry on to the next use. Emptying the callbacks and the delegate keeps new typing from reaching
// the former owner.
void TextInputCollectionViewCell::prepareForReuse() {
  UICollectionViewCell::prepareForReuse();
  textInputField_->setSecureTextEntry(false);
  textInputField_->setKeyboardType(UIKeyboardType::default_);
  textInputField_->setReturnKeyType(UIReturnKeyType::default_);
  textInputField_->setEnablesReturnKeyAutomatically(false);
  textInputField_->setAutocapitalizationType(UITextAutocapitalizationType::sentences);
  textInputField_->setAutocorrectionType(UITextAutocorrectionType::default_);
  textInputField_->setText(std::nullopt);
  textInputField_->setAccessibilityLabel(std::nullopt);
  textInputField_->setDelegate({});
  textChangedCallback_ = {};
  returnPressedCallback_ = {};
  textLabel_->setText(std::nullopt);
  setMinTextLabelWidth(std::nullopt);
}

// Layout.

void TextInputCollectionViewCell::layoutSubviews() {
  UICollectionViewCell::layoutSubviews();
  const auto margins = directionalLayoutMargins();
  const auto row = bounds().inset(layoutMargins());
  const auto traits = traitCollection();
  const auto above = heightAboveBaseline(traits);
  // Only the height counts here, so the width may be 0. Both dividers are included, so that a
  // plain row showing two of them is not taken for one with the field below.
  const bool isFieldBelow = bounds().height() > estimatedSize(0, true, true, traits).height;
  const auto caption = textLabel_->sizeThatFits({minTextLabelWidth_.value_or(row.width()), row.height()});
  // With a minimum of 120 a caption of 80 still takes 120, and the field beside it starts at 140
  // plus the margin. Rows with the same minimum line up as long as no caption is wider.
  const auto captionWidth = std::max(caption.width, minTextLabelWidth_.value_or(0));
  textLabel_->setFrame(leadingRect(
      {margins.leading, row.minY() + above - textLabel_->firstBaselineFromTop(), captionWidth, caption.height}, *this));
  // The field has its text in the middle, which lies on the caption's baseline.
  const auto x = margins.leading + (isFieldBelow ? 0 : captionWidth + gap);
  const auto width = std::max<CGFloat>(bounds().width() - margins.trailing - x, 0);
  const auto font = textInputField_->font();
  const auto baseline = above + (isFieldBelow ? heightOfFieldBelow(traits) : 0);
  // Baseline less ascender is the top of the text line, and half the line height leads to its
  // middle. With a baseline at 30, an ascender of 16 and a line height of 20 the middle is 24.
  const auto middle = baseline - font->ascender() + font->lineHeight() / 2;
  // The field reaches equally far up and down from that middle, as far as the nearer limit allows.
  // In the example both are 24, so it fills 0 to 48; with the field below it fills 28 to 76.
  const auto reach = std::min(middle, baseline + heightBelowBaseline(traits) - middle);
  textInputField_->setFrame(leadingRect({x, row.minY() + middle - reach, width, 2 * reach}, *this));
  placeDivider(topDivider_, true);
  placeDivider(bottomDivider_, false);
}

void TextInputCollectionViewCell::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UICollectionViewCell::traitCollectionDidChange(previous);
  textInputField_->setFont(useCase().font());  // as large as the caption
}

// Without insets of its own a divider follows the layout margins. Only left and right are used: in
// a width of 320, insets of 16 and 0 give a line of 304 starting at 16.
void TextInputCollectionViewCell::placeDivider(const Divider& divider, bool isTop) {
  const auto [top, left, bottom, right] = divider.insets.value_or(layoutMargins());
  const auto height = isMac() ? 1 : Separator::thickness(traitCollection());
  divider.line->setFrame({left, isTop ? bounds().minY() : bounds().maxY() - height,
                          std::max<CGFloat>(bounds().width() - left - right, 0), height});
}

// The field stands for the cell.

void TextInputCollectionViewCell::textFieldValueChanged() {
  // The callback is copied before the call, so it may replace or clear the stored one while it
  // runs.
  if (const auto callback = textChangedCallback_) callback(textInputField_->text());
}
void TextInputCollectionViewCell::textFieldEditingDidEndOnExit() {
  if (const auto callback = returnPressedCallback_) callback(textInputField_);
}

// Focus asked of the row goes to the field, so a form can move between rows without reaching into
// them.
bool TextInputCollectionViewCell::canBecomeFirstResponder() const { return textInputField_->canBecomeFirstResponder(); }
bool TextInputCollectionViewCell::becomeFirstResponder() { return textInputField_->becomeFirstResponder(); }
bool TextInputCollectionViewCell::canResignFirstResponder() const { return textInputField_->canResignFirstResponder(); }
bool TextInputCollectionViewCell::resignFirstResponder() { return textInputField_->resignFirstResponder(); }

}
