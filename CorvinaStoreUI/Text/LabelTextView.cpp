/*
 * Passes the calls on a container to the view inside, which is asked for anew each time and must
 * therefore exist whenever one of these is called.
 */
#include "CorvinaStoreUI/Text/LabelTextView.h"

#include "CorvinaStoreUI/Text/FontUseCases.h"

namespace CorvinaKit::CorvinaStoreUI {

std::optional<std::string> LabelTextViewContainer::text() const { return labelTextView()->text(); }
void LabelTextViewContainer::setText(std::optional<std::string> text) { labelTextView()->setText(std::move(text)); }
void LabelTextViewContainer::setNumberOfLines(int number) { labelTextView()->setNumberOfLines(number); }
void LabelTextViewContainer::setLineBreakMode(NSLineBreakMode mode) { labelTextView()->setLineBreakMode(mode); }

// Text and font thus reach the same view, and a subclass names it once, in dynamicLabelTextView.
Ref<LabelTextView> DynamicLabelTextViewContainer::labelTextView() const { return dynamicLabelTextView(); }
void DynamicLabelTextViewContainer::setFontUseCase(std::optional<FontUseCase> useCase) {
  dynamicLabelTextView()->setFontUseCase(std::move(useCase));
}

}
