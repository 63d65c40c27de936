/*
 * Turns the layout passes of an otherwise idle view into calls of the view provider's adjust().
 * New safe area insets or a new horizontal size class merely ask for layout, and layoutSubviews()
 * then compares the size and size class of now with those it saw last.
 */
#include "CorvinaStoreUI/Pages/CollectionViewBackgroundAdjustHackView.h"

#include <utility>

#include "AppFamily/CorvinaUI/SizeClass.h"
#include "CorvinaStoreUI/Shelves/CollectionViewProvider.h"
#include "Platform/UIKit/Collections/UICollectionView.h"

namespace CorvinaKit::CorvinaStoreUI {

void CollectionViewBackgroundAdjustHackView::init(Weak<CollectionViewProvider> viewProvider,
                                                  Weak<UICollectionView> collectionView) {
  viewProvider_ = std::move(viewProvider);
  collectionView_ = std::move(collectionView);
  UIView::init(CGRect{});
}

void CollectionViewBackgroundAdjustHackView::layoutSubviews() {
  UIView::layoutSubviews();
  const auto viewProvider = viewProvider_.lock();
  const auto collectionView = collectionView_.lock();
  if (!viewProvider || !collectionView) return;
  const CGSize size{PageSize::of(*collectionView).width, bounds().height()};
  const Seen now{size, traitCollection().horizontalSizeClass};
  // exchange() stores the new values before the call, so a layout pass set off from within
  // adjust() finds them equal and doesn't call it again. seen_ starts empty, which differs from
  // any value, so the first pass that gets here reports.
  if (std::exchange(seen_, now) != now) viewProvider->adjust(*collectionView, now.size, now.horizontalSizeClass);
}

void CollectionViewBackgroundAdjustHackView::safeAreaInsetsDidChange() {
  UIView::safeAreaInsetsDidChange();
  setNeedsLayout();
}

void CollectionViewBackgroundAdjustHackView::traitCollectionDidChange(
    const std::optional<UITraitCollection>& previous) {
  UIView::traitCollectionDidChange(previous);
  if (!previous || previous->horizontalSizeClass != traitCollection().horizontalSizeClass) setNeedsLayout();
}

}
