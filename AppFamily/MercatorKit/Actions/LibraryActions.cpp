/*
 * Reads the actions for shows, episodes and channels, and keeps track of channel purchases. Most
 * read methods just add an identifier or an offer to the fields of Action. ChannelOfferAction also
 * has state beyond a single object: actions for the same channel share one Purchase, so a handler
 * added through one of them hears of a result sent through another.
 */
#include "AppFamily/MercatorKit/Actions/LibraryActions.h"

#include <map>

#include "AppFamily/CorvinaFoundation/SharedValue.h"
#include "AppFamily/MercatorKit/Base/ModelReader.h"
#include "AppFamily/MercatorKit/Models/EpisodeOffer.h"
#include "AppFamily/MercatorKit/Models/ShowOffer.h"

namespace CorvinaKit::MercatorKit {

void PodcastOfferAction::read(ModelReader& in) {
  Action::read(in);
  in.required("podcastOffer", podcastOffer_);
  in("displaySuccessHUD", displaySuccessHUD_);
}

void EpisodeOfferAction::read(ModelReader& in) {
  Action::read(in);
  in.required("contentId", contentId_);
}

void LibraryEpisodeOfferAction::read(ModelReader& in) {
  Action::read(in);
  in.required("episodeUuid", episodeUuid_);
}

void LibraryPodcastOfferAction::read(ModelReader& in) {
  Action::read(in);
  in.required("podcastUuid", podcastUuid_);
  in("displaySuccessHUD", displaySuccessHUD_);
}

void LibraryPodcastUnfollowAction::read(ModelReader& in) {
  Action::read(in);
  in.required("podcastUuid", podcastUuid_);
}

ChannelOfferAction::Purchase& ChannelOfferAction::purchase() const {
  static auto& ofChannels = sharedValue(std::map<std::string, Ref<Purchase>>());
  // The reference is to the slot itself, in the map or in this action, so a purchase made below
  // stays there. A new channel gets an empty slot from the lookup. Without a channel identifier
  // the action shares its purchase with no other.
  auto& purchase = channelOrrinId_ ? ofChannels[channelOrrinId_->stringValue] : own_;
  if (!purchase) purchase = make<Purchase>();
  return *purchase;
}

Combine::AnyCancellable ChannelOfferAction::addCompletionHandler(std::function<void(bool success)> handler) {
  // Handlers are called on the main thread, for as long as the caller keeps the returned
  // cancellable.
  return purchase().ends->receiveOnMain().sink(std::move(handler));
}

void ChannelOfferAction::performCompletionHandlers(bool success) {
  // The plan is cleared before the result goes out, so a handler that looks at the purchase no
  // longer finds it.
  purchase().plan.reset();
  purchase().ends->send(success);
}

void ChannelOfferAction::read(ModelReader& in) {
  Action::read(in);
  // Decides which purchase this action belongs to, so set it before adding handlers: those added
  // earlier stay with the purchase they were added to.
  in("channelOrrinId", channelOrrinId_);
  in("showOrrinId", showOrrinId_);
  in.required("buyParams", buyParams_);
}

void EpisodeContextAction::read(ModelReader& in) {
  Action::read(in);
  in.required("episodeOffer", episodeOffer_);
}

void PodcastContextAction::read(ModelReader& in) {
  Action::read(in);
  in.required("podcastOffer", podcastOffer_);
}

void LibraryEpisodeContextAction::read(ModelReader& in) {
  Action::read(in);
  in.required("episodeUuid", episodeUuid_);
  in("stationUuid", stationUuid_);
}

void LibraryPodcastContextAction::read(ModelReader& in) {
  Action::read(in);
  in.required("podcastUuid", podcastUuid_);
  in("groupedEpisodeListType", groupedEpisodeListType_);
}

}
