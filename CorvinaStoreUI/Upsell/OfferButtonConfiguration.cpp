/*
 * Implements the looks that share the button's two shape layers, label and image view. Apply sets
 * paths, strokes, contents and visibility, and layout then places the parts in the middle of the
 * bounds, with the title also taking its highlight colours there. Outlines are drawn around the
 * origin and changed through one morphing helper, so a ring can grow into a capsule and back. A
 * look sets just what it needs and relies on the button to reset the parts when the kind of look
 * changes. The loading ring alone has something to undo, as its rotation starts later, from a
 * completion block.
 */
#include "CorvinaStoreUI/Upsell/OfferButtonConfiguration.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "CorvinaStoreUI/Primitives/FrameworkBundle.h"
#include "CorvinaStoreUI/Primitives/Geometry.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "CorvinaStoreUI/Text/TextMeasurement.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layers/CAAnimation.h"
#include "Platform/UIKit/Layers/CAShapeLayer.h"
#include "Platform/UIKit/Layers/CATransaction.h"
#include "Platform/UIKit/UIImageView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

constexpr CGFloat offerLineWidth = 2;
constexpr CGSize offerRingSize{24, 24};
const std::string offerRotationKey = "rotation";

// Around the middle of the button: there one goes over into the other, whatever their sizes.
CGPath offerOutline(CGSize size) {
  // A size of 72 by 28 gives a rectangle from (-36, -14) to (36, 14) with radius 14, thus round
  // ends; 24 by 24 gives a circle. As the origin is the middle, layout need only move the layer's
  // position.
  return CGPath::roundedRect({{-size.width / 2, -size.height / 2}, size}, size.height / 2, CGCornerCurve::circular);
}
CGPath offerRing() { return offerOutline(offerRingSize); }

void morphOfferOutline(CAShapeLayer& outline, const CGPath& into) {
  // A layer without a path has nothing to morph from, so the first outline appears at once.
  if (const auto old = outline.path()) {
    const auto animation = make<CABasicAnimation>("path");
    // The duration comes from the transaction that is current when apply runs, not from the
    // animation block that install opens afterwards.
    animation->setDuration(CATransaction::animationDuration());
    animation->setFromValue(*old);
    animation->setToValue(into);
    outline.add(animation, "pathAnimation");
  }
  // The animation changes just what is seen while it runs. Without this the layer would fall back
  // to the old path at its end.
  outline.setPath(into);
  outline.setLineWidth(offerLineWidth);
}

}

// Text

TextConfigurationTheme TextConfiguration::theme(OfferButtonPresenterView::Theme theme) {
  const auto white = UIColor::white(), blue = Theme::offerButtonTintColor();
  switch (theme) {
    case OfferButtonPresenterView::Theme::filled:
      return {blue, blue, white, white, blue};
    case OfferButtonPresenterView::Theme::white:
      return {white, white, blue, blue, white};
    case OfferButtonPresenterView::Theme::default_:
      // The default theme is returned after the switch, which also covers a value outside the
      // enumerators.
      break;
  }
  return TextConfigurationTheme::defaultTheme();
}

void TextConfiguration::init(std::string text, TextConfigurationTheme theme) {
  text_ = std::move(text);
  theme_ = std::move(theme);
}

// The measured title is rounded up so that no fraction is cut off, then padded. A title of 80 by
// 20 gives 80 + 24 = 104 by 20 + 10 = 30; one up to 50 wide ends at the least width, 74.
CGSize TextConfiguration::intrinsicContentSize() const {
  constexpr CGFloat besideTitle = 12, aboveTitle = 5, leastWidth = 74;
  const auto font = IdiomSpecificFontUseCase::offerButton().font();
  const auto title = rounded(cachedBoundingRect(text_, {}, 0, {{NSAttributedStringKey::font, font}}).size,
                             FloatingPointRoundingRule::up);
  return {std::max(title.width + 2 * besideTitle, leastWidth), title.height + 2 * aboveTitle};
}

void TextConfiguration::apply(const OfferButtonParts& to) {
  const auto [width, height] = intrinsicContentSize();
  // A stroke lies half on either side of its path. For 104 by 30 the path is 102 by 28, and the
  // line of 2 reaches 1 further on each side, filling the size exactly. The button's bounds play
  // no part, so a larger button does not stretch the capsule.
  morphOfferOutline(*to.outlineShape, offerOutline({width - offerLineWidth, height - offerLineWidth}));
  to.outlineShape->setStrokeColor(theme_.strokeColor);
  to.label->setText(text_);
  to.label->setHidden(false);
  to.effectShape->setHidden(true);
  to.imageView->setHidden(true);
}

void TextConfiguration::layout(const OfferButtonParts& parts, CGRect bounds, bool isHighlighted) {
  parts.outlineShape->setPosition({bounds.midX(), bounds.midY()});
  const auto title = parts.label->sizeThatFits(bounds.size);
  // Rounds outward to whole points: a title 25 wide in bounds 130 wide would run from 52.5 to
  // 77.5, and gets 52 to 78.
  parts.label->setFrame(CGRect({bounds.midX() - title.width / 2, bounds.midY() - title.height / 2}, title).integral());
  // Text and fill colours are set here and not in apply, because setHighlighted calls layout
  // alone.
  parts.label->setTextColor(isHighlighted ? theme_.textHighlightColor : theme_.textColor);
  parts.outlineShape->setFillColor(isHighlighted ? theme_.highlightColor : theme_.fillColor);
}

// Rings

CGSize ProgressConfiguration::intrinsicContentSize() const { return offerRingSize; }

// The outline serves as the track and the effect shape, in front of it, as the filled part. Both
// use the same ring; a progress of 0.5 strokes half of the upper one.
void ProgressConfiguration::apply(const OfferButtonParts& to) {
  morphOfferOutline(*to.outlineShape, offerRing());
  to.outlineShape->setStrokeColor(Theme::progressTrackColor());
  to.effectShape->setPath(offerRing());
  to.effectShape->setStrokeColor(Theme::offerButtonTintColor());
  to.effectShape->setLineWidth(offerLineWidth);
  to.effectShape->setStrokeEnd(progress_);
  to.imageView->setHidden(true);
  to.label->setHidden(true);
}

void ProgressConfiguration::layout(const OfferButtonParts& parts, CGRect bounds, bool) {
  // Both shapes need the same position, or the filled part would slip off its track.
  for (const auto& shape : {parts.outlineShape, parts.effectShape}) shape->setPosition({bounds.midX(), bounds.midY()});
}

CGSize IndeterminateProgressConfiguration::intrinsicContentSize() const { return offerRingSize; }

void IndeterminateProgressConfiguration::apply(const OfferButtonParts& to) {
  // Holds its own reference to the layer, since the block can run after apply has returned.
  const auto turn = [ring = to.outlineShape](IndeterminateProgressConfiguration& self) {
    // The button may have gone on to another look while the outline was still morphing. Unapply
    // has then found no rotation to remove, and without this check the new capsule would begin to
    // turn.
    if (self.hasBeenUnapplied_) return;
    const auto rotation = make<CABasicAnimation>("transform.rotation.z");
    rotation->setFromValue(0.0);
    rotation->setToValue(2 * std::numbers::pi);
    rotation->setDuration(1);
    rotation->setRepeatCount(HUGE_VAL);
    rotation->setRemovedOnCompletion(false);
    // Adding under a key replaces what runs under it, so applying again after a trait change does
    // not pile up rotations.
    ring->add(rotation, offerRotationKey);
  };
  CATransaction::begin();
  // Set before the morph is added, because a transaction's block waits for the animations added
  // after it.
  CATransaction::setCompletionBlock(weakly(this, turn));  // once it is a ring
  morphOfferOutline(*to.outlineShape, offerRing());
  CATransaction::commit();
  to.outlineShape->setStrokeColor(Theme::progressTrackColor());
  // Leaves a fifth of the ring open, 0.1 at either end of the path. A closed ring would look the
  // same at every angle, and its turning could not be seen.
  to.outlineShape->setStrokeStart(0.1);
  to.outlineShape->setStrokeEnd(0.9);
  to.imageView->setHidden(true);
  to.label->setHidden(true);
  to.effectShape->setHidden(true);
}

void IndeterminateProgressConfiguration::unapply(const OfferButtonParts& from) {
  // Nothing clears this flag, so an instance that has been taken off cannot turn again;
  // showLoading makes a new one for each call.
  hasBeenUnapplied_ = true;
  from.outlineShape->removeAnimation(offerRotationKey);
}

void IndeterminateProgressConfiguration::layout(const OfferButtonParts& parts, CGRect bounds, bool) {
  parts.outlineShape->setPosition({bounds.midX(), bounds.midY()});
}

// Cloud

static Ref<UIImage> redownloadIcon() { return frameworkImage("RedownloadCloudIcon"); }

CGSize RedownloadConfiguration::intrinsicContentSize() const { return redownloadIcon()->size(); }

// The outline is hidden but keeps its path, from which a later title or ring morphs.
void RedownloadConfiguration::apply(const OfferButtonParts& to) {
  to.imageView->setImage(redownloadIcon());
  to.label->setHidden(true);
  to.outlineShape->setHidden(true);
  to.effectShape->setHidden(true);
}

void RedownloadConfiguration::layout(const OfferButtonParts& parts, CGRect bounds, bool) {
  // Uses the icon's own size, not the button's minimum, so the frame fits the image whatever the
  // bounds are.
  const auto size = intrinsicContentSize();
  parts.imageView->setFrame({{bounds.midX() - size.width / 2, bounds.midY() - size.height / 2}, size});
}

}
