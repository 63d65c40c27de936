/*
 * Fills a show from JSON and derives its identity from two fields: the store number wins, and the
 * feed's address stands in when that number is empty.
 */
#include "AppFamily/MercatorKit/Models/ShowOffer.h"

#include "AppFamily/MercatorKit/Base/ModelReader.h"

namespace CorvinaKit::MercatorKit {

void ShowOffer::read(ModelReader& in) {
  Model::read(in);
  in("orrinId", orrinId_);
  in("feedUrl", feedUrl_);
  in("location", location_);
  in("contentRating", contentRating_);
  in("showType", showType_);
}

std::optional<OrrinId> ShowOffer::number() const { return orrinId_.isEmpty() ? std::nullopt : std::optional(orrinId_); }

// With neither number nor feed, the identifier is made from the empty number.
EpisodeStateIdentifier ShowOffer::identifier() const {
  if (orrinId_.isEmpty() && feedUrl_) return feedUrl_->absoluteString();
  return orrinId_;
}

}
