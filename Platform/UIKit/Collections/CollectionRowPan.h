// Pulls a row of a collection view aside, where its actions are, or takes it elsewhere with the pointer.
#pragma once

#include <optional>

#include "Platform/Foundation/IndexPath.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/UIKit/Controls/UIPanGestureRecognizer.h"

class RowActionsView;
class UICollectionReusableView;
class UICollectionView;
class UICollectionViewCell;

class CollectionRowPan : public UIPanGestureRecognizer {
 public:
  void init(Weak<UICollectionView> page);
  bool isWanted() const;  // by the row below it, in this direction
  bool isMove(const UIGestureRecognizer& of) const;  // it would take the row elsewhere

  // A row pulled aside.
  bool isOpen() const { return openRow_ != nullptr; }
  bool isOpen(const UICollectionReusableView& row) const;
  bool revealActions(const IndexPath& indexPath, bool leading);  // false: the row offers none
  void close();

  // A row that follows the pointer; the others stay.
  bool beginMove(const IndexPath& indexPath);
  void continueMove(CGPoint to);
  void endMove();

 private:
  void panned();
  bool isSideways() const;
  bool revealsLeading(const UICollectionView& page) const;  // actions, in this direction
  void pullAside(CGFloat by);  // the row and its actions; 0: back again
  std::optional<IndexPath> dropTarget(const UICollectionView& page, const IndexPath& from) const;

  Weak<UICollectionView> page_{};
  Ref<UICollectionViewCell> openRow_{}, movedRow_{};
  Ref<RowActionsView> actions_{};
  CGPoint dropPoint_{};
};
