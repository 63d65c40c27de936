#include "AppFamily/MercatorKit/Models/TapToRate.h"

#include "AppFamily/MercatorKit/Actions/RequestActions.h"
#include "AppFamily/MercatorKit/Base/ModelReader.h"

namespace CorvinaKit::MercatorKit {

void TapToRate::read(ModelReader& in) {
  ShelfModel::read(in);
  in("title", asLine(title_));
  in.required("rateAction", rateAction_);
  in.inRange("rating", rating_, 0, 5);
}

}
