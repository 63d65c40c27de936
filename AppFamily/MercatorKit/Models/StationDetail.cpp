/*
 * Reads a station, whose uuid is required: NavigationTab tells one station from another by it
 * alone.
 */
#include "AppFamily/MercatorKit/Models/StationDetail.h"

#include "AppFamily/MercatorKit/Base/ModelReader.h"

namespace CorvinaKit::MercatorKit {

void StationDetail::read(ModelReader& in) {
  Model::read(in);
  in.required("uuid", uuid_);
  in("title", asLine(title_));
  in("episodeCount", episodeCount_);
}

}
