/*
 * Scrolls a collection view section by section until the keyboard finds a stop beyond the one it
 * started from. The constructor notes the section and the scroll offset; revealBeyond() then lets
 * a copy wander, so the original still knows where it began and can scroll back. After a step the
 * application is updated and a new KeyboardStops is read, because the views that scrolling brings
 * weren't there before.
 */
#include "Platform/UIKit/Accessibility/PageSection.h"

#include <utility>

#include "Platform/UIKit/Accessibility/KeyboardStops.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Collections/UICollectionViewDelegate.h"
#include "Platform/UIKit/UIApplication.h"

namespace CorvinaKit {

static Ref<UICollectionReusableView> partAround(const UIView& view) {
  return nearest<UICollectionReusableView>(const_cast<UIView&>(view));
}

// A row that only shows that more is coming isn't gone to: that would load it.
static bool holdsElements(UICollectionView& page, NSInteger section) {
  const auto receiver = page.collectionDelegate();
  // Without a delegate one item is enough. A section without items never holds any.
  for (NSInteger item = 0; item < page.numberOfItems(section); ++item) {
    const IndexPath path(item, section);
    if (!receiver || receiver->canFocusItemAt(page, path) || receiver->shouldHighlightItemAt(page, path)) return true;
  }
  return false;
}

PageSection::PageSection(const Ref<UIView>& view) {
  const auto part = view ? partAround(*view) : nullptr;
  page_ = part ? nearest<UICollectionView>(*part) : nullptr;
  // The other methods test page_ first, so the remaining fields may keep their defaults.
  if (!page_) return;
  isAtRow_ = as<UICollectionViewCell>(part) != nullptr;
  section_ = part->layoutAttributes().indexPath.section();
  offset_ = page_->contentOffset();
}

bool PageSection::isInPage(const UIView& view) const { return page_ && page_->contains(view); }

bool PageSection::isFollowedBy(const UIView& view, int by) const {
  const auto part = isInPage(view) ? partAround(view) : nullptr;
  if (!part) return false;
  const auto sections = part->layoutAttributes().indexPath.section() - section_;
  // The product is positive when both point the same way: from section 2 to 1 with by = -1 gives
  // 1. Within one section, just a heading seen from a row lies before it.
  return sections * by > 0 || (sections == 0 && by < 0 && isAtRow_ && !as<UICollectionViewCell>(part));
}

bool PageSection::revealNext(int by) {
  if (!page_) return false;
  // The flag is cleared at the first try, so the next call goes on to the section before instead
  // of trying the same heading again.
  if (by < 0 && std::exchange(isAtRow_, false) && revealHeading()) return true;
  const auto exists = [&] { return section_ >= 0 && section_ < page_->numberOfSections(); };
  // section_ may run to -1 or to the number of sections, so exists() has to be asked before the
  // items are.
  do section_ += by;
  while (exists() && !holdsElements(*page_, section_));
  if (!exists()) return false;
  // There is at least one item here, since holdsElements() was true for this section.
  const IndexPath nearest(by > 0 ? 0 : page_->numberOfItems(section_) - 1, section_);
  if (page_->cellForItem(nearest)) return true;
  const auto& layout = *page_->collectionViewLayout();
  if (const auto shelf = layout.strip(section_)) {  // without turning it to its last card
    // Upwards the whole shelf is brought in; downwards its height is cut to that of its first
    // card.
    auto place = shelf->frame;
    // The title above it stays in sight.
    if (by > 0) place.size.height = layout.layoutAttributesForItem(nearest)->frame.height();
    page_->scrollRectToVisible(place);
  } else {
    page_->scrollToItem(nearest, UICollectionView::ScrollPosition::none, false);
  }
  UIApplication::shared()->update();
  return true;
}

bool PageSection::revealHeading() const {
  const auto& layout = *page_->collectionViewLayout();
  const auto first = layout.layoutAttributesForItem({0, section_});
  if (!first) return false;
  const auto height = page_->bounds().height();
  // Headings are looked for within one page height above the first item of the section.
  for (auto& each :
       layout.layoutAttributesForElements({0, first->frame.minY() - height, page_->bounds().width(), height})) {
    const bool isHeading =
        each.representedElementCategory == UICollectionViewLayoutAttributes::Category::supplementaryView &&
        each.indexPath.section() == section_ && !each.belongsToItem();
    // One that already has a view needs no scrolling, and the keyboard could reach it without
    // help.
    if (!isHeading || page_->supplementaryView(*each.representedElementKind, each.indexPath)) continue;
    page_->scrollRectToVisible(each.frame);
    UIApplication::shared()->update();
    return true;
  }
  return false;
}

Ref<UIAccessible> PageSection::revealBeyond(int by) const {
  const auto isBeyond = [&](auto& each) { return isFollowedBy(*each.view(), by); };
  // Goes on past sections whose stops don't lie wholly beyond, until revealNext() finds no more.
  for (auto far = *this; far.revealNext(by);) {
    const KeyboardStops stops;
    if (const auto found = stops.firstBeyond(by, isBeyond)) return stops[*found].source;
  }
  if (page_ && page_->contentOffset() != offset_) {
    page_->setContentOffset(offset_, false);
    UIApplication::shared()->update();
  }
  return nullptr;
}

Ref<UIAccessible> PageSection::revealStart() const {
  // The top is the negative inset: with an inset of 100, the page is at its start at -100.
  if (!page_ || page_->contentOffset().y <= -page_->adjustedContentInset().top) return nullptr;
  page_->scrollToTop(false);
  UIApplication::shared()->update();
  const KeyboardStops stops;
  const auto start = stops.first([&](auto& each) { return isInPage(*each.view()); });
  return start ? stops[*start].source : nullptr;
}

}
