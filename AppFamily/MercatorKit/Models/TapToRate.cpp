/*
 * Reads the row and reports an action that would send nothing when tapped.
 */
#include "AppFamily/MercatorKit/Models/TapToRate.h"

#include "AppFamily/MercatorKit/Actions/RequestActions.h"
#include "AppFamily/MercatorKit/Base/ModelReader.h"

namespace CorvinaKit::MercatorKit {

void TapToRate::read(ModelReader& in) {
  ShelfModel::read(in);
  in("title", asLine(title_));
  in.required("rateAction", rateAction_);
  // The listener's rating counts from 0 to 5 stars.
  in.inRange("rating", rating_, 0, 5);
  // The null test comes first, as a missing action has no parameters to ask for.
  if (rateAction_ && rateAction_->parameters().empty())
    in.report("Missing field", "Its rateAction has no \"parameters\": a tap sends nothing");
}

}
