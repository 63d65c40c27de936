/*
 * Draws a button from a style, a glyph and a fill. The style picks a row of measures for corners,
 * font, insets and size; the fill picks the colours; the glyph becomes a tinted image. init and
 * setStyle store the three and call updateAppearance, which applies them in order. Later changes
 * redo just their part: traits the insets, font and size, highlighting the background, and
 * enabling the opacity.
 */
#include "CorvinaStoreUI/Controls/Mac/MacButton.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/UIImageView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// addedWidth is added to the width that the content needs, while minimumHeight is a lower limit
// and grows with the text size.
struct Metrics {
  CGFloat cornerRadius = 0, fontSize = 0;
  UIFontWeight fontWeight = UIFontWeight::regular;
  CGFloat addedWidth = 0, minimumHeight = 0, leftInset = 0;
};
const Metrics& metrics(MacButton::Style style) {
  using enum UIFontWeight;
  // Indexed by the value of the style, so the rows must keep the order of the enum and a new style
  // needs a row of its own. The first row reads: radius 6, regular font of 15 points, 100 points
  // of added width, at least 48 high, 4 at the left. A radius of 14.5 with a height of 29 gives a
  // capsule at the default text size.
  static constexpr std::array<Metrics, 7> all{{{6, 15, regular, 100, 48, 4},
                                               {4, 14, regular, 32, 29, 4},
                                               {14.5, 14, regular, 16, 29, 4},
                                               {14, 14, regular, 0, 28, 0},
                                               {0, 12, semibold, 16, 28, 0},
                                               {0, 13, regular, 16, 28, 0},
                                               {4, 13, regular, 32, 32, 0}}};
  return all[static_cast<std::size_t>(style)];
}
constexpr CGSize roundSize{28, 28};

Ref<UIImage> imageOf(MacButton::Symbol symbol) {
  using enum MacButton::Symbol;
  switch (symbol) {
    case play:
      return UIImage::named("button_play");
    case pause:
      return UIImage::named("button_pause");
    case plus:
      return UIImage::named("button_subscribe");
    case action:
      return UIImage::named("button_action");
    case checkmark:
      return UIImage::named("button_checkmark");
    case download:
      return UIImage::systemNamed("arrow.down", {.weight = UIFontWeight::bold});
    // A symbol without a picture gives a button without an image, and updateInsets then leaves no
    // gap for one.
    default:
      return nullptr;
  }
}
// Takes either a symbol to look up or a finished image. Both become templates, so updateColors can
// tint them; null stays null.
Ref<UIImage> imageOf(const MacButton::Glyph& glyph) {
  const auto image = match<Ref<UIImage>>(
      glyph, [](MacButton::Symbol symbol) { return imageOf(symbol); }, [](const Ref<UIImage>& image) { return image; });
  return image ? image->withRenderingMode(UIImageRenderingMode::alwaysTemplate) : nullptr;
}

}

void MacButton::init(Style style, Glyph glyph, Fill fill) {
  // Stored before the superclass is set up, so that an override called from there would already
  // find the right style and fill.
  style_ = style;
  glyph_ = std::move(glyph);
  fill_ = fill;
  UIButton::init();
  setMaximumContentSizeCategory(UIContentSizeCategory::extraExtraExtraLarge);  // that its surroundings have room for
  setHasFingerReach(true);  // tablets have it, too
  setAdjustsImageWhenHighlighted(false);
  updateAppearance();
}

void MacButton::setStyle(Style style, Glyph glyph, Fill fill) {
  style_ = style;
  glyph_ = std::move(glyph);
  fill_ = fill;
  updateAppearance();
  // Measures and image may both have changed, and without this the layout would keep the old size.
  invalidateIntrinsicContentSize();
}

void MacButton::updateAppearance() {
  const auto& look = metrics(style_);
  setCornerRadius(look.cornerRadius, CGCornerCurve::continuous);
  updateFont();
  // Comes before updateInsets, which asks whether there is an image.
  setImage(imageOf(glyph_), State::normal);
  imageView()->setContentMode(ContentMode::scaleAspectFit);
  updateColors();
  updateInsets();
}

void MacButton::updateFont() {
  const auto& look = metrics(style_);
  // The size is scaled here by hand, so the font has to be set again whenever the text size
  // changes.
  titleLabel()->setFont(UIFont::systemFont(scaled(look.fontSize), look.fontWeight));
}

void MacButton::updateInsets() {
  const bool hasImage = image(State::normal) != nullptr;
  // The round style has a symbol alone and no title to keep away from.
  const bool hasGap = hasImage && style_ != Style::round;
  setContentEdgeInsets({0, metrics(style_).leftInset, 0, 0});
  // 7 above and below make the image smaller than the button, and 8 part it from the title: at the
  // right, or at the left from right to left.
  setImageEdgeInsets(hasGap ? resolved({7, 0, 7, 8}, effectiveUserInterfaceLayoutDirection()) : UIEdgeInsets());
  setTitleEdgeInsets({0, 0, 0, hasImage && style_ == Style::rounded ? 4.0 : 0.0});
}
void MacButton::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UIButton::traitCollectionDidChange(previous);
  updateInsets();  // the gap lies on the other side from right to left
  updateFont();
  // The minimum height is scaled too, so the size changes even if the title doesn't.
  invalidateIntrinsicContentSize();
}

// Goes by the button's own traits, so the limit on the text size set in init holds for the font
// and the height alike.
CGFloat MacButton::scaled(CGFloat length) const { return UIFontMetrics().scaledValue(length, traitCollection()); }

void MacButton::updateColors() {
  updateBackground();
  switch (fill_) {
    case Fill::keyColor:
      imageView()->setTintColor(UIColor::white());
      return setTitleColor(UIColor::white(), State::normal);
    case Fill::lightKeyColor:
      // Null lets the image inherit the tint colour from the views around it.
      imageView()->setTintColor(nullptr);
      return setTitleColor(Theme::appTintColor(), State::normal);
    case Fill::clear:
      imageView()->setTintColor(UIColor::secondaryLabel());
      // The text style is grey throughout; other clear buttons have a grey image beside a title in
      // the tint colour.
      return setTitleColor(style_ == Style::text ? UIColor::secondaryLabel() : Theme::appTintColor(), State::normal);
  }
}

void MacButton::updateBackground() {
  const auto key = Theme::appTintColor();
  // A clear button has no background, pressed or not. With the key colour a press blends in black
  // at 0.2; with the light one it puts the key colour at a tenth of its opacity in place of the
  // platter.
  setBackgroundColor(fill_ == Fill::clear      ? nullptr
                     : fill_ == Fill::keyColor ? (isHighlighted() ? key->blended(UIColor::white(0, 0.2)) : key)
                     : isHighlighted()         ? key->withAlphaComponent(0.1)
                                               : Theme::tintedPlatterColor());
}

void MacButton::setHighlighted(bool isHighlighted) {
  // Has to come first, because updateBackground asks isHighlighted for the new value.
  UIButton::setHighlighted(isHighlighted);
  updateBackground();
}
void MacButton::setEnabled(bool isEnabled) {
  UIButton::setEnabled(isEnabled);
  // Fades image, title and background together, so the fills need no disabled colours.
  setAlpha(isEnabled ? 1 : contentDisabledAlpha);
}

CGSize MacButton::intrinsicContentSize() const {
  // Fixed, whatever the glyph or the text size.
  if (style_ == Style::round) return roundSize;
  const auto size = UIButton::intrinsicContentSize();
  // With 32 of added width and a minimum of 29, content of 60 by 20 gives 92 by 29. If the text
  // size scales by 1.2, the minimum is 34.8 and is rounded to 35.
  return {size.width + metrics(style_).addedWidth,
          std::max(size.height, std::round(scaled(metrics(style_).minimumHeight)))};
}

}
