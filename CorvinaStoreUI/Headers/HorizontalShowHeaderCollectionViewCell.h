/*
 * Declares a collection view cell that draws a ShowHeader in the horizontal uber style.
 * UberCollectionViewCell supplies the shared cell behaviour, while TypedShelfUIKitCell hands over
 * the model already typed. Views, constraints, the object graph and the model are held in Refs
 * that start out null, so code that runs early has to allow for missing ones.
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

// ShelfCell is only a return type in a declaration here, so its name is enough; whoever defines or
// calls shelfCell needs the full type.
struct ShelfCell;
class DynamicTypeButton;
class DynamicTypeLabel;
class FadingDescriptionLabel;
class HeaderSubtitleLabel;
class IntermediateTextButton;
class MacButton;
class ShowMetadataView;
class SmartPlayButtonController;
class UpsellArtworkView;

// The wide header of a show: the texts stand beside the artwork and its offer, the buttons at their foot.
class HorizontalShowHeaderCollectionViewCell : public UberCollectionViewCell,
                                               public TypedShelfUIKitCell<ShowHeader>,
                                               public AutomationSupportProductPageProvider {
 public:
  static ShelfCell shelfCell(const Presentation& of, const UITraitCollection& traits);

  using UberCollectionViewCell::init;
  // Declaring one init would hide the base's other overloads, which is why the using declaration
  // above brings them back in.
  void init(CGRect frame) override;
  UberStyle uberStyle() const override { return UberStyle::horizontal; }
  bool hasButton(const HeaderButtonItem& item) const override;
  void configure(const Presentation& presentation, const Ref<BaseObjectGraph>& objectGraph) override;
  void applyShelfAttributes(const ShelfAttributes& shelfAttributes) override;
  void applyModel(const Ref<ShowHeader>& model) override;
  // UIKit passes no previous traits when there were none, so `previous` may be empty.
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;
  // UIKit calls this while a cell sizes itself and takes the size from the attributes returned.
  UICollectionViewLayoutAttributes preferredLayoutAttributesFitting(
      const UICollectionViewLayoutAttributes& attributes) override;

 private:
  void makeTexts();
  void makeButtons();
  void arrangeViews();
  void applySpacing();
  void showDescription();
  void showButtons();
  bool showFollowButton();  // false: there is nothing to follow

  Ref<BaseObjectGraph> graph_{};
  Ref<ShowHeader> model_{};
  Ref<UpsellArtworkView> upsellArtworkView_{};
  Ref<UIStackView> parentVerticalStack_{}, verticalStack_{}, buttonStackView_{}, offerButtons_{};
  Ref<DynamicTypeLabel> showTitle_{};
  Ref<DynamicTypeButton> showSubtitleButton_{};
  Ref<ShowMetadataView> showMetadataView_{};
  Ref<FadingDescriptionLabel> descriptionLabelContainer_{};
  Ref<IntermediateTextButton> primaryButton_{}, secondaryButton_{};
  Ref<SmartPlayButtonController> primaryButtonController_{};
  Ref<HeaderSubtitleLabel> benefitsLabel_{};
  Ref<NSLayoutConstraint> benefitsConstraint_{};
  Ref<UIView> subscribeButton_{};  // this and the next only on the Mac
  Ref<MacButton> contextButton_{};
  Ref<NSLayoutConstraint> showTitleTopConstraint_{}, descriptionBottomConstraint_{};  // one of them, but on the Mac
};

}

}
