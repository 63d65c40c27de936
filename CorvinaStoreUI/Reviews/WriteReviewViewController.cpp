/*
 * Shows a sheet in which a listener writes or edits a review of a show. Once its view has loaded,
 * it asks the presenter for the review that is already there, and apply() puts that into the
 * fields that are still blank. submitReview() writes the fields into a copy of this review and
 * hands it to the presenter; called before there is one, it sets submitsOnceLoaded_ and loads
 * first. Answers are bound weakly, since the sheet may close in the meantime, and failures appear
 * in a label near the top.
 */
#include "CorvinaStoreUI/Reviews/WriteReviewViewController.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Actions/DialogActions.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Presenters/WriteReviewPresenter.h"
#include "CorvinaStoreUI/Reviews/ReviewRatingView.h"
#include "CorvinaStoreUI/Reviews/StarRatingControl.h"
#include "Platform/Foundation/Error.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controllers/UINavigationBar.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UITextField.h"
#include "Platform/UIKit/Layout/UILayoutGuide.h"
#include "Platform/UIKit/Layout/UIStackView.h"
#include "Platform/UIKit/UIScrollView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

constexpr CGFloat writtenTextSize = 13, leastTextHeight = 80;

Ref<UITextField> makeReviewTextField() {
  const auto field = make<UITextField>();
  field->setBorderStyle(UITextField::BorderStyle::bezel);
  field->setInsertionPointColor(UIColor::label());
  field->setFont(UIFont::systemFont(writtenTextSize));
  field->heightAnchor().constraintEqualToConstant(28)->setActive(true);
  return field;
}

// Given a field, the caption also names it for a screen reader. The caption above the stars is
// given none, since StarRatingControl sets its own label.
Ref<UILabel> makeReviewCaption(const std::string& key, const Ref<UIView>& of = nullptr) {
  const auto label = make<UILabel>();
  label->setFont(UIFont::systemFont(12));
  label->setText(localizedString(key));
  if (of) of->setAccessibilityLabel(label->text());
  return label;
}

Ref<UIView> makeReviewSpacer() {
  const auto spacer = make<UIView>();
  // Adds to the stack's spacing of 8 on either side: 8 + 6 + 8 = 22 between the neighbours.
  spacer->heightAnchor().constraintEqualToConstant(6)->setActive(true);
  return spacer;
}

unsigned starsOf(const PodcastReview& review) {
  // A review holds its rating as a fraction: submitReview() stores 4 stars as 4 / 5 = 0.8, and 0.8
  // × 5 gives 4 again. Rounding comes before the cast, which would cut 3.99 down to 3.
  return unsigned(ratingOnScale(std::round(review.rating * StarRatingControl::starCount)));
}

Ref<UIStackView> makeReviewRow(const Ref<UIView>& first, const Ref<UIView>& second) {
  const auto row = make<UIStackView>(UIStackView::Axis::horizontal, UIStackView::Alignment::fill, 20);
  addArrangedSubviews(*row, {first, second});
  return row;
}

}

void WriteReviewViewController::init(Ref<WriteReviewPresenter> presenter, std::string showTitle) {
  presenter_ = std::move(presenter);
  // Made before the view loads, because it keeps the title until then; addContent() gives it its
  // looks.
  showLabel_ = make<UILabel>();
  showLabel_->setText(std::move(showTitle));
  const auto submit = [](ModalSheet& sheet) { dynamic_cast<WriteReviewViewController&>(sheet).submitReview(); };
  ModalSheet::init({{localizedString("WRITE_REVIEW_CANCEL"), Action::Type::cancel},
                    {localizedString("WRITE_REVIEW_SAVE"), Action::Type::primary, submit}});
}

void WriteReviewViewController::viewDidLoad() {
  constexpr CGFloat minimumWidth = 300, comfortableWidth = 440, defaultHeight = 400;
  ModalSheet::viewDidLoad();
  const auto root = view();
  scrollView_ = make<UIScrollView>();
  content_ = make<UIStackView>(UIStackView::Axis::vertical, UIStackView::Alignment::fill, 8);
  // Comes before showTitle(), which writes into the heading made here. loadReview() must come
  // after both, since it hides the error label and its answer fills the fields.
  addContent(*content_);
  showTitle("WRITE_REVIEW_MODAL_TITLE");
  scrollView_->addSubview(content_);
  addConstrainedSubviews(*root, {scrollView_});
  const auto guide = marginGuide();
  // Just the least width is binding; the wished width and height have lower priorities and give
  // way, so a sheet held to a width of 380 takes that instead of 440.
  NSLayoutConstraint::activate(
      {scrollView_->leadingAnchor().constraintEqualTo(guide->leadingAnchor()),
       scrollView_->trailingAnchor().constraintEqualTo(guide->trailingAnchor()),
       scrollView_->topAnchor().constraintEqualTo(guide->topAnchor()),
       scrollView_->bottomAnchor().constraintEqualTo(guide->bottomAnchor()),
       root->widthAnchor().constraintGreaterThanOrEqualToConstant(minimumWidth),
       withPriority(root->widthAnchor().constraintEqualToConstant(comfortableWidth), 250),
       // A phone gives it all of its height.
       withPriority(root->heightAnchor().constraintEqualToConstant(defaultHeight), highestBreakable)});
  loadReview();
}

void WriteReviewViewController::addContent(UIStackView& stack) {
  headingLabel_ = make<UILabel>();
  headingLabel_->setFont(UIFont::systemFont(writtenTextSize, UIFontWeight::semibold));
  headingLabel_->setAccessibilityTraits(UIAccessibilityTraits::header);
  showLabel_->setFont(UIFont::systemFont(writtenTextSize));
  showLabel_->setTextColor(UIColor::secondaryLabel());
  errorLabel_ = make<UILabel>();
  errorLabel_->setFont(UIFont::systemFont(writtenTextSize));
  errorLabel_->setTextColor(UIColor::systemRed());
  errorLabel_->setTextAlignment(NSTextAlignment::center);
  errorLabel_->setNumberOfLines(2);
  errorLabel_->setHidden(true);

  titleTextField_ = makeReviewTextField();
  const auto titleCaption = makeReviewCaption("WRITE_REVIEW_TITLE_LABEL", titleTextField_);
  ratingControl_ = make<StarRatingControl>(0u);
  ratingControl_->setContentHuggingPriority(750, UIAxis::horizontal);
  ratingControl_->addTarget({this, &WriteReviewViewController::didRate}, UIControl::Event::valueChanged);

  nicknameTextField_ = makeReviewTextField();
  nicknameViews_ = {makeReviewSpacer(), makeReviewCaption("WRITE_REVIEW_NICKNAME_LABEL", nicknameTextField_),
                    nicknameTextField_};
  // They stay hidden until apply() gets a review without a nickname.
  for (const auto& view : nicknameViews_) view->setHidden(true);

  bodyTextView_ = make<MacTextView>();
  bodyTextView_->setFont(UIFont::systemFont(writtenTextSize));
  bodyTextView_->heightAnchor().constraintGreaterThanOrEqualToConstant(leastTextHeight)->setActive(true);

  addArrangedSubviews(stack, {headingLabel_, showLabel_, errorLabel_,
                              makeReviewRow(titleCaption, makeReviewCaption("WRITE_REVIEW_CLICK_TO_RATE_LABEL")),
                              makeReviewRow(titleTextField_, ratingControl_)});
  addArrangedSubviews(stack, nicknameViews_);
  addArrangedSubviews(
      stack, {makeReviewSpacer(), makeReviewCaption("WRITE_REVIEW_REVIEW_LABEL", bodyTextView_), bodyTextView_});
  // Both rows begin with equally wide views, so the second caption stands right above the stars.
  // The two must already share the stack as an ancestor when this becomes active.
  titleTextField_->widthAnchor().constraintEqualTo(titleCaption->widthAnchor())->setActive(true);
}

void WriteReviewViewController::viewWillAppear(bool animated) {
  ModalSheet::viewWillAppear(animated);
  if (const auto navigation = navigationController()) navigation->setNavigationBarHidden(true, false);
}

void WriteReviewViewController::viewDidAppear(bool animated) {
  ModalSheet::viewDidAppear(animated);
  titleTextField_->becomeFirstResponder();
}

void WriteReviewViewController::viewDidLayoutSubviews() {
  ModalSheet::viewDidLayoutSubviews();
  const auto seen = scrollView_->bounds().size;
  // The content is framed by hand: its height is measured at the visible width and is never less
  // than the visible height. With 350 visible, content that needs 500 scrolls, and content that
  // needs 300 is stretched to 350. Whoever changes what is shown has to ask for a new layout, as
  // apply() and showError() do.
  const auto needed = content_->systemLayoutSizeFitting({seen.width, 0}, 1000).height;
  content_->setFrame({0, 0, seen.width, std::max(seen.height, needed)});
  scrollView_->setContentSize(content_->bounds().size);
}

// The sheet has no bar above it that would show its title.
void WriteReviewViewController::showTitle(const char* key) {
  setTitle(localizedString(key));
  headingLabel_->setText(title());
}

void WriteReviewViewController::loadReview() {
  showError(nullptr);
  setBusy(true);
  presenter_->requestReview(weakly(this, &WriteReviewViewController::apply));
}

// The answer may come when the listener has begun to write: then what is written stays.
void WriteReviewViewController::apply(const Result<PodcastReview>& answer) {
  // Cleared whatever the answer is, so that after a failed load a later one doesn't submit by
  // itself.
  const bool submits = std::exchange(submitsOnceLoaded_, false);
  setBusy(false);
  if (!answer) {
    showError(make<LocalizedError>(localizedString("WRITE_REVIEW_NOT_LOADED")));
    return askForAccount(answer.error(), *view());
  }
  const auto& review = answer.value();
  if (!review.isEmpty()) {
    showTitle("WRITE_REVIEW_MODAL_EDIT_TITLE");
    // Each field is judged alone, so a title already typed stays while an empty body is filled. A
    // rating of 0 counts as not yet given; setRating() sends no event, so didRate isn't called for
    // it.
    if (titleTextField_->text().value_or("").empty()) titleTextField_->setText(review.title);
    if (bodyTextView_->text().value_or("").empty()) bodyTextView_->setText(review.body);
    if (ratingControl_->rating() == 0) ratingControl_->setRating(starsOf(review));
  }
  const bool hasNickname = !review.nickname.value_or("").empty();
  for (const auto& view : nicknameViews_) view->setHidden(hasNickname);
  view()->setNeedsLayout();
  if (!submits) return;
  // Save was pressed before the answer came. With no earlier review it goes on now; otherwise the
  // listener is told first and has to press again, so that nothing is replaced unasked.
  // submitReview() needs presenter_->review() to be set by now, or it would load once more.
  review.isEmpty() ? submitReview() : showError(make<LocalizedError>(localizedString("WRITE_REVIEW_REPLACES")));
}

// While this is true, UIKit doesn't let a swipe close the sheet. The fields are compared with the
// presenter's review, or with an empty one before it has loaded; a typed nickname counts in any
// case. Before the view loads there are no fields to ask.
bool WriteReviewViewController::isModalInPresentation() const {
  if (!isViewLoaded()) return false;
  const auto sent = presenter_->review().value_or(PodcastReview());
  return titleTextField_->text().value_or("") != sent.title || bodyTextView_->text().value_or("") != sent.body ||
         ratingControl_->rating() != starsOf(sent) || !nicknameTextField_->text().value_or("").empty();
}

void WriteReviewViewController::submitReview() {
  const auto& current = presenter_->review();
  if (!current) {
    submitsOnceLoaded_ = true;
    return loadReview();
  }
  // A copy, so that the presenter's review isn't touched by the edits made here.
  auto review = *current;
  review.title = titleTextField_->text().value_or("");
  review.body = bodyTextView_->text().value_or("");
  // A nickname that is already there is kept; the field counts just where there was none.
  if (review.nickname.value_or("").empty()) review.nickname = nicknameTextField_->text();
  review.rating = double(ratingControl_->rating()) / StarRatingControl::starCount;
  showError(nullptr);
  setBusy(true);
  // On success the sheet stays busy while it closes, so Save isn't offered again. On failure the
  // fields keep their text and another try is possible.
  const auto finish = [](WriteReviewViewController& sheet, bool success, const Ref<Error>& error) {
    if (success) {
      announceThanksForRating();
      return sheet.dismiss(true);
    }
    sheet.setBusy(false);
    sheet.showError(error);
    askForAccount(error, *sheet.view());
  };
  presenter_->submit(std::move(review), weakly(this, finish));
}

void WriteReviewViewController::showError(const Ref<Error>& error) {
  errorLabel_->setHidden(!error);
  showLabel_->setHidden(error || showLabel_->text().value_or("").empty());  // so that nothing moves
  view()->setNeedsLayout();
  if (!error) return;
  errorLabel_->setText(explanation(*error));
  // The error label is near the top of the content, which may be scrolled out of sight when Save
  // is pressed.
  scrollView_->scrollToTop(true);
}

}
