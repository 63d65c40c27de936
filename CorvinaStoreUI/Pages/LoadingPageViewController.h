#pragma once

#include "AppFamily/MercatorKit/Presenters/LoadingPagePresenter.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Navigation/FlowPages.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Controllers/UIViewController.h"

namespace CorvinaKit::CorvinaStoreUI {

// Stands in while a page of unknown kind is loaded, then has the real one opened in its place, or an error.
class LoadingPageViewController : public UIViewController, public AccountFollowing, public LoadingPagePresenterView {
 public:
  void init(Ref<LoadingPagePresenter> presenter);  // whose view it becomes
  Ref<UIViewController> overlayViewController() const { return overlayViewController_; }

  void viewDidLoad() override;
  UIInterfaceOrientationMask supportedInterfaceOrientations() const override;
  void showLoading() override;
  void hideLoading() override;
  void show(Ref<Error> updateError) override;
  void perform(Ref<Action> action, Any sender) override;

 private:
  void setOverlayViewController(Ref<UIViewController> controller);

  Ref<LoadingPagePresenter> presenter_;
  Ref<UIViewController> overlayViewController_;
};

}
