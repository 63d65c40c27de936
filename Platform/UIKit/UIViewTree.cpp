// Views entering, changing and leaving their superviews.
#include <algorithm>
#include <utility>

#include "Platform/Foundation/Logger.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Layout/ViewLayout.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

Ref<UIView> UIView::superview() const {  // asked thousands of times in a layout; none if that is being destroyed
  return superview_ ? std::static_pointer_cast<UIView>(superview_->weak_from_this().lock()) : nullptr;
}
// A copy, so that callers can go through it while callbacks change the tree.
std::vector<Ref<UIView>> UIView::subviews() const { return subviews_; }
Ref<UIWindow> UIView::window() const { return window_ ? weak(window_).lock() : nullptr; }
Ref<UIScreen> UIView::screen() const { return window_ ? UIScreen::main() : nullptr; }

bool UIView::contains(const UIView& view) const {
  for (auto* each = &view; each; each = each->superview_)
    if (each == this) return true;
  return false;
}

// Goes by above(), where contains() goes by superview_. In both, a view counts as inside itself.
bool UIView::isBelow(const UIView& view) const {
  for (auto* each = this; each; each = each->above())
    if (each == &view) return true;
  return false;
}

// For a view that isn't a subview this is the number of subviews. As insert() limits the index,
// placing a view above or below an unknown sibling puts it in front.
std::size_t UIView::indexOf(const UIView& subview) const {
  auto found = std::find_if(subviews_.begin(), subviews_.end(), [&](auto& each) { return each.get() == &subview; });
  return found - subviews_.begin();
}

void UIView::addSubview(Ref<UIView> view) { insert(view, subviews_.size()); }
// A negative index would become a huge one when made unsigned and land in front; raised to 0, it
// means the back.
void UIView::insertSubviewAt(Ref<UIView> view, int index) { insert(view, std::max(index, 0)); }
void UIView::insertSubviewAbove(Ref<UIView> view, const UIView& sibling) { insert(view, indexOf(sibling) + 1); }
void UIView::insertSubviewBelow(Ref<UIView> view, const UIView& sibling) { insert(view, indexOf(sibling)); }

void UIView::bringSubviewToFront(const UIView& view) {
  if (view.superview_ == this) insert(subviews_[indexOf(view)], subviews_.size());
}
void UIView::sendSubviewToBack(const UIView& view) {
  if (view.superview_ == this) insert(subviews_[indexOf(view)], 0);
}
void UIView::removeFromSuperview() {
  if (superview_) move(nullptr, 0);
}

// The index counts the views as they stand, the moved one included.
void UIView::insert(const Ref<UIView>& view, std::size_t index) {
  if (!view) return;
  if (isBelow(*view)) {
    Logger().error("A view can't be put inside itself: %{public}@", view->description());
    return;
  }
  index = std::min(index, subviews_.size());
  if (view->superview_ != this) {
    auto keep = view;
    view->move(this, index);
    return;
  }
  auto old = indexOf(*view);
  // Taking the view out shifts those after it down by one. With A, B and C, bringing A to the
  // front asks for 3: index becomes 2, and the order is B, C, A. Asking for 1 becomes 0, where A
  // already is, so nothing happens.
  if (old < index) index--;
  if (old == index) return;
  // The parameter may refer to the very element that is erased next, as it does when called from
  // bringSubviewToFront().
  auto keep = view;
  subviews_.erase(subviews_.begin() + old);
  subviews_.insert(subviews_.begin() + index, keep);
  placeLayerOf(*keep, index);
}

// Expects the view to stand at the index already. Its layer goes right under that of the next
// view, or on top for the last one, so that layers keep the order of subviews_.
void UIView::placeLayerOf(UIView& subview, std::size_t index) {
  if (index + 1 < subviews_.size()) {
    look().insertSublayerBelow(subview.layer(), subviews_[index + 1]->look());
  } else {
    look().addSublayer(subview.layer());
  }
}

// Lists the views level by level: with B and C in A, and D in B, it gives A, B, C, D. The list
// grows while it is read, hence the index. Its references keep the views alive through callbacks.
std::vector<Ref<UIView>> UIView::tree() {
  std::vector<Ref<UIView>> views{strong(this)};
  for (std::size_t i = 0; i < views.size(); i++) {
    auto& inside = views[i]->subviews_;
    views.insert(views.end(), inside.begin(), inside.end());
  }
  return views;
}

// Stops at the first controller on each branch; those deeper inside its view aren't collected.
void UIView::collectControllers(std::vector<Ref<UIViewController>>& controllers) const {
  if (auto controller = viewController()) {
    controllers.push_back(std::move(controller));
  } else {
    for (auto& view : subviews_) view->collectControllers(controllers);
  }
}

// Any callback may move the view elsewhere; then that newer move has done everything, and this one stops.
void UIView::move(UIView* to, std::size_t index) {
  // Holds the view and both superviews, since callbacks, or the change itself, may drop the last
  // other reference.
  auto self = strong(this), keepFrom = superview(), keepTo = to ? weak(to).lock() : nullptr;
  auto isNewest = [this, move = ++moves_] { return moves_ == move; };
  if (maskOwner_) maskOwner_->setMask(nullptr);

  std::vector<Ref<UIViewController>> controllers;
  collectControllers(controllers);
  for (auto& controller : controllers) controller->rootViewWillMove(to);
  if (isNewest()) performAsCurrent([&] { willMoveToSuperview(to); });
  // Worked out anew after the callbacks, which may have put the new superview into another window.
  auto windowToBe = [to] { return to ? to->window_ : nullptr; };
  if (isNewest() && window_ != windowToBe()) leaveWindow(windowToBe());
  // insert() has ruled out a loop, but a callback may since have put the new superview inside this
  // view.
  if (isNewest() && !(to && to->isBelow(*this))) {
    auto oldTint = inheritedTint();
    auto* newWindow = windowToBe();
    bool changesWindow = window_ != newWindow;
    changeSuperview(to, index);
    // The whole tree gets its new window before traits, tint and the didMove callbacks are
    // reported, so these don't find half of it in the old one.
    if (changesWindow)
      for (auto& view : tree()) view->window_ = newWindow;
    inheritedTraitsDidChange();
    if (isNewest() && inheritedTint() != oldTint) inheritedTintDidChange();
    if (isNewest()) safeAreaMayHaveChanged();
    if (isNewest() && changesWindow)
      for (auto& view : tree())
        if (view->window_ == newWindow) view->performAsCurrent([&] { view->didMoveToWindow(); });
    if (isNewest()) performAsCurrent([&] { didMoveToSuperview(); });
  }
  // Sent even if a newer move has taken over, so that it pairs with the rootViewWillMove() above.
  for (auto& controller : controllers) controller->rootViewDidMove();
}

// Runs while the views are still in the old window, so they can undo there what they have set up.
void UIView::leaveWindow(UIWindow* newWindow) {
  for (auto& view : tree()) view->performAsCurrent([&] { view->willMoveToWindow(newWindow); });
  auto responder = as<UIView>(firstResponder());
  if (!responder || !contains(*responder)) return;
  responder->resignFirstResponder();
  // A responder may refuse to resign, but can't keep the role once its view leaves.
  if (responder->isFirstResponder()) dropFirstResponder();
}

void UIView::changeSuperview(UIView* to, std::size_t index) {
  auto self = strong(this);
  if (auto* from = superview_) {
    from->willRemoveSubview(*this);
    ViewLayout::willLeaveSuperview(*this);
    from->subviews_.erase(from->subviews_.begin() + from->indexOf(*this));
    look().removeFromSuperlayer();
  }
  superview_ = to;
  if (!to) return;
  // Limited again, because callbacks may have removed subviews since insert() did so.
  index = std::min(index, to->subviews_.size());
  to->subviews_.insert(to->subviews_.begin() + index, self);
  to->placeLayerOf(*this, index);
  ViewLayout::didEnterSuperview(*this);
  // A superview that adds views during its own layout isn't asked for another one.
  if (!to->isLayingOut_) to->setNeedsLayout();
  // Work left over from before the move has to be marked in the new superviews too, or a pass from
  // the top could miss it.
  if (needsLayout_ || needsLayoutBelow_ || needsUpdateConstraints_ || needsUpdateConstraintsBelow_) markAbove();
}

void UIView::willRemoveSubview(UIView&) {}
void UIView::willMoveToSuperview(UIView*) {}
void UIView::willMoveToWindow(UIWindow*) {}
void UIView::didMoveToSuperview() {}
void UIView::didMoveToWindow() {}

}
