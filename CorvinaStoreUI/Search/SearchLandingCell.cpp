/*
 * Draws a tile with a picture and a title over it. shelfCell gives the proportions without needing
 * a cell, configure picks the matching style and font, applyModel sets the title, and
 * layoutSubviews places both views from the current font and bounds. init has to come first, as it
 * makes the views that configuring and layout use without a check.
 */
#include "CorvinaStoreUI/Search/SearchLandingCell.h"

#include <algorithm>

#include "AppFamily/CorvinaUI/Layout.h"
#include "CorvinaStoreUI/Artwork/ArtworkView.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Primitives/CardCorners.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using ItemKind = ModernShelf::ItemKind;
using UseCase = IdiomSpecificFontUseCase;

// Height as a fraction of width: a tile 162 wide is 112 high when compact and 54 when regular. The
// decimal points matter, as 56 / 81 and 1 / 3 in integers would be 0.
constexpr CGFloat compactHeightOfWidth = 56.0 / 81, regularHeightOfWidth = 1.0 / 3;
constexpr Grid columnsOnLowPages{{2, 2, 3, 4, 4, 4, 4, 4}};  // tiles about as large as on the phone upright

}

ShelfCell SearchLandingCell::shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits) {
  const bool isCompact = of.itemKind == ItemKind::searchLandingCompact;
  return {.layout =
              ShelfGrid{.columns = isLow(traits) ? columnsOnLowPages : Grid::custom223,
                        .cellHeight = {.fractionOfWidth = isCompact ? compactHeightOfWidth : regularHeightOfWidth},
                        .rowSpacing = {ShelfGridRowSpacing::Kind::gutter}}};
}

void SearchLandingCell::init(CGRect frame) {
  UICollectionViewCell::init(frame);
  artworkView_ = make<ArtworkView>();
  artworkView_->setClipsToBounds(true);  // pictures of another shape
  artworkView_->setCornerRadius(CardCorners::category, CornerStyle::circular);
  artworkView_->setBorderColor(ArtworkView::artworkBorderColor());
  artworkView_->setBorderWidth(0.5);
  artworkView_->setBackgroundColor(Theme::corvinaPurpleColor());  // the title is white, also without a picture
  label_ = make<DynamicTypeLabel>(UseCase::bodyEmph(), 0, NSLineBreakMode::byTruncatingTail);
  label_->setTextColor(UIColor::white());
  contentView()->addSubview(artworkView_);
  contentView()->addSubview(label_);
  setAccessibilityIgnoresInvertColors(true);
  setAccessibilityElement(true);
  setAccessibilityTraits(UIAccessibilityTraits::button);
  // Read when asked for, so a reused cell speaks its present title.
  setAccessibilityLabelBlock([this] { return label_->text(); });
}

void SearchLandingCell::configure(const ModernShelf::ItemPresentation& presentation, const Ref<BaseObjectGraph>&) {
  // The same test as in shelfCell; if they differed, preferredArtworkSize would divide by another
  // ratio than the grid used.
  style_ = presentation.itemKind == ItemKind::searchLandingCompact ? Style::compact : Style::regular;
  label_->setFontUseCase(style_ == Style::compact ? UseCase::subheadEmph() : UseCase::bodyEmph());
  setNeedsLayout();
}

void SearchLandingCell::applyModel(const Ref<Action>& model) {
  label_->setText(model->title());
  setNeedsLayout();
}

void SearchLandingCell::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UICollectionViewCell::traitCollectionDidChange(previous);
  setNeedsLayout();
}

// The last line stands on the lower margin; more lines grow upwards, as far as there is room.
void SearchLandingCell::layoutSubviews() {
  UICollectionViewCell::layoutSubviews();
  artworkView_->setFrame(contentView()->bounds());
  const auto vertical = label_->font()->scaledValue(12);
  const CGFloat horizontal = style_ == Style::compact ? 12 : 16;
  const auto area = contentView()->bounds().inset({vertical, horizontal, vertical, horizontal});
  const auto belowBaseline = label_->lastBaselineFromBottom();
  // With a compact tile of 162 by 112, a vertical margin of 12, text 20 high and 5 below the
  // baseline, the area ends at 100, so the label runs from 85 to 105 and its baseline sits on 100.
  // At most it is 88 + 5 = 93 high and starts at 12.
  const auto height = std::min(label_->sizeThatFits({area.width(), 0}).height, area.height() + belowBaseline);
  label_->setFrame({area.minX(), area.maxY() + belowBaseline - height, area.width(), height});
}

CGSize SearchLandingCell::preferredArtworkSize() const {
  const auto height = contentView()->bounds().height();
  // Undoes the ratio of shelfCell: 112 high gives 162 wide again.
  return {height / (style_ == Style::compact ? compactHeightOfWidth : regularHeightOfWidth), height};
}
std::optional<ArtworkAlignment> SearchLandingCell::artworkAlignment() const { return ArtworkAlignment::top; }

}
