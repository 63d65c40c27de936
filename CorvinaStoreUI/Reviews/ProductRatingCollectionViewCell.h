#pragma once

#include <vector>

#include "AppFamily/MercatorKit/Models/Ratings.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"

namespace CorvinaKit {

class UIStackView;

namespace CorvinaStoreUI {

class DynamicTypeLabel;
class RatingRowView;

// How a show is rated on the whole: the average as a large number, and a bar for each number of stars.
class ProductRatingCollectionViewCell : public UICollectionViewCell, public TypedShelfUIKitCell<Ratings> {
 public:
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  using UICollectionViewCell::init;
  void init(CGRect frame) override;
  const std::vector<Ref<RatingRowView>>& ratingRows() const { return ratingRows_; }  // five stars first
  void applyModel(const Ref<Ratings>& model) override;
  void layoutSubviews() override;

 private:
  Ref<DynamicTypeLabel> currentRatingLabel_{}, outOfRatingLabel_{}, ratingCountLabel_{};
  std::vector<Ref<RatingRowView>> ratingRows_{};
  Ref<UIStackView> ratingBreakdownStack_{};
};

}

}
