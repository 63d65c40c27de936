/*
 * Fills a brick from a ModelReader, the shelf part first, and answers the click and artwork
 * interfaces from the same members that read() sets.
 */
#include "AppFamily/MercatorKit/Models/Brick.h"

#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Base/ModelReader.h"

namespace CorvinaKit::MercatorKit {

Ref<Action> Brick::clickAction() const { return clickAction_; }
void Brick::setClickAction(Ref<Action> action) { clickAction_ = std::move(action); }
std::optional<ArtworkModel> Brick::artworkModel() const { return artwork_; }

void Brick::read(ModelReader& in) {
  ShelfModel::read(in);
  in("accessibilityLabel", asLine(accessibilityLabel_));
  in("artwork", artwork_);
  in("clickAction", clickAction_);
}

}
