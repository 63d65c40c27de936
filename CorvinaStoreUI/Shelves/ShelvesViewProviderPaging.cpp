// Scrolls a shelf sideways by a page, where the pointer has buttons for it.
#include <set>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "CorvinaStoreUI/Shelves/ShelfPageControl.h"
#include "CorvinaStoreUI/Shelves/ShelvesViewProvider.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/UIKit/Collections/UICollectionView.h"

namespace CorvinaKit::CorvinaStoreUI {

using Direction = HorizontalScrollDirection;

// The insets keep the buttons level with the artwork by leaving out the text of a cell. A grid
// cell's height is a fraction of its width plus an absolute part, and that absolute part is taken
// as the text: with 60 points of it below the artwork, the result is a bottom inset of 60. Lists,
// shelves of several rows and cells without a fractional height get no insets, so the buttons use
// the whole height.
UIEdgeInsets ShelvesViewProvider::pageButtonInsets(const ModernShelf& shelf, const UITraitCollection& traits) {
  const auto& presentation = shelf.itemPresentation;  // the buttons stand beside the artwork
  const auto* grid = presentation.rows == 1 ? shelfCell(presentation, traits).grid() : nullptr;
  if (!grid || grid->cellHeight.fractionOfWidth <= 0) return {};
  using Position = ShelfCellFixedHeightPosition;
  const auto text = grid->cellHeight.absolute;
  return {.top = grid->fixedHeightPosition == Position::above ? text : 0,
          .bottom = grid->fixedHeightPosition == Position::below ? text : 0};
}

void ShelvesViewProvider::configurePageControl(ShelfPageControl& control, const Ref<const ModernShelf>& shelf,
                                               const UITraitCollection& traits) {
  // The handler holds the shelf itself but the provider only weakly, so a control that is kept for
  // reuse doesn't keep the provider alive.
  control.pageControls()->setScrollHandle(weakly(
      this,
      [shelf](const ShelvesViewProvider& provider, Direction direction) { provider.scrollPage(*shelf, direction); }));
  control.pageControls()->setAvailableScrollDirections(availableScrollDirections(*shelf));
  control.setVerticalButtonInsets(pageButtonInsets(*shelf, traits));
  control.setShelfBackground(shelf->itemPresentation.background);
}

// Runs from the handler that layout() sets on the section. The control exists only while the
// collection view shows it, so finding none is normal and ends the update.
void ShelvesViewProvider::updatePageControls(const ModernShelf& shelf) {
  const auto view = collectionView_.lock();
  const auto indexPath = converter_.indexPath(shelf);
  const auto control = view && indexPath
                           ? as<ShelfPageControl>(view->supplementaryView(ShelfPageControl::elementKind, *indexPath))
                           : nullptr;
  if (!control) return;
  control->pageControls()->setAvailableScrollDirections(availableScrollDirections(shelf));
  control->setVerticalButtonInsets(pageButtonInsets(shelf, view->traitCollection()));  // the text may be larger now
}

// A direction is offered exactly when firstItemOfPage() finds an item there, which is the same
// question scrollPage() asks when a button is pressed.
std::set<Direction> ShelvesViewProvider::availableScrollDirections(const ModernShelf& shelf) const {
  std::set<Direction> available;
  for (const auto direction : {Direction::left, Direction::right})
    if (firstItemOfPage(shelf, direction)) available.insert(direction);
  return available;
}

void ShelvesViewProvider::scrollPage(const ModernShelf& shelf, Direction direction) const {
  const auto first = firstItemOfPage(shelf, direction);
  if (!first) return;
  const auto episode = as<LibraryEpisodeLockup>(converter_.item(*first));
  Loggers::shelfSystem().debug("PageControls: scrolling to \"%s\" at IndexPath %s",
                               episode ? episode->title() : std::nullopt, *first);
  collectionView_.lock()->scrollToItem(*first, UICollectionView::ScrollPosition::left, true);
}

// The next page on that side are the items that would be seen whole there. The layout knows them where they lie while
// the shelf isn't scrolled.
std::optional<IndexPath> ShelvesViewProvider::firstItemOfPage(const ModernShelf& shelf, Direction direction) const {
  const auto view = collectionView_.lock();
  const auto section = converter_.index(shelf);
  const auto strip = view && section ? view->collectionViewLayout()->strip(*section) : std::nullopt;
  if (!strip) return std::nullopt;
  const auto margins = view->layoutMargins();
  const auto gutter = PageSize::of(*view).gutters();
  const auto width = strip->frame.width() - margins.left - margins.right;
  // Columns repeat every width plus gutter, so a page does too. With a strip of 1000 points,
  // margins of 20 and a gutter of 20, the width is 960 and the step 980: from offset 0 the next
  // page spans 1000 to 1960, and the one before lies wholly left of the first item.
  const auto step = direction == Direction::left ? -(width + gutter) : width + gutter;
  const CGRect page(strip->frame.minX() + margins.left + strip->offset.x + step, strip->frame.minY(), width,
                    strip->frame.height());

  std::optional<IndexPath> first;
  for (const auto& item : view->collectionViewLayout()->layoutAttributesForElements(page)) {
    // Half a gutter of tolerance on either side allows for a shelf that rests slightly off a
    // column. With a gutter of 20, an item that begins 8 points too early still counts, one that
    // begins 12 too early doesn't.
    const bool isWhole = item.frame.minX() + gutter / 2 >= page.minX() && item.frame.maxX() <= page.maxX() + gutter / 2;
    // The layout also returns headers, backgrounds and the control itself, hence the check for
    // cells. The lowest index path is kept, whatever order the attributes come in.
    if (item.representedElementCategory == UICollectionViewLayoutAttributes::Category::cell && isWhole &&
        (!first || item.indexPath < *first))
      first = item.indexPath;
  }
  return first;
}

}
