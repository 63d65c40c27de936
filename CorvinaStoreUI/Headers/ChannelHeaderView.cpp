/*
 * Arranges a channel's header as one centred column and picks, by the channel's offer type, which
 * parts of it are seen. Building starts in the base class, which makes the shared views; this
 * class adds its own, then puts them all into a stack. When a model is applied, the base class
 * fills the shared views first and showOffer then hides what the offer rules out. The trait step
 * comes last, because one of its gaps depends on whether the subtitle is hidden.
 */
#include "CorvinaStoreUI/Headers/ChannelHeaderView.h"

#include "AppFamily/CorvinaUI/Colors.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Models/Headers.h"
#include "AppFamily/MercatorKit/Models/UpsellBanner.h"
#include "CorvinaStoreUI/Artwork/ArtworkView.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/VEVButtonContainer.h"
#include "CorvinaStoreUI/Headers/FadedBlurView.h"
#include "CorvinaStoreUI/Headers/HeaderSubtitleLabel.h"
#include "CorvinaStoreUI/Primitives/Shadow.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Primitives/ViewHelpers.h"
#include "CorvinaStoreUI/Text/Dimension.h"
#include "CorvinaStoreUI/Upsell/EntitlementBadgeView.h"
#include "CorvinaStoreUI/Upsell/UpsellBannerView.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Layout/UIStackView.h"

namespace CorvinaKit::CorvinaStoreUI {

using UseCase = IdiomSpecificFontUseCase;

static constexpr CGSize narrowChannelLogoSize{265, 70};

void ChannelHeaderView::init() {
  // The bottom alignment has a second effect: showName centres the name it writes in place of a
  // logo.
  ChannelHeaderViewProtocol::init(narrowChannelLogoSize, ArtworkAlignment::bottom,
                                  FontUseCase(UseCase::callout(), UseCase::caption1()),
                                  FontUseCase(UseCase::title3(), UseCase::subheadEmph()));
  titleLabel_ = make<DynamicTypeLabel>(FontUseCase(UseCase::title3Emph(), UseCase::subheadEmph()), 2);
  titleLabel_->setContentCompressionResistancePriority(1000, UIAxis::vertical);
  const auto& shadow = Shadow::subtle();
  applyShadow(*titleLabel_, shadow.color, shadow.blurRadius, shadow.offset);
  for (const auto& label : {titleLabel_, benefitsTextLabel_}) label->setTextAlignment(NSTextAlignment::center);
  subtitleLabel_->setTextColor(Theme::blendedSecondaryTextColor());
  upsellBanner_ = make<UpsellBannerView>(UpsellBannerView::LayoutStyle::compact);
  upsellBanner_->setUsesRelativeBaseline(false);
  upsellBanner_->setContentCompressionResistancePriority(1000, UIAxis::vertical);
  entitlementBadge_ = make<EntitlementBadgeView>();
  // Comes last, since it places and constrains the views made above and in the base init.
  arrangeViews();
}

void ChannelHeaderView::arrangeViews() {
  verticalStack_ = make<UIStackView>(UIStackView::Axis::vertical, UIStackView::Alignment::center);
  // Without group blending, the compositing filters on the subtitle and the caption can blend with
  // what lies behind the stack, not just with the stack's own content.
  verticalStack_->layer()->setAllowsGroupBlending(false);
  verticalStack_->setBaselineRelativeArrangement(true);
  addConstrainedSubviews(*this, {verticalStack_, entitlementBadge_});
  // The plain view at the end has no height of its own, so it takes up spare height that could
  // otherwise stretch a label or the button.
  addArrangedSubviews(*verticalStack_, {logoView_, titleLabel_, subtitleLabel_, separatorView_, benefitsTextLabel_,
                                        subscribeButton_, buttonCaptionLabel_, upsellBanner_, make<UIView>()});
  const auto guide = layoutMarginsGuide();
  const auto& stack = verticalStack_;
  bottomConstraint_ = stack->bottomAnchor().constraintEqualTo(bottomAnchor());
  // The stack collapses a hidden view with a constraint of its own. A required button height of 44
  // would conflict with that; at 999 it gives way.
  constexpr UILayoutPriority whenShown = 999;  // hidden views have no size
  // The banner is as wide as the stack only up to maximumWidth: its equal width has priority 750
  // and yields to the required limit.
  NSLayoutConstraint::activate(
      {bottomConstraint_, stack->topAnchor().constraintEqualTo(topAnchor()),
       stack->leadingAnchor().constraintEqualTo(guide->leadingAnchor()),
       stack->trailingAnchor().constraintEqualTo(guide->trailingAnchor()),
       logoView_->widthAnchor().constraintEqualToConstant(narrowChannelLogoSize.width),
       withPriority(logoView_->heightAnchor().constraintEqualToConstant(narrowChannelLogoSize.height),
                    highestBreakable),
       withPriority(separatorView_->widthAnchor().constraintEqualTo(stack->widthAnchor()), whenShown),
       withPriority(subscribeButton_->heightAnchor().constraintEqualToConstant(44), whenShown),
       withPriority(subscribeButton_->widthAnchor().constraintGreaterThanOrEqualToConstant(256), whenShown),
       withPriority(upsellBanner_->widthAnchor().constraintEqualTo(stack->widthAnchor()), 750),
       upsellBanner_->widthAnchor().constraintLessThanOrEqualToConstant(UpsellBannerView::maximumWidth),
       entitlementBadge_->leadingAnchor().constraintEqualTo(leadingAnchor()),
       entitlementBadge_->trailingAnchor().constraintEqualTo(trailingAnchor()),
       entitlementBadge_->bottomAnchor().constraintEqualTo(bottomAnchor())});
}

void ChannelHeaderView::update(const std::optional<SizeClass>& sizeClass) { upsellBanner_->setSizeClass(sizeClass); }

void ChannelHeaderView::apply(const Ref<ChannelHeader>& model, const Ref<ArtworkLoader>& artworkLoader) {
  ChannelHeaderViewProtocol::apply(model, artworkLoader);
  titleLabel_->setText(model->channelTagline());
  // A missing tagline and an empty one are treated alike: the label is hidden, and the stack
  // closes the gap.
  titleLabel_->setHidden(model->channelTagline().value_or("").empty());
  subtitleLabel_->setHidden(model->subtitle().value_or("").empty());
  showOffer(*model, artworkLoader);
  applyTraits();
}

// A paid offer can show the button, its caption and the benefits, a hybrid one the upsell banner,
// a subscribed one the badge, and a free one none of these.
void ChannelHeaderView::showOffer(const ChannelHeader& of, const Ref<ArtworkLoader>& artworkLoader) {
  const auto banner = of.banner();
  const bool isPaid = of.offerType() == ChannelOfferType::paid;
  const bool hasBenefits = isPaid && banner && !banner->benefitsText().value_or("").empty();
  // A caption needs a banner that asks for it or an offer description, so a paid channel without a
  // banner can still have one.
  const bool allowsCaption = (banner && banner->showsCaption()) || !of.offerDescription().value_or("").empty();
  blurView_->setHidden(!isPaid || !of.blursBackground());
  separatorView_->setHidden(!hasBenefits);
  benefitsTextLabel_->setHidden(!hasBenefits);
  // Only hides, never shows: showSubscribeButton has already hidden a button that lacks an action
  // or a title, and setting false here would bring it back.
  if (!isPaid) subscribeButton_->setHidden(true);
  if (!isPaid || !allowsCaption) buttonCaptionLabel_->setHidden(true);

  const bool isHybrid = of.offerType() == ChannelOfferType::hybrid,
             isSubscribed = of.offerType() == ChannelOfferType::subscribed;
  upsellBanner_->setHidden(!isHybrid || !banner);
  if (isHybrid && banner) upsellBanner_->applyModel(banner, artworkLoader);
  entitlementBadge_->setHidden(!isSubscribed);
  const auto effects = EntitlementBadgeView::effectsOver(of.backgroundColor());
  entitlementBadge_->blurView()->setEffect(effects.blur);
  entitlementBadge_->vibrancyView()->setEffect(effects.vibrancy);
  // A negative constant lifts the column's end above the header's bottom edge. A subscribed
  // channel leaves the height of the badge, which is pinned to that edge, a hybrid one leaves 24,
  // and the others end flush.
  bottomConstraint_->setConstant(isSubscribed ? -EntitlementBadgeView::height : isHybrid ? -24 : 0);
}

void ChannelHeaderView::applyTraits() {
  ChannelHeaderViewProtocol::applyTraits();
  subtitleLabel_->layer()->setCompositingFilter(suggestedTextBlendModeFilter(traitCollection()));
  // A gap belongs to the view before it and drops out when that view is hidden. With the subtitle
  // hidden, the title therefore takes over the subtitle's 32.67 in place of its usual 23.
  const auto set = [this, traits = traitCollection()](CGFloat spacing, const UIView& after) {
    verticalStack_->setCustomSpacing(Dimension{spacing}.value(traits), after);
  };
  set(25, *logoView_);
  set(subtitleLabel_->isHidden() ? 32.67 : 23, *titleLabel_);
  set(32.67, *subtitleLabel_);
  set(36.34, *separatorView_);
  set(36.67, *benefitsTextLabel_);
  set(17.34, *subscribeButton_);
  set(27, *buttonCaptionLabel_);
}

}
