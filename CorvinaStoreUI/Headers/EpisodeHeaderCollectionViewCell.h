/*
 * Declares the cell that shows one episode's header with its artwork, texts, buttons and
 * entitlement line. It is created from a frame alone, and the object graph reaches it later
 * through configure. The model comes in through applyModel, and changes of shelf attributes,
 * traits and layout each have an override of their own. The parts are members, so a cell can be
 * given another episode without being made anew.
 */
#pragma once

#include "AppFamily/MercatorKit/Models/Headers.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "CorvinaStoreUI/Headers/LowPageHeader.h"
#include "CorvinaStoreUI/Headers/UberCollectionViewCell.h"
#include "CorvinaStoreUI/Primitives/AutomationIdentifiers.h"

namespace CorvinaKit {

class UIButton;
class UIStackView;

namespace CorvinaStoreUI {

struct ShelfCell;
class DynamicTypeLabel;
class EpisodeHeaderArtworkView;
class EpisodeHeaderEntitlementDisplay;
class EpisodeHeaderSubtitle;
class PrimaryButtonView;
class SmartPlayButtonController;

// The narrow header of an episode: one column, on a ground in the colours of its artwork.
class EpisodeHeaderCollectionViewCell : public UberCollectionViewCell,
                                        public TypedShelfUIKitCell<EpisodeHeader>,
                                        public AutomationSupportProductPageProvider {
 public:
  static constexpr CGFloat iOSBottomInsetSpacing = 13;
  // Static, so that a shelf can be described from a presentation and traits before a cell exists.
  static ShelfCell shelfCell(const Presentation& of, const UITraitCollection& traits);

  using UberCollectionViewCell::init;
  // This override would hide the base's other forms of init, which the using line above keeps
  // callable.
  void init(CGRect frame) override;
  UberStyle uberStyle() const override { return UberStyle::episode; }
  void configure(const Presentation& presentation, const Ref<BaseObjectGraph>& objectGraph) override;
  void applyShelfAttributes(const ShelfAttributes& shelfAttributes) override;
  void applyModel(const Ref<EpisodeHeader>& model) override;
  void layoutSubviews() override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

 protected:
  CGSize backgroundSize() const override;

 private:
  void makeViews(const Ref<BaseObjectGraph>& objectGraph);
  void applySpacing();
  void showBackground();

  // Begins null, as do the other references below, so a use that could come before they are set
  // has to allow for null.
  Ref<ArtworkLoader> artworkLoader_{};
  Ref<UIStackView> verticalStack_{};
  Ref<EpisodeHeaderArtworkView> artworkView_{};
  // Held by value, unlike its neighbours, so its full header must be included above; a forward
  // declaration would not compile.
  LowPageHeader lowPage_{};
  Ref<EpisodeHeaderSubtitle> episodeHeaderSubtitle_{};
  Ref<DynamicTypeLabel> titleLabel_{};
  Ref<PrimaryButtonView> showButton_{};
  Ref<UIButton> playButton_{};
  Ref<SmartPlayButtonController> playButtonController_{};
  Ref<EpisodeHeaderEntitlementDisplay> episodeHeaderEntitlementDisplay_{};
};

}

}
