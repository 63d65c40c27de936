/*
 * Makes a dynamic UIKit color usable as a view that fills its bounds, and carries the tint between
 * environment and traits. A Color keeps its base color and its opacity apart, while its element
 * holds the two combined; painting and uiColor() use the element's color.
 */
#include "Platform/Vellum/Drawing/Color.h"

#include <utility>

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Vellum/Drawing/PaintingNode.h"

namespace CorvinaKit::Vellum {

namespace {

struct ColorElement : Element {
  Ref<UIColor> color;
  explicit ColorElement(Ref<UIColor> color) : color(std::move(color)) {}
  struct Live : NodeOf<ColorElement, FillingNode> {
    void evaluate() override {
      if (self().color == UIColor::clear()) return paintNothing();
      paint([color = self().color](CGContext& context, CGRect bounds) {
        context.setFillColor(color->cgColor());
        context.fill(bounds);
      });
    }
  };
  Ref<Node> makeNode() const override { return make<Live>(); }
};

Ref<UIColor> faded(const Ref<UIColor>& color, double opacity) {
  if (opacity == 1) return color;
  // Resolved with the traits at hand whenever it is used, so a faded color still follows changes
  // of appearance.
  return UIColor::dynamic([color, opacity](const UITraitCollection& traits) {
    auto fixed = color->cgColor(traits);
    fixed.alpha *= opacity;
    return UIColor::fixed(fixed);
  });
}

}

Color::Color(Ref<UIColor> uiColor) : Color(std::move(uiColor), 1) {}
// The View part is initialised before the members, so the base color is read here before it is
// moved away.
Color::Color(Ref<UIColor> base, double opacity)
    : View(std::make_shared<ColorElement>(faded(base, opacity))), base_(std::move(base)), opacity_(opacity) {}

Color Color::white(CGFloat level, CGFloat opacity) { return Color(UIColor::white(level, opacity)); }
Color Color::black() { return Color(UIColor::black()); }
Color Color::clear() { return Color(UIColor::clear()); }
Color Color::rgb(CGFloat red, CGFloat green, CGFloat blue, CGFloat opacity) {
  return Color(UIColor::rgb(red, green, blue, opacity));
}
Color Color::primary() { return Color(UIColor::label()); }
Color Color::secondary() { return Color(UIColor::secondaryLabel()); }
Color Color::tertiary() { return Color(UIColor::tertiaryLabel()); }
Color Color::tint() { return Color(UIColor::tintColor()); }

// Goes back to the base color and multiplies: 0.5 applied twice gives 0.25 in one step, not a
// faded color inside another.
Color Color::opacity(double factor) const { return Color(base_, opacity_ * factor); }
Ref<UIColor> Color::uiColor() const { return static_cast<const ColorElement&>(*element()).color; }

Color TintKey::read(const UITraitCollection& traits) {
  return traits.tintColor ? Color(traits.tintColor) : Color::tint();
}
void TintKey::write(UITraitCollection& traits, Color value) {
  // The color is resolved against the traits as they were, before the new tint is stored in them.
  traits.tintColor = value.uiColor()->resolvedColor(traits);
}

View View::tint(Color color) const { return environment<TintKey>(color); }

}
