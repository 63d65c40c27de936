/*
 * Reads the properties of an offer from an object.
 */
#include "AppFamily/MercatorKit/Models/OfferDisplayProperties.h"

#include "AppFamily/MercatorKit/Base/ModelReader.h"
#include "AppFamily/MercatorKit/Models/ShowOffer.h"

namespace CorvinaKit::MercatorKit {

bool readValue(ModelReader& in, OfferDisplayProperties& value) {
  // Checked before any field is touched, so a value of another type leaves the properties
  // unchanged.
  if (!in.json().isObject()) return in.mismatch("an object");
  in("kind", value.kind);
  in.required("showOffer", value.showOffer);
  in("title", asLine(value.title));
  return true;
}

}
