/*
 * Colours the background of a row by its selection or hover and joins selected rows into one
 * block. updateBackground paints the row, then updateNeighbors finds the cell and list around it,
 * looks just above and below, and exchanges states with the rows found there. Each row keeps its
 * own state and those of its two neighbors in backgrounds_; setBackgrounds derives the round
 * corners and the separator from them. A change of selection must be followed by updateBackground,
 * or the neighbors go on with the old state.
 */
#include "CorvinaStoreUI/Cells/CellWithBackground.h"

#include <utility>

#include "CorvinaStoreUI/Cells/ContainerCell.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Collections/UITableView.h"
#include "Platform/UIKit/Collections/UITableViewCell.h"
#include "Platform/UIKit/Layers/CALayer.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using State = CellWithBackgroundNeighbor::BackgroundState;

struct Row {  // where a view is shown
  Ref<UIView> cell{}, list{};  // none of both: nowhere yet
};

template <class List, class Cell> bool find(UIView& view, Row& row) {
  const auto cell = nearest<Cell>(view);
  const auto list = cell ? nearest<List>(*cell) : nullptr;
  // Being inside a list is not enough: until the list knows a path for the cell, it can't be asked
  // for what lies beside it.
  if (!list || !list->indexPath(*cell)) return false;
  row = {cell, list};
  return true;
}

Row rowOf(UIView& view) {
  Row row;
  // The second search runs only if the first fails, and a failed one leaves the row empty.
  if (!find<UICollectionView, UICollectionViewCell>(view, row)) find<UITableView, UITableViewCell>(view, row);
  return row;
}

Ref<UIView> cellAt(CGPoint point, const Ref<UIView>& list) {
  if (const auto collection = as<UICollectionView>(list)) {
    const auto path = collection->indexPathForItem(point);
    return path ? collection->cellForItem(*path) : nullptr;
  }
  // rowOf finds lists of two kinds, so what is not a collection is a table here.
  const auto table = as<UITableView>(list);
  const auto path = table->indexPathForRow(point);
  return path ? table->cellForRow(*path) : nullptr;
}

Ref<CellWithBackgroundNeighbor> neighbor(const Row& row, CGFloat y) {  // what is shown there, as the cell counts
  const auto cell = cellAt(row.list->convertFrom({row.cell->bounds().midX(), y}, row.cell.get()), row.list);
  // The point may still hit the row itself, which must not become its own neighbor.
  if (cell == row.cell) return nullptr;
  if (const auto neighbor = as<CellWithBackgroundNeighbor>(cell)) return neighbor;
  // The neighbor may be the cell or the view embedded in it, so both are tried.
  const auto container = as<ContainerCell>(cell);
  return container ? as<CellWithBackgroundNeighbor>(container->embeddedView()) : nullptr;
}

Ref<UIColor> colorOf(State state) {
  if (state == State::selected) return Theme::appTintColor();
  return state == State::hovered ? Theme::secondaryBackgroundColor() : Theme::backgroundColor();
}

}

void CellWithBackground::didChangeHover() {
  if (backgroundView()) updateBackground();
}

State CellWithBackgroundNeighbor::backgroundState() const {
  // Selection wins over hover, so a selected row keeps its colour under the pointer.
  if (isSelected()) return State::selected;
  return isHovering() ? State::hovered : State::none;
}

void CellWithBackgroundNeighbor::updateBackground() {
  const auto background = backgroundView();
  if (!background) return;
  background->setBackgroundColor(colorOf(backgroundState()));
  updateNeighbors(true);
}

// While a cell is configured, its list can't be asked for it yet: then this is for the next turn.
void CellWithBackgroundNeighbor::updateNeighbors(bool mayTryAgain) {
  const auto row = rowOf(dynamic_cast<UIView&>(*this));
  if (!row.cell) {
    // Tried again just once: the second call passes false, so a view outside any list doesn't come
    // back turn after turn.
    if (mayTryAgain)
      RunLoop::main().perform(weakly(this, [](CellWithBackgroundNeighbor& self) { self.updateNeighbors(false); }));
    return;
  }
  Backgrounds backgrounds{.me = backgroundState()};
  // Both sides learn of each other in one step. If row 2 is selected below row 1, the first call
  // sets below in row 1 and above in row 2. The copy keeps the other side of the neighbor as it
  // was.
  const auto meet = [&](CGFloat y, State Backgrounds::*side, State Backgrounds::*otherSide) {
    const auto other = neighbor(row, y);
    if (!other) return;
    auto theirs = other->backgrounds_;
    theirs.*otherSide = backgrounds.me;
    other->setBackgrounds(theirs);
    backgrounds.*side = theirs.me;
  };
  // One point outside the cell: for a height of 44 these are -1 and 45. Where nothing is found,
  // that side stays none.
  meet(-1, &Backgrounds::above, &Backgrounds::below);
  meet(row.cell->bounds().height() + 1, &Backgrounds::below, &Backgrounds::above);
  setBackgrounds(backgrounds);
}

void CellWithBackgroundNeighbor::setBackgrounds(const Backgrounds& backgrounds) {
  // The new states are stored before they are compared; corners and separator are touched only if
  // something changed.
  if (std::exchange(backgrounds_, backgrounds) == backgrounds) return;
  if (const auto background = backgroundView()) background->layer()->setMaskedCorners(maskedCorners());
  if (const auto cell = nearest<ContainerCell>(dynamic_cast<UIView&>(*this)))
    cell->setSeparatorHidden(backgrounds.me != State::none || backgrounds.below != State::none);
}

std::uint32_t CellWithBackgroundNeighbor::maskedCorners() const {
  // A row that is merely hovered stays round on its own, even beside a selected one.
  if (backgrounds_.me != State::selected) return UIRectCorner::allCorners;
  auto corners = UIRectCorner::allCorners;
  // In the middle of three selected rows both conditions hold, and no round corner is left.
  if (backgrounds_.above == State::selected) corners &= ~(UIRectCorner::topLeft | UIRectCorner::topRight);
  if (backgrounds_.below == State::selected) corners &= ~(UIRectCorner::bottomLeft | UIRectCorner::bottomRight);
  return corners;
}

}
