// A text button that can be hit beside its bounds, or only well inside them.
#pragma once

#include <optional>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Text/DynamicTypeButton.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit::CorvinaStoreUI {

class ButtonWithTouchInsets : public DynamicTypeButton {
 public:
  using DynamicTypeButton::init;
  std::optional<UIEdgeInsets> touchInsets() const { return touchInsets_; }
  virtual void setTouchInsets(std::optional<UIEdgeInsets> insets);  // negative: touches beside it count, too
  void layoutSubviews() override;

 private:
  std::optional<UIEdgeInsets> touchInsets_{};
  Ref<UIView> outline_{};  // where touches count; a developer's setting shows it
};

}
