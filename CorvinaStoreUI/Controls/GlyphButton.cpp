#include "CorvinaStoreUI/Controls/GlyphButton.h"

#include <algorithm>
#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
#include "CorvinaStoreUI/Primitives/Geometry.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Layout/NSLayoutConstraint.h"
#include "Platform/UIKit/Layout/UIStackView.h"
#include "Platform/UIKit/UIImageView.h"
#include "Platform/UIKit/UIVisualEffect.h"
#include "Platform/UIKit/UIVisualEffectView.h"

namespace CorvinaStoreUI {

void GlyphButton::init(CGRect frame, Glyph glyph, Glyph::Color color, Style style, Layout layout,
                       AutolayoutMode autolayoutMode) {
  glyph_ = std::move(glyph);
  color_ = std::move(color);
  style_ = style;
  platterFillColor_ = UIColor::secondarySystemBackground();
  DynamicTypeButton::init(frame);
  setAdjustsImageWhenHighlighted(false);

  blurView_ = make<UIVisualEffectView>(make<UIBlurEffect>(UIBlurEffectStyle::systemUltraThinMaterialDark));
  fillView_ = make<UIView>(CGRect{});
  glyphView_ = make<UIImageView>(CGRect{});
  for (const auto& view : {Ref<UIView>(blurView_), fillView_, Ref<UIView>(glyphView_)}) {
    view->setUserInteractionEnabled(false);
    addSubview(view);
  }
  blurView_->setClipsToBounds(true);
  if (layout == Layout::glyphAndTitle) buildTitle();
  if (autolayoutMode == AutolayoutMode::navBar) constrainForBar();
  updateBackground();
}

void GlyphButton::buildTitle() {
  titleView_ = make<UILabel>(CGRect{});
  titleView_->setFont(UIFont::systemFont(Glyph::HeaderButtons::headerButtonsPointSize, UIFontWeight::bold));
  titleView_->setTextColor(UIColor::tintColor());
  titleView_->setHidden(true);
  stack_ = make<UIStackView>(UIStackView::Axis::horizontal, UIStackView::Alignment::center, 3);
  stack_->setLayoutMarginsRelativeArrangement(true);
  stack_->setUserInteractionEnabled(false);
  addArrangedSubviews(*stack_, {glyphView_, titleView_});
  addSubview(stack_);
}

void GlyphButton::constrainForBar() {
  setTranslatesAutoresizingMaskIntoConstraints(false);
  std::vector<Ref<NSLayoutConstraint>> constraints{heightAnchor().constraintEqualToConstant(navBarSize.height)};
  if (!stack_) {
    constraints.push_back(widthAnchor().constraintEqualToConstant(navBarSize.width));
  } else {
    stack_->setTranslatesAutoresizingMaskIntoConstraints(false);
    constraints.push_back(stack_->centerYAnchor().constraintEqualTo(centerYAnchor()));
    constraints.push_back(stack_->centerXAnchor().constraintEqualTo(centerXAnchor()));
    constraints.push_back(widthAnchor().constraintGreaterThanOrEqualToConstant(navBarSize.width));
    constraints.push_back(widthAnchor().constraintGreaterThanOrEqualTo(stack_->widthAnchor()));
    constraints.push_back(withPriority(widthAnchor().constraintEqualTo(stack_->widthAnchor()), 750));
  }
  NSLayoutConstraint::activate(constraints);
}

void GlyphButton::setGlyph(Glyph glyph) {
  if (std::exchange(glyph_, glyph) != glyph) updateGlyphImage();
}
void GlyphButton::setColor(Glyph::Color color) {
  color_ = std::move(color);
  updateGlyphImage();
}

void GlyphButton::setCustomTitle(std::optional<std::string> title) {
  customTitle_ = std::move(title);
  if (!titleView_) return;
  const auto hasTitle = customTitle_ && !customTitle_->empty();
  titleView_->setText(hasTitle ? customTitle_ : std::nullopt);
  titleView_->setHidden(!hasTitle);
  stack_->setDirectionalLayoutMargins(hasTitle ? NSDirectionalEdgeInsets{.leading = 5, .trailing = 10}
                                               : NSDirectionalEdgeInsets{});
}

void GlyphButton::setBlurEffect(Ref<UIVisualEffect> effect) { blurView_->setEffect(std::move(effect)); }
void GlyphButton::setStyle(Style style) {
  if (std::exchange(style_, style) != style) updateBackground();
}
void GlyphButton::setPlatterFillColor(Ref<UIColor> color) {
  platterFillColor_ = std::move(color);
  updateBackground();
}
std::optional<std::string> GlyphButton::vevGroupName() const { return blurView_->groupName(); }
void GlyphButton::setVevGroupName(std::optional<std::string> name) { blurView_->setGroupName(std::move(name)); }

void GlyphButton::updateBackground() {
  blurView_->setHidden(style_ != Style::blurryBackground);
  fillView_->setHidden(style_ != Style::filledBackground);
  fillView_->setBackgroundColor(platterFillColor_);
  updateGlyphImage();
}

void GlyphButton::updateGlyphImage() {
  glyphView_->setImage(glyph_.image(color_));
  setNeedsLayout();
}

void GlyphButton::layoutSubviews() {
  DynamicTypeButton::layoutSubviews();
  const auto bounds = this->bounds();
  for (const auto& platter : {Ref<UIView>(blurView_), fillView_}) {
    platter->setFrame(bounds);
    platter->layer()->setCornerRadius(std::min(bounds.width(), bounds.height()) / 2);
  }
  if (stack_) return;
  const auto size = glyphView_->sizeThatFits(bounds.size);
  glyphView_->setFrame({roundedToScaleOf((bounds.width() - size.width) / 2, *this),
                        roundedToScaleOf((bounds.height() - size.height) / 2, *this), size.width, size.height});
}

void GlyphButton::stateDidChange() {
  DynamicTypeButton::stateDidChange();
  setAlpha(isHighlighted() ? 0.5 : 1);
}

}
