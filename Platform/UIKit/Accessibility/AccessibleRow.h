// A cell and the list that it stands in: whether it can be chosen, and what else can be done with it.
#pragma once

#include <optional>
#include <vector>

#include "Platform/Foundation/IndexPath.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/UIKit/Collections/UICellAccessory.h"
#include "Platform/UIKit/UIAccessible.h"

namespace CorvinaKit {

class CollectionPart;
class UICollectionView;
class UICollectionViewListCell;
class UITableView;

class AccessibleRow {
 public:
  explicit AccessibleRow(const Ref<UIView>& view);
  explicit AccessibleRow(const CollectionPart& item);  // also one that is too far away for a view
  bool exists() const { return path_.has_value(); }  // the view is a cell of a list
  bool canBeChosen() const;  // notes and headings can't
  bool isSelected() const;
  bool staysSelected() const;  // it is, as those of the Mac's lists: the next click does what a double click does
  bool takesSelectionAlong() const;  // there, where one of its kind is selected, the arrow keys choose the next one
  std::optional<bool> isExpanded() const;  // one that folds those below it; else none
  std::optional<bool> isTicked() const;  // one that has a tick while its list is edited; else none
  void choose() const;  // or fold
  void takeSelection() const;  // as the arrow keys do: unless it folds, or has it alone
  std::optional<CGPoint> spaceBelow() const;  // the last row of the list, on screen
  std::vector<UIAccessibilityCustomAction> actions() const;  // the actions that others find by pulling the row aside

 private:
  bool takesTaps() const, isInListOfMac() const;
  Ref<UICollectionViewListCell> cellWith(UICellAccessory::Kind accessory) const;  // none if it has no such

  Ref<UICollectionView> collection_{};
  Ref<UITableView> table_{};
  std::optional<IndexPath> path_{};
};

Ref<UIView> rowAround(Ref<UIView> view);  // the view itself, or the one that it stands in; none: it is in no list

}
