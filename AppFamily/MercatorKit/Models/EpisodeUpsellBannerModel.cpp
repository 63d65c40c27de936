/*
 * Reads an upsell banner, the shelf part first, then its texts, artwork URL, channel and two
 * actions. None of its own keys is required, so even the generic copy can be empty and either
 * action null.
 */
#include "AppFamily/MercatorKit/Models/EpisodeUpsellBannerModel.h"

#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Base/ModelReader.h"

namespace CorvinaKit::MercatorKit {

void EpisodeUpsellBannerModel::read(ModelReader& in) {
  ShelfModel::read(in);
  in("genericUpsellCopy", asLine(genericUpsellCopy_));
  in("subscriptionTitle", asLine(subscriptionTitle_));
  in("showSpecificUpsellCopy", asLine(showSpecificUpsellCopy_));
  in("artworkURL", artworkURL_);
  in("channelOrrinId", channelOrrinId_);
  in("eligibilityType", eligibilityType_);
  in("primaryAction", primaryAction_);
  in("dismissAction", dismissAction_);
}

}
