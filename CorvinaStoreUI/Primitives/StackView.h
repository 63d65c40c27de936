// Places its visible subviews in a row or column, frame by frame, without constraints.
#pragma once

#include <optional>
#include <vector>

#include "AppFamily/Names.h"
#include "Platform/UIKit/Layout/UIStackView.h"

namespace CorvinaKit::CorvinaStoreUI {

class StackView : public UIView {
 public:
  using Axis = UIStackView::Axis;
  using Alignment = UIStackView::Alignment;
  using Distribution = UIStackView::Distribution;
  Axis axis() const { return axis_; }  // horizontal
  void setAxis(Axis axis) { change(axis_, axis); }
  Alignment alignment() const { return alignment_; }  // fill; first baselines aren't aligned
  void setAlignment(Alignment alignment) { change(alignment_, alignment); }
  std::optional<Distribution> distribution() const { return distribution_; }  // only equal spacing has an effect
  void setDistribution(std::optional<Distribution> distribution) { change(distribution_, distribution); }
  CGFloat spacing() const { return spacing_; }
  void setSpacing(CGFloat spacing) { change(spacing_, spacing); }
  CGFloat effectiveSpacing() const;  // of the subviews as they are now
  std::vector<Ref<UIView>> visibleSubviews() const;
  CGSize sizeThatFits(CGSize size) const override;
  void layoutSubviews() override;

 private:
  template <class T> void change(T& property, T value) {
    property = value;
    setNeedsLayout();
  }
  bool isVertical() const { return axis_ == Axis::vertical; }
  CGFloat along(CGSize size) const { return isVertical() ? size.height : size.width; }
  CGFloat across(CGSize size) const { return isVertical() ? size.width : size.height; }
  CGSize fittingSize(const UIView& subview, CGSize size) const;  // no larger across the stack
  CGFloat lengthBelow(const UIView& subview) const;  // last baselines lie on the bottom edge, what is below hangs out
  void sizeVisibleSubviews(), positionVisibleSubviews(), alignVisibleSubviews();

  std::optional<Distribution> distribution_{};
  Axis axis_ = Axis::horizontal;
  Alignment alignment_ = Alignment::fill;
  CGFloat spacing_ = 0;
};

}
