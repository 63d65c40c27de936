/*
 * Keeps track of whether a layout has to be prepared, and whether in full or only for changes.
 * Invalidating asks for a full preparation, following an update for the lighter one; both only
 * mark the layout and ask the collection view for a pass, which then calls prepareAgain. The other
 * layout methods give the answers of a layout without elements, strips or swipe actions, which a
 * concrete layout replaces with its own.
 */
#include "Platform/UIKit/Collections/UICollectionViewLayout.h"

#include <utility>

#include "Platform/UIKit/Collections/UICollectionReusableView.h"
#include "Platform/UIKit/Collections/UICollectionView.h"

namespace CorvinaKit {

// Frames and other looks are left out, so an element is recognized after it has moved, and the
// pass can keep its view.
bool UICollectionViewLayoutAttributes::isSameElement(const UICollectionViewLayoutAttributes& other) const {
  return indexPath == other.indexPath && representedElementCategory == other.representedElementCategory &&
         representedElementKind == other.representedElementKind;
}
bool UICollectionViewLayoutAttributes::belongsToItem() const {
  return representedElementCategory == Category::cell || hangsOnItem;
}
std::optional<IndexPath> UICollectionViewUpdate::newPath(const UICollectionViewLayoutAttributes& old) const {
  auto& path = old.indexPath;
  // A path without both section and item can't be shifted by the update and stays as it is.
  if (path.count() < 2) return path;
  if (old.belongsToItem()) return newIndexPath(path);
  // What belongs to a section follows the section alone and gets item 0: if section 2 becomes 3,
  // its header goes to item 0 of section 3. No new section means the element has gone.
  const auto section = newSection(path.section());
  return section ? std::optional(IndexPath(0, *section)) : std::nullopt;
}

void UICollectionViewLayout::invalidateLayout() {
  isValid_ = false;
  isOutdated_ = true;
  if (auto view = collectionView()) view->setNeedsLayout();
}
bool UICollectionViewLayout::isValid() const { return isValid_; }
void UICollectionViewLayout::follow(const UICollectionViewUpdate& update) {
  // isOutdated_ isn't touched here, so a full preparation that is still due isn't lost to the
  // lighter one.
  carryOver(update);
  isValid_ = false;
  if (auto view = collectionView()) view->setNeedsLayout();
}
void UICollectionViewLayout::prepareAgain(bool isOutdated) {
  // Set before preparing, so a layout that invalidates itself meanwhile stays invalid.
  isValid_ = true;
  // The exchange must stand first: behind a true isOutdated it would be skipped, and the flag left
  // set would force another full preparation later.
  if (std::exchange(isOutdated_, false) || isOutdated) {
    prepare();
  } else {
    prepareChanges();
  }
}
Ref<UICollectionView> UICollectionViewLayout::collectionView() const { return collectionView_.lock(); }
void UICollectionViewLayout::setCollectionView(Weak<UICollectionView> view) {
  collectionView_ = std::move(view);
  invalidateLayout();
}

void UICollectionViewLayout::prepare() {}
void UICollectionViewLayout::prepareChanges() { prepare(); }
CGSize UICollectionViewLayout::contentSize() const { return {}; }
std::optional<UICollectionViewLayoutAttributes> UICollectionViewLayout::layoutAttributesForItem(
    const IndexPath&) const {
  return std::nullopt;
}
std::optional<UICollectionViewLayoutAttributes> UICollectionViewLayout::layoutAttributesForSupplementaryElement(
    const std::string&, const IndexPath&) const {
  return std::nullopt;
}
std::vector<UICollectionViewLayoutAttributes> UICollectionViewLayout::layoutAttributesForElements(CGRect) const {
  return {};
}
std::vector<UICollectionViewLayoutAttributes> UICollectionViewLayout::visibleElements(CGRect visible) const {
  return layoutAttributesForElements(visible);
}
// False means that no height has changed, so the pass goes on without searching its elements
// again.
bool UICollectionViewLayout::takePreferredAttributes(const Attributes&) { return false; }
void UICollectionViewLayout::carryOver(const UICollectionViewUpdate&) {}
std::optional<UISwipeActionsConfiguration> UICollectionViewLayout::swipeActions(const IndexPath&, bool) const {
  return std::nullopt;
}
Ref<UICollectionReusableView> UICollectionViewLayout::makeDecorationView(const std::string&, CGRect) const {
  return nullptr;
}
void UICollectionViewLayout::doubtHeights() {}
bool UICollectionViewLayout::doubtHeight(const Attributes&) { return false; }

std::optional<UICollectionViewStrip> UICollectionViewLayout::strip(NSInteger) const { return std::nullopt; }
std::vector<UICollectionViewLayoutAttributes> UICollectionViewLayout::visibleElementsInStrip(NSInteger, CGRect) const {
  return {};
}
void UICollectionViewLayout::stripDidScroll(NSInteger, CGPoint) {}
CGPoint UICollectionViewLayout::stripStop(NSInteger, CGPoint target) const { return target; }
void UICollectionViewLayout::stripDidShow(NSInteger, const std::vector<Attributes>&) const {}

}
