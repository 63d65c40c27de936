/*
 * Gives editorial cards their labels, their artwork container and the measures for both. A
 * subclass calls the protected init from its own, applyTexts when a model comes and layoutTexts
 * while it lays itself out. The frame of the artwork is left to the subclass; artworkSpace is the
 * gap to keep above it.
 */
#pragma once

#include <optional>

#include "AppFamily/CorvinaUI/ContextMenuPreviewView.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Artwork/ArtworkContainer.h"
#include "CorvinaStoreUI/Cells/HoverableLegacyCellWithArtworkContainer.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"

namespace CorvinaKit {

namespace MercatorKit {
class EditorialCard;
}

namespace CorvinaStoreUI {

class DynamicTypeLabel;

// What the cards that the editors write have in common: a caption, a title and a subtitle above wide artwork.
class CardCollectionViewCell : public UICollectionViewCell,
                               public HoverableLegacyCellWithArtworkContainer,
                               public ContextMenuPreviewView {
 public:
  const Ref<DynamicTypeLabel>& captionLabel() const { return captionLabel_; }
  const Ref<DynamicTypeLabel>& titleLabel() const { return titleLabel_; }
  const Ref<DynamicTypeLabel>& subtitleLabel() const { return subtitleLabel_; }
  void prepareForReuse() override;

  Ref<ArtworkContainer> artworkContainer() const override { return artworkContainer_; }
  void setInContextMenu(bool) override {}
  // Margins of zero are an answer, unlike none, which would leave the question open.
  std::optional<UIEdgeInsets> previewMargins() const override { return UIEdgeInsets(); }

 protected:
  static ShelfCell cardInShelf(ShelfCellHeight cellHeight);
  // Needs no cell, so a subclass can use it for its shelfCell; pass the same scaling flag here as
  // to layoutTexts, or height and texts drift apart.
  static CGFloat textHeight(const UITraitCollection& traits, bool useLanguageAwareScaling);
  static CGFloat artworkSpace(const UITraitCollection& traits, bool useLanguageAwareScaling);  // at its end

  using UICollectionViewCell::init;
  void init(CGRect frame, ArtworkContainer::Style style, std::optional<HoverStyle> hoverStyle = {});
  void applyTexts(const EditorialCard& card);
  CGFloat layoutTexts(bool useLanguageAwareScaling);  // answers the y of the last baseline

 private:
  // This and the labels are empty until init has run, so the accessors above are of no use before.
  Ref<ArtworkContainer> artworkContainer_{};
  Ref<DynamicTypeLabel> captionLabel_{}, titleLabel_{}, subtitleLabel_{};
};

}

}
