/*
 * Shows a title and an image, taken from a configuration or from values per state, and places them
 * by insets and alignment. Changes of content end in contentDidChange, which refreshes the
 * subviews and asks for layout, drawing and a new size; changes of state, traits or tint run
 * updateConfiguration first. Label and image view are made only when needed, so measuring calls
 * showContent beforehand. Size, layout and baselines then share insets and imageSize, and places
 * gives the frames.
 */
#include "Platform/UIKit/Controls/UIButton.h"

#include <algorithm>
#include <utility>

#include "Platform/Foundation/SystemText.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/UIImageView.h"

namespace CorvinaKit {

namespace {
constexpr CGFloat titleSize = 15, pushButtonHeight = 28, pushButtonRadius = 6;
constexpr UIEdgeInsets pushButtonInsets{4, 12, 4, 12};
}

void UIButton::init(CGRect frame) {
  UIControl::init(frame);
  isPointerInteractionEnabled_ = true;
  setAccessibilityElement(true);
  setAccessibilityTraits(UIAccessibilityTraits::button);
}

void UIButton::init(const Configuration& configuration, Ref<UIAction> primaryAction) {
  init(CGRect());
  auto own = configuration;
  if (primaryAction) {
    // The action only fills gaps: a title, plain or attributed, or an image in the configuration
    // wins over its own.
    if (!own.title && !own.attributedTitle && !primaryAction->title().empty()) own.title = primaryAction->title();
    if (!own.image) own.image = primaryAction->image();
    addAction(primaryAction, Event::primaryActionTriggered);
  }
  setConfiguration(own);
}

void UIButton::setButtonType(ButtonType type) {
  type_ = type;
  // Overwrites insets that were set earlier, so a push button's own insets have to be set after
  // its type.
  if (isPushButton()) contentEdgeInsets_ = pushButtonInsets;
  contentDidChange();
}
bool UIButton::isPushButton() const { return type_ == ButtonType::macPush || type_ == ButtonType::macProminent; }

// Includes primaryActionTriggered, the event under which init adds its action.
std::uint32_t UIButton::eventsOfTap() const { return Event::touchUpInside | Event::primaryActionTriggered; }

// What it shows

UIButton::Values& UIButton::values(std::uint32_t state) { return state & State::disabled ? disabled_ : normal_; }

// A disabled title comes first, then the configuration, where an attributed title covers the plain
// one. Without a disabled title, a disabled button shows the same as an enabled one.
std::optional<std::string> UIButton::title(std::uint32_t state) const {
  if (state & State::disabled && disabled_.title) return disabled_.title;
  if (!configuration_) return normal_.title;
  return configuration_->attributedTitle ? configuration_->attributedTitle->string() : configuration_->title;
}
void UIButton::setTitle(std::optional<std::string> title, std::uint32_t state) {
  // With a configuration the normal title lives there, while that for the disabled state stays in
  // disabled_. The attributed title has to go, or title would still prefer it to the new one.
  if (configuration_ && !(state & State::disabled)) {
    configuration_->title = std::move(title);
    configuration_->attributedTitle = nullptr;
  } else {
    values(state).title = std::move(title);
  }
  contentDidChange();
}
Ref<UIImage> UIButton::image(std::uint32_t state) const {
  if (state & State::disabled && disabled_.image) return disabled_.image;
  return configuration_ ? configuration_->image : normal_.image;
}
// Chooses between configuration and values as setTitle does.
void UIButton::setImage(Ref<UIImage> image, std::uint32_t state) {
  (configuration_ && !(state & State::disabled) ? configuration_->image : values(state).image) = std::move(image);
  contentDidChange();
}
void UIButton::setTitleColor(Ref<UIColor> color, std::uint32_t state) {
  values(state).titleColor = std::move(color);
  contentDidChange();
}
void UIButton::setPreferredSymbolConfiguration(UIImageSymbolConfiguration configuration,
                                               std::uint32_t forImageInState) {
  values(forImageInState).symbolConfiguration = std::move(configuration);
  contentDidChange();
}

std::optional<UIButton::Configuration> UIButton::configuration() const { return configuration_; }
void UIButton::setConfiguration(std::optional<Configuration> configuration) {
  configuration_ = std::move(configuration);
  // Called from within updateConfiguration it only stores the value; the run under way ends with
  // contentDidChange, which shows it.
  if (isUpdatingConfiguration_) return;
  runUpdateConfiguration();
}

// A subclass that overrides it decides itself how a pressed or disabled button looks.
void UIButton::updateConfiguration() { fadesByItself_ = true; }

void UIButton::runUpdateConfiguration() {
  if (!std::exchange(isUpdatingConfiguration_, true)) {
    // Only the base updateConfiguration sets it again. After an override that doesn't call the
    // base it stays false, and neither title, image nor background is faded here.
    fadesByItself_ = false;
    performAsCurrent([&] { updateConfiguration(); });
    isUpdatingConfiguration_ = false;
  }
  contentDidChange();
}

void UIButton::stateDidChange() {
  UIControl::stateDidChange();
  runUpdateConfiguration();
}
void UIButton::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UIControl::traitCollectionDidChange(previous);
  runUpdateConfiguration();
}
void UIButton::tintColorDidChange() {
  UIControl::tintColorDidChange();
  runUpdateConfiguration();
}

void UIButton::contentDidChange() {
  showContent();
  setNeedsLayout();
  setNeedsDisplay();
  invalidateIntrinsicContentSize();
}
void UIButton::subviewDidInvalidateIntrinsicContentSize(UIView& subview) {
  if (isShowingContent_) return;  // whoever changes the content says so
  // A new size of the label changes that of the button; one of another subview is left to the base
  // class.
  if (&subview != titleLabel_.get()) return UIControl::subviewDidInvalidateIntrinsicContentSize(subview);
  setNeedsLayout();
  invalidateIntrinsicContentSize();
}

bool UIButton::hasTitle() const { return !title(state()).value_or("").empty(); }

// With a configuration the title colours per state don't count. Without one, the disabled colour
// comes first, then the normal one, then that of the type.
Ref<UIColor> UIButton::foregroundColor() const {
  if (configuration_) return configuration_->baseForegroundColor ? configuration_->baseForegroundColor : tintColor();
  if (!isEnabled() && disabled_.titleColor) return disabled_.titleColor;
  if (normal_.titleColor) return normal_.titleColor;
  if (type_ == ButtonType::macPush) return UIColor::label();
  return type_ == ButtonType::macProminent ? UIColor::white() : tintColor();
}

UILabel& UIButton::label() const {
  if (!titleLabel_) {
    titleLabel_ = make<UILabel>();
    titleLabel_->setFont(UIFont::systemFont(titleSize));
    titleLabel_->setBaselineAdjustment(UILabel::BaselineAdjustment::alignCenters);
    // Decided once, when the label is made; the text style lets its font follow the text size that
    // the user has chosen.
    if (configuration_) {
      titleLabel_->setFont(UIFont::preferredFont(UIFontTextStyle::subheadline, traitCollection()));
      titleLabel_->setAdjustsFontForContentSizeCategory(true);
    }
    // Measuring is const but may be the first to need the label, and adding a subview is not
    // const.
    const_cast<UIButton*>(this)->addSubview(titleLabel_);
  }
  return *titleLabel_;
}

void UIButton::showContent() const {
  // Stops nested calls. While it is set, subviewDidInvalidateIntrinsicContentSize also ignores
  // what the subviews report, which would otherwise ask for a new size during measuring.
  if (std::exchange(isShowingContent_, true)) return;
  performAsCurrent([&] {
    // An existing label or image view is updated even if there is nothing to show, so that the old
    // content goes away.
    if (titleLabel_ || hasTitle()) showTitle();
    if (imageView_ || image(state())) showImage();
  });
  isShowingContent_ = false;
}

void UIButton::showTitle() const {
  using Key = NSAttributedStringKey;
  auto& label = this->label();
  // The transformer may change this font and colour; both are applied further down.
  Configuration::TitleStyle style{label.font(), foregroundColor()};
  auto text = title(state());
  Ref<NSAttributedString> attributed;
  if (configuration_) {
    // A title that wraps by words may have as many lines as it needs, which is what 0 means to a
    // label.
    if (configuration_->titleLineBreakMode == NSLineBreakMode::byWordWrapping) label.setNumberOfLines(0);
    label.setLineBreakMode(configuration_->titleLineBreakMode);
    if (configuration_->titleTextAttributesTransformer) configuration_->titleTextAttributesTransformer(style);
    // A title for the disabled state is plain, and the configuration's attributed one must not
    // cover it.
    attributed = isEnabled() || !disabled_.title ? configuration_->attributedTitle : nullptr;
    if (style.font != label.font() && text) {
      auto value = attributed ? attributed->value() : AttributedString(*text);
      // Runs that bring a font of their own keep it; the transformer's font goes to the rest.
      for (auto& run : value.runs(Key::font, value.fullRange()))
        if (!run.value) value.addAttribute(Key::font, style.font, run.range);
      attributed = make<NSAttributedString>(std::move(value));
    }
  }
  if (attributed) {
    // Compares the values and not the objects, because attributed may have been made anew just
    // above with the same content.
    auto shown = label.attributedText();
    if (!shown || !(shown->value() == attributed->value())) label.setAttributedText(attributed);
  } else {
    label.setText(text);
  }
  label.setTextColor(style.color);
  // A custom button without a configuration doesn't fade its title when pressed. Nor does a
  // disabled one that has a colour for that state, as the colour shows it already.
  bool isPressed = isHighlighted() && (configuration_ || type_ != ButtonType::custom);
  bool isPale = !isEnabled() && !disabled_.titleColor;
  // The label's disabled look serves for pressed too.
  label.setEnabled(!fadesByItself_ || !(isPressed || isPale));
}

void UIButton::showImage() const {
  if (!imageView_) {
    imageView_ = make<UIImageView>();
    imageView_->setContentMode(ContentMode::scaleAspectFit);
    const_cast<UIButton*>(this)->addSubview(imageView_);
  }
  // The disabled state's own symbols come first, then the configuration's, then the normal ones,
  // which also serve a disabled button that has none.
  auto symbols = !isEnabled() && disabled_.symbolConfiguration ? disabled_.symbolConfiguration
                 : configuration_ && configuration_->preferredSymbolConfigurationForImage
                     ? configuration_->preferredSymbolConfigurationForImage
                     : normal_.symbolConfiguration;
  imageView_->setImage(image(state()));
  imageView_->setPreferredSymbolConfiguration(symbols);
  // For the other types the image view's tint is left alone.
  if (configuration_ || type_ == ButtonType::macPush || type_ == ButtonType::macProminent)
    imageView_->setTintColor(foregroundColor());
  // An image made for the disabled state isn't faded on top of that.
  bool isPale = (isHighlighted() && adjustsImageWhenHighlighted_) || (!isEnabled() && !disabled_.image);
  imageView_->setAlpha(fadesByItself_ && isPale ? contentDisabledAlpha : 1);
}

// Makes the label even without a title and places it at once, so its frame can be read before the
// next layout.
Ref<UILabel> UIButton::titleLabel() {
  label();
  placeContent();
  return titleLabel_;
}
Ref<UIImageView> UIButton::imageView() {
  if (!imageView_) showImage();
  placeContent();
  return imageView_;
}

// Where it stands

UIButton::Insets UIButton::insets() const {
  if (!configuration_) return {contentEdgeInsets_, imageEdgeInsets_, titleEdgeInsets_};
  // Leading and trailing become left and right here, by the direction of the layout.
  auto content = resolved(configuration_->contentInsets, effectiveUserInterfaceLayoutDirection());
  // The padding counts only between two things: without a title or an image it is 0.
  return {.content = content, .between = hasTitle() && imageSize().width > 0 ? configuration_->imagePadding : 0};
}
// Relies on showContent having made the image view if there is an image.
CGSize UIButton::imageSize() const { return image(state()) ? imageView_->sizeThatFits({}) : CGSize(); }

// Width 0: as wide as it likes.
CGSize UIButton::fittingSize(CGFloat width) const {
  showContent();
  auto insets = this->insets();
  auto image = imageSize();
  // All that the title can't have. Of a width of 200, an image of 20, a gap of 8 and insets of 12
  // on both sides leave it 148. It is then given at least 1, since 0 would mean no limit.
  auto other = image.width + insets.between + insets.content.left + insets.content.right;
  auto title =
      hasTitle() ? titleLabel_->sizeThatFits({width > 0 ? std::max<CGFloat>(width - other, 1) : 0, 0}) : CGSize();
  auto height = std::max(image.height, title.height) + insets.content.top + insets.content.bottom;
  // A push button without a configuration is at least 28 high: content of 16 with insets of 4
  // above and below would make only 24.
  return {title.width + other, isPushButton() && !configuration_ ? std::max(height, pushButtonHeight) : height};
}
CGSize UIButton::intrinsicContentSize() const { return fittingSize(0); }
CGSize UIButton::sizeThatFits(CGSize size) const {
  showContent();
  // The offered width matters only to a title that may take several lines, and from 1e6 on it
  // counts as unlimited.
  bool wraps = hasTitle() && titleLabel_->numberOfLines() != 1;
  return fittingSize(wraps && size.width < 1e6 ? size.width : 0);
}

UIButton::Places UIButton::places(CGRect bounds) const {
  using Alignment = ContentHorizontalAlignment;
  auto [content, imageInsets, titleInsets, between] = insets();
  auto area = bounds.inset(content);
  auto atLeast0 = [](CGFloat length) { return std::max<CGFloat>(length, 0); };
  auto image = imageSize(), title = CGSize();
  // The image has the first claim on the room; the title shares what is left.
  image = {std::min(image.width, atLeast0(area.width() - imageInsets.left - imageInsets.right)),
           std::min(image.height, atLeast0(area.height() - imageInsets.top - imageInsets.bottom))};
  if (hasTitle()) {
    auto room = area.width() - image.width - between - titleInsets.left - titleInsets.right;
    bool shrinks = titleLabel_->adjustsFontSizeToFitWidth() && titleLabel_->numberOfLines() == 1;  // into all the room
    // A title that can shrink is measured without a limit and then cut to the room, which leaves
    // the shrinking to the label.
    title = titleLabel_->sizeThatFits({shrinks ? 0 : std::max<CGFloat>(room, 1), 0});
    title.width = std::min(title.width, atLeast0(room));
    // Several lines are cut to the height of the area, but not below one line of the font.
    if (titleLabel_->numberOfLines() != 1)
      title.height = std::min(title.height, std::max(area.height() - titleInsets.top - titleInsets.bottom,
                                                     titleLabel_->font()->lineHeight()));
  }

  bool isMirrored = isRightToLeft();
  // Counted from the leading edge; place turns it into an x. In an area 100 wide, an image of 20,
  // a gap of 6 and a title of 50 leave 24 free, so centred content starts at 12.
  auto free = area.width() - image.width - between - title.width, start = free / 2;
  auto alignment = contentHorizontalAlignment();
  if (alignment != Alignment::center) {
    bool isDirected = alignment == Alignment::leading || alignment == Alignment::trailing;
    bool isNear = alignment == Alignment::leading || alignment == Alignment::left;
    // Leading is 0 and trailing all the free room in both directions. Left and right are fixed
    // sides, so when mirrored they change places: left then needs the whole free room, because
    // counting starts at the right.
    start = isNear == (isDirected || !isMirrored) ? 0 : free;
  }
  bool isImageFirst = !configuration_ || configuration_->imagePlacement == Configuration::ImagePlacement::leading;
  auto place = [&](CGSize size, CGFloat from, CGFloat dx, CGFloat dy) {
    // Mirrored, an image 20 wide that starts at 12 in an area from 0 to 100 stands at x = 68.
    auto x = isMirrored ? area.maxX() - from - size.width : area.minX() + from;
    auto y = area.midY() - size.height / 2;
    return CGRect({roundToViewScale(x + dx, *this), roundToViewScale(y + dy, *this)}, size);
  };
  // The image moves by half the difference of its insets, the title by the whole of its left and
  // top: a left inset of 10 alone shifts the one by 5 and the other by 10.
  return {place(image, isImageFirst ? start : start + title.width + between, (imageInsets.left - imageInsets.right) / 2,
                (imageInsets.top - imageInsets.bottom) / 2),
          place(title, isImageFirst ? start + image.width + between : start, titleInsets.left, titleInsets.top)};
}

void UIButton::placeContent() const {
  showContent();
  auto places = this->places(bounds());
  if (titleLabel_) titleLabel_->setFrame(places.title);
  if (imageView_) imageView_->setFrame(places.image);
}
void UIButton::layoutSubviews() {
  UIControl::layoutSubviews();
  placeContent();
}

// Before its first layout it answers for the size that it would like.
CGFloat UIButton::firstBaselineFromTop() const {
  showContent();
  auto size = bounds().height() > 0 ? bounds() : CGRect({}, fittingSize(0));
  auto places = this->places(size);
  if (hasTitle()) return places.title.minY() - size.minY() + titleLabel_->firstBaselineFromTop();
  // Without a title the image gives the baseline, and with neither the lower edge of the button
  // does.
  if (imageSize().height > 0) return places.image.maxY() - size.minY() - imageView_->lastBaselineFromBottom();
  return size.height();
}
CGFloat UIButton::lastBaselineFromBottom() const {
  showContent();
  // The same size as in firstBaselineFromTop, so that both baselines belong to one arrangement.
  auto size = bounds().height() > 0 ? bounds() : CGRect({}, fittingSize(0));
  auto places = this->places(size);
  if (hasTitle()) return size.maxY() - places.title.maxY() + titleLabel_->lastBaselineFromBottom();
  if (imageSize().height > 0) return size.maxY() - places.image.maxY() + imageView_->lastBaselineFromBottom();
  return 0;
}

void UIButton::draw(CGRect) {
  auto* context = UIGraphicsGetCurrentContext();
  if (!context) return;
  Ref<UIColor> color;
  CGFloat radius = 0;
  if (configuration_) {
    color = configuration_->baseBackgroundColor ? configuration_->baseBackgroundColor
                                                : configuration_->background.backgroundColor;
    // Half the shorter side makes the ends of a capsule round: 14 for a button of 80 by 28.
    radius = configuration_->cornerStyle == Configuration::CornerStyle::capsule
                 ? std::min(bounds().width(), bounds().height()) / 2
                 : configuration_->background.cornerRadius;
  } else if (isPushButton()) {
    color = type_ == ButtonType::macProminent ? tintColor() : UIColor::secondarySystemFill();
    radius = pushButtonRadius;
  }
  // Plain buttons, and configurations without a colour, get no background.
  if (!color) return;
  auto fill = color->cgColor();
  // Only disabling fades the background; a press changes just title and image.
  if (fadesByItself_ && !isEnabled()) fill.alpha *= contentDisabledAlpha;
  context->setFillColor(fill);
  context->fill(CGPath::roundedRect(bounds(), radius));
}

// The rest

Ref<UIMenu> UIButton::menu() const { return menu_; }
void UIButton::setMenu(Ref<UIMenu> menu) {
  menu_ = std::move(menu);
  // The button answers for a menu only while it has one.
  setContextMenuInteractionEnabled(menu_ != nullptr);
}
Ref<UIContextMenuConfiguration> UIButton::contextMenuInteraction(UIContextMenuInteraction& interaction,
                                                                 CGPoint location) {
  if (!menu_) return UIControl::contextMenuInteraction(interaction, location);
  // Holds the menu itself, so a later setMenu doesn't change what this configuration gives out.
  auto menu = [menu = menu_](auto&) { return menu; };
  return make<UIContextMenuConfiguration>("", nullptr, menu);
}

std::optional<std::string> UIButton::accessibilityLabel() const {
  if (const auto label = UIControl::accessibilityLabel()) return label;
  const auto title = this->title(state());
  // A button with a menu but no title would have no name to be read out, so it gets a general one.
  // A label that was set goes before both.
  const bool isMenuAlone = menu_ && title.value_or("").empty();
  return isMenuAlone ? systemText("More Actions") : title;
}
std::uint32_t UIButton::accessibilityTraits() const {
  // Worked out at each call, so it follows the selection without being stored.
  return UIControl::accessibilityTraits() | (isSelected() ? UIAccessibilityTraits::selected : 0);
}

void UIButton::setContentEdgeInsets(UIEdgeInsets insets) {
  // exchange returns the old insets, so equal ones cause no work. These are part of the button's
  // size, hence the full update.
  if (std::exchange(contentEdgeInsets_, insets) != insets) contentDidChange();
}
void UIButton::setImageEdgeInsets(UIEdgeInsets insets) {
  // A new layout is enough, because fittingSize leaves the insets of image and title out.
  if (std::exchange(imageEdgeInsets_, insets) != insets) setNeedsLayout();
}
UIEdgeInsets UIButton::titleEdgeInsets() const { return titleEdgeInsets_; }
void UIButton::setTitleEdgeInsets(UIEdgeInsets insets) {
  if (std::exchange(titleEdgeInsets_, insets) != insets) setNeedsLayout();
}
void UIButton::setAdjustsImageWhenHighlighted(bool adjusts) {
  adjustsImageWhenHighlighted_ = adjusts;
  // Only the image's alpha depends on this, so neither layout nor size is asked for.
  showContent();
}
bool UIButton::isPointerInteractionEnabled() const { return isPointerInteractionEnabled_; }
void UIButton::setPointerInteractionEnabled(bool isEnabled) { isPointerInteractionEnabled_ = isEnabled; }
UIButton::Role UIButton::role() const { return role_; }
void UIButton::setRole(Role role) { role_ = role; }

}
