/*
 * Centres an activity indicator in a footer whose height comes from the text size, and stops it on
 * reuse and on leaving a window or superview.
 */
#include "CorvinaStoreUI/Shelves/InfiniteScrollFooterView.h"

#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Text/Dimension.h"
#include "Platform/UIKit/UIActivityIndicatorView.h"

namespace CorvinaKit::CorvinaStoreUI {

void InfiniteScrollFooterView::init(CGRect frame) {
  // Made before the base init, so that an override called from there would find it.
  activityIndicator_ = make<UIActivityIndicatorView>(UIActivityIndicatorView::Style::medium);
  UICollectionReusableView::init(frame);
  setLayoutMargins({});
  setBackgroundColor(Theme::backgroundColor());
  addSubview(activityIndicator_);
}

// Both sizes below use this, so manual layout and constraints get the same height.
CGFloat InfiniteScrollFooterView::height() const { return Dimension::sectionFooterHeight().value(traitCollection()); }
CGSize InfiniteScrollFooterView::sizeThatFits(CGSize size) const { return {size.width, height()}; }
CGSize InfiniteScrollFooterView::intrinsicContentSize() const { return {noIntrinsicMetric, height()}; }

void InfiniteScrollFooterView::layoutSubviews() {
  UICollectionReusableView::layoutSubviews();
  const auto size = activityIndicator_->sizeThatFits(bounds().size);
  // An indicator of 20 by 20 in a footer of 320 by 32 lies at 150, 6.
  activityIndicator_->setFrame({{bounds().midX() - size.width / 2, bounds().midY() - size.height / 2}, size});
}

void InfiniteScrollFooterView::prepareForReuse() {
  UICollectionReusableView::prepareForReuse();
  activityIndicator_->stopAnimating();
}
void InfiniteScrollFooterView::willMoveToWindow(UIWindow* window) {
  UICollectionReusableView::willMoveToWindow(window);
  // Null means that the footer leaves; a move to another window lets the indicator turn on.
  if (!window) activityIndicator_->stopAnimating();
}
void InfiniteScrollFooterView::willMoveToSuperview(UIView* superview) {
  UICollectionReusableView::willMoveToSuperview(superview);
  if (!superview) activityIndicator_->stopAnimating();
}

}
