#pragma once

#include <optional>
#include <string>

#include "AppFamily/CorvinaUI/SizeClass.h"
#include "AppFamily/Names.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

namespace MercatorKit {
class ArtworkLoader;
class ChannelHeader;
class UpsellBanner;
}

namespace CorvinaStoreUI {

class ArtworkView;
class DynamicTypeLabel;
class FadedBlurView;
class HeaderSubtitleLabel;
class VEVButtonContainer;
enum class ArtworkAlignment;
struct FontUseCase;

// What stands in the header of a channel, narrow or wide. It serves one header; the next gets a new one.
class ChannelHeaderViewProtocol : public UIView {
 public:
  virtual void apply(const Ref<ChannelHeader>& model, const Ref<ArtworkLoader>& artworkLoader);
  virtual void update(const std::optional<SizeClass>&) {}  // of the page
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

 protected:
  void init(CGSize logoSize, ArtworkAlignment logoAlignment, const FontUseCase& captionFont,
            const FontUseCase& benefitsFont);
  virtual void applyTraits();  // what goes by the text size, and by light and dark

  Ref<FadedBlurView> blurView_{};  // along the bottom edge
  Ref<ArtworkView> logoView_{};
  Ref<DynamicTypeLabel> subtitleLabel_{}, benefitsTextLabel_{};
  Ref<UIView> separatorView_{};
  Ref<VEVButtonContainer> subscribeButton_{};
  Ref<HeaderSubtitleLabel> buttonCaptionLabel_{};

 private:
  void showSubscribeButton(const Ref<UpsellBanner>& banner);
  void showName(const std::string& name);  // in place of a logo

  CGSize logoSize_{};
  ArtworkAlignment logoAlignment_{};
};

}

}
