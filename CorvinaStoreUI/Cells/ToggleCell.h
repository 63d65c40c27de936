/*
 * Declares a self-sizing shelf cell whose segmented control shows and changes a stored boolean.
 * init has to run before applyModel, which uses the control without checking for null.
 */
#pragma once

#include "AppFamily/MercatorKit/Models/ToggleCellModel.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/SelfSizingCell.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "Platform/Foundation/Combine/AnyCancellable.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"

namespace CorvinaKit {

class UISegmentedControl;

namespace CorvinaStoreUI {

// A choice between two titles that the app keeps: the second one stands for true.
class ToggleCell : public SelfSizingCell<UICollectionViewCell>, public TypedShelfUIKitCell<ToggleCellModel> {
 public:
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  using SelfSizingCell::init;
  void init(CGRect frame) override;
  const Ref<UISegmentedControl>& segmentedControl() const { return segmentedControl_; }
  void applyModel(const Ref<ToggleCellModel>& model) override;

 protected:
  std::optional<CellLayout> cellLayout() override;

 private:
  void segmentedControlTapped();

  // Kept after applyModel because a tap needs its defaults key; null until then.
  Ref<ToggleCellModel> item_{};
  Ref<UISegmentedControl> segmentedControl_{};
  // Ends with the cell or with the next model, whichever comes first.
  Combine::AnyCancellable defaultsSubscription_{};
};

}

}
