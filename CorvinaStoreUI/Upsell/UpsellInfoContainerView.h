// The lower part of an offer page: what is offered, at what price, and the buttons.
#pragma once

#include <string>
#include <vector>

#include "AppFamily/CorvinaUI/SizeClass.h"
#include "AppFamily/Names.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

class UIStackView;

namespace MercatorKit {
class Action;
class UpsellInformation;
class UpsellSubscriptionPlan;
}

namespace CorvinaStoreUI {

class DynamicTypeButton;
class DynamicTypeLabel;
class RoundHeaderButton;
class UpsellSubscriptionPlansView;

// UpsellViewController pins the sides of this view to the page's margins and its bottom to the
// page's lower edge. Its top is tied to nothing but the bottom of the picture above, so the height
// has to come from the content here, and the picture gets what is left over.
class UpsellInfoContainerView : public UIView {
 public:
  void init(Ref<UpsellInformation> upsellInformation);
  // The page calls this on every layout pass in which it has a width, before it makes a header for
  // a new width. Calls with an unchanged size class are therefore common and have to leave the
  // view as it was.
  void follow(SizeClass sizeClass);  // of the page; also when its safe area has changed
  const Ref<RoundHeaderButton>& subscribeButton() const { return subscribeButton_; }
  const Ref<DynamicTypeButton>& seeAllButton() const { return seeAllButton_; }
  const Ref<UpsellSubscriptionPlansView>& upsellSubscriptionPlansView() const { return plansView_; }  // may be none
  Ref<UIView> hitTest(CGPoint point, UIEvent* event) override;

 private:
  void makeTexts();
  void makeButtons();
  void arrange();
  CGFloat bottomInset(bool isWide) const;
  void offer();
  void offer(const Ref<UpsellSubscriptionPlan>& plan);
  void offer(const Ref<Action>& action, const std::string& title);
  void select(const Ref<UpsellSubscriptionPlan>& plan);
  Ref<Action> dismissAction() const;

  Ref<UpsellInformation> upsellInformation_{};
  Ref<DynamicTypeLabel> titleLabel_{}, subtitleLabel_{}, captionLabel_{};
  Ref<UpsellSubscriptionPlansView> plansView_{};
  Ref<RoundHeaderButton> subscribeButton_{};
  Ref<DynamicTypeButton> seeAllButton_{};
  Ref<UIStackView> topStackView_{}, bottomStackView_{};
  std::vector<Ref<NSLayoutConstraint>> compactConstraints_{}, wideConstraints_{};
  Ref<NSLayoutConstraint> bottomConstraint_{};
};

}

}
