/*
 * Shows a square picture with a chin under it that is only as high as its content. init builds two
 * siblings, a shadow behind and a clipped, bordered tile in front, and keeps the banner and the
 * badge ready outside the view tree. apply loads the picture, colours the tile and lets fillChin
 * put the badge, the banner or nothing into the chin. artworkSize_ is shared by the loading and
 * the corners, so setArtworkSize belongs before apply.
 */
#include "CorvinaStoreUI/Upsell/UpsellArtworkView.h"

#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Services/LibraryServices.h"
#include "CorvinaStoreUI/Artwork/LegacyCachingArtworkView.h"
#include "CorvinaStoreUI/Artwork/ShowArtwork.h"
#include "CorvinaStoreUI/Primitives/AppServices.h"
#include "CorvinaStoreUI/Primitives/Geometry.h"
#include "CorvinaStoreUI/Primitives/ShadowView.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Upsell/EntitlementBadgeView.h"
#include "CorvinaStoreUI/Upsell/UpsellBannerView.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {

void UpsellArtworkView::init(CGRect frame) {
  UIView::init(frame);
  const auto library = AppServices::shared()->libraryDataProvider;
  artworkView_ = make<LegacyCachingArtworkView>(library, library);
  bannerView_ = make<UpsellBannerView>(UpsellBannerView::LayoutStyle::attached);
  entitlementBadgeView_ = make<EntitlementBadgeView>();
  shadowView_ = make<ShadowView>();
  // The shadow has a view of its own because background_ clips to its bounds and would cut it off.
  shadowView_->setShadow(Shadow{UIColor::white(0, 0.15), 12, {0, 10}});
  addFillingSubview(*this, shadowView_);

  background_ = make<RoundedCornerView>();
  background_->setClipsToBounds(true);
  background_->setBorderColor(ArtworkView::artworkBorderColor());
  constrainFullSizeSubview(*this, background_);
  chinBackground_ = make<UIView>();
  addConstrainedSubviews(*background_, {artworkView_, chinBackground_});
  NSLayoutConstraint::activate({artworkView_->topAnchor().constraintEqualTo(background_->topAnchor()),
                                artworkView_->leadingAnchor().constraintEqualTo(background_->leadingAnchor()),
                                artworkView_->trailingAnchor().constraintEqualTo(background_->trailingAnchor()),
                                artworkView_->heightAnchor().constraintEqualTo(artworkView_->widthAnchor()),
                                chinBackground_->topAnchor().constraintEqualTo(artworkView_->bottomAnchor()),
                                chinBackground_->leadingAnchor().constraintEqualTo(background_->leadingAnchor()),
                                chinBackground_->trailingAnchor().constraintEqualTo(background_->trailingAnchor()),
                                chinBackground_->bottomAnchor().constraintEqualTo(background_->bottomAnchor()),
                                withPriority(chinBackground_->heightAnchor().constraintEqualToConstant(0), 250)});
  // Needs background_ and shadowView_, so it can't run earlier.
  applyAppearance();
}

// Corners change at once, but a picture already loaded isn't fetched again until the next apply.
void UpsellArtworkView::setArtworkSize(CGSize size) {
  artworkSize_ = size;
  applyAppearance();
}

// An empty value changes nothing, because the banner ignores it.
void UpsellArtworkView::setSizeClass(std::optional<SizeClass> sizeClass) { bannerView_->setSizeClass(sizeClass); }

void UpsellArtworkView::applyAppearance() {
  // Tile and shadow share one radius, or the shadow would show a different outline at the corners.
  const auto radius = iconCornerRadius(ArtworkStyle::roundedRect, artworkSize_);
  background_->setCornerRadius(radius, CornerStyle::continuous);
  // Half a point is rounded up to whole pixels: 0.5 at double scale, two thirds at triple scale, 1
  // at single scale. That is why a change of traits has to come back here.
  background_->setBorderWidth(roundedToScaleOf(0.5, traitCollection(), FloatingPointRoundingRule::up));
  shadowView_->setCornerRadius(radius, CornerStyle::continuous);
}

void UpsellArtworkView::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UIView::traitCollectionDidChange(previous);
  applyAppearance();
}

void UpsellArtworkView::apply(const HeaderModel::PrimaryArtwork& primaryArtwork, const Ref<UpsellBanner>& upsellBanner,
                              bool entitlementBadge, const Ref<ArtworkLoader>& artworkLoader) {
  showPrimaryArtwork(primaryArtwork, artworkSize_, std::nullopt, artworkView_, artworkLoader);  // the tile has corners
  const auto color = primaryArtwork.artwork ? primaryArtwork.artwork->backgroundColor : nullptr;
  background_->setBackgroundColor(color ? color : Theme::secondaryBackgroundColor());  // beside one that isn't square
  // Without a colour the chin is clear, and the tile's secondary background shows through.
  chinBackground_->setBackgroundColor(color);
  // The badge wins even if there is an offer; the banner then keeps its former model, unseen.
  if (entitlementBadge) return fillChin(entitlementBadgeView_);
  if (!upsellBanner || !artworkLoader) return fillChin(nullptr);
  // The banner needs both a model and a loader, which the line above has made sure of. It is
  // filled before it enters the chin.
  bannerView_->applyModel(upsellBanner, artworkLoader);
  fillChin(bannerView_);
}

// Takes the old content out and stretches the new one over the chin. The same view again is left
// alone, which avoids a second set of constraints. With null, nothing holds the chin open and its
// weak height of 0 takes effect.
void UpsellArtworkView::fillChin(const Ref<UIView>& content) {
  const auto old = std::exchange(chinContent_, content);
  if (old == content) return;
  if (old) old->removeFromSuperview();
  if (content) constrainFullSizeSubview(*chinBackground_, content);
}

}
