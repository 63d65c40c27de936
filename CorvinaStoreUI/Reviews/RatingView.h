#pragma once

#include <string>

#include "AppFamily/Names.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

class UILabel;

namespace CorvinaStoreUI {

// A rating in characters, "★★★½☆", that stands on one baseline with the texts beside it.
class RatingView : public UIView {
 public:
  enum class StarSize { tiny = 8, small = 12, normal = 15, large = 20 };  // of the font
  static std::string starText(float rating, bool hidesEmptyStars);  // of one on the scale

  using UIView::init;
  void init(CGRect frame) override;
  float rating() const { return rating_; }
  void setRating(float rating);
  StarSize starSize() const { return starSize_; }
  void setStarSize(StarSize size);
  bool hidesEmptyStars() const { return hidesEmptyStars_; }
  void setHidesEmptyStars(bool hides);
  Ref<UIColor> color() const;
  void setColor(Ref<UIColor> color);

  CGSize sizeThatFits(CGSize) const override { return intrinsicContentSize(); }
  CGSize intrinsicContentSize() const override;  // the room of five stars, whatever the rating
  Ref<UIView> viewForFirstBaselineLayout() override;
  Ref<UIView> viewForLastBaselineLayout() override;
  void layoutSubviews() override;

 private:
  void showStars();

  Ref<UILabel> label_{};
  float rating_ = 3.5;
  StarSize starSize_ = StarSize::normal;
  bool hidesEmptyStars_ = false;
};

}

}
