/*
 * Works out how a destination is shown, from the hints of an action and the destination's own
 * defaults. presentationHints gathers the wishes, and contextFor settles the context once the
 * destination is known.
 */
#include "CorvinaStoreUI/Navigation/FlowPresentationHints.h"

#include <utility>

#include "CorvinaStoreUI/Navigation/FlowDestination.h"
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {

bool opensInStack(FlowPresentationContext context) {
  using Context = FlowPresentationContext;
  return context == Context::showDetail || context == Context::push || context == Context::pushDetail ||
         context == Context::replace || context == Context::replaceTopView;
}

// Written by hand to leave out the sender; a new field has to be added here to count.
bool FlowPresentationHints::operator==(const FlowPresentationHints& other) const {
  return context == other.context && animate == other.animate && popoverPosition == other.popoverPosition &&
         destinationPageHeader == other.destinationPageHeader;
}

// An explicit context wins over the inferred one, but a sheet never enters a stack: push becomes
// presentModalFormSheet, while presentModalPageSheet stays as it is.
FlowPresentationContext FlowPresentationHints::contextFor(const FlowDestination& destination,
                                                          const UITraitCollection& traits) const {
  const auto wanted =
      context == FlowPresentationContext::infer ? destination.inferredPresentationContext(traits) : context;
  return destination.isSheet() && opensInStack(wanted) ? FlowPresentationContext::presentModalFormSheet : wanted;
}

// A view is paired with its bounds, so the popover points at the whole view. Other sources give no
// position.
static std::optional<PopoverPosition> popoverPosition(const Any& source) {
  if (const auto view = source.as<UIView>()) return PopoverPosition{PopoverPosition::View{view, view->bounds()}};
  if (const auto item = source.as<UIBarButtonItem>()) return PopoverPosition{item};
  return std::nullopt;
}

FlowPresentationHints presentationHints(const FlowAction& action, const Any& popoverSource, Any sender) {
  return {.context = action.presentationContext(),
          .animate = action.animationBehavior(),
          .popoverPosition = popoverPosition(popoverSource),
          .destinationPageHeader = action.destinationPageHeader(),
          .sender = std::move(sender)};
}

}
