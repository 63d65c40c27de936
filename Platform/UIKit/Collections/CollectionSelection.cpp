#include "Platform/UIKit/Collections/CollectionSelection.h"

#include <algorithm>
#include <utility>

#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"

namespace CorvinaKit {

bool CollectionSelection::isSeveral() const { return page_.isEditing() ? allowsSeveralDuringEditing : allowsSeveral; }

std::vector<IndexPath> CollectionSelection::shown() const {
  std::vector<IndexPath> paths;
  for (auto& path : selected_)
    if (path.item() < page_.numberOfItems(path.section())) paths.push_back(path);
  return paths;
}

void CollectionSelection::set(const IndexPath& indexPath, bool isSelected) {
  const auto path = indexPath;  // it may lie in the set itself
  if (isSelected) {
    selected_.insert(path);
  } else {
    selected_.erase(path);
  }
  if (auto cell = page_.cellForItem(path)) cell->setSelected(isSelected);
}

void CollectionSelection::select(const IndexPath& indexPath) {
  if (!isSeveral())
    for (auto& other : std::set(selected_))
      if (other != indexPath) set(other, false);
  set(indexPath, true);
}
void CollectionSelection::deselect(const IndexPath& indexPath) { set(indexPath, false); }
void CollectionSelection::deselectAll() {
  for (auto& path : std::set(selected_)) set(path, false);
}

void CollectionSelection::follow(const UICollectionViewUpdate& update) {
  std::set<IndexPath> selected;
  for (auto& path : selected_)
    if (auto newPath = update.newIndexPath(path)) selected.insert(*newPath);
  selected_ = std::move(selected);
  if (pressed_) pressed_ = update.newIndexPath(*pressed_);
  if (clicked_) clicked_ = update.newIndexPath(*clicked_);
}

bool CollectionSelection::press(const IndexPath& indexPath) {
  const auto keep = strong(&page_);
  if (indexPath.item() >= page_.numberOfItems(indexPath.section())) return false;
  if (page_.isEditing() && !allowsSeveralDuringEditing) return false;
  const auto receiver = page_.collectionDelegate();
  if (receiver && !receiver->shouldHighlightItemAt(page_, indexPath)) return false;
  pressed_ = indexPath;
  if (auto cell = page_.cellForItem(indexPath)) cell->setHighlighted(true);
  return true;
}

void CollectionSelection::release(bool isTap) {
  const auto path = std::exchange(pressed_, std::nullopt);
  if (!path) return;
  const auto keep = strong(&page_);
  const bool isMac = page_.traitCollection().userInterfaceIdiom == UIUserInterfaceIdiom::mac;
  const auto modifiers = InputDispatcher::shared().modifiers();
  const bool keepsOthers = isSeveral() && (page_.isEditing() || !isMac || modifiers & KeyModifiers::command);
  const bool isRange = isSeveral() && isMac && modifiers & KeyModifiers::shift && clicked_ && contains(*clicked_) &&
                       clicked_->section() == path->section();
  const bool deselects = isTap && !isRange && keepsOthers && contains(*path);
  const bool selects = isTap && !deselects && mayBeSelected(*path);
  if (auto cell = page_.cellForItem(*path)) cell->setHighlighted(false);
  if (deselects) changeByHand(*path, false);
  if (!selects) return;
  const auto first = isRange ? std::min(*clicked_, *path) : *path, last = isRange ? std::max(*clicked_, *path) : *path;
  if (!isRange) clicked_ = path;
  if (!keepsOthers)
    for (auto& other : std::set(selected_))
      if (other < first || last < other) changeByHand(other, false);
  for (auto item = first.item(); item <= last.item(); ++item) {
    const IndexPath each(item, first.section());
    if (each == *path || (!contains(each) && mayBeSelected(each))) changeByHand(each, true);
  }
}

bool CollectionSelection::mayBeSelected(const IndexPath& indexPath) const {
  if (indexPath.item() >= page_.numberOfItems(indexPath.section())) return false;
  const auto receiver = page_.collectionDelegate();
  return !receiver || receiver->shouldSelectItemAt(page_, indexPath);
}

void CollectionSelection::changeByHand(const IndexPath& indexPath, bool isSelected) {
  set(indexPath, isSelected);
  const auto receiver = page_.collectionDelegate();
  if (!receiver) return;
  if (isSelected) {
    receiver->didSelectItemAt(page_, indexPath);
  } else {
    receiver->didDeselectItemAt(page_, indexPath);
  }
}

}
