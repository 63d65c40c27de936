/*
 * Reads a channel's details from a document, in which only the uuid is required by the code here.
 */
#include "AppFamily/MercatorKit/Models/ChannelDetail.h"

#include "AppFamily/MercatorKit/Base/ModelReader.h"

namespace CorvinaKit::MercatorKit {

void ChannelDetail::read(ModelReader& in) {
  Model::read(in);
  in.required("uuid", uuid_);
  in("title", asLine(title_));
  in("storeUrl", storeUrl_);
  in("keepsStorePage", keepsStorePage_);
}

}
