/*
 * Removes the shadow of a navigation bar and implements what callers need to fade and fill it.
 * Title, background progress and buttons belong to navigation items, so these methods work on the
 * item passed in or on the top one, and without an item they change nothing and return nothing.
 */
#include "CorvinaStoreUI/Controls/Bars/MXShadowlessNavigationBar.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "Platform/UIKit/Controllers/UINavigationItem.h"

namespace CorvinaKit::CorvinaStoreUI {

void MXShadowlessNavigationBar::init(CGRect frame) {
  UINavigationBar::init(frame);
  auto appearance = standardAppearance();
  appearance.shadowColor = nullptr;
  setStandardAppearance(std::move(appearance));
}

void MXShadowlessNavigationBar::pushItem(Ref<UINavigationItem> item, bool animated) {
  // The opacity belongs to the bar and not to an item, so a faded value would carry over to the
  // new title.
  setTitleOpacity(1);
  UINavigationBar::pushItem(std::move(item), animated);
}

TitleAndView MXShadowlessNavigationBar::titleAndView() const {
  const auto item = topItem();
  // Only text passes through here, so the view is null with or without an item.
  return {item ? item->title() : std::nullopt, nullptr};
}
void MXShadowlessNavigationBar::setTitleAndView(TitleAndView title) {
  if (const auto item = topItem()) item->setTitle(std::move(title.title));
}

void MXShadowlessNavigationBar::setAccessoryViews(std::vector<Ref<UIView>> views) {
  UINavigationBar::setAccessoryViews(std::move(views));
}

void MXShadowlessNavigationBar::setBackgroundOpacity(CGFloat opacity, const Ref<UINavigationItem>& navigationItem) {
  const auto item = navigationItem ? navigationItem : topItem();
  if (item) item->setManualScrollEdgeAppearanceProgress(opacity);
}

std::vector<Ref<UIBarButtonItem>> MXShadowlessNavigationBar::barButtonItems(
    const Ref<UINavigationItem>& navigationItem) const {
  const auto item = navigationItem ? navigationItem : topItem();
  if (!item) return {};
  auto items = item->leftBarButtonItems();
  // Left buttons come first, followed by the right ones in the order the item holds them.
  std::ranges::copy(item->rightBarButtonItems(), std::back_inserter(items));
  return items;
}

}
