/*
 * Sets the dimmed tint trait on a view, then walks down its tree so that each view reached hears
 * of its new tint. Setting the same value again does nothing.
 */
#include "Platform/UIKit/TintDimming.h"

#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

namespace {
void tellOfTint(UIView& view) {
  if (view.usesTint()) view.setNeedsDisplay();
  view.performAsCurrent([&] { view.tintColorDidChange(); });
  // A subview with a tint mode of its own ends the walk for everything below it.
  for (const auto& subview : view.subviews())
    if (subview->tintAdjustmentMode() == UIView::TintAdjustmentMode::automatic) tellOfTint(*subview);
}
}

void setTintDimmed(UIView& view, bool isDimmed) {
  auto overrides = view.traitOverrides();
  if (overrides.value<DimmedTintTrait>() == isDimmed) return;
  overrides.setValue<DimmedTintTrait>(isDimmed);
  view.setTraitOverrides(overrides);
  tellOfTint(view);
}

}
