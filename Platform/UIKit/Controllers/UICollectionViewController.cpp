/*
 * Puts a collection view that fills the page into the controller's view and, if asked, clears its
 * selection whenever the page is about to appear.
 */
#include "Platform/UIKit/Controllers/UICollectionViewController.h"

#include <utility>

#include "Platform/UIKit/Collections/UICollectionView.h"

namespace CorvinaKit {

void UICollectionViewController::init(Ref<UICollectionViewLayout> layout) {
  UIViewController::init();
  // Kept until loadView, which makes the collection view with it.
  layout_ = std::move(layout);
}
Ref<UICollectionView> UICollectionViewController::collectionView() const { return collectionView_; }
Ref<UIScrollView> UICollectionViewController::contentScrollView() { return collectionView_; }
void UICollectionViewController::setClearsSelectionOnViewWillAppear(bool clears) {
  clearsSelectionOnViewWillAppear_ = clears;
}

void UICollectionViewController::loadView() {
  UIViewController::loadView();
  collectionView_ = make<UICollectionView>(view()->bounds(), layout_);
  collectionView_->setAutoresizingMask(UIView::AutoresizingMask::flexibleWidth |
                                       UIView::AutoresizingMask::flexibleHeight);
  view()->addSubview(collectionView_);
}

void UICollectionViewController::viewWillAppear(bool animated) {
  UIViewController::viewWillAppear(animated);
  // The collection view is null until loadView has run, so this does nothing for a page without
  // one.
  if (clearsSelectionOnViewWillAppear_ && collectionView_) collectionView_->deselectAllItems(animated);
}

}
