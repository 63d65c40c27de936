// Clips its content to rounded corners and draws a border on top of it.
#pragma once

#include <cstdint>

#include "AppFamily/Names.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {

using CornerStyle = CGCornerCurve;  // an arc is `circular`

class BorderView : public UIView {  // nothing but its border: neither background nor clipping nor touches
 public:
  using UIView::init;
  void init(CGRect frame) override;
  std::uint32_t roundedCorners() const;
  void setRoundedCorners(std::uint32_t);
  Ref<UIColor> backgroundColor() const override;
  void setBackgroundColor(Ref<UIColor>) override;
  bool clipsToBounds() const override;
  void setClipsToBounds(bool) override;
};

class RoundedCornerView : public UIView {
 public:
  using UIView::init;
  void init(CGRect frame) override;
  void setCornerRadius(CGFloat radius, CornerStyle style = CornerStyle::circular) override;
  virtual std::uint32_t roundedCorners() const;  // UIRectCorner; all
  virtual void setRoundedCorners(std::uint32_t);
  Ref<UIColor> borderColor() const;  // clear
  void setBorderColor(Ref<UIColor>);
  CGFloat borderWidth() const;  // 0: no border
  void setBorderWidth(CGFloat);
  Ref<BorderView> borderView() const;  // only while there is a border
  virtual Ref<UIView> borderContainerView();  // what the border lies around: the view itself

  // For content that gives its surroundings their shape: rounds this view, and the one around it if that is a
  // RoundedCornerView, too. Answers whether it is rounded now.
  virtual bool applyCornerRadius(CGFloat radius, CornerStyle style);
  void layoutSubviews() override;

 protected:
  virtual void updateCornerAppearance();  // of the border

 private:
  void setBorderView(Ref<BorderView>);

  Ref<BorderView> borderView_{};
  Ref<UIColor> borderColor_{};
  CGFloat borderWidth_ = 0;
};

}
