/*
 * Passes touch insets on to hit testing and can outline the area in red: `setTouchInsets` decides
 * whether an outline exists, layout places it.
 */
#include "CorvinaStoreUI/Text/ButtonWithTouchInsets.h"

#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layers/CALayer.h"

namespace CorvinaKit::CorvinaStoreUI {

void ButtonWithTouchInsets::setTouchInsets(std::optional<UIEdgeInsets> insets) {
  touchInsets_ = insets;
  setHitTestInsets(insets.value_or(UIEdgeInsets()));
  // The old outline goes first, so repeated calls never leave two. The setting is read only here.
  if (outline_) outline_->removeFromSuperview();
  outline_ = nullptr;
  if (!insets || !NSUserDefaults::standard()->boolForKey("showButtonTouchInsets")) return;
  outline_ = make<UIView>();
  outline_->setUserInteractionEnabled(false);
  outline_->layer()->setBorderWidth(1);
  outline_->layer()->setBorderColor(UIColor::red());
  addSubview(outline_);
}

void ButtonWithTouchInsets::layoutSubviews() {
  DynamicTypeButton::layoutSubviews();
  if (!outline_) return;
  // An outline exists only while there are insets, which makes the dereference valid.
  UIView::performWithoutAnimation([&] { outline_->setFrame(bounds().inset(*touchInsets_)); });
  bringSubviewToFront(*outline_);
}

}
