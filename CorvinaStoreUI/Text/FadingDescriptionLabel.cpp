#include "CorvinaStoreUI/Text/FadingDescriptionLabel.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "AppFamily/CorvinaUI/Fonts.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "CorvinaStoreUI/Controls/DynamicTypeButton.h"
#include "CorvinaStoreUI/Primitives/CornerFadeView.h"
#include "CorvinaStoreUI/Primitives/Geometry.h"
#include "CorvinaStoreUI/Primitives/ViewHelpers.h"
#include "CorvinaStoreUI/Text/TextMeasurement.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UILabel.h"

namespace CorvinaStoreUI {

using Alignment = CornerFadeView::Alignment;

void FadingDescriptionLabel::init(CGRect frame) {
  moreButton_ = make<DynamicTypeButton>(IdiomSpecificFontUseCase::footnoteEmph());
  moreButton_->setTitle(
      localizedString("DESCRIPTION_MORE_BUTTON_TITLE", "More button in show description header (capitalized)"),
      UIControl::State::normal);
  moreButton_->setTitleColor(UIColor::label(), UIControl::State::normal);
  moreButton_->setAccessibilityIdentifier("corvina.descriptionMoreButton");
  descriptionLabel_ = make<UILabel>();
  descriptionLabel_->setNumberOfLines(3);
  descriptionLabel_->setFont(Fonts::subhead());
  descriptionMask_ = make<CornerFadeView>();
  descriptionMask_->setFadeLength(fadeLength);
  UIView::init(frame);

  descriptionLabel_->setMask(descriptionMask_);
  addSubview(descriptionLabel_);
  addSubview(moreButton_);
  disableTranslatesAutoresizingMaskIntoConstraints({descriptionLabel_, moreButton_});
  auto constraints = fullSizeSubviewConstraints(*this, descriptionLabel_);
  constraints.push_back(moreButton_->lastBaselineAnchor().constraintEqualTo(descriptionLabel_->lastBaselineAnchor()));
  constraints.push_back(moreButton_->trailingAnchor().constraintEqualTo(descriptionLabel_->trailingAnchor()));
  NSLayoutConstraint::activate(constraints);
}

void FadingDescriptionLabel::layoutSubviews() {
  UIView::layoutSubviews();
  const auto text = descriptionLabel_->bounds();
  descriptionMask_->setFrame(text);
  const CGSize unlimited{text.width(), std::numeric_limits<CGFloat>::max()};
  const bool isWhole = text.height() >= measuredRect(*descriptionLabel_, unlimited, {}).height();
  moreButton_->setHidden(isWhole);
  descriptionMask_->setSafetyCutoutSize(isWhole ? CGSize() : cutoutSize());
}

CGSize FadingDescriptionLabel::cutoutSize() const {  // from the button's corner, but only of the last line
  const auto& label = *descriptionLabel_;
  const auto attributed = label.attributedText();
  const auto start = attributed ? attributed->value().attributes(0) : TextAttributes();
  const auto* ownFont = valueOf<Ref<UIFont>>(start, NSAttributedStringKey::font);
  const auto& font = ownFont ? *ownFont : label.font();

  const auto corner = label.convertFrom(CGPoint(), moreButton_.get());
  const auto covered = rectContaining({corner, descriptionMask_->pinnedCorner()});
  const auto lastLineTop = std::ceil(label.lastBaselineMaxY() - font->descender() - font->lineHeight());
  const auto top = std::max(lastLineTop, covered.minY());
  return {covered.width() + safetyPadding, covered.height() - (top - covered.minY())};
}

void FadingDescriptionLabel::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UIView::traitCollectionDidChange(previous);
  const bool isRightToLeft = traitCollection().layoutDirection == UIUserInterfaceLayoutDirection::rightToLeft;
  descriptionMask_->setAlignment(isRightToLeft ? Alignment::bottomLeft : Alignment::bottomRight);
}

CGSize FadingDescriptionLabel::intrinsicContentSize() const { return descriptionLabel_->intrinsicContentSize(); }
Ref<UIView> FadingDescriptionLabel::viewForFirstBaselineLayout() { return descriptionLabel_; }
Ref<UIView> FadingDescriptionLabel::viewForLastBaselineLayout() { return descriptionLabel_; }

}
