// How the texts below the artwork of an Up Next episode look on each device, and how they share their lines.
#pragma once

#include <array>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Text/Dimension.h"
#include "CorvinaStoreUI/Text/FontUseCases.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

class UIColor;
struct UITraitCollection;

namespace CorvinaStoreUI {

struct EpisodeUpNextDimension {
  int priority = 0;  // the higher, the earlier it takes its lines
  FontUseCase useCase = IdiomSpecificFontUseCase::body();
  Ref<UIColor> color{};
  int sizingNumberOfLines = 1;  // that the cell has room for
  int maxNumberOfLines = 1;
  Dimension space() const { return {20, useCase}; }  // from baseline to baseline
};

struct EpisodeUpNextDimensions {
  EpisodeUpNextDimension reason{}, title{}, summary{}, showLinkInfo{};
  FontUseCase unplayedTitle = IdiomSpecificFontUseCase::bodyEmph();

  static const EpisodeUpNextDimensions& dimensionsFor(const UITraitCollection& traits);
  std::array<const EpisodeUpNextDimension*, 4> all() const { return {&reason, &title, &summary, &showLinkInfo}; }
  CGFloat lastLabelDescent() const;  // at the text size of the system: hangs below the cell
};

}

}
