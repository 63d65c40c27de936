/*
 * Wraps one EpisodeView as a cell, in a search list's row or a grid's tile, and leaves texts and
 * artwork to that view. The item kind settles the style, which decides the shelf layout, the
 * margins and where the height comes from. The view is made once in configure; applyModel and the
 * artwork getters use it unchecked and so must come later, while layout and reuse cope without it.
 */
#include "CorvinaStoreUI/Episodes/OldEpisodeCell.h"

#include <algorithm>

#include "AppFamily/CorvinaUI/Layout.h"
#include "CorvinaStoreUI/Artwork/ArtworkView.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Episodes/EpisodeEyebrowView.h"
#include "CorvinaStoreUI/Episodes/EpisodeView.h"
#include "Platform/UIKit/Layout/NSLayoutConstraint.h"
#include "Platform/UIKit/Layout/UILayoutGuide.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Style = EpisodeView::Style;

// Kinds other than the search list fall to the tile, so a further kind shown as a row needs a case
// here.
Style styleOf(const ModernShelf::ItemPresentation& presentation) {
  return presentation.itemKind == ModernShelf::ItemKind::episodeSearchList ? Style::searchRow : Style::searchTile;
}

CGFloat verticalInset(const UITraitCollection& traits) {
  return isMac(traits) ? 10 : Dimension{16, UIFontTextStyle::body}.value(traits);
}

}

ShelfCell OldEpisodeCell::shelfCell(const Presentation& of, const UITraitCollection& traits) {
  const auto style = styleOf(of);
  if (style == Style::searchRow) return {.layout = ShelfList{.offersSwipeActions = true}};
  // A tile's height is fixed in advance from an estimate. The inset counts twice, for top and
  // bottom, as in cellLayout.
  const auto height = 2 * verticalInset(traits) + EpisodeView::estimatedHeight(style, traits);
  return {.layout = ShelfGrid{.columns = Grid::a,
                              .cellHeight = {.absolute = height},
                              .rowSpacing = {ShelfGridRowSpacing::Kind::fixed},
                              .showsRowSeparators = true,
                              .rowSeparatorLeadingInset = EpisodeView::textInset(traits, style)}};
}

void OldEpisodeCell::configure(const Presentation& presentation, const Ref<BaseObjectGraph>&) {
  if (episodeView_) return;
  const auto style = styleOf(presentation);
  isListRow_ = style == Style::searchRow;
  episodeView_ = make<EpisodeView>(style);
  contentView()->addSubview(episodeView_);
  if (!isListRow_) return;
  if (isMac()) setBackgroundConfiguration(UIBackgroundConfiguration::clear());  // the view has one for the pointer
  const auto separator = separatorLayoutGuide(), margins = layoutMarginsGuide();
  const auto belowText = separator->leadingAnchor().constraintEqualTo(margins->leadingAnchor(),
                                                                      EpisodeView::textInset(traitCollection(), style));
  // If it were required, an inset wider than the row would clash with the trailing constraint
  // below.
  belowText->setPriority(highestBreakable);  // unless the row is narrower
  belowText->setActive(true);
  separator->trailingAnchor().constraintEqualTo(margins->trailingAnchor())->setActive(true);
}

void OldEpisodeCell::applyModel(const Ref<LegacyEpisodeLockup>& model) {
  episodeView_->apply(model);
  setNeedsLayout();
}

void OldEpisodeCell::prepareForReuse() {
  UICollectionViewListCell::prepareForReuse();
  if (episodeView_) episodeView_->prepareForReuse();
}

Ref<ArtworkView> OldEpisodeCell::artworkView() const { return episodeView_->artworkView(); }
CGSize OldEpisodeCell::preferredArtworkSize() const { return episodeView_->preferredArtworkSize(); }

std::optional<CellLayout> OldEpisodeCell::cellLayout() {
  if (!episodeView_) return std::nullopt;
  const auto margins = isListRow_ ? directionalLayoutMargins() : NSDirectionalEdgeInsets();
  const auto area = contentView()->bounds().size;
  const auto inset = verticalInset(traitCollection());
  const auto width = std::max<CGFloat>(area.width - margins.leading - margins.trailing, 1);
  // The view fills what the cell has now, and the returned height says what a row wants. On the
  // Mac, where the inset is 10, a cell 60 high gives the view 40; if the view needs 80, the row
  // asks for 100. A tile returns its present height and so asks for no change.
  const auto height = std::max<CGFloat>(area.height - 2 * inset, 0);
  return CellLayout{{{episodeView_, {margins.leading, inset, width, height}}},
                    isListRow_ ? episodeView_->heightFitting(width) + 2 * inset : area.height};
}

}
