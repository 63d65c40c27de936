/*
 * Turns the states of a hover recognizer into regions entered and left, and asks the delegate for
 * the pointer's style in each new region. Hover events, like updateStyle, run through
 * pointerMoved, which works out the current region, and enter, which compares it with the last
 * one. Interactions that are inside a region also stand in a shared list, by which styledIn and
 * isAnyStyled find a style without walking the views.
 */
#include "Platform/UIKit/Controls/UIPointerInteraction.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "Platform/UIKit/Controls/UIHoverGestureRecognizer.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

namespace {
// The references are weak, so being listed keeps no interaction alive; readers must lock each
// entry and skip those that are gone. The vector is never destroyed and so stays usable during
// exit.
std::vector<Weak<UIPointerInteraction>>& enteredInteractions() {
  static auto& shared = *new std::vector<Weak<UIPointerInteraction>>;
  return shared;
}
}

std::optional<UIPointerRegion> UIPointerInteractionDelegate::regionFor(UIPointerInteraction&, CGPoint,
                                                                       const UIPointerRegion& defaultRegion) {
  return defaultRegion;
}
std::optional<UIPointerStyle> UIPointerInteractionDelegate::styleFor(UIPointerInteraction&, const UIPointerRegion&) {
  return std::nullopt;
}
void UIPointerInteractionDelegate::willEnter(UIPointerInteraction&, const UIPointerRegion&) {}
void UIPointerInteractionDelegate::willExit(UIPointerInteraction&, const UIPointerRegion&) {}

void UIPointerInteraction::init(Weak<UIPointerInteractionDelegate> delegate) {
  UIInteraction::init();
  delegate_ = std::move(delegate);
  recognizer_ = make<UIHoverGestureRecognizer>(TargetAction(this, &UIPointerInteraction::pointerMoved));
}

void UIPointerInteraction::didMove(UIView* to) {
  // The recognizer has to leave the old view before the superclass is told of the move, as view()
  // is what names the old one.
  if (auto old = view()) old->removeGestureRecognizer(recognizer_);
  UIInteraction::didMove(to);
  if (to) to->addGestureRecognizer(recognizer_);
}

std::optional<UIPointerStyle> UIPointerInteraction::currentStyle() const { return style_; }

Ref<UIPointerInteraction> UIPointerInteraction::styledIn(const UIView& view) {
  for (const auto& each : enteredInteractions())
    if (const auto interaction = each.lock(); interaction && interaction->style_ && interaction->view().get() == &view)
      return interaction;
  return nullptr;
}

bool UIPointerInteraction::isAnyStyled() {
  return std::ranges::any_of(enteredInteractions(), [](auto& each) {
    const auto interaction = each.lock();
    const auto view = interaction && interaction->style_ ? interaction->view() : nullptr;
    return view && view->window();
  });
}

void UIPointerInteraction::updateStyle() { pointerMoved(recognizer_.get()); }

void UIPointerInteraction::pointerMoved(UIHoverGestureRecognizer* recognizer) {
  using State = UIGestureRecognizer::State;
  auto view = this->view();
  auto delegate = delegate_.lock();
  bool isOver = recognizer->state() == State::began || recognizer->state() == State::changed;
  std::optional<UIPointerRegion> region;
  // The delegate gets the view's whole bounds as the default region. Without a hover, view or
  // delegate the region stays empty, which enter takes as leaving.
  if (isOver && view && delegate)
    region = delegate->regionFor(*this, recognizer->location(view.get()), {view->bounds()});
  enter(std::move(region));
}

void UIPointerInteraction::enter(std::optional<UIPointerRegion> region) {
  // Moves within an equal region end here, so the delegate isn't told again.
  if (region == region_) return;
  auto delegate = delegate_.lock();
  auto old = std::exchange(region_, region);
  style_.reset();
  // Taking this interaction out before it is added again keeps it from being listed twice; entries
  // that have expired go as well.
  std::erase_if(enteredInteractions(), [&](auto& each) { return each.expired() || each.lock().get() == this; });
  if (region) enteredInteractions().push_back(weak(this));
  if (!delegate) return;
  // The exit is told before the entry. The style was cleared above, so neither call sees one from
  // the old region.
  if (old) delegate->willExit(*this, *old);
  if (!region) return;
  delegate->willEnter(*this, *region);
  style_ = delegate->styleFor(*this, *region);
}

}
