// The picture in front of a hero's background, if any.
#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Hero/HeroBackgroundVariant.h"
#include "CorvinaStoreUI/Primitives/EnvironmentKeys.h"
#include "Platform/Vellum/Core/Environment.h"
#include "Platform/Vellum/Core/View.h"

namespace CorvinaKit::CorvinaStoreUI {

struct HeroSupplementalArtworkView {
  HeroBackgroundVariant variant;
  Vellum::Environment<CellSizeKey> cellSize{};
  Vellum::View body() const;
};

}
