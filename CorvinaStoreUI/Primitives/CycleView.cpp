/*
 * Moves between hosted views by exchanging their constraints and animating the layout. The order
 * of hosting decides the direction of a slide. show fades in a view when there is no current one
 * and slides otherwise; hide passes on to show while another view is visible and fades out the
 * last one. The current view changes at once, before its animation ends, so calls may overlap, and
 * a view that leaves is removed at the end only if it hasn't been placed again.
 */
#include "CorvinaStoreUI/Primitives/CycleView.h"

#include <algorithm>

#include "AppFamily/CorvinaUI/Layout.h"
#include "Platform/UIKit/UIViewAnimation.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

void change(Block changes, Block completion) {
  // Starting from the current state lets a quick switch go on from where the views are on screen.
  // The completion ignores whether the animation finished, so an interrupted one is reported too.
  UIView::animate(0.3, 0, UIViewAnimationOptions::allowUserInteraction | UIViewAnimationOptions::beginFromCurrentState,
                  std::move(changes), [completion = std::move(completion)](bool) {
                    if (completion) completion();
                  });
}

}

void CycleView::init() {
  UIView::init({});
  setClipsToBounds(true);
}

void CycleView::host(const Ref<UIView>& view, const NSDirectionalEdgeInsets& insets,
                     std::uint32_t edgesForLayoutMargins) {
  // Hosting a view twice keeps its first insets and position. A new entry may move the others in
  // memory, so a pointer from hosted() must not be kept across this call.
  if (!hosted(view)) hosted_.push_back({view, insets, edgesForLayoutMargins});
}

std::vector<Ref<UIView>> CycleView::hostedViews() const {
  std::vector<Ref<UIView>> views;
  for (const auto& hosted : hosted_) views.push_back(hosted.view);
  return views;
}

void CycleView::show(const Ref<UIView>& view, Block completion) {
  const auto next = hosted(view);
  if (next) next->isHidden = false;
  // A view that isn't hosted or is already current needs no animation, and the completion runs
  // before this method returns.
  if (!next || view == currentView_) {
    if (completion) completion();
    return;
  }
  addSubview(view);
  view->setTranslatesAutoresizingMaskIntoConstraints(false);
  if (const auto current = hosted(currentView_)) return slide(*current, *next, std::move(completion));
  // Place and size are settled before the animation, so that just the alpha changes in it.
  view->setAlpha(0);
  put(*next, Place::inside);
  view->layoutIfNeeded();
  currentView_ = view;
  change([view] { view->setAlpha(1); }, std::move(completion));
}

Ref<UIView> CycleView::hide(const Ref<UIView>& view, Block completion) {
  const auto hidden = hosted(view);
  // Marked before the visible views are collected, so that it can't be chosen as its own
  // successor. For a view that isn't current the mark is all that changes.
  if (hidden) hidden->isHidden = true;
  if (!hidden || view != currentView_) {
    if (completion) completion();
    return nullptr;
  }
  std::vector<Ref<UIView>> visible;
  for (const auto& hosted : hosted_)
    if (!hosted.isHidden) visible.push_back(hosted.view);
  if (!visible.empty()) {
    const std::size_t position = hidden - hosted_.data(), after = position + 1;
    const auto next = visible[(after > visible.size() ? position - 1 : after) % visible.size()];
    show(next, std::move(completion));
    return next;
  }
  // Cleared before the fade, so a show that comes during it fades its view in instead of sliding
  // against the one that leaves.
  currentView_ = nullptr;
  change([view] { view->setAlpha(0); }, removal(*hidden, std::move(completion)));
  return nullptr;
}

CycleView::Hosted* CycleView::hosted(const Ref<UIView>& view) {
  const auto found = std::ranges::find(hosted_, view, &Hosted::view);
  return found == hosted_.end() ? nullptr : &*found;
}

void CycleView::put(Hosted& hosted, Place place) {
  const auto& [view, insets, edges, isHidden, old] = hosted;
  // The old constraints go first, since they would conflict with the new ones. `old` refers to the
  // stored list, which is replaced at the end.
  NSLayoutConstraint::deactivate(old);
  auto constraints = layoutMarginsSubviewConstraints(*this, view, insets, edges);
  // Outside, the view keeps its horizontal constraints but hangs on the opposite edge of the
  // cycle. With a height of 50 and insets of 5 above and below it is 40 high, and starts at 50
  // when below or at -40 when above.
  if (place != Place::inside) {
    std::erase_if(constraints, [](const auto& constraint) {
      const auto attribute = constraint->first().attribute;
      return attribute == NSLayoutAttribute::top || attribute == NSLayoutAttribute::bottom;
    });
    constraints.push_back(place == Place::below ? view->topAnchor().constraintEqualTo(bottomAnchor())
                                                : view->bottomAnchor().constraintEqualTo(topAnchor()));
    constraints.push_back(view->heightAnchor().constraintEqualTo(heightAnchor(), 1, -insets.top - insets.bottom));
  }
  NSLayoutConstraint::activate(constraints);
  hosted.constraints = std::move(constraints);
}

void CycleView::slide(Hosted& from, Hosted& to, Block completion) {
  // Both are elements of the same vector, so their addresses compare in the order of hosting.
  const bool isForward = &to > &from;
  put(to, isForward ? Place::below : Place::above);
  // Fixes the starting position of the incoming view. Without this layout it would move in from
  // wherever it was last; the constraints set after it take effect in the animated layout.
  performWithoutAnimation([this] { layoutIfNeeded(); });
  put(from, isForward ? Place::above : Place::below);
  put(to, Place::inside);
  currentView_ = to.view;
  // An earlier hide may have left it at 0.
  to.view->setAlpha(1);
  change([this] { layoutIfNeeded(); }, removal(from, std::move(completion)));
}

Block CycleView::removal(const Hosted& hosted, Block completion) {
  // Copies the constraints as they are now, so call this after the view has been put in its final
  // place. Each placement makes new ones; if the lists differ later, the view is in use again and
  // stays. The completion runs either way.
  return [view = hosted.view, placed = hosted.constraints, self = weak(this), completion = std::move(completion)] {
    const auto cycle = self.lock();
    const auto hosted = cycle ? cycle->hosted(view) : nullptr;
    if (hosted && hosted->constraints == placed) view->removeFromSuperview();
    if (completion) completion();
  };
}

}
