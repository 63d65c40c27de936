// A rating as a row of stars, to the nearest half.
#pragma once

#include <cstdint>
#include <string>

#include "AppFamily/Names.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {

std::string spokenStarCount(unsigned count);  // "4 stars"
CGFloat ratingOnScale(CGFloat rating);  // within 0…5; what isn't a number counts as 0
Ref<UIColor> starColor();

enum class StarSize : std::uint8_t { large, medium, small, xSmall, xxSmall, xxxSmall };

class ReviewRatingView : public UIView {
 public:
  static constexpr int starCount = 5;

  using UIView::init;
  void init(CGRect frame) override;
  CGFloat rating() const { return rating_; }
  void setRating(CGFloat rating);  // kept on the scale
  StarSize starSize() const { return starSize_; }
  void setStarSize(StarSize size);
  bool showsEmptyStars() const { return showsEmptyStars_; }
  void setShowsEmptyStars(bool shows);

  CGSize sizeThatFits(CGSize size) const override;
  CGSize intrinsicContentSize() const override { return sizeThatFits({}); }
  void draw(CGRect rect) override;
  CGRect drawnArea() const override;  // where there is too little room, the stars reach out of it

 private:
  void starsDidChange();

  CGFloat rating_ = 0;
  StarSize starSize_ = StarSize::medium;
  bool showsEmptyStars_ = true;
};

}
