// Follows a show; once it is followed, it says how its downloads are and opens their menu.
#pragma once

#include <optional>

#include "AppFamily/MercatorKit/Buttons/FollowButtonPresenter.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Controls/GlyphButton.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/FollowButtonState.h"

namespace CorvinaKit {

namespace MercatorKit {
class HeaderButtonTipProviderProtocol;
class MetricsController;
}

namespace CorvinaStoreUI {

class FollowNavButton : public GlyphButton, public FollowButtonPresenterDelegate {
 public:
  void init(FollowButtonPresenter::Data data, Ref<BaseObjectGraph> graph);
  const std::optional<FollowButtonState>& followState() const { return followState_; }  // none until first reported
  void setFollowState(std::optional<FollowButtonState> state);
  // For the page that shows a tip beside the button.
  const Ref<HeaderButtonTipProviderProtocol>& headerButtonTipProvider() const { return headerButtonTipProvider_; }
  const Ref<MetricsController>& metricsController() const { return metricsController_; }  // may be none

  void followStateDidChange(FollowState state, ZTPodcastEpisodeLimit episodeLimit,
                            CapacityLevel capacityLevel) override;
  Ref<UIContextMenuConfiguration> contextMenuInteraction(UIContextMenuInteraction& interaction,
                                                         CGPoint configurationForMenuAtLocation) override;
  std::optional<std::string> accessibilityLabel() const override;
  std::optional<std::string> accessibilityIdentifier() const override;

 private:
  void update(const FollowButtonState& state);
  void onClick();

  Ref<FollowButtonPresenter> presenter_{};
  Ref<HeaderButtonTipProviderProtocol> headerButtonTipProvider_{};
  Ref<MetricsController> metricsController_{};
  std::optional<FollowButtonState> followState_{};
};

}

}
