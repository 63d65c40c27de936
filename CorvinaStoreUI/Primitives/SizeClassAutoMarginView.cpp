/*
 * Sets the side margins during layout, but only when the page width has changed, as setting them
 * asks for another layout.
 */
#include "CorvinaStoreUI/Primitives/SizeClassAutoMarginView.h"

#include <utility>

#include "AppFamily/CorvinaUI/SizeClass.h"

namespace CorvinaKit::CorvinaStoreUI {

void SizeClassAutoMarginView::layoutSubviews() {
  UIView::layoutSubviews();
  const auto page = PageSize::of(*this);
  if (std::exchange(totalWidth_, page.width) == page.width) return;
  const auto margin = page.margins();
  setLayoutMargins({0, margin, 0, margin});
}

}
