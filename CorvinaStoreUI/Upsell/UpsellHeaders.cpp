#include "CorvinaStoreUI/Upsell/UpsellHeaders.h"

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "CorvinaStoreUI/Artwork/ArtworkView.h"
#include "CorvinaStoreUI/Upsell/UpsellShowGridView.h"
#include "CorvinaStoreUI/Upsell/UpsellTitleBar.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

Ref<ArtworkView> shadowedUpsellArtwork() {
  const auto artwork = make<ArtworkView>();
  artwork->setShadow(Shadow{UIColor::white(0, 0.1), 8, {0, 7}});
  return artwork;
}

}

// Where no covers lie over it, a phone shows only the middle, and that larger.
void UpsellEditorialHeader::buildArtwork() {
  const bool isWidened = !sizeClass().isWideHorizontal() && !isMac(traitCollection()) &&
                         !UpsellShowGridView::isShownFor(*upsellInformation());
  addFillingBackground(make<ArtworkView>(), isWidened ? 1.28 : 1);
}

void UpsellLogoFallbackHeader::buildArtwork() {
  addFillingBackground(shadowedUpsellArtwork());
  addLogo();
}

void UpsellFallbackCompactHeader::buildArtwork() {
  addFillingBackground(make<ArtworkView>());
  withPriority(heightAnchor().constraintEqualTo(widthAnchor()), upsellPictureHeight)->setActive(true);
}

void UpsellSquareHeader::addSquare(const NSLayoutYAxisAnchor& below, CGFloat distance, CGFloat distanceBelow,
                                   std::optional<CGFloat> side) {
  const auto square = shadowedUpsellArtwork();
  square->setStyle(ArtworkStyle::roundedRect);
  square->setContentHuggingPriority(1, UIAxis::both);
  square->setContentCompressionResistancePriority(1, UIAxis::both);
  addBackground(square);
  // In this order they give way where the header has to be lower.
  constexpr UILayoutPriority first = 997, second = 998, last = 999;
  const auto bottom = square->bottomAnchor();
  NSLayoutConstraint::activate(
      {square->centerXAnchor().constraintEqualTo(centerXAnchor()),
       square->widthAnchor().constraintEqualTo(square->heightAnchor()),
       withPriority(square->topAnchor().constraintEqualTo(below, distance), last),
       withPriority(bottom.constraintLessThanOrEqualTo(bottomAnchor(), -distanceBelow), second),
       withPriority(bottom.constraintEqualTo(bottomAnchor(), -distanceBelow), first - 1)});
  if (side) withPriority(square->heightAnchor().constraintEqualToConstant(*side), first)->setActive(true);
}

void UpsellSquareFallbackHeader::buildArtwork() {
  addSquare(topAnchor(), Platform::preferred(45.0, 54.0), Platform::preferred(35.0, 30.0),
            Platform::preferred(280.0, 168.0));
}

void UpsellSquareFallbackCompactHeader::buildArtwork() { addSquare(titleBar()->bottomAnchor(), 20, 35, std::nullopt); }

}
