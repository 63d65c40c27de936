#pragma once

#include <optional>

#include "AppFamily/MercatorKit/Models/TapToRate.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "Platform/UIKit/Collections/UICollectionViewListCell.h"

namespace CorvinaKit {

class UIStackView;

namespace CorvinaStoreUI {

class DynamicTypeLabel;
class StarRatingControl;

// Asks for a rating and sends it to the store. The stars show what the store has accepted, or is being asked to.
class ProductTapToRateCollectionViewCell : public UICollectionViewListCell, public TypedShelfUIKitCell<TapToRate> {
 public:
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  using UICollectionViewListCell::init;
  void init(CGRect frame) override;
  const Ref<DynamicTypeLabel>& titleLabel() const { return titleLabel_; }
  const Ref<StarRatingControl>& ratingControl() const { return ratingControl_; }
  void applyModel(const Ref<TapToRate>& model) override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

 private:
  void updateLayout();
  void sendRating();
  void didSend(unsigned number, unsigned rating, bool isAccepted);

  Ref<DynamicTypeLabel> titleLabel_{};
  Ref<StarRatingControl> ratingControl_{};
  Ref<UIStackView> stackView_{};
  Ref<HttpTemplateAction> rateAction_{};
  unsigned acceptedRating_ = 0;
  unsigned lastSent_ = 0, lastAccepted_ = 0;  // numbers of requests; answers may come in another order
};

}

}
