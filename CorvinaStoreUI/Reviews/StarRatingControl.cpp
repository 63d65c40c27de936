/*
 * Draws a row of stars, lets a finger or an accessibility action choose among them, and tells the
 * owner the result. rating_ is what is shown, lastSentRating_ what the owner knows. After init(),
 * a new rating passes through show(), which redraws; commit() compares the two numbers and sends
 * valueChanged if they differ, while setRating() makes them equal and so sends nothing. Drawing
 * and touch both take their geometry from row(), so a finger meets the star that is seen there.
 */
#include "CorvinaStoreUI/Reviews/StarRatingControl.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "AppFamily/CorvinaUI/Glyph.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "CorvinaStoreUI/Reviews/ReviewRatingView.h"
#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controls/UITouch.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

CGFloat spacingBetweenTappedStars(const UIView& control) { return isMac(control.traitCollection()) ? 4 : 11; }

Ref<UIImage> tappedStarImage(bool isFilled) {
  return Glyph{isFilled ? "star.fill" : "star", isMac() ? 12 : 24}.image();
}

}

void StarRatingControl::init(unsigned rating) {
  UIControl::init();
  rating_ = lastSentRating_ = std::min(rating, starCount);
  // The row is centred in the bounds, so a new size moves the stars and needs a new drawing.
  setContentMode(ContentMode::redraw);
  setClipsToBounds(true);  // where not even one star fits
  setHasFingerReach(true);
  setAccessibilityElement(true);
  setAccessibilityLabel(localizedString("ACCESSIBILITY_STAR_RATING_LABEL"));
  setAccessibilityHint(localizedString("ACCESSIBILITY_STAR_RATING_HINT"));
  setAccessibilityCustomActionsBlock(weakly(this, &StarRatingControl::ratingActions));
}

void StarRatingControl::show(unsigned rating) {
  if (std::exchange(rating_, rating) != rating) setNeedsDisplay();
}
void StarRatingControl::setRating(unsigned rating) {
  show(std::min(rating, starCount));
  lastSentRating_ = rating_;
}
void StarRatingControl::commit() {
  if (std::exchange(lastSentRating_, rating_) != rating_) sendActions(Event::valueChanged);
}

// The stars

CGSize StarRatingControl::sizeThatFits(CGSize) const {
  const auto star = tappedStarImage(true)->size();
  return {starCount * star.width + (starCount - 1) * spacingBetweenTappedStars(*this), star.height};
}

// With stars 24 wide and gaps of 11 the row takes 5 × 24 + 4 × 11 = 164; in a width of 300 it
// starts at 68 with a step of 35. In a width of 60 the step is (60 − 24) / 4 = 9, so the last star
// still ends at 60.
StarRatingControl::Row StarRatingControl::row() const {
  const auto width = bounds().width(), natural = sizeThatFits({}).width, star = tappedStarImage(true)->size().width;
  if (width >= natural) return {(width - natural) / 2, star + spacingBetweenTappedStars(*this)};
  return {0, std::max<CGFloat>((width - star) / (starCount - 1), 0)};  // closer together, or over each other
}

void StarRatingControl::draw(CGRect) {
  auto* context = UIGraphicsGetCurrentContext();
  if (!context) return;
  context->setFillColor(tintColor()->cgColor());
  const auto [start, step] = row();
  for (unsigned star = 0; star < starCount; star++) {
    const auto image = tappedStarImage(star < rating_);
    const auto y = std::ceil(bounds().midY() - image->size().height / 2);
    image->draw(leadingRect({{std::floor(start + star * step), y}, image->size()}, *this));
  }
}

// Touches

unsigned StarRatingControl::ratingAt(CGPoint location) const {
  const auto [start, step] = row();
  const auto x = isRightToLeft() ? bounds().maxX() - location.x : location.x;
  // Each star owns the gap behind it: with start 68 and step 35, x = 120 gives 1.49, rounded up to
  // 2. Touches beside the row go to 1 or 5. A step of 0 can't be divided by.
  return step > 0 ? unsigned(std::ceil(std::clamp((x - start) / step, 1.0, CGFloat(starCount)))) : 1;
}

bool StarRatingControl::beginTracking(UITouch& touch, UIEvent*) {
  show(ratingAt(touch.location(this)));
  return true;
}
bool StarRatingControl::continueTracking(UITouch& touch, UIEvent* event) { return beginTracking(touch, event); }
void StarRatingControl::endTracking(UITouch* touch, UIEvent*) {
  if (!touch) return;
  show(ratingAt(touch->location(this)));
  commit();
}
void StarRatingControl::cancelTracking(UIEvent*) { show(lastSentRating_); }

// For people who don't see them

std::optional<std::string> StarRatingControl::accessibilityValue() const { return spokenStarCount(rating_); }

std::vector<UIAccessibilityCustomAction> StarRatingControl::ratingActions() {
  std::vector<UIAccessibilityCustomAction> actions;
  // Starts at 0, which no touch can give, since ratingAt() begins at 1.
  for (unsigned rating = 0; rating <= starCount; rating++)
    actions.push_back({spokenStarCount(rating), weakly(this, [rating](StarRatingControl& control) {
                         control.setRatingFromAccessibility(rating);
                         return true;
                       })});
  return actions;
}

void StarRatingControl::setRatingFromAccessibility(unsigned rating) {
  show(rating);
  commit();
}

void announceThanksForRating() {
  constexpr double afterTheNewValue = 1.5;  // which is read out first
  auto text = localizedString("TOAST_TAP_TO_RATE_TITLE") + ", " + localizedString("TOAST_TAP_TO_RATE_DESCRIPTION");
  // The text is complete before the wait, so the block doesn't need the caller, which may be gone
  // by then.
  DispatchQueue::main().asyncAfter(afterTheNewValue, [text = std::move(text)] {
    UIAccessibility::post(UIAccessibility::Notification::announcement, text);
  });
}

}
