#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Hero/HeroBackgroundVariant.h"
#include "CorvinaStoreUI/Primitives/EnvironmentKeys.h"
#include "Platform/Vellum/Core/Environment.h"
#include "Platform/Vellum/Core/View.h"

namespace CorvinaStoreUI {

struct HeroSupplementalArtworkView {  // the picture in front of the background, if any
  HeroBackgroundVariant variant;
  Vellum::Environment<CellSizeKey> cellSize{};
  Vellum::View body() const;
};

}
