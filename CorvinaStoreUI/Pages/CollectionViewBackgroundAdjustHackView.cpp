#include "CorvinaStoreUI/Pages/CollectionViewBackgroundAdjustHackView.h"

#include <utility>

#include "CorvinaStoreUI/Shelves/CollectionViewProvider.h"
#include "Platform/UIKit/Collections/UICollectionView.h"

namespace CorvinaStoreUI {

void CollectionViewBackgroundAdjustHackView::init(Weak<CollectionViewProvider> viewProvider,
                                                  Weak<UICollectionView> collectionView) {
  viewProvider_ = std::move(viewProvider);
  collectionView_ = std::move(collectionView);
  UIView::init(CGRect{});
}

void CollectionViewBackgroundAdjustHackView::layoutSubviews() {
  UIView::layoutSubviews();
  const Seen now{bounds().size, traitCollection().horizontalSizeClass};
  if (std::exchange(seen_, now) == now) return;
  const auto viewProvider = viewProvider_.lock();
  const auto collectionView = collectionView_.lock();
  if (viewProvider && collectionView) viewProvider->adjust(*collectionView, now.size, now.horizontalSizeClass);
}

void CollectionViewBackgroundAdjustHackView::traitCollectionDidChange(
    const std::optional<UITraitCollection>& previous) {
  UIView::traitCollectionDidChange(previous);
  if (!previous || previous->horizontalSizeClass != traitCollection().horizontalSizeClass) setNeedsLayout();
}

}
