// The plans that an offer page lets choose from, side by side as far as their names have room. One of them is marked:
// the one that is bought. On a page that is too low for all of them it scrolls.
#pragma once

#include <cstddef>
#include <functional>
#include <vector>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/UIScrollView.h"

namespace CorvinaKit {

class UIStackView;

namespace MercatorKit {
class UpsellSubscriptionPlan;
}

namespace CorvinaStoreUI {

class ShadowView;
class UpsellSubscriptionPlanButton;

// The one that is being bought, else the first recommended one that can be, else the first one; null when none can.
Ref<UpsellSubscriptionPlan> preferredPlan(const std::vector<Ref<UpsellSubscriptionPlan>>& plans);

class UpsellSubscriptionPlansView : public UIScrollView {
 public:
  void init(const std::vector<Ref<UpsellSubscriptionPlan>>& subscriptionPlans);
  const std::vector<Ref<UpsellSubscriptionPlanButton>>& subscriptionPlanButtons() const { return buttons_; }
  void setDidSelect(std::function<void(const Ref<UpsellSubscriptionPlan>&)> handler) {
    didSelect_ = std::move(handler);
  }
  CGSize intrinsicContentSize() const override;
  void layoutSubviews() override;
  void subviewDidInvalidateIntrinsicContentSize(UIView& subview) override;  // their texts have another size

 private:
  CGFloat leastWidth(std::size_t inRow) const;  // that shows the names of so many in a row
  void arrange(std::size_t inRow);
  void planButtonTapped(UpsellSubscriptionPlanButton* button);

  std::vector<Ref<UpsellSubscriptionPlanButton>> buttons_{};
  std::function<void(const Ref<UpsellSubscriptionPlan>&)> didSelect_{};
  Ref<UIView> content_{};
  Ref<ShadowView> shadow_{};
  Ref<UIStackView> rows_{};
  std::size_t inRow_ = 0;
  CGSize arrangedFor_{};
  Ref<NSLayoutConstraint> preferredWidth_{}, preferredHeight_{};
};

}

}
