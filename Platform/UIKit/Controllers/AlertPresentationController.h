// Alerts stand in the middle; action sheets come up from the bottom or, where there is room, beside what they belong
// to.
#pragma once

#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Controllers/UIPopoverPresentationController.h"

namespace CorvinaKit {

class UIAlertController;

class AlertPresentationController : public UIPopoverPresentationController {
 public:
  Look look() const override;
  CGRect frameOfPresentedViewInContainerView() override;
  void containerViewWillLayoutSubviews() override;
  void escapeKeyPressed() override;

 protected:
  bool isForm() const override;
  void tappedBeside() override;

 private:
  enum class Place { middle, bottom, besideAnchor };
  Place place() const;
  Ref<UIAlertController> alert() const;
};

}
