// The page of the user's account, where people also sign in.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "AppFamily/MercatorKit/Presenters/AccountPresenter.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Navigation/FlowDestination.h"
#include "CorvinaStoreUI/Navigation/FlowPages.h"
#include "CorvinaStoreUI/Pages/StoreCollectionViewController.h"

namespace CorvinaKit {

class UIActivityIndicatorView;

namespace CorvinaStoreUI {

class AccountCollectionViewDelegate;

// Keeps what belongs to the screen, such as the spinner and the overlay, and leaves the number and
// content of the sections to the presenter.
class AccountViewController : public StoreCollectionViewController,
                              public AccountPresenterView,
                              public FlowDestinationIdentifiableViewController {
 public:
  using UIViewController::show;
  // Has to run before the view loads, since viewDidLoad() hands the presenter made here to the
  // delegate and the data source.
  void init(Ref<StoreDataProvider> storeDataProvider, std::optional<std::string> reasonToSignIn = {});

  // Only stored here; the page's own methods don't act on them.
  const std::vector<FlowDestination>& representedFlowDestinations() const override { return destinations_; }
  void setRepresentedFlowDestinations(std::vector<FlowDestination> destinations) override {
    destinations_ = std::move(destinations);
  }

  void viewDidLoad() override;
  void viewDidAppear(bool animated) override;  // whoever isn't signed in can write at once
  void viewWillLayoutSubviews() override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

  void showLoading() override;
  void hideLoading() override;
  void show(Ref<Error> updateError) override;
  void perform(Ref<Action> action, Any sender) override;
  void reloadData() override;
  void reload(NSInteger section) override;
  bool authenticating() const override { return authenticating_; }
  void setAuthenticating(bool authenticating) override;
  void showSignInErrorText(const std::string& text) override;

 private:
  // Reloads all rows as well, so it is meant for real changes. Needs the delegate.
  void updatePageTraits();
  void tappedDoneButton();

  // Set once in init() and shared with the delegate and the data source.
  Ref<AccountPresenter> presenter_{};
  // Null until viewDidLoad(), so methods that can run earlier have to check it.
  Ref<AccountCollectionViewDelegate> delegate_{};
  Ref<UIActivityIndicatorView> activityIndicator_{};
  std::vector<FlowDestination> destinations_;
  // Changes only in setAuthenticating(), together with the spinner, so that the two agree.
  bool authenticating_ = false;
};

}

}
