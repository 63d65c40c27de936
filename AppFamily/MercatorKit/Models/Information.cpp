/*
 * Reads a titled fact and decides which action a click on it gives.
 */
#include "AppFamily/MercatorKit/Models/Information.h"

#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Base/ModelReader.h"

namespace CorvinaKit::MercatorKit {

// An own action wins over one inside the value. With neither, as for a plain text value, the
// result is null.
Ref<Action> Information::clickAction() const { return clickAction_ ? clickAction_ : actionIn(value_); }
void Information::setClickAction(Ref<Action> action) { clickAction_ = std::move(action); }

void Information::read(ModelReader& in) {
  ShelfModel::read(in);
  in("title", asLine(title_));
  in("value", value_);
  in("isExpanded", isExpanded_);
  in("clickAction", clickAction_);
}

}
