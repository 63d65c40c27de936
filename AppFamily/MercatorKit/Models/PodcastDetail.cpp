/*
 * Extends the reading of a show with its store address.
 */
#include "AppFamily/MercatorKit/Models/PodcastDetail.h"

#include "AppFamily/MercatorKit/Base/ModelReader.h"

namespace CorvinaKit::MercatorKit {

void PodcastDetail::read(ModelReader& in) {
  // Also fills uuid and title.
  Podcast::read(in);
  in("storeUrl", storeUrl_);
}

}
