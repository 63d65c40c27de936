/*
 * Finds the index path of a cell once, when the object is made, and answers all questions from
 * that path and its list. Without a path the answers are no or none, and choosing does nothing.
 * Tables only take part in whether a row can be chosen and in choosing it; the rest is for
 * collection views. A row that refuses taps may still fold, so isExpanded() decides both whether
 * such a row can be chosen and what choose() does.
 */
#include "Platform/UIKit/Accessibility/AccessibleRow.h"

#include <algorithm>
#include <string>
#include <utility>

#include "Platform/Foundation/SystemText.h"
#include "Platform/UIKit/Collections/CollectionPart.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Collections/UICollectionViewDataSource.h"
#include "Platform/UIKit/Collections/UICollectionViewListCell.h"
#include "Platform/UIKit/Collections/UITableView.h"
#include "Platform/UIKit/Collections/UITableViewCell.h"

namespace CorvinaKit {

// Stops at the innermost cell that its list has an index path for; a cell without one is passed
// over. Null goes in and comes out as null.
Ref<UIView> rowAround(Ref<UIView> view) {
  while (view && !AccessibleRow(view).exists()) view = view->superview();
  return view;
}

// A cell outside a list, or one that its list doesn't know, leaves path_ empty, and then exists()
// is false.
AccessibleRow::AccessibleRow(const Ref<UIView>& view) {
  const auto cell = as<UICollectionViewCell>(view);
  const auto tableCell = as<UITableViewCell>(view);
  if (cell && (collection_ = nearest<UICollectionView>(*view))) path_ = collection_->indexPath(*cell);
  if (tableCell && (table_ = nearest<UITableView>(*view))) path_ = table_->indexPath(*tableCell);
}

AccessibleRow::AccessibleRow(const CollectionPart& item) : collection_(item.page()) {
  if (collection_) path_ = item.place().indexPath;
}

bool AccessibleRow::canBeChosen() const {
  if (!path_) return false;
  if (table_) return table_->cellForRow(*path_)->selectionStyle() != UITableViewCell::SelectionStyle::none;
  const auto cell = collection_->cellForItem(*path_);
  if (cell && cell->accessibilityTraits() & UIAccessibilityTraits::staticText) return false;
  // Asks whether isExpanded() has a value, not which: a folded row gives false inside the optional
  // and can still be chosen.
  return takesTaps() || isExpanded();
}

// Who is asked whether to select a row may already act.
bool AccessibleRow::takesTaps() const {
  // Needs collection_ and path_, so callers check these first. Without a delegate every row takes
  // taps.
  const auto receiver = collection_->collectionDelegate();
  return !receiver || receiver->shouldHighlightItemAt(*collection_, *path_);
}

bool AccessibleRow::isSelected() const {
  return path_ && collection_ && std::ranges::count(collection_->indexPathsForSelectedItems(), *path_) > 0;
}
bool AccessibleRow::isInListOfMac() const {
  return path_ && collection_ && !collection_->isEditing() &&
         collection_->traitCollection().userInterfaceIdiom == UIUserInterfaceIdiom::mac;
}
bool AccessibleRow::staysSelected() const { return isInListOfMac() && isSelected(); }

// As a sidebar, where each row that is selected opens a page.
static bool hasFoldingRows(const UICollectionView& list) {
  // Asks only the first item of each section, and skips empty sections, which have none.
  const auto source = list.dataSource();
  for (NSInteger section = 0; source && section < list.numberOfSections(); ++section)
    if (list.numberOfItems(section) > 0 && source->isExpanded(IndexPath(0, section))) return true;
  return false;
}
// In a list with folding rows, a row has to be selected itself, or fold while anything is
// selected. In other lists one selected row in the same section is enough.
bool AccessibleRow::takesSelectionAlong() const {
  if (!isInListOfMac()) return false;
  const auto selected = collection_->indexPathsForSelectedItems();
  if (hasFoldingRows(*collection_)) return isSelected() || (isExpanded() && !selected.empty());
  return std::ranges::any_of(selected, [this](auto& each) { return each.section() == path_->section(); });
}

Ref<UICollectionViewListCell> AccessibleRow::cellWith(UICellAccessory::Kind accessory) const {
  const auto cell = path_ && collection_ ? as<UICollectionViewListCell>(collection_->cellForItem(*path_)) : nullptr;
  const bool hasIt = cell && std::ranges::count(cell->accessories(), accessory, &UICellAccessory::kind) > 0;
  return hasIt ? cell : nullptr;
}

// A value means that pressing the row folds or unfolds it. Rows that take taps have none, even
// with the arrow, as the tap is theirs.
std::optional<bool> AccessibleRow::isExpanded() const {
  const auto cell = cellWith(UICellAccessory::Kind::outlineDisclosure);
  if (!cell || cell->isEditing() || takesTaps()) return {};
  const auto receiver = collection_->collectionDelegate();
  const auto source = collection_->dataSource();
  if (!source || (receiver && !receiver->canFocusItemAt(*collection_, *path_))) return {};
  return source->isExpanded(*path_);
}

std::optional<bool> AccessibleRow::isTicked() const {
  const auto cell = cellWith(UICellAccessory::Kind::multiselect);
  return cell && cell->isEditing() ? std::optional(cell->isSelected()) : std::nullopt;
}

void AccessibleRow::choose() const {
  if (!path_) return;
  if (table_) return table_->tapRow(*path_);
  // The data source needs no check here: isExpanded() has a value only if there is one.
  if (const auto isOpen = isExpanded()) return collection_->dataSource()->setExpanded(*path_, !*isOpen);
  collection_->tapItem(*path_);
}

// Of two selected rows, either is still chosen, as it doesn't have the selection alone. A row that
// folds is left as it is, open or not.
void AccessibleRow::takeSelection() const {
  const bool hasIt = isSelected() && collection_->indexPathsForSelectedItems().size() == 1;
  if (!hasIt && !isExpanded()) choose();
}

// One point above the lower edge of what the list shows. With bounds from 0 to 600 that is 599:
// contents 400 high leave space there, contents 650 high don't.
std::optional<CGPoint> AccessibleRow::spaceBelow() const {
  if (!path_ || !collection_) return {};
  const auto list = collection_->bounds();
  const CGPoint lowest{list.midX(), list.maxY() - 1};
  if (lowest.y <= collection_->contentSize().height) return {};
  return collection_->convertToScreen({lowest, {}}).origin;
}

std::vector<UIAccessibilityCustomAction> AccessibleRow::actions() const {
  std::vector<UIAccessibilityCustomAction> actions;
  if (!path_ || !collection_) return actions;
  // The handlers return nothing, but a custom action has to say whether it worked; a missing
  // handler counts as done.
  const auto offer = [&](std::string name, Block run) {
    actions.push_back({std::move(name), [run = std::move(run)] {
                         if (run) run();
                         return true;
                       }});
  };
  for (const bool leading : {true, false})
    if (const auto pulled = collection_->collectionViewLayout()->swipeActions(*path_, leading))
      for (auto& action : pulled->actions) offer(action.title, action.handler);

  const auto source = collection_->dataSource();
  const bool isMac = collection_->traitCollection().userInterfaceIdiom == UIUserInterfaceIdiom::mac;
  if (!source || !(isMac || collection_->isEditing()) || !source->canMoveItemAt(*path_)) return actions;
  // Moves stay within the section. Of three items, the first has no "Move Up" and the last no
  // "Move Down", as 2 + 1 is no longer below 3.
  for (const auto& [name, by] : {std::pair{"Move Up", -1}, {"Move Down", 1}}) {
    const IndexPath to(path_->item() + by, path_->section());
    if (to.item() < 0 || to.item() >= collection_->numberOfItems(to.section()) || !source->canMoveItemAt(to)) continue;
    // Both paths are fixed now, so the actions have to be asked for again after the list changes.
    // The list is held weakly and may be gone by then.
    offer(systemText(name), weakly(collection_.get(), [from = *path_, to](UICollectionView& list) {
            if (const auto source = list.dataSource()) source->moveItem(from, to);
            list.setNeedsLayout();
          }));
  }
  return actions;
}

}
