// Says who shared what is shown below it.
#pragma once

#include "AppFamily/MercatorKit/Models/Highlight.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"

namespace CorvinaKit {

namespace Services {
class MMAttributionView;
}

namespace CorvinaStoreUI {

class HighlightCell : public UICollectionViewCell, public TypedShelfUIKitCell<Highlight> {
 public:
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  void applyModel(const Ref<Highlight>& model) override;

 private:
  Ref<MMAttributionView> highlightView_{};
};

}

}
