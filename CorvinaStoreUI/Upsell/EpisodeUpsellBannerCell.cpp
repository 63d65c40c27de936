/*
 * Fills a shelf cell with a banner and lays an artwork view into the container that the banner has
 * for it. init builds and nests the views once, and applyModel then sets texts and actions. The
 * picture goes another way: artworkModel describes it, and artworkView gives the view it belongs
 * in.
 */
#include "CorvinaStoreUI/Upsell/EpisodeUpsellBannerCell.h"

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/EpisodeUpsellBannerView.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "CorvinaStoreUI/Artwork/ArtworkView.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"

namespace CorvinaKit::CorvinaStoreUI {

std::optional<ArtworkModel> channelArtwork(const EpisodeUpsellBannerModel& model, CGFloat side) {
  if (!model.artworkURL()) return std::nullopt;
  return ArtworkModel{
      .urlTemplate = *model.artworkURL(), .width = side, .height = side, .style = ArtworkStyle::roundedRect};
}

ShelfCell EpisodeUpsellBannerCell::shelfCell(const ModernShelf::ItemPresentation&, const UITraitCollection& traits) {
  // The height follows from the traits alone, so no cell has to be made and measured for it.
  return {.layout = ShelfGrid{.cellHeight = {.absolute = EpisodeUpsellBannerView::height(traits)}}};
}

CGSize EpisodeUpsellBannerCell::preferredArtworkSize() const {
  return Platform::preferred(CGSize{44, 44}, CGSize{34, 34});
}

std::optional<ArtworkModel> EpisodeUpsellBannerCell::artworkModel(const Ref<ExpressibleByJSON>& item) const {
  const auto model = as<EpisodeUpsellBannerModel>(item);
  // An item of another type gives no picture instead of failing. The width can serve as the side
  // because both preferred sizes are square.
  return model ? channelArtwork(*model, preferredArtworkSize().width) : std::nullopt;
}

void EpisodeUpsellBannerCell::init(CGRect frame) {
  using Type = EpisodeUpsellBannerView::BannerType;
  UICollectionViewCell::init(frame);
  artworkView_ = make<ArtworkView>();
  episodeUpsellBannerView_ = make<EpisodeUpsellBannerView>(CGRect(), isMac() ? Type::desktop : Type::episodeDetail);
  episodeUpsellBannerView_->setInsetsLayoutMarginsFromSafeArea(false);
  episodeUpsellBannerView_->setLayoutMargins({8, 0, 8, 0});  // in line with the rest of the page
  addFillingSubview(*contentView(), episodeUpsellBannerView_);
  addFillingSubview(*episodeUpsellBannerView_->artworkContainerView(), artworkView_);
}

void EpisodeUpsellBannerCell::applyModel(const Ref<EpisodeUpsellBannerModel>& model) {
  const auto runs = [&](const Ref<Action>& action) {
    // Without an action the banner gets an empty block, not one that does nothing when called.
    if (!action) return Block();
    // The cell owns the banner view that gets this block, so a strong reference to the cell would
    // be a cycle. The action is captured by value, to be there when the block runs.
    return Block(weakly(this, [action](EpisodeUpsellBannerCell& cell) { runAction(action, strong(&cell), cell); }));
  };
  // The generic copy steps in only where there is no specific one; a specific one that is empty
  // still wins.
  episodeUpsellBannerView_->apply(model->subscriptionTitle(),
                                  model->showSpecificUpsellCopy().value_or(model->genericUpsellCopy()),
                                  runs(model->primaryAction()), runs(model->dismissAction()));
}

}
