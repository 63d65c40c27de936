/*
 * Passes what happens to a view on to the layout engines concerned: the one that solves for its
 * inside, the one that solves for its superview's inside, or both. Changes of structure make an
 * engine start anew, through regroup or directly, while changed frames, contents and margins are
 * reported to an engine that already exists. willLeaveSuperview needs the superview still to be
 * set, didEnterSuperview needs the new one. The guides at the end are made on demand and kept in
 * the view's ViewLayout.
 */
#include "Platform/UIKit/Layout/ViewLayout.h"

#include <algorithm>
#include <utility>

#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Layout/LayoutEngine.h"
#include "Platform/UIKit/Layout/LayoutPass.h"
#include "Platform/UIKit/Layout/UILayoutGuide.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

namespace {
// The views that solve for the view's inside and for itself have others to place now.
void regroup(UIView& view) {
  if (!view.subviews().empty()) LayoutEngine::solving(view).startAnew();
  // The engine that solves for the inside may belong to a view further out, so one that the view
  // itself still keeps is told separately.
  if (auto* layout = view.existingViewLayout(); layout && layout->engine) layout->engine->startAnew();
  auto superview = view.superview();
  if (!superview) return;
  LayoutEngine::solving(*superview).startAnew();
  LayoutPass::mark(*superview, LayoutEngine::hostOf(*superview));
}

void collectReachingAcross(UIView& view, const UIView& border, std::vector<Ref<NSLayoutConstraint>>& constraints) {
  if (auto* layout = view.existingViewLayout()) {
    for (auto* constraint : layout->naming) {
      if (constraint->reachesAcross(border)) constraints.push_back(strong(constraint));
    }
  }
  for (const auto& subview : view.subviews()) collectReachingAcross(*subview, border, constraints);
}

// True if constraints place the view, or if a constraint ties something inside it to the outside,
// so that its inside can't be solved apart from the rest.
bool takesPart(const UIView& view) {
  auto* layout = view.existingViewLayout();
  return !view.translatesAutoresizingMaskIntoConstraints() || (layout && layout->crossing > 0);
}
}

ViewLayout::ViewLayout() = default;
ViewLayout::~ViewLayout() {
  // The list is emptied before the constraints are told, so nothing that this sets off can change
  // the vector being walked.
  for (const auto& constraint : std::exchange(constraints, {})) constraint->keeperWillEnd();
}

void ViewLayout::willLeaveSuperview(UIView& view) {
  std::vector<Ref<NSLayoutConstraint>> crossing;
  collectReachingAcross(view, view, crossing);
  // Collected first and deactivated afterwards, because the walk goes through the lists of active
  // constraints.
  NSLayoutConstraint::deactivate(crossing);
  auto superview = view.superview();  // none if that is being destroyed
  if (auto* engine = superview ? LayoutEngine::existing(*superview) : nullptr) engine->startAnew();
  if (!takesPart(view)) return;
  auto& own = view.viewLayout().engine;  // outside, it solves for its inside
  if (!own && !view.subviews().empty()) own = std::make_unique<LayoutEngine>(view);
  if (own) own->startAnew();
}

void ViewLayout::didEnterSuperview(UIView& view) {
  if (takesPart(view)) regroup(view);
}

void ViewLayout::placementDidChange(UIView& view) { regroup(view); }

void ViewLayout::countCrossing(UIView& view, int change) {
  int& crossing = view.viewLayout().crossing;
  bool hadNone = crossing == 0;
  crossing += change;
  // Only the step between none and some regroups: 0 to 1 does, 1 to 2 doesn't. A view placed by
  // constraints takes part whatever the count is.
  if (hadNone != (crossing == 0) && view.translatesAutoresizingMaskIntoConstraints()) regroup(view);
}

void ViewLayout::frameDidChange(UIView& view) {
  auto* inside = LayoutEngine::existing(view);
  if (inside) inside->frameDidChange(view);
  auto superview = view.superview();
  auto* outside = superview ? LayoutEngine::existing(*superview) : nullptr;
  // One engine may solve for both sides, and then it is told once.
  if (outside && outside != inside) outside->frameDidChange(view);
}

void ViewLayout::contentDidChange(UIView& view) {
  auto superview = view.superview();
  auto* engine = superview ? LayoutEngine::existing(*superview) : nullptr;
  if (engine) engine->contentDidChange(view);
}

void ViewLayout::marginsDidChange(UIView& view) {
  if (auto* engine = LayoutEngine::existing(view)) engine->environmentDidChange();
}

void ViewLayout::placeSubviews(UIView& parent) {
  if (auto* engine = LayoutEngine::existing(parent)) engine->place(parent);
}
void ViewLayout::placeAgain(UIView& parent) {
  if (auto* engine = LayoutEngine::existing(parent)) engine->placeAgain(parent);
}

CGSize ViewLayout::fittingSize(UIView& view, CGSize target, UILayoutPriority horizontal, UILayoutPriority vertical) {
  CGSize size;
  view.performAsCurrent([&] {
    if (&LayoutEngine::hostOf(view) == &view) {
      size = LayoutEngine::solving(view).fittingSize(target, horizontal, vertical);
    } else {
      // A view that is no host is measured with an engine of its own that ends with this
      // statement, apart from the one that solves for it on the screen.
      size = LayoutEngine(view).fittingSize(target, horizontal, vertical);
    }
  });
  return size;
}

// Guides.

void UIView::addLayoutGuide(Ref<UILayoutGuide> guide) {
  auto& guides = viewLayout().guides;
  // A null guide or one already in the list changes nothing and costs no new solution.
  if (!guide || std::ranges::find(guides, guide) != guides.end()) return;
  guide->setOwningView(weak(this));
  guides.push_back(std::move(guide));
  LayoutEngine::solving(*this).startAnew();
  setNeedsLayout();
}

namespace {
// The first request makes the guide and later ones get the same object. It is given a function for
// the insets instead of their present values.
Ref<UILayoutGuide> guide(Ref<UILayoutGuide>& kept, UIView& owner, UILayoutGuide::Insets insets) {
  if (!kept) kept = make<UILayoutGuide>(weak(&owner), std::move(insets));
  return kept;
}
}
Ref<UILayoutGuide> UIView::layoutMarginsGuide() {
  return guide(viewLayout().marginsGuide, *this, &UIView::layoutMargins);
}
Ref<UILayoutGuide> UIView::safeAreaLayoutGuide() {
  return guide(viewLayout().safeAreaGuide, *this, &UIView::safeAreaInsets);
}
Ref<UILayoutGuide> UIView::readableContentGuide() {
  return guide(viewLayout().readableGuide, *this, [](const UIView& view) {
    auto insets = view.layoutMargins();
    auto widest = UIFont::preferredFont(UIFontTextStyle::body, view.traitCollection())->readableWidth();
    // With a width of 1000, margins of 20 and a readable width of 600, the surplus is 360, so both
    // insets become 200 and 600 remain. In a narrow view the surplus is 0 and the margins stay.
    auto surplus = std::max<CGFloat>(view.bounds().width() - insets.left - insets.right - widest, 0);
    insets.left += surplus / 2;
    insets.right += surplus / 2;
    return insets;
  });
}

}
