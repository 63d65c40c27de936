#include "AppFamily/MercatorKit/Models/UpsellBanner.h"

#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Base/ModelReader.h"

namespace MercatorKit {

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

}
