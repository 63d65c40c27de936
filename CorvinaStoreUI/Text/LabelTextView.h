// Lets layouts handle labels, text views and views made around one of them alike.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class NSAttributedString;
class UIColor;
// A scoped enum has int beneath it unless told otherwise, so this declaration is enough to pass it
// by value.
enum class NSLineBreakMode;

namespace CorvinaStoreUI {

// Enough to declare the methods below; whoever defines or calls setFontUseCase needs the full
// type.
struct FontUseCase;

class LabelTextView {  // adopted by views
 public:
  virtual ~LabelTextView() = default;
  virtual void setTextColor(Ref<UIColor> color) = 0;
  virtual std::optional<std::string> text() const = 0;
  virtual void setText(std::optional<std::string> text) = 0;
  virtual void setNumberOfLines(int number) = 0;
  virtual void setAttributedText(Ref<NSAttributedString> text) = 0;
  virtual void setLineBreakMode(NSLineBreakMode mode) = 0;
};

// The base is virtual so that a class which also inherits LabelTextView by another way has it only
// once.
class DynamicLabelTextView : public virtual LabelTextView {
 public:
  virtual void setFontUseCase(std::optional<FontUseCase> useCase) = 0;
};

// What it doesn't override itself goes to the view inside.
class LabelTextViewContainer : public virtual LabelTextView {
 public:
  // Must answer a view. setTextColor and setAttributedText are not passed on and stay pure, so
  // subclasses have to write them.
  virtual Ref<LabelTextView> labelTextView() const = 0;
  std::optional<std::string> text() const override;
  void setText(std::optional<std::string> text) override;
  void setNumberOfLines(int number) override;
  void setLineBreakMode(NSLineBreakMode mode) override;
};

// Both bases share one LabelTextView, so the overrides of LabelTextViewContainer also serve
// callers that hold a DynamicLabelTextView.
class DynamicLabelTextViewContainer : public virtual DynamicLabelTextView, public LabelTextViewContainer {
 public:
  virtual Ref<DynamicLabelTextView> dynamicLabelTextView() const = 0;
  Ref<LabelTextView> labelTextView() const override;
  void setFontUseCase(std::optional<FontUseCase> useCase) override;
};

}

}
