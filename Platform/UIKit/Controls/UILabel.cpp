/*
 * A label keeps the settings and leaves the text work to content_, asking it for a fitting when
 * measured and for a layout when drawn. Most setters go through change(), which ignores an equal
 * value and otherwise causes a redraw and a new intrinsic size. place() puts the layout into a
 * rectangle for both textRect() and draw(). Baselines are answered for the width last given to
 * sizeThatFits(), so measure before asking for them.
 */
#include "Platform/UIKit/Controls/UILabel.h"

#include <algorithm>
#include <utility>

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Layers/CALayer.h"

namespace CorvinaKit {

void UILabel::init(CGRect frame) {
  textColor_ = UIColor::label();
  UIView::init(frame);
  setUserInteractionEnabled(false);
}

void UILabel::contentDidChange() {
  // The old width was measured for other content. With 0 the baselines are those of the intrinsic
  // size, until the next measurement.
  measuredWidth_ = 0;
  setNeedsDisplay();
  invalidateIntrinsicContentSize();
}

template <class T> void UILabel::change(T& property, T value) {
  if (property == value) return;
  property = std::move(value);
  contentDidChange();
}

std::optional<std::string> UILabel::text() const { return content_.text(); }

void UILabel::setText(std::optional<std::string> text) {
  if (content_.setText(std::move(text))) contentDidChange();
}

Ref<NSAttributedString> UILabel::attributedText() const { return content_.attributedText(); }

void UILabel::setAttributedText(Ref<NSAttributedString> text) {
  if (content_.setAttributedText(std::move(text))) contentDidChange();
}

Ref<UIFont> UILabel::font() const { return content_.font; }

void UILabel::setFont(Ref<UIFont> font) {
  // No font means the system font at 17. The adjustment that follows may replace the font just
  // set, so font() can return another one.
  change(content_.font, font ? std::move(font) : UIFont::systemFont(17));
  adjustFont();
}

void UILabel::adjustFont() {
  if (adjustsFontForContentSizeCategory_) change(content_.font, content_.font->adjusted(traitCollection()));
}

Ref<UIColor> UILabel::textColor() const { return textColor_; }

void UILabel::setTextColor(Ref<UIColor> color) {
  textColor_ = color ? std::move(color) : UIColor::label();
  // A colour changes no measurement, so a redraw is enough and the intrinsic size stays valid.
  setNeedsDisplay();
}

void UILabel::setTextAlignment(NSTextAlignment alignment) { change(content_.alignment, alignment); }
int UILabel::numberOfLines() const { return numberOfLines_; }
// Negative numbers become 0, which stands for no limit.
void UILabel::setNumberOfLines(int number) { change(numberOfLines_, std::max(0, number)); }
NSLineBreakMode UILabel::lineBreakMode() const { return lineBreakMode_; }
void UILabel::setLineBreakMode(NSLineBreakMode mode) { change(lineBreakMode_, mode); }

void UILabel::setAdjustsFontForContentSizeCategory(bool adjusts) {
  adjustsFontForContentSizeCategory_ = adjusts;
  adjustFont();
}

bool UILabel::adjustsFontSizeToFitWidth() const { return adjustsFontSizeToFitWidth_; }
void UILabel::setAdjustsFontSizeToFitWidth(bool adjusts) { change(adjustsFontSizeToFitWidth_, adjusts); }
CGFloat UILabel::minimumScaleFactor() const { return minimumScaleFactor_; }
void UILabel::setMinimumScaleFactor(CGFloat factor) { change(minimumScaleFactor_, factor); }
bool UILabel::textColorFollowsTintColor() const { return textColorFollowsTintColor_; }
void UILabel::setTextColorFollowsTintColor(bool follows) { change(textColorFollowsTintColor_, follows); }
void UILabel::setBaselineAdjustment(BaselineAdjustment adjustment) { change(baselineAdjustment_, adjustment); }
void UILabel::setEnabled(bool isEnabled) { change(isEnabled_, isEnabled); }

TextContent::Fitting UILabel::fitting(CGFloat width) const {
  return content_.fitting({{width, 0}, numberOfLines_, lineBreakMode_}, *this);
}

CGSize UILabel::sizeThatFits(CGSize size) const {
  // Kept for the baseline methods, which take no width of their own. Setting a frame doesn't
  // update it.
  measuredWidth_ = size.width;
  return fitting(size.width).size;
}

CGSize UILabel::intrinsicContentSize() const { return fitting(0).size; }
CGFloat UILabel::firstBaselineFromTop() const { return fitting(measuredWidth_).firstBaselineFromTop; }
CGFloat UILabel::lastBaselineFromBottom() const { return fitting(measuredWidth_).lastBaselineFromBottom; }

UILabel::Placement UILabel::place(CGRect bounds, int numberOfLines, CGFloat minimumScaleFactor) const {
  auto layout = content_.layout({bounds.size, numberOfLines, lineBreakMode_}, *this, minimumScaleFactor);
  // Spare height is split evenly: a text 21 high in bounds of 101 starts at 40.
  auto top = (bounds.height() - layout->size().height) / 2;
  const bool keepsBaseline = baselineAdjustment_ == BaselineAdjustment::alignBaselines;
  if (keepsBaseline && layout->scaleFactor() < 1 && layout->lines().size() == 1) {
    // Baselines are those of the text at its full size.
    auto baseline = layout->lines().front().baseline, scale = layout->scaleFactor();
    top = (bounds.height() - layout->size().height / scale) / 2 + baseline / scale - baseline;
  }
  // Callers pass huge heights to mean no limit. The text then stays at the top, as the middle
  // would be far away.
  return {layout, {bounds.minX(), bounds.minY() + (bounds.height() < 1e5 ? top : 0)}};
}

CGRect UILabel::textRect(CGRect forBounds, std::optional<int> limitedToNumberOfLines) const {
  auto [layout, origin] = place(forBounds, limitedToNumberOfLines.value_or(numberOfLines_));
  CGRect rect;
  // While the union is empty it is replaced, so that the initial zero rectangle doesn't pull the
  // result towards the origin.
  for (const auto& line : layout->lines()) rect = rect.isEmpty() ? line.usedRect : rect.united(line.usedRect);
  return rect.offsetBy(origin.x, origin.y);
}

CGRect UILabel::drawnArea() const {
  const auto area = UIView::drawnArea();
  const auto letter = content_.font->pointSize();  // the first one, or the dots, may be wider than the label
  // Negative insets enlarge the area. At 17 points a label narrower than 34 gains 17 on either
  // side; a wider one gains only letterReach.
  return area.insetBy(area.width() < 2 * letter ? -letter : -letterReach, -letterReach);
}

void UILabel::draw(CGRect) {
  auto* context = UIGraphicsGetCurrentContext();
  // While it grows, the text is already laid out for the final size.
  auto area = bounds();
  auto final = layer()->modelBounds().size;
  // The larger of the present and the final size counts in each direction, so a shrinking label
  // keeps its present room while a growing one already has its final room.
  area.size = {std::max(area.width(), final.width), std::max(area.height(), final.height)};
  if (!context || area.isEmpty()) return;

  // Without a usable factor the text may shrink to half its size. The 1 passed below forbids
  // shrinking altogether.
  auto smallest = minimumScaleFactor_ > 0 ? minimumScaleFactor_ : 0.5;
  auto [layout, origin] = place(area, numberOfLines_, adjustsFontSizeToFitWidth_ ? smallest : 1);
  auto height = std::max(bounds().height(), std::min(layout->size().height, area.height()));
  // Say the label is 40 high now and 100 at the end, with a text of 60. place() starts it at 20,
  // height becomes 60, and the shift of 20 brings it back to 0, so its first line isn't pushed
  // down or cut off while the label grows.
  origin.y -= (area.height() - height) / 2;  // but in the middle of what there is by now
  // The layer fades the finished text as one picture, so overlapping parts don't show through each
  // other.
  if (!isEnabled_) context->beginTransparencyLayer();
  layout->draw(*context, origin, textColorFollowsTintColor_ ? tintColor() : textColor_);
  if (!isEnabled_) context->endTransparencyLayer(contentDisabledAlpha);
}

void UILabel::tintColorDidChange() {
  UIView::tintColorDidChange();
  if (textColorFollowsTintColor_) setNeedsDisplay();
}

void UILabel::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UIView::traitCollectionDidChange(previous);
  adjustFont();
}

std::optional<std::string> UILabel::accessibilityLabel() const {
  auto label = UIView::accessibilityLabel();
  // A label set explicitly wins over the text shown.
  return label ? label : text();
}

}
