/*
 * Decides which type of cell shows an item, from the kind of item alone. One switch covers the
 * kinds: loading and error have cells of their own, and every other kind named here gets
 * PlaceholderCell. Kinds that are listed together share one line and so change together. The
 * function keeps no state, and a kind that no case returns for ends at the last line.
 */
#include "CorvinaStoreUI/Shelves/ShelfCellTypes.h"

#include "CorvinaStoreUI/App/ErrorCell.h"
#include "CorvinaStoreUI/Cells/PlaceholderCell.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Pages/LoadingCell.h"

namespace CorvinaStoreUI {

// Behind each placeholder stands the name of the cell that takes its line.
const ShelfCell& cellType(ModernShelf::ItemKind kind) {
  using Kind = ModernShelf::ItemKind;
  // There is no default case, so a compiler that warns about unhandled enum values can point to a
  // kind that was added without a line here. Adding a default would silence that.
  switch (kind) {
    // Both kinds share a line, so a cell given to one is given to the other; to part them, split
    // the case.
    case Kind::episode:
    case Kind::episodeMultiShow:
      return shelfCell<PlaceholderCell>();  // MultiShowEpisodeCell
    case Kind::episodeUpNext:
      return shelfCell<PlaceholderCell>();  // EpisodeUpNextCollectionViewCell
    // The prototype kinds have lines apart from episodeUpNext and episodeMultiShow, so either side
    // can change alone.
    case Kind::episodeUpNextPrototype:
      return shelfCell<PlaceholderCell>();  // PrototypeUpNextEpisodeCollectionViewCell
    case Kind::episodeMultiShowPrototype:
      return shelfCell<PlaceholderCell>();  // PrototypeUpNextMultiShowEpisodeCell
    // List and grid get the same cell, so the difference between them has to come from somewhere
    // other than the cell type.
    case Kind::episodeSearchList:
    case Kind::episodeSearchGrid:
      return shelfCell<PlaceholderCell>();  // OldEpisodeCell
    case Kind::episodeHero:
      return shelfCell<PlaceholderCell>();  // EpisodeHero
    case Kind::episodeSingleShow:
      return shelfCell<PlaceholderCell>();  // SingleShowEpisodeCell
    case Kind::externalLink:
      return shelfCell<PlaceholderCell>();  // ExternalLinkCell
    case Kind::highlight:
      return shelfCell<PlaceholderCell>();  // HighlightCell
    case Kind::highlightItem:
      return shelfCell<PlaceholderCell>();  // HighlightItemCell
    // Round and channel lockups share one line, with or without a chart. largeLockup and
    // largeChartLockup are not among them and have lines further down.
    case Kind::circleLockup:
    case Kind::largeCircleLockup:
    case Kind::channelLockup:
    case Kind::circleChartLockup:
    case Kind::channelChartLockup:
      return shelfCell<PlaceholderCell>();  // CircleLockupView
    // The inline and stacked forms take the same cell as the plain one, so the cell type does not
    // tell them apart.
    case Kind::information:
    case Kind::informationInline:
    case Kind::informationStackedInline:
      return shelfCell<PlaceholderCell>();  // InformationCell
    case Kind::linkList:
    case Kind::linkListBody:
    case Kind::linkListLibrary:
      return shelfCell<PlaceholderCell>();  // LinkListCell
    case Kind::paragraph:
      return shelfCell<PlaceholderCell>();  // ParagraphCell
    case Kind::powerSwoosh:
      return shelfCell<PlaceholderCell>();  // PowerSwooshCell
    case Kind::searchHint:
      return shelfCell<PlaceholderCell>();  // SearchHintCell
    // The compact form is no type of its own either.
    case Kind::searchLanding:
    case Kind::searchLandingCompact:
      return shelfCell<PlaceholderCell>();  // SearchLandingCell
    case Kind::largeLockup:
      return shelfCell<PlaceholderCell>();  // LargeLockupCollectionViewCell
    case Kind::showHero:
      return shelfCell<PlaceholderCell>();  // ShowHeroCell
    case Kind::subscriptionLink:
      return shelfCell<PlaceholderCell>();  // SubscriptionLinkCell
    case Kind::editorialCard:
      return shelfCell<PlaceholderCell>();  // EditorialCardCollectionViewCell
    case Kind::showcase:
      return shelfCell<PlaceholderCell>();  // ShowcaseCollectionViewCell
    case Kind::brick:
      return shelfCell<PlaceholderCell>();  // BrickCollectionViewCell
    case Kind::actionPill:
      return shelfCell<PlaceholderCell>();  // ActionPillCollectionViewCell
    case Kind::largeChartLockup:
      return shelfCell<PlaceholderCell>();  // LargeChartLockupCollectionViewCell
    // Each of the uber kinds for rooms, shows and episodes has a line of its own, as does
    // channelUber below.
    case Kind::roomUber:
      return shelfCell<PlaceholderCell>();  // RoomUberCollectionViewCell
    case Kind::showUber:
      return shelfCell<PlaceholderCell>();  // ShowUberCollectionViewCell
    case Kind::episodeUber:
      return shelfCell<PlaceholderCell>();  // EpisodeHeaderCollectionViewCell
    // expectShowsWhatIsThere treats this kind apart: its cell must name kind, item and shelf like
    // the others, but no impressions are expected from it.
    case Kind::loading:
      return shelfCell<LoadingCell>();
    case Kind::ratings:
      return shelfCell<PlaceholderCell>();  // ProductRatingCollectionViewCell
    // Reviews get one cell type whether or not they are in a list; ratings, tapToRate and
    // reviewActions are separate.
    case Kind::reviews:
    case Kind::reviewsList:
      return shelfCell<PlaceholderCell>();  // ModernProductReviewCollectionViewCell
    case Kind::tapToRate:
      return shelfCell<PlaceholderCell>();  // ProductTapToRateCollectionViewCell
    case Kind::reviewActions:
      return shelfCell<PlaceholderCell>();  // ProductReviewActionsCell
    // The horizontal headers are kinds apart from showUber and episodeUber, so a change to those
    // does not reach them.
    case Kind::showHeaderHorizontal:
      return shelfCell<PlaceholderCell>();  // HorizontalShowHeaderCollectionViewCell
    case Kind::episodeHeaderHorizontal:
      return shelfCell<PlaceholderCell>();  // HorizontalEpisodeHeaderCollectionViewCell
    case Kind::circleList:
      return shelfCell<PlaceholderCell>();  // CircleListCell
    case Kind::channelUber:
      return shelfCell<PlaceholderCell>();  // ChannelUberCollectionViewCell
    case Kind::upsellBanner:
      return shelfCell<PlaceholderCell>();  // UpsellBannerCell
    case Kind::toggle:
      return shelfCell<PlaceholderCell>();  // ToggleCell
    case Kind::showEpisodeCountHeader:
      return shelfCell<PlaceholderCell>();  // ShowEpisodeCountHeaderCell
    case Kind::episodeUpsellBanner:
      return shelfCell<PlaceholderCell>();  // EpisodeUpsellBannerCell
    case Kind::dialogRequest:
      return shelfCell<PlaceholderCell>();  // HMSBannerCell
    // A kind of its own rather than a setting of label, so the two can have different cells.
    case Kind::labelWithoutTopSeparator:
      return shelfCell<PlaceholderCell>();  // LabelWithoutTopSeparatorCell
    case Kind::label:
      return shelfCell<PlaceholderCell>();  // LabelCell
    // Like loading, this kind has a real cell type, so a change to PlaceholderCell does not touch
    // it.
    case Kind::error:
      return shelfCell<ErrorCell>();
    case Kind::topSearchResult:
      return shelfCell<PlaceholderCell>();  // TopResultCell
    // Shows, channels and episodes found by a search share one cell type, while the top result has
    // its own line above.
    case Kind::showSearchResult:
    case Kind::channelSearchResult:
    case Kind::episodeSearchResult:
      return shelfCell<PlaceholderCell>();  // SearchResultCell
    // Leaves the switch on purpose and gets its cell from the return below, so a change to that
    // line changes charts of episodes too.
    case Kind::episodeChart:
      break;
  }
  // Also reached by a value that matches no case, such as a number cast to the enum. Without this
  // return such a value would run off the end of the function, which is undefined behaviour.
  return shelfCell<PlaceholderCell>();  // ChartEpisodeCell
}

}
