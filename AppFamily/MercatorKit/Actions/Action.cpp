/*
 * Turns actions of the model into controls: a UIAction, a menu built from the action's children,
 * or the behaviour of a button. None of these carries out the action itself. When the user chooses
 * one, the responder chain is searched for the nearest action runner, which gets the action, so
 * the place of the control decides who runs it. Reading from JSON fills the fields that actions
 * have in common.
 */
#include "AppFamily/MercatorKit/Actions/Action.h"

#include <typeinfo>

#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Actions/DialogActions.h"
#include "AppFamily/MercatorKit/Artwork/ArtworkLoader.h"
#include "AppFamily/MercatorKit/Base/ModelReader.h"
#include "AppFamily/MercatorKit/Metrics/ClickMetricsEvent.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UIMenu.h"

namespace CorvinaKit::MercatorKit {

static Ref<UIImage> imageOf(const Action& action) {
  return action.artwork() ? SystemGlyph::load(*action.artwork()) : nullptr;
}

// An action is its own click action. The cast lets this const method hand it out as mutable.
Ref<Action> Action::clickAction() const { return strong(const_cast<Action*>(this)); }

bool Action::prefersToShowMenu() const {
  // Children are enough to call for a menu. The style flag does so too, even without children, and
  // createMenu then returns an empty menu.
  return !menuChildren_.empty() || (presentationStyle_ & ActionPresentationStyle::showsAsMenu);
}

Ref<UIAction> Action::createUIAction(Weak<UIResponder> customTarget, std::optional<std::string> customTitle) {
  // A custom title wins over the action's own, and with neither the text is empty. The closure
  // owns the action, which therefore lives as long as its UIAction, but holds the target weakly.
  const auto action = make<UIAction>(customTitle ? *std::move(customTitle) : title_.value_or(""), imageOf(*this),
                                     [self = strong(this), customTarget = std::move(customTarget)](UIAction& chosen) {
                                       const auto sender = chosen.sender();
                                       auto target = customTarget.lock();
                                       // Without a custom target, or once it is gone, the search
                                       // starts at the control that sent the event.
                                       if (!target) target = as<UIResponder>(sender);
                                       const auto runner = nearestActionRunner(target);
                                       // With no runner up the chain, the choice has no effect.
                                       if (!runner) return;
                                       const auto view = as<UIView>(sender);
                                       // The runner gets the sender as its view if the sender is
                                       // one, otherwise the target if that is a view.
                                       runner->perform(self, sender, ActionRunner::Origin::interaction,
                                                       view ? view : as<UIView>(target));
                                     });
  action->setDestructive(presentationStyle_ & ActionPresentationStyle::destructive);
  action->setOn(presentationStyle_ & ActionPresentationStyle::checked);
  return action;
}

Ref<UIMenu> Action::createMenu(Weak<UIResponder> customTarget) {
  std::vector<Ref<UIMenuElement>> children;
  for (const auto& child : menuChildren_) {
    // Children that have children of their own become submenus by recursion, so the children must
    // not form a cycle.
    if (child->prefersToShowMenu()) {
      children.push_back(child->createMenu(customTarget));
    } else {
      children.push_back(child->createUIAction(customTarget));
    }
  }
  const auto menu = make<UIMenu>(title_.value_or(""), std::move(children));
  menu->setImage(imageOf(*this));
  return menu;
}

// Wraps this action in a compound that looks the same but carries the event as its own metrics.
// The wrapped action is not changed and keeps the metrics it has.
Ref<CompoundAction> Action::withClickEvent(const ClickMetricsEvent& event) {
  const auto compound = make<CompoundAction>();
  compound->setTitle(title_);
  compound->setArtwork(artwork_);
  compound->setPresentationStyle(presentationStyle_);
  compound->setActions({strong(this)});
  compound->setActionMetrics({{event.metricsData()}});
  return compound;
}

void Action::read(ModelReader& in) {
  ShelfModel::read(in);
  in("uniqueId", uniqueId_);
  in("title", asLine(title_));
  in("accessoryText", asLine(accessoryText_));
  in("artwork", artwork_);
  in("menuChildren", menuChildren_);
  in("actionMetrics", actionMetrics_);
  in("presentationStyle", presentationStyle_);
  // The exact type counts, since a subclass may act by itself, and children at least open a menu.
  // This must come after menuChildren has been read.
  const bool isPlain = typeid(*this) == typeid(Action) && menuChildren_.empty();
  if (isPlain && !in.json().contains("type")) in.report("Missing field", "There is no \"type\": a tap does nothing");
}

void setAction(UIButton& button, Ref<Action> action, bool takeTitleAndImageFromAction) {
  const bool opensMenu = action && action->prefersToShowMenu();
  // Handlers add up, so a button that is given a second action would otherwise run the first one
  // too.
  button.removeActions(UIControl::Event::primaryActionTriggered);
  // An action without a menu, or a null action, also clears the menu of the one before.
  button.setMenu(opensMenu ? action->createMenu({}) : nullptr);
  button.setShowsMenuAsPrimaryAction(opensMenu);
  if (action && !opensMenu) button.addAction(action->createUIAction({}), UIControl::Event::primaryActionTriggered);
  // The button then keeps its own title and image. Past this point a null action clears both.
  if (!takeTitleAndImageFromAction) return;
  button.setTitle(action ? action->title() : std::nullopt, UIControl::State::normal);
  button.setImage(action ? imageOf(*action) : nullptr, UIControl::State::normal);
}

}
