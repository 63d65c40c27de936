/*
 * Draws one segment from three layers: a stretched background image, a glyph and a label. Style,
 * position and item are fixed in init; afterwards the control state changes the look. Both a new
 * state and new traits end in updateAppearance, which picks colours, background image and
 * accessibility traits together. The segment takes no touches itself, so its state has to be set
 * from outside.
 */
#include "CorvinaStoreUI/Controls/Mac/ControlSegment.h"

#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Graphics/CGPath.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/UIImageView.h"

namespace CorvinaKit::CorvinaStoreUI {

using Style = MacSegmentedControl::Style;
// The title insets also make up the size: a title of 40 by 16 asks for 64 by 20.
constexpr UIEdgeInsets titleInsets{1, 12, 3, 12}, capInsets{5, 6, 6, 6};

void ControlSegment::init(Style style, Position position, const MacSegmentedControl::Item& item) {
  style_ = style;
  position_ = position;
  UIView::init();
  backgroundImageView_ = make<UIImageView>(CGRect{});
  glyphImageView_ = make<UIImageView>(CGRect{});
  // As a template the glyph takes the tint that updateAppearance chooses for the state.
  glyphImageView_->setImage(item.glyph ? item.glyph->withRenderingMode(UIImageRenderingMode::alwaysTemplate) : nullptr);
  glyphImageView_->setContentMode(ContentMode::center);
  label_ = make<UILabel>(CGRect{});
  label_->setFont(UIFont::systemFont(13));
  label_->setTextAlignment(NSTextAlignment::center);
  // A glyph takes precedence over the title, which then remains as the accessibility label alone.
  label_->setText(item.glyph ? std::nullopt : item.title);
  addSubviews(*this, {backgroundImageView_, glyphImageView_, label_});
  setUserInteractionEnabled(false);
  setAccessibilityElement(true);
  setAccessibilityLabel(item.title);
  // Draws the initial state, since setControlState returns early for a state equal to the current
  // one.
  updateAppearance();
}

bool ControlSegment::hasTitle() const { return label_->text() && !label_->text()->empty(); }

void ControlSegment::setControlState(ControlState state) {
  if (controlState_ == state) return;
  controlState_ = state;
  updateAppearance();
}

std::optional<std::string> ControlSegment::backgroundAssetName() const {
  // Without a selection this style has no background, not even while highlighted.
  if (style_ == Style::clear && !controlState_.isSelected) return {};
  // Positions follow the reading direction but the images don't: from right to left, a segment at
  // Position::left lies at the right end and needs the image for that side.
  const auto sides =
      isRightToLeft() ? std::pair(Position::right, Position::left) : std::pair(Position::left, Position::right);
  const auto position = position_ == Position::middle ? position_
                        : position_ == Position::left ? sides.first
                                                      : sides.second;
  // The order of the suffixes is part of the asset names. With bare case names, a selected and
  // inactive chrome segment in the middle asks for chrome-middle-selected-inactive.
  return caseName(style_) + "-" + caseName(position) + (controlState_.isSelected ? "-selected" : "") +
         (controlState_.isHighlighted ? "-highlighted" : "") + (controlState_.isInactive ? "-inactive" : "");
}

void ControlSegment::updateAppearance() {
  const auto [isSelected, isHighlighted, isInactive] = controlState_;
  // Black of the first opacity in light mode, white of the second in dark mode.
  const auto shade = [](CGFloat inLight, CGFloat inDark) {
    return UIColor::dynamic(UIColor::white(0, inLight), UIColor::white(1, inDark));
  };
  const auto onSelection = UIColor::dynamic(UIColor::white(), UIColor::black());
  // The order decides when several flags are set: selected comes before highlighted, and
  // highlighted before inactive.
  glyphImageView_->setTintColor(isSelected      ? onSelection
                                : isHighlighted ? UIColor::label()
                                : isInactive    ? shade(0.3, 0.2)
                                                : shade(0.5, 0.4));
  // In an inactive window a chrome title is faint, except while an unselected segment is
  // highlighted. A selected one is faint either way.
  const auto isFaint = isInactive && style_ == Style::chrome && (isSelected || !isHighlighted);
  label_->setTextColor(
      isFaint       ? UIColor::tertiaryLabel()
      : !isSelected ? UIColor::label()
                    : UIColor::dynamic(UIColor::white(), isInactive ? UIColor::systemBackground() : UIColor::label()));
  // No name and no image of that name end alike: the old background is cleared.
  const auto name = backgroundAssetName();
  const auto background = name ? UIImage::named(*name) : nullptr;
  // The caps keep their size and the middle stretches, so the corners aren't distorted when the
  // segment is wider than the image.
  backgroundImageView_->setImage(background ? background->resizable(capInsets) : nullptr);
  setAccessibilityTraits(UIAccessibilityTraits::button |
                         (isSelected ? UIAccessibilityTraits::selected : UIAccessibilityTraits::none));
}

CGSize ControlSegment::sizeThatFits(CGSize size) const {
  // The glyph gets the title's insets as well, so both kinds of segment have the same margins.
  const auto content = hasTitle() ? label_->sizeThatFits(size) : glyphImageView_->sizeThatFits(size);
  return {content.width + titleInsets.left + titleInsets.right, content.height + titleInsets.top + titleInsets.bottom};
}

void ControlSegment::layoutSubviews() {
  UIView::layoutSubviews();
  backgroundImageView_->setFrame(bounds());
  glyphImageView_->setFrame(bounds());
  label_->setFrame(bounds().inset(titleInsets));
}

void ControlSegment::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UIView::traitCollectionDidChange(previous);
  // Colours adapt by themselves, but the choice of the background image depends on the layout
  // direction and has to be made again.
  updateAppearance();
}

std::optional<CGPath> ControlSegment::accessibilityPath() const {
  // Converted at each request, so the path follows a segment that has moved.
  return CGPath::roundedRect(convertTo(bounds(), nullptr), 4);
}

}
