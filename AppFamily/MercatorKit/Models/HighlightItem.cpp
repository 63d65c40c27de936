/*
 * Reads a shared item and keeps its highlight and click action behind the overridden getters.
 */
#include "AppFamily/MercatorKit/Models/HighlightItem.h"

#include "AppFamily/MercatorKit/Actions/PlayActions.h"
#include "AppFamily/MercatorKit/Base/ModelReader.h"
#include "AppFamily/MercatorKit/Models/Highlight.h"

namespace CorvinaKit::MercatorKit {

Ref<Highlight> HighlightItem::highlight() const { return highlight_; }
void HighlightItem::setHighlight(Ref<Highlight> highlight) { highlight_ = std::move(highlight); }
Ref<Action> HighlightItem::clickAction() const { return clickAction_; }
void HighlightItem::setClickAction(Ref<Action> action) { clickAction_ = std::move(action); }

void HighlightItem::read(ModelReader& in) {
  ShelfModel::read(in);
  in("kind", kind_);
  // The one field asked for with required; the others go through the plain call.
  in.required("title", asLine(title_));
  in("subtitles", asLine(subtitles_));
  in("icon", icon_);
  in("highlight", highlight_);
  in("clickAction", clickAction_);
  in("playAction", playAction_);
  // Must follow the read of playAction_, which it is given. This model has no id field of its own,
  // so the id argument is empty.
  nameEpisode(in, playAction_, {});
}

}
