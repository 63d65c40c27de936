#include "AppFamily/MercatorKit/Models/EditorialCard.h"

#include "AppFamily/MercatorKit/Base/ModelReader.h"

namespace MercatorKit {

void EditorialCard::read(ModelReader& in) {
  Brick::read(in);
  in("caption", caption_);
  in("title", title_);
  in("subtitle", subtitle_);
}

}
