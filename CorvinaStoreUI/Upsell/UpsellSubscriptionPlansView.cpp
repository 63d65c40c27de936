#include "CorvinaStoreUI/Upsell/UpsellSubscriptionPlansView.h"

#include <algorithm>
#include <cstddef>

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
  constexpr std::size_t mostInRow = 3;  // or their names would be cut on a phone
  const auto count = subscriptionPlans.size(), rowCount = (count + mostInRow - 1) / mostInRow,
             inRow = rowCount > 0 ? (count + rowCount - 1) / rowCount : 1;
  const auto spacing = Platform::preferred(16.0, 10.0);
  const auto rows = make<UIStackView>(UIStackView::Axis::vertical, UIStackView::Alignment::fill, spacing);
  constrainFullSizeSubview(*this, rows);
  Ref<UIStackView> row;

  const auto marked = preferredPlan(subscriptionPlans);
  for (const auto& plan : subscriptionPlans) {
    const auto button = make<UpsellSubscriptionPlanButton>(plan);
    button->setSelected(plan == marked);
    button->addTarget({this, &UpsellSubscriptionPlansView::planButtonTapped}, UIControl::Event::touchUpInside);
    if (buttons_.size() % inRow == 0) {
      row = make<UIStackView>(UIStackView::Axis::horizontal, UIStackView::Alignment::fill, spacing);
      row->setDistribution(UIStackView::Distribution::fillEqually);
      rows->addArrangedSubview(row);
    }
    row->addArrangedSubview(button);
    buttons_.push_back(button);
  }
}

void UpsellSubscriptionPlansView::planButtonTapped(UpsellSubscriptionPlanButton* tapped) {
  for (const auto& button : buttons_) button->setSelected(button.get() == tapped);
  if (const auto handler = didSelect_) handler(tapped->subscriptionPlan());
}

}
