#pragma once

#include <optional>

#include "CorvinaStoreUI/Text/DynamicTypeText.h"
#include "Platform/UIKit/Controls/UILabel.h"

namespace CorvinaKit::CorvinaStoreUI {

extern template class DynamicTypeText<UILabel>;

class DynamicTypeLabel : public DynamicTypeText<UILabel> {
 public:
  using DynamicTypeText::init;
  // Without a mode: words wrap when there is no limit of lines (0), else the end is cut.
  void init(const FontUseCase& useCase, int numberOfLines, std::optional<NSLineBreakMode> lineBreakMode = {});
  void setNumberOfLines(int number) override;
  void setLineBreakMode(NSLineBreakMode mode) override;
};

// Underlines texts that are links while the pointer is over them. Without the underline a clear one keeps its room, so
// that nothing moves.
void setUnderlined(UILabel& label, bool isUnderlined);

}
