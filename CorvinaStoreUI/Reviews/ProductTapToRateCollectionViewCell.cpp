/*
 * Turns a tap on the stars into a request and settles the stars by its answer. A change of the
 * control builds an action from the model's template, numbers it and runs it; the answer comes
 * back to didSend(), which accepts the rating or puts the last accepted one back. The cell can get
 * another model while a request is under way, and answers can overtake one another, so each is
 * checked against the current template and the request numbers.
 */
#include "CorvinaStoreUI/Reviews/ProductTapToRateCollectionViewCell.h"

#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Actions/DialogActions.h"
#include "AppFamily/MercatorKit/Actions/RequestActions.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Reviews/StarRatingControl.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Accessibility/Announcements.h"
#include "Platform/UIKit/Layout/UILayoutGuide.h"
#include "Platform/UIKit/Layout/UIStackView.h"

namespace CorvinaKit::CorvinaStoreUI {

ShelfCell ProductTapToRateCollectionViewCell::shelfCell(const ModernShelf::ItemPresentation&,
                                                        const UITraitCollection&) {
  return {.layout = ShelfList{.separatorMode = {.layout = ShelfCellListSeparatorMode::Layout::marginToMargin}}};
}

void ProductTapToRateCollectionViewCell::init(CGRect frame) {
  constexpr CGFloat spacing = 16, firstBaseline = 32, bottom = 12;
  UICollectionViewListCell::init(frame);
  titleLabel_ = make<DynamicTypeLabel>(IdiomSpecificFontUseCase::tapToRateTitle(), 2);
  titleLabel_->setTextColor(UIColor::secondaryLabel());
  titleLabel_->setContentCompressionResistancePriority(highestBreakable, UIAxis::horizontal);
  ratingControl_ = make<StarRatingControl>(0u);
  ratingControl_->addTarget({this, &ProductTapToRateCollectionViewCell::sendRating}, UIControl::Event::valueChanged);
  stackView_ = make<UIStackView>(UIStackView::Axis::horizontal, UIStackView::Alignment::center, spacing);
  addArrangedSubviews(*stackView_, {titleLabel_, ratingControl_});

  const auto content = contentView();
  setPreservesSuperviewLayoutMargins(true);
  content->setPreservesSuperviewLayoutMargins(true);
  addConstrainedSubviews(*content, {stackView_});
  const auto margins = content->layoutMarginsGuide();
  NSLayoutConstraint::activate(
      {titleLabel_->firstBaselineAnchor().constraintEqualTo(content->topAnchor(), firstBaseline),
       stackView_->bottomAnchor().constraintEqualTo(content->bottomAnchor(), -bottom),
       stackView_->leadingAnchor().constraintEqualTo(margins->leadingAnchor()),
       stackView_->trailingAnchor().constraintEqualTo(margins->trailingAnchor())});
  updateLayout();
}

// The same show, perhaps read once more.
static bool isSame(const Ref<HttpTemplateAction>& action, const Ref<HttpTemplateAction>& as) {
  // Two missing actions count as the same, as does one object with itself. Different objects need
  // equal identifiers that aren't empty, so two templates without one don't pass for the same
  // show.
  return action == as || (action && as && !as->identifier().empty() && action->identifier() == as->identifier());
}

void ProductTapToRateCollectionViewCell::applyModel(const Ref<TapToRate>& model) {
  titleLabel_->setText(model->title());
  const auto before = std::exchange(rateAction_, model->rateAction());
  // The same show without a rating in its model keeps its stars, so a reread page doesn't wipe
  // what was just given. A rating of 0 is a value and does go through, clearing them.
  if (isSame(rateAction_, before) && !model->rating()) return;
  acceptedRating_ = unsigned(model->rating().value_or(0));
  ratingControl_->setRating(acceptedRating_);
}

void ProductTapToRateCollectionViewCell::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UICollectionViewListCell::traitCollectionDidChange(previous);
  updateLayout();
}

void ProductTapToRateCollectionViewCell::updateLayout() {  // one below the other where it is narrow
  const bool isNarrow = isCompact(traitCollection());
  stackView_->setAxis(isNarrow ? UIStackView::Axis::vertical : UIStackView::Axis::horizontal);
  stackView_->setAlignment(isNarrow ? UIStackView::Alignment::fill : UIStackView::Alignment::center);
  titleLabel_->setTextAlignment(isNarrow ? NSTextAlignment::center : NSTextAlignment::natural);
  // At 250 the control may stretch to the width of the stack; at 1000 it keeps its own width and
  // leaves the rest to the title.
  ratingControl_->setContentHuggingPriority(isNarrow ? 250 : 1000, UIAxis::horizontal);
}

// Sending

static Ref<Action> followedBy(const Ref<Action>& first, const Ref<Action>& second) {
  if (!second) return first;
  const auto both = make<CompoundAction>();
  both->setActions({first, second});
  return both;
}

void ProductTapToRateCollectionViewCell::sendRating() {
  // The rating goes into the first parameter, so without one there is nothing to send and the tap
  // is undone.
  if (!rateAction_ || rateAction_->parameters().empty()) return ratingControl_->setRating(acceptedRating_);
  const auto rating = ratingControl_->rating();
  HttpTemplateSubstitutions substitutions;
  substitutions.setParameter(std::to_string(rating), rateAction_->parameters().front());
  const auto request = rateAction_->makeAction(substitutions, rateAction_->actionMetrics());
  if (!request) {
    MCRLog("Could not create HTTP action from template, reason: " + request.error()->localizedDescription(),
           LogType::error);
    return ratingControl_->setRating(acceptedRating_);
  }
  // Counted up once, when the lambda is made, so success and failure of one request carry the same
  // number.
  const auto answer = [&, number = ++lastSent_](bool isAccepted) {
    const auto tell = [=, sent = rateAction_](ProductTapToRateCollectionViewCell& cell) {
      if (isSame(cell.rateAction_, sent)) cell.didSend(number, rating, isAccepted);
    };
    return make<ClosureAction>(std::nullopt, weakly(this, tell));
  };
  const auto& action = request.value();
  action->setSuccessAction(followedBy(answer(true), action->successAction()));
  action->setFailureAction(followedBy(answer(false), action->failureAction()));
  runAction(action, strong(this), *this);
}

void ProductTapToRateCollectionViewCell::didSend(unsigned number, unsigned rating, bool isAccepted) {
  if (isAccepted) {
    // If request 8 was accepted before the answer to 7 arrives, 7 is outdated and changes nothing.
    if (number < lastAccepted_) return;
    lastAccepted_ = number;
    const auto before = std::exchange(acceptedRating_, rating);
    // Say 2 is accepted, and 3 and then 5 are sent. If 5 is refused first, the stars go back to 2;
    // when 3 is accepted they still show 2, so they move to 3. Stars that show something else are
    // left alone.
    if (ratingControl_->rating() == before) ratingControl_->setRating(rating);  // a later one was refused meanwhile
    titleLabel_->setText(localizedString("TAP_TO_RATE_RATING_ADDED"));
    announceThanksForRating();
  } else if (number == lastSent_) {
    // Reached for the newest request alone: the refusal of an older one must not take back stars
    // that a later tap has set.
    ratingControl_->setRating(acceptedRating_);
    titleLabel_->setText(localizedString("TAP_TO_RATE_RATING_NOT_SENT"));
    announce(localizedString("TAP_TO_RATE_RATING_NOT_SENT"), {});
  }
}

}
