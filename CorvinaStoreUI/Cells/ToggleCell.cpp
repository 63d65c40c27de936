/*
 * Binds a two-segment control to a boolean in the shared user defaults. applyModel sets the titles
 * and subscribes to the model's key, so the stored value picks the segment, and a change of
 * segment writes the value back under the same key. The cell keeps no on or off state of its own.
 */
#include "CorvinaStoreUI/Cells/ToggleCell.h"

#include <algorithm>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/UIKit/Controls/UISegmentedControl.h"

namespace CorvinaKit::CorvinaStoreUI {

ShelfCell ToggleCell::shelfCell(const ModernShelf::ItemPresentation&, const UITraitCollection&) {
  return {.layout = ShelfGrid{.cellHeight = {.absolute = 40}, .usesEstimatedHeight = true}};
}

void ToggleCell::init(CGRect frame) {
  UICollectionViewCell::init(frame);
  segmentedControl_ = make<UISegmentedControl>(std::vector<std::string>{"off", "on"});
  segmentedControl_->addTarget(TargetAction(this, &ToggleCell::segmentedControlTapped), UIControl::Event::valueChanged);
  contentView()->addSubview(segmentedControl_);
}

void ToggleCell::applyModel(const Ref<ToggleCellModel>& model) {
  item_ = model;
  segmentedControl_->setTitle(model->firstTitle(), 0);
  segmentedControl_->setTitle(model->secondTitle(), 1);
  segmentedControl_->setAccessibilityLabel(model->accessibilityTitle());
  // Takes the place of the last subscription, so a reused cell no longer follows the key of its
  // former model.
  defaultsSubscription_ =
      sharedUserDefaults()->boolPublisher(model->defaultsKey()).sink(weakly(this, [](ToggleCell& cell, bool isOn) {
        cell.segmentedControl_->setSelectedSegmentIndex(isOn ? 1 : 0);
      }));
  setNeedsLayout();
}

void ToggleCell::segmentedControlTapped() {
  // Index 1 is stored as true, and anything else, no selection included, as false.
  if (item_) sharedUserDefaults()->set(item_->defaultsKey(), segmentedControl_->selectedSegmentIndex() == 1);
}

std::optional<CellLayout> ToggleCell::cellLayout() {
  const auto area = contentView()->bounds();
  const auto fitting = segmentedControl_->sizeThatFits(area.size);
  // Spans the cell in compact traits and is otherwise no wider than it needs: a fitting width of
  // 120 in an area of 300 gives x = 150 - 60 = 90.
  const auto width = isCompact(traitCollection()) ? area.width() : std::min(fitting.width, area.width());
  const auto x = roundToViewScale(area.midX() - width / 2, *this);
  return CellLayout{{{segmentedControl_, {x, 0, width, area.height()}}}, fitting.height};
}

}
