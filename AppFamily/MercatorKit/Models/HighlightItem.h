// A show, an episode or a channel that somebody shared with the listener.
#pragma once

#include <string>
#include <vector>

#include "AppFamily/CorvinaUI/ArtworkModel.h"
#include "AppFamily/MercatorKit/Base/Model.h"
#include "AppFamily/MercatorKit/Shelves/ModernShelfItem.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::MercatorKit {

// Declarations are enough here because the class holds these types through Ref; the .cpp includes
// the headers.
class Action;
class Highlight;

// One row that can be clicked and can carry a highlight. The two overridden getters serve the base
// interfaces, while their setters exist only on this class.
class HighlightItem : public ShelfModel, public ClickableModel, public HighlightableModel {
 public:
  // An item whose kind was never set or read should not be relied on to tell an episode from a
  // show.
  enum class Kind { podcast, episode, channel };
  MERCATOR_PROPERTY(Kind, kind, setKind)
  MERCATOR_PROPERTY(std::string, title, setTitle)
  MERCATOR_PROPERTY(std::vector<std::string>, subtitles, setSubtitles)
  MERCATOR_PROPERTY(ArtworkModel, icon, setIcon)
  MERCATOR_PROPERTY(Ref<Action>, playAction, setPlayAction)
  Ref<Highlight> highlight() const override;
  void setHighlight(Ref<Highlight> highlight);
  Ref<Action> clickAction() const override;
  void setClickAction(Ref<Action> action);
  void read(ModelReader& in) override;

 protected:
  // Filled by read or by the setter.
  Ref<Highlight> highlight_;
  Ref<Action> clickAction_;
};

}
