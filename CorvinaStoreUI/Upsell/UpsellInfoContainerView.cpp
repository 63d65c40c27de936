#include "CorvinaStoreUI/Upsell/UpsellInfoContainerView.h"

#include <utility>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Fonts.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Actions/LibraryActions.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Models/UpsellInformation.h"
#include "AppFamily/MercatorKit/Models/UpsellSubscriptionPlan.h"
#include "CorvinaStoreUI/Controls/CircularProgressView.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/RoundHeaderButton.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Text/DynamicTypeButton.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "CorvinaStoreUI/Upsell/UpsellClickEvent.h"
#include "CorvinaStoreUI/Upsell/UpsellShowGridView.h"
#include "CorvinaStoreUI/Upsell/UpsellSubscriptionPlansView.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Layout/UILayoutGuide.h"
#include "Platform/UIKit/Layout/UIStackView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {

static std::string upsellIdentifier(const std::string& name) { return "corvina.upsellInfo." + name; }

static Ref<DynamicTypeLabel> upsellLabel(const std::string& name, const std::string& text, const FontUseCase& font,
                                         int lines, const Ref<UIColor>& color) {
  const auto label = make<DynamicTypeLabel>(font, lines);
  label->setText(text);
  label->setTextColor(color);
  label->setTextAlignment(NSTextAlignment::center);
  label->setAdjustsFontSizeToFitWidth(lines == 1);
  label->setContentCompressionResistancePriority(1000, UIAxis::vertical);
  label->setAccessibilityIdentifier(upsellIdentifier(name));
  return label;
}

void UpsellInfoContainerView::init(Ref<UpsellInformation> upsellInformation) {
  upsellInformation_ = std::move(upsellInformation);
  UIView::init();
  setAccessibilityIdentifier("corvina.upsellInfoContainerView");
  makeTexts();
  makeButtons();
  arrange();
  offer();
}

void UpsellInfoContainerView::makeTexts() {
  using Case = IdiomSpecificFontUseCase;
  const auto& information = *upsellInformation_;
  const bool hasPlans = information.hasSeveralSubscriptionPlans() && !information.isForConfirmationSheet();
  const auto titleFont = hasPlans ? FontUseCase(Case::title2Emph(), Case::title3Emph()) : Case::title2Emph();
  titleLabel_ = upsellLabel("titleLabel", information.title(), titleFont, 3, UIColor::label());
  titleLabel_->setAccessibilityTraits(UIAccessibilityTraits::header);
  subtitleLabel_ =
      upsellLabel("subtitleLabel", information.subtitle().value_or(""), titleFont, 4, UIColor::secondaryLabel());
  captionLabel_ = upsellLabel("captionLabel", information.caption(), FontUseCase(Case::caption1(), Case::footnote()), 1,
                              UIColor::secondaryLabel());
  captionLabel_->setHidden(hasPlans);
  if (!hasPlans) return;
  plansView_ = make<UpsellSubscriptionPlansView>(information.subscriptionPlans());
  plansView_->setDidSelect(weakly(this, &UpsellInfoContainerView::select));
}

void UpsellInfoContainerView::makeButtons() {
  using Case = IdiomSpecificFontUseCase;
  const auto cornerRadius = Platform::preferred(14.0, 4.0);
  subscribeButton_ = make<RoundHeaderButton>();
  subscribeButton_->setBackgroundColor(Theme::appTintColor());
  subscribeButton_->setCornerRadius(cornerRadius);
  subscribeButton_->setTitleColor(UIColor::white(), UIControl::State::normal);
  subscribeButton_->titleLabel()->setFont(Platform::preferred(Fonts::headline(), Fonts::bodyEmph()));
  subscribeButton_->titleLabel()->setAdjustsFontSizeToFitWidth(true);
  subscribeButton_->setAccessibilityIdentifier(upsellIdentifier("subscribeButton"));

  seeAllButton_ = make<DynamicTypeButton>(CGRect{});
  seeAllButton_->titleLabel()->setFont(FontUseCase(Case::subhead(), Case::headline()).font());
  seeAllButton_->titleLabel()->setAdjustsFontForContentSizeCategory(true);  // low pages limit the size of all texts
  seeAllButton_->setTitleColor(Theme::appTintColor(), UIControl::State::normal);
  seeAllButton_->setContentCompressionResistancePriority(1000, UIAxis::vertical);
  seeAllButton_->setAccessibilityIdentifier(upsellIdentifier("seeAllButton"));
  seeAllButton_->setHidden(!upsellInformation_->seeAllAction() && !upsellInformation_->isForConfirmationSheet());
}

// The texts stand in the middle between the picture and what is pressed, which keeps to the bottom.
void UpsellInfoContainerView::arrange() {
  const auto column = make<UILayoutGuide>();
  addLayoutGuide(column);
  topStackView_ = make<UIStackView>(UIStackView::Axis::vertical);
  bottomStackView_ = make<UIStackView>(UIStackView::Axis::vertical);
  addArrangedSubviews(*topStackView_, {titleLabel_, subtitleLabel_});
  bottomStackView_->addArrangedSubview(captionLabel_);
  if (plansView_) bottomStackView_->addArrangedSubview(plansView_);
  addArrangedSubviews(*bottomStackView_, {subscribeButton_, seeAllButton_});
  if (plansView_) bottomStackView_->setCustomSpacing(Platform::preferred(16.0, 11.0), *plansView_);
  bottomStackView_->setCustomSpacing(Platform::preferred(4.0, 11.0), *subscribeButton_);
  addConstrainedSubviews(*this, {topStackView_, bottomStackView_});

  const auto leastButton = isMac() ? plansView_ ? CGSize{250, 28} : CGSize{175, 32} : CGSize{327, 48};
  bottomConstraint_ = bottomStackView_->bottomAnchor().constraintEqualTo(safeAreaLayoutGuide()->bottomAnchor());
  NSLayoutConstraint::activate(
      {column->topAnchor().constraintEqualTo(topAnchor()),
       column->bottomAnchor().constraintEqualTo(bottomStackView_->topAnchor()),
       column->widthAnchor().constraintLessThanOrEqualTo(widthAnchor()),
       column->centerXAnchor().constraintEqualTo(centerXAnchor()),
       topStackView_->leadingAnchor().constraintEqualTo(column->leadingAnchor()),
       topStackView_->trailingAnchor().constraintEqualTo(column->trailingAnchor()),
       topStackView_->centerYAnchor().constraintEqualTo(column->centerYAnchor()),
       topStackView_->topAnchor().constraintGreaterThanOrEqualTo(column->topAnchor(), 8),
       bottomStackView_->leadingAnchor().constraintEqualTo(column->leadingAnchor()),
       bottomStackView_->trailingAnchor().constraintEqualTo(column->trailingAnchor()), bottomConstraint_,
       subscribeButton_->heightAnchor().constraintGreaterThanOrEqualToConstant(leastButton.height)});
  if (!plansView_)
    captionLabel_->lastBaselineAnchor()
        .constraintEqualTo(subscribeButton_->topAnchor(), Platform::preferred(-14.0, -8.0))
        ->setActive(true);
  if (!isMac() && !seeAllButton_->isHidden())
    withPriority(seeAllButton_->heightAnchor().constraintGreaterThanOrEqualToConstant(48), upsellPictureHeight)
        ->setActive(true);
  compactConstraints_ = {column->widthAnchor().constraintEqualTo(widthAnchor())};
  const bool isPhone = UITraitCollection::current().userInterfaceIdiom == UIUserInterfaceIdiom::phone;
  const auto widest = column->widthAnchor().constraintLessThanOrEqualToConstant(isPhone ? 500 : 400);  // it lies low
  wideConstraints_ = {withPriority(widest, upsellPictureHeight),
                      column->widthAnchor().constraintGreaterThanOrEqualToConstant(leastButton.width)};
}

void UpsellInfoContainerView::follow(SizeClass sizeClass) {
  const bool isWide = sizeClass.isWideHorizontal();
  NSLayoutConstraint::deactivate(isWide ? compactConstraints_ : wideConstraints_);
  NSLayoutConstraint::activate(isWide ? wideConstraints_ : compactConstraints_);
  bottomConstraint_->setConstant(-bottomInset(isWide));
}

// What the system keeps free at the bottom of a screen is distance enough, but for a button alone.
CGFloat UpsellInfoContainerView::bottomInset(bool isWide) const {
  if (isMac()) return 19;
  const bool isTablet = traitCollection().userInterfaceIdiom == UIUserInterfaceIdiom::pad;
  const bool hasLink = !seeAllButton_->isHidden();
  const bool isAboveFreeArea = window() && window()->safeAreaInsets().bottom > 0 && !(isTablet && isWide);
  if (isAboveFreeArea) return isTablet || hasLink || plansView_ ? 0 : 29;
  return hasLink ? 8 : isTablet ? 29 : 14;
}

void UpsellInfoContainerView::offer() {
  const auto& information = *upsellInformation_;
  const auto& channel = information.seeAllAction();
  if (information.isForConfirmationSheet()) {
    offer(channel, information.ctaTitle());
    setAction(*seeAllButton_, dismissAction(), true);
  } else {
    if (channel) {
      setAction(*seeAllButton_, channel, true);
      seeAllButton_->setTitle(channel->title().value_or(localizedString("SEE_WHATS_INCLUDED")),
                              UIControl::State::normal);
    }
    const auto plan = preferredPlan(information.subscriptionPlans());
    if (plan && (plansView_ || !information.ctaAction())) {
      offer(plan);
      if (!plan->isRecommended() && !information.ctaTitle().empty())
        subscribeButton_->setTitle(information.ctaTitle(), UIControl::State::normal);
    } else {
      offer(information.ctaAction(), information.ctaTitle());
    }
  }
}

void UpsellInfoContainerView::offer(const Ref<UpsellSubscriptionPlan>& plan) {
  const auto& action = plan->offerAction();
  auto metrics = action->actionMetrics();
  if (!metrics.data.empty()) {
    metrics.data[0].fields["targetId"] = action->uniqueId();
    action->setActionMetrics(std::move(metrics));
  }
  const auto& title = plan->ctaTitle().empty() ? upsellInformation_->ctaTitle() : plan->ctaTitle();
  offer(action, title.empty() && action->title().value_or("").empty() ? plan->title() : title);
}

void UpsellInfoContainerView::offer(const Ref<Action>& action, const std::string& title) {
  constexpr auto normal = UIControl::State::normal;
  subscribeButton_->setAction(action);
  if (!title.empty()) subscribeButton_->setTitle(title, normal);  // else it has that of the action
  const auto isNameless = [&] { return subscribeButton_->title(normal).value_or("").empty(); };
  if (isNameless() && as<ChannelOfferAction>(action)) subscribeButton_->setTitle(localizedString("SUBSCRIBE"), normal);
  subscribeButton_->setHidden(!action || isNameless());
}

void UpsellInfoContainerView::select(const Ref<UpsellSubscriptionPlan>& plan) {
  offer(plan);
  const auto runner = nearestActionRunner(*this);
  if (!runner) return;
  const auto event = upsellClickEvent("upsellPlanClickEvent", *upsellInformation_,
                                      {{"actionType", "select"}, {"targetId", plan->offerAction()->uniqueId()}});
  runner->send({event.metricsData()}, strong(this), nullptr);
}

// While one plan is being bought, no other can be chosen.
Ref<UIView> UpsellInfoContainerView::hitTest(CGPoint point, UIEvent* event) {
  const auto hit = UIView::hitTest(point, event);
  const auto& progress = subscribeButton_->progressView();
  const bool isBuying = progress && !progress->isHidden();
  return isBuying && hit && plansView_ && plansView_->contains(*hit) ? strong(this) : hit;
}

Ref<Action> UpsellInfoContainerView::dismissAction() const {
  const auto action = make<UpsellDismissingAction>();
  action->setTitle(localizedString("SUBSCRIPTION_CONFIRMATION_DISMISS_TITLE"));
  const auto event = upsellClickEvent("upsellDismissClickEvent", *upsellInformation_,
                                      {{"pageId", "SubscriptionFound"}, {"targetId", "notNow"}});
  action->setActionMetrics({{event.metricsData()}});
  return action;
}

}
