/*
 * Puts an offer banner into a collection cell and fits its width to the page. init builds the
 * banner and two rival constraints, and follow switches between them, first by the cell's own
 * width and later by the size class from the shelf attributes. configure has to run before
 * applyModel, since it fetches the loader that the banner uses.
 */
#include "CorvinaStoreUI/Upsell/UpsellBannerCell.h"

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Artwork/ArtworkLoader.h"
#include "CorvinaStoreUI/Cells/ShelfAttributes.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Upsell/UpsellBannerView.h"

namespace CorvinaKit::CorvinaStoreUI {

ShelfCell UpsellBannerCell::shelfCell(const ModernShelf::ItemPresentation&, const UITraitCollection&) {
  // The banner's minimum height is only the estimate; top and bottom constraints let the banner
  // decide the real one.
  return {.layout =
              ShelfGrid{.cellHeight = {.absolute = UpsellBannerView::minimumHeight}, .usesEstimatedHeight = true}};
}

void UpsellBannerCell::init(CGRect frame) {
  UICollectionViewCell::init(frame);
  bannerView_ = make<UpsellBannerView>(UpsellBannerView::LayoutStyle::compact);
  const auto content = contentView();
  addConstrainedSubviews(*content, {bannerView_});
  NSLayoutConstraint::activate({bannerView_->topAnchor().constraintEqualTo(content->topAnchor()),
                                bannerView_->bottomAnchor().constraintEqualTo(content->bottomAnchor()),
                                bannerView_->leadingAnchor().constraintEqualTo(content->leadingAnchor())});
  // Both are only made here; follow activates the one that applies.
  widthConstraint_ = bannerView_->widthAnchor().constraintEqualToConstant(UpsellBannerView::maximumWidth);
  trailingConstraint_ = bannerView_->trailingAnchor().constraintEqualTo(content->trailingAnchor());
  follow(SizeClass(frame.width()));
}

void UpsellBannerCell::configure(const ModernShelf::ItemPresentation&, const Ref<BaseObjectGraph>& objectGraph) {
  artworkLoader_ = objectGraph->inject<ArtworkLoader>();
}

void UpsellBannerCell::applyShelfAttributes(const ShelfAttributes& shelfAttributes) {
  follow(shelfAttributes.sizeClass);
}

void UpsellBannerCell::follow(SizeClass sizeClass) {
  // The old constraint goes before the new one comes. Active together, they would conflict unless
  // the content were exactly maximumWidth wide.
  const bool isWide = sizeClass.isWideHorizontal();
  (isWide ? trailingConstraint_ : widthConstraint_)->setActive(false);
  (isWide ? widthConstraint_ : trailingConstraint_)->setActive(true);
  bannerView_->setSizeClass(sizeClass);
}

void UpsellBannerCell::applyModel(const Ref<UpsellBanner>& model) { bannerView_->applyModel(model, artworkLoader_); }

}
