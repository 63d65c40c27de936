#pragma once

#include "AppFamily/MercatorKit/Models/Highlight.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"

namespace Services {
class MMAttributionView;
}

namespace CorvinaStoreUI {

class HighlightCell : public UICollectionViewCell, public TypedShelfUIKitCell<Highlight> {  // who shared something
 public:
  static ShelfCellHeight cellHeight(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);
  static std::optional<Dimension> spacingAbove(const ModernShelf::ItemPresentation& following,
                                               const UITraitCollection& traits);
  static std::optional<Dimension> spacingBelow(const ModernShelf::ItemPresentation& of,
                                               const UITraitCollection& traits);
  static constexpr bool usesEstimatedHeight = true;

  void applyModel(const Ref<Highlight>& model) override;

 private:
  Ref<MMAttributionView> highlightView_{};
};

}
