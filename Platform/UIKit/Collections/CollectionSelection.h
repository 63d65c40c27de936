// What is selected in a collection view, and which item a finger presses just now.
#pragma once

#include <optional>
#include <set>
#include <vector>

#include "Platform/Foundation/IndexPath.h"

namespace CorvinaKit {

class UICollectionView;
struct UICollectionViewUpdate;

class CollectionSelection {
 public:
  explicit CollectionSelection(UICollectionView& page) : page_(page) {}
  bool allowsSeveral = false, allowsSeveralDuringEditing = false;

  bool contains(const IndexPath& indexPath) const { return selected_.contains(indexPath); }
  std::vector<IndexPath> shown() const;  // ascending, without those that closed outlines hide
  void select(const IndexPath& indexPath);  // by code: the delegate isn't told, as with the next two
  void deselect(const IndexPath& indexPath);
  void deselectAll();
  void forget() { selected_.clear(); }  // before all cells are made anew
  void follow(const UICollectionViewUpdate& update);

  bool press(const IndexPath& indexPath);  // by a finger; false: this item can't be selected
  void release(bool isTap);

 private:
  bool isSeveral() const;
  void set(const IndexPath& indexPath, bool isSelected);
  bool mayBeSelected(const IndexPath& indexPath) const;
  void changeByHand(const IndexPath& indexPath, bool isSelected);

  UICollectionView& page_;
  std::set<IndexPath> selected_{};  // may hold items that are hidden in closed outlines
  std::optional<IndexPath> pressed_{};
  std::optional<IndexPath> clicked_{};  // where a range begins
};

}
