// The upper parts that an offer page chooses from.
#pragma once

#include <optional>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Upsell/UpsellArtwork.h"

namespace CorvinaKit::CorvinaStoreUI {

class UpsellEditorialHeader : public UpsellArtwork {  // a picture made for the offer
  void buildArtwork() override;
};
class UpsellLogoFallbackHeader : public UpsellArtwork {  // the channel's logo
  void buildArtwork() override;
};
class UpsellSquareHeader : public UpsellArtwork {  // a square with room around it
 protected:
  void addSquare(const NSLayoutYAxisAnchor& below, CGFloat distance, CGFloat distanceBelow,
                 std::optional<CGFloat> side);  // none: as large as there is room
};
class UpsellSquareFallbackHeader : public UpsellSquareHeader {  // a cover on a wide page
  void buildArtwork() override;
};
class UpsellFallbackCompactHeader : public UpsellArtwork {  // a cover as wide as the phone
  void buildArtwork() override;
};
class UpsellSquareFallbackCompactHeader : public UpsellSquareHeader {  // a cover on a small phone
  void buildArtwork() override;
};

}
