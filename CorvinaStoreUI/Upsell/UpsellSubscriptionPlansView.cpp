#include "CorvinaStoreUI/Upsell/UpsellSubscriptionPlansView.h"

#include <algorithm>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Actions/LibraryActions.h"
#include "AppFamily/MercatorKit/Models/UpsellSubscriptionPlan.h"
#include "CorvinaStoreUI/Primitives/ShadowView.h"
#include "CorvinaStoreUI/Upsell/UpsellSubscriptionPlanButton.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layout/UIStackView.h"

namespace CorvinaKit::CorvinaStoreUI {

Ref<UpsellSubscriptionPlan> preferredPlan(const std::vector<Ref<UpsellSubscriptionPlan>>& plans) {
  const auto isBeingBought = [](const auto& plan) {
    return plan->offerAction() && plan->offerAction()->isBeingBought();
  };
  if (const auto plan = std::ranges::find_if(plans, isBeingBought); plan != plans.end()) return *plan;
  Ref<UpsellSubscriptionPlan> first;
  for (const auto& plan : plans) {
    if (!plan->offerAction()) continue;
    if (plan->isRecommended()) return plan;
    if (!first) first = plan;
  }
  return first;
}

void UpsellSubscriptionPlansView::init(const std::vector<Ref<UpsellSubscriptionPlan>>& subscriptionPlans) {
  UIView::init();
  const auto shadow = make<ShadowView>();
  shadow->setCornerRadius(14);
  shadow->setShadow(Shadow{UIColor::dynamic(UIColor::white(0, 0.15), UIColor::white(0, 0.7)),
                           Platform::preferred(30.0, 15.0),
                           {0, Platform::preferred(16.0, 5.0)}});
  addFillingSubview(*this, shadow);
  const auto row =
      make<UIStackView>(UIStackView::Axis::horizontal, UIStackView::Alignment::fill, Platform::preferred(16.0, 10.0));
  row->setDistribution(UIStackView::Distribution::fillEqually);
  constrainFullSizeSubview(*this, row);

  const auto marked = preferredPlan(subscriptionPlans);
  for (const auto& plan : subscriptionPlans) {
    const auto button = make<UpsellSubscriptionPlanButton>(plan);
    button->setSelected(plan == marked);
    button->addTarget({this, &UpsellSubscriptionPlansView::planButtonTapped}, UIControl::Event::touchUpInside);
    row->addArrangedSubview(button);
    buttons_.push_back(button);
  }
}

void UpsellSubscriptionPlansView::planButtonTapped(UpsellSubscriptionPlanButton* tapped) {
  for (const auto& button : buttons_) button->setSelected(button.get() == tapped);
  if (const auto handler = didSelect_) handler(tapped->subscriptionPlan());
}

}
