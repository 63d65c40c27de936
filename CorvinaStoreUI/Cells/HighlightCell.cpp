#include "CorvinaStoreUI/Cells/HighlightCell.h"

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/Services/MMAttributionView.h"

namespace CorvinaStoreUI {
namespace {

bool isCompact(const UITraitCollection& traits) {
  return traits.horizontalSizeClass == UIUserInterfaceSizeClass::compact;
}

}

ShelfCellHeight HighlightCell::cellHeight(const ModernShelf::ItemPresentation&, const UITraitCollection&) {
  return {.fractionOfWidth = 0, .absolute = 24};
}
std::optional<Dimension> HighlightCell::spacingAbove(const ModernShelf::ItemPresentation&,
                                                     const UITraitCollection& traits) {
  return Dimension{isCompact(traits) ? 16 : 24};
}
std::optional<Dimension> HighlightCell::spacingBelow(const ModernShelf::ItemPresentation& of,
                                                     const UITraitCollection& traits) {
  return spacingAbove(of, traits);
}

void HighlightCell::applyModel(const Ref<Highlight>& model) {
  if (highlightView_) highlightView_->removeFromSuperview();
  highlightView_ = make<MMAttributionView>(model->socialHighlight());
  constrainFullSizeSubview(*contentView(), highlightView_);
  highlightView_->updateAlignment(isCompact(traitCollection()));
}

}
