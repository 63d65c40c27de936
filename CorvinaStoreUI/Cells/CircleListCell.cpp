/*
 * Lays out a list row from the leading edge: round artwork, an optional ordinal, then up to three
 * lines of text blocks. init() makes the views that the other methods dereference, so it has to
 * run first. configure() then stores the artwork loader that applyModel() and prepareForReuse()
 * hand on. applyModel() only fills the views and asks for layout; cellLayout() works out the
 * frames and the row's height from what the labels hold at that moment.
 */
#include "CorvinaStoreUI/Cells/CircleListCell.h"

#include <algorithm>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Artwork/ArtworkLoader.h"
#include "CorvinaStoreUI/Artwork/ArtworkView.h"
#include "CorvinaStoreUI/Artwork/ShowArtwork.h"
#include "CorvinaStoreUI/Cells/CellTexts.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Primitives/Shadow.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "CorvinaStoreUI/Text/LabelLayouts.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using UseCase = IdiomSpecificFontUseCase;

constexpr CGFloat artworkSide = 90, spacing = 10, ordinalWidth = 36;

}

ShelfCell CircleListCell::shelfCell(const ModernShelf::ItemPresentation&, const UITraitCollection&) {
  return {.layout = ShelfList{}};
}

void CircleListCell::init(CGRect frame) {
  UICollectionViewListCell::init(frame);
  artworkView_ = make<ArtworkView>();
  artworkView_->setShadow(Shadow{UIColor::white(0, 0.15), 3, {0, 2}});
  ordinalLabel_ = make<DynamicTypeLabel>(UseCase::bodyEmph(), 1);
  ordinalLabel_->setTextAlignment(NSTextAlignment::center);
  eyebrowLabel_ = make<DynamicTypeLabel>(UseCase::caption2Emph(), 1);
  eyebrowLabel_->setTextColor(UIColor::secondaryLabel());
  titleLabel_ = make<DynamicTypeLabel>(UseCase::body(), 1);
  subtitleLabel_ = make<DynamicTypeLabel>(UseCase::subheadShort(), 2);
  subtitleLabel_->setTextColor(UIColor::secondaryLabel());
  addSubviews(*contentView(), {artworkView_, ordinalLabel_, eyebrowLabel_, titleLabel_, subtitleLabel_});
  setAccessories({{}});
  setAccessibilityElement(true);
  // The block reads the labels when it is asked, so the spoken text follows the latest
  // applyModel() without being set again.
  setAccessibilityLabelBlock([this] {  // the place first, though it stands lower than the eyebrow
    return spokenTexts({ordinalLabel_->text(), eyebrowLabel_->text(), titleLabel_->text(), subtitleLabel_->text()});
  });
}

void CircleListCell::configure(const ModernShelf::ItemPresentation&, const Ref<BaseObjectGraph>& objectGraph) {
  artworkLoader_ = objectGraph->inject<ArtworkLoader>();
}

void CircleListCell::applyModel(const Ref<LegacyLockup>& model) {
  // Without an icon no artwork is requested, and the view relies on prepareForReuse() having let
  // go of the previous row's.
  if (model->icon())
    showArtwork(*model->icon(), {artworkSide, artworkSide}, ContentMode::scaleAspectFit, artworkView_, artworkLoader_);
  artworkView_->setStyle(ArtworkStyle::round);
  ordinalLabel_->setText(model->ordinal());
  // cellLayout() tests this flag, so a row without an ordinal gives its column to the texts.
  ordinalLabel_->setHidden(!model->ordinal());
  eyebrowLabel_->setText(model->eyebrow());
  titleLabel_->setText(model->title());
  subtitleLabel_->setText(joinedLines(model->subtitles()));
  setNeedsLayout();
}

void CircleListCell::prepareForReuse() {
  UICollectionViewListCell::prepareForReuse();
  forgetArtwork(*artworkView_, artworkLoader_);
}

std::optional<CellLayout> CircleListCell::cellLayout() {
  const auto& content = *contentView();
  const auto margins = content.directionalLayoutMargins();
  const auto area = content.bounds().size;
  CellLayout layout;
  auto x = margins.leading;
  // Each call moves x past the view it placed, so the order of the calls is the order in the row.
  const auto placeCentred = [&](const Ref<UIView>& view, CGSize size) {
    layout.places.push_back({view, {{x, roundToViewScale((area.height - size.height) / 2, *this)}, size}});
    x += size.width + spacing;
  };
  placeCentred(artworkView_, {artworkSide, artworkSide});
  // Keeps its default size when the ordinal is hidden, and so has no say in the row's height
  // below.
  CGSize ordinal;
  if (!ordinalLabel_->isHidden()) {
    ordinal = ordinalLabel_->sizeThatFits(area);
    // The minimum width lets the texts of neighbouring rows start at the same x. With a leading
    // margin of 16 that is 16 + 90 + 10 + 36 + 10 = 162; only an ordinal wider than 36 pushes them
    // further.
    ordinal.width = std::max(ordinal.width, ordinalWidth);
    placeCentred(ordinalLabel_, ordinal);
  }

  constexpr CGFloat lineSpacing = 20, unlimited = 10000;  // so that no text is hidden before the row has its height
  // In a very narrow row the difference would be negative, hence the floor of 0.
  const auto width = std::max<CGFloat>(area.width - x - margins.trailing, 0);
  // The tall rectangle shares its middle with the row: at a height of 110 it starts at -4945 and
  // is centred on 55.
  const auto texts = layoutCentred({{eyebrowLabel_, {lineSpacing, UseCase::body()}, true},
                                    {titleLabel_, {lineSpacing, UseCase::body()}, true},
                                    {subtitleLabel_, {lineSpacing, UseCase::body()}, true}},
                                   leadingRect({x, (area.height - unlimited) / 2, width, unlimited}, content), *this);
  layout.height = std::max({artworkSide, ordinal.height, texts.height()}) + margins.top + margins.bottom;
  return layout;
}

}
