// What stands beside the content of a row: a sign, a button, a handle or a short text.
#pragma once

#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Collections/UICellAccessory.h"
#include "Platform/UIKit/Controls/UIControl.h"

class UICollectionView;
class UIHoverGestureRecognizer;
class UIPanGestureRecognizer;

class CellAccessoryView : public UIControl {
 public:
  using UIControl::init;
  void init(const UICellAccessory& accessory);
  const UICellAccessory& accessory() const { return accessory_; }
  bool isLeading() const;
  void update(bool isRowSelected, bool isRowExpanded, bool isRowFilled);  // filled: with the tint
  CGSize sizeThatFits(CGSize size) const override;
  void layoutSubviews() override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

 private:
  using Kind = UICellAccessory::Kind;
  void show();
  void tapped();
  void pointerMoved(UIHoverGestureRecognizer* pointer);
  void dragged(UIPanGestureRecognizer* pan);

  UICellAccessory accessory_{};
  Ref<UIView> sign_{};
  bool isRowSelected_ = false, isRowExpanded_ = false, isRowFilled_ = false, isUnderPointer_ = false;
};
