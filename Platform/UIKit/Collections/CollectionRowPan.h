// The gesture that pulls a row of a collection view aside to show its actions, or takes it to another place.
#pragma once

#include <optional>

#include "Platform/Foundation/IndexPath.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/UIKit/Controls/UIPanGestureRecognizer.h"

namespace CorvinaKit {

class CADisplayLink;
class RowActionsView;
class UICollectionReusableView;
class UICollectionView;
class UICollectionViewCell;
struct UIContextualAction;

class CollectionRowPan : public UIPanGestureRecognizer {
 public:
  void init(Weak<UICollectionView> page);
  bool isWanted() const;  // the row under the finger can go in this direction
  bool isMove(const UIGestureRecognizer& of) const;  // it would take the row elsewhere
  bool onlyCloses() const { return onlyCloses_; }  // the touch has closed a row and does nothing more

  // A row pulled aside.
  bool isOpen() const { return openRow_ != nullptr; }
  bool isOpen(const UICollectionReusableView& row) const;
  bool revealActions(const IndexPath& indexPath, bool leading);  // false: the row offers none
  void close();
  void closeAtOnce();  // nobody sees the row any more
  void placeActions();  // after the open row
  void removeRow();  // the open one, whose item has gone: it goes on out of sight, and the gap closes

  // A row that follows the pointer, lifted above the others. They make room for it, and at its edges the page scrolls.
  bool beginMove(const IndexPath& indexPath);
  void continueMove(CGPoint to);
  void endMove();
  const Ref<UICollectionViewCell>& movedRow() const { return movedRow_; }  // none while nothing is moved
  void placeRows();  // after each layout of the page

 protected:
  void touchesBegan(UITouch& touch, UIEvent& event) override;

 private:
  void panned();
  bool isSideways() const;
  bool revealsLeading(const UICollectionView& page) const;  // actions, in this direction
  bool layOutActions(const IndexPath& indexPath, bool leading);  // beside the row, which doesn't move yet
  void perform(const UIContextualAction& action);
  void follow(CGFloat by);
  void letGo();  // the row opens or closes, whichever way it was moving
  void pullAside(CGFloat by);  // the row and its actions; 0: back again
  void pullAsideAnimated(CGFloat by);
  IndexPath dropTarget(UICollectionView& page, const IndexPath& from) const;
  void scrollAtEdges(CADisplayLink* link);

  Weak<UICollectionView> page_{};
  Ref<UICollectionViewCell> openRow_{}, movedRow_{};
  Ref<RowActionsView> actions_{};
  CGFloat pulledBy_ = 0, openBy_ = 0;  // now, and with all actions in sight; to the left negative
  bool onlyCloses_ = false;
  Ref<UIView> plate_{};  // below what the moved row shows
  CGPoint pointer_{};  // from the corner of what is seen of the page
  std::optional<IndexPath> target_{};  // where the others have made room
  Ref<CADisplayLink> frames_{};  // of the move
};

}
