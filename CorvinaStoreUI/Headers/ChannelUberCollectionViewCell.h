// The header of a channel's page.
#pragma once

#include <optional>

#include "AppFamily/CorvinaUI/SizeClass.h"
#include "AppFamily/MercatorKit/Models/Headers.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "CorvinaStoreUI/Headers/UberCollectionViewCell.h"

namespace CorvinaKit::CorvinaStoreUI {

struct ShelfCell;
class ChannelHeaderViewProtocol;

// Holds one inner view at a time and replaces it with every model applied.
class ChannelUberCollectionViewCell : public UberCollectionViewCell, public TypedShelfUIKitCell<ChannelHeader> {
 public:
  static ShelfCell shelfCell(const Presentation& of, const UITraitCollection& traits);

  using UberCollectionViewCell::init;
  void init(CGRect frame) override;
  UberStyle uberStyle() const override { return UberStyle::channel; }
  // Null until a model has been applied.
  const Ref<ChannelHeaderViewProtocol>& innerView() const { return innerView_; }  // another for each header and width
  void configure(const Presentation& presentation, const Ref<BaseObjectGraph>& objectGraph) override;
  void applyShelfAttributes(const ShelfAttributes& shelfAttributes) override;
  void applyModel(const Ref<ChannelHeader>& model) override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

 private:
  // Reads currentModel_, so that has to be set first.
  Ref<ChannelHeaderViewProtocol> makeInnerView() const;

  Ref<ChannelHeaderViewProtocol> innerView_{};
  // Null until configure has run; until then applyModel returns without effect.
  Ref<ArtworkLoader> artworkLoader_{};
  // Kept to be applied again when the width changes.
  Ref<ChannelHeader> currentModel_{};
  // Comes from the shelf attributes and is passed to each new inner view.
  std::optional<SizeClass> sizeClass_{};
};

}
