/*
 * Remembers an element of a collection view by its layout attributes instead of its view, since
 * views come and go with scrolling. The collection view creates a part for a view that it displays
 * and notes it in parts_; follow() then adapts the path to changes of the content, and view() and
 * frame() look up the present state when asked.
 */
#include "Platform/UIKit/Collections/CollectionPart.h"

#include <algorithm>
#include <utility>

#include "Platform/UIKit/Collections/UICollectionView.h"

namespace CorvinaKit {

Ref<CollectionPart> UICollectionView::partShownBy(const UICollectionReusableView& view) {
  const auto shown =
      std::ranges::find_if(displayed_, [&](auto& each) { return each.isDisplayed && each.view.get() == &view; });
  if (shown == displayed_.end()) return nullptr;
  auto part = make<CollectionPart>(Weak<UICollectionView>(strong(this)), shown->attributes);
  parts_.push_back(part);
  return part;
}

void CollectionPart::init(Weak<UICollectionView> page, UICollectionViewLayoutAttributes place) {
  page_ = std::move(page);
  place_ = std::move(place);
}

Ref<UICollectionView> CollectionPart::page() const { return isGone_ ? nullptr : page_.lock(); }

Ref<UICollectionReusableView> CollectionPart::view() const {
  const auto page = this->page();
  const auto* shown = page ? page->displayed(place_) : nullptr;
  return shown ? shown->view : nullptr;
}

bool CollectionPart::isFar() const {
  const auto page = this->page();
  const auto& path = place_.indexPath;  // others may stand there, or none, once the page has been loaded anew
  // Having no view isn't enough: the path must still exist, and the page must be in a window.
  return page && page->window() && !page->displayed(place_) && path.item() < page->numberOfItems(path.section());
}

std::optional<CGRect> CollectionPart::frame() const {
  const auto page = this->page();
  return page ? page->placeOf(place_) : std::nullopt;
}

void CollectionPart::pointAt(CGRect rect) {
  pointedAt_ = rect;
  if (const auto page = page_.lock()) page->reading_.reset();
}

void CollectionPart::follow(const UICollectionViewUpdate& update) {
  // Paths build on each other, so updates have to arrive in order and without gaps. Once gone, a
  // part stays gone, even if a new item takes its old path.
  const auto path = isGone_ ? std::nullopt : update.newPath(place_);
  isGone_ = !path;
  if (isGone_) pointedAt_.reset();
  if (path) place_.indexPath = *path;
}

}
