/*
 * Keeps a border view in step with the corners of the view it surrounds. The setters for radius,
 * corners, colour and width all end in updateCornerAppearance(), which makes, updates or removes
 * the border view, so they can be called in any order. Layout then gives the border its frame and
 * brings it to the front.
 */
#include "CorvinaStoreUI/Primitives/RoundedCornerView.h"

#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layers/CALayer.h"

namespace CorvinaKit::CorvinaStoreUI {

void BorderView::init(CGRect frame) {
  UIView::init(frame);
  // The border covers the content, so touches have to pass through it.
  setUserInteractionEnabled(false);
}

std::uint32_t BorderView::roundedCorners() const { return layer()->maskedCorners(); }
void BorderView::setRoundedCorners(std::uint32_t corners) { layer()->setMaskedCorners(corners); }

Ref<UIColor> BorderView::backgroundColor() const { return UIColor::clear(); }
void BorderView::setBackgroundColor(Ref<UIColor>) {
  // Nothing is stored; the getter goes on answering clear.
  printLine(typeName(*this) + " does not support setting a backgroundColor");
}
bool BorderView::clipsToBounds() const { return false; }
void BorderView::setClipsToBounds(bool) { printLine(typeName(*this) + " does not support setting clipsToBounds"); }

void RoundedCornerView::init(CGRect frame) {
  UIView::init(frame);
  setClipsToBounds(true);
}

void RoundedCornerView::setCornerRadius(CGFloat radius, CornerStyle style) {
  UIView::setCornerRadius(radius, style);
  updateCornerAppearance();
}

std::uint32_t RoundedCornerView::roundedCorners() const { return layer()->maskedCorners(); }
void RoundedCornerView::setRoundedCorners(std::uint32_t corners) {
  // Bits that stand for no corner are dropped before they reach the layer.
  layer()->setMaskedCorners(corners & UIRectCorner::allCorners);
  updateCornerAppearance();
}

Ref<UIColor> RoundedCornerView::borderColor() const { return borderColor_ ? borderColor_ : UIColor::clear(); }
void RoundedCornerView::setBorderColor(Ref<UIColor> color) {
  borderColor_ = std::move(color);
  updateCornerAppearance();
}

CGFloat RoundedCornerView::borderWidth() const { return borderWidth_; }
void RoundedCornerView::setBorderWidth(CGFloat width) {
  borderWidth_ = width;
  updateCornerAppearance();
}

Ref<BorderView> RoundedCornerView::borderView() const { return borderView_; }
// The old border leaves its superview before the new one comes in, so there is one at most. Null
// just removes it.
void RoundedCornerView::setBorderView(Ref<BorderView> view) {
  if (borderView_) borderView_->removeFromSuperview();
  borderView_ = std::move(view);
  if (borderView_) borderContainerView()->addSubview(borderView_);
}

// A subclass may answer with another view; the border is then added there and takes that view's
// bounds.
Ref<UIView> RoundedCornerView::borderContainerView() { return strong(this); }

bool RoundedCornerView::applyCornerRadius(CGFloat radius, CornerStyle style) {
  if (const auto around = as<RoundedCornerView>(superview())) {
    // Reaches one level only, since the outer view gets a plain setCornerRadius and does not pass
    // it on.
    around->setCornerRadius(radius, style);
    around->setNeedsLayout();
  }
  UIView::setCornerRadius(radius, style);
  updateCornerAppearance();
  return radius > 0;
}

void RoundedCornerView::layoutSubviews() {
  UIView::layoutSubviews();
  if (!borderView_) return;
  borderView_->setFrame(borderContainerView()->bounds());
  // Content added after the border would otherwise cover it.
  bringSubviewToFront(*borderView_);
}

void RoundedCornerView::updateCornerAppearance() {
  // A negative width and one that is not a number count as no border, too.
  if (!(borderWidth_ > 0)) return setBorderView(nullptr);
  if (!borderView_) {
    setBorderView(make<BorderView>());
    setNeedsLayout();  // the container may be another view
  }
  // Everything is copied each time, so a border made late still gets what was set before it
  // existed.
  borderView_->layer()->setBorderColor(borderColor());
  borderView_->layer()->setBorderWidth(borderWidth_);
  borderView_->setRoundedCorners(roundedCorners());
  borderView_->setCornerRadius(cornerRadius(), cornerCurve());
}

}
