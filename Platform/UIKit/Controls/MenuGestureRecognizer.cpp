/*
 * Decides whether a touch opens a view's context menu, and then guides the finger through the open
 * menu. touchesBegan() starts a wait in input time; moving away or lifting before it is over
 * settles the gesture, otherwise it begins. gestureRecognizerShouldBegin() fetches the
 * configuration that openMenu() then uses, and from there on moves and the lift go to
 * MenuPresenter. reset() makes ready for the next touch.
 */
#include "Platform/UIKit/Controls/MenuGestureRecognizer.h"

#include <utility>

#include "Platform/UIKit/Controls/InputTime.h"
#include "Platform/UIKit/Controls/MenuPresenter.h"
#include "Platform/UIKit/Controls/UIContextMenuInteraction.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"
#include "Platform/UIKit/Controls/UITouch.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

void MenuGestureRecognizer::init(Weak<UIContextMenuInteraction> interaction) {
  UIGestureRecognizer::init(TargetAction(this, &MenuGestureRecognizer::openMenu));
  interaction_ = std::move(interaction);
  setDelegate(weak(this));
}

bool MenuGestureRecognizer::gestureRecognizerShouldBegin(UIGestureRecognizer&) {
  auto interaction = interaction_.lock();
  if (interaction) configuration_ = interaction->configurationAt(location(view().get()));
  return configuration_ != nullptr;
}

void MenuGestureRecognizer::openMenu() {
  // Taken out, so that another call during the same gesture opens nothing.
  auto configuration = std::exchange(configuration_, nullptr);
  if (auto interaction = interaction_.lock(); interaction && configuration)
    interaction->open(configuration, location(view().get()));
}

bool MenuGestureRecognizer::takeSecondaryClick(const Ref<UITouch>& touch) {
  auto interaction = interaction_.lock();
  // A view whose menu opens by tapping alone doesn't answer a secondary click.
  return interaction && interaction->triggers().hold && interaction->showMenu(touch->location(view().get()));
}

void MenuGestureRecognizer::touchesBegan(UITouch& touch, UIEvent&) {
  start_ = touch.location(nullptr);
  auto interaction = interaction_.lock();
  if (!interaction) return;
  const bool isMac = view()->traitCollection().userInterfaceIdiom == UIUserInterfaceIdiom::mac;
  const bool hasSecondButton = isMac && touch.type() == UITouchType::indirectPointer;
  if (!interaction->triggers().tap && (hasSecondButton || !interaction->triggers().hold)) return;
  // The number ties the block to this touch: reset() and the next touch both raise hold_, so a
  // block left over from an earlier one does nothing.
  performInInputTime(weakly(this,
                            [hold = ++hold_](MenuGestureRecognizer& self) {
                              if (self.hold_ == hold && self.isUndecided()) self.setState(State::began);
                            }),
                     holdTime);
}

void MenuGestureRecognizer::touchesMoved(UITouch& touch, UIEvent&) {
  const auto finger = touch.location(nullptr);
  const bool hasLeft = UITapGestureRecognizer::hasMoved(start_, finger);
  if (isUndecided()) {
    if (hasLeft) setState(State::failed);
    return;
  }
  // Once the finger has left its start this stays true, even if it comes back. Until then
  // trembling marks no entry, and lifting leaves the menu open.
  slides_ |= hasLeft;
  if (slides_) MenuPresenter::shared().follow(finger);
}

void MenuGestureRecognizer::touchesEnded(UITouch& touch, UIEvent&) {
  if (!isUndecided()) {
    // Read before the state changes, because reset() clears it.
    const bool chooses = slides_;
    setState(State::ended);
    if (chooses) MenuPresenter::shared().lift(touch.location(nullptr));
    return;
  }
  auto interaction = interaction_.lock();
  setState(interaction && interaction->triggers().tap ? State::ended : State::failed);
}
void MenuGestureRecognizer::touchesCancelled(UITouch&, UIEvent&) { setState(State::cancelled); }

void MenuGestureRecognizer::reset() {
  hold_++;
  slides_ = false;
  configuration_ = nullptr;
}

}
