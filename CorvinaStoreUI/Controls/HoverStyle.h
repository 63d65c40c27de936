// How artwork changes while the pointer is over it.
#pragma once

#include <optional>

#include "CorvinaStoreUI/Primitives/Gradient.h"
#include "CorvinaStoreUI/Primitives/Shadow.h"
#include "Platform/UIKit/Controls/UIHoverStyle.h"

namespace CorvinaKit::CorvinaStoreUI {

struct HoverStyle {
  enum class GrowthDirection { up, centered };
  std::optional<Shadow> shadow{};
  std::optional<Gradient> gradient{};  // over the picture
  std::optional<CGFloat> growthAmount{};  // how much taller it becomes
  std::optional<GrowthDirection> growthDirection{};  // up: the bottom edge stays in place
  bool operator==(const HoverStyle&) const = default;

  static const HoverStyle &shadowWithGradient(), &shadowOnly(), &highlightGradient(), &lightGradient();
  static const HoverStyle &editorialCard(), &artworkHighlight(), &episodeCell();
};

// The toolkit's own highlight under the pointer, for buttons without a background.
CGFloat& floatingViewsDefaultHoverPadding();  // 10; the host may change it for what is made afterwards
UIShape defaultFloatingHoverRoundedRect(const UIEdgeInsets& subtractingInternalPadding = {});
UIHoverStyle defaultFloatingView(const UIEdgeInsets& subtractingInternalPadding = {});

}
