/*
 * Shows a room's picture across a cell whose height depends only on the horizontal size class.
 * That one height feeds the shelf layout, the cell's own constraint and the size requested for the
 * background. configure fetches the artwork loader and has to come before applyModel, which sets
 * the label, colours and picture.
 */
#include "CorvinaStoreUI/Headers/RoomUberCollectionViewCell.h"

#include "AppFamily/CorvinaUI/Colors.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Text/Dimension.h"
#include "Platform/UIKit/Controllers/UIViewController.h"

namespace CorvinaKit::CorvinaStoreUI {

static CGFloat roomUberHeight(const UITraitCollection& traits) {
  // Any class other than regular, unspecified included, gets 112.
  return traits.horizontalSizeClass == UIUserInterfaceSizeClass::regular ? 310 : 112;
}

ShelfCell RoomUberCollectionViewCell::shelfCell(const Presentation&, const UITraitCollection& traits) {
  return {.layout = ShelfGrid{.cellHeight = {.absolute = roomUberHeight(traits)},
                              .rowSpacing = {ShelfGridRowSpacing::Kind::fixed, 0},
                              .usesEstimatedHeight = true,
                              .ignoresLayoutMargins = true},
          .spacingBelow = Dimension{{9, 8}},
          .hidesNextHeaderSeparator = true};
}

void RoomUberCollectionViewCell::init(CGRect frame) {
  UberCollectionViewCell::init(frame);
  // The priority is breakable, so when the collection view briefly imposes another height, this
  // constraint yields instead of conflicting with it.
  fixedHeightConstraint_ = withPriority(
      contentView()->heightAnchor().constraintEqualToConstant(roomUberHeight(traitCollection())), highestBreakable);
  fixedHeightConstraint_->setActive(true);
  setAccessibilityElement(true);  // the name of the room stands only in the picture
  setAccessibilityTraits(UIAccessibilityTraits::header);
}

void RoomUberCollectionViewCell::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UberCollectionViewCell::traitCollectionDidChange(previous);
  // The constant has to follow the size class, or a cell going from compact to regular would stay
  // at 112 instead of 310.
  fixedHeightConstraint_->setConstant(roomUberHeight(traitCollection()));
}

void RoomUberCollectionViewCell::configure(const Presentation&, const Ref<BaseObjectGraph>& objectGraph) {
  artworkLoader_ = objectGraph->inject<ArtworkLoader>();
}

void RoomUberCollectionViewCell::applyModel(const Ref<RoomUber>& model) {
  const auto artwork = model->artwork();
  // The title is copied into the block, but the page's title is looked up only when the label is
  // asked for. Without an artwork title the nearest view controller's title is used; with no
  // controller either, the label is empty.
  setAccessibilityLabelBlock([this, title = artwork.accessibilityTitle]() -> std::optional<std::string> {
    const auto page = title ? nullptr : nearest<UIViewController>(*this);
    return page ? page->title() : title;
  });
  const auto color = artwork.backgroundColor;
  // Without a colour the style goes back to unspecified, so a reused cell does not keep the one of
  // its previous room.
  setInterfaceStyle(color ? suggestedInterfaceStyle(color) : UIUserInterfaceStyle::unspecified);
  setBackground(color);
  if (artworkLoader_) loadBackground(artwork, artworkLoader_);
}

CGSize RoomUberCollectionViewCell::backgroundSize() const {
  // The height comes from the traits, not from the bounds, so it is right even before the cell has
  // its final height.
  return {bounds().width(), roomUberHeight(traitCollection())};
}

}
