// New data: what is still there keeps its view, height, selection and sideways position under its new index path.
#include <algorithm>
#include <utility>

#include "Platform/UIKit/Collections/CollectionRowPan.h"
#include "Platform/UIKit/Collections/CollectionStripView.h"
#include "Platform/UIKit/Collections/UICollectionView.h"

void UICollectionView::reloadData() {
  whenNoPassRuns([this] {
    selection_.forget();
    reload([](auto&) { return true; });
  });
}
void UICollectionView::reloadSections(const IndexSet& sections) {
  whenNoPassRuns([this, sections] { reload([&](auto& path) { return sections.contains(path.section()); }); });
}

void UICollectionView::reload(const std::function<bool(const IndexPath&)>& isConcerned) {
  dropReady();
  closeSwipeActions();
  counts_.reset();
  std::vector<Shown> kept;
  for (auto& shown : std::exchange(displayed_, {}))
    (isConcerned(shown.attributes.indexPath) ? ending_ : kept).push_back(shown);
  displayed_ = std::move(kept);
  anchor_.reset();
  layout_->doubtHeights();
  layout_->invalidateLayout();
}

void UICollectionView::performUpdate(std::function<UICollectionViewUpdate()> change, Block completion) {
  whenNoPassRuns(
      [this, change = std::move(change), completion = std::move(completion)] { apply(change(), completion); });
}

bool UICollectionView::hasKeptOrder() const {
  std::vector<IndexPath> cells;
  for (auto& shown : displayed_)
    if (shown.attributes.representedElementCategory == Attributes::Category::cell)
      cells.push_back(shown.attributes.indexPath);
  return std::ranges::is_sorted(cells);
}

void UICollectionView::apply(const UICollectionViewUpdate& update, Block completion) {
  dropReady();
  counts_.reset();
  using Category = Attributes::Category;
  auto newPath = [&](const Attributes& old) -> std::optional<IndexPath> {
    auto& path = old.indexPath;
    if (path.count() < 2) return path;
    if (old.representedElementCategory != Category::cell && !old.hangsOnItem) {
      auto section = update.newSection(path.section());
      return section ? std::optional(IndexPath(0, *section)) : std::nullopt;
    }
    if (update.reloaded.contains(path)) return std::nullopt;
    auto newPath = update.newIndexPath(path);
    bool isHidden = newPath && newPath->item() >= numberOfItems(newPath->section());  // in a closed outline
    return isHidden ? std::nullopt : newPath;
  };
  std::vector<Shown> kept;
  for (auto& shown : std::exchange(displayed_, {})) {
    if (auto path = newPath(shown.attributes)) {
      shown.attributes.indexPath = *path;
      if (shown.view) shown.view->setNeedsLayout();  // what is below the row may have been opened or closed
      kept.push_back(shown);
    } else {
      const bool isOpen = shown.view && rowPan_->isOpen(*shown.view);
      if (isOpen && update.newIndexPath(shown.attributes.indexPath)) closeSwipeActions();  // its item stays
      shown.isGone = true;
      ending_.push_back(shown);
    }
  }
  displayed_ = std::move(kept);
  anchor_ = hasKeptOrder() ? anchorOfReader() : std::nullopt;  // else someone is sorting what he sees
  selection_.follow(update);
  for (auto& strip : strips_)
    if (strip->section() != NSNotFound) strip->setSection(update.newSection(strip->section()).value_or(NSNotFound));
  layout_->follow(update);
  if (!window()) {
    if (completion) completion();
    return;
  }
  if (completion) completions_.push_back(std::move(completion));
  isGliding_ = update.animated && areAnimationsEnabled();
  if (!isLayingOut()) layoutIfNeeded();
}
