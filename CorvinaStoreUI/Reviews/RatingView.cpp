/*
 * Builds the rating as text in a single label, whose baseline the view offers for alignment. A
 * change of rating, size or empty stars goes through showStars(), which renews font and text and
 * reports a new size. The label is made in init(), so the setters need that to have run.
 */
#include "CorvinaStoreUI/Reviews/RatingView.h"

#include <limits>
#include <utility>

#include "CorvinaStoreUI/Reviews/ReviewRatingView.h"
#include "CorvinaStoreUI/Text/TextMeasurement.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controls/UILabel.h"

namespace CorvinaKit::CorvinaStoreUI {

std::string RatingView::starText(float rating, bool hidesEmptyStars) {
  // 3.5 gives three full stars, a rest of 0.5 and so ½, then one empty star. A rest under 0.25 is
  // dropped: 3.2 reads as three full and two empty. The fraction takes the place of one star,
  // hence the added condition in the last loop.
  const int full = int(rating);
  const auto rest = rating - float(full);
  std::string text;
  for (int star = 0; star < full; star++) text += "★";
  if (rest >= 0.25f) text += rest >= 0.75f ? "¾" : rest >= 0.5f ? "½" : "¼";
  for (int star = full + (rest >= 0.25f); star < ReviewRatingView::starCount && !hidesEmptyStars; star++) text += "☆";
  return text;
}

void RatingView::init(CGRect frame) {
  UIView::init(frame);
  label_ = make<UILabel>();
  label_->setLineBreakMode(NSLineBreakMode::byClipping);
  label_->setTextAlignment(NSTextAlignment::center);
  label_->setTextColor(starColor());
  addSubview(label_);
  showStars();
}

void RatingView::showStars() {
  label_->setFont(UIFont::systemFont(CGFloat(starSize_)));
  label_->setText(starText(rating_, hidesEmptyStars_));
  invalidateIntrinsicContentSize();
}
void RatingView::setRating(float rating) {
  rating_ = float(ratingOnScale(rating));
  showStars();
}
void RatingView::setStarSize(StarSize size) {
  starSize_ = size;
  showStars();
}
void RatingView::setHidesEmptyStars(bool hides) {
  hidesEmptyStars_ = hides;
  showStars();
}
Ref<UIColor> RatingView::color() const { return label_->textColor(); }
void RatingView::setColor(Ref<UIColor> color) { label_->setTextColor(std::move(color)); }

CGSize RatingView::intrinsicContentSize() const {
  constexpr auto unlimited = std::numeric_limits<CGFloat>::max();
  // Measured with five full stars instead of the present text, so the width doesn't change with
  // the rating.
  return cachedBoundingRect(starText(ReviewRatingView::starCount, true), {unlimited, unlimited}, 0,
                            {{NSAttributedStringKey::font, label_->font()}})
      .size;
}
Ref<UIView> RatingView::viewForFirstBaselineLayout() { return label_; }
Ref<UIView> RatingView::viewForLastBaselineLayout() { return label_; }

void RatingView::layoutSubviews() {
  UIView::layoutSubviews();
  label_->setFrame(bounds());
}

}
