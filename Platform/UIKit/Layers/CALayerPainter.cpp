/*
 * Paints a tree of layers into a CGContext for a given time. paint() passes a layer to
 * paintInPlace(), inside its view's performAsCurrent() if it has a view; there the transform is
 * set and the layer is skipped, painted directly, faded as one or composed as a group.
 * paintContents() then adds the shadow, paintBody() the background, drawing and border, and
 * paintSublayers() starts over with paint() for the children. Opacity travels down as a factor and
 * becomes 1 wherever a surrounding group applies it instead. guide_ may be null; if set, it can
 * rule out layers and is told what was painted.
 */
#include "Platform/UIKit/Layers/CALayerPainter.h"

#include <algorithm>
#include <vector>

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Layers/CAReplicatorLayer.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

namespace {

CGCornerRadii cornerRadii(const CALayer& layer, CGFloat inset = 0) {
  // An inset larger than the radius gives square corners, not negative ones: radius 10 with inset
  // 12 becomes 0. Corners missing from maskedCorners() are square, too.
  const auto radius = std::max(layer.cornerRadius() - inset, 0.0);
  const auto radiusAt = [&](std::uint32_t corner) { return layer.maskedCorners() & corner ? radius : 0; };
  return {radiusAt(UIRectCorner::topLeft), radiusAt(UIRectCorner::topRight), radiusAt(UIRectCorner::bottomLeft),
          radiusAt(UIRectCorner::bottomRight)};
}

// The bounds with their corners rounded, made smaller on all sides by `inset`.
CGPath outline(const CALayer& layer, CGFloat inset = 0) {
  const auto bounds = layer.bounds().insetBy(inset, inset);
  if (layer.cornerRadius() <= 0) return CGPath::rect(bounds);
  return CGPath::roundedRect(bounds, cornerRadii(layer, inset), layer.cornerCurve());
}

CGColor faded(const Ref<UIColor>& color, CGFloat opacity) {
  // No color becomes a transparent one, so callers needn't check for null.
  if (!color) return {0, 0, 0, 0};
  auto result = color->cgColor();
  result.alpha *= opacity;
  return result;
}

bool hasBackground(const CALayer& layer) { return faded(layer.backgroundColor(), 1).alpha > 0; }

CGBlendMode blendMode(const CALayer& layer) {
  auto filter = layer.compositingFilter();
  if (filter == CAFilter::plusLighter) return CGBlendMode::plusLighter;
  if (filter == CAFilter::plusDarker) return CGBlendMode::plusDarker;
  return CGBlendMode::normal;
}

void drawPicture(const Ref<CGImage>& picture, const CGRect& in) { make<UIImage>(picture, 1)->draw(in); }

bool contains(const CGRect& outer, const CGRect& inner) {
  constexpr CGFloat imprecision = 0.001;
  const auto both = outer.intersection(inner);
  // The intersection can't be larger than `inner`, so sizes that nearly agree mean that `inner`
  // lies within `outer`. A width of 100 cut to 99.9995 by rounding still counts.
  return both.width() >= inner.width() - imprecision && both.height() >= inner.height() - imprecision;
}

template <class Visit> void forEachCopy(const CALayer& layer, Visit visit) {
  auto* replicator = dynamic_cast<const CAReplicatorLayer*>(&layer);
  // Other layers get a single visit without a transform, so callers can treat them like
  // replicators with one copy.
  if (!replicator) return visit(CGAffineTransform());
  auto bounds = layer.bounds();
  auto toMiddle = CGAffineTransform::translation(-bounds.midX(), -bounds.midY());
  auto back = CGAffineTransform::translation(bounds.midX(), bounds.midY());
  CGAffineTransform transform;
  for (int i = 0; i < replicator->instanceCount(); ++i) {
    visit(toMiddle.concatenating(transform).concatenating(back));
    // Added after the visit, so the first copy stays where it is. Four copies with a quarter turn
    // stand at 0, 90, 180 and 270 degrees around the middle of the bounds.
    transform = transform.concatenating(replicator->instanceTransform());
  }
}

}

CALayerPainter::CALayerPainter(CGContext& context, double time) : context_(context), time_(time) {}

bool CALayerPainter::holds(const CALayer& layer, bool (*isSuch)(const CALayer&)) {
  const auto sublayers = layer.sublayers();
  // The layer itself isn't tested, only what is below it. A hidden sublayer ends the search on its
  // branch, as nothing below it is painted.
  return std::ranges::any_of(sublayers, [&](const Ref<CALayer>& each) {
    return !each->isHidden() && (isSuch(*each) || holds(*each, isSuch));
  });
}

void CALayerPainter::paint(CALayer& layer) {
  // Pictures are drawn without being handed a context, as in drawPicture(), so this one has to
  // stay the current one until the painting ends.
  CurrentContext current(context_);
  paint(layer, 1);
}

void CALayerPainter::paint(CALayer& layer, CGFloat opacity) {
  if (guide_ && guide_->isOutside(layer)) return;
  if (auto owner = layer.view()) {
    owner->performAsCurrent([&] { paintInPlace(layer, opacity); });
  } else {
    paintInPlace(layer, opacity);
  }
}

void CALayerPainter::paintInPlace(CALayer& layer, CGFloat opacity) {
  // Made before the first property is read and kept until the sublayers are painted; paintedArea()
  // does the same for the sublayers it measures.
  CALayer::Moment moment(layer, time_);
  opacity *= guide_ ? guide_->opacityOf(layer) : layer.opacity();
  if (layer.isHidden() || opacity <= 0) return;

  context_.saveGState();
  context_.concatenate(layer.transformToSuperlayer());
  // Only then does the layer's own area tell whether anything can be seen: sublayers that aren't
  // clipped and shadows may reach into view from a layer outside it.
  bool staysInside = (layer.masksToBounds() || !layer.hasSublayers()) && !layer.castsShadow();
  const auto area = layer.bounds().united(layer.modelBounds()).united(layer.drawnArea());  // texts fit the last bounds
  if (staysInside && !area.intersects(context_.clipBounds())) return context_.restoreGState();
  layer.willPaint(context_);

  auto mode = blendMode(layer);
  auto mask = layer.mask();
  // Where two opaque sublayers overlap at 0.5, fading them one by one would cover 0.75 of what is
  // behind; fading them as one covers 0.5 everywhere. Without group blending the opacity is handed
  // down to them.
  const bool fadesAsOne = opacity < 1 && layer.allowsGroupBlending();
  // In a group that fades, filters only mix with what else is in there.
  const auto isMixed = [](const CALayer& each) { return each.compositingFilter().has_value(); };
  const bool isGroup = mask || moment.oldLook || mode != CGBlendMode::normal || (fadesAsOne && holds(layer, isMixed));
  if (!isGroup && !fadesAsOne) {
    paintContents(layer, opacity);
  } else if (!isGroup) {
    context_.paintFaded(paintedArea(layer), opacity, [&] { paintContents(layer, 1); });
  } else {
    context_.beginTransparencyLayer(paintedArea(layer));
    if (!moment.oldLook) {
      paintContents(layer, 1);
    } else {
      // Old and new look are weighted so that they add up to 1. With an oldLookOpacity of 0.3,
      // opaque parts give 0.7 + 0.3 = 1; laid over each other normally, they would give only 0.3 +
      // 0.7 * 0.7 = 0.79 and the background would shine through.
      context_.beginTransparencyLayer();
      paintContents(layer, 1);
      context_.endTransparencyLayer(1 - moment.oldLookOpacity);
      context_.beginTransparencyLayer();
      drawPicture(moment.oldLook, layer.bounds());
      context_.endTransparencyLayer(moment.oldLookOpacity, CGBlendMode::plusLighter);
    }
    if (mask) {
      // Keeps the contents only as far as the mask is opaque; its colors don't matter. This has to
      // happen inside the outer group, or it would also cut what was painted behind the layer.
      context_.beginTransparencyLayer();
      paint(*mask, 1);
      context_.endTransparencyLayer(1, CGBlendMode::destinationIn);
    }
    // The contents were painted with opacity 1, so fading and blending happen once, here.
    context_.endTransparencyLayer(opacity, mode);
  }
  context_.restoreGState();
}

void CALayerPainter::paintContents(CALayer& layer, CGFloat opacity) {
  if (!layer.castsShadow()) return paintBody(layer, opacity);
  CGShadow shadow{faded(layer.shadowColor(), layer.shadowOpacity()), layer.shadowRadius(), layer.shadowOffset()};
  auto path = layer.shadowPath();
  // The shadow of a path or outline is drawn by itself below the body, so both need the opacity. A
  // shadow of contents is made from the finished group, which is painted in full and then fades
  // along with it.
  if (!layer.castsShadowOfContents()) {
    shadow.color.alpha *= opacity;
    if (!guide_ || !guide_->isCovered(layer)) context_.drawShadow(path ? *path : outline(layer), shadow);
    paintBody(layer, opacity);
  } else {
    context_.beginTransparencyLayer(paintedArea(layer));
    paintBody(layer, 1);
    context_.endTransparencyLayer(opacity, CGBlendMode::normal, &shadow);
  }
}

void CALayerPainter::paintBody(CALayer& layer, CGFloat opacity) {
  context_.saveGState();
  // Leaves out the background and the layer's own drawing, but not its sublayers and border.
  const bool isCovered = guide_ && guide_->isCovered(layer);
  if (hasBackground(layer) && !isCovered) {
    context_.setFillColor(faded(layer.backgroundColor(), opacity));
    if (layer.cornerRadius() > 0) {
      context_.fill(outline(layer));
    } else {
      context_.fill(layer.bounds());
    }
    if (guide_ && faded(layer.backgroundColor(), 1).alpha >= 1) guide_->didFill(layer);
  }
  // Set after the background, which follows the outline by itself, and before the drawing and the
  // sublayers, which don't.
  if (layer.masksToBounds()) context_.clip(layer.bounds(), cornerRadii(layer), layer.cornerCurve());
  if (!isCovered) {
    const auto area = layer.bounds().united(layer.drawnArea());
    // Measured after clipping, so a drawing that sticks out of masked bounds doesn't count as
    // whole.
    const bool isWhole = contains(context_.clipBounds(), area);
    // Comparing the counts before and after draw() shows whether it painted anything, and whether
    // that included letters.
    const auto paintedBefore = context_.paintCount(), lettersBefore = context_.letterCount();
    context_.paintFaded(layer.drawnArea(), opacity, [&] {
      // Otherwise draw() would start with the fill color of the background.
      context_.setFillColor({});
      layer.draw(context_);
    });
    if (guide_ && context_.letterCount() != lettersBefore) {
      guide_->didPaint(layer, Ink::letters);
    } else if (guide_) {
      report(layer, context_.paintCount() != paintedBefore, isWhole);
    }
  }
  paintSublayers(layer, opacity);
  // Comes after the sublayers to lie above them. The line is centered on its path, so a width of 4
  // needs an inset of 2 to cover the outer 4 points of the bounds and no more.
  if (auto width = layer.borderWidth(); width > 0 && !layer.bounds().isEmpty())
    context_.stroke(outline(layer, width / 2), faded(layer.borderColor(), opacity), {.width = width});
  context_.restoreGState();
}

// Needs guide_, which paintBody() checks. A border or shadow counts as something even if draw()
// painted nothing, since neither is painted there.
void CALayerPainter::report(const CALayer& layer, bool hasDrawn, bool wasWhole) {
  if (hasDrawn || layer.borderWidth() > 0 || layer.castsShadow()) return guide_->didPaint(layer, Ink::something);
  if (!wasWhole) return;  // texts leave out the lines that nobody sees
  if (!hasBackground(layer)) return guide_->didPaint(layer, Ink::nothing);
  // Rounded corners or a background that isn't opaque let through what lies behind, so such a
  // layer isn't a plain color.
  const bool isPlain = layer.cornerRadius() <= 0 && faded(layer.backgroundColor(), 1).alpha >= 1;
  guide_->didPaint(layer, isPlain ? Ink::plainColor : Ink::something);
}

void CALayerPainter::paintSublayers(CALayer& layer, CGFloat opacity) {
  if (!layer.hasSublayers()) return;
  // Fetched once, so the copies of a replicator paint the same sublayers in the same order.
  const auto sublayers = layer.sublayersByDepth();
  forEachCopy(layer, [&](const CGAffineTransform& transform) {
    context_.saveGState();
    context_.concatenate(transform);
    for (auto& sublayer : sublayers) paint(*sublayer, opacity);
    context_.restoreGState();
  });
}

// Gives the room for transparency layers, in the layer's own coordinates. It has to agree with
// what paintContents() and paintSublayers() paint, including the copies of a replicator.
CGRect CALayerPainter::paintedArea(CALayer& layer) {
  auto area = layer.bounds().united(layer.drawnArea());
  if (layer.masksToBounds()) return layer.bounds();
  forEachCopy(layer, [&](const CGAffineTransform& transform) {
    for (auto& sublayer : layer.sublayers()) {
      CALayer::Moment moment(*sublayer, time_);
      if (sublayer->isHidden()) continue;
      // From the inside out: the sublayer's transform leads into this layer, then the copy's
      // transform moves the result.
      area = area.united(transform.apply(sublayer->transformToSuperlayer().apply(paintedArea(*sublayer))));
    }
  });
  if (!layer.castsShadow()) return area;
  auto path = layer.shadowPath();
  // Room for the blur: bounds of 60 by 20 with a shadow of radius 1 moved down by 30 join to 60 by
  // 50 and grow by 3 on all sides, to 66 by 56.
  auto spread = 3 * layer.shadowRadius();
  auto shadow = (path ? path->boundingBox() : area).offsetBy(layer.shadowOffset().width, layer.shadowOffset().height);
  return area.united(shadow).insetBy(-spread, -spread);  // contents need that room, too, for their edges to soften
}

}
