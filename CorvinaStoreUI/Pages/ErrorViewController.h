// The page in place of one that couldn't be opened at all. Its view is an ErrorShieldView, which tries again when
// somebody has signed in.
#pragma once

#include <optional>

#include "AppFamily/MercatorKit/Presenters/ErrorPresenter.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Navigation/FlowPages.h"
#include "Platform/Foundation/Combine/AnyCancellable.h"
#include "Platform/UIKit/Controllers/UIViewController.h"

namespace CorvinaKit::CorvinaStoreUI {

class ErrorViewController : public UIViewController, public AccountFollowing, public ResetsSelectedTab {
 public:
  void init(ErrorPresenter::ReachabilityType reachabilityType = ErrorPresenter::ReachabilityType::network);
  ErrorPresenter::ReachabilityType reachabilityType() const { return reachabilityType_; }
  std::optional<int> previouslySelectedTab() const override { return previouslySelectedTab_; }
  void setPreviouslySelectedTab(std::optional<int> tab) override { previouslySelectedTab_ = tab; }
  void loadView() override;
  UIInterfaceOrientationMask supportedInterfaceOrientations() const override;  // all on a tablet, else portrait

 private:
  ErrorPresenter::ReachabilityType reachabilityType_{};
  std::optional<int> previouslySelectedTab_;
  Combine::AnyCancellable accountSubscription_;
};

}
