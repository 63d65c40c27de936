// A picture on a shelf that leads somewhere.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/CorvinaUI/ArtworkModel.h"
#include "AppFamily/MercatorKit/Base/Model.h"
#include "AppFamily/MercatorKit/Shelves/ModernShelfItem.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::MercatorKit {

// Enough for a Ref to it here; Brick.cpp includes the full type.
class Action;

// Code that knows only ClickableModel or ArtworkModelProtocol can use a brick through them.
class Brick : public ShelfModel, public ClickableModel, public ArtworkModelProtocol {
 public:
  // Each MERCATOR_PROPERTY gives a getter, the named setter and a member with a trailing
  // underscore, which read() fills.
  MERCATOR_PROPERTY(std::optional<std::string>, accessibilityLabel, setAccessibilityLabel)
  MERCATOR_PROPERTY(std::optional<ArtworkModel>, artwork, setArtwork)
  Ref<Action> clickAction() const override;
  void setClickAction(Ref<Action> action);
  // The same value as artwork(), under the interface's name.
  std::optional<ArtworkModel> artworkModel() const override;
  void read(ModelReader& in) override;

 protected:
  Ref<Action> clickAction_;
};

}
