// Tells the host's player what it may offer while an episode plays: the channel of its show.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "AppFamily/MercatorKit/Services/PageServices.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Combine/AnyCancellable.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIImage;

namespace MercatorKit {
class Action;
}

namespace CorvinaStoreUI {

class EpisodeUpsellBannerDataProvider;

struct NowPlayingEpisodeUpsellBannerModel {
  std::optional<std::string> subscriptionTitle{}, showSpecificUpsellCopy{}, genericUpsellCopy{};
  Ref<UIImage> channelImage{};  // null: there is none to be had
  Ref<Action> primaryAction{}, dismissBannerAction{};
  Ref<Action> instrumentedDismissBannerAction{};  // the same, which reports the click
  Block onBannerAppearBlock{};  // to be called once the listener sees it
  bool shouldShowMiniHint = false;  // until this episode's banner has been seen
};

class NowPlayingEpisodeUpsellBannerProvider : public EpisodeUpsellBannerProvider {  // one for each episode
 public:
  using Completion = std::function<void(const std::optional<NowPlayingEpisodeUpsellBannerModel>& banner)>;
  void init(Ref<EpisodeUpsellBannerDataProvider> dataProvider, const std::string& episodeOrrinId,
            PresentationType presentationType);
  // None: nothing is offered. A later answer replaces the one before; there is none once the provider has gone.
  void nowPlayingEpisodeUpsellBannerPublisher(std::int64_t episodeStoreTrackId, std::int64_t showStoreTrackId,
                                              Completion imageFetchCompletion);

 private:
  void prepare(const Ref<EpisodeUpsellBannerModel>& offer, std::int64_t episode, const Completion& completion);
  NowPlayingEpisodeUpsellBannerModel bannerFor(const Ref<EpisodeUpsellBannerModel>& offer, std::int64_t episode);

  Ref<EpisodeUpsellBannerDataProvider> dataProvider_{};
  Combine::AnyCancellable subscription_{};
  int answer_ = 0;  // the number of the last one
};

}

}
