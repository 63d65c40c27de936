// The store's own form for a review, and who closes it.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Controllers/SKComposeReviewViewController.h"

namespace CorvinaKit {

namespace MercatorKit {
class StoreDataProvider;
}

namespace CorvinaStoreUI {

class ComposeReviewViewController : public SKComposeReviewViewController {  // while it shows, the storefront stays
 public:
  // The URL goes to the base class as well and is kept here as the address that submit sends to.
  void init(const URL& url, Ref<StoreDataProvider> storeDataProvider);
  void viewWillAppear(bool animated) override;
  void viewDidDisappear(bool animated) override;

 protected:
  // The completion gets null if the store took the review, and otherwise the refusal.
  void submit(const std::string& review, std::function<void(const Ref<Error>& error)> completion) override;

 private:
  URL url_;
  Ref<StoreDataProvider> storeDataProvider_;
};

// Closes the form through whatever presented it; without a presenter it does nothing, not even
// confirm.
class ComposeReviewDelegate : public Object, public SKComposeReviewDelegate {
 public:
  void reviewComposeViewController(SKComposeReviewViewController& controller, bool didFinishSubmitting) override;
};

}

}
