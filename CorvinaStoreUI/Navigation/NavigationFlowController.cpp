/*
 * Shows destinations as pages of one navigation stack. show() works out the context from the hints
 * and leaves what doesn't open in a stack to the base class. The rest is dropped if it shows
 * already; else it becomes a page that is pushed, or that takes the place of one page or of the
 * whole stack. dismiss() and pop() take pages off again, and dismiss() hands on what it can't take
 * off.
 */
#include "CorvinaStoreUI/Navigation/NavigationFlowController.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "CorvinaStoreUI/Navigation/FlowNavigationController.h"
#include "CorvinaStoreUI/Navigation/FlowPages.h"
#include "CorvinaStoreUI/Navigation/PresentedControllers.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/UIKit/Controllers/UISplitViewController.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Context = FlowPresentationContext;

// A running transition rules out animation, even if the hints ask for it. After that an explicit
// hint wins. What is left to infer animates if the stack has a page already and the context isn't
// one of the two that replace.
bool shouldAnimate(const FlowPresentationHints& hints, const UINavigationController& stack) {
  if (stack.transitionCoordinator()) return false;
  if (hints.animate != FlowAnimationBehavior::infer) return hints.animate == FlowAnimationBehavior::always;
  return stack.topViewController() && hints.context != Context::replace && hints.context != Context::replaceTopView;
}

// The one that asks, which may lie under others by now; else the one on top.
Ref<UIViewController> replacedPage(const UINavigationController& stack, const FlowPresentationHints& hints) {
  // A sender that is no page of this stack isn't found, and the top page is taken. With pages A,
  // B, C and B asking, B is the one to go.
  const auto pages = stack.viewControllers();
  const auto asking = std::ranges::find(pages, hints.sender.as<UIViewController>());
  return asking == pages.end() ? stack.topViewController() : *asking;
}

// Whatever the new first page brings along, a tab keeps its item and the way to its own page, and a sheet its way out.
void setPages(UINavigationController& stack, std::vector<Ref<UIViewController>> pages, bool animated) {
  // Read before the pages change and written back after; read later, it could be the new page's
  // item.
  const auto item = stack.tabBarItem();
  // Both branches read the front page, so the list must not be empty.
  if (stack.presentingViewController()) {
    addDoneButtonIfNeeded(*pages.front(), stack);
  } else if (auto* tab = dynamic_cast<FlowNavigationController*>(&stack);
             tab && pages.front() != tab->bottomViewController()) {
    tab->keepFirstPage();
  }
  stack.setViewControllers(std::move(pages), animated);
  stack.setTabBarItem(item);
}

}

void NavigationFlowController::init(const Ref<UINavigationController>& navigationController,
                                    Ref<BaseObjectGraph> graph) {
  BaseFlowController::init(navigationController, std::move(graph));
}

Ref<UINavigationController> NavigationFlowController::navigationController() const {
  // Null if the target is no navigation controller, so callers check before they use it.
  return as<UINavigationController>(target());
}

Ref<FlowController> NavigationFlowController::outerFlowController() const {
  const auto stack = navigationController();
  // A split view around the stack comes first. Without one, or if it has no flow controller, the
  // base class looks further out.
  const auto splitView = as<FlowControllerProvider>(stack ? stack->splitViewController() : nullptr);
  auto ofSplitView = splitView ? splitView->flowController() : nullptr;
  return ofSplitView ? ofSplitView : BaseFlowController::outerFlowController();
}

void NavigationFlowController::show(const FlowDestination& destination, const FlowPresentationHints& hints,
                                    const Referrer& referrer) {
  const auto stack = navigationController();
  if (!stack) return;
  const auto context = hints.contextFor(destination, stack->traitCollection());
  if (!opensInStack(context)) return BaseFlowController::show(destination, hints, referrer);
  // Null for other contexts and for an empty stack. The check below then looks at the page on top.
  const auto replaced = context == Context::replaceTopView ? replacedPage(*stack, hints) : nullptr;
  if (destination.isShownBy(replaced ? replaced : stack->topViewController()))
    return Loggers::navigation().log(LogType::default_,
                                     "Dropping navigation target because we're already showing this page");

  // Made after the check, so a dropped request creates no page. Null means that there is nothing
  // to show.
  const auto page = viewControllerFor(destination, referrer);
  if (!page) return;
  if (const auto tab = destination.navigationTab())
    if (const auto identifiable = as<NavigationTabIdentifiable>(page)) identifiable->setNavigationTabIdentifier(tab);
  if (const auto configurable = as<PageHeaderConfiguring>(page))
    configurable->setPageHeaderHint(hints.destinationPageHeader);

  // Worked out before the stack is touched, since it depends on the page on top and on a running
  // transition.
  const auto animated = shouldAnimate(hints, *stack);
  if (context == Context::replace) return setPages(*stack, {page}, animated);
  if (context == Context::replaceTopView) {
    auto pages = stack->viewControllers();
    // On an empty stack the new page is the whole list, and the replacement below finds nothing to
    // do. Otherwise A, B, C with B replaced becomes A, page, C.
    if (pages.empty()) pages.push_back(page);
    std::ranges::replace(pages, replaced, page);
    return setPages(*stack, std::move(pages), false);
  }
  // What is presented above the stack goes first, or the new page would open unseen beneath it.
  dismissPresentedController(*stack, animated);
  stack->pushViewController(page, animated);
}

void NavigationFlowController::dismiss(const Ref<UIViewController>& controller, FlowAnimationBehavior animate) {
  const auto stack = navigationController();
  const auto tab = as<FlowNavigationController>(stack);
  if (tab && tab->bottomViewController() == controller) tab->bringBackFirstPage();  // if it has taken its place
  // Read after the first page may have been brought back, since that can change the stack.
  const auto pages = stack ? stack->viewControllers() : std::vector<Ref<UIViewController>>();
  const auto found = std::ranges::find(pages, controller);
  // The first page has none before it to pop to, and a page from elsewhere isn't found. The base
  // class gets both; for the first page of a sheet the whole sheet closes.
  if (found == pages.end() || found == pages.begin()) return BaseFlowController::dismiss(controller, animate);
  if (stack->presentedViewController()) stack->dismiss(false);
  // Pages above the dismissed one go with it: from A, B, C, dismissing B leaves A.
  stack->popToViewController(*std::prev(found), animate != FlowAnimationBehavior::never);
}

void NavigationFlowController::pop(FlowAnimationBehavior animate) {
  if (const auto stack = navigationController()) stack->popViewController(animate != FlowAnimationBehavior::never);
}

Ref<FlowNavigationController> makeFlowNavigationController(Ref<BaseObjectGraph> graph) {
  const auto stack = make<FlowNavigationController>();
  // Stack and flow controller need each other, so the stack is made first and gets its flow
  // controller afterwards.
  stack->setFlowController(make<NavigationFlowController>(stack, std::move(graph)));
  return stack;
}

}
