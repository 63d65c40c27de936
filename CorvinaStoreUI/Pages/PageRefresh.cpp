/*
 * Keeps a page's pull-to-refresh control in step with its presenter. The state lives in the
 * presenter's refreshControls(): start() writes refreshing there, the subscription made in
 * pageDidLoad() hands changes to show(), and show() adds, spins, stops or removes the control.
 * init() has to come before pageDidLoad(), since without a presenter no subscription is made.
 */
#include "CorvinaStoreUI/Pages/PageRefresh.h"

#include <utility>

#include "AppFamily/MercatorKit/Base/Text.h"
#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Controls/UIMenuSystem.h"
#include "Platform/UIKit/UIRefreshControl.h"

namespace CorvinaKit::CorvinaStoreUI {

void PageRefresh::init(Ref<RefreshablePresenter> presenter) { presenter_ = std::move(presenter); }

RefreshControls PageRefresh::state() const {
  return presenter_ ? presenter_->refreshControls()->value() : RefreshControls::none;
}

void PageRefresh::pageDidLoad(const Ref<UICollectionView>& page) {
  page_ = page;
  if (presenter_) states_ = presenter_->refreshControls()->removeDuplicates().sink(weakly(this, &PageRefresh::show));
}

// Stops only the spinner: the presenter's state is left alone, and nothing here cancels a refresh
// under way.
void PageRefresh::pageWillDisappear() {
  const auto page = page_.lock();
  const auto control = page ? page->refreshControl() : nullptr;
  if (control && control->isRefreshing()) control->endRefreshing();
}

void PageRefresh::show(RefreshControls state) {
  UIMenuSystem::main().setNeedsRevalidate();
  const auto page = page_.lock();
  if (!page) return;
  if (state == RefreshControls::none) return page->setRefreshControl(nullptr);
  auto control = page->refreshControl();
  // presenter_ can't be null here, as show() is called only by the subscription, which needs a
  // presenter.
  if (!control && presenter_->pullsToRefresh()) {
    control = make<UIRefreshControl>(CGRect{});
    control->addTarget({this, &PageRefresh::start}, UIControl::Event::valueChanged);
    page->setRefreshControl(control);
    page->bringSubviewToFront(*control);  // a header may reach up behind it
    page->setAlwaysBounceVertical(true);  // a short page is pulled, too
  }
  if (!control) return;
  if (state == RefreshControls::refreshing) return control->beginRefreshing();
  // Ending waits for a later turn of the main queue and asks for the state again then, so that a
  // refresh started in the meantime keeps its spinner.
  DispatchQueue::main().async(weakly(this, [control](PageRefresh& self) {
    if (self.state() != RefreshControls::refreshing) control->endRefreshing();
  }));
}

void PageRefresh::start() {
  // Also returns without a presenter, as state() is none then; the lines below may rely on
  // presenter_.
  if (state() != RefreshControls::idle) return;
  // Sent before refresh(): the other way round, a refresh that finished at once would have its
  // idle state overwritten with refreshing.
  presenter_->refreshControls()->send(RefreshControls::refreshing);
  presenter_->refresh();
}

// Unless a refresh is under way the title comes from the presenter, so call this only where
// isOffered() is true.
void PageRefresh::name(UICommand& command) const {
  const auto title = state() == RefreshControls::refreshing ? localizedString("MENUBAR_REFRESH_COMMAND_REFRESHING")
                                                            : presenter_->refreshCommandTitle();
  command.setTitle(title);
  command.setDiscoverabilityTitle(title);
}

}
