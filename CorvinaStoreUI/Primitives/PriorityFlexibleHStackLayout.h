// A row that shares its width by layout priority: the lowest gives way first, down to nothing, and the highest is the
// first to reach its ideal width.
#pragma once

#include <optional>

#include "AppFamily/Names.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/Vellum/Layout/Layout.h"

namespace CorvinaKit::CorvinaStoreUI {

struct PriorityFlexibleHStackLayout {
  CGFloat spacing = 0;  // behind every subview that has a width
  CGSize sizeThatFits(Vellum::ProposedViewSize proposal, const Vellum::LayoutSubviews& subviews) const;
  void placeSubviews(CGRect bounds, Vellum::ProposedViewSize proposal, const Vellum::LayoutSubviews& subviews) const;
  std::optional<Vellum::Axis> stackOrientation() const { return Vellum::Axis::horizontal; }
};

// Set with layoutValue. Of the subviews that want it, the one with the highest priority gets the width that nobody
// needs.
struct PriorityFlexibleLayoutWantsExtraSpace {
  using Value = bool;
  static Value defaultValue() { return false; }
};

}
