/*
 * Chooses the cell type for a shelf item from the item's kind and, on the Mac, also from its
 * orientation. The Mac rules come first and return early for a few episode kinds; what they leave
 * falls through to one switch that serves the Mac and the other platforms alike. Several kinds
 * share a cell type, so the type alone does not tell the kind. No state is kept here: the choice
 * rests on the presentation and the platform.
 */
#include "CorvinaStoreUI/Shelves/ShelfCellTypes.h"

#include "AppFamily/CorvinaUI/Layout.h"
#include "CorvinaStoreUI/Cells/ActionPillCollectionViewCell.h"
#include "CorvinaStoreUI/Cells/BrickCollectionViewCell.h"
#include "CorvinaStoreUI/Cells/CircleListCell.h"
#include "CorvinaStoreUI/Cells/CircleLockupView.h"
#include "CorvinaStoreUI/Cells/EditorialCardCollectionViewCell.h"
#include "CorvinaStoreUI/Cells/ErrorCell.h"
#include "CorvinaStoreUI/Cells/ExternalLinkCell.h"
#include "CorvinaStoreUI/Cells/HighlightCell.h"
#include "CorvinaStoreUI/Cells/HighlightItemCell.h"
#include "CorvinaStoreUI/Cells/InformationCell.h"
#include "CorvinaStoreUI/Cells/LabelCell.h"
#include "CorvinaStoreUI/Cells/LargeLockupCollectionViewCell.h"
#include "CorvinaStoreUI/Cells/LinkListCell.h"
#include "CorvinaStoreUI/Cells/LoadingCell.h"
#include "CorvinaStoreUI/Cells/ParagraphCell.h"
#include "CorvinaStoreUI/Cells/PowerSwooshCell.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Cells/ShowcaseCollectionViewCell.h"
#include "CorvinaStoreUI/Cells/SubscriptionLinkCell.h"
#include "CorvinaStoreUI/Cells/ToggleCell.h"
#include "CorvinaStoreUI/Episodes/ChartEpisodeCell.h"
#include "CorvinaStoreUI/Episodes/EpisodeUpNextCollectionViewCell.h"
#include "CorvinaStoreUI/Episodes/MultiShowEpisodeCell.h"
#include "CorvinaStoreUI/Episodes/MultiShowMacEpisodeCell.h"
#include "CorvinaStoreUI/Episodes/OldEpisodeCell.h"
#include "CorvinaStoreUI/Episodes/PrototypeUpNextCells.h"
#include "CorvinaStoreUI/Episodes/SingleShowEpisodeCell.h"
#include "CorvinaStoreUI/Episodes/SingleShowMacEpisodeCell.h"
#include "CorvinaStoreUI/Episodes/SwooshMacEpisodeCell.h"
#include "CorvinaStoreUI/Headers/ChannelUberCollectionViewCell.h"
#include "CorvinaStoreUI/Headers/EpisodeHeaderCollectionViewCell.h"
#include "CorvinaStoreUI/Headers/HorizontalEpisodeHeaderCollectionViewCell.h"
#include "CorvinaStoreUI/Headers/HorizontalShowHeaderCollectionViewCell.h"
#include "CorvinaStoreUI/Headers/RoomUberCollectionViewCell.h"
#include "CorvinaStoreUI/Headers/ShowEpisodeCountHeaderCell.h"
#include "CorvinaStoreUI/Headers/ShowUberCollectionViewCell.h"
#include "CorvinaStoreUI/Hero/EpisodeHero.h"
#include "CorvinaStoreUI/Hero/ShowHeroCell.h"
#include "CorvinaStoreUI/Reviews/ModernProductReviewCollectionViewCell.h"
#include "CorvinaStoreUI/Reviews/ProductRatingCollectionViewCell.h"
#include "CorvinaStoreUI/Reviews/ProductReviewActionsCell.h"
#include "CorvinaStoreUI/Reviews/ProductTapToRateCollectionViewCell.h"
#include "CorvinaStoreUI/Search/SearchHintCell.h"
#include "CorvinaStoreUI/Search/SearchLandingCell.h"
#include "CorvinaStoreUI/Search/SearchResultCell.h"
#include "CorvinaStoreUI/Upsell/EpisodeUpsellBannerCell.h"
#include "CorvinaStoreUI/Upsell/HMSBannerCell.h"
#include "CorvinaStoreUI/Upsell/UpsellBannerCell.h"

namespace CorvinaKit::CorvinaStoreUI {

// Reads just itemKind and orientation, and the orientation matters on the Mac alone. The reference
// comes straight from shelfCellType, whose template argument names the cell class; no cell is
// built or owned here.
const ShelfCellType& cellType(const ModernShelf::ItemPresentation& of) {
  using Kind = ModernShelf::ItemKind;
  // These tests have to stand before the switch, which has cases for the same kinds and would
  // otherwise return the common cells. For example, a vertical episodeSingleShow gets
  // SingleShowMacEpisodeCell here, while one in another orientation matches no test and ends at
  // SingleShowEpisodeCell below.
  if (isMac()) {
    const bool isRow = of.orientation == ModernShelf::ItemPresentation::Orientation::vertical;
    const bool isMultiShow = of.itemKind == Kind::episodeMultiShow;
    if (isRow && of.itemKind == Kind::episodeSingleShow) return shelfCellType<SingleShowMacEpisodeCell>();
    if (isRow && isMultiShow) return shelfCellType<MultiShowMacEpisodeCell>();
    // Here episode and episodeChart get a Mac cell only outside the vertical orientation. A
    // vertical episode goes on to MultiShowEpisodeCell and a vertical episodeChart to
    // ChartEpisodeCell, as on other platforms. A vertical episodeMultiShow has already returned
    // one line earlier.
    if (!isRow && (isMultiShow || of.itemKind == Kind::episode || of.itemKind == Kind::episodeChart))
      return shelfCellType<SwooshMacEpisodeCell>();
  }
  // There is no default label, so a compiler that warns about unhandled enumerators can point out
  // a kind added later. Without a case of its own such a kind would reach the return after the
  // switch and be shown as a chart episode.
  switch (of.itemKind) {
    // Off the Mac these two kinds cannot be told apart by their cell type; on the Mac they part in
    // the vertical orientation, where episodeMultiShow has returned above.
    case Kind::episode:
    case Kind::episodeMultiShow:
      return shelfCellType<MultiShowEpisodeCell>();
    case Kind::episodeUpNext:
      return shelfCellType<EpisodeUpNextCollectionViewCell>();
    case Kind::episodeUpNextPrototype:
      return shelfCellType<PrototypeUpNextEpisodeCollectionViewCell>();
    case Kind::episodeMultiShowPrototype:
      return shelfCellType<PrototypeUpNextMultiShowEpisodeCell>();
    // The list and the grid form share one type, so a difference between them cannot come from the
    // choice made here.
    case Kind::episodeSearchList:
    case Kind::episodeSearchGrid:
      return shelfCellType<OldEpisodeCell>();
    case Kind::episodeHero:
      return shelfCellType<EpisodeHero>();
    case Kind::episodeSingleShow:
      return shelfCellType<SingleShowEpisodeCell>();
    case Kind::externalLink:
      return shelfCellType<ExternalLinkCell>();
    case Kind::highlight:
      return shelfCellType<HighlightCell>();
    case Kind::highlightItem:
      return shelfCellType<HighlightItemCell>();
    // Circle and channel lockups share one type, with or without a chart. The largeChartLockup
    // kind is not among them: it has a cell of its own further down, and so does largeLockup.
    case Kind::circleLockup:
    case Kind::largeCircleLockup:
    case Kind::channelLockup:
    case Kind::circleChartLockup:
    case Kind::channelChartLockup:
      return shelfCellType<CircleLockupView>();
    case Kind::information:
    case Kind::informationInline:
    case Kind::informationStackedInline:
      return shelfCellType<InformationCell>();
    case Kind::linkList:
    case Kind::linkListBody:
    case Kind::linkListLibrary:
      return shelfCellType<LinkListCell>();
    case Kind::paragraph:
      return shelfCellType<ParagraphCell>();
    case Kind::powerSwoosh:
      return shelfCellType<PowerSwooshCell>();
    case Kind::searchHint:
      return shelfCellType<SearchHintCell>();
    case Kind::searchLanding:
    case Kind::searchLandingCompact:
      return shelfCellType<SearchLandingCell>();
    case Kind::largeLockup:
      return shelfCellType<LargeLockupCollectionViewCell>();
    case Kind::showHero:
      return shelfCellType<ShowHeroCell>();
    case Kind::subscriptionLink:
      return shelfCellType<SubscriptionLinkCell>();
    case Kind::editorialCard:
      return shelfCellType<EditorialCardCollectionViewCell>();
    case Kind::showcase:
      return shelfCellType<ShowcaseCollectionViewCell>();
    case Kind::brick:
      return shelfCellType<BrickCollectionViewCell>();
    case Kind::actionPill:
      return shelfCellType<ActionPillCollectionViewCell>();
    case Kind::largeChartLockup:
      return shelfCellType<LargeChartLockupCollectionViewCell>();
    case Kind::roomUber:
      return shelfCellType<RoomUberCollectionViewCell>();
    case Kind::showUber:
      return shelfCellType<ShowUberCollectionViewCell>();
    // The room, show and channel kinds of this family have uber cells; the episode kind takes the
    // episode header cell instead. Its horizontal form, episodeHeaderHorizontal, has a separate
    // type.
    case Kind::episodeUber:
      return shelfCellType<EpisodeHeaderCollectionViewCell>();
    case Kind::loading:
      return shelfCellType<LoadingCell>();
    case Kind::ratings:
      return shelfCellType<ProductRatingCollectionViewCell>();
    case Kind::reviews:
    case Kind::reviewsList:
      return shelfCellType<ModernProductReviewCollectionViewCell>();
    case Kind::tapToRate:
      return shelfCellType<ProductTapToRateCollectionViewCell>();
    case Kind::reviewActions:
      return shelfCellType<ProductReviewActionsCell>();
    case Kind::showHeaderHorizontal:
      return shelfCellType<HorizontalShowHeaderCollectionViewCell>();
    case Kind::episodeHeaderHorizontal:
      return shelfCellType<HorizontalEpisodeHeaderCollectionViewCell>();
    case Kind::circleList:
      return shelfCellType<CircleListCell>();
    case Kind::channelUber:
      return shelfCellType<ChannelUberCollectionViewCell>();
    case Kind::upsellBanner:
      return shelfCellType<UpsellBannerCell>();
    case Kind::toggle:
      return shelfCellType<ToggleCell>();
    case Kind::showEpisodeCountHeader:
      return shelfCellType<ShowEpisodeCountHeaderCell>();
    case Kind::episodeUpsellBanner:
      return shelfCellType<EpisodeUpsellBannerCell>();
    // Not one of the two upsell banner types: a dialog request has its own banner cell, so a
    // change to those does not cover it.
    case Kind::dialogRequest:
      return shelfCellType<HMSBannerCell>();
    case Kind::labelWithoutTopSeparator:
      return shelfCellType<LabelWithoutTopSeparatorCell>();
    case Kind::label:
      return shelfCellType<LabelCell>();
    case Kind::error:
      return shelfCellType<ErrorCell>();
    case Kind::topSearchResult:
      return shelfCellType<TopResultCell>();
    // Shows, channels and episodes found by a search share a cell, while topSearchResult has
    // returned a different one just above.
    case Kind::showSearchResult:
    case Kind::channelSearchResult:
    case Kind::episodeSearchResult:
      return shelfCellType<SearchResultCell>();
    // Leaves the switch for the return below it. On the Mac just the vertical chart episodes come
    // this far.
    case Kind::episodeChart:
      break;
  }
  // Serves episodeChart and also a value outside the listed kinds, so that the function ends in a
  // valid reference on that path too.
  return shelfCellType<ChartEpisodeCell>();
}

}
