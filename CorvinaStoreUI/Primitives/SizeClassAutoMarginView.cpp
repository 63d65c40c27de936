#include "CorvinaStoreUI/Primitives/SizeClassAutoMarginView.h"

#include <utility>

#include "AppFamily/CorvinaUI/SizeClass.h"

namespace CorvinaStoreUI {

void SizeClassAutoMarginView::layoutSubviews() {
  UIView::layoutSubviews();
  const auto width = bounds().width();
  if (std::exchange(totalWidth_, width) == width) return;
  const auto margin = SizeClass(width).margins(width);
  setLayoutMargins({0, margin, 0, margin});
}

}
