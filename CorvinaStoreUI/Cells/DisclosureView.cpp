/*
 * Builds the accessory of a row, a label with a chevron after it, and offers both parts separately
 * through free functions. init() has to create them before anything is measured or laid out.
 */
#include "CorvinaStoreUI/Cells/DisclosureView.h"

#include <algorithm>
#include <cmath>

#include "CorvinaStoreUI/Primitives/Geometry.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/UIImageView.h"

namespace CorvinaKit::CorvinaStoreUI {

// Template rendering is what lets makeDisclosureIndicator() colour the image by tint.
Ref<UIImage> disclosureIndicatorImage() {
  return UIImage::named("UITableNext.png")
      ->withRenderingMode(UIImageRenderingMode::alwaysTemplate)
      ->flippedForRightToLeftLayoutDirection();
}
Ref<UIImageView> makeDisclosureIndicator() {
  const auto view = make<UIImageView>(disclosureIndicatorImage());
  view->setTintColor(Theme::accessoryTintColor());
  return view;
}
Ref<DynamicTypeLabel> makeAccessoryLabel(const std::optional<std::string>& text) {
  const auto label = make<DynamicTypeLabel>(IdiomSpecificFontUseCase::accessoryTitle(), 1);
  label->setTextColor(Theme::secondaryTextColor());
  label->setText(text);
  return label;
}

void DisclosureView::init(std::optional<std::string> text) {
  UIView::init();
  label_ = makeAccessoryLabel(text);
  chevron_ = makeDisclosureIndicator();
  addSubview(label_);
  addSubview(chevron_);
}

void DisclosureView::layoutSubviews() {
  UIView::layoutSubviews();
  const auto area = bounds();
  // Rounded up, so that a fraction of a point does not cut off the text.
  const auto text = rounded(label_->sizeThatFits(area.size), FloatingPointRoundingRule::up);
  const auto image = rounded(chevron_->sizeThatFits(area.size), FloatingPointRoundingRule::up);
  label_->setFrame(leadingRect({{0, area.maxY() - text.height}, text}, *this));
  // The chevron's bottom rests on the text's last baseline, so the label's frame must be set
  // first.
  chevron_->setFrame(
      leadingRect({{area.width() - image.width, label_->lastBaselineMaxY() - image.height}, image}, *this));
}

CGSize DisclosureView::sizeThatFits(CGSize size) const {
  constexpr CGFloat chevronColumn = 20;
  const auto text = label_->sizeThatFits(size), image = chevron_->sizeThatFits(size);
  // A chevron up to 20 wide takes a column of 20. With a text of 50 and an image of 8, the width
  // is 50 + 8 + 12 = 70, which leaves 12 between them.
  return rounded(
      {text.width + image.width + std::abs(image.width - chevronColumn), std::max(text.height, image.height)},
      FloatingPointRoundingRule::up);
}

// The label sits at the bottom of the view, so its own offset counts too.
CGFloat DisclosureView::firstBaselineFromTop() const { return label_->frame().minY() + label_->firstBaselineFromTop(); }

}
