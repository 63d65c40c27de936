/*
 * Declares the cell that joins the shelf's interface for typed models to a banner view. The shelf
 * hands over a loader, its attributes and a model in separate calls, and the cell passes them on
 * to the banner.
 */
#pragma once

#include "AppFamily/CorvinaUI/SizeClass.h"
#include "AppFamily/MercatorKit/Models/UpsellBanner.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"

namespace CorvinaKit {

namespace MercatorKit {
class ArtworkLoader;
}

namespace CorvinaStoreUI {

struct ShelfCell;
class UpsellBannerView;

// An offer as a row of a page. On wide pages it is no wider than a card.
class UpsellBannerCell : public UICollectionViewCell, public TypedShelfUIKitCell<UpsellBanner> {
 public:
  // Static, because the shelf needs the measurements before there is a cell.
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  using UICollectionViewCell::init;
  void init(CGRect frame) override;
  void configure(const ModernShelf::ItemPresentation& presentation, const Ref<BaseObjectGraph>& objectGraph) override;
  void applyShelfAttributes(const ShelfAttributes& shelfAttributes) override;
  void applyModel(const Ref<UpsellBanner>& model) override;
  const Ref<UpsellBannerView>& bannerView() const { return bannerView_; }

 private:
  // Chooses the width constraint and tells the banner the same size class, so that both agree.
  void follow(SizeClass sizeClass);

  // Null until configure has run.
  Ref<ArtworkLoader> artworkLoader_{};
  Ref<UpsellBannerView> bannerView_{};
  Ref<NSLayoutConstraint> widthConstraint_{}, trailingConstraint_{};  // one of them counts
};

}

}
