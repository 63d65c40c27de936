// A show's artwork with a chin below it, which holds the offer of a subscription or says that there is one.
#pragma once

#include <optional>

#include "AppFamily/CorvinaUI/SizeClass.h"
#include "AppFamily/MercatorKit/Models/Headers.h"
#include "AppFamily/Names.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

namespace MercatorKit {
class ArtworkLoader;
}

namespace CorvinaStoreUI {

class EntitlementBadgeView;
class LegacyCachingArtworkView;
class RoundedCornerView;
class ShadowView;
class UpsellBannerView;

class UpsellArtworkView : public UIView {
 public:
  using UIView::init;
  void init(CGRect frame) override;
  const Ref<LegacyCachingArtworkView>& artworkView() const { return artworkView_; }
  const Ref<UpsellBannerView>& bannerView() const { return bannerView_; }
  // The size in which artwork is fetched; the corners depend on it, too.
  CGSize artworkSize() const { return artworkSize_; }
  void setArtworkSize(CGSize size);
  void setSizeClass(std::optional<SizeClass> sizeClass);  // of the page

  // The badge takes the place of the offer. Without a loader nothing is fetched, and there is no offer.
  void apply(const HeaderModel::PrimaryArtwork& primaryArtwork, const Ref<UpsellBanner>& upsellBanner,
             bool entitlementBadge, const Ref<ArtworkLoader>& artworkLoader);
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

 private:
  void applyAppearance();
  void fillChin(const Ref<UIView>& content);

  CGSize artworkSize_{};
  Ref<ShadowView> shadowView_{};
  Ref<RoundedCornerView> background_{};
  Ref<LegacyCachingArtworkView> artworkView_{};
  Ref<UIView> chinBackground_{}, chinContent_{};
  Ref<UpsellBannerView> bannerView_{};
  Ref<EntitlementBadgeView> entitlementBadgeView_{};
};

}

}
