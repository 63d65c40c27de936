/*
 * Declares a grid tile that is both a shelf cell for an action and a cell with artwork: the
 * artwork overrides say which view takes the picture, where its model comes from, and in what size
 * and fit it is wanted.
 */
#pragma once

#include <optional>

#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Artwork/LegacyCellWithArtwork.h"
#include "CorvinaStoreUI/Artwork/ShowArtwork.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"

namespace CorvinaKit::CorvinaStoreUI {

class DynamicTypeLabel;

// A tile of the search page, before anything is typed: a picture with the title at its foot.
class SearchLandingCell : public UICollectionViewCell,
                          public TypedShelfUIKitCell<Action>,
                          public LegacyCellWithArtworkView {
 public:
  // Static, so the proportions can be asked for without a cell.
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  using UICollectionViewCell::init;
  void init(CGRect frame) override;
  // configure and applyModel may come in either order: one sets style and font, the other the
  // title, and both ask for layout.
  void configure(const ModernShelf::ItemPresentation& presentation, const Ref<BaseObjectGraph>& objectGraph) override;
  void applyModel(const Ref<Action>& model) override;
  void layoutSubviews() override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

  Ref<ArtworkView> artworkView() const override { return artworkView_; }
  std::optional<ArtworkModel> artworkModel(const Ref<ExpressibleByJSON>& item) const override {
    return artworkOfAction(item);
  }
  CGSize preferredArtworkSize() const override;
  std::optional<ArtworkAlignment> artworkAlignment() const override;
  // Fills the tile whatever the shape of the picture; init clips what sticks out.
  std::optional<ArtworkAspectRule> artworkAspectRule() const override { return ArtworkAspectRule::aspectFill; }

 private:
  enum class Style { compact, regular } style_ = Style::regular;
  Ref<ArtworkView> artworkView_{};
  Ref<DynamicTypeLabel> label_{};
};

}
