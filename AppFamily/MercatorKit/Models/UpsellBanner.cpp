/*
 * Fills the banner's texts, artwork, flags and actions from JSON, after the fields that ShelfModel
 * reads for itself. No field here is required or checked against another, so a text may arrive
 * without the action that goes with it.
 */
#include "AppFamily/MercatorKit/Models/UpsellBanner.h"

#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Base/ModelReader.h"

namespace CorvinaKit::MercatorKit {

void UpsellBanner::read(ModelReader& in) {
  ShelfModel::read(in);
  // The texts go through asLine(), while artwork, flags and actions are read straight into their
  // members.
  in("shortTitle", asLine(shortTitle_));
  in("subtitle", asLine(subtitle_));
  in("cta", asLine(cta_));
  in("subscriptionName", asLine(subscriptionName_));
  in("channelLinkTitle", asLine(channelLinkTitle_));
  in("appName", asLine(appName_));
  in("benefitsText", asLine(benefitsText_));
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

}
