/*
 * Turns the state of a button into one style and that style into a background. Each setter stores
 * its value first, through the base class where there is one, and then calls updateAppearance,
 * which touches the colour and tells the handler only if the style differs from the last one.
 */
#include "CorvinaStoreUI/Text/MarkButton.h"

#include "AppFamily/CorvinaUI/Layout.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

Ref<UIColor> backgroundFor(MarkButton::Style style) {
  using Style = MarkButton::Style;
  const auto tint = Theme::appTintColor();
  switch (style) {
    case Style::none:
      return UIColor::clear();
    case Style::interactive:
      return isMac() ? UIColor::clear() : tint->withAlphaComponent(0.15);
    case Style::labelActive:
      return tint->withAlphaComponent(isMac() ? 0.2 : 0.15);
    case Style::hovered:
      return isMac() ? tint : tint->withAlphaComponent(0.15);
    case Style::touchDown:
      return isMac() ? tint->blended(UIColor::black()->withAlphaComponent(0.3)) : tint->withAlphaComponent(0.5);
  }
  return nullptr;
}

}

void MarkButton::init(Mark mark) {
  mark_ = std::move(mark);
  UIControl::init();
  installHoverGestureRecognizer();
  // Has to match Style::none, the initial style_: if the first update finds none again, it returns
  // without setting a colour.
  setBackgroundColor(UIColor::clear());
  setCornerRadius(3, CGCornerCurve::continuous);
  setClipsToBounds(true);
}

void MarkButton::updateAppearance() {
  // The first true state wins: a pressed button under the pointer is touchDown, and a disabled one
  // is none whatever else holds.
  const auto style = !isUserInteractionEnabled() ? Style::none
                     : isHighlighted()           ? Style::touchDown
                     : isHovering()              ? Style::hovered
                     : isLabelActive_            ? Style::labelActive
                                                 : Style::interactive;
  // The new style is stored before the handler runs, so the handler can read it from style().
  if (std::exchange(style_, style) == style) return;
  setBackgroundColor(backgroundFor(style));
  if (styleDidChange_) styleDidChange_(*this);
}

void MarkButton::setLabelActive(bool isActive) {
  isLabelActive_ = isActive;
  updateAppearance();
}

void MarkButton::setHighlighted(bool isHighlighted) {
  UIControl::setHighlighted(isHighlighted);
  updateAppearance();
}

void MarkButton::setUserInteractionEnabled(bool isEnabled) {
  UIControl::setUserInteractionEnabled(isEnabled);
  updateAppearance();
}

void MarkButton::setHovering(bool isHovering) {
  HoverableView::setHovering(isHovering);
  updateAppearance();
}

}
