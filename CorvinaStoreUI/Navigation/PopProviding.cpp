/*
 * Finds the stack of pages behind a container and takes it back, to its first page or by one. A
 * tab bar is followed into its selected tab by recursion, so that tab may itself be a stack, a
 * provider or another tab bar.
 */
#include "CorvinaStoreUI/Navigation/PopProviding.h"

#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controllers/UITabBarController.h"

namespace CorvinaKit::CorvinaStoreUI {

void popToRoot(UIResponder& container, bool animated) {
  // Asked first and final: a provider that is also a stack or a tab bar decides alone.
  if (const auto provider = dynamic_cast<PopProviding*>(&container)) return provider->popToRoot(animated);
  if (const auto stack = dynamic_cast<UINavigationController*>(&container)) stack->popToRootViewController(animated);
  if (const auto tabBar = dynamic_cast<UITabBarController*>(&container))
    if (const auto selected = tabBar->selectedViewController()) popToRoot(*selected, animated);
}

void pop(UIResponder& container, bool animated) {
  if (const auto provider = dynamic_cast<PopProviding*>(&container)) return provider->pop(animated);
  if (const auto stack = dynamic_cast<UINavigationController*>(&container)) stack->popViewController(animated);
  if (const auto tabBar = dynamic_cast<UITabBarController*>(&container))
    if (const auto selected = tabBar->selectedViewController()) pop(*selected, animated);
}

}
