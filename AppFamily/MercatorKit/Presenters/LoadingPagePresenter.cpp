#include "AppFamily/MercatorKit/Presenters/LoadingPagePresenter.h"

#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Store/Page.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "Platform/UIKit/Controllers/UIViewController.h"

namespace MercatorKit {

void LoadingPagePresenter::init(Ref<StoreDataProvider> storeDataProvider, URL pageUrl, bool isIncomingUrl) {
  storeDataProvider_ = std::move(storeDataProvider);
  pageUrl_ = std::move(pageUrl);
  isIncomingUrl_ = isIncomingUrl;
}

void LoadingPagePresenter::setViewController(const Ref<UIViewController>& controller) {
  if (const auto view = as<LoadingPagePresenterView>(controller)) view_ = view;
}

void LoadingPagePresenter::start() {
  if (std::exchange(isLoading_, true)) return;
  if (const auto view = view_.lock()) view->showLoading();
  storeDataProvider_->loadPage(pageUrl_)->then(weakly(this, &LoadingPagePresenter::didLoad));
}

void LoadingPagePresenter::didLoad(const Result<Ref<Page>>& page) {
  isLoading_ = false;
  const auto view = view_.lock();
  if (!view) return;
  view->hideLoading();
  if (!page) return view->show(page.error());

  // A page of unknown kind would come back here for ever.
  const auto flowPage = page.value()->flowPage();
  const auto action = make<FlowAction>(flowPage == FlowPage::unknown ? FlowPage::page : flowPage, page.value());
  action->setPageUrl(pageUrl_);
  action->setReferrerUrl(referrer_);
  action->setOrigin(isIncomingUrl_ ? FlowOrigin::external : FlowOrigin::inapp);
  action->setPresentationContext(FlowPresentationContext::replaceTopView);
  view->perform(action, view);  // which it replaces
}

}
