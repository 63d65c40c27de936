/*
 * Draws a rating with star symbols, filled, half filled or empty, from the leading side. The
 * setters store a value and ask for new measuring and drawing if it differs from the old one.
 * Measuring and drawing take star size and spacing from the same two helpers, so both count in
 * equal steps.
 */
#include "CorvinaStoreUI/Reviews/ReviewRatingView.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "AppFamily/CorvinaUI/Glyph.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIImage.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

struct StarMeasures {
  CGFloat pointSize = 0, spacing = 0;
};

StarMeasures starMeasures(StarSize size) {
  switch (size) {
    case StarSize::large:
      return {27, 3};
    case StarSize::medium:
      return {12, 3};
    case StarSize::small:
      return {10, 3};
    case StarSize::xxSmall:
      return {10, 1};
    case StarSize::xSmall:
    case StarSize::xxxSmall:
      break;
  }
  return {7, 1};
}

Ref<UIImage> starImage(const std::string& symbol, StarSize size) {
  return Glyph{symbol, starMeasures(size).pointSize}.image();
}

}

std::string spokenStarCount(unsigned count) {
  return localizedFormattedString("ACCESSIBILITY_STAR_COUNT_FORMAT", count);
}

CGFloat ratingOnScale(CGFloat rating) {
  // A comparison with NaN is false, so it ends up at 0 along with negative ratings; 7 becomes 5.
  return rating > 0 ? std::min<CGFloat>(rating, ReviewRatingView::starCount) : 0;
}
Ref<UIColor> starColor() { return UIColor::rgb(254 / 255.0, 130 / 255.0, 7 / 255.0); }

void ReviewRatingView::init(CGRect frame) {
  UIView::init(frame);
  setTintColor(starColor());
  // A change of bounds has to draw again, or the old picture would be stretched to the new size.
  setContentMode(ContentMode::redraw);
}

void ReviewRatingView::setRating(CGFloat rating) {
  const auto kept = ratingOnScale(rating);
  if (std::exchange(rating_, kept) != kept) starsDidChange();
}
void ReviewRatingView::setStarSize(StarSize size) {
  if (std::exchange(starSize_, size) != size) starsDidChange();
}
void ReviewRatingView::setShowsEmptyStars(bool shows) {
  if (std::exchange(showsEmptyStars_, shows) != shows) starsDidChange();
}
void ReviewRatingView::starsDidChange() {
  invalidateIntrinsicContentSize();
  setNeedsDisplay();
}

CGSize ReviewRatingView::sizeThatFits(CGSize) const {
  const auto star = starImage("star", starSize_)->size();
  const auto spacing = starMeasures(starSize_).spacing;
  const auto count = showsEmptyStars_ ? starCount : rating_;
  // No spacing follows the last star: five stars 12 wide with 3 between them take 5 × 15 − 3 = 72.
  // With no stars to show the sum would be −3, hence the floor of 0.
  return {std::max<CGFloat>(count * (star.width + spacing) - spacing, 0), star.height};
}

CGRect ReviewRatingView::drawnArea() const {
  const auto star = starImage("star", starSize_)->size();
  const CGSize all{starCount * (star.width + starMeasures(starSize_).spacing), star.height};
  return UIView::drawnArea().united(leadingRect({{}, all}, *this));
}

void ReviewRatingView::draw(CGRect) {
  auto* context = UIGraphicsGetCurrentContext();
  if (!context) return;
  context->setFillColor(tintColor()->cgColor());
  // 3.3 doubled is 6.6, rounds to 7 and gives 3.5. The fourth star then has 0.5 left and is drawn
  // half; the fifth has −0.5 and is drawn empty, or ends the loop if empty stars are hidden.
  const auto shown = std::round(2 * rating_) / 2;
  const auto size = starImage("star", starSize_)->size();
  const auto step = size.width + starMeasures(starSize_).spacing;
  for (int star = 0; star < starCount; star++) {
    const auto filled = shown - star;
    if (filled <= 0 && !showsEmptyStars_) break;
    const auto symbol = filled >= 1 ? "star.fill" : filled > 0 ? "star.leadinghalf.fill" : "star";
    starImage(symbol, starSize_)->draw(leadingRect({{star * step, 0}, size}, *this));
  }
}

}
