/*
 * Fills and hides the row with the offer. The public show() clears the row and asks a provider
 * about the episode; the answer goes to the private show(), which sets the banner and its two
 * actions. Both actions end in run(), and declining also remembers the episode, so that the next
 * lookup for it stops early. init() must run first, as the rest needs services_ and the banner.
 */
#include "Host/PlayerOffer.h"

#include <utility>

#include "AppFamily/CorvinaUI/EpisodeUpsellBannerView.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Metrics/MetricsController.h"
#include "CorvinaStoreUI/Upsell/EpisodeUpsellBannerDataProvider.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/UIImageView.h"

namespace Host {

void PlayerOffer::init(Ref<EpisodeUpsellBannerDataProvider> services) {
  using Type = EpisodeUpsellBannerView::BannerType;
  services_ = std::move(services);
  UIView::init();
  setHidden(true);
  setBackgroundColor(UIColor::secondarySystemBackground());
  setCornerRadius(12);
  banner_ = make<EpisodeUpsellBannerView>(CGRect(), isMac() ? Type::desktop : Type::episodeDetail);
  addFillingSubview(*this, banner_);
  channel_ = make<UIImageView>();
  channel_->setCornerRadius(4);
  channel_->setClipsToBounds(true);
  addFillingSubview(*banner_->artworkContainerView(), channel_);
}

void PlayerOffer::show(const OrrinId& episode, const OrrinId& ofShow) {
  // The row is emptied before anything is asked, so the offer of the previous episode can't be
  // pressed while the answer is on its way.
  show(std::nullopt, episode);
  provider_ = nullptr;
  if (episode == declinedWith_) return;
  provider_ = make<NowPlayingEpisodeUpsellBannerProvider>(services_, episode.stringValue,
                                                          EpisodeUpsellBannerProvider::PresentationType::banner);
  using Banner = std::optional<NowPlayingEpisodeUpsellBannerModel>;
  provider_->nowPlayingEpisodeUpsellBannerPublisher(
      episode.longValue().value_or(0), ofShow.longValue().value_or(0),
      weakly(this, [episode](PlayerOffer& self, const Banner& banner) { self.show(banner, episode); }));
}

void PlayerOffer::show(const std::optional<NowPlayingEpisodeUpsellBannerModel>& banner, const OrrinId& episode) {
  setHidden(!banner);
  // The player places its buttons by whether this row is hidden, so it has to lay out again both
  // when an offer comes and when it goes.
  if (const auto player = superview()) player->setNeedsLayout();
  if (!banner) return;
  channel_->setImage(banner->channelImage);
  const auto open = [action = banner->primaryAction](PlayerOffer& self) { self.run(action); };
  // Holds the episode that was asked about, so the refusal is noted for that one.
  const auto decline = [action = banner->instrumentedDismissBannerAction, episode](PlayerOffer& self) {
    self.run(action);
    self.declinedWith_ = episode;
    self.show(std::nullopt, episode);
  };
  banner_->apply(banner->subscriptionTitle,
                 banner->showSpecificUpsellCopy.value_or(banner->genericUpsellCopy.value_or("")), weakly(this, open),
                 weakly(this, decline));
  banner->onBannerAppearBlock();
}

void PlayerOffer::run(const Ref<Action>& action) {
  // Without a runner or an action a press performs nothing; declining still hides the row.
  const auto& runner = services_->actionRunner();
  if (runner && action) runner->perform(action, strong(this), ActionRunner::Origin::interaction, strong(this));
}

void PlayerOffer::setPlayerVisible(bool isVisible) {
  services_->metricsController()->handle(isVisible ? PageEvent::appear : PageEvent::disappear);
}

}
