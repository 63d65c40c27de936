/*
 * Sets up pages that are shown over others, from their style and popover anchor to the done button
 * and size, and decides which of them may be closed from outside. Whatever asks about a presented
 * controller looks through a navigation stack at its first page, since that page and not the stack
 * carries the traits that matter. dismissPresentedController() relies on this to spare certain
 * screens.
 */
#include "CorvinaStoreUI/Navigation/PresentedControllers.h"

#include <algorithm>

#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "CorvinaStoreUI/Controls/Presentation/CardTransitioningDelegate.h"
#include "CorvinaStoreUI/Navigation/FlowPresentationHints.h"
#include "CorvinaStoreUI/Primitives/HostingViewController.h"
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controllers/UINavigationItem.h"
#include "Platform/UIKit/Controllers/UIPopoverPresentationController.h"
#include "Platform/UIKit/Controls/UIMenu.h"

namespace CorvinaKit::CorvinaStoreUI {

using Context = FlowPresentationContext;

static void anchor(UIPopoverPresentationController& popover, const PopoverPosition& position) {
  match(
      position.value,
      [&](const PopoverPosition::View& anchor) {
        popover.setSourceView(anchor.view);
        popover.setSourceRect(anchor.rect);
      },
      [&](const Ref<UIBarButtonItem>& item) { popover.setBarButtonItem(item); });
}

// Contexts that present nothing modally fall to the default and leave the controller as it was.
void applyPresentationStyle(UIViewController& controller, const FlowPresentationHints& hints) {
  switch (hints.context) {
    case Context::presentModalCard:
    case Context::presentCard:
    case Context::presentSheet:
      controller.setModalPresentationStyle(UIModalPresentationStyle::custom);
      controller.setTransitioningDelegate(TransitioningDelegateProvider::delegateForContext(hints.context));
      break;
    case Context::presentModalFormSheet:
      controller.setModalPresentationStyle(UIModalPresentationStyle::formSheet);
      break;
    case Context::presentModalPageSheet:
      controller.setModalPresentationStyle(UIModalPresentationStyle::pageSheet);
      break;
    case Context::presentPopover:
      controller.setModalPresentationStyle(UIModalPresentationStyle::popover);
      // The style is set beforehand because UIKit offers a popover controller only for the popover
      // style. Without a position in the hints the popover gets no anchor here.
      if (const auto popover = controller.popoverPresentationController(); popover && hints.popoverPosition)
        anchor(*popover, *hints.popoverPosition);
      break;
    default:
      break;
  }
}

// Pages that ask for an acknowledgement get no button, as it would be a way around it. A done
// button on either side is enough, so a second call adds none.
void addDoneButtonIfNeeded(UIViewController& firstPage, UIViewController& sheet) {
  if (dynamic_cast<UserAcknowledgementRequiring*>(&firstPage)) return;
  const auto isDone = [](const auto& item) { return item->systemItem() == UIBarButtonSystemItem::done; };
  const auto bar = firstPage.navigationItem();
  auto items = bar->rightBarButtonItems();
  if (std::ranges::any_of(bar->leftBarButtonItems(), isDone) || std::ranges::any_of(items, isDone)) return;
  const auto done = make<UIBarButtonItem>(UIBarButtonSystemItem::done);
  // The button closes the whole sheet, not just the page that it sits on. It refers to the sheet
  // weakly, since the sheet holds the page and thereby the button.
  done->setPrimaryAction(make<UIAction>("", weakly(&sheet, [](UIViewController& sheet) { sheet.dismiss(true); })));
  items.push_back(done);
  bar->setRightBarButtonItems(items);
}

CGSize preferredModalSize(const UIViewController& controller) {
  const auto stack = controller.navigationController();
  return stack ? stack->preferredContentSize() : controller.preferredContentSize();
}

// Within a stack both get the size, as preferredModalSize() reads it from the stack.
void setPreferredModalSize(UIViewController& controller, CGSize size) {
  if (const auto stack = controller.navigationController()) {
    stack->setPreferredContentSize(size);
    const auto presentation = stack->presentationController();
    if (const auto container = presentation ? presentation->containerView() : nullptr) {
      // Lays the container out in this very call, so an open sheet doesn't wait for the next
      // layout pass.
      container->setNeedsLayout();
      container->layoutIfNeeded();
    }
  }
  controller.setPreferredContentSize(size);
}

// A controller that is no stack, or a stack without pages, stands for itself.
static Ref<UIViewController> firstPage(const Ref<UIViewController>& presented) {
  const auto stack = as<UINavigationController>(presented);
  const auto first = stack ? stack->bottomViewController() : nullptr;
  return first ? first : presented;
}

// Null as well for a screen of this type that doesn't require the acknowledgement at the moment.
Ref<UserAcknowledgementRequiring> screenToAcknowledge(const Ref<UIViewController>& presented) {
  const auto screen = as<UserAcknowledgementRequiring>(firstPage(presented));
  return screen && screen->isAcknowledgementRequired() ? screen : nullptr;
}

// A screen still to be acknowledged and the now playing screen stay open. The caller isn't told,
// so ParentFlowController::show() changes the tab beneath them all the same.
void dismissPresentedController(UIViewController& of, bool animated) {
  const auto presented = of.presentedViewController();
  if (presented && !screenToAcknowledge(presented) && !as<NowPlayingScreen>(firstPage(presented))) of.dismiss(animated);
}

}
