/*
 * Shows one thin subview in the middle of the height. The style affects just the height that
 * sizeThatFits asks for; layoutSubviews works from the bounds it is given and the inset.
 */
#include "CorvinaStoreUI/Shelves/DividerView.h"

#include <array>
#include <cstddef>

#include "AppFamily/KestrelUI/Separator.h"
#include "CorvinaStoreUI/Text/Dimension.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

CGFloat dividerThickness(const UITraitCollection& traits) { return isMac() ? 1 : Separator::thickness(traits); }

const Dimension& dividerSpacing(DividerView::Style style) {
  const auto besideBody = [](CGFloat points) { return Dimension{points, UIFontTextStyle::body}; };
  // The order is that of DividerView::Style, whose value is the index: regular is 2 and gets 30
  // points. A new style needs its entry at the same place.
  static const auto& spacings = *new std::array{besideBody(16), besideBody(5), besideBody(30), besideBody(0)};
  return spacings[std::size_t(style)];
}

}

void DividerView::init(CGRect frame) {
  UIView::init(frame);
  separatorView_ = make<UIView>();
  separatorView_->setBackgroundColor(UIColor::separator());
  addSubview(separatorView_);
}

void DividerView::setSeparatorInset(UIEdgeInsets inset) {
  separatorInset_ = inset;
  setNeedsLayout();
}

CGSize DividerView::sizeThatFits(CGSize size) const {
  const auto traits = traitCollection();
  return {size.width, dividerThickness(traits) + dividerSpacing(style_).value(traits)};
}

void DividerView::layoutSubviews() {
  UIView::layoutSubviews();
  const auto thickness = dividerThickness(traitCollection());
  const auto width = bounds().width() - separatorInset_.left - separatorInset_.right;
  const auto x = isRightToLeft() ? separatorInset_.right : separatorInset_.left;
  separatorView_->setFrame({bounds().minX() + x, bounds().midY() - thickness / 2, width, thickness});
}

}
