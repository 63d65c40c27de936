/*
 * Describes what a shape, text or image is filled with, and draws it. A style is an immutable,
 * shared paint together with its own opacity and blend mode, so copies are cheap and changing one
 * leaves the others alone. The foreground paint is only a placeholder: it must be resolved against
 * an environment before filling, since the drawing code has no case that paints it. Plain colours
 * then take a direct path, while gradients and images are drawn over a rectangle and cut to shape
 * by a clip or a stencil.
 */
#include "Platform/Vellum/Drawing/ShapeStyle.h"

#include <algorithm>
#include <cstddef>
#include <utility>
#include <variant>

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGPath.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layers/CALayer.h"

namespace CorvinaKit::Vellum {

namespace {

constexpr int stepsOfCurve = 16;

// Unit points are fractions of the rectangle: (0.5, 1) in one of 20 × 20 at the origin is (10,
// 20). Values outside 0 to 1 land outside the rectangle.
CGPoint at(UnitPoint point, const CGRect& bounds) {
  return {bounds.minX() + point.x * bounds.width(), bounds.minY() + point.y * bounds.height()};
}

CGColor mixed(const CGColor& from, const CGColor& to, CGFloat share) {
  auto mix = [&](CGFloat a, CGFloat b) { return a + (b - a) * share; };
  return {mix(from.red, to.red), mix(from.green, to.green), mix(from.blue, to.blue), mix(from.alpha, to.alpha)};
}

// The points of the curve, from (0, 0) to (1, 1), are places and shares themselves: nothing has to be solved.
CGGradient sampled(const AnyGradient& gradient) {
  CGGradient samples;
  // Colours and locations are paired by index, and the longer list loses its surplus. With fewer
  // than two pairs the loop does not run and the gradient stays empty.
  auto count = std::min(gradient.colors.size(), gradient.locations.size());
  for (std::size_t i = 0; i + 1 < count; ++i) {
    // A missing curve stands for an even blend: with 0, 0, 1, 1 place and share come from the same
    // formula and are equal at each step.
    auto curve = i < gradient.interpolations.size() ? gradient.interpolations[i] : std::array<CGFloat, 4>{0, 0, 1, 1};
    auto from = gradient.colors[i].uiColor()->cgColor(), to = gradient.colors[i + 1].uiColor()->cgColor();
    auto start = gradient.locations[i], length = gradient.locations[i + 1] - start;
    // Later pairs skip step 0, because the pair before has already added that stop. Three colours
    // thus give 17 + 16 = 33 samples.
    for (int step = i == 0 ? 0 : 1; step <= stepsOfCurve; ++step) {
      auto t = static_cast<CGFloat>(step) / stepsOfCurve, rest = 1 - t;
      // A cubic Bézier in one coordinate. The term of the first end point is left out as it is 0,
      // and the last end point, 1, leaves t³.
      auto bezier = [&](CGFloat first, CGFloat second) {
        return 3 * rest * rest * t * first + 3 * rest * t * t * second + t * t * t;
      };
      samples.locations.push_back(start + length * bezier(curve[0], curve[2]));
      samples.colors.push_back(mixed(from, to, bezier(curve[1], curve[3])));
    }
  }
  return samples;
}

}

// Foreground stands first in the variant so that a default Paint means the foreground style.
struct ShapeStyle::Paint {
  struct Foreground {
    bool operator==(const Foreground&) const = default;
  };
  std::variant<Foreground, Color, LinearGradient, AnyGradient, Material, ImagePaint> kind{};
  bool operator==(const Paint&) const = default;
};

ShapeStyle::ShapeStyle(Paint paint) : paint_(std::make_shared<const Paint>(std::move(paint))) {}
ShapeStyle::ShapeStyle(Color color) : ShapeStyle(Paint{std::move(color)}) {}
ShapeStyle::ShapeStyle(LinearGradient gradient) : ShapeStyle(Paint{std::move(gradient)}) {}
ShapeStyle::ShapeStyle(AnyGradient gradient) : ShapeStyle(Paint{std::move(gradient)}) {}
ShapeStyle::ShapeStyle(Material material) : ShapeStyle(Paint{material}) {}
ShapeStyle::ShapeStyle(ImagePaint paint) : ShapeStyle(Paint{std::move(paint)}) {}
ShapeStyle ShapeStyle::foreground() { return ShapeStyle(Paint{}); }

// Comparing the pointers first spares a comparison of whole gradients or images for copies of one
// style.
bool ShapeStyle::operator==(const ShapeStyle& other) const {
  return (paint_ == other.paint_ || *paint_ == *other.paint_) && opacity_ == other.opacity_ &&
         blendMode_ == other.blendMode_;
}

// Factors multiply: 0.5 applied twice gives 0.25.
ShapeStyle ShapeStyle::opacity(double factor) const {
  auto style = *this;
  style.opacity_ *= factor;
  return style;
}

ShapeStyle ShapeStyle::blendMode(CGBlendMode mode) const {
  auto style = *this;
  style.blendMode_ = mode;
  return style;
}

// The first inherited style takes the place of the foreground, or the primary colour if there is
// none. This style's opacity multiplies the inherited one, so half of a half-transparent red is
// red at 0.25. Its blend mode wins if set; otherwise the inherited one stays.
ShapeStyle ShapeStyle::resolved(const EnvironmentValues& environment) const {
  if (!std::holds_alternative<Paint::Foreground>(paint_->kind)) return *this;
  auto inherited = environment.get<ForegroundStyleKey>();
  auto style = inherited.empty() ? ShapeStyle(Color::primary()) : inherited.front();
  style.opacity_ *= opacity_;
  if (blendMode_) style.blendMode_ = blendMode_;
  return style;
}

// Opacity is already worked into the colour returned, so callers must not apply it again. For a
// material the opacity is left out and has to be read separately.
std::optional<Color> ShapeStyle::color() const {
  auto* color = std::get_if<Color>(&paint_->kind);
  return color ? std::optional(opacity_ == 1 ? *color : color->opacity(opacity_)) : std::nullopt;
}

std::optional<Material> ShapeStyle::material() const {
  auto* material = std::get_if<Material>(&paint_->kind);
  return material ? std::optional(*material) : std::nullopt;
}

// Gradients and images are placed by the bounding box of the path, not by the view's frame. The
// clip sits between save and restore so that it doesn't affect later drawing.
void ShapeStyle::fill(CGContext& context, const CGPath& path) const {
  if (auto plain = color()) {
    context.setFillColor(plain->uiColor()->cgColor());
    return context.fill(path);
  }
  context.saveGState();
  context.clip(path);
  fillAll(context, path.boundingBox(), CGBlendMode::normal);
  context.restoreGState();
}

// For drawing that isn't a path, such as letters. A plain colour goes straight to the stencil.
// Otherwise the stencil is drawn in black within a layer, and sourceIn then keeps the paint only
// where the black has coverage; the colour of the stencil itself doesn't show. Without the layer,
// what was drawn earlier would count as stencil too.
void ShapeStyle::fill(CGContext& context, const CGRect& bounds,
                      const std::function<void(const Ref<UIColor>&)>& stencil) const {
  if (auto plain = color()) return stencil(plain->uiColor());
  context.beginTransparencyLayer();
  stencil(UIColor::black());
  fillAll(context, bounds, CGBlendMode::sourceIn);
  context.endTransparencyLayer();
}

void ShapeStyle::fillAll(CGContext& context, const CGRect& bounds, CGBlendMode mode) const {
  context.saveGState();
  context.setBlendMode(mode);
  // Gradients take their opacity through the alpha of each colour, images through the end of their
  // layer.
  auto faded = [&](CGGradient gradient) {
    for (auto& color : gradient.colors) color.alpha *= opacity_;
    return gradient;
  };
  match(
      paint_->kind,
      [&](const LinearGradient& linear) {
        CGGradient gradient;
        for (auto& stop : linear.stops) {
          gradient.colors.push_back(stop.color.uiColor()->cgColor());
          gradient.locations.push_back(stop.location);
        }
        context.drawLinearGradient(faded(gradient), at(linear.startPoint, bounds), at(linear.endPoint, bounds));
      },
      [&](const AnyGradient& curved) {
        context.drawLinearGradient(faded(sampled(curved)), at({0.5, 0}, bounds), at({0.5, 1}, bounds));
      },
      [&](const ImagePaint& paint) {
        auto size = paint.image.naturalSize();
        if (!size) return;
        context.beginTransparencyLayer();  // its drawing may erase, but only what it has drawn itself
        // The image keeps its natural size and starts at the top left corner, neither stretched
        // nor repeated. A larger one is cut off by the clip or stencil.
        paint.image.draw(context, CGRect(bounds.origin, *size));
        context.endTransparencyLayer(opacity_, mode);
      },
      [](const auto&) {});  // plain colours fill without a clip, materials are backgrounds of their own
  context.restoreGState();
}

// Only these two modes have a layer filter; for others, and for none, the result is empty.
std::optional<CAFilter> filterFor(std::optional<CGBlendMode> mode) {
  if (mode == CGBlendMode::plusLighter) return CAFilter::plusLighter;
  if (mode == CGBlendMode::plusDarker) return CAFilter::plusDarker;
  return {};
}

// The style is resolved while the outer value is still in place. So a foreground at half opacity
// set inside red is stored as red at 0.5, and no placeholder that refers to itself gets into the
// environment.
View View::foregroundStyle(ShapeStyle style) const {
  return changingEnvironment(typeid(ForegroundStyleKey), [style = std::move(style)](EnvironmentValues& values) {
    values.set<ForegroundStyleKey>({style.resolved(values)});
  });
}
// Both are resolved before the new pair is set. A foreground given as the secondary style
// therefore means the first style from outside, not the new primary one.
View View::foregroundStyle(ShapeStyle primary, ShapeStyle secondary) const {
  return changingEnvironment(typeid(ForegroundStyleKey), [primary = std::move(primary),
                                                          secondary = std::move(secondary)](EnvironmentValues& values) {
    values.set<ForegroundStyleKey>({primary.resolved(values), secondary.resolved(values)});
  });
}

}
