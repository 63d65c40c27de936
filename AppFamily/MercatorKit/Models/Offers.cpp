/*
 * Fills the offer, library, sharing and upsell models from a ModelReader. Model classes read their
 * base first and then their own keys, and nested models such as the show offer within an episode
 * offer are read through the same reader. Plain structs have no read method and use readValue
 * functions instead, which check the JSON type and return whether the value was accepted. Fields
 * asked for with required are those the model is built around, such as a uuid or a link's url.
 */
#include "AppFamily/MercatorKit/Models/Offers.h"

#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Actions/LibraryActions.h"
#include "AppFamily/MercatorKit/Base/ModelReader.h"
#include "Platform/Graphics/UIColor.h"

namespace MercatorKit {

void ShowOffer::read(ModelReader& in) {
  Model::read(in);
  in("orrinId", orrinId_);
  in("feedUrl", feedUrl_);
  in("location", location_);
  in("contentRating", contentRating_);
  in("showType", showType_);
}

void EpisodeOffer::read(ModelReader& in) {
  Model::read(in);
  in("orrinId", orrinId_);
  in("mediaType", mediaType_);
  // Same bounds as the duration of an episode lockup.
  in.inRange("duration", duration_, 0.0, longestDuration);
  in("episodeType", episodeType_);
  in("seasonNumber", seasonNumber_);
  in("episodeNumber", episodeNumber_);
  // Nested offer of the show that the episode belongs to.
  in("showOffer", showOffer_);
}

// Asks for its uuid with the plain call, unlike the podcast, channel and station models below,
// which use required.
void Episode::read(ModelReader& in) {
  Model::read(in);
  in("uuid", uuid_);
  in("title", title_);
  in("orrinId", orrinId_);
  in("channelOrrinId", channelOrrinId_);
  in("episodeType", episodeType_);
  in("showTypeIsSerial", showTypeIsSerial_);
  in("showTypeSetting", showTypeSetting_);
  in("episodeNumber", episodeNumber_);
  in("seasonNumber", seasonNumber_);
  in("episodeEntitlementState", episodeEntitlementState_);
}

// Rejects anything but an object before touching value. After that check the result is true,
// whatever the single fields give.
bool readValue(ModelReader& in, OfferDisplayProperties& value) {
  if (!in.json().isObject()) return in.mismatch("an object");
  in("kind", value.kind);
  in.required("showOffer", value.showOffer);
  in("title", value.title);
  return true;
}

void Podcast::read(ModelReader& in) {
  Model::read(in);
  in.required("uuid", uuid_);
  in("title", title_);
}

void PodcastDetail::read(ModelReader& in) {
  // Brings in the uuid and title, so the required uuid holds for the detail model too.
  Podcast::read(in);
  in("storeUrl", storeUrl_);
}

void ChannelDetail::read(ModelReader& in) {
  Model::read(in);
  in.required("uuid", uuid_);
  in("title", title_);
  in("storeUrl", storeUrl_);
  in("keepsStorePage", keepsStorePage_);
}

void StationDetail::read(ModelReader& in) {
  Model::read(in);
  in.required("uuid", uuid_);
  in("title", title_);
  in("episodeCount", episodeCount_);
}

// Accepts two shapes. A text such as "Hello" becomes the text alternative; an object becomes a
// Link with a required url and an optional shortUrl. Other types are a mismatch.
static bool readValue(ModelReader& in, ShareItem& value) {  // a text, or an object with an address
  if (in.json().string()) {
    std::string text;
    // The text is taken into a local first, so value keeps its old content if taking fails.
    if (!in.take(text)) return false;
    value.value = std::move(text);
    return true;
  }
  if (!in.json().isObject()) return in.mismatch("a text or an object");
  ShareItem::Link link;
  in.required("url", link.url);
  in("shortUrl", link.shortUrl);
  // Stored only after both keys were read; until then value still holds what it had.
  value.value = std::move(link);
  return true;
}

// An object without items is still accepted here.
bool readValue(ModelReader& in, ShareSheetData& value) {
  if (!in.json().isObject()) return in.mismatch("an object");
  in("items", value.items);
  return true;
}

// The texts, artworks, display switches and actions are independent of one another; no key is
// checked against another here.
void UpsellBanner::read(ModelReader& in) {
  ShelfModel::read(in);
  in("shortTitle", shortTitle_);
  in("subtitle", subtitle_);
  in("cta", cta_);
  in("subscriptionName", subscriptionName_);
  in("channelLinkTitle", channelLinkTitle_);
  in("appName", appName_);
  in("benefitsText", benefitsText_);
  in("artwork", artwork_);
  in("wordmarkArtwork", wordmarkArtwork_);
  in("artworkShowsPlus", artworkShowsPlus_);
  in("prefersStackedLabels", prefersStackedLabels_);
  in("showsEntitlementsArrow", showsEntitlementsArrow_);
  in("showsCaption", showsCaption_);
  in("action", action_);
  in("subtitleAction", subtitleAction_);
  in("channelLinkAction", channelLinkAction_);
  in("entitlementsAction", entitlementsAction_);
}

void UpsellSubscriptionPlan::read(ModelReader& in) {
  Model::read(in);
  // The title is the only key of a plan asked for with required; callers shouldn't count on a
  // price text or an action.
  in.required("title", title_);
  in("ctaTitle", ctaTitle_);
  in("subtitle", subtitle_);
  in("callout", callout_);
  in("isRecommended", isRecommended_);
  in("offerAction", offerAction_);
}

// True for exactly two plans: none, one or three all give false. Code that lays out a pair can
// index 0 and 1 after this check.
bool UpsellInformation::hasTwoSubscriptionPlans() const { return subscriptionPlans_.size() == 2; }
PageMetrics UpsellInformation::pageMetrics() const { return pageMetrics_; }

void UpsellInformation::read(ModelReader& in) {
  Model::read(in);
  in("title", title_);
  in("caption", caption_);
  in("ctaTitle", ctaTitle_);
  in("subtitle", subtitle_);
  in("productId", productId_);
  in("ctaAction", ctaAction_);
  in("seeAllAction", seeAllAction_);
  // Decides what hasTwoSubscriptionPlans answers, since the count is taken from this list on each
  // call.
  in("subscriptionPlans", subscriptionPlans_);
  in("isForConfirmationSheet", isForConfirmationSheet_);
  in("backgroundColor", backgroundColor_);
  in("backgroundArtwork", backgroundArtwork_);
  in("logoArtwork", logoArtwork_);
  in("backgroundArtworkIsFromEditorial", backgroundArtworkIsFromEditorial_);
  in("showGridArtworks", showGridArtworks_);
  in("showGridArtworksHasReferralShow", showGridArtworksHasReferralShow_);
  // Returned by value from pageMetrics, so a caller's changes to its copy don't reach the model.
  in("pageMetrics", pageMetrics_);
}

// Reads both the generic and the show specific copy; choosing between them is left to the user of
// the model.
void EpisodeUpsellBannerModel::read(ModelReader& in) {
  ShelfModel::read(in);
  in("genericUpsellCopy", genericUpsellCopy_);
  in("subscriptionTitle", subscriptionTitle_);
  in("showSpecificUpsellCopy", showSpecificUpsellCopy_);
  in("artworkURL", artworkURL_);
  in("channelOrrinId", channelOrrinId_);
  in("eligibilityType", eligibilityType_);
  in("primaryAction", primaryAction_);
  in("dismissAction", dismissAction_);
}

}
