/*
 * Places a close button in a bar and adapts its glyph, colour and position to the page around it.
 * The style chooses the glyph and the bar's height, and a change of style asks for a new layout
 * because the position depends on the glyph's width. A tap goes to whatever dismiss handler the
 * owner has set.
 */
#include "CorvinaStoreUI/Upsell/UpsellTitleBar.h"

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "CorvinaStoreUI/Controls/GlyphButton.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {

void UpsellTitleBar::init(CGRect frame) {
  constexpr CGFloat reach = 10;
  UIView::init(frame);
  // The bar must accept touches outside its bounds as well, or the button's own enlarged area
  // would end at the bar's edge.
  setHitTestInsets({-reach, -reach, -reach, -reach});
  closeButton_ = make<GlyphButton>(CGRect(), Glyph::HeaderButtons::xmark);
  closeButton_->setTouchInsets(UIEdgeInsets{-reach, -reach, -reach, -reach});
  closeButton_->setAccessibilityLabel(localizedString("AX_CLOSE_BUTTON"));
  closeButton_->setAccessibilityIdentifier("corvina.upsellInfo.closeButton");
  closeButton_->addTarget({this, &UpsellTitleBar::close}, UIControl::Event::touchUpInside);
  addSubview(closeButton_);
  // These two write to closeButton_, so they have to come after it is made.
  setLightContent(true);
  setStyle(Style::compact);
}

void UpsellTitleBar::setStyle(Style style) {
  style_ = style;
  closeButton_->setGlyph(isMac()                   ? Glyph::HeaderButtons::xmarkMac
                         : style == Style::compact ? Glyph::HeaderButtons::xmark
                                                   : Glyph::HeaderButtons::xmarkTabletSheet);
  invalidateIntrinsicContentSize();
  setNeedsLayout();
}

void UpsellTitleBar::setLightContent(bool isLight) {
  lightContent_ = isLight;
  closeButton_->setColor({isLight ? UIColor::white() : UIColor::secondaryLabel()});
}

void UpsellTitleBar::close() {
  if (const auto handler = dismissHandler_) handler();
}

CGSize UpsellTitleBar::intrinsicContentSize() const {
  return {noIntrinsicMetric, style_ == Style::compact ? 54.0 : 38.0};
}

// The glyph itself ends at the margin, not the button around it. On the Mac it stands where windows are closed.
void UpsellTitleBar::layoutSubviews() {
  UIView::layoutSubviews();
  const auto size = GlyphButton::navBarSize;
  const auto margin = isMac() || style_ == Style::wide ? 10.0 : 24.0;
  // Half of the empty space around the glyph is taken off the margin: with a button of 44, a glyph
  // of 14 and a margin of 24, the button starts at 24 - 15 = 9 and the glyph at 24.
  const auto edge = margin - (size.width - closeButton_->glyph().image()->size().width) / 2;
  const auto x = isMac() ? edge : bounds().width() - edge - size.width;
  closeButton_->setFrame(leadingRect({{x, (bounds().height() - size.height) / 2}, size}, *this));
}

}
