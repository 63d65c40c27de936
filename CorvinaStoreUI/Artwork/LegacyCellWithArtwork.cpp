/*
 * Brings artwork into cells, prefetches it and takes it away again. The three free functions
 * accept any cell and pass over those whose view fetches by key. For the others they find the
 * model, and LegacyCellWithArtworkView picks one of three ways: the model's own fetch, a system
 * glyph, or the shared loader. Each way has to outdate the others' pending pictures, since cells
 * are reused.
 */
#include "CorvinaStoreUI/Artwork/LegacyCellWithArtwork.h"

#include "AppFamily/KestrelEngine/Models.h"
#include "AppFamily/MercatorKit/Artwork/ArtworkLoader.h"
#include "AppFamily/MercatorKit/Shelves/ModernShelfItem.h"
#include "CorvinaStoreUI/Artwork/LegacyCachingArtworkView.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

Ref<LegacyCachingArtworkView> cachingArtworkView(const Ref<Object>& cell) {
  const auto withView = as<LegacyCellWithArtworkView>(cell);
  return withView && withView->showsArtwork() ? as<LegacyCachingArtworkView>(withView->artworkView()) : nullptr;
}

// Takes both a key in the item and a view that can use it; an item with a key in a plain artwork
// view still goes through its model.
bool fetchesByKey(const Ref<ExpressibleByJSON>& item, const Ref<Object>& cell) {
  const auto withKey = as<ArtworkModelWithKeyProtocol>(item);
  return withKey && !withKey->artworkKey().empty() && cachingArtworkView(cell);
}

std::optional<ArtworkModel> modelFor(const Ref<ExpressibleByJSON>& item, const LegacyCellWithArtwork& cell) {
  const auto model = item ? cell.artworkModel(item) : std::nullopt;
  const auto itemWithArtwork = as<ArtworkModelProtocol>(item);
  return model || !itemWithArtwork ? model : itemWithArtwork->artworkModel();
}

// The view may show another item by the time the picture comes.
void fetchFromModel(const ArtworkModel& model, CGSize size, ArtworkView& view, ArtworkLoader& artworkLoader) {
  // Otherwise a picture the loader still has on its way could replace this one.
  artworkLoader.forgetFetch(view);
  const auto identifier = UUID::random();
  // Has to be set before the fetch: if the picture came at once, the comparison below would drop
  // it.
  view.setRequestIdentifier(identifier);
  model.fetchImage(size, weakly(&view, [identifier](ArtworkView& view, const Ref<UIImage>& image) {
                     if (view.requestIdentifier() == identifier) view.setImage(image, true);
                   }));
}

void showGlyph(const Ref<UIImage>& glyph, ArtworkView& view, ArtworkLoader& artworkLoader) {
  artworkLoader.forgetFetch(view);
  // A model's fetch from before compares its own identifier with this and so leaves the glyph
  // alone.
  view.setRequestIdentifier(std::nullopt);
  view.setBackgroundColor(UIColor::clear());
  view.setImage(glyph);
}

}

void LegacyCellWithArtworkView::loadArtwork(const std::optional<ArtworkModel>& model, ArtworkLoader& artworkLoader) {
  // Without a model the view is left as it is, not cleared.
  if (!model || !showsArtwork()) return;
  const auto view = artworkView();
  // Noted before the ways part, so that hasOutgrownArtwork works for each of them.
  artworkSize_ = preferredArtworkSize();
  if (model->fetchImage) return fetchFromModel(*model, preferredArtworkSize(), *view, artworkLoader);
  const auto mode = contentMode(model->crop);
  const auto config = model->config(preferredArtworkSize(), mode);
  view->apply(*model, config);
  // Comes after apply, as the cell's style takes the place of the model's.
  if (const auto style = artworkViewStyle()) view->setStyle(style);
  view->setContentMode(mode);
  if (const auto glyph = SystemGlyph::load(*model)) return showGlyph(glyph, *view, artworkLoader);
  artworkLoader.fetchArtwork(config, MCRResourceLoadReason::onScreen, true, view, false);
  if (const auto alignment = artworkAlignment())
    view->setAlignment(*alignment, artworkAspectRule().value_or(ArtworkAspectRule::aspectFill));
}

void LegacyCellWithArtworkView::prefetchArtwork(const ArtworkModel& model, ArtworkLoader& artworkLoader) {
  if (!showsArtwork() || model.fetchImage || SystemGlyph::load(model)) return;
  // Size and mode are worked out as in loadArtwork, so that the later load asks for the same
  // picture.
  artworkLoader.fetchArtwork(model.config(preferredArtworkSize(), contentMode(model.crop)),
                             MCRResourceLoadReason::prefetch, false, false, [](auto&&...) {});
}

void LegacyCellWithArtworkView::cancelArtworkLoad(ArtworkLoader& artworkLoader) {
  const auto view = artworkView();
  artworkLoader.forgetFetch(*view);
  view->clear();
}

bool LegacyCellWithArtworkView::hasOutgrownArtwork() const {
  constexpr CGFloat blurred = 1.2;
  // Up to a fifth wider is accepted: after asking for 100 points, 119 is fine and 121 is not. A
  // width of 0 means nothing was asked for yet.
  return artworkSize_.width > 0 && showsArtwork() && preferredArtworkSize().width > artworkSize_.width * blurred;
}

void loadLegacyCellArtwork(const Ref<ExpressibleByJSON>& item, const Ref<Object>& cell, ArtworkLoader& artworkLoader) {
  const auto withArtwork = as<LegacyCellWithArtwork>(cell);
  if (withArtwork && !fetchesByKey(item, cell)) withArtwork->loadArtwork(modelFor(item, *withArtwork), artworkLoader);
}

void prefetchLegacyCellArtwork(const Ref<ExpressibleByJSON>& item, const Ref<Object>& cell,
                               ArtworkLoader& artworkLoader) {
  const auto withView = as<LegacyCellWithArtworkView>(cell);
  const auto model = withView && !fetchesByKey(item, cell) ? modelFor(item, *withView) : std::nullopt;
  if (model) withView->prefetchArtwork(*model, artworkLoader);
}

void cancelLegacyCellArtwork(const Ref<Object>& cell, ArtworkLoader& artworkLoader) {
  // A view with a key keeps its picture. If it were cleared, configuring it again with the same
  // key would return early in setImageSource and leave it empty.
  if (const auto view = cachingArtworkView(cell); view && view->imageSource().artworkKey) return;
  if (const auto withArtwork = as<LegacyCellWithArtwork>(cell)) withArtwork->cancelArtworkLoad(artworkLoader);
}

}
