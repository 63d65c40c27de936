/*
 * Builds, fills and lays out the three texts that editorial cards share, and measures the room
 * they need. Texts are placed from baseline to baseline: layoutTexts sets the caption first, hands
 * what is below its baseline to CardTextLayout, and answers the last baseline so that a subclass
 * can put the artwork there. textHeight adds up the same kind of spaces beforehand, so that a
 * shelf can size the cell without making one.
 */
#include "CorvinaStoreUI/Cells/CardCollectionViewCell.h"

#include <algorithm>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Models/EditorialCard.h"
#include "CorvinaStoreUI/Artwork/ArtworkView.h"
#include "CorvinaStoreUI/Artwork/ShowArtwork.h"
#include "CorvinaStoreUI/Cells/CardTextLayout.h"
#include "CorvinaStoreUI/Cells/CellTexts.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using UseCase = IdiomSpecificFontUseCase;

// This and titleSpace serve both textHeight and layoutTexts, so a change moves the texts and the
// height of the cell together.
Dimension captionSpace() { return {{42, 23}, UseCase::editorialCaption()}; }
Dimension titleSpace() { return {{20, 24}, UseCase::editorialTitle()}; }
Dimension subtitleSpace() { return {{20, 24}, UseCase::editorialSubtitle()}; }

}

ShelfCell CardCollectionViewCell::cardInShelf(ShelfCellHeight cellHeight) {
  return {.layout = ShelfGrid{.columns = Grid::a,
                              .cellHeight = cellHeight,
                              .fixedHeightPosition = ShelfCellFixedHeightPosition::above,
                              .rowSpacing = {ShelfGridRowSpacing::Kind::fixed}}};
}

CGFloat CardCollectionViewCell::artworkSpace(const UITraitCollection& traits, bool useLanguageAwareScaling) {
  return Dimension{{14, 15}}.value(traits, Dimension::defaultRoundingRule, useLanguageAwareScaling);
}

CGFloat CardCollectionViewCell::textHeight(const UITraitCollection& traits, bool useLanguageAwareScaling) {
  auto height = artworkSpace(traits, useLanguageAwareScaling);
  // Each space is rounded before it is added, just as CardTextLayout rounds that of the title;
  // rounding the sum instead could leave the two a little apart.
  for (const auto& space : {captionSpace(), titleSpace(), subtitleSpace()})
    height += space.value(traits, Dimension::defaultRoundingRule, useLanguageAwareScaling);
  return height;
}

void CardCollectionViewCell::init(CGRect frame, ArtworkContainer::Style style, std::optional<HoverStyle> hoverStyle) {
  artworkContainer_ = make<ArtworkContainer>(style, makeTileArtworkView(), std::move(hoverStyle));
  captionLabel_ = make<DynamicTypeLabel>(UseCase::editorialCaption(), 1);
  // One line to begin with; CardTextLayout gives it a second when it has no subtitle and is too
  // wide.
  titleLabel_ = make<DynamicTypeLabel>(UseCase::editorialTitle(), 1);
  subtitleLabel_ = make<DynamicTypeLabel>(UseCase::editorialSubtitle(), 1);
  subtitleLabel_->setTextColor(UIColor::secondaryLabel());
  UICollectionViewCell::init(frame);
  addSubviews(*contentView(), {captionLabel_, titleLabel_, subtitleLabel_, artworkContainer_});
  installHoverGestureRecognizer();
  setAccessibilityElement(true);
  setAccessibilityTraits(UIAccessibilityTraits::button);
  // Reads the labels at the moment of asking, so new texts need no new block.
  setAccessibilityLabelBlock([this] {
    return spokenTexts({captionLabel_->text(), titleLabel_->text(), subtitleLabel_->text()});
  });
}

void CardCollectionViewCell::applyTexts(const EditorialCard& card) {
  // A missing caption stays missing and is not turned into an empty one.
  captionLabel_->setText(card.caption() ? std::optional(uppercased(*card.caption())) : std::nullopt);
  titleLabel_->setText(card.title());
  subtitleLabel_->setText(card.subtitle());
  // The title may need another number of lines even if the size of the cell stays the same.
  setNeedsLayout();
}

CGFloat CardCollectionViewCell::layoutTexts(bool useLanguageAwareScaling) {
  auto area = bounds();
  const auto captionBaseline =
      FixedSpaceLabelLayout{{{captionLabel_, captionSpace(), true}}, useLanguageAwareScaling}.layout(area, *this);
  // The height has to be taken before the origin moves: with 300 points and a baseline at 42 it is
  // 258, but maxY would count the 42 twice afterwards. In a cell that is too low it stops at 0.
  area.size.height = std::max<CGFloat>(area.maxY() - captionBaseline, 0);
  area.origin.y = captionBaseline;
  return CardTextLayout{{titleLabel_, titleSpace()}, subtitleLabel_, useLanguageAwareScaling}.layout(area, *this);
}

void CardCollectionViewCell::prepareForReuse() {
  UICollectionViewCell::prepareForReuse();
  artworkContainer_->artworkView()->setImage(nullptr);
  CorvinaStoreUI::setHovering(*this, false, false);
}

}
