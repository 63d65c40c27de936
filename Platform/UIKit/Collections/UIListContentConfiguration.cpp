/*
 * Describes the image and two texts of a list row, and shows them in a view that measures and
 * places them itself. The factories choose a style and fonts and leave colours null;
 * setConfiguration fills such gaps with defaults when it hands the values to the labels and the
 * image view. One calculation, arrange, serves sizeThatFits, intrinsicContentSize and
 * layoutSubviews, so that the measured size and the final frames agree. It works from the leading
 * edge, and layoutSubviews turns the result for the layout direction. The subviews must exist
 * before a configuration is set.
 */
#include "Platform/UIKit/Collections/UIListContentConfiguration.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Collections/UICellConfigurationState.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/UIImageView.h"

namespace CorvinaKit {

namespace {
// Colours are not set here: a null colour lets setConfiguration use the label colours and lets
// updated tell that the caller has chosen none.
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
  // There may be no bold variant, in which case the plain title font is used.
  auto bold = title.withSymbolicTraits(UIFontSymbolicTraits::bold);
  return styled(Style::extraProminentInsetGroupedHeader, UIFont::withDescriptor(bold.value_or(title)));
}

UIListContentConfiguration UIListContentConfiguration::updated(const UICellConfigurationState& state) const {
  if (style != Style::sidebarCell) return *this;
  auto updated = *this;
  auto usual = state.isFilled() ? UIColor::white() : nullptr;
  // Null and white count as not chosen by the caller, white being what an earlier call put in. So
  // null becomes white in a filled state and null again afterwards, while red stays red
  // throughout.
  for (auto* color :
       {&updated.textProperties.color, &updated.secondaryTextProperties.color, &updated.imageProperties.tintColor})
    if (!*color || *color == UIColor::white()) *color = usual;
  return updated;
}

Ref<UIView> UIListContentConfiguration::makeContentView() const { return make<UIListContentView>(*this); }

// Left and right also keep to the superview's margins and the safe area, so that rows line up with
// what is around them; top and bottom are just the given margins.
void setRowMargins(UIView& view, NSDirectionalEdgeInsets margins) {
  constexpr auto sides = UIRectEdge::left | UIRectEdge::right;
  view.setDirectionalLayoutMargins(margins);
  view.setEdgesPreservingSuperviewLayoutMargins(sides);
  view.setEdgesInsettingLayoutMarginsFromSafeArea(sides);
}

void UIListContentView::init(CGRect frame) {
  UIView::init(frame);
  // One below the usual 250 and 750, so that a neighbour with the usual priorities keeps its
  // natural width and this view stretches or shrinks instead.
  setContentHuggingPriority(249, UIAxis::horizontal);
  setContentCompressionResistancePriority(749, UIAxis::horizontal);
  imageView_ = make<UIImageView>();
  imageView_->setContentMode(ContentMode::center);
  textLabel_ = make<UILabel>();
  secondaryTextLabel_ = make<UILabel>();
  for (auto& label : {textLabel_, secondaryTextLabel_}) label->setAdjustsFontForContentSizeCategory(true);
  for (auto& view : std::initializer_list<Ref<UIView>>{imageView_, textLabel_, secondaryTextLabel_}) addSubview(view);
  // Comes last, since setConfiguration uses the three subviews. The other init runs through here
  // too and then replaces this configuration.
  setConfiguration(UIListContentConfiguration::cell());
}
void UIListContentView::init(UIListContentConfiguration configuration) {
  init(CGRect());
  setConfiguration(std::move(configuration));
}

void UIListContentView::setConfiguration(UIListContentConfiguration configuration) {
  // The old configuration is kept for the comparison at the end; from here on configuration_ holds
  // the new one, and now refers to it.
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
  // An attributed text wins over a plain one; text is not read then.
  if (now.attributedText) {
    textLabel_->setAttributedText(now.attributedText);
  } else {
    textLabel_->setText(now.text);
  }
  secondaryTextLabel_->setText(now.secondaryText);
  imageView_->setImage(now.image);
  imageView_->setTintColor(now.imageProperties.tintColor);
  // Symbols take their size from the font that the label has just been given, so this must follow
  // show. The caller's own symbol configuration is applied on top of it.
  auto symbols = UIImageSymbolConfiguration::withFont(textLabel_->font());
  imageView_->setPreferredSymbolConfiguration(
      symbols.applying(now.imageProperties.preferredSymbolConfiguration.value_or(UIImageSymbolConfiguration())));
  setRowMargins(*this, now.directionalLayoutMargins);
  // Must come after setRowMargins, which has just turned the superview's margins on for left and
  // right.
  if (now.axesPreservingSuperviewLayoutMargins == UIListContentConfiguration::Axes::none)
    setPreservesSuperviewLayoutMargins(false);
  // Compares what the labels know nothing of: padding, side-by-side placing, margins and image. A
  // change in one of them needs a new layout and a new intrinsic size.
  bool isArrangedAnew = old.imageToTextPadding != now.imageToTextPadding ||
                        old.prefersSideBySideTextAndSecondaryText != now.prefersSideBySideTextAndSecondaryText ||
                        old.directionalLayoutMargins != now.directionalLayoutMargins || old.image != now.image;
  if (isArrangedAnew) subviewDidInvalidateIntrinsicContentSize(*this);
}
// A configuration of another type gives false and leaves the view as it was.
bool UIListContentView::take(const UIContentConfiguration& configuration) {
  auto own = configuration.as<UIListContentConfiguration>();
  if (own) setConfiguration(std::move(*own));
  return own.has_value();
}

Ref<UILabel> UIListContentView::textLabel() const { return textLabel_; }
Ref<UILabel> UIListContentView::secondaryTextLabel() const { return secondaryTextLabel_; }

// Pure calculation, which changes no view: the rectangles start at the leading top corner, margins
// included. A width smaller than the margins leaves a room of 0, not a negative one.
UIListContentView::Arrangement UIListContentView::arrange(CGFloat width) const {
  auto margins = directionalLayoutMargins();
  auto room = std::max<CGFloat>(width - margins.leading - margins.trailing, 0);
  Arrangement place;
  auto image = imageView_->image();
  if (image) place.image.size = imageView_->sizeThatFits({});
  bool isImageAbove = isAccessibilityCategory(traitCollection().preferredContentSizeCategory);  // texts need the width
  CGSize size;
  if (!image || isImageAbove) {
    auto texts = arrangeTexts(room, place);
    // Half the padding is enough between image and texts when they are stacked: an image 40 high
    // with a padding of 16 puts the texts at 48. Without an image they start at 0.
    auto top = image ? place.image.height() + configuration_.imageToTextPadding / 2 : 0;
    for (auto* rect : {&place.text, &place.secondaryText}) rect->origin.y += top;
    size = {std::max(place.image.width(), texts.width), top + texts.height};
  } else {
    // Symbols have a column of their own, so that texts begin below each other.
    constexpr CGFloat symbolColumn = 1.5;  // of the font's size
    bool isSymbol = image->baselineOffsetFromBottom().has_value();
    // With a font of 17 points the column is 25.5 wide: a symbol of 20 is widened to that, one of
    // 30 keeps its width and pushes its texts further in. Images without a baseline are not
    // widened.
    if (isSymbol)
      place.image.size.width = std::max(place.image.width(), symbolColumn * textLabel_->font()->pointSize());
    auto x = place.image.width() + configuration_.imageToTextPadding;
    auto texts = arrangeTexts(std::max<CGFloat>(room - x, 0), place);
    size = {x + texts.width, std::max(place.image.height(), texts.height)};
    // The lower of the two is centred on the higher: an image of 40 beside texts of 20 gives a
    // height of 40, the image at 0 and the texts at 10.
    place.image.origin.y = (size.height - place.image.height()) / 2;
    for (auto* rect : {&place.text, &place.secondaryText}) *rect = rect->offsetBy(x, (size.height - texts.height) / 2);
  }
  for (auto* rect : {&place.image, &place.text, &place.secondaryText})
    *rect = rect->offsetBy(margins.leading, margins.top);
  place.size = {margins.leading + size.width + margins.trailing, margins.top + size.height + margins.bottom};
  return place;
}

// Writes both text rectangles into place, relative to the corner of the texts, and returns the
// size they take together. arrange then moves them past image and margins.
CGSize UIListContentView::arrangeTexts(CGFloat width, Arrangement& place) const {
  constexpr CGFloat greatest = std::numeric_limits<CGFloat>::max(), lineSpacing = 2, columnSpacing = 12;
  auto isThere = [](const UILabel& label) { return !label.text().value_or("").empty(); };
  // Measures on unlimited width first and wraps only a text that is wider than the room. An empty
  // label takes no space at all.
  auto fit = [&](const UILabel& label) {
    if (!isThere(label)) return CGSize();
    auto size = label.sizeThatFits({greatest, greatest});
    return size.width > width ? label.sizeThatFits({width, greatest}) : size;
  };
  auto &text = place.text, &secondaryText = place.secondaryText;
  text = {{}, fit(*textLabel_)};
  secondaryText = {{}, fit(*secondaryTextLabel_)};
  bool areBothThere = isThere(*textLabel_) && isThere(*secondaryTextLabel_);
  // With texts of 60 and 80 this is 152: in a room of 200 they stand side by side, the second from
  // 120 to 200, and in a room of 150 below each other.
  auto widthOfBoth = text.width() + columnSpacing + secondaryText.width();
  if (areBothThere && configuration_.prefersSideBySideTextAndSecondaryText && widthOfBoth <= width) {
    // Brings the first baselines to one height: at 16 and 13 the second text goes down by 3, at 13
    // and 16 the first one does.
    auto isLower = textLabel_->firstBaselineFromTop() - secondaryTextLabel_->firstBaselineFromTop();
    // The intrinsic size is asked with the greatest number, where aligning to the far end would
    // make the row endless. Taking margins off that number does not change it, as they vanish in
    // rounding, so the comparison still holds.
    auto end = width == greatest ? widthOfBoth : width;
    text.origin.y = std::max<CGFloat>(-isLower, 0);
    secondaryText.origin = {end - secondaryText.width(), std::max<CGFloat>(isLower, 0)};
    return {end, std::max(text.maxY(), secondaryText.maxY())};
  }
  // Stacked texts of 20 and 16 take 38 with the spacing; if one is missing, the spacing goes too.
  secondaryText.origin.y = text.height() + (areBothThere ? lineSpacing : 0);
  return {std::max(text.width(), secondaryText.width()), secondaryText.maxY()};
}

CGSize UIListContentView::sizeThatFits(CGSize size) const {
  auto fitting = arrange(size.width).size;
  // A word that cannot be wrapped or a wide image may need more than was offered, so the width is
  // capped; the height is that of the arrangement.
  return {std::min(fitting.width, size.width), fitting.height};
}
CGSize UIListContentView::intrinsicContentSize() const { return arrange(std::numeric_limits<CGFloat>::max()).size; }

void UIListContentView::layoutSubviews() {
  UIView::layoutSubviews();
  auto place = arrange(bounds().width());
  // Centres the content in the height of the view. If it is higher than the view, top is negative
  // and it sticks out equally above and below.
  auto top = (bounds().height() - place.size.height) / 2;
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
// The argument is not read, so setConfiguration can pass the view itself to ask for the same two
// steps.
void UIListContentView::subviewDidInvalidateIntrinsicContentSize(UIView&) {
  setNeedsLayout();
  invalidateIntrinsicContentSize();
}

}
