#pragma once

#include "AppFamily/CorvinaUI/ContextMenuPreviewView.h"
#include "AppFamily/MercatorKit/Models/HighlightItem.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/HoverableLegacyCellWithArtworkContainer.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"

namespace CorvinaKit {

namespace MercatorKit {
class ArtworkLoader;
}
namespace Services {
class MMAttributionView;
}

namespace CorvinaStoreUI {

class ArtworkView;
class DynamicTypeLabel;

// A show, an episode or a channel, and who shared it.
class HighlightItemCell : public UICollectionViewCell,
                          public TypedShelfUIKitCell<HighlightItem>,
                          public HoverableLegacyCellWithArtworkContainer,
                          public ContextMenuPreviewView {
 public:
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  using UICollectionViewCell::init;
  void init(CGRect frame) override;
  void configure(const ModernShelf::ItemPresentation& presentation, const Ref<BaseObjectGraph>& objectGraph) override;
  void applyModel(const Ref<HighlightItem>& model) override;
  std::vector<Ref<UIAction>> contextMenuActions() override;
  void prepareForReuse() override;
  void layoutSubviews() override;

  Ref<ArtworkContainer> artworkContainer() const override { return artworkContainer_; }
  void setInContextMenu(bool) override {}
  std::optional<UIEdgeInsets> previewMargins() const override;

 private:
  void showHighlight(const Ref<Highlight>& highlight);

  Ref<ArtworkLoader> artworkLoader_{};
  Ref<ArtworkContainer> artworkContainer_{};
  Ref<DynamicTypeLabel> titleLabel_{}, subtitleLabel_{};
  Ref<MMAttributionView> highlightView_{};  // none: nobody shared it
};

}

}
