/*
 * Picks what gets the focus by trying the latest path, then the kept ones from the newest back,
 * then whatever lies beyond the page. Each page has at most one kept path.
 */
#include "Platform/UIKit/Accessibility/FocusHistory.h"

namespace CorvinaKit {

void FocusHistory::keep(const FocusPath& path) {
  std::erase_if(paths_, [&](auto& each) { return each.isOnPageOf(path); });
  paths_.push_back(path);
}

void FocusHistory::followPlaces() {
  for (auto& each : paths_) each.followPlace();
}

Ref<UIAccessible> FocusHistory::find(const FocusPath& latest, const KeyboardStops& stops) {
  const auto search = [&](const FocusPath& path) {
    const auto same = path.find(stops);
    return same ? same : path.successor(stops);
  };
  if (const auto here = search(latest)) return here;
  for (auto former = paths_.end(); former != paths_.begin();) {
    const auto back = search(*--former);
    if (!back) continue;
    // Drops the path that was used and all newer ones.
    paths_.erase(former, paths_.end());
    return back;
  }
  const auto& lastOnPage = latest.isInMenu() && !paths_.empty() ? paths_.back() : latest;
  const auto first = lastOnPage.firstBeyond(stops);
  if (first) keep(latest);
  return first;
}

}
