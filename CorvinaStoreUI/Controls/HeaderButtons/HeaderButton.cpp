/*
 * Keeps the title in the inherited tint colour and lets touches count outside the bounds.
 */
#include "CorvinaStoreUI/Controls/HeaderButtons/HeaderButton.h"

#include "CorvinaStoreUI/Text/FontUseCases.h"

namespace CorvinaKit::CorvinaStoreUI {

void HeaderButton::init() { DynamicTypeButton::init(IdiomSpecificFontUseCase::headerButton()); }

void HeaderButton::tintColorDidChange() {
  DynamicTypeButton::tintColorDidChange();
  setTitleColor(tintColor(), State::normal);
}

// Grows the bounds by the margin on each side: with 10 all round, a button 80 wide takes x from
// -10 up to 90.
bool HeaderButton::pointInside(CGPoint point, UIEvent*) const {
  const auto box = bounds();
  const auto [top, left, bottom, right] = touchOutsideMargin();
  return CGRect(box.minX() - left, box.minY() - top, box.width() + left + right, box.height() + top + bottom)
      .contains(point);
}

}
