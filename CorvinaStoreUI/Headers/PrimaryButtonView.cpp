/*
 * Builds a row of a small picture beside a chevron button, in two variants that differ in their
 * kind of picture. Each variant creates and decorates its icon first, then passes it to
 * ProviderRow::init, which makes the button and lays out both. Touches anywhere in the row are
 * handed on to the button.
 */
#include "CorvinaStoreUI/Headers/PrimaryButtonView.h"

#include "AppFamily/CorvinaUI/ImageProvider.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "CorvinaStoreUI/Artwork/CachingArtworkView.h"
#include "CorvinaStoreUI/Artwork/LegacyCachingArtworkView.h"
#include "CorvinaStoreUI/Controls/ChevronButton.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Layout/UIStackView.h"

namespace CorvinaKit::CorvinaStoreUI {

constexpr CGFloat spacing = 6;

static void decorate(ArtworkView& icon, ArtworkStyle style) {
  const bool isRound = style == ArtworkStyle::round;
  icon.setShadow(Shadow{UIColor::white(0, 0.13), isRound ? 3.0 : 4.0, {0, isRound ? 0.0 : 1.0}});
  icon.setStyle(style);
}

void ProviderRow::init(const Ref<ArtworkView>& icon) {
  UIView::init();
  setHasFingerReach(true);
  button_ = make<ChevronButton>(CGRect{});
  button_->setFontUseCase(IdiomSpecificFontUseCase::subhead());
  // At 1000 the name's height is required, so a cramped header has to take the space from
  // something else.
  button_->setContentCompressionResistancePriority(1000, UIAxis::vertical);
  constexpr CGFloat besideIt = -spacing - iconSize.width;
  // Negative insets enlarge the touch area: -6 - 22 = -28 on each side covers the gap and the
  // picture, whether the layout runs left to right or right to left.
  button_->setHitTestInsets({0, besideIt, 0, besideIt});  // the picture on either side
  const auto row = make<UIStackView>(UIStackView::Axis::horizontal, UIStackView::Alignment::center, spacing);
  row->layer()->setAllowsGroupBlending(false);
  constrainFullSizeSubview(*this, row);
  addArrangedSubviews(*row, {icon, button_});
  NSLayoutConstraint::activate(sizeConstraints(*icon, iconSize));
  icon->setAccessibilityIdentifier(automationIdentifier(ProductPageID::icon));
  button_->setAccessibilityIdentifier(automationIdentifier(ProductPageID::showProvider));
}
// Baseline alignment follows the button's text, not the bottom of the picture.
Ref<UIView> ProviderRow::viewForFirstBaselineLayout() { return button_; }
Ref<UIView> ProviderRow::viewForLastBaselineLayout() { return button_; }

Ref<UIView> ProviderRow::hitTest(CGPoint point, UIEvent* event) {
  // The base call settles whether the row is hit at all, so a hidden row or one with interaction
  // disabled yields null. The point must then be converted, because the button tests in its own
  // coordinates.
  return UIView::hitTest(point, event) ? button_->hitTest(convertTo(point, button_.get()), event) : nullptr;
}

void PrimaryButtonView::init(Style style, const Ref<BaseObjectGraph>& asPartOf) {
  icon_ = make<CachingArtworkView>(asPartOf);
  decorate(*icon_, style == Style::round ? ArtworkStyle::round : ArtworkStyle::roundedRect);
  ProviderRow::init(icon_);
  // The button exists only after ProviderRow::init, so the tint cannot be set any earlier.
  button()->setTintColor(style == Style::round ? Theme::blendedSecondaryTextColor() : UIColor::label());
}

void PrimaryButtonView::applyArtwork(const std::optional<ArtworkModel>& artwork) {
  // A stack view gives no room to a hidden arranged view, so without artwork the name moves to the
  // edge. It must be unhidden again here when a later model does have artwork.
  icon_->setHidden(!artwork);
  if (!artwork) return;
  icon_->setBackgroundColor(artwork->backgroundColor ? artwork->backgroundColor : Theme::secondaryBackgroundColor());
  // The load uses the display scale of the moment; a later change of scale does not reload by
  // itself.
  icon_->load({.model = *artwork, .targetSize = iconSize, .displayScale = traitCollection().displayScale});
}

void PrimaryButtonView::applyAction(const Ref<Action>& action) { button()->setAction(action); }

void LegacyPrimaryButtonView::init() {
  icon_ = make<LegacyCachingArtworkView>();
  decorate(*icon_, ArtworkStyle::round);
  ProviderRow::init(icon_);
}

}
