/*
 * Keeps the single DrawingView of a node, makes it at the first paint and reuses it for later
 * ones. A node that has painted nothing adds nothing to the canvas.
 */
#include "Platform/Vellum/Drawing/PaintingNode.h"

#include <utility>

#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/Vellum/Drawing/Canvas.h"
#include "Platform/Vellum/Drawing/ShapeStyle.h"

namespace CorvinaKit::Vellum {

void PaintingNode::presentAt(Canvas& canvas, const CGRect& frame) {
  if (view_) canvas.add(view_, frame);
}

void PaintingNode::paint(DrawingView::Drawing drawing, std::optional<CGBlendMode> mode, DrawingView::Area area) {
  view()->setDrawing(environment_, std::move(drawing), std::move(area));
  // Set on every paint, so that a mode from an earlier paint does not linger.
  view()->layer()->setCompositingFilter(filterFor(mode));
}

const Ref<DrawingView>& PaintingNode::view() {
  if (!view_) view_ = make<DrawingView>();
  return view_;
}

CGSize FillingNode::measure(ProposedViewSize proposal) {
  // Stands in for a side without an offer: a width of 50 alone gives 50 by 10.
  constexpr CGFloat lengthWithoutOffer = 10;
  return {proposal.width.value_or(lengthWithoutOffer), proposal.height.value_or(lengthWithoutOffer)};
}

}
