// A bar that shows how many listeners gave a number of stars.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

class UIImage;
class UIProgressView;

namespace CorvinaStoreUI {

class ReviewRatingView;

class RatingRowView : public UIView {
 public:
  // Filled with the colour as it is in light and in dark; `darkColor` may replace it there.
  static Ref<UIImage> makeBarImage(const Ref<UIColor>& color, const Ref<UIColor>& darkColor, CGSize size);

  void init(int rating);
  const Ref<UIProgressView>& barView() const { return barView_; }
  CGSize intrinsicContentSize() const override;

 private:
  Ref<ReviewRatingView> ratingView_{};
  Ref<UIProgressView> barView_{};
};

}

}
