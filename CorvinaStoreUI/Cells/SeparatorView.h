// A hairline at the bottom of its layout margins, which are zero at first.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaStoreUI {

class SeparatorView : public UIView {
 public:
  using UIView::init;
  void init(CGRect frame) override;
  CGSize sizeThatFits(CGSize size) const override;
  CGSize intrinsicContentSize() const override;
  void layoutSubviews() override;

 private:
  Ref<UIView> line_{};
};

}
