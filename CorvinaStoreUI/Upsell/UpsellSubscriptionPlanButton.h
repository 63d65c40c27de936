// A card with the name and price of a plan.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/UIKit/Controls/UIControl.h"

namespace CorvinaKit {

namespace MercatorKit {
class UpsellSubscriptionPlan;
}

namespace CorvinaStoreUI {

class UpsellSubscriptionPlanButton : public UIControl {
 public:
  void init(Ref<UpsellSubscriptionPlan> subscriptionPlan);
  const Ref<UpsellSubscriptionPlan>& subscriptionPlan() const { return subscriptionPlan_; }
  void setSelected(bool isSelected) override;
  std::uint32_t accessibilityTraits() const override;

 private:
  void addTexts();

  Ref<UpsellSubscriptionPlan> subscriptionPlan_{};
};

}

}
