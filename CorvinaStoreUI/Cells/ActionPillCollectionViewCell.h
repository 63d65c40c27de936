// An action on a wide button of its own.
#pragma once

#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Artwork/LegacyCellWithArtwork.h"
#include "CorvinaStoreUI/Artwork/ShowArtwork.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"

namespace CorvinaKit {

class UIImageView;

namespace CorvinaStoreUI {

class DynamicTypeLabel;

// The model and the picture arrive by separate ways: applyModel fills in the words and hides the
// icon if there is no artwork, while the artwork methods below say which view takes the picture,
// which artwork it is and how large.
class ActionPillCollectionViewCell : public UICollectionViewCell,
                                     public TypedShelfUIKitCell<Action>,
                                     public LegacyCellWithArtworkView {
 public:
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  using UICollectionViewCell::init;
  void init(CGRect frame) override;
  void applyModel(const Ref<Action>& model) override;
  void layoutSubviews() override;
  std::optional<CGPath> accessibilityPath() const override;  // that of the button

  // Null until init has run.
  Ref<ArtworkView> artworkView() const override { return iconView_; }
  std::optional<ArtworkModel> artworkModel(const Ref<ExpressibleByJSON>& item) const override {
    return artworkOfAction(item);
  }
  CGSize preferredArtworkSize() const override;

 private:
  // All four are made in init, and applyModel and layoutSubviews use them without a check, so init
  // must come first.
  Ref<UIView> background_{};
  Ref<ArtworkView> iconView_{};
  Ref<DynamicTypeLabel> label_{};
  Ref<UIImageView> chevronView_{};
};

}

}
