/*
 * Presents a view controller as a popover with an arrow pointing at a bar button, view or
 * rectangle, and falls back to the inherited sheet behaviour while no anchor is known.
 * Presentation fixes the source, adds the arrow and, if touches pass through, puts a watcher on
 * the window; ending it releases the source and the watcher. Each layout pass finds the anchor
 * again, picks a side and size for the popover, then places the arrow from that result. The last
 * anchor found is shared state: it decides between popover and form, and positions both frame and
 * arrow.
 */
#include "Platform/UIKit/Controllers/UIPopoverPresentationController.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controllers/PopoverArrow.h"
#include "Platform/UIKit/Controllers/Presentation.h"
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Controls/UIGestureRecognizer.h"
#include "Platform/UIKit/Controls/UITouch.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
constexpr CGSize defaultSize{320, 480};
constexpr CGFloat edgeMargin = 10;  // from the window's edges
constexpr CGFloat distance = PopoverArrow::length;  // from what it belongs to

class TouchWatcher : public UIGestureRecognizer {  // is told where touches begin and wheels turn, and takes neither
 public:
  void init(std::function<void(const UIView&)> touched) {
    UIGestureRecognizer::init();
    // Must be set before any event arrives, since both handlers call it without checking for an
    // empty function.
    touched_ = std::move(touched);
  }
  void wheelTurned(const UIView& over) override { touched_(over); }

 protected:
  void touchesBegan(UITouch& touch, UIEvent&) override { touched_(*touch.view()); }

 private:
  std::function<void(const UIView&)> touched_{};
};

// The part of `room` on that side of the anchor; the arrow points back at it.
CGRect roomBeside(const CGRect& anchor, UIPopoverArrowDirection arrow, const CGRect& room) {
  using enum UIPopoverArrowDirection;
  // Only the edge facing the anchor moves. An arrow pointing up means the popover lies below, so
  // the top edge drops to the anchor's bottom plus the arrow's length.
  auto minX = room.minX(), minY = room.minY(), maxX = room.maxX(), maxY = room.maxY();
  if (arrow == up) minY = std::max(minY, anchor.maxY() + distance);
  if (arrow == down) maxY = std::min(maxY, anchor.minY() - distance);
  if (arrow == left) minX = std::max(minX, anchor.maxX() + distance);
  if (arrow == right) maxX = std::min(maxX, anchor.minX() - distance);
  // An anchor close to an edge can push one side past the other; the size then becomes 0, so that
  // side scores 0 later instead of negative.
  return {minX, minY, std::max<CGFloat>(maxX - minX, 0), std::max<CGFloat>(maxY - minY, 0)};
}

// As near to `middle` as the room allows.
CGRect placed(CGSize size, CGPoint middle, const CGRect& room) {
  // For a width of 320 in a room from 10 to 390, a middle of 30 gives -130, clamped to 10, and a
  // middle of 200 gives 40. The inner max keeps the upper bound from falling below the lower one,
  // which std::clamp requires.
  auto x = std::clamp(middle.x - size.width / 2, room.minX(), std::max(room.minX(), room.maxX() - size.width));
  auto y = std::clamp(middle.y - size.height / 2, room.minY(), std::max(room.minY(), room.maxY() - size.height));
  return {x, y, size.width, size.height};
}
}

Ref<UIView> UIPopoverPresentationController::sourceView() const { return sourceView_.lock(); }
void UIPopoverPresentationController::setSourceView(Weak<UIView> view) { sourceView_ = std::move(view); }
std::optional<CGRect> UIPopoverPresentationController::sourceRect() const { return sourceRect_; }
void UIPopoverPresentationController::setSourceRect(std::optional<CGRect> rect) { sourceRect_ = rect; }
Ref<UIBarButtonItem> UIPopoverPresentationController::barButtonItem() const { return barButtonItem_; }
void UIPopoverPresentationController::setBarButtonItem(Ref<UIBarButtonItem> item) { barButtonItem_ = std::move(item); }
UIPopoverArrowDirection UIPopoverPresentationController::permittedArrowDirections() const {
  return permittedArrowDirections_;
}
void UIPopoverPresentationController::setPermittedArrowDirections(UIPopoverArrowDirection directions) {
  permittedArrowDirections_ = directions;
}
bool UIPopoverPresentationController::ignoresBarButtonItemSiblings() const { return ignoresBarButtonItemSiblings_; }
void UIPopoverPresentationController::setIgnoresBarButtonItemSiblings(bool ignores) {
  ignoresBarButtonItemSiblings_ = ignores;
}
void UIPopoverPresentationController::setPassesTouches(bool passes) {
  passesTouches_ = passes;
  // The container has to agree with the flag, as it sits over the views that should get the
  // touches. The window's watcher is created only when presentation begins, so set this before
  // presenting.
  setContainerPassesTouches(passes);
}

PopupSource UIPopoverPresentationController::source() const {
  if (barButtonItem_) return PopupSource(barButtonItem_->view());  // which may be another one by now
  // The captured source wins during a presentation, so changing the source view or rectangle then
  // has no effect until it ends. A bar button item, checked first, is asked for its view each
  // time.
  return presentedFrom_ ? *presentedFrom_ : PopupSource(sourceView(), sourceRect_);
}
std::optional<CGRect> UIPopoverPresentationController::anchor() const {
  const auto container = containerView();
  return container ? source().placeIn(*container) : std::nullopt;
}
// One anchor found in layout is enough: the popover does not turn into a form if its source later
// disappears.
bool UIPopoverPresentationController::hasAnchor() const { return lastAnchor_ || anchor(); }
bool UIPopoverPresentationController::isForm() const { return !hasAnchor(); }
// A form keeps its touches even when passing was requested.
bool UIPopoverPresentationController::passesTouch(CGPoint) const { return passesTouches_ && hasAnchor(); }

UIPopoverPresentationController::Look UIPopoverPresentationController::look() const {
  if (isForm()) return SheetPresentationController::look();
  return {.cornerRadius = 13, .fades = true, .hasShadow = true, .closesOnTapBeside = true};
}

void UIPopoverPresentationController::presentationTransitionWillBegin() {
  SheetPresentationController::presentationTransitionWillBegin();
  // Captured before the first layout, which asks source() for the anchor.
  presentedFrom_ = source();
  arrow_ = make<PopoverArrow>();
  // Starts transparent so that the animation below can fade it in along with the transition.
  arrow_->setAlpha(0);
  containerView()->addSubview(arrow_);
  animateAlongsideTransition(weakly(this, [](auto& self) { self.arrow_->setAlpha(1); }));
  auto window = containerView()->window();
  if (!passesTouches_ || !window) return;
  // The callback is bound weakly, so the window's recognizer does not keep this controller alive.
  touchWatcher_ = make<TouchWatcher>(weakly(this, &UIPopoverPresentationController::touched));
  window->addGestureRecognizer(touchWatcher_);
}
void UIPopoverPresentationController::presentationTransitionDidEnd(bool completed) {
  SheetPresentationController::presentationTransitionDidEnd(completed);
  // A cancelled presentation gets no dismissal, so the cleanup has to happen here.
  if (!completed) ended();
}
void UIPopoverPresentationController::dismissalTransitionWillBegin() {
  SheetPresentationController::dismissalTransitionWillBegin();
  animateAlongsideTransition(weakly(this, [](auto& self) { self.arrow_->setAlpha(0); }));
}
void UIPopoverPresentationController::dismissalTransitionDidEnd(bool completed) {
  SheetPresentationController::dismissalTransitionDidEnd(completed);
  if (completed) return ended();
  // The cancelled dismissal had faded the arrow out, so it is made visible again; source and
  // watcher stay in place.
  arrow_->setAlpha(1);
}
void UIPopoverPresentationController::ended() {
  presentedFrom_.reset();
  // Emptying the member first makes a second call harmless, and the local reference keeps the
  // watcher alive while it is removed from the view it was attached to.
  auto watcher = std::exchange(touchWatcher_, nullptr);
  if (auto window = watcher ? watcher->view() : nullptr) window->removeGestureRecognizer(watcher);
}

void UIPopoverPresentationController::touched(const UIView& view) {
  const auto source = this->source().view();
  // Touches in the popover do not count as beside it, nor do those on its source, which can handle
  // its own tap.
  bool isBeside = !containerView()->contains(view) && !(source && source->contains(view));
  // While the presented controller is presenting something itself, touches outside belong to that
  // and leave this popover open.
  if (isBeside && !presentedViewController()->presentedViewController()) tappedBeside();
}

void UIPopoverPresentationController::containerViewWillLayoutSubviews() {
  SheetPresentationController::containerViewWillLayoutSubviews();
  // Layout can run before presentation has created the arrow.
  if (!arrow_) return;
  arrow_->setHidden(!look().hasShadow);
  if (arrow_->isHidden()) return;
  auto color = pageShownBy(presentedViewController())->view()->backgroundColor();
  arrow_->setColors(color ? color : UIColor::tertiarySystemBackground(), presentedView()->layer()->borderColor());
  auto frame = frameOfPresentedViewInContainerView();  // which looks where the anchor is now
  // Needs the frame computed first, because that call also refreshes lastAnchor_.
  arrow_->place(frame, look().cornerRadius, *lastAnchor_);
  containerView()->bringSubviewToFront(*arrow_);
}

CGSize UIPopoverPresentationController::popoverSize() const {
  // Each axis falls back separately: a preferred size of 200 by 0 gives 200 by 480.
  auto size = presentedViewController()->preferredContentSize();
  return {size.width > 0 ? size.width : defaultSize.width, size.height > 0 ? size.height : defaultSize.height};
}

// On the first permitted side with room for it; else, smaller, where there is most; else in front of what it belongs
// to.
CGRect UIPopoverPresentationController::frameOfPresentedViewInContainerView() {
  // When the source can't be located, the previous anchor is kept and the popover stays by it.
  if (auto current = anchor()) lastAnchor_ = current;
  if (!lastAnchor_) return SheetPresentationController::frameOfPresentedViewInContainerView();
  using enum UIPopoverArrowDirection;
  constexpr CGFloat smallestShare = 0.5;
  auto container = containerView();
  auto edges = container->safeAreaInsets();
  // The larger of safe area and margin applies, not their sum: an inset of 47 stays 47, and 0
  // becomes 10.
  for (auto* edge : {&edges.top, &edges.left, &edges.bottom, &edges.right}) *edge = std::max(*edge, edgeMargin);
  auto all = container->bounds().inset(edges), room = all;
  auto size = popoverSize();
  size = {std::min(size.width, all.width()), std::min(size.height, all.height())};
  auto bestShare = smallestShare;
  for (auto arrow : {up, down, left, right}) {
    if (!(static_cast<int>(permittedArrowDirections_) & static_cast<int>(arrow))) continue;
    auto beside = roomBeside(*lastAnchor_, arrow, all);
    // The share is the fraction of the wanted area that fits. For 320 by 480 beside an anchor with
    // 380 by 360 free, it is 1 times 0.75. Capping each factor at 1 stops spare width from making
    // up for missing height.
    auto share =
        std::min<CGFloat>(beside.width() / size.width, 1) * std::min<CGFloat>(beside.height() / size.height, 1);
    // Strictly greater, so the first side with a full fit wins in the order up, down, left, right.
    // A side must exceed one half to be used at all; otherwise room stays the whole area and the
    // popover covers its anchor.
    if (share <= bestShare) continue;
    bestShare = share;
    room = beside;
  }
  // Shrinks to the chosen side: in the example above, 320 by 480 becomes 320 by 360.
  size = {std::min(size.width, room.width()), std::min(size.height, room.height())};
  auto frame = placed(size, {lastAnchor_->midX(), lastAnchor_->midY()}, room);
  return {roundToViewScale(frame.minX(), *container), roundToViewScale(frame.minY(), *container), size.width,
          size.height};
}

}
