// The top line of an offer's banner: whose subscription it is, as a wordmark or a text, and a link to the channel.
#pragma once

#include <optional>

#include "AppFamily/Names.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

namespace CorvinaUI {
struct ArtworkModel;
}
namespace MercatorKit {
class ArtworkLoader;
class UpsellBanner;
}

namespace CorvinaStoreUI {

class ArtworkView;
class ChevronButton;
class DynamicTypeLabel;

void dimOnMaterial(UIView& view);  // secondary texts and links of banners shine through their material

class SubscriptionNameAreaView : public UIView {
 public:
  using UIView::init;
  void init(CGRect frame) override;
  void applyModel(const Ref<UpsellBanner>& model, const Ref<ArtworkLoader>& artworkLoader);
  const Ref<DynamicTypeLabel>& titleLabel() const { return titleLabel_; }
  const Ref<ArtworkView>& wordmarkArtworkView() const { return wordmarkArtworkView_; }
  const Ref<ChevronButton>& channelLinkButton() const { return channelLinkButton_; }

  Ref<UIView> viewForFirstBaselineLayout() override { return nameView(); }
  Ref<UIView> viewForLastBaselineLayout() override { return nameView(); }
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

 private:
  void showLink();
  Ref<UIView> nameView() const;

  Ref<UpsellBanner> model_{};
  Ref<ArtworkView> wordmarkArtworkView_{};
  Ref<DynamicTypeLabel> titleLabel_{};
  Ref<ChevronButton> channelLinkButton_{};
};

}

}
