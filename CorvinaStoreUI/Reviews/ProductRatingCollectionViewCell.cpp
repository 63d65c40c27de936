/*
 * Shows the average rating as a large number with a caption beneath it, next to a bar for each
 * number of stars and the count of ratings. init builds the views once, applyModel fills in texts
 * and bars and asks for a new layout, and layoutSubviews works out the frames from the measured
 * texts. The rows are built from the most stars down to one, and the counts of the model are
 * matched to them by position.
 */
#include "CorvinaStoreUI/Reviews/ProductRatingCollectionViewCell.h"

#include <algorithm>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Reviews/RatingRowView.h"
#include "CorvinaStoreUI/Reviews/ReviewRatingView.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controls/UIProgressView.h"
#include "Platform/UIKit/Layout/UIStackView.h"

namespace CorvinaKit::CorvinaStoreUI {

using UseCase = IdiomSpecificFontUseCase;

ShelfCell ProductRatingCollectionViewCell::shelfCell(const ModernShelf::ItemPresentation&, const UITraitCollection&) {
  return {.layout = ShelfGrid{.cellHeight = {.absolute = 75}}};
}

void ProductRatingCollectionViewCell::init(CGRect frame) {
  UICollectionViewCell::init(frame);
  currentRatingLabel_ = make<DynamicTypeLabel>(UseCase::productRatingShelfRating(), 1);
  currentRatingLabel_->setTextColor(UIColor::label()->withAlphaComponent(0.7));
  outOfRatingLabel_ = make<DynamicTypeLabel>(UseCase::productRatingOutOf(), 1);
  ratingCountLabel_ = make<DynamicTypeLabel>(UseCase::productRatingCount(), 1);
  for (const auto& label : {outOfRatingLabel_, ratingCountLabel_}) label->setTextColor(UIColor::secondaryLabel());
  // The caption gets a frame as wide as the number, so centring both puts one in the middle below
  // the other.
  for (const auto& label : {currentRatingLabel_, outOfRatingLabel_}) label->setTextAlignment(NSTextAlignment::center);

  ratingBreakdownStack_ = make<UIStackView>(UIStackView::Axis::vertical);
  ratingBreakdownStack_->setDistribution(UIStackView::Distribution::fillEqually);
  for (int stars = ReviewRatingView::starCount; stars > 0; stars--) {
    ratingRows_.push_back(make<RatingRowView>(stars));
    ratingBreakdownStack_->addArrangedSubview(ratingRows_.back());
  }
  addSubviews(*contentView(), {currentRatingLabel_, ratingBreakdownStack_, ratingCountLabel_, outOfRatingLabel_});
}

void ProductRatingCollectionViewCell::applyModel(const Ref<Ratings>& model) {
  currentRatingLabel_->setAttributedText(make<NSAttributedString>(
      localizedFormattedString("RATING_FORMAT", model->average()), TextAttributes{{NSAttributedStringKey::kern, -1}}));
  outOfRatingLabel_->setText(localizedFormattedString("RATING_MAX_CAPTION", ReviewRatingView::starCount));
  ratingCountLabel_->setText(localizedFormattedString("RATING_COUNT_FORMAT", model->total()));
  const auto& counts = model->countsPerStar();
  // The bars are filled only if there is a count for every row and at least one rating, which also
  // rules out a division by zero. Otherwise they are set to 0, so that a reused cell doesn't keep
  // the bars of another product.
  const bool hasShares = counts && counts->size() == ratingRows_.size() && model->total() > 0;
  for (std::size_t row = 0; row < ratingRows_.size(); row++)
    ratingRows_[row]->barView()->setProgress(hasShares ? double((*counts)[row]) / model->total() : 0);
  setNeedsLayout();
}

void ProductRatingCollectionViewCell::layoutSubviews() {
  UICollectionViewCell::layoutSubviews();
  constexpr CGFloat top = 5, captionBelow = 23, spacing = 12, barsHeight = 44;
  const auto& content = *contentView();
  const auto area = content.bounds().size;

  const auto& digits = *currentRatingLabel_->font();
  const auto number = currentRatingLabel_->sizeThatFits(area);
  // The tops of the digits, not of their frame, are to stand 5 below the edge, level with the
  // bars. The frame therefore starts an ascender above the baseline.
  const auto baseline = top + digits.capHeight();
  currentRatingLabel_->setFrame(leadingRect({{0, baseline - digits.ascender()}, number}, content));
  // The 23 points run from the baseline of the number to that of the caption, so the distance
  // doesn't depend on the line height of either font.
  const auto captionTop = baseline + captionBelow - outOfRatingLabel_->font()->ascender();
  const auto captionHeight = outOfRatingLabel_->sizeThatFits(area).height;
  outOfRatingLabel_->setFrame(leadingRect({0, captionTop, number.width, captionHeight}, content));

  // The bars start 50 before the middle unless the number needs that room. In a width of 340, a
  // number 80 wide leaves them at 120, as 80 + 12 is less, while one of 150 pushes them to 162.
  const auto barsStart = std::max(number.width + spacing, area.width / 2 - 50);
  // A number wider than the cell would make this negative, so it ends at 0 and the bars vanish.
  const auto barsWidth = std::max<CGFloat>(area.width - barsStart, 0);
  ratingBreakdownStack_->setFrame(leadingRect({barsStart, top, barsWidth, barsHeight}, content));
  const auto count = ratingCountLabel_->sizeThatFits(area);
  // The count goes to the trailing end at the very bottom, measured from the height of the cell
  // and not from the bars.
  ratingCountLabel_->setFrame(leadingRect({{area.width - count.width, area.height - count.height}, count}, content));
}

}
