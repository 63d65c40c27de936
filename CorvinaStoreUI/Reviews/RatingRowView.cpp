/*
 * Shows a number of stars next to a progress bar. The stars are set once, from the rating the row
 * is made with; the bar's progress is left to whoever holds the row, through barView(). The bar's
 * images are plain fills for light and dark appearance, and the constraints make bars of different
 * rows begin in line.
 */
#include "CorvinaStoreUI/Reviews/RatingRowView.h"

#include "AppFamily/CorvinaUI/Layout.h"
#include "CorvinaStoreUI/Reviews/ReviewRatingView.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/Graphics/UITraitCollection.h"
#include "Platform/UIKit/Controls/UIProgressView.h"

namespace CorvinaKit::CorvinaStoreUI {

Ref<UIImage> RatingRowView::makeBarImage(const Ref<UIColor>& color, const Ref<UIColor>& darkColor, CGSize size) {
  const auto filled = [&](const Ref<UIColor>& fill, UIUserInterfaceStyle style) {
    Ref<UIImage> image;
    // Dynamic colours resolve against the current traits, so the filling has to happen inside this
    // call.
    UITraitCollection::performAsCurrent({.userInterfaceStyle = style}, [&] {
      image = UIGraphicsImageRenderer(size).image([&] {
        fill->setFill();
        UIRectFill({{}, size});
      });
    });
    return image;
  };
  const auto asset = make<UIImageAsset>();
  asset->registerImage(filled(color, UIUserInterfaceStyle::light), {});
  asset->registerImage(filled(darkColor ? darkColor : color, UIUserInterfaceStyle::dark),
                       {.userInterfaceStyle = UIUserInterfaceStyle::dark});
  return asset->image({});
}

void RatingRowView::init(int rating) {
  constexpr CGFloat starsWidth = 50, spacing = 12;
  // One point wide will do, as the fill is uniform and can be stretched. Half the height, 1,
  // becomes the corner radius and rounds the ends.
  constexpr CGSize barPiece{1, 2};
  UIView::init();
  ratingView_ = make<ReviewRatingView>(CGRect{});
  ratingView_->setStarSize(StarSize::xxxSmall);
  ratingView_->setShowsEmptyStars(false);
  ratingView_->setRating(rating);
  ratingView_->setTintColor(UIColor::secondaryLabel());
  barView_ = make<UIProgressView>();
  barView_->setTrackImage(makeBarImage(UIColor::systemFill(), nullptr, barPiece));
  barView_->setProgressImage(makeBarImage(UIColor::secondaryLabel(), nullptr, barPiece));
  barView_->setCornerRadius(barPiece.height / 2);
  barView_->setClipsToBounds(true);

  addConstrainedSubviews(*this, {ratingView_, barView_});
  const auto breakable = [](const Ref<NSLayoutConstraint>& constraint) {
    return withPriority(constraint, highestBreakable);
  };
  // The stars have no leading constraint: the bar begins at 50 and they end 12 before it, at 38,
  // however many there are. The horizontal constraints can give way, as a row narrower than 50
  // can't meet them.
  NSLayoutConstraint::activate(
      {ratingView_->centerYAnchor().constraintEqualTo(centerYAnchor()),
       breakable(barView_->leadingAnchor().constraintEqualTo(ratingView_->trailingAnchor(), spacing)),
       breakable(barView_->leadingAnchor().constraintEqualTo(leadingAnchor(), starsWidth)),
       breakable(barView_->trailingAnchor().constraintEqualTo(trailingAnchor())),
       barView_->centerYAnchor().constraintEqualTo(centerYAnchor())});
}

CGSize RatingRowView::intrinsicContentSize() const {
  return {noIntrinsicMetric, ratingView_->intrinsicContentSize().height};
}

}
