/*
 * Reads a store episode, with its duration bounded by 0 and longestDuration, and with the offer of
 * its show nested inside, for which ShowOffer.h is included.
 */
#include "AppFamily/MercatorKit/Models/EpisodeOffer.h"

#include "AppFamily/MercatorKit/Base/ModelReader.h"
#include "AppFamily/MercatorKit/Models/ShowOffer.h"

namespace CorvinaKit::MercatorKit {

void EpisodeOffer::read(ModelReader& in) {
  Model::read(in);
  in("orrinId", orrinId_);
  in("mediaType", mediaType_);
  in.inRange("duration", duration_, 0.0, longestDuration);
  in("episodeType", episodeType_);
  in("seasonNumber", seasonNumber_);
  in("episodeNumber", episodeNumber_);
  in("showOffer", showOffer_);
}

}
