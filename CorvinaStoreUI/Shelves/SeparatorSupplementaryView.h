// A line one pixel thick, along its top.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/UIKit/Collections/UICollectionReusableView.h"

namespace CorvinaStoreUI {

class SeparatorSupplementaryView : public UICollectionReusableView {
 public:
  // Registration and layout items must both use this kind to find the view.
  static constexpr const char* elementKind = "Separator";
  using UICollectionReusableView::init;
  void init(CGRect frame) override;
  // Keeps the width it is offered; only the height is its own.
  CGSize sizeThatFits(CGSize size) const override;
  CGSize intrinsicContentSize() const override;
  void layoutSubviews() override;

 private:
  // Made in init, and placed inside the layout margins.
  Ref<UIView> lineView_{};
};

}
