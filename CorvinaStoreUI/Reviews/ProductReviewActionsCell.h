#pragma once

#include <optional>

#include "AppFamily/MercatorKit/Models/ReviewActions.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"

namespace CorvinaStoreUI {

class DynamicTypeButton;

// Two links at either end of a line: write a review, get help. Where it is too narrow for both, one below the other.
class ProductReviewActionsCell : public UICollectionViewCell, public TypedShelfUIKitCell<ReviewActions> {
 public:
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  using UICollectionViewCell::init;
  void init(CGRect frame) override;
  const Ref<DynamicTypeButton>& writeReviewButton() const { return writeReviewButton_; }
  const Ref<DynamicTypeButton>& supportButton() const { return supportButton_; }
  void applyModel(const Ref<ReviewActions>& model) override;
  UICollectionViewLayoutAttributes preferredLayoutAttributesFitting(
      const UICollectionViewLayoutAttributes& attributes) override;
  void layoutSubviews() override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

 private:
  void showGlyphs();
  bool fitsOnOneLine(CGFloat width) const;

  Ref<DynamicTypeButton> writeReviewButton_{}, supportButton_{};
};

}
