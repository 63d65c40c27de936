/*
 * Places the search field at the bottom of its header, as high as the field asks to be.
 */
#include "CorvinaStoreUI/Navigation/SearchFieldHeaderView.h"

namespace CorvinaKit::CorvinaStoreUI {

static constexpr UIEdgeInsets margins{.top = 2, .bottom = 10};

void SearchFieldHeaderView::layoutSubviews() {
  UICollectionReusableView::layoutSubviews();
  if (!contentView_) return;
  const auto inside = bounds().inset(margins);
  const auto height = contentView_->sizeThatFits(inside.size).height;
  // In a header 60 high, a field of 36 starts at 60 - 36 - 10 = 14; spare room stays above it.
  contentView_->setFrame({margins.left, bounds().height() - height - margins.bottom, inside.width(), height});
}

}
