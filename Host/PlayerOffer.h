// A row in the player that offers the channel of the show. It is there only while there is an offer, and no more for an
// episode with which it was declined.
#pragma once

#include <optional>

#include "AppFamily/CorvinaFoundation/EpisodeValues.h"
#include "CorvinaStoreUI/Upsell/NowPlayingEpisodeUpsellBannerProvider.h"
#include "Host/Names.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {
class UIImageView;

namespace CorvinaUI {
class EpisodeUpsellBannerView;
}
}

namespace Host {

class PlayerOffer : public UIView {
 public:
  void init(Ref<EpisodeUpsellBannerDataProvider> services);
  void show(const OrrinId& episode, const OrrinId& ofShow);  // the one that plays now
  void setPlayerVisible(bool isVisible);  // what nobody sees isn't reported

 private:
  void show(const std::optional<NowPlayingEpisodeUpsellBannerModel>& banner, const OrrinId& episode);
  void run(const Ref<Action>& action);

  Ref<EpisodeUpsellBannerDataProvider> services_;
  Ref<NowPlayingEpisodeUpsellBannerProvider> provider_;
  Ref<EpisodeUpsellBannerView> banner_;
  Ref<UIImageView> channel_;
  OrrinId declinedWith_;  // the episode with which the offer was declined
};

}
