/*
 * Reads a card as a brick first, then adds its three optional texts.
 */
#include "AppFamily/MercatorKit/Models/EditorialCard.h"

#include "AppFamily/MercatorKit/Base/ModelReader.h"

namespace CorvinaKit::MercatorKit {

void EditorialCard::read(ModelReader& in) {
  Brick::read(in);
  in("caption", asLine(caption_));
  in("title", asLine(title_));
  in("subtitle", asLine(subtitle_));
}

}
