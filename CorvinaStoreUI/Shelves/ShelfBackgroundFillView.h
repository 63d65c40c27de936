// One colour, or a gradient, behind a shelf.
#pragma once

#include <optional>

#include "AppFamily/MercatorKit/Shelves/ModernShelf.h"
#include "AppFamily/Names.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {

class GradientView;

class ShelfBackgroundFillView : public UIView {
 public:
  const std::optional<ModernShelf::Background>& background() const { return background_; }
  // Passing none clears both colour and gradient.
  void setBackground(const std::optional<ModernShelf::Background>& background);

 private:
  // Compared with each new value, so that setting an equal one does nothing.
  std::optional<ModernShelf::Background> background_{};
  // Null unless the background is a featuredGradient.
  Ref<GradientView> gradientView_{};
};

}
