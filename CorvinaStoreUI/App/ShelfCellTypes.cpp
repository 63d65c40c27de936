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
#include "CorvinaStoreUI/Cells/PlaceholderCell.h"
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

namespace CorvinaStoreUI {

// Behind each placeholder stands the name of the cell that takes its line.
const ShelfCellType& cellType(const ModernShelf::ItemPresentation& of) {
  using Kind = ModernShelf::ItemKind;
  const bool isRowOnMac = isMac() && of.orientation == ModernShelf::ItemPresentation::Orientation::vertical;
  if (isRowOnMac && of.itemKind == Kind::episodeSingleShow) return shelfCell<SingleShowMacEpisodeCell>();
  if (isRowOnMac && of.itemKind == Kind::episodeMultiShow) return shelfCell<MultiShowMacEpisodeCell>();
  switch (of.itemKind) {
    case Kind::episode:
    case Kind::episodeMultiShow:
      return shelfCell<MultiShowEpisodeCell>();
    case Kind::episodeUpNext:
      return shelfCell<EpisodeUpNextCollectionViewCell>();
    case Kind::episodeUpNextPrototype:
      return shelfCell<PrototypeUpNextEpisodeCollectionViewCell>();
    case Kind::episodeMultiShowPrototype:
      return shelfCell<PrototypeUpNextMultiShowEpisodeCell>();
    case Kind::episodeSearchList:
    case Kind::episodeSearchGrid:
      return shelfCell<OldEpisodeCell>();
    case Kind::episodeHero:
      return shelfCell<EpisodeHero>();
    case Kind::episodeSingleShow:
      return shelfCell<SingleShowEpisodeCell>();
    case Kind::externalLink:
      return shelfCell<ExternalLinkCell>();
    case Kind::highlight:
      return shelfCell<HighlightCell>();
    case Kind::highlightItem:
      return shelfCell<HighlightItemCell>();
    case Kind::circleLockup:
    case Kind::largeCircleLockup:
    case Kind::channelLockup:
    case Kind::circleChartLockup:
    case Kind::channelChartLockup:
      return shelfCell<CircleLockupView>();
    case Kind::information:
    case Kind::informationInline:
    case Kind::informationStackedInline:
      return shelfCell<InformationCell>();
    case Kind::linkList:
    case Kind::linkListBody:
    case Kind::linkListLibrary:
      return shelfCell<LinkListCell>();
    case Kind::paragraph:
      return shelfCell<ParagraphCell>();
    case Kind::powerSwoosh:
      return shelfCell<PowerSwooshCell>();
    case Kind::searchHint:
      return shelfCell<SearchHintCell>();
    case Kind::searchLanding:
    case Kind::searchLandingCompact:
      return shelfCell<SearchLandingCell>();
    case Kind::largeLockup:
      return shelfCell<LargeLockupCollectionViewCell>();
    case Kind::showHero:
      return shelfCell<ShowHeroCell>();
    case Kind::subscriptionLink:
      return shelfCell<SubscriptionLinkCell>();
    case Kind::editorialCard:
      return shelfCell<EditorialCardCollectionViewCell>();
    case Kind::showcase:
      return shelfCell<ShowcaseCollectionViewCell>();
    case Kind::brick:
      return shelfCell<BrickCollectionViewCell>();
    case Kind::actionPill:
      return shelfCell<ActionPillCollectionViewCell>();
    case Kind::largeChartLockup:
      return shelfCell<LargeChartLockupCollectionViewCell>();
    case Kind::roomUber:
      return shelfCell<RoomUberCollectionViewCell>();
    case Kind::showUber:
      return shelfCell<ShowUberCollectionViewCell>();
    case Kind::episodeUber:
      return shelfCell<EpisodeHeaderCollectionViewCell>();
    case Kind::loading:
      return shelfCell<LoadingCell>();
    case Kind::ratings:
      return shelfCell<ProductRatingCollectionViewCell>();
    case Kind::reviews:
    case Kind::reviewsList:
      return shelfCell<ModernProductReviewCollectionViewCell>();
    case Kind::tapToRate:
      return shelfCell<ProductTapToRateCollectionViewCell>();
    case Kind::reviewActions:
      return shelfCell<ProductReviewActionsCell>();
    case Kind::showHeaderHorizontal:
      return shelfCell<HorizontalShowHeaderCollectionViewCell>();
    case Kind::episodeHeaderHorizontal:
      return shelfCell<HorizontalEpisodeHeaderCollectionViewCell>();
    case Kind::circleList:
      return shelfCell<CircleListCell>();
    case Kind::channelUber:
      return shelfCell<PlaceholderCell>();  // ChannelUberCollectionViewCell
    case Kind::upsellBanner:
      return shelfCell<UpsellBannerCell>();
    case Kind::toggle:
      return shelfCell<ToggleCell>();
    case Kind::showEpisodeCountHeader:
      return shelfCell<ShowEpisodeCountHeaderCell>();
    case Kind::episodeUpsellBanner:
      return shelfCell<EpisodeUpsellBannerCell>();
    case Kind::dialogRequest:
      return shelfCell<HMSBannerCell>();
    case Kind::labelWithoutTopSeparator:
      return shelfCell<LabelWithoutTopSeparatorCell>();
    case Kind::label:
      return shelfCell<LabelCell>();
    case Kind::error:
      return shelfCell<ErrorCell>();
    case Kind::topSearchResult:
      return shelfCell<TopResultCell>();
    case Kind::showSearchResult:
    case Kind::channelSearchResult:
    case Kind::episodeSearchResult:
      return shelfCell<SearchResultCell>();
    case Kind::episodeChart:
      break;
  }
  return shelfCell<ChartEpisodeCell>();
}

}
