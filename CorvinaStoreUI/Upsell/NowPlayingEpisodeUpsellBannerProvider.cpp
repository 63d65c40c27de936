/*
 * Turns the upsell offer for an episode into a banner that the player can show, with the channel's
 * picture already loaded. A request subscribes to the offers, prepare() settles what each of them
 * comes to, and bannerFor() fills in all but the picture. Since pictures arrive later, answer_
 * numbers the requests and offers, and a picture whose number has passed is dropped. Which
 * episodes have had their banner seen is kept in a shared set outside the provider.
 */
#include "CorvinaStoreUI/Upsell/NowPlayingEpisodeUpsellBannerProvider.h"

#include <utility>

#include "AppFamily/MercatorKit/Actions/DialogActions.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Artwork/ArtworkLoader.h"
#include "AppFamily/MercatorKit/Metrics/ClickMetricsEvent.h"
#include "AppFamily/MercatorKit/Metrics/ImpressionsCalculator.h"
#include "AppFamily/MercatorKit/Metrics/MetricsController.h"
#include "AppFamily/MercatorKit/Models/EpisodeUpsellBannerModel.h"
#include "CorvinaStoreUI/Upsell/EpisodeUpsellBannerCell.h"
#include "CorvinaStoreUI/Upsell/EpisodeUpsellBannerDataProvider.h"

namespace CorvinaKit::CorvinaStoreUI {

// The member is set first and used from then on, because the parameter is empty after the move.
// The metrics controller outlives the episode, so old impressions are cleared before the new page
// is set; otherwise they would be reported under it.
void NowPlayingEpisodeUpsellBannerProvider::init(Ref<EpisodeUpsellBannerDataProvider> dataProvider,
                                                 const std::string& episodeOrrinId, PresentationType presentationType) {
  dataProvider_ = std::move(dataProvider);
  EpisodeUpsellBannerProvider::init(dataProvider_->libraryActionController(), dataProvider_->storeDataProvider(),
                                    dataProvider_->episodePlayStateController(), OrrinId{episodeOrrinId},
                                    presentationType);
  const auto& metrics = dataProvider_->metricsController();  // shared with the episode before
  metrics->impressionsCalculator()->removeAllElements();
  metrics->impressionsTracker()->removeAllImpressions();
  metrics->setPage(make<NativeMetricsPage>(PageFields{episodeOrrinId, MetricsPageType::nowPlaying}));
}

void NowPlayingEpisodeUpsellBannerProvider::nowPlayingEpisodeUpsellBannerPublisher(std::int64_t episodeStoreTrackId,
                                                                                   std::int64_t showStoreTrackId,
                                                                                   Completion imageFetchCompletion) {
  ++answer_;  // a picture that is still on its way belongs to the last episode
  const auto receive = [=](NowPlayingEpisodeUpsellBannerProvider& self, const Ref<EpisodeUpsellBannerModel>& offer) {
    self.prepare(offer, episodeStoreTrackId, imageFetchCompletion);
  };
  // Assigning the subscription cancels the one before, and the weak capture keeps an offer from
  // reaching a provider that has gone.
  subscription_ = episodeUpsellBannerModelPublisher(episodeStoreTrackId, showStoreTrackId).sink(weakly(this, receive));
}

// Three cases answer at once: no offer, a mini hint, which needs no picture, and an offer without
// artwork, which counts as none. Otherwise the answer waits for the picture. Say a request makes
// answer_ 1 and its offer 2; a new request makes it 3, so the picture that was fetched for 2 finds
// another number and is ignored.
void NowPlayingEpisodeUpsellBannerProvider::prepare(const Ref<EpisodeUpsellBannerModel>& offer, std::int64_t episode,
                                                    const Completion& completion) {
  constexpr CGFloat artworkDimension = 44;
  const auto number = ++answer_;
  if (!offer) return completion(std::nullopt);
  if (presentationType() == PresentationType::miniHint)
    return completion(NowPlayingEpisodeUpsellBannerModel{.shouldShowMiniHint = true});
  const auto artwork = channelArtwork(*offer, artworkDimension);
  if (!artwork) return completion(std::nullopt);
  // The banner is built here, before the fetch, so its hint flag tells whether the episode had
  // been seen at that moment. A picture that fails to load comes as null and the banner is still
  // delivered.
  const auto finish = [=, banner = bannerFor(offer, episode)](NowPlayingEpisodeUpsellBannerProvider& self,
                                                              const Ref<UIImage>& image) {
    if (self.answer_ != number) return;
    auto complete = banner;
    complete.channelImage = image;
    completion(complete);
  };
  const auto config = artwork->config(artwork->size(), artwork->crop.preferredContentMode());
  dataProvider_->artworkLoader()->fetchArtwork(
      config, MCRResourceLoadReason::onScreen, true, false,
      [finish = weakly(this, finish)](const Ref<UIImage>& image, UUID, const Ref<Error>&) { finish(image); });
}

NowPlayingEpisodeUpsellBannerModel NowPlayingEpisodeUpsellBannerProvider::bannerFor(
    const Ref<EpisodeUpsellBannerModel>& offer, std::int64_t episode) {
  // This changes the offer's own action, not a copy. Actions of another type keep their
  // presentation.
  if (const auto page = as<FlowAction>(offer->primaryAction()))
    page->setPresentationContext(FlowPresentationContext::presentSheetOverNowPlaying);
  const auto& channel = offer->channelOrrinId();
  ClickMetricsEvent dismissal{"upsellBannerDismissClickEvent",
                              {{"targetId", "upsellBanner"}, {"pageType", stringValue(MetricsPageType::nowPlaying)}}};
  // The field is left out when the channel isn't known, not sent empty.
  if (channel) dismissal.fields["channelOrrinId"] = *channel;
  const auto& dismissAction = offer->dismissAction();
  const auto appear = [offer](NowPlayingEpisodeUpsellBannerProvider& self) {
    self.dataProvider_->metricsController()->addAdHocImpressionToCalculator(
        {offer->subscriptionTitle(), offer->channelOrrinId(), offer->eligibilityType()}, 0, {0, 0, 50, 50});
  };
  // The set is shared and outlives the banner, so the block below may hold a reference to it. The
  // episode is thus marked as seen even after the provider has gone, while the impression, which
  // needs the provider, is then skipped.
  auto& presented = PresentedEpisodeUpsellBannersProvider::shared();
  return {.subscriptionTitle = offer->subscriptionTitle(),
          .showSpecificUpsellCopy = offer->showSpecificUpsellCopy(),
          .genericUpsellCopy = offer->genericUpsellCopy(),
          .primaryAction = offer->primaryAction(),
          .dismissBannerAction = dismissAction,
          .instrumentedDismissBannerAction = dismissAction ? dismissAction->withClickEvent(dismissal) : nullptr,
          .onBannerAppearBlock =
              [episode, &presented, report = weakly(this, appear)] {
                presented.insert(episode);
                report();
              },
          .shouldShowMiniHint = !presented.contains(episode)};
}

}
