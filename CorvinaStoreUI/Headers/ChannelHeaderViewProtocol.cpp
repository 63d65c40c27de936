/*
 * Makes and fills the views that the forms of the channel header share, and leaves their
 * arrangement to the subclasses. Only the blur is added to the view here, so a subclass has to
 * place the others after calling init. Applying a model sets the texts and the button, then puts
 * either a logo or the channel's name into the logo view. Trait changes go through a virtual
 * method, which lets a subclass refresh its own views along with the shared ones.
 */
#include "CorvinaStoreUI/Headers/ChannelHeaderViewProtocol.h"

#include "AppFamily/CorvinaUI/Colors.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Models/Headers.h"
#include "AppFamily/MercatorKit/Models/UpsellBanner.h"
#include "CorvinaStoreUI/Artwork/ShowArtwork.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/VEVButtonContainer.h"
#include "CorvinaStoreUI/Headers/FadedBlurView.h"
#include "CorvinaStoreUI/Headers/HeaderSubtitleLabel.h"
#include "CorvinaStoreUI/Headers/HorizontalHeaderViews.h"
#include "CorvinaStoreUI/Primitives/Shadow.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Primitives/ViewHelpers.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layers/CALayer.h"

namespace CorvinaKit::CorvinaStoreUI {

void ChannelHeaderViewProtocol::init(CGSize logoSize, ArtworkAlignment logoAlignment, const FontUseCase& captionFont,
                                     const FontUseCase& benefitsFont) {
  UIView::init();
  using UseCase = IdiomSpecificFontUseCase;
  logoSize_ = logoSize;
  logoAlignment_ = logoAlignment;
  // Hands the margins of the superview on to this view, so that a subclass can align its content
  // to layoutMarginsGuide.
  setPreservesSuperviewLayoutMargins(true);
  blurView_ = make<FadedBlurView>(50.0, std::vector{UIColor::clear(), UIColor::black()}, std::vector{0.0, 164.0});
  logoView_ = make<ArtworkView>();
  logoView_->setBackgroundColor(UIColor::clear());
  logoView_->setAccessibilityElement(true);  // says the name, which is written nowhere else
  logoView_->setAccessibilityTraits(UIAccessibilityTraits::header);
  subtitleLabel_ = make<DynamicTypeLabel>(FontUseCase(UseCase::callout(), UseCase::subhead()), 1);
  const auto& shadow = Shadow::subtle();
  applyShadow(*subtitleLabel_, shadow.color, shadow.blurRadius, shadow.offset);
  separatorView_ = make<UIView>();
  // Half-transparent black or white, depending on light or dark mode.
  separatorView_->setBackgroundColor(UIColor::dynamic(UIColor::white(0, 0.5), UIColor::white(1, 0.5)));
  benefitsTextLabel_ = make<DynamicTypeLabel>(benefitsFont, 3);
  subscribeButton_ = make<VEVButtonContainer>(VEVButtonStyle{.fontUseCase = UseCase::bodyEmph()});
  // The title can contain an app's name of any length, so the font shrinks before the text is cut
  // off.
  subscribeButton_->contentButton()->titleLabel()->setAdjustsFontSizeToFitWidth(true);
  buttonCaptionLabel_ = make<HeaderSubtitleLabel>(captionFont, "channel header");
  buttonCaptionLabel_->setNumberOfLines(1);
  buttonCaptionLabel_->setTextColor(Theme::blendedSecondaryTextColor());
  buttonCaptionLabel_->setTextAlignment(NSTextAlignment::center);
  // At 1000 the labels can't be squeezed below the height of their text. The list names its
  // element type because the labels are of different classes.
  for (const auto& view : std::initializer_list<Ref<UIView>>{subtitleLabel_, benefitsTextLabel_, buttonCaptionLabel_})
    view->setContentCompressionResistancePriority(1000, UIAxis::vertical);

  addConstrainedSubviews(*this, {blurView_});
  // The blur hangs from the bottom edge at a fixed 300, whatever the header's height: in a header
  // 250 tall it reaches 50 above the top. The separator's height can be set before it has a
  // superview, since it involves no other view.
  NSLayoutConstraint::activate({blurView_->leadingAnchor().constraintEqualTo(leadingAnchor()),
                                blurView_->trailingAnchor().constraintEqualTo(trailingAnchor()),
                                blurView_->bottomAnchor().constraintEqualTo(bottomAnchor()),
                                blurView_->heightAnchor().constraintEqualToConstant(300),
                                separatorView_->heightAnchor().constraintEqualToConstant(1)});
}

void ChannelHeaderViewProtocol::apply(const Ref<ChannelHeader>& model, const Ref<ArtworkLoader>& artworkLoader) {
  const auto banner = model->banner();
  subtitleLabel_->setText(model->subtitle());
  benefitsTextLabel_->setText(banner ? banner->benefitsText() : std::nullopt);
  buttonCaptionLabel_->apply(model->buttonCaption(), banner ? banner->subtitleAction() : nullptr);
  showSubscribeButton(banner);
  // Set before the branch below, so the name is read out whether a logo or a label shows it.
  logoView_->setAccessibilityLabel(model->title());
  const auto artwork = model->primaryArtwork();
  // Artwork of a kind other than logo counts as none here, and the name is written instead.
  if (!artwork.artwork || artwork.kind != HeaderModel::PrimaryArtwork::Kind::logo) return showName(model->title());
  showAlignedArtwork(*artwork.artwork, logoSize_, logoAlignment_, ArtworkAspectRule::aspectFit, logoView_,
                     *artworkLoader, true);
}

// The label is fixed to the bottom of the logo view and merely kept from passing its top, so a
// short name stands at the bottom and a longer one grows upwards. Each call adds another label,
// which is why a view serves a single header.
void ChannelHeaderViewProtocol::showName(const std::string& name) {
  const auto label = makeHorizontalHeaderTitle();
  label->setText(name);
  if (logoAlignment_ == ArtworkAlignment::bottom) label->setTextAlignment(NSTextAlignment::center);
  addConstrainedSubviews(*logoView_, {label});
  NSLayoutConstraint::activate({label->leadingAnchor().constraintEqualTo(logoView_->leadingAnchor()),
                                label->trailingAnchor().constraintEqualTo(logoView_->trailingAnchor()),
                                label->topAnchor().constraintGreaterThanOrEqualTo(logoView_->topAnchor()),
                                label->bottomAnchor().constraintEqualTo(logoView_->bottomAnchor())});
}

// Subscriptions of another app are connected to, others are bought.
void ChannelHeaderViewProtocol::showSubscribeButton(const Ref<UpsellBanner>& banner) {
  // With an app name the title is the localized text containing that name, otherwise it is the
  // action's own title. Without a banner both action and title are empty, and the button ends up
  // hidden.
  const auto app = banner ? banner->appName() : std::nullopt;
  auto action = banner ? banner->action() : nullptr;
  const auto title = app      ? localizedFormattedString("CHANNEL_UPSELL_BUTTON_ENTITLEMENTS_CTA", *app)
                     : action ? action->title().value_or("")
                              : "";
  // An app name implies a banner, so the banner needs no check of its own. If it has no
  // entitlements action, its ordinary action stays under the localized title.
  if (app && banner->entitlementsAction()) action = banner->entitlementsAction();
  subscribeButton_->setAction(action);
  subscribeButton_->contentButton()->setTitle(title, UIControl::State::normal);
  subscribeButton_->setHidden(!action || title.empty());
}

void ChannelHeaderViewProtocol::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UIView::traitCollectionDidChange(previous);
  // Reaches the subclass's override, so its spacing is worked out again too.
  applyTraits();
}

void ChannelHeaderViewProtocol::applyTraits() {
  buttonCaptionLabel_->layer()->setCompositingFilter(suggestedTextBlendModeFilter(traitCollection()));
}

}
