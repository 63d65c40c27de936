/*
 * Declares the one-column channel header, which adds a tagline, an upsell banner and an
 * entitlement badge to the views it inherits.
 */
#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Headers/ChannelHeaderViewProtocol.h"

namespace CorvinaKit {

class UIStackView;

namespace CorvinaStoreUI {

class EntitlementBadgeView;
class UpsellBannerView;

// One column: the logo, what the channel says of itself, and its offer.
class ChannelHeaderView : public ChannelHeaderViewProtocol {
 public:
  void init();
  void apply(const Ref<ChannelHeader>& model, const Ref<ArtworkLoader>& artworkLoader) override;
  void update(const std::optional<SizeClass>& sizeClass) override;

 protected:
  void applyTraits() override;

 private:
  void arrangeViews();
  void showOffer(const ChannelHeader& of, const Ref<ArtworkLoader>& artworkLoader);

  Ref<UIStackView> verticalStack_{};
  // Holds the channel's tagline; the name is in the logo view.
  Ref<DynamicTypeLabel> titleLabel_{};
  Ref<UpsellBannerView> upsellBanner_{};
  Ref<EntitlementBadgeView> entitlementBadge_{};
  // Its constant is the room left under the column, set by showOffer.
  Ref<NSLayoutConstraint> bottomConstraint_{};
};

}

}
