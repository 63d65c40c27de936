/*
 * Builds, fills and lays out the row of a chart episode. The views are made once, on the first
 * configure(), and kept when the cell is reused; applyModel() then puts an episode into them.
 * Layout runs from both sides towards the middle: artwork and ordinal from the left, the menu
 * button from the right, and the text gets what remains.
 */
#include "CorvinaStoreUI/Episodes/ChartEpisodeCell.h"

#include <algorithm>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "CorvinaStoreUI/Artwork/LegacyCachingArtworkView.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Episodes/EpisodeInfoView.h"
#include "CorvinaStoreUI/Episodes/EpisodeRowParts.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

constexpr CGFloat artworkSide = 62, spacing = 10, spaceAboveAndBelow = 8;

// The artwork sets the least height: a text of 40 gives 62 + 16 = 78, a text of 80 gives 96. The
// estimate for the shelf and the real layout both use this, so they differ only by the height of
// the text.
CGFloat heightFor(CGFloat text) { return std::max(text, artworkSide) + 2 * spaceAboveAndBelow; }

}

ShelfCell ChartEpisodeCell::shelfCell(const ModernShelf::ItemPresentation&, const UITraitCollection& traits) {
  const auto text = EpisodeInfoView::estimatedHeight(EpisodeInfoViewStyle::chart, traits);
  return {.layout =
              ShelfGrid{.columns = Grid::a, .cellHeight = {.absolute = heightFor(text)}, .showsRowSeparators = true}};
}

void ChartEpisodeCell::configure(const ModernShelf::ItemPresentation&, const Ref<BaseObjectGraph>& objectGraph) {
  episodeController_ = objectGraph->inject<EpisodeControllerProtocol>();
  // The artwork view marks a cell whose views exist. Without this return a reused cell would get a
  // second set of subviews.
  if (artworkView_) return;
  artworkView_ = makeEpisodeArtworkView<LegacyCachingArtworkView>(objectGraph);
  ordinalLabel_ = make<DynamicTypeLabel>(IdiomSpecificFontUseCase::bodyEmph(), 1);
  ordinalLabel_->setTextAlignment(NSTextAlignment::center);
  episodeInfoView_ = make<EpisodeInfoView>(EpisodeInfoViewStyle::chart, EpisodeInfoViewCapabilities(), objectGraph);
  moreButton_ = make<DynamicContextMenuButton>(CGRect());
  // Weak, because the cell owns the button and a strong reference back would keep both alive.
  moreButton_->setConfigProvider(weak<ContextMenuConfigurationProvider>(this));
  addSubviews(*contentView(), {artworkView_, ordinalLabel_, episodeInfoView_, moreButton_});
}

// Needs configure() first, which makes the views and the controller used here.
void ChartEpisodeCell::applyModel(const Ref<LegacyEpisodeLockup>& model) {
  episode_ = model;
  artworkView_->configure(model);
  episodeInfoView_->apply(model);
  moreButton_->setHidden(!episodeController_->hasMenu(model));
  ordinalLabel_->setText(model->ordinal());
  setNeedsLayout();
}

void ChartEpisodeCell::prepareForReuse() {
  UICollectionViewCell::prepareForReuse();
  // The view is missing if the cell was never configured.
  if (episodeInfoView_) episodeInfoView_->prepareForReuse();
}

Ref<UIContextMenuConfiguration> ChartEpisodeCell::contextMenuConfiguration(
    const PresentationSource& presentationSource, const InteractionContext& interactionContext) {
  if (!episode_ || !episodeController_) return nullptr;
  return episodeController_->contextMenuConfiguration(episode_, {}, presentationSource, interactionContext);
}

Ref<ArtworkView> ChartEpisodeCell::artworkView() const { return artworkView_; }
CGSize ChartEpisodeCell::preferredArtworkSize() const { return {artworkSide, artworkSide}; }
UIView::ContentMode ChartEpisodeCell::contentMode(const ArtworkCrop& crop) const {
  return episodeArtworkContentMode(crop);
}

std::optional<CellLayout> ChartEpisodeCell::cellLayout() {
  if (!artworkView_) return std::nullopt;
  const auto area = contentView()->bounds().size;
  CellLayout layout;
  const auto placeCentred = [&](const Ref<UIView>& view, CGFloat x, CGSize size) {
    // Centres on the present height of the content view, while the height that the cell wants is
    // reported separately below.
    layout.places.push_back({view, {{x, roundToViewScale((area.height - size.height) / 2, *this)}, size}});
  };
  placeCentred(artworkView_, 0, {artworkSide, artworkSide});

  auto x = artworkSide + spacing;
  if (auto size = ordinalSize(*ordinalLabel_); size.width > 0) {
    // Short ordinals share a width of 24, so the texts of neighbouring rows begin at the same x:
    // 62 + 10 + 24 + 10 = 106. Without an ordinal the text begins at 82.
    size.width = std::max<CGFloat>(size.width, 24);
    placeCentred(ordinalLabel_, x, size);
    x += size.width;
  }
  x += spacing;

  const auto more = moreButton_->isHidden() ? CGSize() : moreButton_->sizeThatFits(area);
  const auto moreX = area.width - spacing - more.width;
  placeCentred(moreButton_, moreX, more);

  // In an area 390 wide with a button of 30, the button is at 350 and the text gets 350 - 10 - 106
  // = 234. At least 1 is left in a very narrow cell.
  const auto width = std::max<CGFloat>(moreX - spacing - x, 1);
  const auto text = episodeInfoView_->prepareForLayout(width).height;
  placeCentred(episodeInfoView_, x, {width, text});
  layout.height = heightFor(text);
  return layout;
}

}
