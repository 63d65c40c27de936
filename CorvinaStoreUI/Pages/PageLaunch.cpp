/*
 * Opens a loading handle at each appearance of the page and closes those still open at the first
 * launch status other than loading.
 */
#include "CorvinaStoreUI/Pages/PageLaunch.h"

#include <utility>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "Platform/Foundation/DispatchQueue.h"

namespace CorvinaKit::CorvinaStoreUI {

void PageLaunch::init(Ref<ModernPagePresenter> presenter, Block didLoad) {
  presenter_ = std::move(presenter);
  didLoad_ = std::move(didLoad);
}

void PageLaunch::pageWillAppear(const std::string& name) {
  handles_.push_back(ExtendedLaunchController::getLoadingHandle(name));
  status_ = presenter_->launchStatus()->sink(weakly(this, &PageLaunch::statusDidChange));
}

void PageLaunch::statusDidChange(const ExtendedLaunchStatus& status) {
  using Kind = ExtendedLaunchStatus::Kind;
  if (status.kind == Kind::loading) return;
  // Emptying handles_ here means a later status can't finish the same handle twice, even while a
  // deferred finish is still waiting.
  const auto finish = [handles = std::exchange(handles_, {}), error = status.error] {
    for (const auto& handle : handles) handle->finishedLoading(error);
  };
  if (status.kind == Kind::notImplementedError)
    return DispatchQueue::main().asyncAfter(defaultDeferralDeadline, finish);
  finish();
  didLoad_();
}

}
