/*
 * Declares the text view that follows the text size; its base template is instantiated elsewhere,
 * as extern says, and not in each includer.
 */
#pragma once

#include "CorvinaStoreUI/Text/DynamicTypeText.h"
#include "Platform/UIKit/Controls/UITextView.h"

namespace CorvinaKit::CorvinaStoreUI {

extern template class DynamicTypeText<UITextView>;

class DynamicTypeTextView : public DynamicTypeText<UITextView> {
 public:
  using DynamicTypeText::init;
  void init(const FontUseCase& useCase);
  void setNumberOfLines(int number) override;  // of the text container, as the next
  void setLineBreakMode(NSLineBreakMode mode) override;
};

}
