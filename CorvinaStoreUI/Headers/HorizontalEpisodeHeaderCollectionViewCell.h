/*
 * Declares a cell that is set up in two steps: configure makes the views, and applyModel may then
 * fill them any number of times. Until configure has run, the view pointers are null, so overrides
 * that UIKit may call earlier have to check them.
 */
#pragma once

#include "AppFamily/MercatorKit/Models/Headers.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "CorvinaStoreUI/Headers/UberCollectionViewCell.h"
#include "CorvinaStoreUI/Primitives/AutomationIdentifiers.h"

namespace CorvinaKit {

class UIStackView;

namespace CorvinaStoreUI {

struct ShelfCell;
class DynamicTypeButton;
class DynamicTypeLabel;
class EpisodeHeaderArtworkView;
class EpisodeHeaderEntitlementDisplay;
class EpisodeHeaderSubtitle;
class IntermediateTextButton;
class SmartPlayButtonController;

// The wide header of an episode: the texts stand beside the artwork, without a ground of their own.
class HorizontalEpisodeHeaderCollectionViewCell : public UberCollectionViewCell,
                                                  public TypedShelfUIKitCell<EpisodeHeader>,
                                                  public AutomationSupportProductPageProvider {
 public:
  static ShelfCell shelfCell(const Presentation& of, const UITraitCollection& traits);

  UberStyle uberStyle() const override { return UberStyle::horizontal; }
  // Answers for the round buttons on show at the moment, by their kind.
  bool hasButton(const HeaderButtonItem& item) const override;
  void configure(const Presentation& presentation, const Ref<BaseObjectGraph>& objectGraph) override;
  void applyModel(const Ref<EpisodeHeader>& model) override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;
  // Chooses between a row and a column of buttons before the base class gives its answer.
  UICollectionViewLayoutAttributes preferredLayoutAttributesFitting(
      const UICollectionViewLayoutAttributes& attributes) override;

 private:
  void makeViews();
  void arrangeViews();
  void applySpacing();
  void showHeaderButtons(const std::vector<HeaderButtonItem>& items);

  Ref<BaseObjectGraph> objectGraph_{};
  // From the outside in: the horizontal stack holds artwork and texts, the vertical one the texts
  // and, at its end, the button stack.
  Ref<UIStackView> horizontalStack_{}, verticalStack_{}, buttonStackView_{};
  Ref<UIStackView> roundButtons_{};  // only on the Mac
  Ref<EpisodeHeaderArtworkView> artworkView_{};
  Ref<EpisodeHeaderSubtitle> episodeHeaderSubtitle_{};
  Ref<DynamicTypeLabel> episodeTitle_{};
  Ref<DynamicTypeButton> showSubtitleButton_{};
  Ref<IntermediateTextButton> primaryButton_{};
  Ref<SmartPlayButtonController> primaryButtonController_{};
  Ref<EpisodeHeaderEntitlementDisplay> episodeHeaderEntitlementDisplay_{};
  // Kept in step with the views in roundButtons_, one item for each.
  std::vector<HeaderButtonItem> headerButtons_{};  // that it shows
};

}

}
