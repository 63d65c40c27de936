/*
 * Builds a button from a style and a UIControl. The control's highlight is reported through a
 * closure into the isPressed state, from which the body asks the style in the environment for a
 * new look. That look becomes the content of an element whose node keeps one control and draws the
 * content inside it. A completed touch or an accessibility activation runs the action.
 */
#include "Platform/Vellum/Controls/Button.h"

#include "Platform/UIKit/Controls/UIControl.h"
#include "Platform/Vellum/Core/Environment.h"
#include "Platform/Vellum/Core/State.h"
#include "Platform/Vellum/Drawing/Canvas.h"
#include "Platform/Vellum/Drawing/Color.h"
#include "Platform/Vellum/Drawing/Picture.h"
#include "Platform/Vellum/Drawing/ShapeStyle.h"

namespace CorvinaKit::Vellum {

namespace {

class ButtonControl : public UIControl {  // holds the pictures of a label
 public:
  Block action;
  std::function<void(bool)> pressed;

  using UIControl::init;
  void init(CGRect frame) override {
    UIControl::init(frame);
    addTarget({this, &ButtonControl::fire}, Event::touchUpInside);
  }
  bool pointInside(CGPoint point, UIEvent* event) const override { return subviewsContain(*this, point, event); }
  // Reports changes only, so setting the same highlight twice does not write the state again.
  void setHighlighted(bool isHighlighted) override {
    bool isChange = isHighlighted != this->isHighlighted();
    UIControl::setHighlighted(isHighlighted);
    // Called through a copy, because the report changes state, and a later present() may assign a
    // new closure to the member.
    if (auto report = pressed; report && isChange) report(isHighlighted);
  }
  bool isAccessibilityElement() const override { return true; }
  std::optional<std::string> accessibilityLabel() const override { return combinedLabel(*this); }
  std::uint32_t accessibilityTraits() const override { return UIAccessibilityTraits::button; }
  // A disabled button runs nothing and answers false.
  bool accessibilityActivate() override {
    if (isUserInteractionEnabled()) fire();
    return isUserInteractionEnabled();
  }

 private:
  void fire() {
    if (auto run = action) run();
  }
};

struct PressableElement : Element {
  View content;
  Block action;
  std::function<void(bool)> pressed;
  PressableElement(View content, Block action, std::function<void(bool)> pressed)
      : content(std::move(content)), action(std::move(action)), pressed(std::move(pressed)) {}
  struct Live : NodeOf<PressableElement> {
    void evaluate() override { setContent(self().content); }
    // evaluate() takes nothing from the environment; the enabled flag is read in present().
    bool readsChanged(const EnvironmentValues&) const override { return false; }
    void present(Canvas& canvas) override {
      // Made once and kept, so a touch in progress survives the new look it causes. The closures
      // are assigned on each present(), which makes the kept control run the latest ones.
      if (!control_) control_ = make<ButtonControl>();
      control_->action = self().action;
      control_->pressed = self().pressed;
      control_->setUserInteractionEnabled(environment_.get<IsEnabledKey>());
      canvas.add(control_, frame(), *control_, [&](Canvas& inner) { presentContent(inner); });
    }

   private:
    Ref<ButtonControl> control_;
  };
  Ref<Node> makeNode() const override { return make<Live>(); }
};

struct StyledButton {
  Block action;
  View label;
  Environment<ButtonStyleKey> style{};
  State<bool> isPressed{false};

  View body() const {
    // The style gets the label and the pressed state, and its result is the content that is hit
    // and drawn.
    return View(std::make_shared<PressableElement>(style()({label, isPressed()}), action,
                                                   [*this](bool pressed) { isPressed.set(pressed); }));
  }
};

}

View PlainButtonStyle::makeBody(const ButtonStyleConfiguration& configuration) const {
  return configuration.label.opacity(configuration.isPressed ? 0.5 : 1);
}

View BorderlessButtonStyle::makeBody(const ButtonStyleConfiguration& configuration) const {
  // Adds the tint to the plain style and so keeps its dimming to 0.5 while pressed.
  return PlainButtonStyle().makeBody(configuration).foregroundStyle(Color::tint());
}

ButtonStyleKey::Value ButtonStyleKey::defaultValue() {
  return [](const ButtonStyleConfiguration& configuration) { return BorderlessButtonStyle().makeBody(configuration); };
}

Button::Button(Block action, View label) : View(StyledButton{std::move(action), std::move(label)}) {}

View View::settingButtonStyle(std::function<View(const ButtonStyleConfiguration&)> makeBody) const {
  return environment<ButtonStyleKey>(std::move(makeBody));
}

}
