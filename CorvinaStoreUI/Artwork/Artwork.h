// Artwork in declarative screens: a placeholder, then the picture.
#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Artwork/ArtworkImageLoader.h"
#include "CorvinaStoreUI/Primitives/EnvironmentKeys.h"
#include "Platform/Vellum/Core/Environment.h"
#include "Platform/Vellum/Core/State.h"
#include "Platform/Vellum/Core/View.h"

namespace CorvinaKit::CorvinaStoreUI {

struct Artwork {  // Artwork({.model = artwork, .fittingImageSize = {80, 80}})
  explicit Artwork(ArtworkConfiguration configuration);
  Vellum::View body() const;

 private:
  Vellum::View placeholder() const;
  void load(const ArtworkConfiguration& configuration) const;

  ArtworkConfiguration configuration_;
  // The callbacks in body capture copies of this struct, so the picture and the running request
  // live in this loader and not in fields here. That is also why load can be const.
  Vellum::StateObject<ArtworkImageLoader> loader_;
  Vellum::Environment<Vellum::DisplayScaleKey> displayScale_{};
  Vellum::Environment<ObjectGraphKey> objectGraph_{};
};

}
