// The large card that opens a page.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/CorvinaUI/ArtworkModel.h"
#include "AppFamily/MercatorKit/Base/Model.h"
#include "AppFamily/MercatorKit/Models/EditorialCard.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::MercatorKit {

// The Ref below only needs the name; Showcase.cpp includes PlayActions.h before it reads one.
class Action;

// An editorial card with a caption, a thumbnail and an action of its own. A new property also
// needs a line in read(), which names its JSON key.
class Showcase : public EditorialCard {
 public:
  MERCATOR_PROPERTY(std::optional<std::string>, overlayCaption, setOverlayCaption)
  MERCATOR_PROPERTY(bool, showsThumbnail, setShowsThumbnail)
  MERCATOR_PROPERTY(std::optional<ArtworkModel>, thumbnailArtwork, setThumbnailArtwork)
  MERCATOR_PROPERTY(Ref<Action>, playAction, setPlayAction)
  void read(ModelReader& in) override;
};

}
