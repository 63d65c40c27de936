#include "CorvinaStoreUI/Episodes/OldEpisodeCell.h"

#include <algorithm>

#include "AppFamily/CorvinaUI/Layout.h"
#include "CorvinaStoreUI/Artwork/ArtworkView.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Episodes/EpisodeEyebrowView.h"
#include "CorvinaStoreUI/Episodes/EpisodeView.h"
#include "Platform/UIKit/Layout/NSLayoutConstraint.h"
#include "Platform/UIKit/Layout/UILayoutGuide.h"

namespace CorvinaStoreUI {
namespace {

using Style = EpisodeView::Style;

Style styleOf(const ModernShelf::ItemPresentation& presentation) {
  return presentation.itemKind == ModernShelf::ItemKind::episodeSearchList ? Style::searchRow : Style::searchTile;
}

CGFloat verticalInset(const UITraitCollection& traits) {
  return isMac(traits) ? 10 : Dimension{16, UIFontTextStyle::body}.value(traits);
}

}

ShelfCell OldEpisodeCell::shelfCell(const Presentation& of, const UITraitCollection& traits) {
  const auto style = styleOf(of);
  if (style == Style::searchRow) return {.layout = ShelfList{.offersSwipeActions = true}};
  const auto height = 2 * verticalInset(traits) + EpisodeView::estimatedHeight(style, traits);
  return {.layout = ShelfGrid{.columns = Grid::a,
                              .cellHeight = {.absolute = height},
                              .rowSpacing = {ShelfGridRowSpacing::Kind::fixed},
                              .showsRowSeparators = true,
                              .rowSeparatorLeadingInset = EpisodeView::textInset(traits, style)}};
}

void OldEpisodeCell::configure(const Presentation& presentation, const Ref<BaseObjectGraph>&) {
  if (episodeView_) return;
  const auto style = styleOf(presentation);
  isListRow_ = style == Style::searchRow;
  episodeView_ = make<EpisodeView>(style);
  contentView()->addSubview(episodeView_);
  if (!isListRow_) return;
  const auto separator = separatorLayoutGuide(), margins = layoutMarginsGuide();
  const auto belowText = separator->leadingAnchor().constraintEqualTo(margins->leadingAnchor(),
                                                                      EpisodeView::textInset(traitCollection(), style));
  belowText->setPriority(highestBreakable);  // unless the row is narrower
  belowText->setActive(true);
  separator->trailingAnchor().constraintEqualTo(margins->trailingAnchor())->setActive(true);
}

void OldEpisodeCell::applyModel(const Ref<LegacyEpisodeLockup>& model) {
  episodeView_->apply(model);
  setNeedsLayout();
}

void OldEpisodeCell::prepareForReuse() {
  UICollectionViewListCell::prepareForReuse();
  if (episodeView_) episodeView_->prepareForReuse();
}

Ref<ArtworkView> OldEpisodeCell::artworkView() const { return episodeView_->artworkView(); }
CGSize OldEpisodeCell::preferredArtworkSize() const { return episodeView_->preferredArtworkSize(); }

CGRect OldEpisodeCell::contentArea() const {
  const auto margins = isListRow_ ? directionalLayoutMargins() : NSDirectionalEdgeInsets();
  const auto bounds = contentView()->bounds();
  const auto inset = verticalInset(traitCollection());
  return {margins.leading, inset, std::max<CGFloat>(bounds.width() - margins.leading - margins.trailing, 1),
          std::max<CGFloat>(bounds.height() - 2 * inset, 0)};
}

UICollectionViewLayoutAttributes OldEpisodeCell::preferredLayoutAttributesFitting(
    const UICollectionViewLayoutAttributes& attributes) {
  auto preferred = attributes;
  if (episodeView_ && isListRow_)
    preferred.frame.size.height =
        episodeView_->heightFitting(contentArea().width()) + 2 * verticalInset(traitCollection());
  return preferred;
}

void OldEpisodeCell::subviewDidInvalidateIntrinsicContentSize(UIView& subview) {
  UICollectionViewListCell::subviewDidInvalidateIntrinsicContentSize(subview);
  if (episodeView_ && &subview == episodeView_->captionView().get())
    invalidateIntrinsicContentSize();  // comes and goes
}

void OldEpisodeCell::layoutMarginsDidChange() {
  UICollectionViewListCell::layoutMarginsDidChange();
  setNeedsLayout();
}

void OldEpisodeCell::layoutSubviews() {
  UICollectionViewListCell::layoutSubviews();
  if (episodeView_) episodeView_->setFrame(leadingRect(contentArea(), *contentView()));
}

}
