/*
 * Reads a full description, whose title and subtitle are plain reads while the nested paragraph is
 * asked for as required.
 */
#include "AppFamily/MercatorKit/Models/LongDescription.h"

#include "AppFamily/MercatorKit/Base/ModelReader.h"
#include "AppFamily/MercatorKit/Models/Paragraph.h"

namespace CorvinaKit::MercatorKit {

void LongDescription::read(ModelReader& in) {
  Model::read(in);
  in("title", asLine(title_));
  in("subtitle", asLine(subtitle_));
  in.required("paragraph", paragraph_);
}

}
