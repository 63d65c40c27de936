/*
 * Brings artwork into views, either fetched through a loader or taken from the library by key. A
 * configuration made from the artwork, the size and the content mode tells the loader what to
 * fetch, and the view is the target that receives it. The same view may be filled again and again,
 * so the order of steps decides what remains of the artwork before.
 */
#include "CorvinaStoreUI/Artwork/ShowArtwork.h"

#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Artwork/ArtworkLoader.h"
#include "CorvinaStoreUI/Artwork/LegacyCachingArtworkView.h"
#include "CorvinaStoreUI/Primitives/CardCorners.h"
#include "Platform/UIKit/UIImageView.h"

namespace CorvinaKit::CorvinaStoreUI {

void showArtwork(const ArtworkModel& artwork, CGSize size, UIView::ContentMode mode, const Ref<ArtworkView>& in,
                 const Ref<ArtworkLoader>& artworkLoader, bool checkCacheSynchronously) {
  const auto config = artwork.config(size, mode);
  // The look is applied before the fetch, so a picture that arrives at once finds the view
  // prepared. Without a loader the look is all that changes.
  in->apply(artwork, config);
  if (artworkLoader)
    artworkLoader->fetchArtwork(config, MCRResourceLoadReason::onScreen, true, in, checkCacheSynchronously);
}

void forgetArtwork(ArtworkView& view, const Ref<ArtworkLoader>& artworkLoader) {
  // The fetch is dropped before the view is cleared; otherwise its late answer could fill the view
  // again.
  if (artworkLoader) artworkLoader->forgetFetch(view);
  view.clear();
}

void showAlignedArtwork(const ArtworkModel& artwork, CGSize size, ArtworkAlignment alignment, ArtworkAspectRule rule,
                        const Ref<ArtworkView>& in, ArtworkLoader& artworkLoader, bool checkCacheSynchronously) {
  const auto mode =
      rule == ArtworkAspectRule::aspectFit ? UIView::ContentMode::scaleAspectFit : UIView::ContentMode::scaleAspectFill;
  artworkLoader.fetchArtwork(artwork.config(size, mode, ArtworkFormat::png), MCRResourceLoadReason::onScreen, true, in,
                             checkCacheSynchronously);
  in->imageView()->setContentMode(mode);  // for pictures of another shape than they said
  // The artwork's own size, not that of the box: the alignment needs the true shape to know how
  // much room is left over.
  in->setImageSize(artwork.size());
  in->setAlignment(alignment, rule);
}

void showPrimaryArtwork(const HeaderModel::PrimaryArtwork& artwork, CGSize size, std::optional<ArtworkStyle> style,
                        const Ref<LegacyCachingArtworkView>& in, const Ref<ArtworkLoader>& artworkLoader) {
  in->setStyle(style);
  // Set even when the key is null, which takes away the library source of an earlier artwork. A
  // key wins over fetched artwork, and with neither the view is emptied.
  in->setImageSource({artwork.artworkKey});
  if (artwork.artworkKey) return;
  if (!artwork.artwork) return forgetArtwork(*in, artworkLoader);
  showArtwork(*artwork.artwork, size, UIView::ContentMode::scaleAspectFit, in, artworkLoader);
  in->setStyle(style);  // in place of the artwork's
}

Ref<ArtworkView> makeTileArtworkView() {
  auto view = ArtworkView::makeBorderedThumbnail();
  view->setCornerRadius(CardCorners::picture);
  return view;
}

UIView::ContentMode tileContentMode(const ArtworkCrop& crop) {
  return crop == ArtworkCrop::boundingBox ? UIView::ContentMode::top : crop.preferredContentMode();
}

// Gives nothing both for an item that is not an Action and for an action without artwork.
std::optional<ArtworkModel> artworkOfAction(const Ref<ExpressibleByJSON>& item) {
  const auto action = as<Action>(item);
  return action ? action->artwork() : std::nullopt;
}

}
