/*
 * Both layers fill themselves and then clear one shape; used as a mask, what is cleared becomes a
 * hole.
 */
#include "CorvinaStoreUI/Controls/GlyphButtonMasks.h"

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/Graphics/CGPath.h"
#include "Platform/Graphics/UIImage.h"

namespace CorvinaKit::CorvinaStoreUI {

void BadgeMaskLayer::draw(CGContext& context) {
  const auto area = bounds();
  context.saveGState();
  context.fill(area);
  // On a button of 28 with a gap of 17, the circle starts at 18.5 and 13.5, and runs past both
  // edges.
  context.clip(
      CGPath::ellipse({area.maxX() - size_.width + 7.5, area.maxY() - size_.height + 2.5, size_.width, size_.height}));
  context.clear(area);
  context.restoreGState();
}

void GlyphMaskLayer::draw(CGContext& context) {
  const auto pixels = symbolImage_ ? symbolImage_->cgImage() : nullptr;
  if (!pixels) return;
  const auto area = bounds();
  const auto size = symbolImage_->size();
  context.saveGState();
  // Images are clipped to with y pointing up, so without this flip the glyph would be cut upside
  // down.
  context.concatenate({1, 0, 0, -1, 0, area.height()});
  context.fill(area);
  context.clip({(area.width() - size.width) / 2, (area.height() - size.height) / 2, size.width, size.height}, *pixels);
  context.clear(area);
  context.restoreGState();
}

}
