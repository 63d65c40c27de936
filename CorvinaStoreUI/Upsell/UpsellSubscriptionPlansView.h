// The plans that an offer page lets choose from, side by side. One of them is marked: the one that is bought.
#pragma once

#include <functional>
#include <vector>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

namespace MercatorKit {
class UpsellSubscriptionPlan;
}

namespace CorvinaStoreUI {

class UpsellSubscriptionPlanButton;

// The one that is being bought, else the first recommended one that can be, else the first one; null when none can.
Ref<UpsellSubscriptionPlan> preferredPlan(const std::vector<Ref<UpsellSubscriptionPlan>>& plans);

class UpsellSubscriptionPlansView : public UIView {
 public:
  void init(const std::vector<Ref<UpsellSubscriptionPlan>>& subscriptionPlans);
  const std::vector<Ref<UpsellSubscriptionPlanButton>>& subscriptionPlanButtons() const { return buttons_; }
  void setDidSelect(std::function<void(const Ref<UpsellSubscriptionPlan>&)> handler) {
    didSelect_ = std::move(handler);
  }

 private:
  void planButtonTapped(UpsellSubscriptionPlanButton* button);

  std::vector<Ref<UpsellSubscriptionPlanButton>> buttons_{};
  std::function<void(const Ref<UpsellSubscriptionPlan>&)> didSelect_{};
};

}

}
