/*
 * Turns outlines, which are functions from a rectangle to a path, into views that fill, stroke,
 * inset or shadow them, and puts styles behind other views. A shape shares one immutable outline
 * with the element it makes; changes wrap that outline in a new one, so no path is computed until
 * a rectangle is given. When a node is evaluated it resolves its style against the environment and
 * hands on a drawing function, a blend mode and, for shapes, the area the drawing covers.
 * Mirroring for right-to-left layouts comes last, on the finished path. Backgrounds take their own
 * route, through a node that either paints or holds a blur view.
 */
#include "Platform/Vellum/Drawing/Shape.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/UIVisualEffect.h"
#include "Platform/UIKit/UIVisualEffectView.h"
#include "Platform/Vellum/Core/NodeTree.h"
#include "Platform/Vellum/Drawing/Canvas.h"
#include "Platform/Vellum/Drawing/PaintingNode.h"
#include "Platform/Vellum/Layout/LayoutModifiers.h"

namespace CorvinaKit::Vellum {

namespace {

// The area allows three radii of blur on each side of the moved shape. With radius 4 and no
// offset, a shape from 0 to 20 gets a shadow area from -12 to 32.
struct Shadow {
  Color color = Color::clear();
  CGFloat radius = 0;
  CGSize offset{};
  CGRect area(const CGRect& of) const {
    return of.offsetBy(offset.width, offset.height).insetBy(-3 * radius, -3 * radius);
  }
};

struct FilledShapeElement : Element {
  std::shared_ptr<const Outline> outline;
  ShapeStyle style;
  std::optional<Shadow> shadow;
  FilledShapeElement(std::shared_ptr<const Outline> outline, ShapeStyle style, std::optional<Shadow> shadow = {})
      : outline(std::move(outline)), style(std::move(style)), shadow(std::move(shadow)) {}

  struct Live : NodeOf<FilledShapeElement, FillingNode> {
    void evaluate() override {
      auto element = std::static_pointer_cast<const FilledShapeElement>(element_);
      auto style = element->style.resolved(environment_);
      struct Placed {  // strokes take as long to make as to paint
        CGRect in{};
        std::optional<CGPath> path{};
      };
      // Both functions given to paint hold copies of this one, and the copies share a single
      // cached path through the pointer. The path is made again only when the bounds differ from
      // the last ones. The layout direction is captured by value, so a change of direction needs a
      // new evaluation, which also starts with an empty cache.
      const auto pathIn = [element, isRightToLeft = environment_.isRightToLeft(),
                           last = std::make_shared<Placed>()](const CGRect& bounds) -> const CGPath& {
        if (!last->path || last->in != bounds) *last = {bounds, placedPath(*element->outline, bounds, isRightToLeft)};
        return *last->path;
      };
      paint(
          [element, style, pathIn](CGContext& context, CGRect bounds) {
            const auto& path = pathIn(bounds);
            // The shadow has to go first, so that the fill covers the part of it that lies under
            // the shape.
            if (auto& shadow = element->shadow)
              context.drawShadow(path, {shadow->color.uiColor()->cgColor(), shadow->radius, shadow->offset});
            style.fill(context, path);
          },
          style.blendMode(),
          [element, pathIn](CGRect bounds) {
            // Measured from the path rather than the bounds, since a stroke can reach beyond them;
            // the shadow's area is joined to it, not put in its place.
            const auto area = pathIn(bounds).boundingBox();
            return element->shadow ? area.united(element->shadow->area(area)) : area;
          });
    }
  };
  Ref<Node> makeNode() const override { return make<Live>(); }

  // Mirrors about the vertical middle of the rectangle: x becomes minX + maxX - x, so between 10
  // and 30 a point at 12 lands on 28. The scaling must come before the translation. Mirroring the
  // finished path means that trims and strokes are turned over along with the outline.
  static CGPath placedPath(const Outline& outline, CGRect in, bool isRightToLeft) {
    auto path = outline.path(in);
    if (!isRightToLeft || !outline.isMirrored) return path;
    return path.applying(
        CGAffineTransform::scale(-1, 1).concatenating(CGAffineTransform::translation(in.minX() + in.maxX(), 0)));
  }
};

// A style behind a view, which goes on to the edges of the host where the view reaches those of the safe area.
struct BackdropElement : Element {
  ShapeStyle style;
  explicit BackdropElement(ShapeStyle style) : style(std::move(style)) {}

  struct Live : NodeOf<BackdropElement, FillingNode> {
    void evaluate() override {
      auto style = self().style.resolved(environment_);
      // The effect view is kept from one evaluation to the next and only given new settings. Once
      // the style is no longer a material it is dropped, because present chooses between the view
      // and the painting by whether it is there.
      if (auto material = style.material()) {
        if (!material_) material_ = make<UIVisualEffectView>(nullptr);
        // The view lies behind content and must not take touches meant for others.
        material_->setUserInteractionEnabled(false);
        // The blur view is given the environment's overrides, so that it follows the appearance
        // set at this place rather than only that of the views around it.
        material_->setTraitOverrides(environment_.overrides());
        material_->setEffect(make<UIBlurEffect>(blurStyle(*material)));
        material_->setAlpha(style.opacity());
        return;
      }
      material_ = nullptr;
      // A clear colour needs no drawing at all, so a clear background costs nothing to paint.
      if (auto color = style.color(); color && *color == Color::clear()) return paintNothing();
      paint([style](CGContext& context, CGRect bounds) { style.fill(context, CGPath::rect(bounds)); },
            style.blendMode());
    }
    void present(Canvas& canvas) override {
      // The frame is extended here, when presenting, and not in the layout: the background grows
      // to the host's edges while the size that layout worked with stays the same.
      auto reach = tree_->area().reachingOut(frame());
      if (material_) return canvas.add(material_, reach);
      presentAt(canvas, reach);
    }

   private:
    // Only the regular material leaves light or dark to the effect itself; for the others the
    // colour scheme of the environment picks the variant.
    UIBlurEffectStyle blurStyle(Material material) const {
      if (material == Material::regular) return UIBlurEffectStyle::systemMaterial;
      return environment_.get<ColorSchemeKey>() == ColorScheme::dark ? UIBlurEffectStyle::systemUltraThinMaterialDark
                                                                     : UIBlurEffectStyle::systemUltraThinMaterialLight;
    }
    Ref<UIVisualEffectView> material_;
  };
  Ref<Node> makeNode() const override { return make<Live>(); }
};

// Insetting takes the same amount off each radius, which keeps the inner corners concentric with
// the outer ones. A radius of 10 inset by 4 becomes 6, and inset by 24 it stops at 0 instead of
// turning negative.
Outline roundedOutline(CGCornerRadii radii) {
  return {[radii](CGRect in) { return CGPath::roundedRect(in, radii); },
          [radii](CGRect in, CGFloat by) {
            auto less = [&](CGFloat radius) { return std::max(0.0, radius - by); };
            return CGPath::roundedRect(in.insetBy(by, by), {less(radii.topLeft), less(radii.topRight),
                                                            less(radii.bottomLeft), less(radii.bottomRight)});
          }};
}

// An outline without its own way of insetting is simply asked for its path in a smaller rectangle.
CGPath insetPath(const Outline& outline, CGRect in, CGFloat by) {
  return outline.inset ? outline.inset(in, by) : outline.path(in.insetBy(by, by));
}

}

// The view part is assigned in the body because the base is constructed before outline_, while the
// element needs the shared outline. Used as a view without further calls, a shape is thus filled
// with the foreground style.
Shape::Shape(Outline outline) : outline_(std::make_shared<const Outline>(std::move(outline))) {
  static_cast<View&>(*this) = View(std::make_shared<FilledShapeElement>(outline_, ShapeStyle::foreground()));
}

CGPath Shape::path(CGRect in) const { return outline_->path(in); }

CGPath Shape::pathInView(CGRect in, bool isRightToLeft) const {
  return FilledShapeElement::placedPath(*outline_, in, isRightToLeft);
}

// Both ways of asking for a path have to apply the change, or an inset after a trim would lose the
// trim. The new outline holds the old one by shared pointer and so may outlive the shape it came
// from. Whether it is mirrored is carried over.
Shape Shape::changed(std::function<CGPath(const CGPath&)> change) const {
  return Shape(Outline{[base = outline_, change](CGRect in) { return change(base->path(in)); },
                       [base = outline_, change](CGRect in, CGFloat by) { return change(insetPath(*base, in, by)); },
                       outline_->isMirrored});
}

Shape Shape::trim(CGFloat from, CGFloat to) const {
  return changed([from, to](const CGPath& path) { return path.trimmed(from, to); });
}

Shape Shape::strokedPath(CGStroke stroke) const {
  return changed([stroke](const CGPath& path) { return path.stroked(stroke); });
}

// Insets add up against the original outline instead of nesting: 4 and then 20 asks the base once
// for 24. Corner radii are therefore reduced from their first values.
Shape Shape::inset(CGFloat by) const {
  return Shape(Outline{[base = outline_, by](CGRect in) { return insetPath(*base, in, by); },
                       [base = outline_, by](CGRect in, CGFloat further) { return insetPath(*base, in, by + further); },
                       outline_->isMirrored});
}

View Shape::fill(ShapeStyle style) const {
  return View(std::make_shared<FilledShapeElement>(outline_, std::move(style)));
}

View Shape::stroke(ShapeStyle style, CGStroke stroke) const { return strokedPath(stroke).fill(std::move(style)); }

// A stroke lies half on each side of its path, so moving the path in by half the width keeps the
// line within the bounds. A line of 6 runs along a path inset by 3.
View Shape::strokeBorder(ShapeStyle style, CGFloat lineWidth) const {
  return inset(lineWidth / 2).stroke(std::move(style), {.width = lineWidth});
}

View Shape::shadow(Color color, CGFloat radius, CGFloat x, CGFloat y) const {
  return View(std::make_shared<FilledShapeElement>(outline_, ShapeStyle::foreground(),
                                                   Shadow{std::move(color), radius, {x, y}}));
}

Rectangle::Rectangle() : Shape(Outline{[](CGRect in) { return CGPath::rect(in); }}) {}

// A circle opts out of mirroring, so a trimmed arc keeps its side and direction in right-to-left
// layouts. The radius is held at 0 or more because a large inset can leave a rectangle of negative
// size. Having no inset function, it shrinks with its rectangle.
Circle::Circle()
    : Shape(Outline{[](CGRect in) {
                      auto radius = std::max(0.0, std::min(in.width(), in.height()) / 2);
                      auto circle = CGPath::arc({in.midX(), in.midY()}, radius, 0, 2 * std::numbers::pi, true);
                      circle.close();
                      return circle;
                    },
                    {},
                    false}) {}

RoundedRectangle::RoundedRectangle(CGFloat cornerRadius)
    : RoundedRectangle(CGCornerRadii{cornerRadius, cornerRadius, cornerRadius, cornerRadius}) {}
RoundedRectangle::RoundedRectangle(CGCornerRadii radii) : Shape(roundedOutline(radii)) {}

View View::background(ShapeStyle style) const {
  return background(View(std::make_shared<BackdropElement>(std::move(style))));
}
View View::background(Color color) const { return background(ShapeStyle(std::move(color))); }

}
