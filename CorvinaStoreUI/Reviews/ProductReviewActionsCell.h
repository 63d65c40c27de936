#pragma once

#include <optional>

#include "AppFamily/MercatorKit/Models/ReviewActions.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/SelfSizingCell.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"

namespace CorvinaKit::CorvinaStoreUI {

class DynamicTypeButton;

// Two links at either end of a line: write a review, get help. Where it is too narrow for both, one below the other.
class ProductReviewActionsCell : public SelfSizingCell<UICollectionViewCell>,
                                 public TypedShelfUIKitCell<ReviewActions> {
 public:
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  using SelfSizingCell::init;
  void init(CGRect frame) override;
  const Ref<DynamicTypeButton>& writeReviewButton() const { return writeReviewButton_; }
  const Ref<DynamicTypeButton>& supportButton() const { return supportButton_; }
  void applyModel(const Ref<ReviewActions>& model) override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

 protected:
  std::optional<CellLayout> cellLayout() override;

 private:
  void showGlyphs();

  Ref<DynamicTypeButton> writeReviewButton_{}, supportButton_{};
};

}
