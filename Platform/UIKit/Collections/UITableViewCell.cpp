/*
 * Shows one table row: a selection background at the back, then the content, a separator and, at
 * the trailing edge, an accessory. The accessory is the caller's view or else the built-in
 * indicator, which accessory() decides for measuring and layout alike. Both also share
 * contentWidth, so text is measured at the width it later gets.
 */
#include "Platform/UIKit/Collections/UITableViewCell.h"

#include <algorithm>
#include <utility>

#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Collections/CellAccessoryView.h"
#include "Platform/UIKit/Collections/UIListContentConfiguration.h"

namespace CorvinaKit {

namespace {
constexpr CGFloat leastHeight = 44;
}

void UITableViewCell::init(Style style, const std::string& reuseIdentifier) {
  UIView::init(CGRect());
  setRowMargins(*this);
  style_ = style;
  reuseIdentifier_ = reuseIdentifier;
  selectedBackground_ = make<UIView>();
  selectedBackground_->setBackgroundColor(UIColor::tableSelectionColor());
  selectedBackground_->setHidden(true);
  auto texts = UIListContentConfiguration::cell();
  if (style == Style::value1) {
    texts.prefersSideBySideTextAndSecondaryText = true;
    // Side by side, both texts use the same font.
    texts.secondaryTextProperties.font = texts.textProperties.font;
  }
  content_ = make<UIListContentView>(texts);
  separator_ = make<UIView>();
  separator_->setBackgroundColor(UIColor::separator());
  for (auto& view : std::initializer_list<Ref<UIView>>{selectedBackground_, content_, separator_}) addSubview(view);
}

Ref<UILabel> UITableViewCell::textLabel() const { return content_->textLabel(); }
// Null for the default style, so callers have to check.
Ref<UILabel> UITableViewCell::detailTextLabel() const {
  return style_ == Style::default_ ? nullptr : content_->secondaryTextLabel();
}

Ref<UIView> UITableViewCell::accessoryView() const { return accessoryView_; }
void UITableViewCell::setAccessoryView(Ref<UIView> view) {
  if (accessoryView_) accessoryView_->removeFromSuperview();
  accessoryView_ = std::move(view);
  if (accessoryView_) addSubview(accessoryView_);
  // The indicator is hidden rather than dropped, and comes back when the caller's view is taken
  // away.
  if (indicator_) indicator_->setHidden(accessoryView_ != nullptr);
  setNeedsLayout();
}
void UITableViewCell::setAccessoryType(AccessoryType type) {
  if (std::exchange(accessoryType_, type) == type) return;
  if (indicator_) std::exchange(indicator_, nullptr)->removeFromSuperview();
  if (type == AccessoryType::disclosureIndicator) {
    indicator_ = make<CellAccessoryView>(UICellAccessory());
    indicator_->setHidden(accessoryView_ != nullptr);
    addSubview(indicator_);
  }
  setNeedsLayout();
}
Ref<UIView> UITableViewCell::accessory() const { return accessoryView_ ? accessoryView_ : indicator_; }
// A caller's view that already has a size keeps it; one without, like the indicator, is asked what
// it needs.
CGSize UITableViewCell::accessorySize() const {
  auto accessory = this->accessory();
  auto own = accessory && accessory == accessoryView_ ? accessory->bounds().size : CGSize();
  return !accessory || own != CGSize() ? own : accessory->sizeThatFits({});
}

void UITableViewCell::setSelectionStyle(SelectionStyle style) {
  selectionStyle_ = style;
  // Applied again so that the background of a selected cell follows the new style at once.
  setSelected(isSelected_);
}
void UITableViewCell::setSelected(bool isSelected) {
  isSelected_ = isSelected;
  selectedBackground_->setHidden(!isSelected || selectionStyle_ == SelectionStyle::none);
}
void UITableViewCell::setShowsSeparator(bool shows) { separator_->setHidden(!shows); }

// At a width of 390, a trailing margin of 16 and an accessory of 50 leave 324 for the content.
CGFloat UITableViewCell::contentWidth(CGFloat width) const {
  return accessory() ? std::max<CGFloat>(width - directionalLayoutMargins().trailing - accessorySize().width, 0)
                     : width;
}
CGSize UITableViewCell::sizeThatFits(CGSize size) const {
  constexpr CGFloat spaceAroundAccessory = 12;
  auto height = content_->sizeThatFits({contentWidth(size.width), size.height}).height;
  // An accessory 30 high asks for 42, so the least height of 44 wins; one 40 high makes the row
  // 52.
  return {size.width, std::max({height, accessorySize().height + spaceAroundAccessory, leastHeight})};
}

void UITableViewCell::layoutSubviews() {
  UIView::layoutSubviews();
  auto [width, height] = bounds().size;
  selectedBackground_->setFrame(bounds());
  auto contentWidth = this->contentWidth(width);
  content_->setFrame(leadingRect({0, 0, contentWidth, height}, *this));
  if (auto accessory = this->accessory()) {
    auto size = accessorySize();
    auto y = roundToViewScale((height - size.height) / 2, *this);
    // The accessory starts where the content ends; what remains after it is the trailing margin.
    accessory->setFrame(leadingRect({{contentWidth, y}, size}, *this));
  }
  auto margin = content_->directionalLayoutMargins().leading;
  const auto thickness = hairline(*this);
  // The line starts below the text rather than at the edge: with a margin of 16 it is 374 of 390
  // wide.
  separator_->setFrame(leadingRect({margin, height - thickness, width - margin, thickness}, *this));
}

}
