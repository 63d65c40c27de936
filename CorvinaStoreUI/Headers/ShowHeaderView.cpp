/*
 * Lays out a show's header as one centred column, with either a cover on top or a gap over a
 * blurred page picture. Setup makes the views, then the constraints between them, then the text
 * blending, because each step uses what the one before made. Applying a model stores it first, as
 * the steps read it from there, and sets the spacing last, since the gaps depend on which rows the
 * steps have hidden. The views are made once and serve later models too, so a step has to undo
 * what an earlier model set. Layout and trait changes then adjust the same constraints and gaps.
 */
#include "CorvinaStoreUI/Headers/ShowHeaderView.h"

#include <algorithm>

#include "AppFamily/CorvinaUI/Colors.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Actions/RequestActions.h"
#include "AppFamily/MercatorKit/Models/UpsellBanner.h"
#include "CorvinaStoreUI/Artwork/LegacyCachingArtworkView.h"
#include "CorvinaStoreUI/Artwork/ShowArtwork.h"
#include "CorvinaStoreUI/Controls/ChevronButton.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/VEVButtonContainer.h"
#include "CorvinaStoreUI/Headers/FadedBlurView.h"
#include "CorvinaStoreUI/Headers/HeaderSubtitleLabel.h"
#include "CorvinaStoreUI/Headers/PrimaryButtonView.h"
#include "CorvinaStoreUI/Headers/ShowHeaderParts.h"
#include "CorvinaStoreUI/Headers/ShowMetadataView.h"
#include "CorvinaStoreUI/Headers/UberBackgroundView.h"
#include "CorvinaStoreUI/Headers/UberCell.h"
#include "CorvinaStoreUI/Playback/SmartPlayButtonController.h"
#include "CorvinaStoreUI/Primitives/Shadow.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Text/Dimension.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "CorvinaStoreUI/Text/FadingDescriptionLabel.h"
#include "CorvinaStoreUI/Upsell/EntitlementBadgeView.h"
#include "CorvinaStoreUI/Upsell/UpsellBannerView.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Layout/UIStackView.h"
#include "Platform/UIKit/UIVisualEffectView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

constexpr CGSize showHeaderArtworkSize{200, 200};
// Kept between the column and whatever ends the header: its own edge, or the top of the
// entitlement badge.
constexpr CGFloat showHeaderBottomInset = 20;

// The identifier goes on the content and not on the container, so looking it up finds the view
// that SmartPlayButtonController is given for the primary button.
Ref<VEVButtonContainer> makeShowHeaderButton(ProductPageID id) {
  const auto button = make<VEVButtonContainer>(VEVButtonStyle{.fontUseCase = IdiomSpecificFontUseCase::bodyEmph()});
  button->content()->setAccessibilityIdentifier(automationIdentifier(id));
  return button;
}

}

void ShowHeaderView::init(CGRect frame) {
  UIView::init(frame);
  makeViews();
  arrangeViews();
  blendTexts();
}

void ShowHeaderView::makeViews() {
  blurView_ = make<FadedBlurView>(50.0, std::vector{UIColor::clear(), UIColor::black()}, std::vector{0.0, 54.0});
  artworkView_ = make<LegacyCachingArtworkView>();
  artworkView_->setShadow(Shadow{UIColor::white(0, 0.2), 16, {0, 8}});
  // Draws nothing. It takes the place of the cover in the column when there is none and, over a
  // logo, is the heading that assistive technology reads.
  spacer_ = make<UIView>();
  spacer_->setAccessibilityTraits(UIAccessibilityTraits::header);

  titleLabel_ = make<DynamicTypeLabel>(IdiomSpecificFontUseCase::bodyEmph(), 2);
  titleLabel_->setTextAlignment(NSTextAlignment::center);
  // 1000 means required and outranks the 999 given to most constraints below, so those give way
  // before the name is squeezed. The provider has the same priority.
  titleLabel_->setContentCompressionResistancePriority(1000, UIAxis::vertical);
  titleLabel_->setAccessibilityTraits(UIAccessibilityTraits::header);
  titleLabel_->setAccessibilityIdentifier(automationIdentifier(ProductPageID::showTitle));
  providerButtonView_ = make<LegacyPrimaryButtonView>();
  providerButtonView_->setContentCompressionResistancePriority(1000, UIAxis::vertical);
  providerButtonView_->button()->setTintColor(Theme::blendedSecondaryTextColor());

  primaryButton_ = makeShowHeaderButton(ProductPageID::playPauseButton);
  secondaryButton_ = makeShowHeaderButton(ProductPageID::secondaryButton);
  secondaryButtonSubtitleLabel_ = make<HeaderSubtitleLabel>(IdiomSpecificFontUseCase::caption1(), "show header");
  secondaryButtonSubtitleLabel_->setTextColor(Theme::blendedSecondaryTextColor());
  secondaryButtonSubtitleLabel_->setTextAlignment(NSTextAlignment::center);
  secondaryButtonSubtitleLabel_->setAccessibilityIdentifier(
      automationIdentifier(ProductPageID::secondaryButtonSubtitleLabel));

  descriptionLabelContainer_ = make<FadingDescriptionLabel>();
  descriptionLabelContainer_->descriptionLabel()->setAccessibilityIdentifier(
      automationIdentifier(ProductPageID::descriptionLabel));
  metadataView_ = make<ShowMetadataView>();
  metadataView_->setTextColor(Theme::blendedSecondaryTextColor());
  metadataView_->setAccessibilityIdentifier(automationIdentifier(ProductPageID::metadataView));
  upsellBanner_ = make<UpsellBannerView>(UpsellBannerView::LayoutStyle::compact);
  upsellBanner_->setAccessibilityIdentifier(automationIdentifier(ProductPageID::upsellBanner));
  entitlementBadge_ = make<EntitlementBadgeView>();
}

void ShowHeaderView::arrangeViews() {
  centralStackView_ = make<UIStackView>(UIStackView::Axis::vertical, UIStackView::Alignment::center);
  // Lets the filters from blendTexts act on the picture behind the column; as a blending group the
  // stack would confine them to its own content.
  centralStackView_->layer()->setAllowsGroupBlending(false);
  // Gaps next to texts are measured from baselines and not from frames, so the numbers in rows()
  // are larger than the space one sees.
  centralStackView_->setBaselineRelativeArrangement(true);
  centralStackView_->setLayoutMarginsRelativeArrangement(true);
  centralStackView_->setLayoutMargins({2, 0, 0, 0});
  addConstrainedSubviews(*this, {blurView_, centralStackView_, entitlementBadge_});
  // No model is there yet, so only the order of the views counts here; applySpacing sets the gaps
  // with the first model.
  for (const auto& row : rows()) centralStackView_->addArrangedSubview(row.view);

  const auto guide = layoutMarginsGuide();
  const auto& stack = centralStackView_;
  // The height of 0 is a placeholder until showButtons sets the real one.
  buttonHeights_ = {primaryButton_->heightAnchor().constraintEqualToConstant(0),
                    secondaryButton_->heightAnchor().constraintEqualToConstant(0)};
  // Not activated here: showArtwork switches it on when there is no cover, and layoutSubviews
  // supplies the distance. It is a lower bound, so the texts above may push the provider further
  // down but can't pull it up.
  logoConstraint_ = providerButtonView_->lastBaselineAnchor().constraintGreaterThanOrEqualTo(topAnchor());
  // Of this and the next constraint exactly one is active once a model is applied, and none
  // before.
  bottomConstraint_ = stack->bottomAnchor().constraintEqualTo(bottomAnchor(), -showHeaderBottomInset);
  badgeConstraint_ = stack->bottomAnchor().constraintEqualTo(entitlementBadge_->topAnchor(), -showHeaderBottomInset);
  NSLayoutConstraint::activate(  // required, or hidden views pull at the stack
      {stack->leadingAnchor().constraintEqualTo(guide->leadingAnchor()),
       stack->trailingAnchor().constraintEqualTo(guide->trailingAnchor())});
  const auto top = stack->topAnchor().constraintEqualTo(topAnchor());
  const auto side = artworkView_->widthAnchor().constraintEqualToConstant(showHeaderArtworkSize.width);
  // Copies the list but shares the constraints in it, so the button heights get the lower priority
  // below as well.
  auto constraints = buttonHeights_;
  for (const auto& constraint : {top, side, artworkView_->heightAnchor().constraintEqualTo(artworkView_->widthAnchor()),
                                 descriptionLabelContainer_->widthAnchor().constraintEqualTo(stack->widthAnchor()),
                                 metadataView_->widthAnchor().constraintEqualTo(stack->widthAnchor()),
                                 spacer_->widthAnchor().constraintEqualTo(stack->widthAnchor()),
                                 upsellBanner_->widthAnchor().constraintEqualTo(stack->widthAnchor()),
                                 primaryButton_->widthAnchor().constraintGreaterThanOrEqualToConstant(265),
                                 secondaryButton_->widthAnchor().constraintGreaterThanOrEqualToConstant(265),
                                 blurView_->topAnchor().constraintEqualTo(providerButtonView_->topAnchor(), -24),
                                 blurView_->leadingAnchor().constraintEqualTo(leadingAnchor()),
                                 blurView_->trailingAnchor().constraintEqualTo(trailingAnchor()),
                                 blurView_->bottomAnchor().constraintEqualTo(bottomAnchor()),
                                 entitlementBadge_->leadingAnchor().constraintEqualTo(leadingAnchor()),
                                 entitlementBadge_->trailingAnchor().constraintEqualTo(trailingAnchor()),
                                 entitlementBadge_->bottomAnchor().constraintEqualTo(bottomAnchor())})
    constraints.push_back(constraint);
  // Priorities are set before activation because UIKit doesn't allow an active constraint to
  // change between required and optional. They stay under 1000 because a stack view collapses
  // hidden rows with required constraints, and a required button height would conflict with that.
  for (const auto& constraint : constraints) constraint->setPriority(999);
  // Comes after the loop, which would overwrite it. The weaker priority lets the artwork be laid
  // out smaller than 200, and its height follows through the constraint to its width.
  side->setPriority(LowPageHeader::usualSize);
  NSLayoutConstraint::activate(constraints);
  lowPage_ = LowPageHeader(*this, top, artworkView_, *primaryButton_);
}

// The model must not be null, as the steps dereference it. The calls up to applySpacing may hide
// or show rows; a new step that does so belongs before it.
void ShowHeaderView::apply(const Ref<ShowHeader>& model, const Ref<ArtworkLoader>& artworkLoader,
                           const Ref<BaseObjectGraph>& objectGraph) {
  currentModel_ = model;
  showArtwork(artworkLoader);
  showProvider(artworkLoader);
  showButtons(objectGraph);
  showDescription(*model, UIFontTextStyle::subheadline, *descriptionLabelContainer_);
  showMetadata(*model, *objectGraph, *metadataView_);
  metadataView_->setHidden(!model->showsMetadata());
  showUpsellBanner(artworkLoader);
  showEntitlementBadge();
  applySpacing();
}

// There are three outcomes. A cover shows artwork and title. A logo over a background hides both
// and leaves the name to the picture. A background without a logo hides the artwork but keeps the
// title, set over the blur.
void ShowHeaderView::showArtwork(const Ref<ArtworkLoader>& artworkLoader) {
  const auto artwork = currentModel_->primaryArtwork();
  const bool isCover = hasCover(*currentModel_);
  // A logo without a background counts as a cover, so here it isn't a logo and the title stays
  // visible.
  const bool isLogo = !isCover && artwork.kind == HeaderModel::PrimaryArtwork::Kind::logo;
  titleLabel_->setHidden(isLogo);
  artworkView_->setHidden(!isCover);
  for (const auto& view : std::initializer_list<Ref<UIView>>{blurView_, spacer_}) view->setHidden(isCover);
  setClipsToBounds(!isCover);  // the blur may be a pixel too high
  logoConstraint_->setActive(!isCover);
  // Has to follow the hiding of the artwork view, which fitLowPage reads to decide whether there
  // is a cover to shrink.
  fitLowPage();
  titleLabel_->setText(currentModel_->title());
  spacer_->setAccessibilityElement(isLogo);  // says what the logo shows
  spacer_->setAccessibilityLabel(currentModel_->title());
  if (isCover)
    showPrimaryArtwork(artwork, showHeaderArtworkSize, ArtworkStyle::roundedRect, artworkView_, artworkLoader);
}

void ShowHeaderView::showProvider(const Ref<ArtworkLoader>& artworkLoader) {
  const auto& button = providerButtonView_->button();
  button->setAction(currentModel_->providerAction());
  // The action comes first, since its title has precedence. An action without one, or no action,
  // falls back to the provider title, and if that is empty too the row is hidden and takes no
  // room.
  if (button->title().value_or("").empty()) button->setTitle(currentModel_->providerTitle());
  providerButtonView_->setHidden(button->title().value_or("").empty());

  const auto& icon = providerButtonView_->icon();
  const auto artwork = currentModel_->providerIconArtwork();
  icon->setHidden(!artwork);
  showPrimaryArtwork({.artwork = artwork}, ProviderRow::iconSize, ArtworkStyle::round, icon, artworkLoader);
}

void ShowHeaderView::showButtons(const Ref<BaseObjectGraph>& objectGraph) {
  const bool hasPrimary = currentModel_->primaryButtonAction() != nullptr;
  const bool hasSecondary = currentModel_->secondaryButtonAction() != nullptr;
  primaryButton_->setHidden(!hasPrimary);
  secondaryButton_->setHidden(!hasSecondary);
  // Two buttons are 44 high each and a single one is 48. The hidden one gets the height too, which
  // its collapsed row overrides.
  for (const auto& height : buttonHeights_) height->setConstant(hasPrimary && hasSecondary ? 44 : 48);
  // Made with the first model, because it needs the object graph, and kept for the later ones, so
  // the graph of the first call is the one it works with.
  if (!primaryButtonController_)
    primaryButtonController_ = make<SmartPlayButtonController>(primaryButton_->content(), SmartPlayContext::showPage,
                                                               SmartPlayPlatformContext::iOS, objectGraph);
  primaryButtonController_->apply(*currentModel_);
  showSecondaryAction(*currentModel_, *secondaryButton_);
  secondaryButtonSubtitleLabel_->apply(currentModel_->secondaryButtonSubtitle(),
                                       as<OAuthAction>(currentModel_->subtitleAction()));
}

void ShowHeaderView::showUpsellBanner(const Ref<ArtworkLoader>& artworkLoader) {
  const auto banner = currentModel_->upsellBanner();
  // Set before the early return, as the limit also has to go back to three lines when a model has
  // no banner. Only a banner in a compact width brings it down to two.
  descriptionLabelContainer_->descriptionLabel()->setNumberOfLines(banner && isCompact(traitCollection()) ? 2 : 3);
  upsellBanner_->setHidden(!banner);
  if (!banner) return;
  upsellBanner_->applyModel(banner, artworkLoader);
  // Asked after the model is applied, since hasName speaks of the banner's content. rows() reads
  // the result to choose between 50 and 22 above the banner.
  upsellBanner_->setUsesRelativeBaseline(upsellBanner_->hasName() && !banner->showsEntitlementsArrow());
}

void ShowHeaderView::showEntitlementBadge() {
  // A model that says nothing about the badge counts as having none.
  const bool isShown = currentModel_->entitlementBadge() == true;
  entitlementBadge_->setHidden(!isShown);
  (isShown ? bottomConstraint_ : badgeConstraint_)->setActive(false);
  (isShown ? badgeConstraint_ : bottomConstraint_)->setActive(true);
  const auto effects = EntitlementBadgeView::effectsOver(currentModel_->backgroundColor());
  entitlementBadge_->blurView()->setEffect(effects.blur);
  entitlementBadge_->vibrancyView()->setEffect(effects.vibrancy);
}

// The one list of the column's order and gaps, used to fill the stack and again to space it. A gap
// depends on what follows: with both buttons and no subtitle, the provider has 20 below it, the
// first button 8 and the second 32; with no buttons the provider has the 32 itself.
std::vector<ShowHeaderView::Row> ShowHeaderView::rows() const {
  constexpr CGFloat belowButtons = 32;
  const bool hasButtons = !primaryButton_->isHidden() || !secondaryButton_->isHidden();
  // arrangeViews calls this before the first model, hence the check for null.
  const auto banner = currentModel_ ? currentModel_->upsellBanner() : nullptr;
  // A wordmark decides first, then the baseline setting from showUpsellBanner. The result goes
  // below the metadata or, if they are hidden, below the description.
  const auto aboveBanner = banner && banner->wordmarkArtwork() ? 37.5 : upsellBanner_->usesRelativeBaseline() ? 50 : 22;
  return {{artworkView_, 30},
          {spacer_, 0},
          {titleLabel_, 26},
          {providerButtonView_, hasButtons ? 20 : belowButtons},
          {primaryButton_, secondaryButton_->isHidden() ? belowButtons : 8},
          {secondaryButton_, secondaryButtonSubtitleLabel_->isHidden() ? belowButtons : 24},
          {secondaryButtonSubtitleLabel_, belowButtons},
          {descriptionLabelContainer_, metadataView_->isHidden() ? aboveBanner : 29},
          {metadataView_, aboveBanner},
          {upsellBanner_, 0}};
}

// Run it after anything that changes which rows are hidden, and when traits change, because
// Dimension computes each gap from them.
void ShowHeaderView::applySpacing() {
  const auto traits = traitCollection();
  for (const auto& row : rows())
    centralStackView_->setCustomSpacing(Dimension{row.spaceBelow}.value(traits), *row.view);
}

// The picture of the page, and the name in it, are as wide as the window, but for phones on their side.
void ShowHeaderView::layoutSubviews() {
  constexpr CGFloat belowLogo = 258, widthOfPhone = 390;
  // The distance grows with the width but never falls below 258 unless the limit is lower: 320
  // wide gives 258 and not 212, and 600 wide gives about 397. The limit is applied last, so it
  // wins over both. It is set before the base class lays out, so this same pass uses it.
  logoConstraint_->setConstant(std::min(std::max(belowLogo, bounds().width() * belowLogo / widthOfPhone),
                                        lowestEndOfNameInPicture(traitCollection())));
  UIView::layoutSubviews();
  // Told only now, when the frames of this pass are final.
  lowPage_.headerDidLayOut();
}

void ShowHeaderView::setLowPageHeight(CGFloat height) {
  lowPageHeight_ = height;
  fitLowPage();
  setNeedsLayout();  // of a name in the picture
}
// Without a cover it passes 0 but leaves the stored height alone, so the next model with a cover
// is fitted again without a new call to setLowPageHeight.
void ShowHeaderView::fitLowPage() { lowPage_.fit(artworkView_->isHidden() ? 0 : lowPageHeight_); }

void ShowHeaderView::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UIView::traitCollectionDidChange(previous);
  blendTexts();
  // Traits can change before the first model, when the rows have no content to be spaced by; apply
  // does it then.
  if (currentModel_) applySpacing();
}

// The filter is chosen from the traits, so it has to be set again when they change and not just at
// setup.
void ShowHeaderView::blendTexts() {
  const auto filter = suggestedTextBlendModeFilter(traitCollection());
  for (const auto& view :
       std::initializer_list<Ref<UIView>>{providerButtonView_->button(), secondaryButtonSubtitleLabel_})
    view->layer()->setCompositingFilter(filter);
}

}
