/*
 * Builds bar items around a closure: each overload makes the item and passes its title or image to
 * one helper, which wraps the closure in the item's primary action.
 */
#include "CorvinaStoreUI/Controls/HeaderButtons/BarButtonItems.h"

#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controls/UIMenu.h"

namespace CorvinaKit::CorvinaStoreUI {

static Ref<UIBarButtonItem> running(Block handler, std::string title, Ref<UIImage> image, Ref<UIBarButtonItem> item) {
  // The closure moves into the action, which then owns it. Whether it is empty is tested at each
  // tap, so an item without one still has an action, which does nothing.
  item->setPrimaryAction(make<UIAction>(std::move(title), std::move(image), [handler = std::move(handler)](UIAction&) {
    if (handler) handler();
  }));
  return item;
}

Ref<UIBarButtonItem> barButtonItem(UIBarButtonSystemItem systemItem, Block handler) {
  return running(std::move(handler), "", nullptr, make<UIBarButtonItem>(systemItem));
}
Ref<UIBarButtonItem> barButtonItem(Ref<UIImage> image, Block handler) {
  return running(std::move(handler), "", std::move(image), make<UIBarButtonItem>());
}
Ref<UIBarButtonItem> barButtonItem(std::string title, Block handler) {
  return running(std::move(handler), std::move(title), nullptr, make<UIBarButtonItem>());
}

}
