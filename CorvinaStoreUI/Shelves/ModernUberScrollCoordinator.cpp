/*
 * Turns the scroll position of a page into the look of its large header and navigation bar. A
 * scroll passes through only while the coordinator is active and the bar still exists. The update
 * then informs the cell, works out how far the page can scroll and hands both bar and cell to the
 * configuration for the cell's current style.
 */
#include "CorvinaStoreUI/Shelves/ModernUberScrollCoordinator.h"

#include <utility>

#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Models/Headers.h"
#include "CorvinaStoreUI/Controls/FadableNavigationBar.h"
#include "CorvinaStoreUI/Headers/UberCell.h"
#include "Platform/UIKit/Controllers/UINavigationItem.h"
#include "Platform/UIKit/UIScrollView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

const UberScrollConfiguration& preset(UberStyle style) {
  switch (style) {
    case UberStyle::standard:
    case UberStyle::channel:
      return UberScrollConfiguration::standard();
    case UberStyle::episode:
      return UberScrollConfiguration::episodeHeader();
    case UberStyle::room:
      return UberScrollConfiguration::room();
    default:
      return UberScrollConfiguration::horizontalHeader();
  }
}

}

void ModernUberScrollCoordinator::init(Weak<UberCell> cell, Weak<FadableNavigationBar> navigationBar,
                                       const Ref<UIScrollView>& scrollView,
                                       StatusBarStyleHandler statusBarStyleHandler) {
  cell_ = std::move(cell);
  navigationBar_ = std::move(navigationBar);
  statusBarStyleHandler_ = std::move(statusBarStyleHandler);
  // Has to come last, because it already uses the cell, the bar and the handler.
  if (scrollView) scrollViewDidScroll(*scrollView);
}

const UberScrollConfiguration& ModernUberScrollCoordinator::configuration(UberStyle style) {
  const auto found = scrollConfigurations_.find(style);
  if (found != scrollConfigurations_.end()) return found->second;
  // The result is kept, so an override changed later is seen only by a new coordinator.
  const bool isInternal = MCRBuildTypeIsAnyOf({MCRBuildTypeDebug, MCRBuildTypeInternal});
  const auto changed = isInternal ? UberScrollConfiguration::debugOverride(style) : std::nullopt;
  // References into a std::map stay valid when other styles are added.
  return scrollConfigurations_.emplace(style, changed.value_or(preset(style))).first->second;
}

void ModernUberScrollCoordinator::update(UIScrollView& scrollView, const Ref<UINavigationItem>& navigationItem) {
  const auto cell = cell_.lock();
  const auto navigationBar = navigationBar_.lock();
  if (!cell || !navigationBar) return;
  cell->offsetChanged(scrollView);
  const auto inset = scrollView.adjustedContentInset();
  // The furthest distance from the top: content of 3000 in a view of 800 without insets gives
  // 2200. It is negative when the content does not fill the view.
  const auto greatestOffset = scrollView.contentSize().height + inset.top + inset.bottom - scrollView.bounds().height();
  configuration(cell->uberStyle())
      .apply(scrollView.distanceFromTop(), greatestOffset, cell->uberHeight(), *cell, *navigationBar, navigationItem,
             statusBarStyleHandler_);
}

void ModernUberScrollCoordinator::scrollViewDidScroll(UIScrollView& scrollView) {
  const auto navigationBar = navigationBar_.lock();
  if (isActive_ && navigationBar) update(scrollView, navigationBar->topNavigationItem());
}

}
