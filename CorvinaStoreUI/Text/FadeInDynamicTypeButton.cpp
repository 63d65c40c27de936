/*
 * A text button with a gradient beside it, so that the text it covers fades out instead of
 * stopping at a hard edge. The gradient is a sublayer outside the bounds, on the side given by the
 * fade-in position. It runs between the background color and the same color without opacity, so
 * background and position both decide its colors.
 */
#include "CorvinaStoreUI/Text/FadeInDynamicTypeButton.h"

#include <algorithm>

#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layers/CAGradientLayer.h"

namespace CorvinaKit::CorvinaStoreUI {

void FadeInDynamicTypeButton::init(const FontUseCase& useCase, Ref<UIColor> backgroundColor) {
  fadeLayer_ = make<CAGradientLayer>();  // first: the base may already set a background
  // The second color is reached at 0.8 of the width; the last fifth stays even.
  fadeLayer_->setLocations({0, 0.8});
  fadeLayer_->setStartPoint({0, 0.5});
  fadeLayer_->setEndPoint({1, 0.5});
  ButtonWithTouchInsets::init();
  setFontUseCase(useCase);
  setBackgroundColor(std::move(backgroundColor));
  // The fade lies outside the bounds and would be cut off otherwise.
  layer()->setMasksToBounds(false);
  layer()->addSublayer(fadeLayer_);
}

void FadeInDynamicTypeButton::setBackgroundColor(Ref<UIColor> color) {
  ButtonWithTouchInsets::setBackgroundColor(std::move(color));
  updateFadeColors();
}

void FadeInDynamicTypeButton::updateFadeColors() {  // resolved at each painting, so light and dark need nothing more
  const auto color = backgroundColor();
  // Without a background the fade keeps the colors it had.
  if (!color) return;
  const auto clear = color->withAlphaComponent(0);
  fadeLayer_->setColors(fadeInPosition_ == FadeInPosition::left ? std::vector{clear, color}
                                                                : std::vector{color, clear});
}

void FadeInDynamicTypeButton::setFadeInPosition(FadeInPosition position) {
  setNeedsLayout();
  // Layout is asked for even if the side stays the same. Only a real change may reverse the
  // colors, or a second call would turn them back.
  if (std::exchange(fadeInPosition_, position) == position) return;
  auto colors = fadeLayer_->colors();
  std::ranges::reverse(colors);
  fadeLayer_->setColors(std::move(colors));
}

void FadeInDynamicTypeButton::layoutSubviews() {
  ButtonWithTouchInsets::layoutSubviews();
  if (!fontUseCase()) return;
  // Two line heights, up to the maximum: lines of 20 points give 40 if the maximum allows it. At
  // the left the fade then starts at -40 and ends where the button begins.
  const auto width = std::min(maximumFadeWidth, 2 * fontUseCase()->font()->lineHeight());
  const auto x = fadeInPosition_ == FadeInPosition::left ? bounds().minX() - width : bounds().maxX();
  fadeLayer_->setFrame({x, bounds().minY(), width, bounds().height()});
}

}
