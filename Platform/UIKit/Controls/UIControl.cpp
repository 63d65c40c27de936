/*
 * Keeps the state flags of a control, follows one touch at a time and turns it into events for
 * registered handlers. The touch methods update tracking and highlighting first and then call
 * sendActions, so handlers see the new state. Handlers may remove themselves, others or the
 * control itself, which is why handler records are shared and the control holds itself while it
 * calls out. A menu interaction is created only when needed, and its triggers are derived from the
 * enabled state and two menu settings.
 */
#include "Platform/UIKit/Controls/UIControl.h"

#include <algorithm>
#include <utility>

#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Controls/UITouch.h"

namespace CorvinaKit {

// State

std::uint32_t UIControl::state() const { return state_; }
bool UIControl::isEnabled() const { return !(state_ & State::disabled); }
void UIControl::setEnabled(bool isEnabled) {
  setFlag(State::disabled, !isEnabled);
  // The menu triggers depend on the enabled state as well, so they are worked out again.
  updateMenuInteraction();
}
bool UIControl::isHighlighted() const { return state_ & State::highlighted; }
void UIControl::setHighlighted(bool isHighlighted) { setFlag(State::highlighted, isHighlighted); }
bool UIControl::isSelected() const { return state_ & State::selected; }
void UIControl::setSelected(bool isSelected) { setFlag(State::selected, isSelected); }

// Setting a flag to the value it has does nothing: no layout, no drawing, no stateDidChange.
// Selecting a selected control thus reports no change.
void UIControl::setFlag(std::uint32_t flag, bool isOn) {
  auto old = std::exchange(state_, isOn ? state_ | flag : state_ & ~flag);
  if (state_ == old) return;
  setNeedsLayout();
  setNeedsDisplay();
  stateDidChange();
}
void UIControl::stateDidChange() {}

UIControl::ContentHorizontalAlignment UIControl::contentHorizontalAlignment() const {
  return contentHorizontalAlignment_;
}
void UIControl::setContentHorizontalAlignment(ContentHorizontalAlignment alignment) {
  if (std::exchange(contentHorizontalAlignment_, alignment) != alignment) setNeedsLayout();
}

// Events

void UIControl::addTarget(TargetAction action, std::uint32_t events) {
  // Targets are not kept alive, so entries whose target has gone are dropped here before the
  // search.
  std::erase_if(handlers_, [](auto& each) { return !each->action && !each->target.target(); });
  for (auto& each : handlers_)
    if (!each->action && each->target == action) {
      // Adding the same pair again widens its events instead of adding a second entry, so it is
      // called once per send and keeps its place in the order.
      each->events |= events;
      return;
    }
  handlers_.push_back(std::make_shared<Handler>(Handler{std::move(action), nullptr, events}));
}

void UIControl::addAction(Ref<UIAction> action, std::uint32_t events) {
  if (!action) return;
  for (auto& each : handlers_)
    if (each->action == action) {
      each->events |= events;
      return;
    }
  handlers_.push_back(std::make_shared<Handler>(Handler{{}, std::move(action), events}));
}

// Clears the events bit by bit and drops a handler only when none are left: one for touchDown and
// touchUpInside keeps touchDown if touchUpInside is removed. Clearing the bits also reaches a send
// in progress, which holds the same records.
void UIControl::remove(std::uint32_t events, const std::function<bool(const Handler&)>& which) {
  for (auto& each : handlers_)
    if (which(*each)) each->events &= ~events;
  std::erase_if(handlers_, [](auto& each) { return each->events == 0; });
}
// A null target matches every handler, actions included; any other matches only entries with that
// target.
void UIControl::removeTarget(const Object* target, std::uint32_t events) {
  remove(events, [&](auto& each) { return !target || (!each.action && each.target.target().get() == target); });
}
void UIControl::removeActions(std::uint32_t events) {
  remove(events, [](auto& each) { return each.action != nullptr; });
}

void UIControl::sendActions(std::uint32_t events) {
  // A handler may release the last reference to the control, and the loop still needs it.
  auto self = strong(this);
  // The copy keeps the loop valid while the list changes. Its entries point to the shared records,
  // so a removed one shows no events and is skipped, while one added now waits for the next send.
  for (auto& each : std::vector(handlers_)) {  // a handler may remove others: those wait for nothing any more
    // Tested once against the whole mask, so a handler registered for two of the events sent
    // together is still called once.
    if (!(each->events & events)) continue;
    if (each->action) {
      each->action->perform(self);
    } else {
      each->target.send(this);
    }
  }
}
// An entry whose target has gone does not count, even if it has not been dropped yet.
bool UIControl::hasActions(std::uint32_t events) const {
  return std::any_of(handlers_.begin(), handlers_.end(),
                     [&](auto& each) { return each->events & events && (each->action || each->target.target()); });
}

// Touches

bool UIControl::beginTracking(UITouch&, UIEvent*) { return true; }
bool UIControl::continueTracking(UITouch&, UIEvent*) { return true; }
void UIControl::endTracking(UITouch*, UIEvent*) {}
void UIControl::cancelTracking(UIEvent*) {}
std::uint32_t UIControl::eventsOfTap() const { return Event::touchUpInside; }

void UIControl::touchesBegan(const std::vector<Ref<UITouch>>& touches, UIEvent* event) {
  if (!isEnabled()) return;
  auto self = strong(this);
  // Refusing here leaves no trace: nothing is tracked, highlighted or sent, and later moves of
  // this touch are ignored.
  if (!beginTracking(*touches.front(), event)) return;
  trackedTouch_ = touches.front();
  isTouchInside_ = true;
  setHighlighted(true);
  sendActions(Event::touchDown);
}

void UIControl::touchesMoved(const std::vector<Ref<UITouch>>& touches, UIEvent* event) {
  auto& touch = touches.front();
  if (trackedTouch_ != touch) return;
  auto self = strong(this);
  // Disabling the control in mid-touch or a false from continueTracking ends the touch as
  // cancelled.
  if (!isEnabled() || !continueTracking(*touch, event)) return touchesCancelled(touches, event);
  bool isInside = pointInside(touch->location(this), event);
  bool wasInside = std::exchange(isTouchInside_, isInside);
  // Only crossing the edge changes the highlight. Outside, each move sends touchDragOutside, and
  // the first one also touchDragExit.
  if (isInside != wasInside) setHighlighted(isInside);
  if (!isInside) sendActions(Event::touchDragOutside | (wasInside ? Event::touchDragExit : 0));
}

void UIControl::touchesEnded(const std::vector<Ref<UITouch>>& touches, UIEvent* event) {
  auto& touch = touches.front();
  if (trackedTouch_ != touch) return;
  // Must come before trackedTouch_ is cleared, because touchesCancelled ignores a touch that is
  // not tracked.
  if (!isEnabled()) return touchesCancelled(touches, event);
  auto self = strong(this);
  // Cleared before any callback: if a handler takes the control out of its window, didMoveToWindow
  // finds no touch and sends no cancel after the end.
  trackedTouch_ = nullptr;
  bool isInside = pointInside(touch->location(this), event);
  setHighlighted(false);
  endTracking(touch.get(), event);
  sendActions(isInside ? eventsOfTap() : Event::touchUpOutside);
}

void UIControl::touchesCancelled(const std::vector<Ref<UITouch>>& touches, UIEvent* event) {
  if (trackedTouch_ != touches.front()) return;
  auto self = strong(this);
  trackedTouch_ = nullptr;
  setHighlighted(false);
  cancelTracking(event);
  sendActions(Event::touchCancel);
}

void UIControl::didMoveToWindow() {
  UIView::didMoveToWindow();
  // A control that leaves its window in mid-touch would otherwise stay highlighted. There is no
  // event for this, so cancelTracking must accept null.
  if (!window() && trackedTouch_) touchesCancelled({trackedTouch_}, nullptr);
}

// Menus

bool UIControl::showsMenuAsPrimaryAction() const { return showsMenuAsPrimaryAction_; }
void UIControl::setShowsMenuAsPrimaryAction(bool shows) {
  showsMenuAsPrimaryAction_ = shows;
  updateMenuInteraction();
}
void UIControl::setContextMenuInteractionEnabled(bool isEnabled) {
  isContextMenuInteractionEnabled_ = isEnabled;
  updateMenuInteraction();
}

// Creates the interaction on first use. The member is set before updateMenuInteraction is called,
// which calls back here; that ends the recursion.
UIContextMenuInteraction& UIControl::menuInteraction() {
  if (!menuInteraction_) {
    menuInteraction_ = make<UIContextMenuInteraction>(weak(this));
    addInteraction(menuInteraction_);
    updateMenuInteraction();
  }
  return *menuInteraction_;
}
void UIControl::updateMenuInteraction() {
  // Controls without menus never get an interaction. Once there is one, the update goes on, so
  // that switching both settings off also turns off its triggers.
  if (!menuInteraction_ && !showsMenuAsPrimaryAction_ && !isContextMenuInteractionEnabled_) return;
  // A disabled control has neither trigger. Without previews, the menu opens next to the whole
  // bounds instead of the point touched.
  menuInteraction().setTriggers({.tap = isEnabled() && showsMenuAsPrimaryAction_,
                                 .hold = isEnabled() && isContextMenuInteractionEnabled_,
                                 .showsPreview = false});
}

// No menu by default, so showMenu returns false unless a subclass supplies a configuration.
Ref<UIContextMenuConfiguration> UIControl::contextMenuInteraction(UIContextMenuInteraction&, CGPoint) {
  return nullptr;
}
bool UIControl::showMenu(std::optional<CGPoint> at) { return menuInteraction().showMenu(at); }

}
