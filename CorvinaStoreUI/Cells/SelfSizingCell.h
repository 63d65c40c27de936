// Cells that know their own height. One function says where the views of a cell stand and how much room they need: the
// cell is laid out by it, and the list gets its height from it, anew whenever a text changes.
//
//   class ToggleCell : public SelfSizingCell<UICollectionViewCell>, … {
//    protected:
//     std::optional<CellLayout> cellLayout() override;
#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "AppFamily/Names.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"

namespace CorvinaKit::CorvinaStoreUI {

struct CellLayout {
  struct Place {
    Ref<UIView> view{};
    CGRect frame{};  // in the content, from its leading edge
  };
  std::vector<Place> places{};
  CGFloat height = 0;  // that the cell needs at its present width
};

template <class Cell> class SelfSizingCell : public Cell {  // a UICollectionViewCell or a UICollectionViewListCell
 public:
  using Cell::init;
  UICollectionViewLayoutAttributes preferredLayoutAttributesFitting(
      const UICollectionViewLayoutAttributes& attributes) override {
    auto preferred = attributes;
    if (const auto layout = measured()) preferred.frame.size.height = *(height_ = layout->height);
    return preferred;
  }
  void subviewDidInvalidateIntrinsicContentSize(UIView& subview) override {
    Cell::subviewDidInvalidateIntrinsicContentSize(subview);
    if (!isLayingOut_) this->setNeedsLayout();
  }
  void layoutMarginsDidChange() override {
    Cell::layoutMarginsDidChange();
    this->setNeedsLayout();
  }
  void layoutSubviews() override {
    Cell::layoutSubviews();
    const auto layout = measured();
    if (!layout) return;
    isLayingOut_ = true;
    for (const auto& [view, frame] : layout->places) view->setFrame(leadingRect(frame, *this->contentView()));
    isLayingOut_ = false;
    const auto old = std::exchange(height_, layout->height);
    if (old && old != height_) this->invalidateIntrinsicContentSize();
  }

 protected:
  virtual std::optional<CellLayout> cellLayout() = 0;  // none before there is something to show

 private:
  std::optional<CellLayout> measured() {
    isLayingOut_ = true;
    auto layout = cellLayout();
    isLayingOut_ = false;
    return layout;
  }

  std::optional<CGFloat> height_{};  // that it needed last
  bool isLayingOut_ = false;  // views that get a new size report it; meanwhile that isn't a change
};

}
