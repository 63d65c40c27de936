/*
 * Stacks a separator, texts and artwork half as high as it is wide. layoutSubviews() runs from top
 * to bottom, as the artwork's place depends on the last baseline that layoutTexts() returns.
 * shelfCell() reserves height for the same three parts.
 */
#include "CorvinaStoreUI/Cells/EditorialCardCollectionViewCell.h"

#include <algorithm>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "CorvinaStoreUI/Artwork/ShowArtwork.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

constexpr CGFloat artworkHeightOfWidth = 0.5;

CGFloat separatorThickness() { return Platform::preferred(0.5, 1.0); }

}

ShelfCell EditorialCardCollectionViewCell::shelfCell(const ModernShelf::ItemPresentation&,
                                                     const UITraitCollection& traits) {
  return cardInShelf(
      {.fractionOfWidth = artworkHeightOfWidth, .absolute = separatorThickness() + textHeight(traits, false)});
}

void EditorialCardCollectionViewCell::init(CGRect frame) {
  // The base sets up the labels and the artwork container first; the separator is then added to
  // them.
  init(frame, ArtworkContainer::Style::immediateDrillIn, HoverStyle::editorialCard());
  captionLabel()->setTextColorFollowsTintColor(true);
  separatorView_ = make<UIView>();
  separatorView_->setBackgroundColor(UIColor::separator());
  addSubview(separatorView_);
}

void EditorialCardCollectionViewCell::prepareForReuse() {
  CardCollectionViewCell::prepareForReuse();
  // Brings the line back if the cell was reused while its context menu had it hidden.
  setInContextMenu(false);
}

void EditorialCardCollectionViewCell::setInContextMenu(bool isIn) { separatorView_->setAlpha(isIn ? 0 : 1); }

void EditorialCardCollectionViewCell::layoutSubviews() {
  CardCollectionViewCell::layoutSubviews();
  separatorView_->setFrame({0, 0, bounds().width(), separatorThickness()});
  layoutArtwork(layoutTexts(false));
}

// Where the room is short, the space above the artwork gives way first, then its size.
void EditorialCardCollectionViewCell::layoutArtwork(CGFloat lastBaseline) {
  const auto area = bounds();
  const auto height = area.width() * artworkHeightOfWidth;
  const auto lowest = lastBaseline + artworkSpace(traitCollection(), false);
  // The subtitle's bottom edge, capped at lowest because std::clamp needs its bounds in order.
  const auto highest = std::min(lastBaseline + subtitleLabel()->lastBaselineFromBottom(), lowest);
  // Say the width is 300, so the artwork is 150 high, with highest 65 and lowest 80. A cell of 220
  // puts it at 70 in full size; one of 200 stops at 65 and leaves 135.
  const auto top = std::clamp(area.height() - height, highest, lowest);
  const auto fitting = std::clamp<CGFloat>(area.height() - top, 0, height);
  // The width shrinks along with the height to keep the shape: 135 high gives 270 wide, centred.
  const auto width = fitting / artworkHeightOfWidth;
  artworkContainer()->setFrame({area.midX() - width / 2, top, width, fitting});
}

CGSize EditorialCardCollectionViewCell::preferredArtworkSize() const {
  // Asks for the full size, even where layoutArtwork() has to show it smaller.
  const auto width = bounds().width();
  return {width, width * artworkHeightOfWidth};
}
UIView::ContentMode EditorialCardCollectionViewCell::contentMode(const ArtworkCrop& crop) const {
  return tileContentMode(crop);
}

}
