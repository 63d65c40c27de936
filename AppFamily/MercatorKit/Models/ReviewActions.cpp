/*
 * Reads the two actions of the row, each under its own key and independent of the other.
 */
#include "AppFamily/MercatorKit/Models/ReviewActions.h"

#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Base/ModelReader.h"

namespace CorvinaKit::MercatorKit {

void ReviewActions::read(ModelReader& in) {
  ShelfModel::read(in);
  in("writeReviewAction", writeReviewAction_);
  in("supportAction", supportAction_);
}

}
