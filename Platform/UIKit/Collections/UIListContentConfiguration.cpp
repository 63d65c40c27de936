#include "Platform/UIKit/Collections/UIListContentConfiguration.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Collections/UICellConfigurationState.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/UIImageView.h"

namespace {
UIListContentConfiguration styled(UIListContentConfiguration::Style style, Ref<UIFont> font) {
  auto secondaryFont = UIFont::preferredFont(UIFontTextStyle::subheadline, UITraitCollection::current());
  return {.style = style, .textProperties = {std::move(font)}, .secondaryTextProperties = {std::move(secondaryFont)}};
}
Ref<UIFont> preferredFont(UIFontTextStyle style) { return UIFont::preferredFont(style, UITraitCollection::current()); }
}

UIListContentConfiguration UIListContentConfiguration::cell() {
  return styled(Style::cell, preferredFont(UIFontTextStyle::body));
}
UIListContentConfiguration UIListContentConfiguration::sidebarCell() {
  return styled(Style::sidebarCell, preferredFont(UIFontTextStyle::body));
}
UIListContentConfiguration UIListContentConfiguration::sidebarHeader() {
  return styled(Style::sidebarHeader, preferredFont(UIFontTextStyle::headline));
}
UIListContentConfiguration UIListContentConfiguration::extraProminentInsetGroupedHeader() {
  auto title = UIFontDescriptor::preferred(UIFontTextStyle::title2, UITraitCollection::current());
  auto bold = title.withSymbolicTraits(UIFontSymbolicTraits::bold);
  return styled(Style::extraProminentInsetGroupedHeader, UIFont::withDescriptor(bold.value_or(title)));
}

UIListContentConfiguration UIListContentConfiguration::updated(const UICellConfigurationState& state) const {
  if (style != Style::sidebarCell) return *this;
  auto updated = *this;
  auto usual = state.isSelected || state.isHighlighted ? UIColor::white() : nullptr;
  for (auto* color :
       {&updated.textProperties.color, &updated.secondaryTextProperties.color, &updated.imageProperties.tintColor})
    if (!*color || *color == UIColor::white()) *color = usual;
  return updated;
}

Ref<UIView> UIListContentConfiguration::makeContentView() const { return make<UIListContentView>(*this); }

void UIListContentView::init(CGRect frame) {
  UIView::init(frame);
  constexpr auto sides = UIRectEdge::left | UIRectEdge::right;
  setEdgesInsettingLayoutMarginsFromSafeArea(sides);
  setContentHuggingPriority(249, UIAxis::horizontal);
  setContentCompressionResistancePriority(749, UIAxis::horizontal);
  imageView_ = make<UIImageView>();
  imageView_->setContentMode(ContentMode::center);
  textLabel_ = make<UILabel>();
  secondaryTextLabel_ = make<UILabel>();
  for (auto& label : {textLabel_, secondaryTextLabel_}) label->setAdjustsFontForContentSizeCategory(true);
  for (auto& view : std::initializer_list<Ref<UIView>>{imageView_, textLabel_, secondaryTextLabel_}) addSubview(view);
  setConfiguration(UIListContentConfiguration::cell());
}
void UIListContentView::init(UIListContentConfiguration configuration) {
  init(CGRect());
  setConfiguration(std::move(configuration));
}

UIListContentConfiguration UIListContentView::configuration() const { return configuration_; }
void UIListContentView::setConfiguration(UIListContentConfiguration configuration) {
  auto old = std::exchange(configuration_, std::move(configuration));
  auto& now = configuration_;
  auto show = [](UILabel& label, const UIListContentConfiguration::TextProperties& properties,
                 UIFontTextStyle usualFont, const Ref<UIColor>& usualColor) {
    label.setFont(properties.font ? properties.font : preferredFont(usualFont));
    label.setTextColor(properties.color ? properties.color : usualColor);
    label.setNumberOfLines(properties.numberOfLines);
  };
  show(*textLabel_, now.textProperties, UIFontTextStyle::body, UIColor::label());
  show(*secondaryTextLabel_, now.secondaryTextProperties, UIFontTextStyle::subheadline, UIColor::secondaryLabel());
  if (now.attributedText) {
    textLabel_->setAttributedText(now.attributedText);
  } else {
    textLabel_->setText(now.text);
  }
  secondaryTextLabel_->setText(now.secondaryText);
  imageView_->setImage(now.image);
  imageView_->setTintColor(now.imageProperties.tintColor);
  auto symbols = UIImageSymbolConfiguration::withFont(textLabel_->font());
  imageView_->setPreferredSymbolConfiguration(
      symbols.applying(now.imageProperties.preferredSymbolConfiguration.value_or(UIImageSymbolConfiguration())));
  setDirectionalLayoutMargins(now.directionalLayoutMargins);
  bool keepsMargins = now.axesPreservingSuperviewLayoutMargins == UIListContentConfiguration::Axes::horizontal;
  setEdgesPreservingSuperviewLayoutMargins(keepsMargins ? UIRectEdge::left | UIRectEdge::right : UIRectEdge::none);
  bool isArrangedAnew = old.imageToTextPadding != now.imageToTextPadding ||
                        old.prefersSideBySideTextAndSecondaryText != now.prefersSideBySideTextAndSecondaryText ||
                        old.directionalLayoutMargins != now.directionalLayoutMargins || old.image != now.image;
  if (isArrangedAnew) subviewDidInvalidateIntrinsicContentSize(*this);
}
bool UIListContentView::take(const UIContentConfiguration& configuration) {
  auto own = configuration.as<UIListContentConfiguration>();
  if (own) setConfiguration(std::move(*own));
  return own.has_value();
}

Ref<UILabel> UIListContentView::textLabel() const { return textLabel_; }
Ref<UILabel> UIListContentView::secondaryTextLabel() const { return secondaryTextLabel_; }

UIListContentView::Arrangement UIListContentView::arrange(CGFloat width) const {
  constexpr CGFloat greatest = std::numeric_limits<CGFloat>::max(), lineSpacing = 2, columnSpacing = 12;
  auto margins = directionalLayoutMargins();
  auto room = width - margins.leading - margins.trailing, x = margins.leading;
  Arrangement place;
  if (auto image = imageView_->image()) {
    place.image = {{x, 0}, imageView_->sizeThatFits({})};
    // Symbols have a column of their own, so that texts begin below each other.
    constexpr CGFloat symbolColumn = 1.5;  // of the font's size
    bool isSymbol = image->baselineOffsetFromBottom().has_value();
    if (isSymbol)
      place.image.size.width = std::max(place.image.width(), symbolColumn * textLabel_->font()->pointSize());
    auto length = place.image.width() + configuration_.imageToTextPadding;
    x += length;
    room -= length;
  }
  room = std::max<CGFloat>(room, 0);

  bool hasText = !textLabel_->text().value_or("").empty();
  bool hasSecondaryText = !secondaryTextLabel_->text().value_or("").empty();
  auto fit = [](const UILabel& label, bool isThere, CGFloat width) {
    return isThere ? label.sizeThatFits({width, greatest}) : CGSize();
  };
  auto text = fit(*textLabel_, hasText, greatest),
       secondaryText = fit(*secondaryTextLabel_, hasSecondaryText, greatest);
  bool isSideBySide = configuration_.prefersSideBySideTextAndSecondaryText && hasText && hasSecondaryText &&
                      text.width + columnSpacing + secondaryText.width <= room;
  CGSize texts;
  if (isSideBySide) {
    auto end = width == greatest ? x + text.width + columnSpacing + secondaryText.width : x + room;
    auto baseline = textLabel_->firstBaselineFromTop() - secondaryTextLabel_->firstBaselineFromTop();
    place.text = {{x, std::max<CGFloat>(-baseline, 0)}, text};
    place.secondaryText = {{end - secondaryText.width, std::max<CGFloat>(baseline, 0)}, secondaryText};
    texts = {end - x, std::max(place.text.maxY(), place.secondaryText.maxY())};
  } else {
    if (text.width > room) text = fit(*textLabel_, hasText, room);
    if (secondaryText.width > room) secondaryText = fit(*secondaryTextLabel_, hasSecondaryText, room);
    place.text = {{x, 0}, text};
    place.secondaryText = {{x, text.height + (hasText && hasSecondaryText ? lineSpacing : 0)}, secondaryText};
    texts = {std::max(text.width, secondaryText.width),
             std::max(place.text.maxY(), hasSecondaryText ? place.secondaryText.maxY() : 0)};
  }
  auto height = std::max(place.image.height(), texts.height);
  place.image.origin.y = (height - place.image.height()) / 2;
  for (auto* rect : {&place.text, &place.secondaryText}) rect->origin.y += (height - texts.height) / 2;
  place.size = {x + texts.width + margins.trailing, margins.top + height + margins.bottom};
  return place;
}

CGSize UIListContentView::sizeThatFits(CGSize size) const {
  auto fitting = arrange(size.width).size;
  return {std::min(fitting.width, size.width), fitting.height};
}
CGSize UIListContentView::intrinsicContentSize() const { return arrange(std::numeric_limits<CGFloat>::max()).size; }

void UIListContentView::layoutSubviews() {
  UIView::layoutSubviews();
  auto place = arrange(bounds().width());
  auto top = directionalLayoutMargins().top + (bounds().height() - place.size.height) / 2;
  auto put = [&](UIView& view, const CGRect& rect) {
    view.setFrame(
        leadingRect({rect.minX(), roundToViewScale(top + rect.minY(), *this), rect.width(), rect.height()}, *this));
  };
  put(*imageView_, place.image);
  put(*textLabel_, place.text);
  put(*secondaryTextLabel_, place.secondaryText);
}

void UIListContentView::layoutMarginsDidChange() {
  UIView::layoutMarginsDidChange();
  setNeedsLayout();
}
void UIListContentView::subviewDidInvalidateIntrinsicContentSize(UIView&) {
  setNeedsLayout();
  invalidateIntrinsicContentSize();
}
