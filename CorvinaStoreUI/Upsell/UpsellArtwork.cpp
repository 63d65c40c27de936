/*
 * Builds the picture area of an offer page and colours it to match. init makes the bar and the
 * covers, then calls buildArtwork, where a subclass adds a background and perhaps a logo through
 * the add methods; showColor relies on a background view being there. Once layout has given these
 * views a size, applyArtwork loads the pictures and hands a colour to showColor, which sets up the
 * bar, the scrim and the fill. layoutSubviews takes out what has become too low by its alpha,
 * independently of the hidden state that showColor sets.
 */
#include "CorvinaStoreUI/Upsell/UpsellArtwork.h"

#include <utility>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Colors.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Models/UpsellInformation.h"
#include "CorvinaStoreUI/Artwork/ArtworkView.h"
#include "CorvinaStoreUI/Artwork/ShowArtwork.h"
#include "CorvinaStoreUI/Controls/GradientView.h"
#include "CorvinaStoreUI/Upsell/UpsellShowGridView.h"
#include "CorvinaStoreUI/Upsell/UpsellTitleBar.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layout/UILayoutGuide.h"

namespace CorvinaKit::CorvinaStoreUI {

void UpsellArtwork::init(Ref<UpsellInformation> upsellInformation, Ref<ArtworkLoader> artworkLoader,
                         SizeClass sizeClass) {
  upsellInformation_ = std::move(upsellInformation);
  artworkLoader_ = std::move(artworkLoader);
  sizeClass_ = sizeClass;
  UIView::init();
  // A background may be wider than this view, see addFillingBackground; what hangs over is cut off
  // here.
  setClipsToBounds(true);
  setPreservesSuperviewLayoutMargins(true);
  titleBar_ = make<UpsellTitleBar>();
  titleBar_->setContentCompressionResistancePriority(1000, UIAxis::vertical);
  upsellShowGridView_ = make<UpsellShowGridView>(*upsellInformation_, artworkLoader_, sizeClass);
  addConstrainedSubviews(*this, {titleBar_, upsellShowGridView_});
  const auto visible = safeAreaLayoutGuide();
  // The covers are tied to the bottom edge and grow upwards. This keeps their top from rising over
  // the bar, with a priority of its own.
  const auto belowBar = upsellShowGridView_->topAnchor().constraintGreaterThanOrEqualTo(titleBar_->bottomAnchor());
  NSLayoutConstraint::activate({titleBar_->topAnchor().constraintEqualTo(visible->topAnchor()),
                                titleBar_->leadingAnchor().constraintEqualTo(visible->leadingAnchor()),
                                titleBar_->trailingAnchor().constraintEqualTo(visible->trailingAnchor()),
                                upsellShowGridView_->leadingAnchor().constraintEqualTo(leadingAnchor()),
                                upsellShowGridView_->trailingAnchor().constraintEqualTo(trailingAnchor()),
                                withPriority(belowBar, upsellBarHeight),
                                upsellShowGridView_->bottomAnchor().constraintEqualTo(bottomAnchor())});
  // Comes last because addLogo ties the logo to titleBar_ and upsellShowGridView_, and a subclass
  // may read upsellInformation() and sizeClass().
  buildArtwork();
}

// Index 0 puts the picture behind the bar and the covers. No constraints are set, so a subclass
// that calls this directly has to place the view itself.
void UpsellArtwork::addBackground(Ref<ArtworkView> artwork) {
  backgroundArtworkView_ = std::move(artwork);
  backgroundArtworkView_->setTranslatesAutoresizingMaskIntoConstraints(false);
  insertSubviewAt(backgroundArtworkView_, 0);
}

void UpsellArtwork::addFillingBackground(Ref<ArtworkView> artwork, CGFloat relativeWidth) {
  addBackground(std::move(artwork));
  scrim_ = make<GradientView>();
  scrim_->setTranslatesAutoresizingMaskIntoConstraints(false);
  scrim_->setGradient(Gradient{.colors = {UIColor::white(0, 0.32), UIColor::white(0, 0)}});
  insertSubviewAbove(scrim_, *backgroundArtworkView_);
  const auto& background = backgroundArtworkView_;
  // relativeWidth multiplies the width of this view: at 1.5, a view 400 points wide gets a picture
  // of 600, centred, with 100 points cut off on either side.
  NSLayoutConstraint::activate({background->topAnchor().constraintEqualTo(topAnchor()),
                                background->bottomAnchor().constraintEqualTo(bottomAnchor()),
                                background->centerXAnchor().constraintEqualTo(centerXAnchor()),
                                background->widthAnchor().constraintEqualTo(widthAnchor(), relativeWidth),
                                scrim_->topAnchor().constraintEqualTo(topAnchor()),
                                scrim_->leadingAnchor().constraintEqualTo(leadingAnchor()),
                                scrim_->trailingAnchor().constraintEqualTo(trailingAnchor()),
                                scrim_->heightAnchor().constraintEqualToConstant(100)});
}

void UpsellArtwork::addLogo() {
  // An invisible guide spans the gap between the bar and the covers, so that the logo can be
  // centred in it and measured against it.
  const auto room = make<UILayoutGuide>();
  addLayoutGuide(room);
  logoArtworkView_ = make<ArtworkView>();
  logoArtworkView_->setBackgroundColor(UIColor::clear());
  logoArtworkView_->setTranslatesAutoresizingMaskIntoConstraints(false);
  insertSubviewBelow(logoArtworkView_, *titleBar_);
  const auto& logo = logoArtworkView_;
  constexpr CGFloat height = 70;
  const auto width = Platform::preferred(280.0, 240.0);
  // Two priorities, one apart, settle the height: 70 points where they fit, otherwise what the
  // room has. With 40 points left, this limit beats the wish for 70, and at a ratio of 280 to 70
  // the logo becomes 160 wide.
  const auto fits = logo->heightAnchor().constraintLessThanOrEqualTo(room->heightAnchor());
  NSLayoutConstraint::activate(
      {room->topAnchor().constraintEqualTo(titleBar_->bottomAnchor()),
       room->bottomAnchor().constraintEqualTo(upsellShowGridView_->topAnchor()),
       logo->centerXAnchor().constraintEqualTo(centerXAnchor()),
       logo->centerYAnchor().constraintEqualTo(room->centerYAnchor()),
       logo->widthAnchor().constraintEqualTo(logo->heightAnchor(), width / height),
       withPriority(fits, upsellPictureHeight),
       withPriority(logo->heightAnchor().constraintEqualToConstant(height), upsellPictureHeight - 1)});
}

// Changes a copy, so the model keeps its own crop and size. Artwork that isn't editorial is
// returned as it came, and none stays none.
std::optional<ArtworkModel> UpsellArtwork::backgroundArtwork() const {
  auto artwork = upsellInformation_->backgroundArtwork();
  if (!artwork || !upsellInformation_->backgroundArtworkIsFromEditorial()) return artwork;
  const auto become = [&](const ArtworkCrop& crop, CGSize size) {
    artwork->crop = crop;
    artwork->width = size.width;
    artwork->height = size.height;
  };
  // Asked before the size class, so that a Mac with a wide window still gets the Mac crop.
  if (isMac(traitCollection())) {
    become(ArtworkCrop::upsellMac, {1280, 1000});
  } else if (sizeClass_.isWideHorizontal()) {
    become(ArtworkCrop::upsellWide, {2048, 1364});
  } else {
    become(ArtworkCrop::upsellTall, {540, 622});
  }
  return artwork;
}

// In low windows little may be left of a picture.
void UpsellArtwork::layoutSubviews() {
  UIView::layoutSubviews();
  // A picture 15 points high gets alpha 0, one of 16 gets 1. This is decided anew at each layout,
  // so a picture comes back when the window grows. The logo may be null and is then skipped.
  constexpr CGFloat smallest = 16;
  for (const auto& picture :
       std::initializer_list<Ref<UIView>>{backgroundArtworkView_, logoArtworkView_, upsellShowGridView_})
    if (picture) picture->setAlpha(picture->bounds().height() < smallest ? 0 : 1);
}

// Call it after layout: the bounds read here decide the size of the pictures, and before the first
// layout they say nothing useful.
void UpsellArtwork::applyArtwork(bool isFormSheet) {
  if (const auto artwork = backgroundArtwork())
    showAlignedArtwork(*artwork, backgroundArtworkView_->bounds().size, ArtworkAlignment::top,
                       ArtworkAspectRule::aspectFill, backgroundArtworkView_, *artworkLoader_);
  if (const auto& logo = upsellInformation_->logoArtwork(); logo && logoArtworkView_)
    showAlignedArtwork(*logo, logoArtworkView_->bounds().size, ArtworkAlignment::bottomLeading,
                       ArtworkAspectRule::aspectFit, logoArtworkView_, *artworkLoader_);
  // The offer's own colour goes first, then that of its picture. It may still be null after both.
  auto color = upsellInformation_->backgroundColor();
  if (!color && upsellInformation_->backgroundArtwork())
    color = upsellInformation_->backgroundArtwork()->backgroundColor;
  showColor(color);
  const bool hasThinBar = isFormSheet || isMac(traitCollection()) || isLow(traitCollection());
  titleBar_->setStyle(hasThinBar ? UpsellTitleBar::Style::wide : UpsellTitleBar::Style::compact);
}

// The cross is white on what is dark, and grey on what is light. Without colour and picture it lies on the page.
void UpsellArtwork::showColor(const Ref<UIColor>& color) {
  const bool isOnPage = !color && !upsellInformation_->backgroundArtwork();
  backgroundArtworkView_->setHidden(!upsellInformation_->backgroundArtwork());
  if (scrim_) scrim_->setHidden(isOnPage);
  // On wide pages the scrim doesn't count, and the colour alone decides whether the bar's content
  // is light.
  const bool isOnScrim = scrim_ && !isOnPage && !sizeClass_.isWideHorizontal();
  titleBar_->setLightContent(isOnScrim || (color && isDark(color)));
  // A given colour stays the same in dark mode, so the bar is kept from changing with it; without
  // one it follows the page again.
  titleBar_->setOverrideUserInterfaceStyle(color ? UIUserInterfaceStyle::light : UIUserInterfaceStyle::unspecified);
  // The bounds keep the fill away from pure black and pure white. The bar's content was chosen
  // above from the colour as given. Null removes an earlier fill.
  const auto background = color ? clampedBrightness(color, 0.13, 0.95) : nullptr;
  backgroundArtworkView_->setBackgroundColor(background);
  setBackgroundColor(background);
}

}
