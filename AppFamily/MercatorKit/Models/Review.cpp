#include "AppFamily/MercatorKit/Models/Review.h"

#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Base/ModelReader.h"

namespace MercatorKit {

void Review::toggleExpanded() { isExpanded_ = !isExpanded_; }
Ref<Action> Review::clickAction() const { return clickAction_; }
void Review::setClickAction(Ref<Action> action) { clickAction_ = std::move(action); }

void Review::read(ModelReader& in) {
  ShelfModel::read(in);
  in("title", title_);
  in("dateText", dateText_);
  in("body", body_);
  in("reviewerName", reviewerName_);
  in.inRange("rating", rating_, 0u, 5u);
  in("isExpanded", isExpanded_);
  in("mayExpandInPlace", mayExpandInPlace_);
  in("clickAction", clickAction_);
}

}
