// A card with the name and price of a plan.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/UIKit/Controls/UIControl.h"

namespace CorvinaKit {

namespace MercatorKit {
class UpsellSubscriptionPlan;
}

namespace CorvinaStoreUI {

class DynamicTypeLabel;

class UpsellSubscriptionPlanButton : public UIControl {
 public:
  void init(Ref<UpsellSubscriptionPlan> subscriptionPlan);
  const Ref<UpsellSubscriptionPlan>& subscriptionPlan() const { return subscriptionPlan_; }
  CGFloat leastWidth() const;  // that shows its name and callout whole, each in one line
  void setNameWraps(bool wraps);
  void setSelected(bool isSelected) override;
  std::uint32_t accessibilityTraits() const override;

 private:
  void addTexts();

  Ref<UpsellSubscriptionPlan> subscriptionPlan_{};
  Ref<DynamicTypeLabel> calloutLabel_{}, nameLabel_{};
};

}

}
