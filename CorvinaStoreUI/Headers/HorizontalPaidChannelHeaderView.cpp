/*
 * Arranges the header of a paid channel in two columns, with a separator line running across both.
 * Logo, subtitle and description stand on the left; the subscribe button, its caption and the
 * benefits on the right. Baseline constraints tie the columns together, so that caption and
 * subtitle share a line, as do the first lines of benefits and description. Each apply fills the
 * views and ends with applyTraits, which sets the fonts and distances that depend on the traits.
 */
#include "CorvinaStoreUI/Headers/HorizontalPaidChannelHeaderView.h"

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Models/Headers.h"
#include "CorvinaStoreUI/Artwork/ArtworkView.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/VEVButtonContainer.h"
#include "CorvinaStoreUI/Headers/FadedBlurView.h"
#include "CorvinaStoreUI/Headers/HeaderSubtitleLabel.h"
#include "CorvinaStoreUI/Text/Dimension.h"
#include "CorvinaStoreUI/Text/DynamicTypeButton.h"
#include "CorvinaStoreUI/Text/FadingDescriptionLabel.h"
#include "Platform/UIKit/Layout/UIStackView.h"

namespace CorvinaKit::CorvinaStoreUI {

using UseCase = IdiomSpecificFontUseCase;

static constexpr CGSize wideChannelLogoSize{400, 100};

void HorizontalPaidChannelHeaderView::init() {
  const FontUseCase text(UseCase::title3(), UseCase::subhead());
  // Comes first, because arrangeViews places views that this class does not make itself, such as
  // the logo and the subscribe button.
  ChannelHeaderViewProtocol::init(wideChannelLogoSize, ArtworkAlignment::bottomLeading,
                                  FontUseCase(UseCase::callout(), UseCase::caption2()), text);
  descriptionLabelContainer_ = make<FadingDescriptionLabel>();
  descriptionLabelContainer_->setContentCompressionResistancePriority(1000, UIAxis::vertical);
  descriptionLabelContainer_->moreButton()->setFontUseCase(FontUseCase(UseCase::subheadEmph(), UseCase::bodyEmph()));
  arrangeViews();
}

void HorizontalPaidChannelHeaderView::arrangeViews() {
  const auto makeColumn = [](UIStackView::Alignment alignment) {
    const auto column = make<UIStackView>(UIStackView::Axis::vertical, alignment);
    column->setBaselineRelativeArrangement(true);
    return column;
  };
  leftVerticalStackView_ = makeColumn(UIStackView::Alignment::leading);
  rightVerticalStackView_ = makeColumn(UIStackView::Alignment::fill);
  const auto &left = leftVerticalStackView_, &right = rightVerticalStackView_;
  addConstrainedSubviews(*this, {separatorView_, left, right});
  // The empty view fills the space between the top margin and the logo, which is pinned 100 below
  // the top edge. With a top margin of 20 it is 80 high.
  addArrangedSubviews(*left, {make<UIView>(), logoView_, subtitleLabel_, descriptionLabelContainer_});
  // The empty view stretches between caption and benefits, so that each can keep to the baseline
  // of its partner on the left.
  addArrangedSubviews(*right, {subscribeButton_, buttonCaptionLabel_, make<UIView>(), benefitsTextLabel_});

  const auto guide = layoutMarginsGuide();
  const auto description = descriptionLabelContainer_->descriptionLabel();
  separatorConstraint_ = separatorView_->topAnchor().constraintEqualTo(subtitleLabel_->lastBaselineAnchor());
  constexpr CGFloat belowTexts = 36;
  // With 1000 points between the margins, the columns get 540 and 290. With 800, 0.29 would give
  // only 232, so the button's minimum of 265 at priority 999 beats the column's 750 and widens it.
  // With 600, the left column takes 324 and the required gap 20, so the button gives way to 256.
  // The header reaches at least 36 below the last baseline of both texts, so the longer one sets
  // its height. The logo is 400 wide unless the left column is narrower.
  NSLayoutConstraint::activate(
      {separatorConstraint_, left->leadingAnchor().constraintEqualTo(guide->leadingAnchor()),
       left->topAnchor().constraintEqualTo(guide->topAnchor()),
       left->widthAnchor().constraintEqualTo(guide->widthAnchor(), 0.54),
       right->trailingAnchor().constraintEqualTo(guide->trailingAnchor()),
       withPriority(right->widthAnchor().constraintEqualTo(guide->widthAnchor(), 0.29), 750),
       separatorView_->leadingAnchor().constraintEqualTo(guide->leadingAnchor()),
       separatorView_->trailingAnchor().constraintEqualTo(guide->trailingAnchor()),
       buttonCaptionLabel_->lastBaselineAnchor().constraintEqualTo(subtitleLabel_->lastBaselineAnchor()),
       benefitsTextLabel_->firstBaselineAnchor().constraintEqualTo(description->firstBaselineAnchor()),
       withPriority(bottomAnchor().constraintGreaterThanOrEqualTo(description->lastBaselineAnchor(), belowTexts),
                    highestBreakable),
       withPriority(bottomAnchor().constraintGreaterThanOrEqualTo(benefitsTextLabel_->lastBaselineAnchor(), belowTexts),
                    highestBreakable),
       subscribeButton_->heightAnchor().constraintEqualToConstant(isMac(traitCollection()) ? 34 : 48),
       withPriority(subscribeButton_->widthAnchor().constraintGreaterThanOrEqualToConstant(265), 999),
       right->leadingAnchor().constraintGreaterThanOrEqualTo(left->trailingAnchor(), 20),
       logoView_->topAnchor().constraintEqualTo(topAnchor(), 100),
       withPriority(logoView_->widthAnchor().constraintEqualToConstant(wideChannelLogoSize.width), 999),
       logoView_->widthAnchor().constraintLessThanOrEqualTo(left->widthAnchor()),
       logoView_->heightAnchor().constraintEqualToConstant(wideChannelLogoSize.height)});
}

void HorizontalPaidChannelHeaderView::apply(const Ref<ChannelHeader>& model, const Ref<ArtworkLoader>& artworkLoader) {
  ChannelHeaderViewProtocol::apply(model, artworkLoader);
  // The blur is shown only to those who have not subscribed.
  blurView_->setHidden(model->offerType() == ChannelOfferType::subscribed);
  // A missing description becomes an empty text, which clears that of the previous model.
  descriptionLabelContainer_->descriptionLabel()->setText(withoutMarkup(model->channelDescription().value_or("")));
  setAction(*descriptionLabelContainer_->moreButton(), model->fullDescriptionAction(), false);
  applyTraits();
}

void HorizontalPaidChannelHeaderView::applyTraits() {
  ChannelHeaderViewProtocol::applyTraits();
  const auto traits = traitCollection();
  // The description borrows the font of the benefits; in different sizes, their lines would drift
  // apart after the shared first baseline.
  const auto& text = benefitsTextLabel_->fontUseCase();
  descriptionLabelContainer_->descriptionLabel()->setFont(text->font(traits));
  leftVerticalStackView_->setCustomSpacing(Dimension{30}.value(traits), *logoView_);
  leftVerticalStackView_->setCustomSpacing(Dimension{61}.value(traits), *subtitleLabel_);
  rightVerticalStackView_->setCustomSpacing(Dimension{23}.value(traits), *subscribeButton_);
  // If the dimensions are taken unscaled, the separator lies 23 below the subtitle's baseline and
  // 61 - 23 = 38 above the first baseline of the description.
  separatorConstraint_->setConstant(Dimension{23}.value(traits));
}

}
