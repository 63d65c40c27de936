#include "CorvinaStoreUI/Cells/HighlightCell.h"

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/Services/MMAttributionView.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"

namespace CorvinaKit::CorvinaStoreUI {

ShelfCell HighlightCell::shelfCell(const ModernShelf::ItemPresentation&, const UITraitCollection& traits) {
  const Dimension spacing{isCompact(traits) ? 16 : 24};
  return {.layout = ShelfGrid{.cellHeight = {.absolute = 24}, .usesEstimatedHeight = true},
          .spacingAbove = spacing,
          .spacingBelow = spacing};
}

void HighlightCell::applyModel(const Ref<Highlight>& model) {
  if (highlightView_) highlightView_->removeFromSuperview();
  highlightView_ = make<MMAttributionView>(model->socialHighlight());
  constrainFullSizeSubview(*contentView(), highlightView_);
  highlightView_->updateAlignment(isCompact(traitCollection()));
}

}
