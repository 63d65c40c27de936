// Where the items of a shelf stand, and what lies around them: background, header, paging buttons, and the distance to
// the next shelf.
#include <algorithm>
#include <utility>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/InteractionContext.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/CorvinaUI/PresentationSource.h"
#include "AppFamily/KestrelUI/DisplayScale.h"
#include "AppFamily/KestrelUI/Separator.h"
#include "AppFamily/MercatorKit/Services/EpisodeControllerProtocol.h"
#include "CorvinaStoreUI/Cells/SeparatorView.h"
#include "CorvinaStoreUI/Primitives/Geometry.h"
#include "CorvinaStoreUI/Shelves/ShelfBackgroundView.h"
#include "CorvinaStoreUI/Shelves/ShelfHeaderKind.h"
#include "CorvinaStoreUI/Shelves/ShelfPageControl.h"
#include "CorvinaStoreUI/Shelves/ShelfSnapshot.h"
#include "CorvinaStoreUI/Shelves/ShelvesViewProvider.h"
#include "CorvinaStoreUI/Text/Dimension.h"
#include "Platform/UIKit/Collections/UICollectionLayoutListConfiguration.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Controllers/UIViewController.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using BackgroundKind = ModernShelf::Background::Kind;
using ItemPresentation = ModernShelf::ItemPresentation;
using Length = NSCollectionLayoutDimension;
using Orientation = ItemPresentation::Orientation;
using Placement = ShelfCellListSeparatorMode::Placement;
using SeparatorOptions = ModernTitleHeaderView::SeparatorOptions;

// The same distance serves between rows, above an untitled first shelf and between untitled
// shelves of one background, so that these look like one run of rows. List rows touch, and the
// fallback follows the reader's text size.
CGFloat rowSpacing(const ShelfCell& type, const UITraitCollection& traits, PageSize pageSize) {
  if (type.list()) return 0;
  const auto spacing = type.grid()->rowSpacing;
  if (spacing.kind == ShelfGridRowSpacing::Kind::fixed) return spacing.length;
  if (spacing.kind == ShelfGridRowSpacing::Kind::gutter) return pageSize.gutters();
  return Dimension::bodySpacing20().value(traits);
}

// No shelf counts as uncoloured, and so does a featured gradient. headerStyle() relies on both,
// for the first shelf and for shelves around a gradient.
bool isColoured(const ModernShelf* shelf) {
  const auto& background = shelf ? shelf->itemPresentation.background : std::nullopt;
  return background && background->kind != BackgroundKind::featuredGradient;
}

// Above the title there is more room where a coloured band begins, and most where one has ended.
const TitleHeaderStyle& headerStyle(const ModernShelf& shelf, const ModernShelf* previous) {
  using Style = TitleHeaderStyle;
  // The shelf must have a header here; layout() asks for a style only when it does.
  const bool isEyebrow = shelf.header->displaySubtitleAsEyebrow;
  // Only whether there is a colour matters, not which one: two neighbours in different colours
  // still get the medium style.
  if (isColoured(&shelf) == isColoured(previous)) return isEyebrow ? Style::mediumEyebrow() : Style::medium();
  if (isColoured(&shelf)) return isEyebrow ? Style::mediumSpaciousEyebrow() : Style::mediumSpacious();
  return isEyebrow ? Style::mediumExtraSpaciousEyebrow() : Style::mediumExtraSpacious();
}

// Negative insets make the background larger than its section. Sideways it covers the margins that
// the caller passes in; upwards and downwards it goes 1000 points beyond the page at the first and
// last shelf. Elsewhere it still reaches one point below its section, and a gradient never gets
// more than that.
NSCollectionLayoutDecorationItem backgroundItem(const ModernShelf::Background& background, bool isFirst, bool isLast,
                                                CGFloat margin) {
  constexpr CGFloat beyondPage = 1000;  // so that no other colour shows when the page is pulled
  auto item = ShelfBackgroundView::layout(background);
  const bool isGradient = background.kind == BackgroundKind::featuredGradient;
  item.contentInsets = {isFirst && !isGradient ? -beyondPage : 0, -margin, isLast && !isGradient ? -beyondPage : -1,
                        -margin};
  return item;
}

// The height is only an estimate, which the collection view replaces with the measured one.
// Button, separator and style are part of the element kind, so a change in one of them asks for a
// different kind of view. The header is pinned only if its title has a context action, and lies
// above the page control, 210 over 200.
NSCollectionLayoutBoundarySupplementaryItem headerItem(const Header& header, const TitleHeaderStyle& style,
                                                       SeparatorOptions separator, bool forceHideButton,
                                                       const UITraitCollection& traits) {
  const auto height = ModernTitleHeaderView::roughHeightEstimate(header, style, traits);
  return {.layoutSize = {Length::fractionalWidth(1), Length::estimated(height)},
          .elementKind = ShelfHeaderKind::of(forceHideButton, separator, style).elementKind,
          .zIndex = 210,
          .pinToVisibleBounds = bool(header.titleContextAction)};
}

// A bottom boundary item begins under the section's bottom inset, so it has to be lifted by that
// inset as well as by its own height. For items 300 points high and an inset of 32 the offset is
// -332, which puts its top at the top of the items.
NSCollectionLayoutBoundarySupplementaryItem pageControlItem(CGFloat height, CGFloat bottomInset, CGFloat margin) {
  return {.layoutSize = {Length::fractionalWidth(1), Length::absolute(height)},
          .elementKind = ShelfPageControl::elementKind,
          .absoluteOffset = {0, -(height + bottomInset)},  // over the items
          .zIndex = 200,
          .contentInsets = {0, -margin, 0, -margin},
          .alignment = NSCollectionLayoutBoundarySupplementaryItem::Alignment::bottom};
}

// Decides the lines of one row so that two neighbours never both draw the line between them.
// Normally each row but the first draws the line above itself. If a custom placement wants a line
// at the bottom, each row draws the one below itself instead, and only the first may add one
// above. With three rows, custom(true, false) gives lines above all three, and custom(true, true)
// adds one under the last.
UIListSeparatorConfiguration separators(UIListSeparatorConfiguration proposed, bool isFirst, Placement placement,
                                        ShelfCellListSeparatorMode::Layout layout, bool isNarrow) {
  using Layout = ShelfCellListSeparatorMode::Layout;
  using Visibility = UIListSeparatorConfiguration::Visibility;
  const auto visibleIf = [](bool isVisible) { return isVisible ? Visibility::visible : Visibility::hidden; };
  if (placement.kind == Placement::Kind::never) {
    proposed.topSeparatorVisibility = proposed.bottomSeparatorVisibility = Visibility::hidden;
    return proposed;
  }
  const bool isCustom = placement.kind == Placement::Kind::custom, isBelow = isCustom && placement.bottom;
  proposed.topSeparatorVisibility = visibleIf(isFirst ? isCustom && placement.top : !isBelow);
  proposed.bottomSeparatorVisibility = visibleIf(isBelow);
  // A custom layout keeps the insets that the list proposed. Otherwise both ends stand at the
  // margin, except that the default layout runs to the trailing edge on narrow pages.
  if (layout != Layout::custom) {
    const bool reachesEdge = layout == Layout::default_ && isNarrow;
    const auto margin = proposed.bottomSeparatorInsets.leading;  // where the texts begin, inside the safe area
    proposed.bottomSeparatorInsets = {0, margin, 0, reachesEdge ? 0 : margin};
  }
  // Copied last, so that the top line has the final insets of the bottom one in either case.
  proposed.topSeparatorInsets = proposed.bottomSeparatorInsets;
  return proposed;
}

// The sizes that rows and columns are built from, worked out once by body(). The spacing lies only
// between rows: three rows of 100 with a spacing of 20 are 340 high. heightOf() expects at least
// one row.
struct GridMeasures {
  int columns = 1;
  CGSize itemSize{};
  CGFloat gutter = 0, spacing = 0;  // between columns, between rows
  CGFloat heightOf(int rows) const { return rows * itemSize.height + (rows - 1) * spacing; }
};

NSCollectionLayoutItem gridItem(const GridMeasures& measures) {
  NSCollectionLayoutItem item;
  item.layoutSize = {Length::fractionalWidth(1), Length::absolute(measures.itemSize.height)};
  return item;
}

// The line is moved down by half the row spacing, 10 points for a spacing of 20, so it stands in
// the gap and not on the cell. Without row separators this is the same as gridItem().
NSCollectionLayoutItem separatedItem(const ShelfGrid& type, const GridMeasures& measures,
                                     const UITraitCollection& traits) {
  auto item = gridItem(measures);
  if (type.showsRowSeparators)
    item.supplementaryItems = {
        {.layoutSize = {Length::fractionalWidth(1), Length::absolute(Separator::thickness(traits))},
         .elementKind = SeparatorView::elementKind,
         .absoluteOffset = {0, measures.spacing / 2},
         .zIndex = 10,
         .contentInsets = {0, type.rowSeparatorLeadingInset, 0, 0}}};
  return item;
}

NSCollectionLayoutSection rowsOf(const ShelfGrid& type, const GridMeasures& measures, const UITraitCollection& traits) {
  auto item = separatedItem(type, measures, traits);
  // This has to come before the group is made, since the group takes its own height from the
  // item's size.
  if (type.usesEstimatedHeight) item.layoutSize.height = Length::estimated(measures.itemSize.height);
  auto row = NSCollectionLayoutGroup::horizontal(item.layoutSize, item, measures.columns);
  row.interItemSpacing = measures.gutter;
  NSCollectionLayoutSection section(std::move(row));
  section.interGroupSpacing = measures.spacing;
  section.contentInsetsReference =
      type.ignoresLayoutMargins ? UIContentInsetsReference::none : UIContentInsetsReference::layoutMargins;
  return section;
}

// They scroll sideways. No line below the bottom row.
NSCollectionLayoutSection columnsOf(const ShelfGrid& type, const GridMeasures& measures, int rows,
                                    const UITraitCollection& traits) {
  // Cell, inner group and column must all use the same kind of height. If one of them stayed
  // absolute, a cell that grows would be held to the first guess.
  const auto height = type.growsSideways ? Length::estimated : Length::absolute;
  const auto growing = [&](NSCollectionLayoutItem item) {
    item.layoutSize.height = height(measures.itemSize.height);
    return item;
  };
  std::vector<NSCollectionLayoutItem> column;
  // All rows but the last go into a group of their own, because the last needs an item without a
  // line. The height stays the same: for three rows of 100 with a spacing of 20, the inner group
  // has 220, and with 20 and the last 100 it comes to heightOf(3), 340. A single row needs no
  // inner group.
  if (rows > 1) {
    column.push_back(
        NSCollectionLayoutGroup::vertical({Length::fractionalWidth(1), height(measures.heightOf(rows - 1))},
                                          growing(separatedItem(type, measures, traits)), rows - 1));
    column.back().interItemSpacing = measures.spacing;
  }
  column.push_back(growing(gridItem(measures)));
  const auto width = roundedToScaleOf(measures.itemSize.width, traits, FloatingPointRoundingRule::down);
  auto group =
      NSCollectionLayoutGroup::vertical({Length::absolute(width), height(measures.heightOf(rows))}, std::move(column));
  group.interItemSpacing = measures.spacing;
  NSCollectionLayoutSection section(std::move(group));
  // What the columns have lost by that goes between them: the last one ends with the lines of the page.
  const auto lost = measures.columns * (measures.itemSize.width - width);
  // For example, four columns of 225.3 at scale 2 become 225 wide and lose 1.2 points together, so
  // each of the three gaps grows by 0.4. With a single column there is no gap to share among, and
  // the maximum keeps the divisor from being zero.
  section.interGroupSpacing = measures.gutter + lost / std::max(measures.columns - 1, 1);
  section.contentInsetsReference = UIContentInsetsReference::layoutMargins;
  // A swipe comes to rest with a column at the leading edge, where firstItemOfPage() also expects
  // its columns.
  section.orthogonalScrollingBehavior =
      NSCollectionLayoutSection::OrthogonalScrollingBehavior::continuousGroupLeadingBoundary;
  if (!isFeatureEnabled(Corvina::horizontalShelfSlowDeceleration))
    section.orthogonalScrollingProperties.decelerationRate = UIScrollView::DecelerationRate::fast;
  return section;
}

}

// The items.

ShelvesViewProvider::SectionBody ShelvesViewProvider::body(const NSCollectionLayoutEnvironment& environment,
                                                           const HeaderSeparators& headerSeparators,
                                                           const ItemPresentation& presentation, PageSize pageSize,
                                                           const std::vector<ModernShelf::Item>& items) {
  const auto& traits = environment.traitCollection;
  const auto& cell = shelfCell(presentation, traits);
  // A cell type is a list or a grid, so once this has been ruled out grid() can be dereferenced.
  if (const auto* type = cell.list()) return list(*type, environment, headerSeparators, presentation);

  const auto& type = *cell.grid();
  const auto info = pageSize.columnInfo(type.columns);
  // The first item stands for all: the cells of a shelf share one height. An empty shelf has no
  // item to ask and takes the height of the type.
  const auto height = type.cellHeightOfItem && !items.empty()
                          ? type.cellHeightOfItem(presentation, traits, items.front())
                          : type.cellHeight;
  const GridMeasures measures{.columns = std::max(info.columns, 1),
                              .itemSize = {info.columnWidth, height.forWidth(info.columnWidth)},
                              .gutter = pageSize.gutters(),
                              .spacing = rowSpacing(cell, traits, pageSize)};
  // Without the horizontal info, layout() adds no page control and never takes all items to be in
  // sight, unless there are none.
  if (presentation.orientation == Orientation::vertical) return {rowsOf(type, measures, traits)};
  // There are only as many rows as the items can fill across the page, up to the number asked for.
  // With two columns and a limit of three, 3 items make one row, 4 make two and 40 make three. The
  // outer maximum keeps one row even for an empty shelf.
  const int rows = std::max(std::min(int(items.size()) / measures.columns, presentation.rows), 1);
  return {columnsOf(type, measures, rows, traits), std::nullopt,
          HorizontalSectionInfo{measures.columns * rows, measures.heightOf(rows)}};
}

// Builds a list section and hands back its separator mode, from which layout() tells how far the
// line of the header has to run.
ShelvesViewProvider::SectionBody ShelvesViewProvider::list(const ShelfList& type,
                                                           const NSCollectionLayoutEnvironment& environment,
                                                           const HeaderSeparators& headerSeparators,
                                                           const ItemPresentation& presentation) {
  const auto mode = type.separatorMode;
  const auto& [above, aboveNext] = headerSeparators;
  auto placement = mode.placement;
  // The default placement depends on the headers around. The list draws a line above its first row
  // when the shelf has no header or its header has no line, and one at the bottom when the next
  // header goes without. If the options are empty, as where the background changes, neither
  // comparison holds and no line is drawn.
  if (placement.kind == Placement::Kind::default_)
    placement = Placement::custom(above == SeparatorOptions::marginToEdge || above == SeparatorOptions::none,
                                  aboveNext == SeparatorOptions::none);

  UICollectionLayoutListConfiguration configuration(UICollectionLayoutListConfiguration::Appearance::plain);
  configuration.showsSeparators = placement.kind != Placement::Kind::never;
  configuration.backgroundColor = presentation.background ? presentation.background->color() : nullptr;
  const bool isNarrow = isCompact(environment.traitCollection);
  // Called later for each row, so it captures plain copies and not the environment, which is a
  // reference that ends with the layout pass.
  configuration.itemSeparatorHandler = [placement, layout = mode.layout, isNarrow](
                                           const IndexPath& indexPath, UIListSeparatorConfiguration proposed) {
    return separators(std::move(proposed), indexPath.item() == 0, placement, layout, isNarrow);
  };
  if (type.offersSwipeActions) {
    // Both edges share one function and differ only in the flag. The provider is held weakly,
    // since the collection view's layout keeps these closures.
    const auto provider = [this](bool leading) {
      return weakly(this, [leading](const ShelvesViewProvider& provider, const IndexPath& indexPath) {
        return provider.swipeActions(indexPath, leading);
      });
    };
    configuration.leadingSwipeActionsConfigurationProvider = provider(true);
    configuration.trailingSwipeActionsConfigurationProvider = provider(false);
  }
  return {NSCollectionLayoutSection::list(configuration, environment), mode};
}

// Needs the item, a view controller to present from and the cell on screen. If one is missing, as
// when the cell has just scrolled away, there are no actions.
std::optional<UISwipeActionsConfiguration> ShelvesViewProvider::swipeActions(const IndexPath& indexPath,
                                                                             bool leading) const {
  const auto item = converter_.item(indexPath);
  const auto view = collectionView_.lock();
  const auto viewController = view ? nearest<UIViewController>(*view) : nullptr;
  const auto cell = view ? view->cellForItem(indexPath) : nullptr;
  if (!as<ExpressibleByJSON>(item) || !viewController || !cell) return std::nullopt;
  return episodeController_->swipeActions(item, PresentationSource(viewController, cell), interactionContext(*cell),
                                          leading);
}

// What lies around them.

std::optional<SeparatorOptions> ShelvesViewProvider::headerSeparatorOptions(const ModernShelf* shelf,
                                                                            const ModernShelf* below,
                                                                            const UITraitCollection& traits) {
  // The order of these cases matters. A shelf without a header is reported as marginToEdge before
  // anything else, and list() takes that as leave to draw its own line above the first row.
  if (!shelf || !shelf->header) return SeparatorOptions::marginToEdge;
  if (hideAllHeaderSeparators_) return SeparatorOptions::none;
  // The shelf passed as below is the one that comes before in the order of sections; the first
  // shelf has none.
  if (!below) return SeparatorOptions::marginToMargin;
  const auto upper = adjustedItemPresentation(below->itemPresentation, traits);
  if (shelfCell(upper, traits).hidesNextHeaderSeparator) return SeparatorOptions::none;
  // Here the backgrounds must be equal, not just both coloured. An empty result means that the
  // change of background already parts the shelves: the header draws no line and the list adds
  // none.
  const bool hasSameBackground = shelf->itemPresentation.background == below->itemPresentation.background;
  return hasSameBackground ? std::optional(SeparatorOptions::marginToMargin) : std::nullopt;
}

// The wishes of the cells come first: what the next shelf wants above it, then what this one wants
// below. Otherwise the last shelf gets the body spacing of 20, a title or another background calls
// for 32, and untitled shelves of one background follow each other at the distance of rows.
CGFloat ShelvesViewProvider::bottomInset(const ItemPresentation& presentation, const ModernShelf* next,
                                         const UITraitCollection& traits, PageSize pageSize) {
  if (const auto above = next ? shelfCell(next->itemPresentation, traits).spacingAbove : std::nullopt)
    return above->value(traits);
  const auto& type = shelfCell(presentation, traits);
  if (type.spacingBelow) return type.spacingBelow->value(traits);
  if (!next) return Dimension::bodySpacing20().value(traits);
  const bool hasHeader = showsHeaders_ && next->header;
  const bool hasSameBackground = next->itemPresentation.background == presentation.background;
  return hasHeader || !hasSameBackground ? Dimension::bodySpacing32().value(traits)
                                         : rowSpacing(type, traits, pageSize);
}

// Builds the whole section in an order that later steps depend on: neighbours, separators and
// items first, then background and insets, then the header and the page control. The result
// depends on the neighbours too, so the same shelf can look different in another place.
NSCollectionLayoutSection ShelvesViewProvider::layout(const Ref<const ModernShelf>& shelf,
                                                      const NSCollectionLayoutEnvironment& environment) {
  if (isClearfix(*shelf)) return NSCollectionLayoutSection({});
  const auto& traits = environment.traitCollection;
  const auto presentation = adjustedItemPresentation(shelf->itemPresentation, traits);
  const auto view = collectionView_.lock();
  const auto beside = view ? view->safeAreaInsets() : UIEdgeInsets();
  // The safe area is taken off first, so columns and margins are reckoned for the part of the page
  // that nothing covers.
  const PageSize pageSize{environment.container.contentSize.width - beside.left - beside.right};
  const auto margin = pageSize.margins();
  const auto previous = converter_.sectionBefore(*shelf);
  auto next = converter_.sectionAfter(*shelf);
  // An empty clearfix section at the end must not count as a neighbour, or the last shelf would
  // lose its extended background and its closing distance.
  if (next && isClearfix(*next)) next = nullptr;

  const auto above = headerSeparatorOptions(shelf.get(), previous.get(), traits);
  // Asked just as the next section will ask for itself, with this shelf as the one before. So both
  // agree on who draws the line between them.
  const auto aboveNext = headerSeparatorOptions(next.get(), shelf.get(), traits);
  auto [section, listSeparatorMode, horizontalInfo] =
      body(environment, {above, aboveNext}, presentation, pageSize, shelf->items);

  if (const auto& background = shelf->itemPresentation.background)
    section.decorationItems.push_back(
        backgroundItem(*background, !previous, !next, margin + std::max(beside.left, beside.right)));

  const bool hasHeader = showsHeaders_ && shelf->header;
  // Only a first shelf without a title needs room at the top. Elsewhere the header or the bottom
  // inset of the shelf before provides it.
  const auto topInset = hasHeader || previous ? 0 : rowSpacing(shelfCell(presentation, traits), traits, pageSize);
  section.contentInsets = {topInset, 0, bottomInset(presentation, next.get(), traits, pageSize), 0};

  if (hasHeader) {
    // This must match the condition in separators(), so that the line of the header ends where the
    // lines of the rows end.
    const bool isEdgeToEdgeList = listSeparatorMode &&
                                  listSeparatorMode->layout == ShelfCellListSeparatorMode::Layout::default_ &&
                                  isCompact(traits);
    const auto separator = above != SeparatorOptions::marginToMargin ? SeparatorOptions::none
                           : isEdgeToEdgeList                        ? SeparatorOptions::marginToEdge
                                                                     : SeparatorOptions::marginToMargin;
    // A title link is of no use if the shelf already shows everything. With four columns and two
    // rows, 8 items hide the button and 9 keep it. Other kinds of action keep theirs regardless.
    const bool showsAllItems = (horizontalInfo ? horizontalInfo->numberOfVisibleItems : 0) >= int(shelf->items.size());
    const auto& action = shelf->header->action;
    const bool leadsToTheSame = showsAllItems && action && action->kind == HeaderAction::Kind::titleLink;
    auto header = headerItem(*shelf->header, headerStyle(*shelf, previous.get()), separator, leadsToTheSame, traits);
    if (section.contentInsetsReference == UIContentInsetsReference::layoutMargins)
      header.contentInsets = {0, -margin, 0, -margin};  // as in lists: when pinned it hides all that scrolls under it
    section.boundarySupplementaryItems.push_back(std::move(header));
  }

  if (isMac(traits) && horizontalInfo) {
    // Uses the bottom inset set above, so the insets have to be in place by now.
    section.boundarySupplementaryItems.push_back(
        pageControlItem(horizontalInfo->allItemsHeight, section.contentInsets.bottom, margin));
    // The collection view calls this as the shelf scrolls, which keeps the arrows in step with
    // what can still be reached.
    section.visibleItemsInvalidationHandler =
        weakly(this, [shelf](ShelvesViewProvider& provider) { provider.updatePageControls(*shelf); });
  }
  return section;
}

}
