/*
 * Shows a loading overlay while its presenter finds out what a link leads to, then passes the
 * resulting action to the nearest action runner. Control lies with the presenter: viewDidLoad
 * starts it, and it answers through showLoading, hideLoading, perform and show. An error takes the
 * same way as a page, since show wraps an error page in a FlowAction and hands it to perform.
 */
#include "CorvinaStoreUI/Pages/LoadingPageViewController.h"

#include <algorithm>
#include <utility>

#include "AppFamily/CorvinaUI/Containers.h"
#include "AppFamily/KestrelUI/KULoadingViewController.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "CorvinaStoreUI/Pages/ErrorShieldView.h"
#include "CorvinaStoreUI/Pages/ErrorViewController.h"
#include "CorvinaStoreUI/Pages/Orientations.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"

namespace CorvinaKit::CorvinaStoreUI {

void LoadingPageViewController::init(Ref<LoadingPagePresenter> presenter) {
  UIViewController::init();
  presenter_ = std::move(presenter);
  // Weak, because the page owns the presenter, and a strong reference back would keep both alive.
  presenter_->setView(weak(this));
}

void LoadingPageViewController::viewDidLoad() {
  UIViewController::viewDidLoad();
  ViewControllerContainment::add(overlayViewController_, *this);
  presenter_->start();
}

UIInterfaceOrientationMask LoadingPageViewController::supportedInterfaceOrientations() const {
  return pageOrientations(traitCollection());
}

void LoadingPageViewController::setOverlayViewController(Ref<UIViewController> controller) {
  ViewControllerContainment::replace(overlayViewController_, std::move(controller), *this);
}
void LoadingPageViewController::showLoading() { setOverlayViewController(make<KULoadingViewController>()); }
void LoadingPageViewController::hideLoading() { setOverlayViewController(nullptr); }

void LoadingPageViewController::perform(Ref<Action> action, Any sender) {
  const auto stack = navigationController();
  // A page that its navigation stack no longer lists must not replace what the user sees now, so
  // its action is dropped. Without a stack it counts as still there.
  const auto isLeaving = stack && !std::ranges::count(stack->viewControllers(), strong<UIViewController>(this));
  const auto runner = isLeaving ? nullptr : nearestActionRunner(*this);
  if (runner) runner->perform(std::move(action), std::move(sender), ActionRunner::Origin::followUp, view());
}

void LoadingPageViewController::show(Ref<Error> updateError) {
  using Reachability = ErrorPresenter::ReachabilityType;
  const auto isOfCatalogue = as<LoadableStoreDataProviderProtocol>(presenter_->storeDataProvider()) != nullptr;
  const auto page = make<ErrorViewController>(isOfCatalogue ? Reachability::catalogue : Reachability::network);
  const auto shield = as<ErrorShieldView>(page->view());
  shield->presenter()->setError(std::move(updateError));
  // The link is read now and kept in the handler, so a retry doesn't need this page, which the
  // error page replaces. The error page is held weakly, as its own view holds the handler.
  shield->setRetryHandler(weakly(page.get(), [link = presenter_->link()](ErrorViewController& self) {
    runAction(link, strong(&self), *self.view());
  }));

  const auto showError = make<FlowAction>(FlowPage::viewController, Ref<UIViewController>(page));
  showError->setPresentationContext(FlowPresentationContext::replaceTopView);
  perform(showError, strong(this));
}

}
