// Lies behind content and casts its shadow.
#pragma once

#include <optional>

#include "CorvinaStoreUI/Primitives/RoundedCornerView.h"
#include "CorvinaStoreUI/Primitives/Shadow.h"

namespace CorvinaKit::CorvinaStoreUI {

class ShadowView : public UIView {
 public:
  Ref<CALayer> makeLayer() override;
  virtual std::optional<Shadow> shadow() const;
  virtual void setShadow(std::optional<Shadow>);  // inside an animation block it grows and fades

 private:
  std::optional<Shadow> shadow_{};
};

}
