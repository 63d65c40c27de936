/*
 * Centres a spinner in a row and lets the margins above and below it give the row its height. The
 * spinner is started in init() and again whenever the cell is reused, so a recycled row does not
 * stand still.
 */
#include "CorvinaStoreUI/Cells/LoadingCell.h"

#include "AppFamily/CorvinaUI/Layout.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "Platform/UIKit/Layout/NSLayoutConstraint.h"
#include "Platform/UIKit/UIActivityIndicatorView.h"

namespace CorvinaKit::CorvinaStoreUI {

ShelfCell LoadingCell::shelfCell(const ModernShelf::ItemPresentation&, const UITraitCollection&) {
  return {.layout = ShelfList{.separatorMode = {ShelfCellListSeparatorMode::Placement::never()}},
          .spacingBelow = Dimension::zero(),
          .hidesNextHeaderSeparator = true};
}

void LoadingCell::init(CGRect frame) {
  constexpr CGFloat margin = 40;
  UICollectionViewListCell::init(frame);
  spinner_ = make<UIActivityIndicatorView>(UIActivityIndicatorView::Style::medium);
  const auto content = contentView();
  addConstrainedSubviews(*content, {spinner_});
  // The vertical constraints may break, so a provisional cell height that doesn't fit causes no
  // conflict. Once the row sizes itself, a spinner 20 high gives 40 + 20 + 40 = 100.
  NSLayoutConstraint::activate(
      {withPriority(spinner_->topAnchor().constraintEqualTo(content->topAnchor(), margin), highestBreakable),
       withPriority(spinner_->bottomAnchor().constraintEqualTo(content->bottomAnchor(), -margin), highestBreakable),
       spinner_->centerXAnchor().constraintEqualTo(content->centerXAnchor())});
  spinner_->startAnimating();
  setBackgroundConfiguration(UIBackgroundConfiguration::clear());
}

void LoadingCell::prepareForReuse() {
  UICollectionViewListCell::prepareForReuse();
  spinner_->startAnimating();
}

}
