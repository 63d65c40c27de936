// The names by which interface tests find the parts of a page, and what they read from its cells.
#pragma once

#include <string>

#include "AppFamily/MercatorKit/Shelves/ModernShelf.h"
#include "AppFamily/Names.h"

class UICollectionViewCell;
struct IndexPath;

namespace CorvinaStoreUI {

// The case names end up in the identifiers, so renaming a case changes the string that tests
// search for. The order of the cases has no effect on it.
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
// These names go into identifiers in the same way, under a prefix of their own.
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
std::string accessibilityIdentifier(ProductPageID id);  // "corvina.productPage.showTitle"
std::string accessibilityIdentifier(ShelfItemSubcomponentID id);  // "corvina.shelfItemSubComponent.artwork"

// The cell gets the item's values as they are during the call, so call it again when the cell
// shows another item. The section becomes the shelf index.
void applyShelfItemAutomationSemantics(UICollectionViewCell& to, const ModernShelfItem& item,
                                       ModernShelf::ItemKind itemKind, const std::string& shelfIdentifier,
                                       const IndexPath& indexPath);

}
