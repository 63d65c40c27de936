#pragma once

#include <optional>
#include <vector>

#include "AppFamily/MercatorKit/Models/Headers.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Headers/LowPageHeader.h"
#include "CorvinaStoreUI/Primitives/AutomationIdentifiers.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

class UIStackView;

namespace KestrelEngine {
class BaseObjectGraph;
}
namespace MercatorKit {
class ArtworkLoader;
}

namespace CorvinaStoreUI {

class DynamicTypeLabel;
class EntitlementBadgeView;
class FadedBlurView;
class FadingDescriptionLabel;
class HeaderSubtitleLabel;
class LegacyCachingArtworkView;
class LegacyPrimaryButtonView;
class ShowMetadataView;
class SmartPlayButtonController;
class UpsellBannerView;
class VEVButtonContainer;

// What stands in the narrow header of a show, in one column. If the background shows the show's logo, artwork and title
// make room for it.
class ShowHeaderView : public UIView, public AutomationSupportProductPageProvider {
 public:
  using UIView::init;
  void init(CGRect frame) override;
  const Ref<UpsellBannerView>& upsellBanner() const { return upsellBanner_; }
  void apply(const Ref<ShowHeader>& model, const Ref<ArtworkLoader>& artworkLoader,
             const Ref<BaseObjectGraph>& objectGraph);
  void setLowPageHeight(CGFloat height);  // 0: on any other page
  void layoutSubviews() override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

 private:
  void makeViews();
  void arrangeViews();
  void showArtwork(const Ref<ArtworkLoader>& artworkLoader);
  void showProvider(const Ref<ArtworkLoader>& artworkLoader);
  void showButtons(const Ref<BaseObjectGraph>& objectGraph);
  void showUpsellBanner(const Ref<ArtworkLoader>& artworkLoader);
  void showEntitlementBadge();
  void blendTexts();
  void applySpacing();
  void fitLowPage();

  struct Row {
    Ref<UIView> view{};
    CGFloat spaceBelow = 0;  // from baseline to baseline, where there are texts
  };
  std::vector<Row> rows() const;  // all that stands in the column, from above

  Ref<ShowHeader> currentModel_{};
  Ref<FadedBlurView> blurView_{};
  Ref<UIStackView> centralStackView_{};
  Ref<LegacyCachingArtworkView> artworkView_{};
  Ref<UIView> spacer_{};  // in place of the artwork while that of the background shows
  Ref<DynamicTypeLabel> titleLabel_{};
  Ref<LegacyPrimaryButtonView> providerButtonView_{};
  Ref<VEVButtonContainer> primaryButton_{}, secondaryButton_{};
  Ref<SmartPlayButtonController> primaryButtonController_{};
  Ref<HeaderSubtitleLabel> secondaryButtonSubtitleLabel_{};
  Ref<FadingDescriptionLabel> descriptionLabelContainer_{};
  Ref<ShowMetadataView> metadataView_{};
  Ref<UpsellBannerView> upsellBanner_{};
  Ref<EntitlementBadgeView> entitlementBadge_{};
  Ref<NSLayoutConstraint> logoConstraint_{}, bottomConstraint_{}, badgeConstraint_{};
  std::vector<Ref<NSLayoutConstraint>> buttonHeights_{};
  LowPageHeader lowPage_{};
  CGFloat lowPageHeight_ = 0;
};

}

}
