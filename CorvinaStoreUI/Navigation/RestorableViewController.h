// Makes pages again that were open when the app was closed.
#pragma once

#include <concepts>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Navigation/FlowDestination.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::CorvinaStoreUI {

Ref<UIViewController> restoredViewController(const FlowDestination& destination);  // null before the app has a window

template <class T>
concept RestorableViewController = requires {
  { T::restorationDestination() } -> std::convertible_to<FlowDestination>;
};
template <RestorableViewController T> Ref<UIViewController> restoredViewController() {  // as the flow makes it
  return restoredViewController(T::restorationDestination());
}

}
