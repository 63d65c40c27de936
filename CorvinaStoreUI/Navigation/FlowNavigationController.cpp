/*
 * Keeps a stack's bar, insets, status bar and rotation in step with its surroundings and its top
 * page, and lets a link take the place of the first page without losing it. keepFirstPage must run
 * before the replacement; popToRootViewController then restores the kept page before it pops.
 */
#include "CorvinaStoreUI/Navigation/FlowNavigationController.h"

#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/CorvinaUI/SizeClass.h"
#include "CorvinaStoreUI/Controls/Bars/MXShadowlessNavigationBar.h"
#include "CorvinaStoreUI/Navigation/FlowTabBarControllerProtocol.h"
#include "CorvinaStoreUI/Navigation/MakeActionRunner.h"
#include "Platform/UIKit/Controllers/UITabBarController.h"

namespace CorvinaKit::CorvinaStoreUI {

void FlowNavigationController::init() {
  UINavigationController::init(make<MXShadowlessNavigationBar>());
  // The stack owns the runner, so the runner gets a weak reference; a strong one would keep both
  // alive forever.
  actionRunner_ = makeActionRunner(weak(this));
  navigationBar()->setPrefersLargeTitles(true);
}

void FlowNavigationController::viewWillLayoutSubviews() {
  const auto margin = PageSize::of(*view()).margins();
  navigationBar()->setLayoutMargins({0, margin, 0, margin});
  UINavigationController::viewWillLayoutSubviews();
}

UIEdgeInsets FlowNavigationController::edgeInsetsForChild(const UIViewController& child) const {
  auto insets = UINavigationController::edgeInsetsForChild(child);
  if (const auto tabBar = as<FlowTabBarControllerProtocol>(tabBarController()))
    insets.bottom += tabBar->additionalBottomInset();
  return insets;
}

Ref<UIViewController> FlowNavigationController::childForStatusBarStyle() const { return topViewController(); }

UIInterfaceOrientationMask FlowNavigationController::supportedInterfaceOrientations() const {
  const auto top = topViewController();
  // An empty stack has no page to ask and falls back to the base class.
  return top ? top->supportedInterfaceOrientations() : UINavigationController::supportedInterfaceOrientations();
}

Ref<UIViewController> FlowNavigationController::firstPage() const {
  return replacedFirstPage_ ? replacedFirstPage_ : bottomViewController();
}
// Calling it again is harmless: if B has replaced A and C is to replace B, firstPage() still gives
// A, so A stays kept.
void FlowNavigationController::keepFirstPage() { replacedFirstPage_ = firstPage(); }
void FlowNavigationController::bringBackFirstPage() {
  if (!replacedFirstPage_) return;
  auto pages = viewControllers();
  // The exchange clears the kept page, so it is inserted only once: [B, C] becomes [A, B, C].
  pages.insert(pages.begin(), std::exchange(replacedFirstPage_, nullptr));
  setViewControllers(std::move(pages));
}

std::vector<Ref<UIViewController>> FlowNavigationController::popToRootViewController(bool animated) {
  // Comes before the size is read: a lone B that replaced A becomes [A, B], so the stack pops to A
  // instead of scrolling B.
  bringBackFirstPage();
  const auto pages = viewControllers();
  if (pages.size() > 1) return UINavigationController::popToRootViewController(animated);

  const auto scrollView = pages.empty() ? nullptr : pages[0]->contentScrollView();
  if (!scrollView) return {};
  const auto handler = as<NavigationHandlingController>(pages[0]);
  const auto scrolls = !handler || handler->shouldScrollToTop(isScrolledToTop(*scrollView));
  // The page hears whether a scroll will follow before it starts.
  if (handler) handler->handleNavigationPop(scrolls);
  if (scrolls) scrollView->scrollToTop(animated);
  return {};
}

}
