// What stands beside the content of a row: a sign, a button, a handle or a short text.
#pragma once

#include <optional>
#include <string>

#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Collections/UICellAccessory.h"
#include "Platform/UIKit/Controls/UIControl.h"

namespace CorvinaKit {

class UICollectionView;
class UIPanGestureRecognizer;

class CellAccessoryView : public UIControl {
 public:
  using UIControl::init;
  void init(const UICellAccessory& accessory);
  const UICellAccessory& accessory() const { return accessory_; }
  bool isLeading() const;
  struct Row {  // that it stands in
    bool isSelected = false, isExpanded = false, isUnderPointer = false;
    bool isFilled = false;  // with the tint
    bool operator==(const Row&) const = default;
  };
  void update(const Row& row);
  CGSize sizeThatFits(CGSize size) const override;
  void layoutSubviews() override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;
  std::optional<std::string> accessibilityHint() const override;  // which row it deletes

 private:
  using Kind = UICellAccessory::Kind;
  void show();
  void tapped();
  void dragged(UIPanGestureRecognizer* pan);

  UICellAccessory accessory_{};
  Ref<UIView> sign_{};
  Row row_{};
};

}
