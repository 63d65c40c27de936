#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Headers/ChannelHeaderViewProtocol.h"

namespace CorvinaKit {

class UIStackView;

namespace CorvinaStoreUI {

class FadingDescriptionLabel;

// Two columns for a channel that is sold: what it is, and what a subscription brings.
class HorizontalPaidChannelHeaderView : public ChannelHeaderViewProtocol {
 public:
  void init();
  void apply(const Ref<ChannelHeader>& model, const Ref<ArtworkLoader>& artworkLoader) override;

 protected:
  void applyTraits() override;

 private:
  void arrangeViews();

  Ref<UIStackView> leftVerticalStackView_{}, rightVerticalStackView_{};
  Ref<FadingDescriptionLabel> descriptionLabelContainer_{};
  Ref<NSLayoutConstraint> separatorConstraint_{};
};

}

}
