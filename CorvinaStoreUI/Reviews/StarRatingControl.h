#pragma once

#include <optional>
#include <string>
#include <vector>

#include "AppFamily/Names.h"
#include "Platform/UIKit/Controls/UIControl.h"

namespace CorvinaKit::CorvinaStoreUI {

// Five stars with which a listener rates. They follow the finger; valueChanged is sent when it leaves behind another
// rating than the last one.
class StarRatingControl : public UIControl {
 public:
  static constexpr unsigned starCount = 5;

  void init(unsigned rating);
  unsigned rating() const { return rating_; }
  void setRating(unsigned rating);  // at most 5; sends nothing
  CGSize sizeThatFits(CGSize size) const override;
  CGSize intrinsicContentSize() const override { return sizeThatFits({}); }
  void draw(CGRect rect) override;
  std::optional<std::string> accessibilityValue() const override;

  bool beginTracking(UITouch& touch, UIEvent* event) override;
  bool continueTracking(UITouch& touch, UIEvent* event) override;
  void endTracking(UITouch* touch, UIEvent* event) override;
  void cancelTracking(UIEvent* event) override;

 private:
  struct Row {  // of the stars, from the leading edge
    CGFloat start = 0, step = 0;
  };
  Row row() const;
  unsigned ratingAt(CGPoint location) const;  // 1…5
  void show(unsigned rating);
  void commit();
  void setRatingFromAccessibility(unsigned rating);
  std::vector<UIAccessibilityCustomAction> ratingActions();

  unsigned rating_ = 0, lastSentRating_ = 0;  // they differ while a finger is down
};

void announceThanksForRating();  // to a screen reader, once the store has accepted it

}
