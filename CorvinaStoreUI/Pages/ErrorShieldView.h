// Covers a page that couldn't be loaded: says why, and offers another try, the settings or the account's form.
#pragma once

#include "AppFamily/MercatorKit/Presenters/ErrorPresenter.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

class UIContentUnavailableView;

namespace CorvinaStoreUI {

class ErrorShieldView final : public UIView, public ErrorPresenterView {
 public:
  using UIView::init;
  void init(CGRect frame) override;
  void init(Ref<Error> error, Block retryHandler);
  const Ref<ErrorPresenter>& presenter() const { return presenter_; }  // takes the error
  const Ref<UIContentUnavailableView>& errorView() const { return errorView_; }
  const Block& retryHandler() const { return retryHandler_; }
  void setRetryHandler(Block handler) { retryHandler_ = std::move(handler); }  // shows after the next reload()
  void reload() override;
  void internetDidBecomeReachable() override;  // tries again unasked
  void willMoveToWindow(UIWindow* window) override;
  void layoutSubviews() override;

 private:
  Ref<ErrorPresenter> presenter_;
  Ref<UIContentUnavailableView> errorView_;
  Block retryHandler_;
};

}

}
