#pragma once

#include <optional>

#include "AppFamily/MercatorKit/Shelves/ModernShelf.h"
#include "AppFamily/Names.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaStoreUI {

class GradientView;

class ShelfBackgroundFillView : public UIView {  // one colour, or a gradient
 public:
  const std::optional<ModernShelf::Background>& background() const { return background_; }
  void setBackground(const std::optional<ModernShelf::Background>& background);

 private:
  std::optional<ModernShelf::Background> background_{};
  Ref<GradientView> gradientView_{};
};

}
