/*
 * Brings the marked views below a root up to date in rounds: constraints from the bottom up, then
 * layout from the top down, until no mark is left or ten rounds are over. Flags in UIView say what
 * is due, and those for below lead down to marked descendants. A flag is cleared before the work
 * it stands for, so a mark set by a callback isn't lost but taken up later in the round or in the
 * next one.
 */
#include "Platform/UIKit/Layout/LayoutPass.h"

#include <utility>
#include <vector>

#include "Platform/Foundation/Logger.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Layout/ViewLayout.h"
#include "Platform/UIKit/UIView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

void LayoutPass::run(UIView& root) {
  // A callback may let go of the root.
  auto keep = strong(&root);
  root.followTraitsOutOfSight();
  constexpr int rounds = 10;
  // Called from within the root's own layout: the root isn't entered again, but its subviews are
  // placed and the marked ones laid out.
  if (root.isLayingOut_) ViewLayout::placeSubviews(root);
  for (int round = 0; isMarked(root); round++) {
    if (round == rounds) {
      dropMarks(root);
      break;
    }
    updateConstraints(root);
    layOut(root);
  }
  if (root.window_ == &root && !root.isLayingOut_) root.window_->didLayOut();
}

void LayoutPass::mark(UIView& view, UIView& host) {
  // Stops short of a view that is being laid out, since that one ends its layout with placeAgain.
  for (auto* each = &view; each && !each->isLayingOut_; each = each->superview_) {
    each->setNeedsLayout();
    if (each == &host) break;
  }
}

// A view in the middle of its layout is entered again only by the pass that is laying it out.
bool LayoutPass::wantsLayout(const UIView& view) { return view.needsLayout_ && !view.isLayingOut_; }
bool LayoutPass::isMarked(const UIView& view) {
  return wantsLayout(view) || view.needsLayoutBelow_ || view.needsUpdateConstraints_ ||
         view.needsUpdateConstraintsBelow_;
}

// Subviews may come, go and change their order in every callback; whoever is marked then is seen by the next round.
template <class Condition, class Action>
void LayoutPass::forEachBelow(UIView& view, Condition isWanted, Action action) {
  std::vector<Ref<UIView>> wanted;
  for (auto& subview : view.subviews_)
    if (isWanted(*subview)) wanted.push_back(subview);
  if (view.mask_ && isWanted(*view.mask_)) wanted.push_back(view.mask_);
  // A subview that an earlier callback took away or moved elsewhere is skipped.
  for (auto& subview : wanted)
    if (subview->above() == &view) action(*subview);
}

void LayoutPass::updateConstraints(UIView& view) {
  if (view.needsUpdateConstraintsBelow_) {
    view.needsUpdateConstraintsBelow_ = false;
    forEachBelow(
        view, [](auto& below) { return below.needsUpdateConstraints_ || below.needsUpdateConstraintsBelow_; },
        [](auto& below) { updateConstraints(below); });
  }
  // Comes last, so that a mark set from below still counts in this round.
  if (!view.needsUpdateConstraints_) return;
  view.needsUpdateConstraints_ = false;
  view.performAsCurrent([&] { view.updateConstraints(); });
}

void LayoutPass::layOut(UIView& view) {
  if (wantsLayout(view)) view.performAsCurrent([&] { layOutSubviews(view); });
  // Read after the view's own layout, which may have marked subviews.
  if (!view.needsLayoutBelow_) return;
  view.needsLayoutBelow_ = false;
  forEachBelow(
      view, [](auto& below) { return wantsLayout(below) || below.needsLayoutBelow_; },
      [](auto& below) { layOut(below); });
}

void LayoutPass::layOutSubviews(UIView& view) {
  auto controller = view.viewController();
  // Cleared first: a view that marks itself in layoutSubviews gets another round.
  view.needsLayout_ = false;
  view.isLayingOut_ = true;
  if (controller) controller->viewWillLayoutSubviews();
  bool hasNewSafeArea = reportMargins(view);
  view.layoutSubviews();
  ViewLayout::placeAgain(view);
  view.isLayingOut_ = false;
  if (controller) controller->viewDidLayoutSubviews();
  // Also true when only the margins are new. Subviews hear of it after they have been placed.
  if (hasNewSafeArea)
    for (auto& subview : view.subviews()) subview->safeAreaMayHaveChanged();
}

bool LayoutPass::reportMargins(UIView& view) {
  auto safeArea = view.safeAreaInsets(), margins = view.layoutMargins();
  bool isSafeAreaNew = std::exchange(view.reportedSafeArea_, safeArea) != safeArea;
  bool areMarginsNew = std::exchange(view.reportedMargins_, margins) != margins;
  if (!isSafeAreaNew && !areMarginsNew) return false;
  ViewLayout::marginsDidChange(view);
  if (isSafeAreaNew) view.safeAreaInsetsDidChange();
  if (areMarginsNew) view.layoutMarginsDidChange();
  return true;
}

void LayoutPass::dropMarks(UIView& view) {
  // Views that are marked only for something below them aren't logged.
  if (view.needsLayout_ || view.needsUpdateConstraints_)
    Logger().error("Layout of %{public}@ never settles; it stays as it is", view.description());
  view.needsLayout_ = view.needsLayoutBelow_ = false;
  view.needsUpdateConstraints_ = view.needsUpdateConstraintsBelow_ = false;
  forEachBelow(view, isMarked, dropMarks);
}

}
