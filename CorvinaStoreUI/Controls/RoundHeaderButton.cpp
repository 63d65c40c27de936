/*
 * Styles a header button on top of the shared header layout and lets its baselines come from
 * either its bounds or its text. One flag picks which base class answers both baseline queries, so
 * top and bottom switch together.
 */
#include "CorvinaStoreUI/Controls/RoundHeaderButton.h"

#include "AppFamily/CorvinaUI/Fonts.h"
#include "CorvinaStoreUI/Controls/HeaderButtonLayout.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UILabel.h"

namespace CorvinaStoreUI {

void RoundHeaderButton::init(CGRect frame) {
  UIButton::init(frame);
  layOutHeaderButton(*this);
  setBackgroundColor(UIColor::tertiarySystemFill());
  setCornerRadius(8);
  // Keeps the tint at full colour when an alert or sheet dims the views below it.
  setTintAdjustmentMode(TintAdjustmentMode::normal);
  setTitleColor(Theme::appTintColor(), State::normal);
  setTintColor(Theme::appTintColor());
  titleLabel()->setFont(Fonts::bodyEmph());
}

void RoundHeaderButton::setUsesBoundsForBaselineGuide(bool uses) {
  usesBoundsForBaselineGuide_ = uses;
  // Layout built on the old baselines is stale once the flag changes.
  setNeedsUpdateConstraints();
}
CGFloat RoundHeaderButton::firstBaselineFromTop() const {
  return usesBoundsForBaselineGuide_ ? UIView::firstBaselineFromTop() : UIButton::firstBaselineFromTop();
}
CGFloat RoundHeaderButton::lastBaselineFromBottom() const {
  return usesBoundsForBaselineGuide_ ? UIView::lastBaselineFromBottom() : UIButton::lastBaselineFromBottom();
}

}
