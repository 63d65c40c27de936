// The blurred background of a palette below the navigation bar, with a tint over it.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/UIKit/UIVisualEffectView.h"

namespace CorvinaKit::CorvinaStoreUI {

class PaletteBackgroundView : public UIVisualEffectView {
 public:
  Ref<UIView> tintView() const { return tintView_; }
  void setTintView(Ref<UIView> view) { tintView_ = std::move(view); }  // who sets it also adds it to the tree
  void layoutSubviews() override;  // keeps it as large as the content

 private:
  Ref<UIView> tintView_{};
};

}
