/*
 * Stacks headers, rows and footers from top to bottom at the heights the delegate gives, without
 * measuring a view. `prepare` builds `elements_` anew in that order through `add`, which lets
 * `contentSize_` grow along, and then marks the rows that have a separator. The lookups read what
 * the last `prepare` has left, by kind and path or by area, and a new separator style changes just
 * the marks. The header and footer view at the end carries a content view that fills it.
 */
#include "Platform/UIKit/Collections/UICollectionViewTableLayout.h"

#include <algorithm>
#include <utility>

#include "Platform/UIKit/Collections/UICollectionView.h"

namespace CorvinaKit {

using Category = UICollectionViewLayoutAttributes::Category;

void UICollectionViewTableLayout::setSeparatorStyle(SeparatorStyle style) {
  separatorStyle_ = style;
  placeSeparators();
}

void UICollectionViewTableLayout::prepare() {
  auto view = collectionView();
  if (!view) return;
  elements_.clear();
  contentSize_ = {view->bounds().width(), 0};
  auto heights = as<UICollectionViewDelegateTableLayout>(view->delegate());
  // A delegate that gives no heights leaves an empty page, as the old elements are gone by now.
  if (!heights) return;
  add(UICollectionViewTableElementKindHeader, {}, heights->heightForHeaderViewInTableLayout(*view));
  for (NSInteger section = 0; section < view->numberOfSections(); section++) {
    add(UICollectionElementKindSectionHeader, {0, section}, heights->heightForHeaderInSection(*view, section));
    for (NSInteger row = 0; row < view->numberOfItems(section); row++)
      add(std::nullopt, {row, section}, heights->heightForRowAt(*view, {row, section}));
    add(UICollectionElementKindSectionFooter, {0, section}, heights->heightForFooterInSection(*view, section));
  }
  add(UICollectionViewTableElementKindFooter, {}, heights->heightForFooterViewInTableLayout(*view));
  placeSeparators();
}

void UICollectionViewTableLayout::add(std::optional<std::string> elementKind, IndexPath indexPath, CGFloat height) {
  // Written as a negation so that a height that isn't a number is turned away too, along with zero
  // and negative ones.
  if (!(height > 0)) return;  // no view
  Attributes attributes;
  if (elementKind) attributes.representedElementCategory = Category::supplementaryView;
  attributes.representedElementKind = std::move(elementKind);
  attributes.indexPath = std::move(indexPath);
  // The height so far is where the next element starts: after a header of 80 and one of 30, the
  // first row is at 110. This keeps `elements_` sorted from top to bottom.
  attributes.frame = {0, contentSize_.height, contentSize_.width, height};
  elements_.push_back(std::move(attributes));
  contentSize_.height += height;
}

// Under every row but a section's last.
void UICollectionViewTableLayout::placeSeparators() {
  auto view = collectionView();
  if (!view) return;
  using Visibility = UIListSeparatorConfiguration::Visibility;
  UIListSeparatorConfiguration separators{.bottomSeparatorVisibility = Visibility::visible};
  for (auto& attributes : elements_) {
    auto& path = attributes.indexPath;
    // Of two rows, item 0 is below 2 - 1 and has a separator, item 1 has none.
    bool hasSeparator = separatorStyle_ == SeparatorStyle::singleLine &&
                        attributes.representedElementCategory == Category::cell &&
                        path.item() < view->numberOfItems(path.section()) - 1;
    attributes.separators = hasSeparator ? std::optional(separators) : std::nullopt;
  }
  view->setNeedsLayout();
}

CGSize UICollectionViewTableLayout::contentSize() const { return contentSize_; }

std::optional<UICollectionViewLayoutAttributes> UICollectionViewTableLayout::find(
    const std::optional<std::string>& elementKind, const IndexPath& indexPath) const {
  // The path alone isn't enough: a section's header, its footer and its first row share one. Rows
  // are those without a kind.
  auto found = std::ranges::find_if(elements_, [&](auto& attributes) {
    return attributes.indexPath == indexPath && attributes.representedElementKind == elementKind;
  });
  return found == elements_.end() ? std::nullopt : std::optional(*found);
}
std::optional<UICollectionViewLayoutAttributes> UICollectionViewTableLayout::layoutAttributesForItem(
    const IndexPath& indexPath) const {
  return find(std::nullopt, indexPath);
}
std::optional<UICollectionViewLayoutAttributes> UICollectionViewTableLayout::layoutAttributesForSupplementaryElement(
    const std::string& elementKind, const IndexPath& indexPath) const {
  return find(elementKind, indexPath);
}

std::vector<UICollectionViewLayoutAttributes> UICollectionViewTableLayout::layoutAttributesForElements(
    CGRect in) const {
  // A binary search, which relies on the order `add` has kept. Elements that merely touch the area
  // are left out: for 80 to 110, one that ends at 80 and one that starts at 110.
  auto first = std::ranges::partition_point(elements_, [&](auto& each) { return each.frame.maxY() <= in.minY(); });
  auto last = std::find_if(first, elements_.end(), [&](auto& each) { return each.frame.minY() >= in.maxY(); });
  return {first, last};
}

// Headers and footers.

void UICollectionViewTableHeaderFooterView::init(CGRect frame) {
  UICollectionReusableView::init(frame);
  contentView_ = make<UIView>(bounds());
  // A view made for a reuse identifier starts with an empty frame, so its content view gets its
  // size by growing along.
  contentView_->setAutoresizingMask(AutoresizingMask::flexibleWidth | AutoresizingMask::flexibleHeight);
  addSubview(contentView_);
}
void UICollectionViewTableHeaderFooterView::init(const std::string& reuseIdentifier) {
  init(CGRect());
  setReuseIdentifier(reuseIdentifier);
}
Ref<UIView> UICollectionViewTableHeaderFooterView::contentView() const { return contentView_; }

}
