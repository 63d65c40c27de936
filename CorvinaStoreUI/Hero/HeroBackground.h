// The lowest layer of a hero: a large picture or plain colour.
#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Hero/HeroBackgroundVariant.h"
#include "CorvinaStoreUI/Primitives/EnvironmentKeys.h"
#include "Platform/Vellum/Core/Environment.h"
#include "Platform/Vellum/Core/View.h"

namespace CorvinaKit::CorvinaStoreUI {

struct HeroBackground {
  HeroBackgroundVariant variant;
  Vellum::Environment<CellSizeKey> cellSize{};
  Vellum::View body() const;

 private:
  Vellum::View withArtwork(const ArtworkModel& artwork, CGSize fittingImageSize, CGFloat rise) const;
};

}
