/*
 * Arranges plan cards in even rows and keeps one of them marked. init makes the cards, but they
 * enter rows only in layoutSubviews, once a width is known. Each new size goes through the same
 * steps: choose the number per row, rebuild the rows if it changed, measure them, then set the
 * spacing, the scrolling and the wished-for size. A tap moves the mark first and then tells the
 * handler which plan was chosen.
 */
#include "CorvinaStoreUI/Upsell/UpsellSubscriptionPlansView.h"

#include <algorithm>
#include <utility>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Actions/LibraryActions.h"
#include "AppFamily/MercatorKit/Models/UpsellSubscriptionPlan.h"
#include "CorvinaStoreUI/Primitives/CardCorners.h"
#include "CorvinaStoreUI/Primitives/ShadowView.h"
#include "CorvinaStoreUI/Upsell/UpsellShowGridView.h"
#include "CorvinaStoreUI/Upsell/UpsellSubscriptionPlanButton.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layout/UIStackView.h"

namespace CorvinaKit::CorvinaStoreUI {

// One pass serves for both later choices: the first plan with an action is remembered while the
// search for a recommended one goes on. With A lacking an action, B plain and C recommended, the
// result is C; were C not recommended, it would be B.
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

static CGFloat planSpacing() { return Platform::preferred(16.0, 10.0); }

void UpsellSubscriptionPlansView::init(const std::vector<Ref<UpsellSubscriptionPlan>>& subscriptionPlans) {
  UIScrollView::init();
  setContentInsetAdjustmentBehavior(ContentInsetAdjustmentBehavior::never);
  content_ = make<UIView>();
  addSubview(content_);
  shadow_ = make<ShadowView>();
  shadow_->setCornerRadius(CardCorners::plan);
  shadow_->setShadow(Shadow{UIColor::dynamic(UIColor::white(0, 0.15), UIColor::white(0, 0.7)),
                            Platform::preferred(30.0, 15.0),
                            {0, Platform::preferred(16.0, 5.0)}});
  addFillingSubview(*content_, shadow_);
  rows_ = make<UIStackView>(UIStackView::Axis::vertical, UIStackView::Alignment::fill, planSpacing());
  constrainFullSizeSubview(*content_, rows_);

  // Null when no plan has an action, and then no card is marked.
  const auto marked = preferredPlan(subscriptionPlans);
  for (const auto& plan : subscriptionPlans) {
    const auto button = make<UpsellSubscriptionPlanButton>(plan);
    button->setSelected(plan == marked);
    button->addTarget({this, &UpsellSubscriptionPlansView::planButtonTapped}, UIControl::Event::touchUpInside);
    buttons_.push_back(button);
  }
  // Both constants are placeholders until layoutSubviews has measured the cards. The priority lets
  // them give way to texts and buttons but hold against the picture.
  preferredWidth_ = withPriority(widthAnchor().constraintGreaterThanOrEqualToConstant(0), upsellPlansSize);
  preferredHeight_ = withPriority(heightAnchor().constraintEqualToConstant(0), upsellPlansSize);
  NSLayoutConstraint::activate({preferredWidth_, preferredHeight_});
}

// Cards in a row have equal widths, so the widest one counts for each. With 147 points, a spacing
// of 10 and three in a row: 3 * 157 - 10 = 461.
CGFloat UpsellSubscriptionPlansView::leastWidth(std::size_t inRow) const {
  CGFloat widest = 0;
  for (const auto& button : buttons_) widest = std::max(widest, button->leastWidth());
  return CGFloat(inRow) * (widest + planSpacing()) - planSpacing();
}

void UpsellSubscriptionPlansView::layoutSubviews() {
  UIScrollView::layoutSubviews();
  // Scrolling moves the origin of the bounds and leads here again, but the size stays the same.
  // Without this check each step would scroll back to the selected card.
  if (std::exchange(arrangedFor_, bounds().size) == bounds().size) return;  // it was only scrolled
  // Finds the fewest rows that hold the cards, then spreads the cards over them: four cards with
  // at most three in a row become 2 + 2, not 3 + 1. Counting at least one card avoids a division
  // by zero when there are no plans.
  const auto evenly = [&](std::size_t mostInRow) {
    const auto count = std::max<std::size_t>(buttons_.size(), 1), rowCount = (count + mostInRow - 1) / mostInRow;
    return (count + rowCount - 1) / rowCount;
  };
  constexpr std::size_t mostInRow = 3;
  const auto width = bounds().width();
  auto inRow = evenly(mostInRow);
  // Set before the number is reduced, so the view goes on asking for the width of the best
  // arrangement even while it has to make do with less.
  preferredWidth_->setConstant(leastWidth(inRow));
  while (inRow > 1 && leastWidth(inRow) > width) inRow = evenly(inRow - 1);
  if (std::exchange(inRow_, inRow) != inRow) arrange(inRow);

  const auto rows = rows_->arrangedSubviews();
  CGFloat heightOfRows = 0;
  for (const auto& row : rows) heightOfRows += row->systemLayoutSizeFitting({width, 0}, 1000).height;
  const auto gaps = (CGFloat(rows.size()) - 1) * planSpacing();
  const auto room = bounds().height();
  preferredHeight_->setConstant(heightOfRows + gaps);
  // Three rows of 70 with gaps of 16 need 242. In a room of 230 the halved gaps bring them to 226
  // and nothing scrolls; in a room of 200 they do. The wished-for height above keeps the full
  // gaps.
  const bool isTight = heightOfRows + gaps > room;  // so that whoever sees only some sees that there are more
  rows_->setSpacing(isTight ? planSpacing() / 2 : planSpacing());
  const CGSize size{width, heightOfRows + (isTight ? gaps / 2 : gaps)};
  const bool scrolls = size.height > room;
  // The shadow reaches beyond the bounds, so it can be seen only while nothing is clipped.
  setClipsToBounds(scrolls);
  shadow_->setHidden(scrolls);
  content_->setFrame({{}, size});
  setContentSize(size);
  // The cards need their final frames before the selected one's position is converted below.
  content_->layoutIfNeeded();
  for (const auto& button : buttons_)
    if (button->isSelected()) scrollRectToVisible(button->convertTo(button->bounds(), this));
}

// Gives no height, as preferredHeight_ takes care of it.
CGSize UpsellSubscriptionPlansView::intrinsicContentSize() const {
  return {content_->systemLayoutSizeFitting({}).width, noIntrinsicMetric};
}

void UpsellSubscriptionPlansView::subviewDidInvalidateIntrinsicContentSize(UIView& subview) {
  UIScrollView::subviewDidInvalidateIntrinsicContentSize(subview);
  // The size of the view may be the same as before, and layoutSubviews would then return early
  // without measuring the new texts.
  arrangedFor_ = {};
  invalidateIntrinsicContentSize();
  setNeedsLayout();
}

void UpsellSubscriptionPlansView::arrange(std::size_t inRow) {
  std::vector<Ref<UIView>> rows;
  for (auto first = buttons_.begin(); first != buttons_.end();) {
    const auto row = make<UIStackView>(UIStackView::Axis::horizontal, UIStackView::Alignment::fill, planSpacing());
    row->setDistribution(UIStackView::Distribution::fillEqually);
    // The last row may be shorter; its cards are then wider, as each row is divided by itself.
    const auto end = first + std::min(std::ptrdiff_t(inRow), buttons_.end() - first);
    row->setArrangedSubviews({first, end});
    first = end;
    rows.push_back(row);
  }
  rows_->setArrangedSubviews(rows);
  // With one card in a row there is no narrower arrangement left, so a long name may wrap.
  for (const auto& button : buttons_) button->setNameWraps(inRow == 1);
  invalidateIntrinsicContentSize();
}

void UpsellSubscriptionPlansView::planButtonTapped(UpsellSubscriptionPlanButton* tapped) {
  for (const auto& button : buttons_) button->setSelected(button.get() == tapped);
  // The handler is copied first, so it may set another one while it runs.
  if (const auto handler = didSelect_) handler(tapped->subscriptionPlan());
}

}
