// The sheet of the first start. It stays until the user has acknowledged it; what had to wait for that runs then.
#pragma once

#include <string>
#include <vector>

#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Controllers/UIViewController.h"

namespace CorvinaKit {

// Just references to these are held below, so declarations are enough here.
class NSLayoutConstraint;
class UIButton;
class UIScrollView;
class UIStackView;

namespace CorvinaStoreUI {

class WelcomeViewController : public UIViewController, public UserAcknowledgementRequiring {
 public:
  bool isAcknowledgementRequired() const override { return isAcknowledgementRequired_; }
  // Sets the flag alone: it neither dismisses the sheet nor runs the deferred blocks.
  void setAcknowledgementRequired(bool isRequired) { isAcknowledgementRequired_ = isRequired; }
  void deferUntilAcknowledged(Block block) override;  // all of them run, in order
  Ref<UIButton> continueButton();
  // Stays true even after the acknowledgement. It keeps the user from swiping the sheet away; a
  // dismissal by code still works.
  bool isModalInPresentation() const override { return true; }
  std::vector<UIKeyCommand> keyCommands() override;  // Return continues
  void viewDidLoad() override;
  void viewDidLayoutSubviews() override;
  void viewWillAppear(bool animated) override;
  void viewWillDisappear(bool animated) override;

 private:
  static Ref<UIStackView> makeFeatureList();
  static Ref<UIStackView> makeFeatureRow(const std::string& title, const std::string& description,
                                         const std::string& symbolName);
  void acknowledgeTerms();
  void runAcknowledgementCompletionBlocks();

  // Filled by deferUntilAcknowledged() and emptied in one go when the blocks run.
  std::vector<Block> acknowledgementCompletionBlocks_;
  Ref<UIButton> continueButton_;
  Ref<UIScrollView> scrollView_;
  // endOfSight_ is the line above the button, shown while the content is taller than its room.
  Ref<UIView> content_, endOfSight_;
  // These constraints are made once in viewDidLoad(); later layouts change just their constants.
  std::vector<Ref<NSLayoutConstraint>> iconSize_;
  Ref<NSLayoutConstraint> belowIcon_, aboveFeatures_;
  // Cleared by acknowledgeTerms() or the setter, and read again when the sheet disappears.
  bool isAcknowledgementRequired_ = true;
};

}

}
