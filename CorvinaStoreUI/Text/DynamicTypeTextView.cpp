/*
 * Gives a text view its use case, and keeps the limit of lines and the break mode in its text
 * container.
 */
#include "CorvinaStoreUI/Text/DynamicTypeTextView.h"

namespace CorvinaKit::CorvinaStoreUI {

void DynamicTypeTextView::init(const FontUseCase& useCase) {
  init();
  setFontUseCase(useCase);
}

void DynamicTypeTextView::setNumberOfLines(int number) {
  // A copy, so the change takes effect only once it is set back.
  auto container = textContainer();
  container.maximumNumberOfLines = number;
  setTextContainer(container);
}

void DynamicTypeTextView::setLineBreakMode(NSLineBreakMode mode) {
  auto container = textContainer();
  container.lineBreakMode = mode;
  setTextContainer(container);
}

}
