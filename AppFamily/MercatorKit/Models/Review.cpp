/*
 * Reads a review and holds its expanded state and click action.
 */
#include "AppFamily/MercatorKit/Models/Review.h"

#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Base/ModelReader.h"

namespace CorvinaKit::MercatorKit {

// Flips the state without looking at mayExpandInPlace_; a caller that cares must ask first.
void Review::toggleExpanded() { isExpanded_ = !isExpanded_; }
Ref<Action> Review::clickAction() const { return clickAction_; }
void Review::setClickAction(Ref<Action> action) { clickAction_ = std::move(action); }

void Review::read(ModelReader& in) {
  ShelfModel::read(in);
  in("title", asLine(title_));
  in("dateText", asLine(dateText_));
  // The body goes through asLines, while the other texts use asLine.
  in("body", asLines(body_));
  in("reviewerName", asLine(reviewerName_));
  // Whole stars; the bounds are unsigned to match the field.
  in.inRange("rating", rating_, 0u, 5u);
  in("isExpanded", isExpanded_);
  in("mayExpandInPlace", mayExpandInPlace_);
  in("clickAction", clickAction_);
}

}
