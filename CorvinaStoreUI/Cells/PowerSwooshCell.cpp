/*
 * Draws a card with square artwork at the top and a title and subtitle centred in the strip below.
 * applyModel() fills the labels and picks the colour of the card; layoutSubviews() sets all frames
 * from the size of the content view. shelfCell() asks for a height of the width plus 86, and the
 * layout divides the card in the same way: 300 wide makes 386 high.
 */
#include "CorvinaStoreUI/Cells/PowerSwooshCell.h"

#include <algorithm>

#include "AppFamily/CorvinaUI/Colors.h"
#include "CorvinaStoreUI/Artwork/ArtworkView.h"
#include "CorvinaStoreUI/Artwork/ShowArtwork.h"
#include "CorvinaStoreUI/Cells/CellTexts.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Primitives/CardCorners.h"
#include "CorvinaStoreUI/Primitives/ShadowView.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// chinHeight serves both the requested height and the layout, which keeps the strip from
// overlapping the artwork.
constexpr CGFloat chinHeight = 86, textMargin = 12, shadowMargin = 12;

}

ShelfCell PowerSwooshCell::shelfCell(const ModernShelf::ItemPresentation&, const UITraitCollection&) {
  return {.layout = ShelfGrid{.columns = Grid::d, .cellHeight = {.fractionOfWidth = 1, .absolute = chinHeight}}};
}

void PowerSwooshCell::init(CGRect frame) {
  UICollectionViewCell::init(frame);
  shadowView_ = make<ShadowView>();
  shadowView_->setShadow(Shadow::medium());
  shadowView_->setCornerRadius(CardCorners::plate, CornerStyle::continuous);
  background_ = make<RoundedCornerView>();
  background_->setBorderColor(UIColor::white(0.6, 0.1));
  background_->setBorderWidth(1);
  background_->setCornerRadius(CardCorners::plate, CornerStyle::continuous);
  artworkView_ = make<ArtworkView>();
  titleLabel_ = make<DynamicTypeLabel>(IdiomSpecificFontUseCase::subhead(), 3);
  subtitleLabel_ = make<DynamicTypeLabel>(IdiomSpecificFontUseCase::subheadEmph(), 1);
  background_->addSubview(artworkView_);
  // Order matters: the shadow goes in first and lies beneath the card, the labels last and above
  // it.
  contentView()->addSubview(shadowView_);
  contentView()->addSubview(background_);
  for (const auto& label : {titleLabel_, subtitleLabel_}) {
    label->setTextColor(UIColor::white());
    label->setTextAlignment(NSTextAlignment::center);
    contentView()->addSubview(label);
  }
}

void PowerSwooshCell::applyModel(const Ref<Action>& model) {
  titleLabel_->setText(model->title());
  // Title and subtitle share three lines; an absent or empty subtitle leaves its line to the
  // title.
  titleLabel_->setNumberOfLines(model->accessoryText().value_or("").empty() ? 3 : 2);
  subtitleLabel_->setText(model->accessoryText());
  const auto own = model->artwork() ? model->artwork()->backgroundColor : nullptr;
  const auto color = own ? own : Theme::secondaryBackgroundColor();
  // Resolved anew for the traits at hand, so the darkened colour follows light and dark mode. The
  // colour is captured by value because the closure outlives this call.
  background_->setBackgroundColor(UIColor::dynamic([color](const UITraitCollection& traits) {
    return backgroundColorSuitableForWhiteText(color->resolvedColor(traits));
  }));
  setNeedsLayout();
}

void PowerSwooshCell::layoutSubviews() {
  UICollectionViewCell::layoutSubviews();
  const auto area = contentView()->bounds();
  const CGRect chin{0, area.height() - chinHeight, area.width(), chinHeight};
  background_->setFrame(area);
  // Inset at the top and sides but not at the bottom: on a card of 300 by 386 the shadow's shape
  // is 276 by 374 and ends level with the lower edge.
  shadowView_->setFrame(area.inset({shadowMargin, shadowMargin, 0, shadowMargin}));
  // The width serves as height too, which keeps the artwork square.
  artworkView_->setFrame({0, 0, area.width(), area.width()});
  constexpr IdiomAwareValue<CGFloat> lineSpacing{16, 20};
  layoutCentred({{titleLabel_, {lineSpacing, IdiomSpecificFontUseCase::subhead()}, true},
                 {subtitleLabel_, {lineSpacing, IdiomSpecificFontUseCase::subheadEmph()}, true}},
                chin.inset({0, textMargin, 0, textMargin}), *this);
}

UIView::ContentMode PowerSwooshCell::contentMode(const ArtworkCrop& crop) const { return tileContentMode(crop); }

}
