#include "AppFamily/MercatorKit/Models/OfferDisplayProperties.h"

#include "AppFamily/MercatorKit/Base/ModelReader.h"
#include "AppFamily/MercatorKit/Models/ShowOffer.h"

namespace MercatorKit {

bool readValue(ModelReader& in, OfferDisplayProperties& value) {
  if (!in.json().is_object()) return in.mismatch("an object");
  in("kind", value.kind);
  in.required("showOffer", value.showOffer);
  in("title", value.title);
  return true;
}

}
