/*
 * Places one artwork view in the content view, stretches it over the content on each layout, and
 * drops its picture before reuse, so a recycled cell doesn't start out with the previous item's.
 */
#include "CorvinaStoreUI/Artwork/ArtworkCollectionViewCell.h"

#include "CorvinaStoreUI/Artwork/ArtworkView.h"

namespace CorvinaKit::CorvinaStoreUI {

void ArtworkCollectionViewCell::init(CGRect frame) {
  UICollectionViewCell::init(frame);
  artworkView_ = make<ArtworkView>();
  contentView()->addSubview(artworkView_);
}

void ArtworkCollectionViewCell::layoutSubviews() {
  UICollectionViewCell::layoutSubviews();
  artworkView_->setFrame({{}, contentView()->bounds().size});
}

void ArtworkCollectionViewCell::prepareForReuse() {
  UICollectionViewCell::prepareForReuse();
  artworkView_->setImage(nullptr);
}

}
