/*
 * Lays out an episode with text on the leading side, optional artwork on the trailing side, and
 * play controls below the taller of the two. applyModel records in the artwork view's hidden flag
 * whether there is artwork to show, and rowLayout reads that flag, so the model has to be applied
 * before the layout that is meant for it. prepareForReuse unloads the image, so that a recycled
 * cell does not start with the last episode's.
 */
#include "CorvinaStoreUI/Episodes/SingleShowEpisodeCell.h"

#include <algorithm>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "CorvinaStoreUI/Artwork/CachingArtworkView.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Episodes/EpisodeInfoView.h"
#include "CorvinaStoreUI/Episodes/EpisodeRowParts.h"
#include "CorvinaStoreUI/Playback/PlayControlsPresenter.h"
#include "CorvinaStoreUI/Playback/PlayControlsStackView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

constexpr CGFloat artworkSide = 90, spaceBesideArtwork = 10, spaceAboveArtwork = 4;
constexpr CGFloat spaceAbove = 20, spaceBelow = 8, spaceAboveControls = 6;

}

ShelfCell SingleShowEpisodeCell::shelfCell(const ModernShelf::ItemPresentation&, const UITraitCollection&) {
  return {.layout = ShelfList{.offersSwipeActions = true}};
}

void SingleShowEpisodeCell::configure(const ModernShelf::ItemPresentation&, const Ref<BaseObjectGraph>& objectGraph) {
  if (artworkView_) return;
  artworkView_ = makeEpisodeArtworkView<CachingArtworkView>(objectGraph);
  contentView()->addSubview(artworkView_);
  addViews(make<EpisodeInfoView>(EpisodeInfoViewStyle::singleShow, EpisodeInfoViewCapabilities(), objectGraph),
           makePlayControlsPresenter(objectGraph), {-spaceAboveControls, -40, -40, -40});
}

void SingleShowEpisodeCell::applyModel(const Ref<LegacyEpisodeLockup>& model) {
  EpisodeRowCell::applyModel(model);
  const auto& artwork = model->dedupedEpisodeArtwork();  // none where it is the show's
  artworkView_->setHidden(!artwork || !isFeatureEnabled(Corvina::episodeArtwork));
  // A visible view implies that artwork holds a value, which the dereference below depends on.
  if (!artworkView_->isHidden())
    artworkView_->load(
        {.model = *artwork, .targetSize = {artworkSide, artworkSide}, .contentMode = Vellum::ContentMode::fill});
}

void SingleShowEpisodeCell::prepareForReuse() {
  EpisodeRowCell::prepareForReuse();
  if (artworkView_) artworkView_->unload();
}

CellLayout SingleShowEpisodeCell::rowLayout() {
  const auto margins = directionalLayoutMargins();
  const auto width = std::max<CGFloat>(contentView()->bounds().width() - margins.leading - margins.trailing, 1);
  CellLayout layout;
  auto textWidth = width;
  CGFloat height = 0;
  if (!artworkView_->isHidden()) {
    // With content 390 wide and margins of 16, width is 358, the text gets 258 and the artwork
    // starts at 16 + 258 + 10 = 284, ending at 374 on the trailing margin.
    textWidth = std::max<CGFloat>(width - artworkSide - spaceBesideArtwork, 1);
    const auto x = margins.leading + textWidth + spaceBesideArtwork;
    layout.places.push_back({artworkView_, {x, spaceAbove + spaceAboveArtwork, artworkSide, artworkSide}});
    height = spaceAboveArtwork + artworkSide;
  }
  const auto text = episodeInfoView()->prepareForLayout(textWidth).height;
  layout.places.push_back({episodeInfoView(), {margins.leading, spaceAbove, textWidth, text}});

  // Without artwork, height is 0 and the text alone counts: a text of 70 puts the controls at 20 +
  // 70 + 6 = 96. Beside artwork, which takes 4 + 90 = 94, they go to 120.
  const auto controlsY = spaceAbove + std::max(height, text) + spaceAboveControls;
  const auto controls = PlayControlsStackView::playImageHeight();
  layout.places.push_back({playControlsView(), {margins.leading, controlsY, width, controls}});
  layout.height = controlsY + controls + spaceBelow;
  return layout;
}

}
