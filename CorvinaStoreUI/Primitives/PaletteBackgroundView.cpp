#include "CorvinaStoreUI/Primitives/PaletteBackgroundView.h"

namespace CorvinaKit::CorvinaStoreUI {

void PaletteBackgroundView::layoutSubviews() {
  UIVisualEffectView::layoutSubviews();
  if (tintView_) tintView_->setFrame(contentView()->bounds());
}

}
