// The background of an episode's header: the colours of its artwork, without a picture.
#pragma once

#include <optional>

#include "CorvinaStoreUI/Headers/UberBackgroundViewProtocol.h"

namespace CorvinaKit {

class UIImageView;
class UIVisualEffectView;

namespace CorvinaStoreUI {

class UberEpisodeBackgroundView : public UberBackgroundViewProtocol {
 public:
  void init();
  CGSize preferredArtworkSize() const override { return {}; }  // the header loads that of its artwork
  void setImage(Ref<UIImage> image, bool animated) override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

 private:
  void applyAppearance();

  Ref<UIImageView> backgroundImageView_{};
  Ref<UIVisualEffectView> blurView_{};
};

}

}
