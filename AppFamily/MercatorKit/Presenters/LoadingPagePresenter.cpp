/*
 * Loads a store page from a URL and has the view put it in place of the loading screen. start()
 * shows the loading state and asks the data provider; didLoad() then starts over, shows the error
 * or performs a flow action that carries the page. A change of accounts during a load sets
 * hasListenerChanged_, which is what makes didLoad() ask again.
 */
#include "AppFamily/MercatorKit/Presenters/LoadingPagePresenter.h"

#include "AppFamily/MercatorKit/Store/Page.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "AppFamily/Services/ACAccountStore.h"

namespace CorvinaKit::MercatorKit {

// A document of the store is one of its pages, whatever it is about: pages of the library are made from other data.
static FlowPage pageFor(const Page& document) {
  const auto page = document.flowPage();
  return page == FlowPage::topLevelPage || page == FlowPage::modernTopCharts || page == FlowPage::room ? page
                                                                                                       : FlowPage::page;
}

void LoadingPagePresenter::init(Ref<StoreDataProvider> storeDataProvider, URL pageUrl, bool isIncomingUrl) {
  storeDataProvider_ = std::move(storeDataProvider);
  pageUrl_ = std::move(pageUrl);
  isIncomingUrl_ = isIncomingUrl;
  accountSubscription_ = ACAccountStore::changes().sink(
      weakly(this, [](LoadingPagePresenter& presenter) { presenter.hasListenerChanged_ = true; }));
}

void LoadingPagePresenter::start() {
  // A call during a load does nothing; didLoad() clears the flag, also before it starts over.
  if (std::exchange(isLoading_, true)) return;
  if (const auto view = view_.lock()) view->showLoading();
  // Cleared before the request, so only changes during this load count.
  hasListenerChanged_ = false;
  storeDataProvider_->loadPage(pageUrl_, hasFailed_)->then(weakly(this, &LoadingPagePresenter::didLoad));
}

void LoadingPagePresenter::didLoad(const Result<Ref<Page>>& page) {
  isLoading_ = false;
  const bool hadFailed = std::exchange(hasFailed_, !page);
  // After a change of accounts, a first failure is tried again if an account is active. A second
  // failure in a row ends the loop and shows the error.
  const bool isWorthAsking = page || (!hadFailed && ACAccountStore::activeAccount());  // who is refused twice hears it
  if (hasListenerChanged_ && isWorthAsking) return start();  // it was for somebody else
  const auto view = view_.lock();
  if (!view) return;
  view->hideLoading();
  if (!page) return view->show(page.error());

  view->perform(replacement(pageFor(*page.value()), page.value()), view);  // which it replaces
}

// The same replacement, but with no loaded document and so no known kind of page.
Ref<FlowAction> LoadingPagePresenter::link() const { return replacement(FlowPage::unknown); }

Ref<FlowAction> LoadingPagePresenter::replacement(FlowPage page, Any data) const {
  const auto action = make<FlowAction>(page, std::move(data));
  action->setPageUrl(pageUrl_);
  action->setReferrerUrl(referrer_);
  action->setOrigin(isIncomingUrl_ ? FlowOrigin::external : FlowOrigin::inapp);
  // The new page takes the place of the loading page instead of going on top of it.
  action->setPresentationContext(FlowPresentationContext::replaceTopView);
  return action;
}

}
