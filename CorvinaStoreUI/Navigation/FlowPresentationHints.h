// How a destination is to be shown. Where the hints leave it open, the destination decides.
#pragma once

#include <optional>
#include <variant>

#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Any.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

class UIBarButtonItem;
struct UITraitCollection;
class UIView;

namespace CorvinaStoreUI {

struct FlowDestination;

struct PopoverPosition {
  struct View {
    Ref<UIView> view{};
    CGRect rect{};
    bool operator==(const View&) const = default;
  };
  std::variant<Ref<UIBarButtonItem>, View> value{};
  bool operator==(const PopoverPosition&) const = default;
};

bool opensInStack(FlowPresentationContext context);

struct FlowPresentationHints {
  FlowPresentationContext context = FlowPresentationContext::infer;
  FlowAnimationBehavior animate = FlowAnimationBehavior::infer;
  std::optional<PopoverPosition> popoverPosition{};
  FlowDestinationPageHeader destinationPageHeader = FlowDestinationPageHeader::standard;
  Any sender{};  // hints that differ only in this are equal
  bool operator==(const FlowPresentationHints& other) const;
  FlowPresentationContext contextFor(const FlowDestination& destination, const UITraitCollection& traits) const;
};
// A popover opens at its source, if that is a view or a bar item.
FlowPresentationHints presentationHints(const FlowAction& action, const Any& popoverSource, Any sender);

}

}
