/*
 * Shows a row of equally wide titled segments, of which one or none is selected. Changes to
 * segments or selection update the state and ask for layout, where layoutSubviews sets the labels'
 * look and moves the selection view behind the chosen one. Touches pass through segmentAt to find
 * their segment, and lifting over a new one selects it and sends valueChanged. Selecting by code
 * goes through the same select but sends nothing. An index of -1 means no segment, both for the
 * selection and for the press.
 */
#include "Platform/UIKit/Controls/UISegmentedControl.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/NSStringDrawing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UITouch.h"
#include "Platform/UIKit/Layers/CALayer.h"

namespace CorvinaKit {

namespace {
constexpr CGFloat height = 32, titleMargin = 12, radius = 8, selectionInset = 2, segmentTitleSize = 13, lineInset = 8;
constexpr double selectionDuration = 0.2;

Ref<UIFont> titleFont(bool isSelected) {
  return UIFont::systemFont(segmentTitleSize, isSelected ? UIFontWeight::semibold : UIFontWeight::regular);
}
}

void UISegmentedControl::init(CGRect frame) {
  UIControl::init(frame);
  setBackgroundColor(UIColor::tertiarySystemFill());
  setCornerRadius(radius, CGCornerCurve::continuous);
  selection_ = make<UIView>();
  selection_->setUserInteractionEnabled(false);
  selection_->setBackgroundColor(UIColor::dynamic(UIColor::white(), UIColor::white(1, 0.25)));
  // The selection lies 2 inside the control, so its radius is 8 - 2 = 6 and its corners run
  // alongside the outer ones.
  selection_->setCornerRadius(radius - selectionInset, CGCornerCurve::continuous);
  auto layer = selection_->layer();
  layer->setShadowColor(UIColor::black());
  layer->setShadowOpacity(0.12);
  layer->setShadowOffset({0, 2});
  // Added before any label, the selection stays beneath the titles.
  addSubview(selection_);
}

void UISegmentedControl::init(const std::vector<std::string>& items) {
  init(CGRect());
  for (auto& item : items) insertSegment(item, count(), false);
  sizeToFit();
}

void UISegmentedControl::insertSegment(const std::string& title, int at, bool animated) {
  // Positions out of range go to the nearest end instead of failing.
  at = std::clamp(at, 0, count());
  auto label = make<UILabel>();
  label->setTextAlignment(NSTextAlignment::center);
  label->setText(title);
  label->setAccessibilityElement(true);
  segments_.insert(segments_.begin() + at, label);
  addSubview(label);
  // Keeps the same segment selected when one comes in at or before it: with 1 selected, inserting
  // at 0 makes it 2. Without a selection, -1 is below every position and stays.
  if (selected_ >= at) selected_++;
  invalidateIntrinsicContentSize();
  setNeedsLayout();
  if (animated && window()) animate(selectionDuration, [this] { layoutIfNeeded(); });
}

void UISegmentedControl::setTitle(const std::string& title, int forSegmentAt) {
  if (forSegmentAt < 0 || forSegmentAt >= count()) return;
  segments_[forSegmentAt]->setText(title);
  invalidateIntrinsicContentSize();
}

int UISegmentedControl::selectedSegmentIndex() const { return selected_; }
void UISegmentedControl::setSelectedSegmentIndex(int index) { select(index, false); }

void UISegmentedControl::select(int index, bool animated) {
  // Any index out of range clears the selection.
  if (index < 0 || index >= count()) index = -1;
  auto old = std::exchange(selected_, index);
  if (old == index) return;
  setNeedsLayout();
  setNeedsDisplay();
  // Running the pending layout inside the animation makes the selection slide. From no selection
  // there is no place to slide from, so it just appears.
  if (animated && old >= 0 && window()) animate(selectionDuration, [this] { layoutIfNeeded(); });
}

// Touches

int UISegmentedControl::segmentAt(CGPoint location) const {
  for (int i = 0; i < count(); i++)
    if (segment(i).contains(location)) return i;
  return -1;
}

bool UISegmentedControl::beginTracking(UITouch& touch, UIEvent*) {
  pressed_ = segmentAt(touch.location(this));
  return true;
}
void UISegmentedControl::endTracking(UITouch* touch, UIEvent*) {
  // A missing touch counts as one outside the segments and changes nothing.
  auto index = touch ? segmentAt(touch->location(this)) : -1;
  pressed_ = -1;
  if (index < 0 || index == selected_) return;
  // The selection changes before the actions are sent, so that their receivers read the new index.
  select(index, true);
  sendActions(Event::valueChanged);
}
void UISegmentedControl::cancelTracking(UIEvent*) { pressed_ = -1; }

// Look

CGSize UISegmentedControl::intrinsicContentSize() const {
  CGFloat widest = 0;
  for (auto& label : segments_)
    widest = std::max(widest, textSize(*label->text(), {{NSAttributedStringKey::font, titleFont(true)}}).width);
  // Segments are as wide as the widest needs: three with a widest title of 40.3 take ceil(64.3) *
  // 3 = 195.
  return {std::ceil(widest + 2 * titleMargin) * count(), height};
}
CGSize UISegmentedControl::sizeThatFits(CGSize) const { return intrinsicContentSize(); }

CGRect UISegmentedControl::segment(int index) const {
  // Counting at least one segment avoids a division by zero when there are none.
  auto width = bounds().width() / std::max(count(), 1);
  return leadingRect({width * index, 0, width, bounds().height()}, *this);
}

void UISegmentedControl::layoutSubviews() {
  UIControl::layoutSubviews();
  for (int i = 0; i < count(); i++) {
    auto& label = *segments_[i];
    bool isSelected = i == selected_;
    label.setFrame(segment(i).insetBy(titleMargin / 2, 0));
    label.setFont(titleFont(isSelected));
    // A pressed segment is dimmed by disabling its label, unless it is selected already.
    label.setEnabled(isEnabled() && !(i == pressed_ && !isSelected && isHighlighted()));
    label.setAccessibilityTraits(UIAccessibilityTraits::button | (isSelected ? UIAccessibilityTraits::selected : 0));
  }
  selection_->setHidden(selected_ < 0);
  if (selected_ >= 0) selection_->setFrame(segment(selected_).insetBy(selectionInset, selectionInset));
}

void UISegmentedControl::draw(CGRect) {
  auto* context = UIGraphicsGetCurrentContext();
  if (!context) return;
  context->setFillColor(UIColor::separator()->cgColor());
  for (int i = 1; i < count(); i++) {
    // No line touches the selection: with segment 1 of four selected, just the line between 2 and
    // 3 is drawn.
    if (i == selected_ || i - 1 == selected_) continue;
    // Halfway between two neighbours' centres lies their common edge, whichever of them is on the
    // left: centres 50 and 150 give 100.
    auto x = (segment(i - 1).midX() + segment(i).midX()) / 2;
    context->fill(CGRect(roundToViewScale(x - 0.5, *this), lineInset, 1, bounds().height() - 2 * lineInset));
  }
}

}
