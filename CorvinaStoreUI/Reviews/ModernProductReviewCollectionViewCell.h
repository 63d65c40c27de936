#pragma once

#include <optional>

#include "AppFamily/MercatorKit/Models/Review.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/SelfSizingCell.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "CorvinaStoreUI/Controls/Overflow/ModelViewOverflowViewController.h"

namespace CorvinaKit::CorvinaStoreUI {

class DynamicTypeLabel;
class FadeInDynamicTypeButton;
class ReviewRatingView;

// What a listener wrote, on a card. A long text ends in "more": a tap unfolds it in the list of a narrow page, and
// opens an overflow on a wide one, where the same cell shows all of it.
class ModernProductReviewCollectionViewCell : public SelfSizingCell<UICollectionViewCell>,
                                              public TypedShelfUIKitCell<Review>,
                                              public AnyOverflowModelView {
 public:
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  using SelfSizingCell::init;
  void init(CGRect frame) override;
  const Ref<DynamicTypeLabel>& body() const { return body_; }
  const Ref<FadeInDynamicTypeButton>& more() const { return more_; }  // only shown: the cell takes the taps

  void configure(const ModernShelf::ItemPresentation& presentation, const Ref<BaseObjectGraph>& objectGraph) override;
  void applyModel(const Ref<Review>& model) override;
  void setReloadHandler(const ModernShelf::ItemPresentation& presentation, Block handler) override;
  Ref<Action> selectionAction() override;

  CGSize size(const Ref<ExpressibleByJSON>& model, const PageTraitEnvironment& page, CGSize fitting) override;
  void apply(const Ref<ExpressibleByJSON>& model, bool isExpanded, bool isInOverflow) override;

  std::uint32_t accessibilityTraits() const override;
  void prepareForReuse() override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

 protected:
  std::optional<CellLayout> cellLayout() override;

 private:
  void showGround();
  void updateBodyNumberOfLines();
  CGFloat bodyHeight(CGFloat width, int numberOfLines) const;
  std::optional<std::string> spokenReview() const;

  Ref<DynamicTypeLabel> title_{}, date_{}, username_{}, body_{};
  Ref<ReviewRatingView> rating_{};
  Ref<FadeInDynamicTypeButton> more_{};
  Ref<Review> review_{};
  ModernShelf::ItemPresentation presentation_{};
  Ref<BaseObjectGraph> dependencyGraph_{};
  Block reload_{};
  bool isInOverflow_ = false;
};

}
