// A small translucent card that offers a subscription inside another screen. Its owner tells it how wide the screen is.
#pragma once

#include <optional>

#include "AppFamily/CorvinaUI/SizeClass.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Artwork/LegacyCellWithArtwork.h"
#include "CorvinaStoreUI/Controls/Bars/VisualEffectContainer.h"
#include "Platform/UIKit/Layout/UIStackView.h"

namespace CorvinaKit {

class UIButton;
class UIImageView;
class UITapGestureRecognizer;

namespace MercatorKit {
class UpsellBanner;
}

namespace CorvinaStoreUI {

class DynamicTypeLabel;
class RoundedCornerView;
class SubscriptionNameAreaView;
class VEVButtonContainer;

class UpsellBannerView : public VisualEffectContainerView<UIStackView>, public LegacyCellWithArtworkView {
 public:
  enum class LayoutStyle { compact, attached };  // a card of its own; a strip below an artwork
  static constexpr CGFloat minimumHeight = 77, maximumWidth = 370;  // the latter for the owner's layout

  void init(LayoutStyle style);
  LayoutStyle style() const { return style_; }
  void applyModel(const Ref<UpsellBanner>& model, const Ref<ArtworkLoader>& artworkLoader);
  const std::optional<SizeClass>& sizeClass() const { return sizeClass_; }
  void setSizeClass(std::optional<SizeClass> sizeClass);
  bool usesRelativeBaseline() const { return usesRelativeBaseline_; }  // true: its baselines are those of its texts
  void setUsesRelativeBaseline(bool uses) { usesRelativeBaseline_ = uses; }
  bool hasName() const;  // in its first line
  const Ref<VEVButtonContainer>& benefitButton() const { return benefitButton_; }
  const Ref<DynamicTypeLabel>& subtitleLabel() const { return subtitleLabel_; }

  Ref<ArtworkView> artworkView() const override { return iconImageView_; }
  CGSize preferredArtworkSize() const override;
  Ref<UIView> viewForFirstBaselineLayout() override, viewForLastBaselineLayout() override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

 private:
  using Alignment = UIStackView::Alignment;
  using Axis = UIStackView::Axis;
  void makeLabels();
  void makeButtons();
  void makeIcon();
  void showMaterial();
  void arrange();
  void arrangeInRows();
  void arrangeNarrow();
  void arrangeWide();
  void showIcon();
  void showButtons();

  bool isNarrowest() const;
  bool usesNarrowArrangement() const;
  bool usesRows() const;
  bool isTablet() const, hasIcon() const;
  void viewTapped(UITapGestureRecognizer* tap);
  void subtitleLabelTapped();

  LayoutStyle style_ = LayoutStyle::compact;
  std::optional<SizeClass> sizeClass_{};
  bool usesRelativeBaseline_ = true;
  Ref<UpsellBanner> model_{};

  Ref<UIStackView> verticalStack_{}, horizontalStack_{}, labelStack_{};
  Ref<SubscriptionNameAreaView> subscriptionNameAreaView_{};
  Ref<DynamicTypeLabel> shortTitleLabel_{}, subtitleLabel_{};
  Ref<NSLayoutConstraint> subtitleCompactWidthConstraint_{};
  Ref<VEVButtonContainer> benefitButton_{};
  Ref<UIButton> entitlementsArrow_{};
  Ref<UIView> iconView_{};
  Ref<RoundedCornerView> iconClippingView_{};
  Ref<ArtworkView> iconImageView_{};
  Ref<UIImageView> plusGlyphView_{};
};

}

}
