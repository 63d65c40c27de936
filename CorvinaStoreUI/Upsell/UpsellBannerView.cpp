/*
 * Shows a subscription offer as a banner whose parts are made once and then moved between stacks.
 * init builds the labels, buttons and icon; applyModel fills them. arrange then picks one of three
 * arrangements from the style, the size class, the traits and the model, and is run again whenever
 * one of these changes. It works without a model too, as init calls it before there is one. Taps
 * on the banner or its subtitle run the model's actions.
 */
#include "CorvinaStoreUI/Upsell/UpsellBannerView.h"

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Fonts.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Models/UpsellBanner.h"
#include "CorvinaStoreUI/Artwork/ArtworkView.h"
#include "CorvinaStoreUI/Cells/CellTexts.h"
#include "CorvinaStoreUI/Controls/ChevronButton.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/VEVButtonContainer.h"
#include "CorvinaStoreUI/Primitives/CardCorners.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "CorvinaStoreUI/Upsell/SubscriptionNameAreaView.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/UIImageView.h"

namespace CorvinaKit::CorvinaStoreUI {

static constexpr CGFloat upsellBannerRowSpacing = 7;

void UpsellBannerView::init(LayoutStyle style) {
  // Set first, because makeIcon and arrange read it.
  style_ = style;
  verticalStack_ = make<UIStackView>(Axis::vertical);
  const auto blur = make<UIBlurEffect>(UIBlurEffectStyle::systemMaterial);
  VisualEffectContainerView::init(
      verticalStack_, makeBlurAndVibrancyViews(blur, make<UIVibrancyEffect>(blur, UIVibrancyEffectStyle::label)));
  setInterfaceStyleBehavior(UIUserInterfaceStyle::dark);
  // An attached banner has square corners; the tile of UpsellArtworkView that holds it clips it to
  // its own.
  setCornerRadius(style == LayoutStyle::compact ? CardCorners::offer : 0);
  setClipsToBounds(true);
  makeLabels();
  makeButtons();
  makeIcon();

  horizontalStack_ = make<UIStackView>(Axis::horizontal, Alignment::center, 10);
  // Negative insets widen the touch area: here 14 points downwards, across the bottom margin of
  // the same height.
  horizontalStack_->setHitTestDirectionalInsets({0, 0, -14, 0});
  verticalStack_->setLayoutMarginsRelativeArrangement(true);
  verticalStack_->setInsetsLayoutMarginsFromSafeArea(false);  // it would grow while it leaves the page
  verticalStack_->setLayoutMargins({14, 16, 14, 16});
  verticalStack_->addGestureRecognizer(make<UITapGestureRecognizer>(TargetAction(this, &UpsellBannerView::viewTapped)));
  verticalStack_->addArrangedSubview(horizontalStack_);
  // The icon has to be inside verticalStack_ before the constraints below tie the plus to it.
  horizontalStack_->addArrangedSubview(iconView_);
  // A plain subview, not an arranged one, so the plus can sit on the icon's top trailing corner
  // without taking up room in the stack.
  addConstrainedSubviews(*verticalStack_, {plusGlyphView_});
  NSLayoutConstraint::activate({plusGlyphView_->centerXAnchor().constraintEqualTo(iconView_->trailingAnchor(), 0.5),
                                plusGlyphView_->centerYAnchor().constraintEqualTo(iconView_->topAnchor(), 0.5),
                                heightAnchor().constraintGreaterThanOrEqualToConstant(minimumHeight)});
  arrange();
}

// On a black page nobody sees a dark material.
void UpsellBannerView::showMaterial() {
  const bool isOnDark = traitCollection().userInterfaceStyle == UIUserInterfaceStyle::dark;
  verticalStack_->setBackgroundColor(isOnDark && style_ == LayoutStyle::compact ? UIColor::white(1, 0.12) : nullptr);
}

void UpsellBannerView::makeLabels() {
  subscriptionNameAreaView_ = make<SubscriptionNameAreaView>();
  shortTitleLabel_ = make<DynamicTypeLabel>(IdiomSpecificFontUseCase::subheadEmph(), 3);
  subtitleLabel_ = make<DynamicTypeLabel>(IdiomSpecificFontUseCase::footnote(), 2);
  // A long subtitle may shrink to 70 percent of its font size before it is cut off.
  subtitleLabel_->setMinimumScaleFactor(0.7);
  subtitleLabel_->setAdjustsFontSizeToFitWidth(true);
  subtitleLabel_->setHitTestDirectionalInsets({-14, -14, -14, 0});
  subtitleLabel_->addGestureRecognizer(
      make<UITapGestureRecognizer>(TargetAction(this, &UpsellBannerView::subtitleLabelTapped)));
  dimOnMaterial(*subtitleLabel_);
  // Kept as a field because the arrangements switch it: only arrangeNarrow ever turns it on. It
  // concerns the label alone, so it survives a move to another stack.
  subtitleCompactWidthConstraint_ = subtitleLabel_->widthAnchor().constraintLessThanOrEqualToConstant(120);
  labelStack_ = make<UIStackView>(Axis::vertical);
  // Spacing in this stack is measured from baseline to baseline, which is why arrange sets it to a
  // whole line's height.
  labelStack_->setBaselineRelativeArrangement(true);
  labelStack_->setHitTestDirectionalInsets({0, -14, -14, 0});
  // The texts keep their full height, and the banner grows rather than squeezing them.
  for (const auto& view :
       std::initializer_list<Ref<UIView>>{subscriptionNameAreaView_, shortTitleLabel_, subtitleLabel_})
    view->setContentCompressionResistancePriority(1000, UIAxis::vertical);
}

void UpsellBannerView::makeButtons() {
  const auto length = Platform::preferred(28.0, 23.0);
  benefitButton_ = make<VEVButtonContainer>(VEVButtonStyle{.fontUseCase = IdiomSpecificFontUseCase::footnoteEmph(),
                                                           .spinnerSize = CGSize{16, 16},
                                                           .rounded = true,
                                                           .blurStyle = UIBlurEffectStyle::systemThickMaterialLight});
  const auto button = benefitButton_->contentButton();
  if (isMac(traitCollection())) button->setBackgroundColor(UIColor::white());
  button->titleLabel()->setAdjustsFontSizeToFitWidth(true);
  // The title may give way, but only just: if it needs 120 points, the firm limit of 95 below wins
  // and the font shrinks. Hugging at 1000 keeps the button from stretching into free room.
  button->setContentCompressionResistancePriority(highestBreakable, UIAxis::horizontal);
  button->setContentHuggingPriority(1000, UIAxis::horizontal);
  NSLayoutConstraint::activate(
      {withPriority(button->heightAnchor().constraintEqualToConstant(length), highestBreakable),
       button->widthAnchor().constraintLessThanOrEqualToConstant(95)});

  auto arrow = UIButton::Configuration::plain();
  arrow.image = UIImage::systemNamed("arrow.up.forward", {.scale = UIImageSymbolScale::medium});
  arrow.baseForegroundColor = UIColor::label();
  arrow.contentInsets = {};
  entitlementsArrow_ = make<UIButton>(arrow);
  // As high as the benefit button, so the row keeps its height whichever of the two is shown.
  NSLayoutConstraint::activate(sizeConstraints(*entitlementsArrow_, {length, length}));
}

// Two views clip the picture: iconView_ rounds its outline slightly, and iconClippingView_ inside
// it cuts one large corner to make room for the plus. Its radius is 0.35 of the width, about 20
// points for an icon of 57 and 8 for one of 23.
void UpsellBannerView::makeIcon() {
  iconView_ = make<UIView>();
  iconView_->setCornerRadius(6);
  iconView_->setClipsToBounds(true);
  iconClippingView_ = make<RoundedCornerView>();
  iconClippingView_->setCornerRadius(0.35 * preferredArtworkSize().width, CornerStyle::continuous);
  iconClippingView_->setClipsToBounds(true);
  iconClippingView_->setBackgroundColor(UIColor::white());
  iconImageView_ = make<ArtworkView>();
  constrainFullSizeSubview(*iconView_, iconClippingView_);
  constrainFullSizeSubview(*iconClippingView_, iconImageView_);
  NSLayoutConstraint::activate(sizeConstraints(*iconView_, preferredArtworkSize()));
  plusGlyphView_ = make<UIImageView>(UIImage::systemNamed("plus", {.pointSize = 8, .weight = UIFontWeight::heavy}));
  plusGlyphView_->setTintColor(UIColor::label());
}

CGSize UpsellBannerView::preferredArtworkSize() const {
  return style_ == LayoutStyle::compact ? CGSize{57, 57} : CGSize{23, 23};
}

// An empty value keeps the last size class, and an equal one saves a new arrangement.
void UpsellBannerView::setSizeClass(std::optional<SizeClass> sizeClass) {
  if (!sizeClass || sizeClass == sizeClass_) return;
  sizeClass_ = sizeClass;
  arrange();
}

// Both model and loader must be there: the loader is used even without artwork, to cancel.
void UpsellBannerView::applyModel(const Ref<UpsellBanner>& model, const Ref<ArtworkLoader>& artworkLoader) {
  model_ = model;
  if (model->artwork()) {
    loadArtwork(model->artwork(), *artworkLoader);
  } else {
    // Otherwise a load begun for the previous model could still deliver its picture.
    cancelArtworkLoad(*artworkLoader);
  }
  subscriptionNameAreaView_->applyModel(model, artworkLoader);
  shortTitleLabel_->setText(model->shortTitle());
  subtitleLabel_->setText(model->subtitle());
  // Only a subtitle that leads somewhere takes touches; others let them through to the banner.
  subtitleLabel_->setUserInteractionEnabled(model->subtitleAction() != nullptr);
  if (model->subtitleAction()) setUnderlined(*subtitleLabel_, true);
  showButtons();
  // After model_ is set, since the name, the icon and the stacking of the labels depend on it.
  arrange();
}

// One of the two, if it leads anywhere.
void UpsellBannerView::showButtons() {
  const auto action = model_->action(), entitlements = model_->entitlementsAction();
  const auto cta = model_->cta().value_or("");
  // The model's cta comes first, then the action's title. With an empty cta and an action titled
  // "Try it", the button reads "TRY IT"; with neither, the title is empty and the button is
  // hidden.
  const auto title = uppercased(cta.empty() && action ? action->title().value_or("") : cta);
  // The arrow displaces the benefit button even if it has no action itself; then neither is shown.
  const bool showsArrow = model_->showsEntitlementsArrow();
  benefitButton_->setAction(action);
  benefitButton_->contentButton()->setTitle(title, UIControl::State::normal);
  benefitButton_->setHidden(showsArrow || !action || title.empty());
  setAction(*entitlementsArrow_, entitlements, false);
  // The arrow is only a symbol, so VoiceOver takes the words from its action.
  entitlementsArrow_->setAccessibilityLabel(entitlements ? entitlements->title() : std::nullopt);
  entitlementsArrow_->setHidden(!showsArrow || !entitlements);
}

// Arrangement.

bool UpsellBannerView::isTablet() const { return traitCollection().userInterfaceIdiom == UIUserInterfaceIdiom::pad; }
// Size classes up to 1 count as narrowest on a tablet, only 0 elsewhere. Before one is known, no
// page is narrow.
bool UpsellBannerView::isNarrowest() const { return sizeClass_ && sizeClass_->index <= (isTablet() ? 1 : 0); }
// Says more than which arrangement is used. For an attached banner it is true from 2 to 5, but
// arrange asks usesRows first: at 2 the texts go into rows with the narrow title font, from 3 to 5
// arrangeNarrow applies, and above that arrangeWide.
bool UpsellBannerView::usesNarrowArrangement() const {
  if (style_ == LayoutStyle::compact) return isNarrowest();
  return sizeClass_ && sizeClass_->index >= 2 && sizeClass_->index <= 5;
}
// Below the small cover of a narrow page, each text has a line of its own.
bool UpsellBannerView::usesRows() const {
  return style_ == LayoutStyle::attached && sizeClass_ && sizeClass_->index <= 2;
}
bool UpsellBannerView::hasIcon() const { return model_ && model_->artwork(); }
// A wordmark alone is enough; an empty name counts as none.
bool UpsellBannerView::hasName() const {
  return model_ && (model_->wordmarkArtwork() || !model_->subscriptionName().value_or("").empty());
}

// Sets everything anew from the present state, so it can be called at any time and in any number
// once init has made the views.
void UpsellBannerView::arrange() {
  showMaterial();
  labelStack_->setSpacing(Fonts::subheadEmph()->scaledValue(19));
  const bool isNarrow = usesNarrowArrangement();
  shortTitleLabel_->setFontUseCase(
      isNarrow ? FontUseCase(IdiomSpecificFontUseCase::calloutEmph(), IdiomSpecificFontUseCase::subheadEmph())
               : IdiomSpecificFontUseCase::subheadEmph());
  // In rows, the name also gives way on the narrowest pages and with large text, where the height
  // is needed for the other lines.
  subscriptionNameAreaView_->setHidden(!hasName() || (usesRows() && (isNarrowest() || isTextLarge(traitCollection()))));
  if (usesRows()) {
    arrangeInRows();
  } else if (isNarrow) {
    arrangeNarrow();
  } else {
    arrangeWide();
  }
  // Follows the arrangement, because it brings the plus in front of views that may just have been
  // added.
  showIcon();
}

void UpsellBannerView::arrangeInRows() {
  subtitleCompactWidthConstraint_->setActive(false);
  horizontalStack_->setAlignment(Alignment::center);
  // The empty view takes the free width and pushes the button or arrow to the trailing edge.
  horizontalStack_->setArrangedSubviews({iconView_, make<UIView>(), benefitButton_, entitlementsArrow_});
  verticalStack_->setArrangedSubviews({subscriptionNameAreaView_, shortTitleLabel_, subtitleLabel_, horizontalStack_});
  // Spacings are set in each arrangement, after the views are in the stack: the gap below the
  // title, for one, is 2 here and 7 in arrangeNarrow.
  verticalStack_->setCustomSpacing(upsellBannerRowSpacing, *subscriptionNameAreaView_);
  verticalStack_->setCustomSpacing(2, *shortTitleLabel_);
  verticalStack_->setCustomSpacing(upsellBannerRowSpacing, *subtitleLabel_);
}

void UpsellBannerView::arrangeNarrow() {
  const bool isStrip = style_ == LayoutStyle::attached;
  // The subtitle shares its row with the button here, so it is held to 120 points, except in an
  // attached banner on a tablet.
  subtitleCompactWidthConstraint_->setActive(!(isStrip && isTablet()));
  // Attached banners are centred on a Mac, and on a tablet if there is an icon; the rest line up
  // at the bottom.
  const bool isCentered = isStrip && (isMac(traitCollection()) || (isTablet() && hasIcon()));
  horizontalStack_->setAlignment(isCentered ? Alignment::center : Alignment::bottom);
  horizontalStack_->setArrangedSubviews(
      {iconView_, subtitleLabel_, make<UIView>(), benefitButton_, entitlementsArrow_});
  horizontalStack_->setCustomSpacing(0, *subtitleLabel_);  // the free room follows
  verticalStack_->setArrangedSubviews({subscriptionNameAreaView_, shortTitleLabel_, horizontalStack_});
  verticalStack_->setCustomSpacing(upsellBannerRowSpacing, *subscriptionNameAreaView_);
  verticalStack_->setCustomSpacing(upsellBannerRowSpacing, *shortTitleLabel_);
}

void UpsellBannerView::arrangeWide() {
  // Without a model hasName() is false, and model_ isn't touched.
  const bool isStacked = !hasName() || model_->prefersStackedLabels();
  subtitleCompactWidthConstraint_->setActive(false);
  // Bottom alignment is only for stacked labels under a name; a single title, or labels without a
  // name, are centred beside the icon.
  horizontalStack_->setAlignment(hasName() && isStacked ? Alignment::bottom : Alignment::center);
  std::vector<Ref<UIView>> rows{subscriptionNameAreaView_, horizontalStack_};
  if (isStacked) {
    labelStack_->setArrangedSubviews({shortTitleLabel_, subtitleLabel_});
    horizontalStack_->setArrangedSubviews({iconView_, labelStack_, benefitButton_, entitlementsArrow_});
  } else {
    horizontalStack_->setArrangedSubviews({iconView_, shortTitleLabel_, benefitButton_, entitlementsArrow_});
    // Unstacked, the subtitle becomes a third row: first the name, then icon, title and button,
    // then the subtitle 4 points below.
    rows.push_back(subtitleLabel_);
  }
  verticalStack_->setArrangedSubviews(std::move(rows));
  verticalStack_->setCustomSpacing(upsellBannerRowSpacing, *subscriptionNameAreaView_);
  verticalStack_->setCustomSpacing(4, *horizontalStack_);
}

void UpsellBannerView::showIcon() {
  // The narrowest pages do without the icon, even if the model has artwork.
  const bool isHidden = !hasIcon() || ((style_ == LayoutStyle::compact || usesRows()) && isNarrowest());
  const bool showsPlus = hasIcon() && model_->artworkShowsPlus();
  iconView_->setHidden(isHidden);
  // The cut corner has to be where the plus is. That is the trailing one, so it changes sides in
  // languages written from right to left.
  iconClippingView_->setRoundedCorners(!showsPlus        ? UIRectCorner::none
                                       : isRightToLeft() ? UIRectCorner::topLeft
                                                         : UIRectCorner::topRight);
  // Hidden separately, as the plus isn't inside iconView_ and wouldn't vanish with it.
  plusGlyphView_->setHidden(isHidden || !showsPlus);
  verticalStack_->bringSubviewToFront(*plusGlyphView_);
  // A compact banner with its icon allows the title 3 lines, others 2. Large text lifts the limit,
  // since 0 means as many as needed.
  const int lines = style_ == LayoutStyle::compact && !isHidden ? 3 : 2;
  shortTitleLabel_->setNumberOfLines(isTextLarge(traitCollection()) ? 0 : lines);
}

// Taps.

void UpsellBannerView::viewTapped(UITapGestureRecognizer* tap) {
  // The tap recognizer covers the whole stack, so a touch within the visible benefit button is
  // left to the button.
  const bool isOnBusyButton =
      !benefitButton_->isHidden() && benefitButton_->pointInside(tap->location(benefitButton_.get()), nullptr);
  if (!model_ || isOnBusyButton) return;
  // Entitlements go before the channel link. With neither, the tap does nothing.
  if (const auto action = model_->entitlementsAction()) {
    Loggers::purchases().log(LogType::default_, "Performing Entitlements action on Upsell Banner click.");
    runAction(action, strong(this), *this);
  } else if (const auto link = model_->channelLinkAction()) {
    Loggers::purchases().log(LogType::default_, "Performing channel link action on Upsell Banner click.");
    runAction(link, subscriptionNameAreaView_->channelLinkButton(), *this);
  }
}

// applyModel lets the label take touches only if there is a subtitle action, so after it both the
// model and the action are set here.
void UpsellBannerView::subtitleLabelTapped() {
  Loggers::purchases().log(LogType::default_, "Performing OAuth action on Upsell Banner subtitle click.");
  runAction(model_->subtitleAction(), subtitleLabel_, *this);
}

// Surroundings.

Ref<UIView> UpsellBannerView::viewForFirstBaselineLayout() {
  // Without relative baselines, neighbours align to the banner's own edges. With them, the first
  // baseline is that of the name, or of the subtitle if the name is hidden.
  if (!usesRelativeBaseline_) return strong(this);
  if (subscriptionNameAreaView_->isHidden()) return subtitleLabel_;
  return subscriptionNameAreaView_;
}
Ref<UIView> UpsellBannerView::viewForLastBaselineLayout() {
  if (!usesRelativeBaseline_) return strong(this);
  return subtitleLabel_;
}

void UpsellBannerView::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  VisualEffectContainerView::traitCollectionDidChange(previous);
  // Text size, idiom and dark mode all enter into the arrangement, so it is worked out again.
  arrange();
}

}
