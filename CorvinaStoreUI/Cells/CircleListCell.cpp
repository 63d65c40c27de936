#include "CorvinaStoreUI/Cells/CircleListCell.h"

#include <algorithm>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Artwork/ArtworkLoader.h"
#include "CorvinaStoreUI/Artwork/ArtworkView.h"
#include "CorvinaStoreUI/Cells/CellArtwork.h"
#include "CorvinaStoreUI/Cells/CellTexts.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Primitives/Shadow.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "CorvinaStoreUI/Text/LabelLayouts.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaStoreUI {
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
  for (const auto& view :
       std::initializer_list<Ref<UIView>>{artworkView_, ordinalLabel_, eyebrowLabel_, titleLabel_, subtitleLabel_})
    contentView()->addSubview(view);
  setAccessories({{}});
}

void CircleListCell::configure(const ModernShelf::ItemPresentation&, const Ref<BaseObjectGraph>& objectGraph) {
  artworkLoader_ = objectGraph->inject<ArtworkLoader>();
}

void CircleListCell::applyModel(const Ref<LegacyLockup>& model) {
  if (model->icon()) showArtwork(*model->icon());
  ordinalLabel_->setText(model->ordinal());
  eyebrowLabel_->setText(model->eyebrow());
  titleLabel_->setText(model->title());
  subtitleLabel_->setText(joinedLines(model->subtitles()));
  setNeedsLayout();
}

void CircleListCell::showArtwork(const ArtworkModel& artwork) {
  const auto config = artwork.config({artworkSide, artworkSide}, ContentMode::scaleAspectFit);
  artworkView_->apply(artwork, config);
  artworkView_->setStyle(ArtworkStyle::round);
  if (artworkLoader_) artworkLoader_->fetchArtwork(config, MCRResourceLoadReason::onScreen, true, artworkView_, true);
}

void CircleListCell::prepareForReuse() {
  UICollectionViewListCell::prepareForReuse();
  forgetArtwork(*artworkView_, artworkLoader_);
}

CGFloat CircleListCell::placeSubviews() {
  auto& content = *contentView();
  const auto margins = content.directionalLayoutMargins();
  const auto height = content.bounds().height();
  const auto centred = [&](CGSize size) { return roundToViewScale((height - size.height) / 2, *this); };

  auto x = margins.leading;
  const CGSize artwork{artworkSide, artworkSide};
  artworkView_->setFrame(leadingRect({{x, centred(artwork)}, artwork}, content));
  x += artworkSide + spacing;

  const bool hasOrdinal = ordinalLabel_->text().has_value();
  auto ordinal = hasOrdinal ? ordinalLabel_->sizeThatFits(content.bounds().size) : CGSize();
  ordinalLabel_->setHidden(!hasOrdinal);
  if (hasOrdinal) {
    ordinal.width = std::max(ordinal.width, ordinalWidth);
    ordinalLabel_->setFrame(leadingRect({{x, centred(ordinal)}, ordinal}, content));
    x += ordinal.width + spacing;
  }

  constexpr CGFloat lineSpacing = 20, unlimited = 10000;
  const auto width = std::max<CGFloat>(content.bounds().width() - x - margins.trailing, 0);
  WrappingLabelLayout{{{eyebrowLabel_, {lineSpacing, UseCase::body()}, true},
                       {titleLabel_, {lineSpacing, UseCase::body()}, true},
                       {subtitleLabel_, {lineSpacing, UseCase::body()}, true}}}
      .layout(leadingRect({x, 0, width, unlimited}, content), *this);
  CGRect texts;
  for (const auto& label : {eyebrowLabel_, titleLabel_, subtitleLabel_})
    if (!label->isHidden()) texts = texts.isEmpty() ? label->frame() : texts.united(label->frame());
  const auto down = centred(texts.size) - texts.minY();
  for (const auto& label : {eyebrowLabel_, titleLabel_, subtitleLabel_})
    label->setFrame(label->frame().offsetBy(0, down));

  return std::max({artworkSide, ordinal.height, texts.height()}) + margins.top + margins.bottom;
}

UICollectionViewLayoutAttributes CircleListCell::preferredLayoutAttributesFitting(
    const UICollectionViewLayoutAttributes& attributes) {
  auto preferred = attributes;
  preferred.frame.size.height = placeSubviews();
  return preferred;
}

void CircleListCell::layoutSubviews() {
  UICollectionViewListCell::layoutSubviews();
  placeSubviews();
}

}
