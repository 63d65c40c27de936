/*
 * Reads the items of a share sheet, each a text or a link, through two readValue overloads.
 */
#include "AppFamily/MercatorKit/Models/ShareSheetData.h"

#include "AppFamily/MercatorKit/Base/ModelReader.h"

namespace CorvinaKit::MercatorKit {

static bool readValue(ModelReader& in, ShareItem& value) {  // a text, or an object with an address
  if (in.json().string()) {
    std::string text;
    if (!in.take(text)) return false;
    // Reached only after the text was taken, so a failure leaves the item unchanged.
    value.value = std::move(text);
    return true;
  }
  if (!in.json().isObject()) return in.mismatch("a text or an object");
  // Collected in a local and moved into the item once both addresses were asked for.
  ShareItem::Link link;
  in.required("url", link.url);
  in("shortUrl", link.shortUrl);
  value.value = std::move(link);
  return true;
}

bool readValue(ModelReader& in, ShareSheetData& value) {
  // A bare list isn't accepted; the items must sit under their key in an object.
  if (!in.json().isObject()) return in.mismatch("an object");
  in("items", value.items);
  return true;
}

}
