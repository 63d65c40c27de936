// The store's own form for a review, and who closes it.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Controllers/SKComposeReviewViewController.h"

namespace CorvinaStoreUI {

class ComposeReviewViewController : public SKComposeReviewViewController {  // while it shows, the storefront stays
 public:
  void viewWillAppear(bool animated) override;
  void viewDidDisappear(bool animated) override;
};

class ComposeReviewDelegate : public Object, public SKComposeReviewDelegate {
 public:
  void reviewComposeViewController(SKComposeReviewViewController& controller, bool didFinishSubmitting) override;
};

}
