/*
 * Reads an episode's ids, title, kind, numbers and entitlement state. No key is required here, not
 * even uuid or orrinId, so a reader of these must expect empty ones.
 */
#include "AppFamily/MercatorKit/Models/Episode.h"

#include "AppFamily/MercatorKit/Base/ModelReader.h"

namespace CorvinaKit::MercatorKit {

void Episode::read(ModelReader& in) {
  Model::read(in);
  in("uuid", uuid_);
  in("title", asLine(title_));
  in("orrinId", orrinId_);
  in("channelOrrinId", channelOrrinId_);
  in("episodeType", episodeType_);
  in("showTypeIsSerial", showTypeIsSerial_);
  in("showTypeSetting", showTypeSetting_);
  in("episodeNumber", episodeNumber_);
  in("seasonNumber", seasonNumber_);
  in("episodeEntitlementState", episodeEntitlementState_);
}

}
