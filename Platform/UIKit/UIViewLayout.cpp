// What views ask of the layout pass, and their sizes, safe areas and margins.
#include <algorithm>
#include <utility>

#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Layout/LayoutPass.h"
#include "Platform/UIKit/Layout/ViewLayout.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

// Marks. Every view above a marked one knows that there is one below.

void UIView::setNeedsLayout() {
  // A marked view has already told the views above it, so a repeated call costs nothing and asks
  // for no second update.
  if (needsLayout_) return;
  needsLayout_ = true;
  markAbove();
}

void UIView::setNeedsUpdateConstraints() {
  if (needsUpdateConstraints_) return;
  needsUpdateConstraints_ = true;
  markAbove();
}

// Carries this view's own marks and those from below it up the chain. The same walk so serves a
// single marked view and a view that brings a whole marked subtree.
void UIView::markAbove() {
  bool layout = needsLayout_ || needsLayoutBelow_;
  bool constraints = needsUpdateConstraints_ || needsUpdateConstraintsBelow_;
  auto* top = this;
  for (auto* view = above(); view; view = view->above()) {
    // On bools, >= reads as "has it, or it isn't needed". The walk may stop here because the views
    // above an already marked one are marked too; a mark set without this walk would break that
    // and leave a view without its layout.
    if (view->needsLayoutBelow_ >= layout && view->needsUpdateConstraintsBelow_ >= constraints) return;
    view->needsLayoutBelow_ |= layout;
    view->needsUpdateConstraintsBelow_ |= constraints;
    top = view;
  }
  // Reached only when the walk ran to the root, whose window_ tells whether the tree is in a
  // window. A tree outside one keeps its marks but asks for no update.
  if (top->window_) UIApplication::setNeedsUpdate();
}

// Climbs through marked superviews without a gap and runs the pass from the highest, since their
// layout may still move this view. The climb stops at the first unmarked superview, and at one
// that is laying out, so a call from inside layoutSubviews doesn't start that superview again.
void UIView::layoutIfNeeded() {
  auto* top = this;
  while (top->superview_ && top->superview_->needsLayout_ && !top->superview_->isLayingOut_) top = top->superview_;
  LayoutPass::run(*top);
}

void UIView::layoutSubviews() { ViewLayout::placeSubviews(*this); }
void UIView::updateConstraints() {}

// Sizes.

void UIView::invalidateIntrinsicContentSize() {
  ViewLayout::contentDidChange(*this);
  if (auto view = superview()) view->subviewDidInvalidateIntrinsicContentSize(*this);
}
// Hands the view that changed, not the one in between, on to the next superview, so those further
// up learn where the change began.
void UIView::subviewDidInvalidateIntrinsicContentSize(UIView& subview) {
  if (auto view = superview()) view->subviewDidInvalidateIntrinsicContentSize(subview);
}
CGSize UIView::intrinsicContentSize() const { return {noIntrinsicMetric, noIntrinsicMetric}; }
// Ignores the offered size. Each axis falls back by itself: an intrinsic size of
// {noIntrinsicMetric, 20} in bounds of 100 by 50 gives 100 by 20.
CGSize UIView::sizeThatFits(CGSize) const {
  auto content = intrinsicContentSize(), present = bounds().size;
  return {content.width == noIntrinsicMetric ? present.width : content.width,
          content.height == noIntrinsicMetric ? present.height : content.height};
}
void UIView::sizeToFit() {
  auto size = sizeThatFits(bounds().size);
  setFrame({frame().origin, size});
}
CGSize UIView::systemLayoutSizeFitting(CGSize target, UILayoutPriority horizontal, UILayoutPriority vertical) {
  return ViewLayout::fittingSize(*this, target, horizontal, vertical);
}

namespace {
// Horizontal lies at 0 and vertical at 1, as in set below. Asking for both axes gives the
// horizontal one.
UILayoutPriority at(const UILayoutPriority (&priorities)[2], UIAxis axis) {
  return priorities[axis == UIAxis::vertical ? 1 : 0];
}
// Tells whether either priority really changed, so that the setters report nothing to ViewLayout
// when the same value is set again.
bool set(UILayoutPriority (&priorities)[2], UILayoutPriority priority, UIAxis axes) {
  auto old = std::pair(priorities[0], priorities[1]);
  if (axes == UIAxis::horizontal || axes == UIAxis::both) priorities[0] = priority;
  if (axes == UIAxis::vertical || axes == UIAxis::both) priorities[1] = priority;
  return old != std::pair(priorities[0], priorities[1]);
}
}
UILayoutPriority UIView::contentHuggingPriority(UIAxis axis) const { return at(hugging_, axis); }
void UIView::setContentHuggingPriority(UILayoutPriority priority, UIAxis axes) {
  if (set(hugging_, priority, axes)) ViewLayout::contentDidChange(*this);
}
UILayoutPriority UIView::contentCompressionResistancePriority(UIAxis axis) const {
  return at(compressionResistance_, axis);
}
void UIView::setContentCompressionResistancePriority(UILayoutPriority priority, UIAxis axes) {
  if (set(compressionResistance_, priority, axes)) ViewLayout::contentDidChange(*this);
}

UIEdgeInsets UIView::alignmentRectInsets() const { return {}; }
Ref<UIView> UIView::viewForFirstBaselineLayout() { return strong(this); }
Ref<UIView> UIView::viewForLastBaselineLayout() { return strong(this); }
CGFloat UIView::firstBaselineFromTop() const { return frame().maxY(); }
CGFloat UIView::lastBaselineFromBottom() const { return 0; }
// In the superview's coordinates: a frame from y 10 with height 40 and a baseline 0 above its
// bottom gives 50.
CGFloat UIView::lastBaselineMaxY() const { return frame().maxY() - lastBaselineFromBottom(); }

// Made on first use, so a view nobody asks this of carries just an empty pointer.
ViewLayout& UIView::viewLayout() {
  if (!viewLayout_) viewLayout_ = std::make_unique<ViewLayout>();
  return *viewLayout_;
}

bool UIView::translatesAutoresizingMaskIntoConstraints() const { return isPlacedByHand_; }
void UIView::setTranslatesAutoresizingMaskIntoConstraints(bool isPlacedByHand) {
  // The exchange stores the new value and gives back the old one, so ViewLayout hears of real
  // switches only.
  if (std::exchange(isPlacedByHand_, isPlacedByHand) != isPlacedByHand) ViewLayout::placementDidChange(*this);
}
std::uint32_t UIView::autoresizingMask() const { return autoresizingMask_; }
void UIView::setAutoresizingMask(std::uint32_t mask) { autoresizingMask_ = mask; }

// Safe area and margins.

namespace {
// Pairs each edge's bit with its member, so one loop can test a mask and change the matching
// inset.
constexpr std::pair<std::uint32_t, CGFloat UIEdgeInsets::*> edges[] = {{UIRectEdge::top, &UIEdgeInsets::top},
                                                                       {UIRectEdge::left, &UIEdgeInsets::left},
                                                                       {UIRectEdge::bottom, &UIEdgeInsets::bottom},
                                                                       {UIRectEdge::right, &UIEdgeInsets::right}};
}

// Gives the part of the superview's insets that reaches into this view: each inset less the
// distance between the two edges. With 47 at the top and a view of height 40 at position y 40, the
// distance is 40 - 20 = 20 and 27 remain. An inset that ends before the view gives 0. A view that
// sticks out by 10 gets 57, but an inset of 0 stays 0 even then.
UIEdgeInsets UIView::coveredBy(UIEdgeInsets insets) const {
  if (insets == UIEdgeInsets() || !superview_) return {};
  auto outer = superview_->look().bounds(), own = look().bounds();
  auto [x, y] = look().position();
  auto covered = [](CGFloat inset, CGFloat distance) { return inset > 0 ? std::max<CGFloat>(inset - distance, 0) : 0; };
  return {covered(insets.top, y - own.height() / 2 - outer.minY()),
          covered(insets.left, x - own.width() / 2 - outer.minX()),
          covered(insets.bottom, outer.maxY() - y - own.height() / 2),
          covered(insets.right, outer.maxX() - x - own.width() / 2)};
}

UIEdgeInsets UIView::safeAreaFor(const UIView& subview) const { return subview.coveredBy(safeAreaInsets()); }
UIEdgeInsets UIView::marginsFor(const UIView& subview) const { return subview.coveredBy(layoutMargins()); }
std::uint32_t UIView::edgesPreservingMarginsFor(const UIView& subview) const { return subview.edgesPreservingMargins_; }

// Asks the superview, which asks its own in safeAreaFor, so a reading climbs to the root and
// nothing is kept on the way. What the controller and its parent add comes on top of the covered
// part: 27 covered, 10 of its own and 5 from the parent make 42.
UIEdgeInsets UIView::safeAreaInsets() const {
  auto insets = superview_ ? superview_->safeAreaFor(*this) : UIEdgeInsets();
  auto controller = viewController();
  if (!controller) return insets;
  auto own = controller->additionalSafeAreaInsets();
  auto parent = controller->parent();
  auto ofParent = parent ? parent->edgeInsetsForChild(*controller) : UIEdgeInsets();
  for (auto [edge, inset] : edges) insets.*inset += own.*inset + ofParent.*inset;
  return insets;
}

UIEdgeInsets UIView::marginsWithSafeAreaAt(std::uint32_t safeAreaEdges) const {
  auto margins = margins_;
  // Directional margins keep leading in left and trailing in right until they are read. When the
  // two are equal, the direction makes no difference and needn't be looked up.
  if (marginsAreDirectional_ && margins.left != margins.right)
    margins = resolved(NSDirectionalEdgeInsets{margins.top, margins.left, margins.bottom, margins.right},
                       effectiveUserInterfaceLayoutDirection());
  // The climb for the safe area is spared when no edge is both asked for and set to take it in.
  auto safeArea = safeAreaEdges & edgesInsettingMargins_ ? safeAreaInsets() : UIEdgeInsets();
  auto preserving = superview_ ? superview_->edgesPreservingMarginsFor(*this) : UIRectEdge::none;
  auto ofSuperview = preserving ? superview_->marginsFor(*this) : UIEdgeInsets();
  // The safe area is added before the comparison, because the superview's margins already hold
  // theirs. With 8 of its own, 27 of safe area and 27 from the superview, the result is 35; the
  // other order would give 54.
  for (auto [edge, inset] : edges) {
    if (safeAreaEdges & edgesInsettingMargins_ & edge) margins.*inset += safeArea.*inset;
    if (preserving & edge) margins.*inset = std::max(margins.*inset, ofSuperview.*inset);
  }
  return margins;
}

UIEdgeInsets UIView::layoutMargins() const { return marginsWithSafeAreaAt(UIRectEdge::all); }
void UIView::setLayoutMargins(UIEdgeInsets margins) {
  margins_ = margins;
  // From now on left and right stay where they are, whatever the direction.
  marginsAreDirectional_ = false;
  safeAreaMayHaveChanged();
}
NSDirectionalEdgeInsets UIView::directionalLayoutMargins() const {
  return directional(layoutMargins(), effectiveUserInterfaceLayoutDirection());
}
void UIView::setDirectionalLayoutMargins(NSDirectionalEdgeInsets margins) {
  // Kept unresolved, so a later change of direction swaps the sides at the next reading.
  margins_ = {margins.top, margins.leading, margins.bottom, margins.trailing};
  marginsAreDirectional_ = true;
  safeAreaMayHaveChanged();
}
void UIView::setEdgesPreservingSuperviewLayoutMargins(std::uint32_t edges) {
  edgesPreservingMargins_ = edges;
  safeAreaMayHaveChanged();
}
void UIView::setEdgesInsettingLayoutMarginsFromSafeArea(std::uint32_t edges) {
  edgesInsettingMargins_ = edges;
  safeAreaMayHaveChanged();
}
void UIView::setPreservesSuperviewLayoutMargins(bool preserves) {
  setEdgesPreservingSuperviewLayoutMargins(preserves ? UIRectEdge::all : UIRectEdge::none);
}
void UIView::setInsetsLayoutMarginsFromSafeArea(bool insets) {
  setEdgesInsettingLayoutMarginsFromSafeArea(insets ? UIRectEdge::all : UIRectEdge::none);
}

// Compares what would be read now with what was last reported, so a setter that changes nothing in
// the end causes no layout. The mark is tested first, which spares a marked view the two climbs.
void UIView::safeAreaMayHaveChanged() {
  if (!needsLayout_ && (safeAreaInsets() != reportedSafeArea_ || layoutMargins() != reportedMargins_)) setNeedsLayout();
}
void UIView::safeAreaInsetsDidChange() {}
void UIView::layoutMarginsDidChange() {}

}
