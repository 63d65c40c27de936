/*
 * Shows a podcast's artwork beside its title, provider, metadata, description and buttons. All
 * views are made and arranged in init; configure adds the object graph and the play controller,
 * and both must be there before applyModel runs. applyModel keeps the model, from which
 * showDescription and showButtons then read. Follow and context buttons exist only on the Mac, so
 * their pointers are null elsewhere and the code that uses them leaves early or checks. The
 * position of the texts also differs: centred on the Mac, held at the top or bottom elsewhere,
 * depending on the upsell banner.
 */
#include "CorvinaStoreUI/Headers/HorizontalShowHeaderCollectionViewCell.h"

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/LibraryActions.h"
#include "AppFamily/MercatorKit/Actions/RequestActions.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Models/HeaderButtonItem.h"
#include "CorvinaStoreUI/Artwork/LegacyCachingArtworkView.h"
#include "CorvinaStoreUI/Cells/ShelfAttributes.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/ExpandableFollowButton.h"
#include "CorvinaStoreUI/Controls/Mac/MacSubscribeButton.h"
#include "CorvinaStoreUI/Headers/HeaderSubtitleLabel.h"
#include "CorvinaStoreUI/Headers/HorizontalHeaderViews.h"
#include "CorvinaStoreUI/Headers/ShowHeaderParts.h"
#include "CorvinaStoreUI/Headers/ShowMetadataView.h"
#include "CorvinaStoreUI/Playback/SmartPlayButtonController.h"
#include "CorvinaStoreUI/Text/Dimension.h"
#include "CorvinaStoreUI/Text/DynamicTypeButton.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "CorvinaStoreUI/Text/FadingDescriptionLabel.h"
#include "CorvinaStoreUI/Upsell/UpsellArtworkView.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layout/UIStackView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using UseCase = IdiomSpecificFontUseCase;

constexpr CGFloat widestShowDescription = 520, aboveAndBelowShowTexts = 46;
constexpr CGFloat betweenShowButtons = 10;
constexpr CGFloat benefitsReach = 50;  // by which they hang below the header

CGSize horizontalShowArtworkSize() { return isMac() ? CGSize{270, 270} : CGSize{300, 300}; }

Ref<UIImage> contextMenuSign() {
  return UIImage::systemNamed("ellipsis",
                              {.pointSize = 13, .weight = UIFontWeight::bold, .scale = UIImageSymbolScale::large});
}

}

ShelfCell HorizontalShowHeaderCollectionViewCell::shelfCell(const Presentation&, const UITraitCollection&) {
  // The estimated height is the side of the artwork plus 48: 270 + 48 = 318 on the Mac and 300 +
  // 48 = 348 elsewhere. The 50 below leave room for the benefits label, which hangs out of the
  // cell by up to benefitsReach.
  return {.layout = ShelfGrid{.cellHeight = {.absolute = isMac() ? 318.0 : 348.0},
                              .rowSpacing = {ShelfGridRowSpacing::Kind::fixed, 0},
                              .usesEstimatedHeight = true},
          .spacingBelow = Dimension{50}};
}

void HorizontalShowHeaderCollectionViewCell::init(CGRect frame) {
  UberCollectionViewCell::init(frame);
  // The negative inset extends the touch area 50 points downwards, so that the benefits label can
  // be tapped where it hangs below the cell. Both views need it, since a view that rejects a touch
  // does not pass it on to its subviews.
  for (const auto& view : {strong<UIView>(this), contentView()}) view->setHitTestInsets({0, 0, -benefitsReach, 0});
  upsellArtworkView_ = make<UpsellArtworkView>();
  upsellArtworkView_->setArtworkSize(horizontalShowArtworkSize());
  upsellArtworkView_->artworkView()->setAccessibilityIdentifier(automationIdentifier(ProductPageID::upsellArtworkView));
  makeTexts();
  makeButtons();
  // Needs the texts and buttons made above, and itself makes the stack and the constraint that
  // applySpacing changes.
  arrangeViews();
  applySpacing();
}

void HorizontalShowHeaderCollectionViewCell::makeTexts() {
  showTitle_ = makeHorizontalHeaderTitle();
  showTitle_->setAccessibilityIdentifier(automationIdentifier(ProductPageID::showTitle));
  showSubtitleButton_ = makeHorizontalHeaderLink();
  showSubtitleButton_->setAccessibilityIdentifier(automationIdentifier(ProductPageID::showProvider));

  const FontUseCase small(UseCase::subheadEmph(), UseCase::footnoteEmph());
  showMetadataView_ = make<ShowMetadataView>(true);
  showMetadataView_->setFontUseCase(small);
  showMetadataView_->setAccessibilityIdentifier(automationIdentifier(ProductPageID::showMetadataView));
  descriptionLabelContainer_ = make<FadingDescriptionLabel>();
  descriptionLabelContainer_->moreButton()->setFontUseCase(small);
  const auto description = descriptionLabelContainer_->descriptionLabel();
  description->setTextColor(isMac() ? UIColor::label() : UIColor::secondaryLabel());
  description->setAccessibilityIdentifier(automationIdentifier(ProductPageID::descriptionLabel));
}

void HorizontalShowHeaderCollectionViewCell::makeButtons() {
  primaryButton_ = makeHorizontalHeaderButton(MacButton::Symbol::play);
  primaryButton_->setAccessibilityIdentifier(automationIdentifier(ProductPageID::playPauseButton));
  secondaryButton_ = makeHorizontalHeaderButton(MacButton::Symbol::none);
  secondaryButton_->setAccessibilityIdentifier(automationIdentifier(ProductPageID::secondaryButton));
  for (const auto& button : {primaryButton_, secondaryButton_}) {
    // Long titles first shrink, down to 0.7 of their size: 17 points may become 11.9.
    button->titleLabel()->setAdjustsFontSizeToFitWidth(true);
    button->titleLabel()->setMinimumScaleFactor(0.7);
  }
  primaryButton_->setContentCompressionResistancePriority(751, UIAxis::horizontal);  // the other one gives way first
  secondaryButton_->setContentCompressionResistancePriority(750, UIAxis::horizontal);
  if (!isMac()) secondaryButton_->titleLabel()->setNumberOfLines(2);
  secondaryButton_->titleLabel()->setTextAlignment(NSTextAlignment::center);
  benefitsLabel_ = make<HeaderSubtitleLabel>(FontUseCase(UseCase::footnote(), UseCase::caption1()), "show header");
  benefitsLabel_->setTextColor(UIColor::secondaryLabel());
  benefitsLabel_->setTextAlignment(NSTextAlignment::center);
  benefitsLabel_->setAccessibilityIdentifier(automationIdentifier(ProductPageID::benefitsLabel));
  // From here on everything is for the Mac. Elsewhere subscribeButton_ and contextButton_ stay
  // null.
  if (!isMac()) return;

  // Two different classes can stand behind subscribeButton_; showFollowButton finds out by a cast
  // which one it is.
  if (isFeatureEnabled(Corvina::pausedDownloadsMac)) {
    subscribeButton_ = make<ExpandableFollowButton>(CGRect{});
  } else {
    subscribeButton_ = make<MacSubscribeButton>();
  }
  subscribeButton_->setAccessibilityIdentifier(automationIdentifier(ProductPageID::subscribeButton));
  contextButton_ = make<MacButton>(MacButton::Style::round, contextMenuSign(), MacButton::Fill::lightKeyColor);
  contextButton_->setAccessibilityIdentifier(automationIdentifier(ProductPageID::contextButton));
  contextButton_->setAccessibilityLabel(localizedString("AX_CONTEXT_MENU_BUTTON_LABEL"));
  // At 1000 these two are never squeezed, so a lack of width falls on the play button and the
  // second button, whose priorities are lower.
  for (const auto& button : {subscribeButton_, Ref<UIView>(contextButton_)})
    button->setContentCompressionResistancePriority(1000, UIAxis::horizontal);
}

void HorizontalShowHeaderCollectionViewCell::arrangeViews() {
  using Axis = UIStackView::Axis;
  using Alignment = UIStackView::Alignment;
  verticalStack_ = make<UIStackView>(Axis::vertical, Alignment::leading);
  verticalStack_->setBaselineRelativeArrangement(true);
  addArrangedSubviews(*verticalStack_,
                      {showTitle_, showSubtitleButton_, showMetadataView_, descriptionLabelContainer_});
  // A plain view around the stack, so that the texts can be moved within the height that the
  // artwork dictates. Placed directly in the parent stack, they would be stretched to fill it.
  const auto texts = make<UIView>();
  addConstrainedSubviews(*texts, {verticalStack_});

  offerButtons_ = make<UIStackView>(Axis::horizontal, Alignment::leading, betweenShowButtons);
  addArrangedSubviews(*offerButtons_, {primaryButton_, secondaryButton_});
  buttonStackView_ = make<UIStackView>(Axis::horizontal, Alignment::top, betweenShowButtons);
  // The empty view takes up the spare width, which keeps the offers at the leading edge and the
  // follow and context buttons at the trailing one.
  addArrangedSubviews(*buttonStackView_, {offerButtons_, make<UIView>()});
  if (isMac()) addArrangedSubviews(*buttonStackView_, {subscribeButton_, contextButton_});
  parentVerticalStack_ = make<UIStackView>(Axis::vertical);
  parentVerticalStack_->setLayoutMarginsRelativeArrangement(true);
  parentVerticalStack_->setLayoutMargins({});
  addArrangedSubviews(*parentVerticalStack_, {texts, buttonStackView_});

  const auto row = make<UIStackView>(Axis::horizontal, Alignment::top, 40);
  addArrangedSubviews(*row, {upsellArtworkView_, parentVerticalStack_});
  const auto content = contentView();
  content->setLayoutMargins({8, 0, 0, 0});
  // The benefits label is added to the content and not to a stack, so it adds nothing to the
  // height of the header and can hang below it.
  addConstrainedSubviews(*content, {row, benefitsLabel_});

  const auto guide = content->layoutMarginsGuide();
  // This constraint and the next are alternatives that are not activated here: showDescription
  // turns on one of them outside the Mac. At 750 they yield to the required limits below, so texts
  // too long for the distance of 46 may use up that space.
  showTitleTopConstraint_ =
      showTitle_->firstBaselineAnchor().constraintEqualTo(texts->topAnchor(), aboveAndBelowShowTexts);
  descriptionBottomConstraint_ =
      verticalStack_->bottomAnchor().constraintEqualTo(texts->bottomAnchor(), -aboveAndBelowShowTexts);
  for (const auto& constraint : {showTitleTopConstraint_, descriptionBottomConstraint_}) constraint->setPriority(750);
  // Made without a distance, which applySpacing sets according to the traits.
  benefitsConstraint_ = benefitsLabel_->firstBaselineAnchor().constraintEqualTo(secondaryButton_->bottomAnchor());
  // The artwork wants its full width at 999 but may take only 0.4 of the row: on the Mac, a row of
  // 800 leaves it its 270, while one of 600 cuts it to 240. The column beside it is at least as
  // high as the artwork. The benefits label is centred under the second button at 750, but its
  // required edges keep it within the column, so a long text moves off centre rather than sticking
  // out.
  NSLayoutConstraint::activate(
      {benefitsConstraint_, row->leadingAnchor().constraintEqualTo(guide->leadingAnchor()),
       row->trailingAnchor().constraintEqualTo(guide->trailingAnchor()),
       row->topAnchor().constraintEqualTo(guide->topAnchor()),
       withPriority(row->bottomAnchor().constraintEqualTo(guide->bottomAnchor()), highestBreakable),
       withPriority(upsellArtworkView_->widthAnchor().constraintEqualToConstant(horizontalShowArtworkSize().width),
                    999),
       upsellArtworkView_->widthAnchor().constraintLessThanOrEqualTo(row->widthAnchor(), widestHorizontalHeaderArtwork),
       parentVerticalStack_->heightAnchor().constraintGreaterThanOrEqualTo(upsellArtworkView_->heightAnchor()),
       verticalStack_->leadingAnchor().constraintEqualTo(texts->leadingAnchor()),
       verticalStack_->trailingAnchor().constraintEqualTo(texts->trailingAnchor()),
       verticalStack_->topAnchor().constraintGreaterThanOrEqualTo(texts->topAnchor()),
       verticalStack_->bottomAnchor().constraintLessThanOrEqualTo(texts->bottomAnchor(), -10),
       descriptionLabelContainer_->widthAnchor().constraintLessThanOrEqualToConstant(widestShowDescription),
       benefitsLabel_->leadingAnchor().constraintGreaterThanOrEqualTo(parentVerticalStack_->leadingAnchor()),
       benefitsLabel_->trailingAnchor().constraintLessThanOrEqualTo(parentVerticalStack_->trailingAnchor()),
       withPriority(benefitsLabel_->centerXAnchor().constraintEqualTo(secondaryButton_->centerXAnchor()), 750)});
  // On the Mac the texts stand in the middle instead, as neither of the two alternatives is used
  // there.
  if (isMac())
    withPriority(verticalStack_->centerYAnchor().constraintEqualTo(texts->centerYAnchor()), 750)->setActive(true);
}

void HorizontalShowHeaderCollectionViewCell::applySpacing() {  // from baseline to baseline
  const auto traits = traitCollection();
  // One line height of the title from its last baseline to the link, so that the link looks like
  // its next line.
  verticalStack_->setCustomSpacing(showTitle_->fontUseCase()->font(traits)->lineHeight(), *showTitle_);
  verticalStack_->setCustomSpacing(Dimension{{23, 26}}.value(traits), *showSubtitleButton_);
  verticalStack_->setCustomSpacing(Dimension{{36, 50}}.value(traits), *showMetadataView_);
  benefitsConstraint_->setConstant(Dimension{{14, 18}}.value(traits));
}

void HorizontalShowHeaderCollectionViewCell::traitCollectionDidChange(
    const std::optional<UITraitCollection>& previous) {
  UberCollectionViewCell::traitCollectionDidChange(previous);
  // Traits can change while init is still running, before the stacks exist.
  if (verticalStack_) applySpacing();
}

// In a narrow window of the Mac, the second button stands below the first.
UICollectionViewLayoutAttributes HorizontalShowHeaderCollectionViewCell::preferredLayoutAttributesFitting(
    const UICollectionViewLayoutAttributes& attributes) {
  if (isMac()) {
    // Brings the width of the button stack up to date before it is compared.
    layoutIfNeeded();
    CGFloat needed = 0;
    // Each visible button is counted with one gap, which fits the row: the empty view in its
    // middle has a gap on either side, so four buttons have four gaps. Widths of 120, 160, 90 and
    // 30 need 400 + 40 = 440. In a stack 450 wide the offers stay side by side; at 430 they go one
    // below the other.
    for (const auto& button :
         {Ref<UIView>(primaryButton_), Ref<UIView>(secondaryButton_), subscribeButton_, Ref<UIView>(contextButton_)})
      if (!button->isHidden()) needed += button->intrinsicContentSize().width + betweenShowButtons;
    const bool hasRoom = needed <= buttonStackView_->bounds().width();
    offerButtons_->setAxis(hasRoom ? UIStackView::Axis::horizontal : UIStackView::Axis::vertical);
  }
  return UberCollectionViewCell::preferredLayoutAttributesFitting(attributes);
}

void HorizontalShowHeaderCollectionViewCell::configure(const Presentation&, const Ref<BaseObjectGraph>& objectGraph) {
  graph_ = objectGraph;
  // The controller is bound to the button and made once, so a reused cell goes on using it, while
  // graph_ is replaced at each call.
  if (!primaryButtonController_)
    primaryButtonController_ = make<SmartPlayButtonController>(primaryButton_, SmartPlayContext::showPage,
                                                               SmartPlayPlatformContext::iOS, objectGraph);
}

void HorizontalShowHeaderCollectionViewCell::applyShelfAttributes(const ShelfAttributes& shelfAttributes) {
  upsellArtworkView_->setSizeClass(shelfAttributes.sizeClass);
}

void HorizontalShowHeaderCollectionViewCell::applyModel(const Ref<ShowHeader>& model) {
  // Kept first, because showDescription and showButtons take no argument and read it from here.
  model_ = model;
  upsellArtworkView_->apply(artworkBesideTexts(*model), model->upsellBanner(), model->entitlementBadge() == true,
                            graph_->inject<ArtworkLoader>());
  showTitle_->setText(model->title());
  setLink(*showSubtitleButton_, model->providerTitle(), model->providerAction());
  showMetadata(*model, *graph_, *showMetadataView_);
  showDescription();
  showButtons();
}

bool HorizontalShowHeaderCollectionViewCell::hasButton(const HeaderButtonItem& item) const {
  // The check for null comes first, as both buttons are missing outside the Mac. A button hidden
  // by the last showButtons does not count either.
  const auto shows = [](const auto& button) { return button && !button->isHidden(); };
  return (std::holds_alternative<HeaderButtonItem::Follow>(item.type) && shows(subscribeButton_)) ||
         (std::holds_alternative<HeaderButtonItem::ContextMenu>(item.type) && shows(contextButton_));
}

void HorizontalShowHeaderCollectionViewCell::showDescription() {
  const bool hasBanner = model_->upsellBanner() != nullptr;
  // Only the Mac with a banner gets five lines; the other cases get three.
  descriptionLabelContainer_->descriptionLabel()->setNumberOfLines(hasBanner && isMac() ? 5 : 3);
  // The qualified name is needed: inside this class, the plain name would find the method itself
  // and not the function of the same name.
  CorvinaStoreUI::showDescription(*model_, isMac() ? UIFontTextStyle::title3 : UIFontTextStyle::subheadline,
                                  *descriptionLabelContainer_);
  parentVerticalStack_->setLayoutMargins({0, 0, !hasBanner ? 0.0 : isMac() ? 10.0 : 5.0, 0});
  // Outside the Mac, a banner holds the end of the texts 46 above the bottom of their area;
  // without one, the title's first baseline lies 46 below the top. The old constraint is switched
  // off before the new one is switched on, so that the two never pull at the texts together. Cells
  // are reused, so both directions have to be handled each time.
  if (isMac()) return;
  (hasBanner ? showTitleTopConstraint_ : descriptionBottomConstraint_)->setActive(false);
  (hasBanner ? descriptionBottomConstraint_ : showTitleTopConstraint_)->setActive(true);
}

void HorizontalShowHeaderCollectionViewCell::showButtons() {
  primaryButtonController_->apply(*model_);
  // A button without an action is hidden, and preferredLayoutAttributesFitting then leaves it out
  // of its sum.
  primaryButton_->setHidden(!model_->primaryButtonAction());
  showSecondaryAction(*model_, *secondaryButton_);
  secondaryButton_->setHidden(!model_->secondaryButtonAction());
  // The cast gives null for any other kind of action, and the label then shows its text without
  // being a link.
  benefitsLabel_->apply(model_->secondaryButtonSubtitle(), as<OAuthAction>(model_->subtitleAction()));
  if (!isMac()) return;
  // showFollowButton also sets the button up for the model; its result only says whether there is
  // something to follow.
  subscribeButton_->setHidden(!showFollowButton());
  setAction(*contextButton_, model_->contextAction(), false);
  contextButton_->setHidden(!model_->contextAction());
}

bool HorizontalShowHeaderCollectionViewCell::showFollowButton() {
  if (const auto button = as<ExpandableFollowButton>(subscribeButton_)) {
    const auto action = model_->followAction();
    // Without an action the presenter is cleared, so that a reused cell does not keep that of the
    // previous show.
    button->setPresenter(action ? make<FollowButtonPresenter>(action->podcastOffer(), false, graph_) : nullptr);
    // With an action, the button can still ask to be hidden through its own state, which is read
    // after the new presenter is in place.
    return action && button->followState().kind != FollowButtonState::Kind::hidden;
  }
  const auto properties = model_->offerDisplayProperties();
  const auto action = model_->legacyFollowAction();
  // The older button needs both a podcast offer and an action; if either is missing, it is left as
  // it was and the caller hides it.
  if (!properties || properties->kind != OfferDisplayProperties::Kind::podcast || !action) return false;
  // This presenter serves only to supply the menu and is not handed to the button itself.
  const auto followed = make<FollowButtonPresenter>(properties->showOffer, false, graph_);
  as<MacSubscribeButton>(subscribeButton_)
      ->configure(*properties, action, followed->menu({}, PresentationSource(subscribeButton_)));
  return true;
}

}
