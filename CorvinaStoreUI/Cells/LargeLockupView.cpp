/*
 * Stacks an optional ordinal, a title and a subtitle below square or round artwork, with a badge
 * after the title of explicit lockups. init() fixes the style and builds the labels, apply() fills
 * them and asks for layout, and layoutSubviews() places them with the same spaces from which
 * estimatedHeight() computes the height in advance. Hover events and changes of the subtitle's
 * action both lead to updateUnderlines(), which decides from two pointer flags and the action
 * whether title and subtitle act as one link or two.
 */
#include "CorvinaStoreUI/Cells/LargeLockupView.h"

#include <algorithm>
#include <cmath>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "CorvinaStoreUI/Artwork/ArtworkContainer.h"
#include "CorvinaStoreUI/Artwork/LegacyCachingArtworkView.h"
#include "CorvinaStoreUI/Cells/CellTexts.h"
#include "CorvinaStoreUI/Primitives/AppServices.h"
#include "CorvinaStoreUI/Primitives/Geometry.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "CorvinaStoreUI/Text/LabelLayouts.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UIHoverGestureRecognizer.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using UseCase = IdiomSpecificFontUseCase;

constexpr CGFloat spaceBelowCircle = 10, spaceBeforeBadge = 4;

int titleLines() { return isMac() ? 2 : 1; }

// From baseline to baseline, the first from the artwork.
Dimension ordinalSpace() { return {{16, 28}, UseCase::largeLockupHeavySubtitle()}; }
Dimension titleSpace() { return {{16, 20}, UseCase::largeLockupTitle()}; }
Dimension subtitleSpace() { return {{16, 20}, UseCase::largeLockupSubtitle()}; }

}

// Needs no lockup, so it reckons with full lines of text. Whatever changes the spacing in
// layoutSubviews() has to change here too, or texts are cut.
ShelfCellHeight LargeLockupView::estimatedHeight(const Style& style, const UITraitCollection& traits) {
  auto texts = titleSpace().value(traits) + subtitleSpace().value(traits);
  if (style.showsOrdinal) texts += ordinalSpace().value(traits);
  // The title's space covers its first line; a Mac adds the height of one more, other platforms
  // add nothing.
  texts += (titleLines() - 1) * UseCase::largeLockupTitle().font(traits)->lineHeight();
  const auto font = UseCase::largeLockupSubtitle().font();
  // The spaces end at the last baseline, so the part of the letters below it comes on top. UIKit
  // gives the descender as a negative number.
  texts += std::abs(font->descender()) + std::abs(font->leading());
  // The fraction stands for the square artwork: at a width of 160, texts of 60 make 220, or 230
  // with a circle.
  return {.fractionOfWidth = 1, .absolute = texts + (style.isCircle ? spaceBelowCircle : 0)};
}

void LargeLockupView::init(Style style) {
  style_ = style;
  artworkView_ = make<LegacyCachingArtworkView>();
  UIView::init();
  artworkContainer_ = make<ArtworkContainer>(ArtworkContainer::Style::general, artworkView_);
  addSubview(artworkContainer_);
  // Without an ordinal in the style this label stays null, which the code that uses it checks.
  if (style.showsOrdinal) addSubview(ordinalLabel_ = make<DynamicTypeLabel>(UseCase::largeLockupHeavySubtitle(), 1));
  addSubview(titleLabel_ = make<DynamicTypeLabel>(UseCase::largeLockupTitle(), titleLines()));
  addSubview(subtitleLabel_ = make<DynamicTypeLabel>(UseCase::largeLockupSubtitle(), 1));
  subtitleLabel_->setTextColor(UIColor::secondaryLabel());
  if (Platform::current().supportsPointer) {
    installHoverGestureRecognizer();
    // Takes effect only while setSubtitleAction() has interaction switched on for the label.
    subtitleLabel_->addGestureRecognizer(
        make<UITapGestureRecognizer>(TargetAction(this, &LargeLockupView::subtitleTapped)));
  }
  // Makes the view a single element for VoiceOver, so its labels aren't visited one by one.
  setAccessibilityElement(true);
  setAccessibilityTraits(UIAccessibilityTraits::button);
  setAccessibilityLabelBlock([this] { return spokenText(); });
}

void LargeLockupView::apply(const Ref<LegacyLockup>& lockup, CGFloat width) {
  // The view may not have been laid out yet, so the width comes from the caller; layoutSubviews()
  // replaces it with the real one.
  preferredArtworkSize_ = {width, width};
  // A lockup that has an artwork key lets the view fetch by it; any other relies on an image being
  // provided.
  const auto withKey = as<ArtworkModelWithKeyProtocol>(lockup);
  artworkView_->setImageSource(withKey ? CachingImageSource::fetch(withKey->artworkKey())
                                       : CachingImageSource::provided());
  artworkContainer_->configure(lockup);
  titleAccessibilityLabel_ = lockup->titleAccessibilityLabel();
  if (ordinalLabel_) ordinalLabel_->setText(lockup->ordinal());
  titleLabel_->setText(lockup->title());
  subtitleLabel_->setText(firstLine(lockup->subtitles()));
  setSubtitleAction(lockup->subtitleAction());
  // A lockup without a title gets no badge, as there would be nothing for it to follow.
  showExplicitBadge(lockup->isExplicit() && !lockup->title().value_or("").empty());
  setNeedsLayout();
}

// Makes the label for the first explicit lockup and then keeps it, hidden when it isn't needed.
void LargeLockupView::showExplicitBadge(bool isExplicit) {
  if (explicitLabel_) {
    explicitLabel_->setHidden(!isExplicit);
    // spokenText() reads the text and not whether the label is hidden, so an old badge would still
    // be spoken if its text stayed.
    explicitLabel_->setText(std::nullopt);
  }
  if (!isExplicit) return;
  if (!explicitLabel_) {
    explicitLabel_ = make<DynamicTypeLabel>(UseCase::largeLockupTitle(), 1);
    explicitLabel_->setTextColor(UIColor::secondaryLabel());
    explicitLabel_->setTextAlignment(NSTextAlignment::center);
    addSubview(explicitLabel_);
  }
  explicitLabel_->setText(AppServices::shared()->storeDataProvider->explicitSymbol());
}

void LargeLockupView::setSubtitleAction(Ref<Action> action) {
  subtitleAction_ = std::move(action);
  // Without an action, a tap on the subtitle passes through to what lies behind it, like a tap
  // elsewhere on the lockup.
  subtitleLabel_->setUserInteractionEnabled(subtitleAction_ != nullptr);
  // With the action changes what counts as one link, even while the pointer rests.
  updateUnderlines();
}

void LargeLockupView::prepareForReuse() {
  titleAccessibilityLabel_.reset();
  for (const auto& label : {ordinalLabel_, titleLabel_, subtitleLabel_})
    if (label) label->setText(std::nullopt);
  showExplicitBadge(false);
  setSubtitleAction(nullptr);
  artworkView_->setImageSource(CachingImageSource::provided());
  artworkView_->setImage(nullptr);
  CorvinaStoreUI::setHovering(*this, false, false);
}

// Speaks from top to bottom, with the title's own spoken form in place of its text if there is
// one. A chart lockup may give "12, Soup, 🄴, Quillfeather".
std::optional<std::string> LargeLockupView::spokenText() const {
  return spokenTexts({ordinalLabel_ ? ordinalLabel_->text() : std::nullopt,
                      titleAccessibilityLabel_ ? titleAccessibilityLabel_ : titleLabel_->text(),
                      explicitLabel_ ? explicitLabel_->text() : std::nullopt, subtitleLabel_->text()});
}

// Layout.

void LargeLockupView::layoutSubviews() {
  UIView::layoutSubviews();
  const auto area = bounds();
  const auto side = area.width();
  // A layout before the view has a size keeps the width that apply() was given.
  if (side > 0) preferredArtworkSize_ = {side, side};
  artworkContainer_->setFrame({area.minX(), area.minY(), side, side});
  if (style_.isCircle) {
    artworkContainer_->setClipsToBounds(true);
    artworkContainer_->setCornerRadius(side / 2);
  }

  const bool hasBadge = explicitLabel_ && !explicitLabel_->isHidden();
  const auto badge = hasBadge ? explicitLabel_->sizeThatFits(area.size) : CGSize();
  // Measured before the texts are laid out, because the badge takes its room from their width: a
  // badge 12 wide takes 16.
  const auto roomForBadge = hasBadge ? badge.width + spaceBeforeBadge : 0;
  WrappingLabelLayout texts;
  // An empty ordinal is left out altogether, so it takes up no line above the title.
  if (ordinalLabel_ && !ordinalLabel_->text().value_or("").empty())
    texts.labelAttributes.push_back({ordinalLabel_, ordinalSpace(), true});
  texts.labelAttributes.push_back({titleLabel_, titleSpace(), true});
  texts.labelAttributes.push_back({subtitleLabel_, subtitleSpace(), true});
  // With a side of 160 and 16 for the badge, the texts are 144 wide. They start at 0, or at 16
  // when read from right to left, which leaves the left edge to the badge.
  const CGRect column{area.minX() + (isRightToLeft() ? roomForBadge : 0),
                      area.minY() + side + (style_.isCircle ? spaceBelowCircle : 0),
                      std::max<CGFloat>(side - roomForBadge, 0), std::max<CGFloat>(area.height() - side, 0)};
  texts.layout(column, *this);
  if (hasBadge) {
    // The title's frame is known only after the texts have been laid out.
    const auto title = titleLabel_->frame();
    explicitLabel_->setFrame({{isRightToLeft() ? area.minX() : title.maxX() + spaceBeforeBadge, title.minY()}, badge});
  }
}

UIView::ContentMode LargeLockupView::contentMode(const ArtworkCrop& crop) const {
  // Artwork that doesn't fill its square stands on the bottom edge, next to the texts.
  return crop == ArtworkCrop::boundingBox ? ContentMode::bottom : crop.preferredContentMode();
}
Ref<ArtworkView> LargeLockupView::artworkView() const { return artworkView_; }

// Pointer.

void LargeLockupView::updateMouseHover(bool isHovering, UIHoverGestureRecognizer& recognizer) {
  const auto pointer = recognizer.location(this);
  const auto title = titleLabel_->frame(), subtitle = subtitleLabel_->frame();
  // Each text's area starts where the one above ends, so there is no gap in which the underline
  // would flicker. With artwork down to 160 and a title from 164 to 180, a pointer at 162 is on
  // the title and one at 182 on the subtitle below. The title's area takes in an ordinal's line.
  const auto isWithin = [&](const CGRect& text, CGFloat top) {
    return isHovering && surrounds({text.minX(), top, text.width(), text.maxY() - top}, pointer);
  };
  const bool isOnTitle = isWithin(title, artworkContainer_->frame().maxY());
  const bool isOnSubtitle = isWithin(subtitle, title.maxY());
  // Most moves of the pointer stay within one area and need no new underlines.
  if (isOnTitle == isPointerOnTitle_ && isOnSubtitle == isPointerOnSubtitle_) return;
  isPointerOnTitle_ = isOnTitle;
  isPointerOnSubtitle_ = isOnSubtitle;
  updateUnderlines();
}

void LargeLockupView::updateUnderlines() {
  if (!Platform::current().supportsPointer || !isMac(traitCollection())) return;
  // Without a subtitle action, a pointer on either text underlines both; with one, just the text
  // it is on.
  const bool isOneLink = !subtitleAction_, isOnEither = isPointerOnTitle_ || isPointerOnSubtitle_;
  setUnderlined(*titleLabel_, isOneLink ? isOnEither : isPointerOnTitle_);
  setUnderlined(*subtitleLabel_, isOneLink ? isOnEither : isPointerOnSubtitle_);
}

void LargeLockupView::subtitleTapped() {
  // The local reference keeps the action alive if running it gives the view another lockup.
  if (const auto action = subtitleAction_) runAction(action, subtitleLabel_, *this);
}

}
