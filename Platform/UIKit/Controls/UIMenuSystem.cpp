/*
 * Menu commands and key presses find their receiver along the responder chain. performer() walks
 * from the first responder, or from the page in sight if there is none, to the first one that can
 * perform the action; perform() and revalidate() both rely on it. Key presses go another way and
 * are matched against the key commands that each responder lists. Responders are asked and called
 * under their own traits.
 */
#include "Platform/UIKit/Controls/UIMenuSystem.h"

#include <algorithm>
#include <utility>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UITraitEnvironment.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

void UICommand::init(std::string title, Selector action) {
  UIMenuElement::init();
  setTitle(std::move(title));
  action_ = std::move(action);
}
Selector UICommand::action() const { return action_; }
void UICommand::setAction(Selector action) { action_ = std::move(action); }
std::string UICommand::discoverabilityTitle() const { return discoverabilityTitle_; }
void UICommand::setDiscoverabilityTitle(std::string title) { discoverabilityTitle_ = std::move(title); }
bool UICommand::isEnabled() const { return isEnabled_; }
void UICommand::setEnabled(bool isEnabled) { isEnabled_ = isEnabled; }

// The page is whatever lies in the middle of the key window. If nothing is hit there the window
// itself serves, and without a window the application does.
Ref<UIResponder> pageInSight() {
  auto window = UIApplication::shared()->keyWindow();
  if (!window) return UIApplication::shared();
  auto bounds = window->bounds();
  auto view = window->hitTest({bounds.midX(), bounds.midY()}, nullptr);
  return view ? view : window;
}

namespace {
Ref<UIResponder> startOfChain() {
  const auto responder = UIResponder::firstResponder();
  return responder ? responder : pageInSight();
}

bool sendKeyCommand(const std::string& input, const KeyPress& press, Ref<UIResponder> responder) {
  bool isPerformed = false;
  // The walk goes from the inside out, so the nearest responder with a matching command wins.
  for (; responder && !isPerformed; responder = responder->next())
    performWithTraits(responder, [&] {
      auto commands = responder->keyCommands();
      auto found = std::find_if(commands.begin(), commands.end(), [&](auto& command) {
        // The modifiers must be equal, not just included: a command for one modifier isn't found
        // while a second one is held.
        return command.input == input && command.modifierFlags == press.modifiers;
      });
      isPerformed = found != commands.end();
      // A held key counts as handled even if the command doesn't repeat. The repeated press is
      // swallowed here and doesn't reach a responder further out.
      if (isPerformed && (found->repeats || !press.isRepeated)) found->action.send(responder.get());
    });
  return isPerformed;
}

// Translates a key into the form in which key commands name their input, so that the two can be
// compared as strings.
std::string inputOf(const KeyPress& press) {
  switch (press.key) {
    case Key::text:
      return press.text;
    case Key::enter:
      return "\r";
    case Key::escape:
      return UIKeyCommand::inputEscape;
    case Key::backspace:
      return "\b";
    case Key::left:
      return UIKeyCommand::inputLeftArrow;
    case Key::up:
      return UIKeyCommand::inputUpArrow;
    case Key::down:
      return UIKeyCommand::inputDownArrow;
    case Key::pageUp:
      return UIKeyCommand::inputPageUp;
    case Key::pageDown:
      return UIKeyCommand::inputPageDown;
    case Key::home:
      return UIKeyCommand::inputHome;
    case Key::end:
      return UIKeyCommand::inputEnd;
    default:
      return "";
  }
}
}

UIMenuSystem& UIMenuSystem::main() {
  static auto& shared = *new UIMenuSystem;
  // The one instance is not deleted, so the work queued in setNeedsRevalidate() can keep a plain
  // pointer to it.
  return shared;
}

std::vector<Ref<UICommand>> UIMenuSystem::commands() const { return commands_; }
void UIMenuSystem::setCommands(std::vector<Ref<UICommand>> commands) {
  commands_ = std::move(commands);
  setNeedsRevalidate();
}

Ref<UIResponder> UIMenuSystem::performer(UICommand& command) const {
  for (auto responder = startOfChain(); responder; responder = responder->next()) {
    bool canPerform = false;
    performWithTraits(responder, [&] { canPerform = responder->canPerformAction(command.action(), &command); });
    if (canPerform) return responder;
  }
  return nullptr;
}

bool UIMenuSystem::perform(UICommand& command) {
  auto responder = performer(command);
  if (responder) performWithTraits(responder, [&] { responder->performAction(command.action(), &command); });
  // The result tells whether a responder was found, not what its action achieved.
  return responder != nullptr;
}

bool UIMenuSystem::performKeyCommand(const KeyPress& press) {
  const auto input = inputOf(press);
  // A press without an input can't belong to a command, so no responder is asked.
  if (input.empty()) return false;
  const auto focus = UIResponder::firstResponder();  // in a bar or a sidebar, say, while the page is being read
  // The focused chain goes first and the page follows only if nothing there matched. Responders
  // that are on both chains are then asked twice.
  return (focus && sendKeyCommand(input, press, focus)) || sendKeyCommand(input, press, pageInSight());
}

void UIMenuSystem::setNeedsRevalidate() {
  // Requests made before the queued pass runs are merged into it, so setting many commands in a
  // row costs one pass.
  if (std::exchange(needsRevalidate_, true)) return;
  RunLoop::main().perform([this] { revalidate(); });
}

void UIMenuSystem::revalidate() {
  // Cleared first, so that a request made during validation queues another pass instead of being
  // lost.
  needsRevalidate_ = false;
  // Validation runs foreign code that may set new commands, so the loop works on a copy.
  for (auto& command : std::vector(commands_)) {
    auto responder = performer(*command);
    // This is only the default. The responder validates afterwards and so has the last word, for
    // instance to disable a command it could perform.
    command->setEnabled(responder != nullptr);
    if (responder) performWithTraits(responder, [&] { responder->validate(*command); });
  }
}

void UIMenuSystem::reset() {
  commands_.clear();
  // A pass that is already queued still runs, with the commands there are by then.
  needsRevalidate_ = false;
}

}
