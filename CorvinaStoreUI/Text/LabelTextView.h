// What labels and text views have in common, for code that lays out either without knowing which.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

class NSAttributedString;
class UIColor;
enum class NSLineBreakMode;

namespace CorvinaStoreUI {

struct FontUseCase;

class LabelTextView {
 public:
  virtual ~LabelTextView() = default;
  virtual std::optional<std::string> text() const = 0;
  virtual void setText(std::optional<std::string> text) = 0;
  virtual void setAttributedText(Ref<NSAttributedString> text) = 0;
  virtual void setTextColor(Ref<UIColor> color) = 0;
  virtual void setNumberOfLines(int count) = 0;  // 0: no limit
  virtual void setLineBreakMode(NSLineBreakMode mode) = 0;
};

class DynamicLabelTextView : public virtual LabelTextView {
 public:
  virtual void setFontUseCase(std::optional<FontUseCase> fontUseCase) = 0;
};

}
