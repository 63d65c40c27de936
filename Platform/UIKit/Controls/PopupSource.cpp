/*
 * Remembers a place as shares of a view's size, so that it can be found again after the view has
 * moved or changed its size. Inside a list it also keeps the list's part and the way down to the
 * view, as the list may show that part with another view later. placeIn() first looks up the
 * current view and then turns the shares back into a rectangle.
 */
#include "Platform/UIKit/Controls/PopupSource.h"

#include <algorithm>
#include <utility>

#include "Platform/UIKit/Collections/CollectionPart.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

PopupSource::PopupSource(Ref<UIView> view, std::optional<CGRect> rect) {
  if (!view) return;
  auto place = rect.value_or(view->bounds());
  const auto list = rect ? as<UICollectionView>(view) : nullptr;  // whose rows stand there, as for a menu
  const auto row = list ? list->indexPathForItem({place.midX(), place.midY()}) : std::nullopt;
  if (const auto cell = row ? list->cellForItem(*row) : nullptr) {
    place = cell->convertFrom(place, view.get());
    view = cell;
  }
  view_ = view;
  const auto [width, height] = view->bounds().size;
  // In a view of 200 by 100, a place of 100 by 40 at (50, 20) becomes 0.5 by 0.4 at (0.25, 0.2). A
  // view without a size keeps the default, which is all of it.
  if (width > 0 && height > 0)
    share_ = {place.minX() / width, place.minY() / height, place.width() / width, place.height() / height};

  const auto shown = nearest<UICollectionReusableView>(*view);
  const auto page = shown ? nearest<UICollectionView>(*shown) : nullptr;
  part_ = page ? page->partShownBy(*shown) : nullptr;
  if (!part_) return;
  part_->pointAt(shown->convertFrom(place, view.get()));
  for (auto inner = view; inner != shown; inner = inner->superview()) {
    const auto siblings = inner->superview()->subviews();
    // The walk goes upwards, so each index is put in front: the third subview of the first subview
    // gives {0, 2}.
    way_.insert(way_.begin(), std::ranges::find(siblings, inner) - siblings.begin());
  }
}

Ref<UIView> PopupSource::view() const {
  const auto view = view_.lock();
  const auto shown = part_ ? part_->view() : nullptr;
  // The remembered view counts only while it is inside what the part shows now.
  return !part_ || (shown && view && shown->contains(*view)) ? view : shown ? viewIn(shown) : nullptr;
}

// Rows of another kind stand for themselves.
Ref<UIView> PopupSource::viewIn(const Ref<UIView>& part) const {
  auto view = part;
  for (const auto place : way_) {
    const auto inside = view->subviews();
    if (place >= inside.size()) return part;
    view = inside[place];
  }
  return view;
}

std::optional<CGRect> PopupSource::placeIn(const UIView& container) const {
  const auto view = this->view();
  // Two views without a window would compare as equal, hence the separate test.
  if (!view || !view->window() || view->window() != container.window()) return std::nullopt;
  const auto [width, height] = view->bounds().size;
  const CGRect place{share_.minX() * width, share_.minY() * height, share_.width() * width, share_.height() * height};
  return view->convertTo(place, &container);
}

}
