// A channel or a person: round artwork with centred texts, perhaps on a card.
#pragma once

#include <optional>

#include "AppFamily/CorvinaUI/Fonts.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Primitives/EnvironmentKeys.h"
#include "Platform/Vellum/Core/Environment.h"
#include "Platform/Vellum/Core/View.h"

namespace CorvinaKit::CorvinaStoreUI {

// Holds what the body needs: metrics fixed at construction, the model, and two values that follow
// the surroundings, the scaled text height and the cell's size.
struct CircleLockupView {
  using ModelType = LegacyLockup;
  enum class Spec {
    channelLockupSmallSizeClasses,
    channelLockupLargeSizeClasses,
    channelCardLockupMac,
    peopleLockupSmallSizeClasses,
    peopleLockupLargeSizeClasses,
    peopleLockupMacSmall
  };
  // Describes one look of the lockup. An empty gap means that no spacer is inserted.
  struct Metrics {
    bool hasOrdinal = false, showCardBackground = false;
    // Not yet scaled for the reader's text size; the constructor and shelfCell() each do that with
    // label1TextStyle.
    CGFloat pointsFromImageBottomViewBottom = 0;  // the height of the texts
    CUITextStyle label1TextStyle{}, label2TextStyle{};
    std::optional<CUITextStyle> eyebrowTextStyle{};  // none: there is no eyebrow
    std::optional<CGFloat> extraSpaceFromImageBottomToEyebrow{}, extraSpaceFromImageBottomToText{};
  };
  // Depends on nothing but its arguments, with fixed numbers for each pair.
  static Metrics metrics(Spec spec, bool hasOrdinal);

  CircleLockupView(const ModernShelf::ItemPresentation& itemPresentation, Ref<LegacyLockup> model);
  Vellum::View body() const;

  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);
  static InteractionContext::View interactionContextView(const ModernShelf::ItemPresentation& itemPresentation,
                                                         const Ref<LegacyLockup>& model);

 private:
  Vellum::View lockupStack() const, textBlock() const, eyebrow() const, firstLabel() const, secondLabel() const;

  CGFloat contentWidth() const;

  // Must stay ahead of textHeight_, whose initialiser reads it.
  Metrics metrics_;
  Ref<LegacyLockup> model_;
  Vellum::ScaledMetric textHeight_;
  // Has to be supplied from outside through CellSizeKey, as the artwork's side and the width for
  // the title's font come from it.
  Vellum::Environment<CellSizeKey> cellSize_{};
};

}
