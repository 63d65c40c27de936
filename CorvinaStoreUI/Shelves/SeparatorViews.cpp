/*
 * Sizes and places the thin lines of two views, both of which get their line from addLine. The
 * separator is just as high as its line and keeps it at the top, inside its margins. The divider
 * adds spacing that depends on its style and centres the line in its bounds. Thickness is worked
 * out from the current traits whenever a size or a layout is asked for.
 */
#include <array>
#include <cstddef>

#include "AppFamily/KestrelUI/Separator.h"
#include "CorvinaStoreUI/Shelves/DividerView.h"
#include "CorvinaStoreUI/Shelves/SeparatorSupplementaryView.h"
#include "CorvinaStoreUI/Text/Dimension.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaStoreUI {
namespace {

Ref<UIView> addLine(UIView& to) {
  const auto line = make<UIView>();
  line->setBackgroundColor(UIColor::separator());
  to.addSubview(line);
  return line;
}

CGFloat dividerThickness(const UITraitCollection& traits) { return isMac() ? 1 : Separator::thickness(traits); }

const Dimension& dividerSpacing(DividerView::Style style) {
  const auto besideBody = [](CGFloat points) { return Dimension{points, UIFontTextStyle::body}; };
  // Indexed by the value of the style, so the order must match the enum and a new style needs an
  // entry here. The array is never destroyed, which keeps the references good until exit.
  static const auto& spacings = *new std::array{besideBody(16), besideBody(5), besideBody(30), besideBody(0)};
  return spacings[std::size_t(style)];
}

}

void SeparatorSupplementaryView::init(CGRect frame) {
  UICollectionReusableView::init(frame);
  setUserInteractionEnabled(false);
  // With no margins and no safe area the line spans the full width until someone sets margins.
  setLayoutMargins({});
  setInsetsLayoutMarginsFromSafeArea(false);
  lineView_ = addLine(*this);
}

CGSize SeparatorSupplementaryView::sizeThatFits(CGSize size) const {
  return {size.width, Separator::thickness(traitCollection())};
}

// The width passes through as "no metric", so only the height is fixed.
CGSize SeparatorSupplementaryView::intrinsicContentSize() const { return sizeThatFits({noIntrinsicMetric, 0}); }

void SeparatorSupplementaryView::layoutSubviews() {
  UICollectionReusableView::layoutSubviews();
  const auto inside = bounds().inset(layoutMargins());
  lineView_->setFrame({inside.minX(), inside.minY(), inside.width(), Separator::thickness(traitCollection())});
}

void DividerView::init(CGRect frame) {
  UIView::init(frame);
  separatorView_ = addLine(*this);
}

void DividerView::setSeparatorInset(UIEdgeInsets inset) {
  separatorInset_ = inset;
  setNeedsLayout();
}

CGSize DividerView::sizeThatFits(CGSize size) const {
  const auto traits = traitCollection();
  // The spacing is the total for both sides: 16 with a thickness of 1 makes 17, with the line from
  // 8 to 9.
  return {size.width, dividerThickness(traits) + dividerSpacing(style_).value(traits)};
}

void DividerView::layoutSubviews() {
  UIView::layoutSubviews();
  const auto thickness = dividerThickness(traitCollection());
  const auto width = bounds().width() - separatorInset_.left - separatorInset_.right;
  // The left inset acts as the leading one: with left 20 and right 0 in a width of 300, the line
  // is 280 wide and starts at 20, or at 0 when mirrored.
  const auto x = isRightToLeft() ? separatorInset_.right : separatorInset_.left;
  separatorView_->setFrame({bounds().minX() + x, bounds().midY() - thickness / 2, width, thickness});
}

}
