#include "CorvinaStoreUI/Headers/ShowUberCollectionViewCell.h"

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "CorvinaStoreUI/Cells/ShelfAttributes.h"
#include "CorvinaStoreUI/Headers/ShowHeaderView.h"
#include "CorvinaStoreUI/Text/Dimension.h"
#include "CorvinaStoreUI/Upsell/UpsellBannerView.h"

namespace CorvinaStoreUI {

static CGFloat estimatedShowHeaderHeight(const Ref<ShowHeader>& of) {
  constexpr CGFloat withCover = 456;
  if (!of) return withCover;
  if (of->secondaryButtonAction()) return 498;
  if (of->upsellBanner()) return 541;
  if (of->entitlementBadge() == true) return 483;
  return of->primaryArtwork().kind == HeaderModel::PrimaryArtwork::Kind::logo ? 450 : withCover;
}

ShelfCellHeight ShowUberCollectionViewCell::cellHeight(const Presentation&, const UITraitCollection&) {
  return {.fractionOfWidth = 0, .absolute = estimatedShowHeaderHeight(nullptr)};
}
ShelfCellHeight ShowUberCollectionViewCell::cellHeight(const Presentation&, const UITraitCollection&,
                                                       const ModernShelf::Item& item) {
  return {.fractionOfWidth = 0, .absolute = estimatedShowHeaderHeight(as<ShowHeader>(item))};
}
std::optional<Dimension> ShowUberCollectionViewCell::spacingBelow(const Presentation&, const UITraitCollection&) {
  return Dimension::zero();
}

void ShowUberCollectionViewCell::init(CGRect frame) {
  UberCollectionViewCell::init(frame);
  showPageHeader_ = make<ShowHeaderView>();
  constrainFullSizeSubview(*contentView(), showPageHeader_);
  for (const auto& view : {strong<UIView>(this), contentView(), Ref<UIView>(showPageHeader_)})
    view->setPreservesSuperviewLayoutMargins(true);
}

void ShowUberCollectionViewCell::configure(const Presentation&, const Ref<BaseObjectGraph>& objectGraph) {
  objectGraph_ = objectGraph;
}

void ShowUberCollectionViewCell::applyShelfAttributes(const ShelfAttributes& shelfAttributes) {
  showPageHeader_->upsellBanner()->setSizeClass(shelfAttributes.sizeClass);
}

void ShowUberCollectionViewCell::applyModel(const Ref<ShowHeader>& model) {
  if (!objectGraph_ || (showHeader_ && showHeader_->identifier() == model->identifier())) return;
  showHeader_ = model;
  const auto artworkLoader = objectGraph_->inject<ArtworkLoader>();
  applyBackground(*model, *artworkLoader);
  showPageHeader_->apply(model, artworkLoader, objectGraph_);
}

}
