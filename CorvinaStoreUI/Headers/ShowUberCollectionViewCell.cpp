/*
 * Shows a show's header view above the stretching background of its base class, and tells the
 * shelf how high that is likely to be. The cell needs its object graph from configure before
 * applyModel, which takes the artwork loader from it. A model then goes to both the background and
 * the header view.
 */
#include "CorvinaStoreUI/Headers/ShowUberCollectionViewCell.h"

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "CorvinaStoreUI/Cells/ShelfAttributes.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Headers/ShowHeaderParts.h"
#include "CorvinaStoreUI/Headers/ShowHeaderView.h"
#include "CorvinaStoreUI/Headers/UberBackgroundView.h"
#include "CorvinaStoreUI/Text/Dimension.h"
#include "CorvinaStoreUI/Upsell/UpsellBannerView.h"

namespace CorvinaKit::CorvinaStoreUI {

// The first match wins, so a header with both a secondary button and an upsell banner is estimated
// at 498, not 541. An item that is no ShowHeader gets 456, which is also what shelfCell gets with
// its null item.
static ShelfCellHeight estimatedShowHeaderHeight(const ModernShelf::ItemPresentation&, const UITraitCollection&,
                                                 const ModernShelf::Item& item) {
  const auto header = as<ShowHeader>(item);
  constexpr CGFloat withCover = 456;
  if (!header) return {.absolute = withCover};
  if (header->secondaryButtonAction()) return {.absolute = 498};
  if (header->upsellBanner()) return {.absolute = 541};
  if (header->entitlementBadge() == true) return {.absolute = 483};
  return {.absolute = header->primaryArtwork().kind == HeaderModel::PrimaryArtwork::Kind::logo ? 450 : withCover};
}

ShelfCell ShowUberCollectionViewCell::shelfCell(const Presentation& of, const UITraitCollection& traits) {
  return {.layout = ShelfGrid{.cellHeight = estimatedShowHeaderHeight(of, traits, nullptr),
                              .cellHeightOfItem = &estimatedShowHeaderHeight,
                              .rowSpacing = {ShelfGridRowSpacing::Kind::fixed, 0},
                              .usesEstimatedHeight = true,
                              .ignoresLayoutMargins = true},
          .spacingBelow = Dimension::zero(),
          .hidesNextHeaderSeparator = true};
}

void ShowUberCollectionViewCell::init(CGRect frame) {
  UberCollectionViewCell::init(frame);
  showPageHeader_ = make<ShowHeaderView>();
  constrainFullSizeSubview(*contentView(), showPageHeader_);
  // Margins have to be handed on at each level from the cell to the header view; one link left out
  // would cut off those below.
  for (const auto& view : {strong<UIView>(this), contentView(), Ref<UIView>(showPageHeader_)})
    view->setPreservesSuperviewLayoutMargins(true);
}

void ShowUberCollectionViewCell::configure(const Presentation&, const Ref<BaseObjectGraph>& objectGraph) {
  objectGraph_ = objectGraph;
}

void ShowUberCollectionViewCell::applyShelfAttributes(const ShelfAttributes& shelfAttributes) {
  showPageHeader_->upsellBanner()->setSizeClass(shelfAttributes.sizeClass);
  showPageHeader_->setLowPageHeight(shelfAttributes.lowHeight);
  invalidateIntrinsicContentSize();
}

// Without an object graph the model is dropped and not remembered, so it has to be applied again
// after configure. One with the identifier and version already shown is skipped, which spares the
// picture a reload.
void ShowUberCollectionViewCell::applyModel(const Ref<ShowHeader>& model) {
  const auto isSame = [&](const ShowHeader& shown) {
    return shown.identifier() == model->identifier() && shown.version() == model->version();
  };
  if (!objectGraph_ || (showHeader_ && isSame(*showHeader_))) return;
  showHeader_ = model;
  const auto artworkLoader = objectGraph_->inject<ArtworkLoader>();
  // Has to come before applyBackground: the background view hands this flag to a picture's view
  // when it makes it, and a view already made doesn't learn of a change.
  if (const auto background = as<UberBackgroundView>(uberBackgroundView())) background->setHoldsName(!hasCover(*model));
  applyBackground(*model, *artworkLoader);
  showPageHeader_->apply(model, artworkLoader, objectGraph_);
}

}
