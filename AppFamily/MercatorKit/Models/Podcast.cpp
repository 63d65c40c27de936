/*
 * Reads a show's uuid, as required, and its title.
 */
#include "AppFamily/MercatorKit/Models/Podcast.h"

#include "AppFamily/MercatorKit/Base/ModelReader.h"

namespace CorvinaKit::MercatorKit {

void Podcast::read(ModelReader& in) {
  Model::read(in);
  in.required("uuid", uuid_);
  in("title", asLine(title_));
}

}
