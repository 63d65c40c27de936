/*
 * Makes the views for artwork, fills them and empties them again. showArtwork derives one
 * configuration from size and mode and uses it both for the view and for the fetch, so that they
 * speak of the same picture.
 */
#include "CorvinaStoreUI/Cells/CellArtwork.h"

#include "AppFamily/KestrelEngine/Models.h"
#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Artwork/ArtworkLoader.h"
#include "CorvinaStoreUI/Artwork/ArtworkView.h"

namespace CorvinaStoreUI {

Ref<ArtworkView> makeTileArtworkView() {
  auto view = ArtworkView::makeBorderedThumbnail();
  view->setCornerRadius(5);
  return view;
}

UIView::ContentMode tileContentMode(const ArtworkCrop& crop) {
  return crop == ArtworkCrop::boundingBox ? UIView::ContentMode::top : crop.preferredContentMode();
}

std::optional<ArtworkModel> artworkOfAction(const Ref<ExpressibleByJSON>& item) {
  const auto action = as<Action>(item);
  // Items that are not actions have no artwork here, just like actions without any.
  return action ? action->artwork() : std::nullopt;
}

void showArtwork(const ArtworkModel& artwork, CGSize size, UIView::ContentMode mode, const Ref<ArtworkView>& in,
                 const Ref<ArtworkLoader>& artworkLoader, bool checkCacheSynchronously) {
  const auto config = artwork.config(size, mode);
  in->apply(artwork, config);
  // Without a loader the view still gets its artwork and configuration, but nothing is fetched.
  if (artworkLoader)
    artworkLoader->fetchArtwork(config, MCRResourceLoadReason::onScreen, true, in, checkCacheSynchronously);
}

void forgetArtwork(ArtworkView& view, const Ref<ArtworkLoader>& artworkLoader) {
  // The fetch goes first, so that a late picture doesn't fill the view after it was cleared.
  if (artworkLoader) artworkLoader->forgetFetch(view);
  view.clear();
}

}
