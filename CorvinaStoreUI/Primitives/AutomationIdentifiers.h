// Identifiers by which tests of the interface find the elements of store pages.
#pragma once

#include <string>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Describe.h"

namespace CorvinaKit::CorvinaStoreUI {

enum class ProductPageID {
  showTitle,
  showProvider,
  descriptionLabel,
  playPauseButton,
  secondaryButton,
  secondaryButtonSubtitleLabel,
  contextButton,
  subscribeButton,
  benefitsLabel,
  artworkView,
  upsellArtworkView,
  showMetadataView,
  upsellBanner,
  metadataView,
  ratingView,
  icon,
  episodeTitle,
  episodeSubtitle
};
enum class ShelfItemSubcomponentID {
  artwork,
  playControls,
  episodeInfo,
  contextualMenu,
  artworkWithPlaybackStatusView,
  reason,
  title,
  summary,
  showLinkInfo
};

// For setAccessibilityIdentifier.
inline std::string automationIdentifier(ProductPageID id) { return "corvina.productPage." + caseName(id); }
inline std::string automationIdentifier(ShelfItemSubcomponentID id) {
  return "corvina.shelfItemSubComponent." + caseName(id);
}

// Adopted by the views that carry them.
class AutomationSupportProductPageProvider {};
class AutomationSupportSubcomponentProvider {};

}
