/*
 * Draws a horizontal gradient beside the button, from clear to its background colour. The colour
 * comes in through setBackgroundColor, the side through setFadeInPosition, and both end in
 * updateFadeColors; layoutSubviews then puts the strip just outside the bounds.
 */
#include "CorvinaStoreUI/Controls/FadeInDynamicTypeButton.h"

#include <algorithm>
#include <utility>

#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layers/CAGradientLayer.h"

namespace CorvinaStoreUI {

void FadeInDynamicTypeButton::init(FontUseCase fontUseCase, Ref<UIColor> backgroundColor) {
  // Has to exist before setBackgroundColor below, which hands it its colours.
  fadeLayer_ = make<CAGradientLayer>();
  fadeLayer_->setLocations({0, 0.8});
  fadeLayer_->setStartPoint({0, 0.5});
  fadeLayer_->setEndPoint({1, 0.5});
  DynamicTypeButton::init(std::move(fontUseCase));
  setBackgroundColor(std::move(backgroundColor));
  layer()->addSublayer(fadeLayer_);
}

void FadeInDynamicTypeButton::setBackgroundColor(Ref<UIColor> color) {
  DynamicTypeButton::setBackgroundColor(color);
  // Null reaches the button itself, but the fade keeps its last colour.
  if (!color) return;
  fadeColor_ = std::move(color);
  updateFadeColors();
}

void FadeInDynamicTypeButton::setFadeInPosition(FadeInPosition position) {
  fadeInPosition_ = position;
  updateFadeColors();
  setNeedsLayout();
}

void FadeInDynamicTypeButton::updateFadeColors() {
  if (!fadeColor_) return;
  std::vector colors{fadeColor_->withAlphaComponent(0), fadeColor_};
  // The locations stay put, so only the colours trade places: the solid one has to be at the end
  // that touches the button.
  if (fadeInPosition_ == FadeInPosition::right) std::swap(colors[0], colors[1]);
  fadeLayer_->setColors(std::move(colors));
}

void FadeInDynamicTypeButton::layoutSubviews() {
  DynamicTypeButton::layoutSubviews();
  if (!fontUseCase()) return;
  constexpr CGFloat maximumFadeWidth = 100;
  // A line height of 20 gives a width of 40; from 50 on it stays at 100.
  const auto width = std::min(maximumFadeWidth, 2 * fontUseCase()->font()->lineHeight());
  const auto x = fadeInPosition_ == FadeInPosition::left ? bounds().minX() - width : bounds().maxX();
  fadeLayer_->setFrame({x, bounds().minY(), width, bounds().height()});
}

}
