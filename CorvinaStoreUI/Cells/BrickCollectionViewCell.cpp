/*
 * Shows one piece of artwork over the whole cell and makes the cell a single button. init builds
 * the container, layoutSubviews stretches it over the content view, and prepareForReuse takes out
 * the image and the hover before another model comes.
 */
#include "CorvinaStoreUI/Cells/BrickCollectionViewCell.h"

#include "CorvinaStoreUI/Artwork/ArtworkView.h"
#include "CorvinaStoreUI/Artwork/ShowArtwork.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"

namespace CorvinaKit::CorvinaStoreUI {

ShelfCell BrickCollectionViewCell::shelfCell(const ModernShelf::ItemPresentation&, const UITraitCollection&) {
  // The height follows the width: a column of 410 points gives a cell of 410 * 20 / 41 = 200.
  return {.layout = ShelfGrid{.columns = Grid::f, .cellHeight = {.fractionOfWidth = 20.0 / 41}}};
}

void BrickCollectionViewCell::init(CGRect frame) {
  // Made before the base class is initialised, so that an override called from there would not
  // meet an empty container.
  artworkContainer_ = make<ArtworkContainer>(ArtworkContainer::Style::immediateDrillIn, makeTileArtworkView());
  UICollectionViewCell::init(frame);
  contentView()->addSubview(artworkContainer_);
  installHoverGestureRecognizer();
  setAccessibilityElement(true);
  setAccessibilityTraits(UIAccessibilityTraits::button);
}

void BrickCollectionViewCell::applyModel(const Ref<Brick>& model) {
  // The block keeps a copy of the label, not the model, so it answers what was true when the model
  // was applied.
  setAccessibilityLabelBlock([label = model->accessibilityLabel()] { return label; });
}

void BrickCollectionViewCell::prepareForReuse() {
  UICollectionViewCell::prepareForReuse();
  artworkView()->setImage(nullptr);
  CorvinaStoreUI::setHovering(*this, false, false);
}

void BrickCollectionViewCell::layoutSubviews() {
  UICollectionViewCell::layoutSubviews();
  artworkContainer_->setFrame(contentView()->bounds());
}

}
