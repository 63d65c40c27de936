/*
 * Puts an optional checkmark and an optional now-playing mark in front of a one-line caption.
 * Changes of the caption or of either mark end in contentDidChange, which asks for layout and
 * hides the whole view once there is nothing to show. Measuring and layout both take the caption's
 * start from widthBeforeCaption, so they agree on the room that is left for it.
 */
#include "CorvinaStoreUI/Episodes/EpisodeEyebrowView.h"

#include <algorithm>
#include <utility>

#include "AppFamily/CorvinaUI/Fonts.h"
#include "CorvinaStoreUI/Episodes/EpisodeInfoViewStyle.h"
#include "CorvinaStoreUI/Primitives/Geometry.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/UIImageView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

constexpr CGFloat markWidth = 16.5, spaceAfterMark = 6, spaceAfterCheckmark = 2;

}

void EpisodeEyebrowView::init(Ref<UIView> nowPlayingMark) {
  UIView::init();
  nowPlayingMark_ = std::move(nowPlayingMark);
  if (nowPlayingMark_) {
    addSubview(nowPlayingMark_);
    setShowsNowPlayingMark(false);
  }
  label_ = make<DynamicTypeLabel>(fontUseCase(EpisodeInfoViewElement::header), 1);
  addSubview(label_);
  setColor(UIColor::secondaryLabel());
  contentDidChange();
}

void EpisodeEyebrowView::setCaption(std::optional<std::string> caption) {
  label_->setText(std::move(caption));
  contentDidChange();
}

void EpisodeEyebrowView::setPlayed(bool isPlayed) {
  // Made on first need and afterwards just hidden or shown, so the other methods must expect it to
  // be null.
  if (isPlayed && !checkmark_) {
    checkmark_ = make<UIImageView>(UIImage::systemNamed("checkmark"));
    updateCheckmarkSize();
    checkmark_->setTintColor(UIColor::secondaryLabel());
    addSubview(checkmark_);
  }
  if (checkmark_) checkmark_->setHidden(!isPlayed);
  contentDidChange();
}

void EpisodeEyebrowView::updateCheckmarkSize() {
  checkmark_->setPreferredSymbolConfiguration(
      UIImageSymbolConfiguration::withFont(Fonts::caption2Emph(), UIImageSymbolScale::medium));
}

void EpisodeEyebrowView::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UIView::traitCollectionDidChange(previous);
  // The symbol's size comes from a font, so it is set again when the traits, such as the text
  // size, change.
  if (checkmark_) updateCheckmarkSize();
}

bool EpisodeEyebrowView::showsNowPlayingMark() const { return nowPlayingMark_ && !nowPlayingMark_->isHidden(); }

void EpisodeEyebrowView::setShowsNowPlayingMark(bool shows) {
  if (!nowPlayingMark_) return;
  nowPlayingMark_->setHidden(!shows);
  nowPlayingMark_->setAlpha(shows ? 1 : 0);
  // During init the mark is hidden before the label exists, and contentDidChange reads the label.
  if (label_) contentDidChange();
}

void EpisodeEyebrowView::setColor(const Ref<UIColor>& color) {
  label_->setTextColor(color);
  if (nowPlayingMark_) nowPlayingMark_->setTintColor(color);
}

void EpisodeEyebrowView::contentDidChange() {
  const bool isEmpty = label_->text().value_or("").empty() && widthBeforeCaption() == 0;
  setNeedsLayout();
  // The intrinsic size is invalidated when the view appears or disappears; a new caption in a
  // visible line just needs layout.
  if (isEmpty == isHidden()) return;
  setHidden(isEmpty);
  invalidateIntrinsicContentSize();
}

CGFloat EpisodeEyebrowView::widthBeforeCaption() const {
  // The mark alone takes 16.5 + 6 = 22.5; a visible checkmark 10 wide would add 10 + 2, for 34.5.
  CGFloat width = 0;
  if (checkmark_ && !checkmark_->isHidden()) width += checkmark_->intrinsicContentSize().width + spaceAfterCheckmark;
  if (showsNowPlayingMark()) width += markWidth + spaceAfterMark;
  return width;
}

CGSize EpisodeEyebrowView::sizeThatFits(CGSize size) const {
  // At least 1, because a label takes a width of zero for no limit. With the mark shown, a width
  // of 20 would leave -2.5.
  const auto width = std::max<CGFloat>(size.width - widthBeforeCaption(), 1);
  const auto caption = label_->sizeThatFits({width, size.height}).height;
  const auto line = roundedToScaleOf(label_->font()->lineHeight(), *this, FloatingPointRoundingRule::up);
  return {size.width, std::max(caption, line)};  // as high with as without the caption
}

void EpisodeEyebrowView::layoutSubviews() {
  UIView::layoutSubviews();
  const auto height = bounds().height();
  CGFloat x = 0;
  if (checkmark_ && !checkmark_->isHidden()) {
    const auto size = checkmark_->intrinsicContentSize();
    constexpr CGFloat spaceBelow = 1;
    // Sits slightly above the middle: in a height of 16 a checkmark 9 high gets y = (16 - 9 - 1) /
    // 2 = 3, not 3.5.
    checkmark_->setFrame(
        leadingRect({{x, roundToViewScale((height - size.height - spaceBelow) / 2, *this)}, size}, *this));
    x += size.width + spaceAfterCheckmark;
  }
  const auto captionX = widthBeforeCaption();
  const auto width = std::max<CGFloat>(bounds().width() - captionX, 0);
  label_->setFrame(leadingRect({captionX, 0, width, height}, *this));
  // Placed even while hidden, when the caption leaves no room for it, so it's already in position
  // when it appears.
  if (nowPlayingMark_)  // as high as the capitals' line, down to their feet
    nowPlayingMark_->setFrame(leadingRect({x, 0, markWidth, label_->firstBaselineFromTop()}, *this));
}

}
