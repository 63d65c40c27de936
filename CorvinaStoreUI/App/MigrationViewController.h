// The sheet that covers the app while it takes over the user's library. Whoever does that also dismisses it.
#pragma once

#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Controllers/UIViewController.h"

namespace CorvinaKit::CorvinaStoreUI {

class MigrationViewController : public UIViewController, public UserAcknowledgementRequiring {
 public:
  bool isAcknowledgementRequired() const override { return isAcknowledgementRequired_; }
  void setAcknowledgementRequired(bool isRequired) { isAcknowledgementRequired_ = isRequired; }
  void deferUntilAcknowledged(Block block) override { deferredBlock_ = std::move(block); }  // only the last one counts
  bool isModalInPresentation() const override { return true; }
  void viewDidLoad() override;
  void viewDidDisappear(bool animated) override;

 private:
  Block deferredBlock_;
  bool isAcknowledgementRequired_ = true;
};

}
