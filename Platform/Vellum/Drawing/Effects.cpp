// The modifiers that change how their content looks and what it reacts to: each owns a view around its pictures.
#include <algorithm>
#include <functional>
#include <memory>
#include <optional>
#include <utility>

#include "Platform/Graphics/CGPath.h"
#include "Platform/UIKit/Controls/UIHoverStyle.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/Vellum/Core/NodeTree.h"
#include "Platform/Vellum/Core/View.h"
#include "Platform/Vellum/Drawing/Canvas.h"
#include "Platform/Vellum/Drawing/Picture.h"
#include "Platform/Vellum/Drawing/Shape.h"
#include "Platform/Vellum/Layout/LayoutModifiers.h"

namespace CorvinaKit::Vellum {

namespace {

// Tells apart effects that share one element type. A setter touches just its own property of the
// view, so a view taken over by another effect would keep the old setting.
enum class Effect {
  opacity,
  hidden,
  blending,
  clip,
  contentShape,
  scale,
  rotation,
  tap,
  hover,
  hoverLook,
  speech,
  silence,
  colors
};

// What a setter gets to work with. It refers to the node's view and environment, so it is meant
// for the length of the call and not to be kept.
struct Setting {
  EffectView& view;
  const EnvironmentValues& environment;
  std::optional<Animation> animation{};
  CGPath path(const Shape& shape) const { return shape.pathInView(view.bounds(), environment.isRightToLeft()); }
};

struct EffectElement : Element {
  View content;
  Effect effect;
  std::function<void(const Setting&)> apply;  // after each layout
  EffectElement(View content, Effect effect, std::function<void(const Setting&)> apply)
      : content(std::move(content)), effect(effect), apply(std::move(apply)) {}
  struct Live : NodeOf<EffectElement> {
    void evaluate() override { setContent(self().content); }
    void present(Canvas& canvas) override {
      bool isNew = !view_;
      if (isNew) view_ = make<EffectView>();
      // Comes before the setter: adding gives the view its bounds, from which the setter may work
      // out a path.
      canvas.add(view_, frame(), *view_, [&](Canvas& inner) { presentContent(inner); });
      if (!isNew) return self().apply({*view_, environment_, canvas.animation()});
      // A new view gets its first setting at once, or it would be seen changing from its default
      // look to the wanted one.
      UIView::performWithoutAnimation([&] { self().apply({*view_, environment_, {}}); });
    }

   private:
    Ref<EffectView> view_;
  };
  bool continues(const Element& previous) const override {
    // The cast needs the base check before it, and the effect has to match as well for the view to
    // be kept.
    return Element::continues(previous) && effect == static_cast<const EffectElement&>(previous).effect;
  }
  Ref<Node> makeNode() const override { return make<Live>(); }
};

View with(const View& content, Effect effect, std::function<void(const Setting&)> apply) {
  // Nothing stays nothing: an effect around an empty view would otherwise put a view into the
  // tree.
  if (!content.element()) return {};
  return View(std::make_shared<EffectElement>(content, effect, std::move(apply)));
}

// Has two children: the front one is the content and answers all questions of layout, the back one
// is the mask and is fitted to the content's frame without affecting it.
struct MaskElement : Element {
  View content, mask;
  MaskElement(View content, View mask) : content(std::move(content)), mask(std::move(mask)) {}
  struct Live : NodeOf<MaskElement> {
    // Each side is packed into one box, which is what lets the other methods rely on front and
    // back.
    void evaluate() override { contents_ = {oneBox(self().content), oneBox(self().mask)}; }
    // Allows for a missing content. The methods below use the front child unchecked and count on
    // this having been asked.
    bool isEmpty() override { return !children_.front() || children_.front()->isEmpty(); }
    double priority() override { return children_.front()->priority(); }
    double zIndex() override { return children_.front()->zIndex(); }
    ViewSpacing spacing() override { return children_.front()->spacing(); }
    const std::any* layoutValue(const std::type_info& key) override { return children_.front()->layoutValue(key); }

    CGSize measure(ProposedViewSize proposal) override { return children_.front()->sizeThatFits(proposal); }
    void placed(ProposedViewSize proposal) override {
      children_.front()->place(frame(), proposal);
      ProposedViewSize same{frame().width(), frame().height()};
      auto size = children_.back()->sizeThatFits(same);
      // The mask is offered the content's size but may choose its own, and is then centred: in a
      // 100 by 40 frame at the origin, a 20 by 20 mask lies at (40, 10).
      children_.back()->place({{frame().midX() - size.width / 2, frame().midY() - size.height / 2}, size}, same);
    }
    void present(Canvas& canvas) override {
      if (!view_) view_ = make<EffectView>();
      if (!mask_) view_->setMask(mask_ = make<EffectView>());
      canvas.add(view_, frame(), *view_, [&](Canvas& inner) { children_.front()->present(inner); });
      // The bounds are up to date here because the view has just been added with its frame. The
      // mask isn't one of the canvas's pictures, so it is filled separately, with the same frame,
      // to keep its content in line with what it covers.
      mask_->setFrame(view_->bounds());
      canvas.fill(*mask_, frame(), [&](Canvas& inner) { children_.back()->present(inner); });
    }

   private:
    Ref<EffectView> view_, mask_;
  };
  Ref<Node> makeNode() const override { return make<Live>(); }
};

// Has no view of its own: it sets the transition for pictures added inside it, and with nested
// ones the innermost counts.
struct TransitionElement : Element {
  View content;
  AnyTransition transition;
  TransitionElement(View content, AnyTransition transition) : content(std::move(content)), transition(transition) {}
  struct Live : NodeOf<TransitionElement> {
    void evaluate() override { setContent(self().content); }
    void present(Canvas& canvas) override {
      canvas.coming(self().transition, [&](Canvas& same) { presentContent(same); });
    }
  };
  bool isFlow() const override { return true; }
  Ref<Node> makeNode() const override { return make<Live>(); }
};

struct AnimationElement : Element {
  View content;
  std::optional<Animation> animation;
  std::any value;
  // Knows the type inside the two std::any values, which the node itself doesn't.
  bool (*same)(const std::any&, const std::any&);
  AnimationElement(View content, std::optional<Animation> animation, std::any value, decltype(same) same)
      : content(std::move(content)), animation(animation), value(std::move(value)), same(same) {}
  struct Live : NodeOf<AnimationElement> {
    void evaluate() override { setContent(self().content); }
    void present(Canvas& canvas) override {
      // Exchanged in every round, also in those that don't animate, so the comparison is always
      // with the value shown last. The first time there is none, and that doesn't count as a
      // change.
      auto last = std::exchange(last_, self().value);
      bool isChange = last.has_value() && !self().same(last, last_) && !tree_->startedWithNewRoot();
      if (!isChange) return presentContent(canvas);
      // If the animation is empty, a change of the value switches the round's animation off for
      // this content.
      canvas.animated(self().animation, [&](Canvas& same) { presentContent(same); });
    }

   private:
    std::any last_;
  };
  bool continues(const Element& previous) const override {
    // A different comparison may expect a different type, so last_ must not be handed on to it.
    return Element::continues(previous) && same == static_cast<const AnimationElement&>(previous).same;
  }
  bool isFlow() const override { return true; }
  Ref<Node> makeNode() const override { return make<Live>(); }
};

// The radius with which the view's own corners draw the path; none where that takes a mask.
std::optional<CGFloat> cornerRadius(const CGPath& path, const CGRect& bounds) {
  // A plain rectangle needs no rounding at all, which is why 0 differs from an empty result.
  if (path == CGPath::rect(bounds)) return 0;
  auto most = std::min(bounds.width(), bounds.height()) / 2;
  // The path has to fill the bounds, as the view's corners can't draw a smaller shape inside it.
  // The radius is limited to half the shorter side: 30 in 100 by 40 becomes 20.
  if (path.cornerRadius() > 0 && path.boundingBox() == bounds) return std::min(path.cornerRadius(), most);
  // Only in a square is the circle a matter of corners: 40 by 40 gives a radius of 20.
  bool isCircle = bounds.width() == bounds.height() && path == Circle().path(bounds);
  return isCircle ? std::optional(most) : std::nullopt;
}

// Label, traits, actions and combining all count as the same effect, and each passes a whole
// Speech in which the fields it doesn't name keep their defaults.
View speaking(const View& content, Speech speech) {
  return with(content, Effect::speech, [speech = std::move(speech)](const Setting& in) { in.view.setSpeech(speech); });
}

}

View View::opacity(double opacity) const {
  return with(*this, Effect::opacity, [opacity](const Setting& in) { in.view.setAlpha(opacity); });
}
View View::hidden() const {
  // Hides the view around the content; the content keeps its nodes and with them its state.
  return with(*this, Effect::hidden, [](const Setting& in) { in.view.setHidden(true); });
}
View View::blendMode(CGBlendMode mode) const {
  return with(*this, Effect::blending,
              [mode](const Setting& in) { in.view.layer()->setCompositingFilter(filterFor(mode)); });
}
View View::clipShape(Shape shape) const {
  return with(*this, Effect::clip, [shape = std::move(shape)](const Setting& in) {
    // Worked out anew in each round, so the outline follows the size of the view.
    auto path = in.path(shape);
    in.view.setOutline(path, cornerRadius(path, in.view.bounds()));
  });
}
View View::contentShape(Shape shape) const {
  return with(*this, Effect::contentShape,
              [shape = std::move(shape)](const Setting& in) { in.view.setTouchShape(in.path(shape)); });
}
View View::mask(View mask) const {
  // As with the other effects, masking an empty view gives an empty view.
  return element_ ? View(std::make_shared<MaskElement>(*this, std::move(mask))) : View();
}
View View::scaleEffect(CGFloat scale) const {
  return with(*this, Effect::scale,
              [scale](const Setting& in) { in.view.setTransform(CGAffineTransform::scale(scale, scale)); });
}
View View::rotationEffect(CGFloat angle) const {
  // Hands the animation on explicitly, where the other effects rely on the animation block they
  // are called in. For a new view it is empty.
  return with(*this, Effect::rotation, [angle](const Setting& in) { in.view.setRotation(angle, in.animation); });
}

View View::onTapGesture(Block action) const {
  // Set again in every round, so a tap runs the closure of the newest content.
  return with(*this, Effect::tap, [action = std::move(action)](const Setting& in) { in.view.setTapAction(action); });
}
View View::onHover(std::function<void(bool inside)> action) const {
  return with(*this, Effect::hover,
              [action = std::move(action)](const Setting& in) { in.view.setHoverAction(action); });
}
View View::hoverEffect() const {
  return with(*this, Effect::hoverLook, [](const Setting& in) {
    in.view.setHoverStyle(UIHoverStyle{UIHoverStyle::Effect::lift, {.kind = UIShape::Kind::capsule}});
  });
}

View View::animating(std::optional<Animation> animation, std::any value, SameValue same) const {
  // The value is kept without its type; `same` has to be able to compare two values of the type
  // passed here.
  return View(std::make_shared<AnimationElement>(*this, animation, std::move(value), same));
}
View View::transition(AnyTransition transition) const {
  return View(std::make_shared<TransitionElement>(*this, transition));
}

View View::accessibilityElement(AccessibilityChildBehavior children) const {
  bool isCombined = children == AccessibilityChildBehavior::combine;
  return speaking(*this, {.content = isCombined ? Speech::Content::combined : Speech::Content::ignored});
}
View View::accessibilityLabel(std::string label) const { return speaking(*this, {.label = std::move(label)}); }
View View::accessibilityAddTraits(std::uint32_t traits) const { return speaking(*this, {.traits = traits}); }
View View::accessibilityAction(std::string name, Block action) const {
  return speaking(*this, {.actions = {{std::move(name), [action = std::move(action)] {
                                         action();
                                         // The given action reports nothing, so it counts as
                                         // carried out whenever it was called.
                                         return true;
                                       }}}});
}
View View::accessibilityHidden(bool hidden) const {
  // With false the effect is still there and sets false, so switching back and forth keeps the
  // shape of the tree and the content's state.
  return with(*this, Effect::silence, [hidden](const Setting& in) { in.view.setSilent(hidden); });
}
View View::accessibilityIgnoresInvertColors(bool ignores) const {
  return with(*this, Effect::colors,
              [ignores](const Setting& in) { in.view.setAccessibilityIgnoresInvertColors(ignores); });
}

}
