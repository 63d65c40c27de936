/*
 * Hosts a channel's header in a shelf cell and chooses between the one-column and the horizontal
 * form. The artwork loader has to arrive through configure first, as applying a model does nothing
 * without it. Each model gets a new inner view, and the model is kept so that a change of
 * horizontal size class can build the view again. The page's size class is kept as well, since it
 * may come before there is a view to receive it.
 */
#include "CorvinaStoreUI/Headers/ChannelUberCollectionViewCell.h"

#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "CorvinaStoreUI/Cells/ShelfAttributes.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Headers/ChannelHeaderView.h"
#include "CorvinaStoreUI/Headers/HorizontalPaidChannelHeaderView.h"
#include "CorvinaStoreUI/Text/Dimension.h"

namespace CorvinaKit::CorvinaStoreUI {

// These are starting estimates by offer type. A null item, or one that is not a channel header,
// gives 277; a subscribed channel leaves the switch and gives 201.
static ShelfCellHeight estimatedChannelHeaderHeight(const ModernShelf::ItemPresentation&, const UITraitCollection&,
                                                    const ModernShelf::Item& item) {
  const auto header = as<ChannelHeader>(item);
  if (!header) return {.absolute = 277};
  switch (header->offerType()) {
    case ChannelOfferType::free:
      return {.absolute = 170.67};
    case ChannelOfferType::paid:
      return {.absolute = 333};
    case ChannelOfferType::hybrid:
      return {.absolute = 302};
    case ChannelOfferType::subscribed:
      break;
  }
  return {.absolute = 201};
}

ShelfCell ChannelUberCollectionViewCell::shelfCell(const Presentation& of, const UITraitCollection& traits) {
  // The null item yields the general 277, which cellHeightOfItem refines for each item, for
  // example to 333 for a paid channel.
  return {.layout = ShelfGrid{.cellHeight = estimatedChannelHeaderHeight(of, traits, nullptr),
                              .cellHeightOfItem = &estimatedChannelHeaderHeight,
                              .rowSpacing = {ShelfGridRowSpacing::Kind::fixed, 0},
                              .usesEstimatedHeight = true,
                              .ignoresLayoutMargins = true},
          .spacingBelow = Dimension::zero(),
          .hidesNextHeaderSeparator = true};
}

void ChannelUberCollectionViewCell::init(CGRect frame) {
  UberCollectionViewCell::init(frame);
  // The cell and its content view must both pass the margins on, or they would not reach the
  // header inside.
  for (const auto& view : {strong<UIView>(this), contentView()}) view->setPreservesSuperviewLayoutMargins(true);
}

void ChannelUberCollectionViewCell::configure(const Presentation&, const Ref<BaseObjectGraph>& objectGraph) {
  artworkLoader_ = objectGraph->inject<ArtworkLoader>();
}

void ChannelUberCollectionViewCell::applyShelfAttributes(const ShelfAttributes& shelfAttributes) {
  sizeClass_ = shelfAttributes.sizeClass;
  if (innerView_) innerView_->update(sizeClass_);
}

Ref<ChannelHeaderViewProtocol> ChannelUberCollectionViewCell::makeInnerView() const {
  const auto traits = traitCollection();
  // A Mac counts as wide whatever its size class.
  const bool isWide = isMac(traits) || traits.horizontalSizeClass == UIUserInterfaceSizeClass::regular;
  if (isWide && currentModel_->offerType() == ChannelOfferType::paid) return make<HorizontalPaidChannelHeaderView>();
  return make<ChannelHeaderView>();
}

void ChannelUberCollectionViewCell::applyModel(const Ref<ChannelHeader>& model) {
  if (!artworkLoader_) return;
  currentModel_ = model;
  if (innerView_) innerView_->removeFromSuperview();
  innerView_ = makeInnerView();
  constrainFullSizeSubview(*contentView(), innerView_);
  applyBackground(*model, *artworkLoader_);
  innerView_->apply(model, artworkLoader_);
  innerView_->update(sizeClass_);
}

void ChannelUberCollectionViewCell::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UberCollectionViewCell::traitCollectionDidChange(previous);
  // Without previous traits the width counts as changed. Other changes, such as text size, need no
  // new view, as the inner view handles them itself.
  const bool isSameWidth = previous && previous->horizontalSizeClass == traitCollection().horizontalSizeClass;
  if (currentModel_ && !isSameWidth) applyModel(currentModel_);
}

}
