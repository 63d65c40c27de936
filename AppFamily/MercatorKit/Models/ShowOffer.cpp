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

}
