// The plain text button of headers, empty pages and rows: its title has the tint colour.
#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Text/DynamicTypeButton.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit::CorvinaStoreUI {

class HeaderButton : public DynamicTypeButton {
 public:
  using DynamicTypeButton::init;
  void init();  // in the font of headers; init(frame) leaves the font to the creator
  virtual UIEdgeInsets touchOutsideMargin() const { return touchOutsideMargin_; }
  virtual void setTouchOutsideMargin(UIEdgeInsets margin) { touchOutsideMargin_ = margin; }
  void tintColorDidChange() override;
  bool pointInside(CGPoint point, UIEvent* event) const override;

 private:
  UIEdgeInsets touchOutsideMargin_{};
};

}
