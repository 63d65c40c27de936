// A line with some room above and below.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {

class DividerView : public UIView {
 public:
  enum class Style { smallLockup, featuredCardList, regular, dividerOnly };  // how much room

  using UIView::init;
  void init(CGRect frame) override;
  UIEdgeInsets separatorInset() const { return separatorInset_; }
  void setSeparatorInset(UIEdgeInsets inset);  // left is where the text begins, also from right to left
  Style style() const { return style_; }
  void setStyle(Style style) { style_ = style; }
  CGSize sizeThatFits(CGSize size) const override;
  void layoutSubviews() override;

 private:
  Ref<UIView> separatorView_{};
  UIEdgeInsets separatorInset_{};
  Style style_ = Style::regular;
};

}
