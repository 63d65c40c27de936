// Scrolling to an item: down the page, and sideways within its section.
#include <algorithm>

#include "Platform/UIKit/Collections/CollectionStripView.h"
#include "Platform/UIKit/Collections/UICollectionView.h"

namespace CorvinaKit {

// Position none moves the page just far enough down or up to show the item, then the strip
// sideways; the other positions leave the page where it is. An item past the section's end is
// ignored.
void UICollectionView::scrollToItem(const IndexPath& indexPath, ScrollPosition position, bool animated) {
  if (indexPath.item() >= numberOfItems(indexPath.section())) return;
  if (!isPassing_ && !isLayingOut()) layoutIfNeeded();
  if (position == ScrollPosition::none) {  // the others say only where it stands sideways
    scrollTarget_ = indexPath;
    // Passed as a function, so the offset can be worked out afresh from the layout's current
    // attributes.
    scrollTo([this, indexPath] { return offsetShowing(indexPath); }, animated);
    scrollTarget_.reset();
  }
  scrollSideways(indexPath, position, animated);
}

CGPoint UICollectionView::offsetShowing(const IndexPath& indexPath) const {
  auto offset = contentOffset();
  const auto attributes = layout_->layoutAttributesForItem(indexPath);
  if (!attributes) return offset;
  const auto inset = adjustedContentInset();
  const auto top = attributes->frame.minY() - inset.top;
  const auto bottom = attributes->frame.maxY() + inset.bottom - bounds().height();
  const auto lowest = contentSize().height + inset.bottom - bounds().height();
  // Moves as little as possible. In a view 500 high at offset 0, an item from 600 to 650 gives
  // 150. For an item taller than the view, its top wins.
  offset.y = std::max(std::min({std::max(offset.y, bottom), top, lowest}), -inset.top);
  return offset;
}

void UICollectionView::scrollSideways(const IndexPath& indexPath, ScrollPosition position, bool animated) {
  auto section = indexPath.section();
  auto strip = layout_->strip(section);
  auto item = layout_->layoutAttributesForItem(indexPath), first = layout_->layoutAttributesForItem({0, section});
  if (!strip || !item || !first) return;
  auto width = strip->frame.width(), end = strip->contentWidth - width, target = strip->offset.x;
  // The margin before the first item, measured from the side where reading starts.
  auto inset = isRightToLeft() ? strip->contentWidth - first->frame.maxX() : first->frame.minX();
  switch (position) {
    case ScrollPosition::left:
      target =
          isRightToLeft() ? end + item->frame.maxX() - first->frame.maxX() : item->frame.minX() - first->frame.minX();
      break;
    case ScrollPosition::centeredHorizontally:
      target = item->frame.midX() - width / 2;
      break;
    case ScrollPosition::none:
      target = std::min(std::max(target, item->frame.maxX() + inset - width), item->frame.minX() - inset);
      break;
  }
  // Content narrower than the view makes end negative; the offset is then 0.
  CGPoint offset{std::clamp(target, 0.0, std::max(end, 0.0)), 0};
  auto view = std::ranges::find(strips_, section, &CollectionStripView::section);
  if (view != strips_.end()) return (*view)->setContentOffset(offset, animated);
  // Without a strip view, the layout keeps the offset for later, unanimated.
  layout_->stripDidScroll(section, offset);
  setNeedsLayout();
}

}
