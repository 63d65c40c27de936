#include "CorvinaStoreUI/Cells/HighlightItemCell.h"

#include <algorithm>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Artwork/ArtworkLoader.h"
#include "AppFamily/MercatorKit/Models/Highlight.h"
#include "AppFamily/Services/MMAttributionView.h"
#include "CorvinaStoreUI/Artwork/ArtworkContainer.h"
#include "CorvinaStoreUI/Artwork/ArtworkView.h"
#include "CorvinaStoreUI/Artwork/ShowArtwork.h"
#include "CorvinaStoreUI/Cells/CellTexts.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UIMenu.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using UseCase = IdiomSpecificFontUseCase;

CGFloat artworkSide() { return Platform::preferred(102, 97); }
CGFloat artworkInset() { return Platform::preferred(8, 12); }
CGFloat textSpacing() { return Platform::preferred(12, 20); }

FontUseCase titleFont() { return {UseCase::title3(), UseCase::body()}; }
FontUseCase subtitleFont() { return {UseCase::callout(), UseCase::footnote()}; }

}

ShelfCell HighlightItemCell::shelfCell(const ModernShelf::ItemPresentation&, const UITraitCollection&) {
  return {.layout = ShelfGrid{.columns = Grid::a,
                              .cellHeight = {.absolute = artworkSide() + 2 * artworkInset()},
                              .rowSpacing = {ShelfGridRowSpacing::Kind::fixed},
                              .showsRowSeparators = true,
                              .rowSeparatorLeadingInset = artworkSide() + textSpacing()}};
}

void HighlightItemCell::init(CGRect frame) {
  artworkContainer_ = make<ArtworkContainer>(ArtworkContainer::Style::immediatePlaySmall, make<ArtworkView>());
  titleLabel_ = make<DynamicTypeLabel>(titleFont(), Platform::preferred(1, 2), NSLineBreakMode::byTruncatingTail);
  subtitleLabel_ = make<DynamicTypeLabel>(subtitleFont(), 1);
  subtitleLabel_->setTextColor(UIColor::secondaryLabel());
  UICollectionViewCell::init(frame);
  setBackgroundConfiguration(UIBackgroundConfiguration::clear());
  addSubviews(*contentView(), {artworkContainer_, titleLabel_, subtitleLabel_});
  installHoverGestureRecognizer();
}

void HighlightItemCell::configure(const ModernShelf::ItemPresentation&, const Ref<BaseObjectGraph>& objectGraph) {
  artworkLoader_ = objectGraph->inject<ArtworkLoader>();
}

void HighlightItemCell::applyModel(const Ref<HighlightItem>& model) {
  artworkContainer_->configure(model);
  const auto& artworkView = artworkContainer_->artworkView();
  showArtwork(model->icon(), {artworkSide(), artworkSide()}, ContentMode::scaleAspectFit, artworkView, artworkLoader_);
  artworkView->setStyle(model->kind() == HighlightItem::Kind::channel ? ArtworkStyle::round
                                                                      : ArtworkStyle::roundedRect);
  titleLabel_->setText(model->title());
  subtitleLabel_->setText(firstLine(model->subtitles()));
  showHighlight(model->highlight());
  setNeedsLayout();
}

void HighlightItemCell::showHighlight(const Ref<Highlight>& highlight) {
  if (highlightView_) highlightView_->removeFromSuperview();
  highlightView_ = highlight ? make<MMAttributionView>(highlight->socialHighlight()) : nullptr;
  if (highlightView_) contentView()->addSubview(highlightView_);
}

std::vector<Ref<UIAction>> HighlightItemCell::contextMenuActions() {
  if (!highlightView_) return {};
  auto actions = highlightView_->contextMenuItems();
  const auto hide = std::ranges::find(actions, MMHideContextMenuIdentifier, &UIAction::identifier);
  if (hide != actions.end()) (*hide)->setTitle(Bundle::main()->localizedString("REMOVE_SINGULAR"));
  return actions;
}

void HighlightItemCell::prepareForReuse() {
  UICollectionViewCell::prepareForReuse();
  forgetArtwork(*artworkContainer_->artworkView(), artworkLoader_);
  CorvinaStoreUI::setHovering(*this, false, false);
}

void HighlightItemCell::layoutSubviews() {
  UICollectionViewCell::layoutSubviews();
  auto& content = *contentView();
  const auto side = artworkSide(), x = side + textSpacing();
  artworkContainer_->setFrame(leadingRect({0, artworkInset(), side, side}, content));
  const auto column =
      leadingRect({x, artworkInset(), std::max<CGFloat>(content.bounds().width() - x, 0), side}, content);

  constexpr CGFloat lowestRow = 24, rowSpacing = 8;
  CGFloat row = 0;
  if (highlightView_) {
    row = std::max(lowestRow, highlightView_->systemLayoutSizeFitting({column.width(), 0}, 1000).height);
    const bool hasRoom = side - row - rowSpacing >= titleLabel_->sizeThatFits(column.size).height;
    highlightView_->setHidden(!hasRoom);
    row = hasRoom ? row + rowSpacing : 0;
  }
  const Dimension lineSpacing{{18, 20}, subtitleFont()};
  const auto texts = layoutCentred({{titleLabel_, {{18, 20}, titleFont()}, true}, {subtitleLabel_, lineSpacing, true}},
                                   column, *this, row);
  if (row > 0) highlightView_->setFrame({column.minX(), texts.maxY() + rowSpacing, column.width(), row - rowSpacing});
}

std::optional<UIEdgeInsets> HighlightItemCell::previewMargins() const {
  return UIEdgeInsets{artworkInset(), 0, artworkInset(), 0};
}

}
