// Lies behind content and casts its shadow.
#pragma once

#include <optional>

#include "CorvinaStoreUI/Headers/Shadow.h"
#include "CorvinaStoreUI/Primitives/RoundedCornerView.h"

namespace CorvinaStoreUI {

class ShadowView : public UIView {
 public:
  void setCornerRadius(CGFloat radius, CornerStyle style = CornerStyle::circular) override;
  virtual std::optional<Shadow> shadow() const;
  virtual void setShadow(std::optional<Shadow>);  // inside an animation block it grows and fades
  void layoutSubviews() override;

 private:
  std::optional<Shadow> shadow_{};
};

}
