#pragma once

#include "AppFamily/Names.h"
#include "Platform/UIKit/Collections/UICollectionReusableView.h"

namespace CorvinaKit {

class UIActivityIndicatorView;

namespace CorvinaStoreUI {

// Turns below a page while the next one loads. The owner starts the indicator; it stops when the footer leaves.
class InfiniteScrollFooterView : public UICollectionReusableView {
 public:
  using UICollectionReusableView::init;
  void init(CGRect frame) override;
  const Ref<UIActivityIndicatorView>& activityIndicator() const { return activityIndicator_; }

  CGSize sizeThatFits(CGSize size) const override;
  CGSize intrinsicContentSize() const override;
  void layoutSubviews() override;
  void prepareForReuse() override;
  void willMoveToWindow(UIWindow* window) override;
  void willMoveToSuperview(UIView* superview) override;

 private:
  CGFloat height() const;

  Ref<UIActivityIndicatorView> activityIndicator_{};
};

}

}
