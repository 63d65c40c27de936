/*
 * Keeps what assistive techniques are told of an object in a Description made at the first write,
 * so objects that never set anything need none. Getters read through accessibilityDescription(),
 * which falls back to one shared empty Description; setters write through
 * ownAccessibilityDescription(). The rest is state of the whole process: a log of posted
 * announcements and the setting for reduced transparency. Both tell of changes through the
 * NotificationCenter, and reset() clears both.
 */
#include "Platform/UIKit/UIAccessible.h"

#include <utility>

#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/UIKit/Accessibility/Announcements.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

struct UIAccessible::Description {
  bool isElement = false, ignoresInvertColors = false;
  std::optional<std::string> label{}, value{}, hint{}, identifier{};
  std::uint32_t traits = UIAccessibilityTraits::none;
  std::optional<CGPath> path{};
  std::vector<UIAccessibilityCustomAction> customActions{};
  // If set, the two blocks take the place of the stored label and actions.
  std::function<std::optional<std::string>()> labelBlock{};
  std::function<std::vector<UIAccessibilityCustomAction>()> customActionsBlock{};
};

// Constructor and destructor are defaulted here, below Description, where the type is complete and
// can be destroyed.
UIAccessible::UIAccessible() = default;
UIAccessible::~UIAccessible() = default;

const UIAccessible::Description& UIAccessible::accessibilityDescription() const {
  // Made once and never freed, so it can still be read while the process exits. It is handed out
  // as const only, since a write would show up in all objects without a Description.
  static auto& nothing = *new Description;
  return description_ ? *description_ : nothing;
}

UIAccessible::Description& UIAccessible::ownAccessibilityDescription() {
  // Even setting a default value, such as false, makes the Description.
  if (!description_) description_ = std::make_unique<Description>();
  return *description_;
}

bool UIAccessible::isAccessibilityElement() const { return accessibilityDescription().isElement; }
void UIAccessible::setAccessibilityElement(bool isElement) { ownAccessibilityDescription().isElement = isElement; }
bool UIAccessible::accessibilityIgnoresInvertColors() const { return accessibilityDescription().ignoresInvertColors; }
void UIAccessible::setAccessibilityIgnoresInvertColors(bool ignores) {
  ownAccessibilityDescription().ignoresInvertColors = ignores;
}

std::optional<std::string> UIAccessible::accessibilityLabel() const {
  auto& own = accessibilityDescription();
  // The block runs at each read, so the label can follow changing state. If it returns nothing,
  // that is the answer: the stored label is no fallback.
  return own.labelBlock ? own.labelBlock() : own.label;
}
void UIAccessible::setAccessibilityLabel(std::optional<std::string> label) {
  ownAccessibilityDescription().label = std::move(label);
}
std::optional<std::string> UIAccessible::accessibilityValue() const { return accessibilityDescription().value; }
void UIAccessible::setAccessibilityValue(std::optional<std::string> value) {
  ownAccessibilityDescription().value = std::move(value);
}
std::optional<std::string> UIAccessible::accessibilityHint() const { return accessibilityDescription().hint; }
void UIAccessible::setAccessibilityHint(std::optional<std::string> hint) {
  ownAccessibilityDescription().hint = std::move(hint);
}
std::optional<std::string> UIAccessible::accessibilityIdentifier() const {
  return accessibilityDescription().identifier;
}
void UIAccessible::setAccessibilityIdentifier(std::optional<std::string> identifier) {
  ownAccessibilityDescription().identifier = std::move(identifier);
}
std::uint32_t UIAccessible::accessibilityTraits() const { return accessibilityDescription().traits; }
void UIAccessible::setAccessibilityTraits(std::uint32_t traits) { ownAccessibilityDescription().traits = traits; }
std::optional<CGPath> UIAccessible::accessibilityPath() const { return accessibilityDescription().path; }
void UIAccessible::setAccessibilityPath(std::optional<CGPath> path) {
  ownAccessibilityDescription().path = std::move(path);
}

std::vector<UIAccessibilityCustomAction> UIAccessible::accessibilityCustomActions() const {
  auto& own = accessibilityDescription();
  // As with the label, an empty list from the block hides the stored actions.
  return own.customActionsBlock ? own.customActionsBlock() : own.customActions;
}
void UIAccessible::setAccessibilityCustomActions(std::vector<UIAccessibilityCustomAction> actions) {
  ownAccessibilityDescription().customActions = std::move(actions);
}
bool UIAccessible::accessibilityActivate() { return false; }

void UIAccessible::setAccessibilityLabelBlock(std::function<std::optional<std::string>()> block) {
  ownAccessibilityDescription().labelBlock = std::move(block);
}
void UIAccessible::setAccessibilityCustomActionsBlock(std::function<std::vector<UIAccessibilityCustomAction>()> block) {
  ownAccessibilityDescription().customActionsBlock = std::move(block);
}

void UIAccessibilityElement::init(Weak<UIView> container) {
  Object::init();
  // Held weakly, so an element doesn't keep its view alive; container() is null once the view is
  // gone.
  container_ = std::move(container);
}
Ref<UIView> UIAccessibilityElement::container() const { return container_.lock(); }

namespace {
struct Announcements {
  std::vector<UIAccessibility::Posted> posted{};
  bool isReduceTransparencyEnabled = false;
};
Announcements& announcements() {
  static auto& shared = *new Announcements;
  return shared;
}
}

void UIAccessibility::post(Notification notification, Any argument) {
  constexpr std::size_t limit = 100;
  auto& posted = announcements().posted;
  // Drops the oldest entry before the new one is added: with 100 in the list, 99 remain and the
  // new one makes 100 again.
  if (posted.size() == limit) posted.erase(posted.begin());
  // An argument that isn't text is stored with an empty string.
  posted.push_back({notification, argument.as<std::string>().value_or(""), argument.as<Object>()});
  // Posted last, so that an observer already finds the new entry at the end of posted().
  NotificationCenter::defaultCenter().post(UIAccessibilityDidPostNotification);
}
// The live list, not a copy: a later post() or reset() changes it, so don't keep iterators into
// it.
const std::vector<UIAccessibility::Posted>& UIAccessibility::posted() { return announcements().posted; }

bool UIAccessibility::isReduceTransparencyEnabled() { return announcements().isReduceTransparencyEnabled; }
void UIAccessibility::setReduceTransparencyEnabled(bool isEnabled) {
  // Stores the new value and compares the old one in a single step; setting the same value again
  // notifies nobody.
  if (std::exchange(announcements().isReduceTransparencyEnabled, isEnabled) == isEnabled) return;
  NotificationCenter::defaultCenter().post(UIAccessibilityReduceTransparencyStatusDidChangeNotification);
}

// Puts the setting back to false without a notification, so observers don't hear of it.
void UIAccessibility::reset() { announcements() = {}; }

}
