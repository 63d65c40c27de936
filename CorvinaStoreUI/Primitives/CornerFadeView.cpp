/*
 * Paints a mask that is filled except for a cutout in one bottom corner and a horizontal fade
 * beside it. The setters store a value and ask for a new drawing; draw then derives everything
 * from the current bounds, going from the pinned corner to the cutout and from there to the fade.
 */
#include "CorvinaStoreUI/Primitives/CornerFadeView.h"

#include "CorvinaStoreUI/Primitives/Geometry.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {

void CornerFadeView::init(CGRect frame) {
  UIView::init(frame);
  // A mask works by its alpha, so an opaque background would fill the cutout again.
  setBackgroundColor(UIColor::clear());
}

void CornerFadeView::setAlignment(Alignment alignment) {
  alignment_ = alignment;
  setNeedsDisplay();
}
void CornerFadeView::setSafetyCutoutSize(CGSize size) {
  safetyCutoutSize_ = size;
  setNeedsDisplay();
}
void CornerFadeView::setFadeLength(CGFloat length) {
  fadeLength_ = length;
  setNeedsDisplay();
}

CGPoint CornerFadeView::pinnedCorner() const {
  return {alignment_ == Alignment::bottomLeft ? bounds().minX() : bounds().maxX(), bounds().maxY()};
}

CGRect CornerFadeView::safetyCutoutRect() const {
  const auto [width, height] = safetyCutoutSize_;
  const auto [x, y] = pinnedCorner();
  return {alignment_ == Alignment::bottomLeft ? x : x - width, y - height, width, height};
}

// In bounds of 300 by 60 with a cutout of 80 by 20 and a fade of 40, the cutout starts at x 220 on
// the right and the fade covers 180 to 220. On the left the fade covers 80 to 120.
CGRect CornerFadeView::fadeRect() const {
  const auto cutout = safetyCutoutRect();
  const auto x = alignment_ == Alignment::bottomLeft ? cutout.maxX() : cutout.minX() - fadeLength_;
  return rectContaining({{x, cutout.minY()}, {x + fadeLength_, cutout.maxY()}});
}

void CornerFadeView::draw(CGRect) {
  const auto context = UIGraphicsGetCurrentContext();
  if (!context) return;
  context->setFillColor({});
  context->fill(bounds());
  context->clear(safetyCutoutRect());

  // On either side the half towards the end of the line is plain, and on the left that is the half at the cutout.
  CGGradient erased{{{0, 0, 0, 0}, {0, 0, 0, 1}}, {0.5, 1}};
  if (alignment_ == Alignment::bottomLeft) std::swap(erased.colors[0], erased.colors[1]);
  const auto fade = fadeRect();
  // The clip keeps the gradient to the rows of the cutout, as a linear gradient would otherwise
  // paint the full height. The blend mode takes away what is already filled, by the alpha of the
  // gradient, so the fill has to come first.
  context->saveGState();
  context->clip(fade);
  context->setBlendMode(CGBlendMode::destinationOut);
  context->drawLinearGradient(erased, {fade.minX(), fade.midY()}, {fade.maxX(), fade.midY()});
  context->restoreGState();
}

}
