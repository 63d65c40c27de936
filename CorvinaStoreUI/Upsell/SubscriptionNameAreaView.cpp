/*
 * Lays out a row with a name at its start and a channel link at its end. Init builds the views and
 * their constraints once; applyModel then decides whether the wordmark or the title is shown, and
 * showLink derives the link from the stored model. The wordmark and the title exclude each other,
 * and baseline alignment follows whichever is visible.
 */
#include "CorvinaStoreUI/Upsell/SubscriptionNameAreaView.h"

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Models/UpsellBanner.h"
#include "CorvinaStoreUI/Artwork/ShowArtwork.h"
#include "CorvinaStoreUI/Controls/ChevronButton.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Layout/UIStackView.h"

namespace CorvinaKit::CorvinaStoreUI {

// Used for the constraints as well as for fitting the artwork, so that the image is prepared for
// the box it is shown in.
static constexpr CGSize wordmarkSize{140, 14};

void dimOnMaterial(UIView& view) {
  // Half transparent, and added to the colours behind it rather than laid over them, so the view
  // brightens its background.
  view.setAlpha(0.5);
  view.layer()->setCompositingFilter(CAFilter::plusLighter);
}

void SubscriptionNameAreaView::init(CGRect frame) {
  UIView::init(frame);
  titleLabel_ = make<DynamicTypeLabel>(IdiomSpecificFontUseCase::footnoteEmph(), 1);
  titleLabel_->setAdjustsFontSizeToFitWidth(true);
  // Far below the link's 1000: when the row is too narrow, the title gives way and the link keeps
  // its width.
  titleLabel_->setContentCompressionResistancePriority(250, UIAxis::horizontal);
  dimOnMaterial(*titleLabel_);

  wordmarkArtworkView_ = make<ArtworkView>();
  wordmarkArtworkView_->setBackgroundColor(UIColor::clear());
  NSLayoutConstraint::activate(sizeConstraints(*wordmarkArtworkView_, wordmarkSize));

  channelLinkButton_ = make<ChevronButton>();
  channelLinkButton_->setTintColor(UIColor::label());
  channelLinkButton_->setFontUseCase(IdiomSpecificFontUseCase::footnote());
  channelLinkButton_->setAdjustsFontSizeToFitWidth(true);
  channelLinkButton_->setUsesTopBottomMargin(false);
  channelLinkButton_->setContentCompressionResistancePriority(1000, UIAxis::horizontal);
  channelLinkButton_->setContentHuggingPriority(1000, UIAxis::horizontal);
  dimOnMaterial(*channelLinkButton_);

  const auto row = make<UIStackView>(UIStackView::Axis::horizontal, UIStackView::Alignment::top, 6);
  // Takes up the spare width, since the link hugs its content at 1000, and so pushes the link to
  // the end.
  const auto spacer = make<UIView>();
  // A stack view leaves hidden views out of its layout, so whichever name is shown starts at the
  // edge with no gap.
  addArrangedSubviews(*row, {titleLabel_, wordmarkArtworkView_, spacer, channelLinkButton_});
  constrainFullSizeSubview(*this, row);
}

void SubscriptionNameAreaView::applyModel(const Ref<UpsellBanner>& model, const Ref<ArtworkLoader>& artworkLoader) {
  const auto& wordmark = model->wordmarkArtwork();
  // Must come before model_ is replaced, as it compares the old wordmark with the new. An equal
  // one is not cleared, and the first model clears in any case.
  if (!model_ || model_->wordmarkArtwork() != wordmark) forgetArtwork(*wordmarkArtworkView_, artworkLoader);
  model_ = model;
  wordmarkArtworkView_->setHidden(!wordmark);
  if (wordmark)
    showAlignedArtwork(*wordmark, wordmarkSize, ArtworkAlignment::bottomLeading, ArtworkAspectRule::aspectFit,
                       wordmarkArtworkView_, *artworkLoader);
  titleLabel_->setHidden(wordmark.has_value());
  titleLabel_->setText(uppercased(model->subscriptionName().value_or("")));
  showLink();
}

// Needs model_ to be set, which applyModel does first. An action without a title gets the
// localized one. Without an action, the model's link title is shown on a disabled button, and with
// no title either the button is hidden.
void SubscriptionNameAreaView::showLink() {
  const auto action = model_->channelLinkAction();
  const auto title = action ? action->title().value_or(localizedString("VIEW_CHANNEL")) : model_->channelLinkTitle();
  channelLinkButton_->setAction(action);
  channelLinkButton_->setTitle(title);
  channelLinkButton_->setEnabled(action != nullptr);
  channelLinkButton_->setHidden(!title);
}

// Texts beside this view must align with the name that can be seen; the hidden one has no place in
// the row.
Ref<UIView> SubscriptionNameAreaView::nameView() const {
  if (wordmarkArtworkView_->isHidden()) return titleLabel_;
  return wordmarkArtworkView_;
}

void SubscriptionNameAreaView::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UIView::traitCollectionDidChange(previous);
  // Has to name the same alignment and aspect rule as applyModel, or the wordmark would shift
  // within its box after a trait change.
  wordmarkArtworkView_->setAlignment(ArtworkAlignment::bottomLeading, ArtworkAspectRule::aspectFit);
}

}
