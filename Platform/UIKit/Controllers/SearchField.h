// A line that says what to search for, behind a magnifying glass. A button clears it.
#pragma once

#include "Platform/UIKit/Controls/UITextField.h"

namespace CorvinaKit {

class UIButton;
class UIImageView;

class SearchField : public UITextField {
 public:
  using UITextField::init;
  void init(CGRect frame) override;
  const Ref<UIButton>& clearButton() const { return clearButton_; }  // seen while there is a text
  void invalidateIntrinsicContentSize() override;
  void layoutSubviews() override;
  bool handle(const KeyPress& press) override;  // the Down key leads to what is found

 protected:
  CGRect textArea() const override;

 private:
  void clear();
  bool isEmpty() const { return text().value_or("").empty(); }

  Ref<UIImageView> glass_{};
  Ref<UIButton> clearButton_{};
};

}
