/*
 * Wraps a LargeLockupView in a collection view cell and adds a minus button at its corner for
 * pages being edited. init() builds the embedded view, applyModel() hands it the lockup and
 * layoutSubviews() keeps it filling the content view. setItemIsDeletable() and
 * updateConfiguration() both end in updateDeletionButton(), which makes the button on first need
 * and afterwards changes its alpha. The button sits across the corner, so hitTest() looks for it
 * beyond the cell's bounds too.
 */
#include "CorvinaStoreUI/Cells/LargeLockupCollectionViewCell.h"

#include <utility>

#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "CorvinaStoreUI/Artwork/ArtworkView.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Primitives/Geometry.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Foundation/SystemText.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UIMenu.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

ShelfCell lockupInShelf(const LargeLockupView::Style& style, const UITraitCollection& traits) {
  return {.layout = ShelfGrid{.columns = Grid::b,
                              .cellHeight = LargeLockupView::estimatedHeight(style, traits),
                              .fixedHeightPosition = ShelfCellFixedHeightPosition::below}};
}

}

ShelfCell LargeLockupCollectionViewCell::shelfCell(const ModernShelf::ItemPresentation&,
                                                   const UITraitCollection& traits) {
  return lockupInShelf({}, traits);
}
ShelfCell LargeChartLockupCollectionViewCell::shelfCell(const ModernShelf::ItemPresentation&,
                                                        const UITraitCollection& traits) {
  // Has to name the same style as lockupStyle() of this class; otherwise the shelf's height would
  // lack the ordinal's line.
  return lockupInShelf({.showsOrdinal = true}, traits);
}

void LargeLockupCollectionViewCell::init(CGRect frame) {
  // lockupStyle() is virtual, so a subclass decides here what the view is built with. The view
  // exists before the base's init, so an override that runs during it finds one.
  embeddedView_ = make<LargeLockupView>(lockupStyle());
  UICollectionViewCell::init(frame);
  contentView()->setLayoutMargins({});
  contentView()->addSubview(embeddedView_);
  // Asks the view each time the label is read, so it follows the latest model without being set
  // again.
  setAccessibilityLabelBlock([this] { return embeddedView_->accessibilityLabel(); });
}

void LargeLockupCollectionViewCell::applyModel(const Ref<LegacyLockup>& model) {
  embeddedView_->apply(model, frame().width());
}

void LargeLockupCollectionViewCell::prepareForReuse() {
  UICollectionViewCell::prepareForReuse();
  embeddedView_->prepareForReuse();
}

void LargeLockupCollectionViewCell::layoutSubviews() {
  UICollectionViewCell::layoutSubviews();
  embeddedView_->setFrame(contentView()->bounds());
}

// Removing.

void LargeLockupCollectionViewCell::setItemIsDeletable(bool isDeletable) {
  itemIsDeletable_ = isDeletable;
  updateDeletionButton();
}
void LargeLockupCollectionViewCell::setDeletionUITriggered(std::function<void(const Ref<UIResponder>&)> handler) {
  deletionUITriggered_ = std::move(handler);
}

// setEditing() leaves the button alone; it appears and goes when the configuration is updated,
// with isEditing() read at that moment.
void LargeLockupCollectionViewCell::updateConfiguration(const UICellConfigurationState& state) {
  UICollectionViewCell::updateConfiguration(state);
  updateDeletionButton();
}

void LargeLockupCollectionViewCell::updateDeletionButton() {
  const bool isVisible = itemIsDeletable_ && isEditing();
  // The button gets its frame and an alpha of 0 outside any running animation, so an animated
  // change to editing mode can fade it in but doesn't make it fly in from an empty frame.
  if (isVisible && !deletionButton_) performWithoutAnimation([this] { makeDeletionButton(); });
  if (!deletionButton_) return;
  // Alpha 0 also keeps UIKit's hit testing from finding the button, so it can stay in place
  // between edits.
  deletionButton_->setAlpha(isVisible ? 1 : 0);
  deletionButton_->setAccessibilityHint(embeddedView_->titleLabel()->text());
}

void LargeLockupCollectionViewCell::makeDeletionButton() {
  constexpr CGFloat beyond = -10;  // what counts as a touch beside it
  deletionButton_ = make<UIButton>();
  deletionButton_->setAccessibilityLabel(systemText("Delete"));
  deletionButton_->setHitTestInsets({beyond, beyond, beyond, beyond});
  deletionButton_->setImage(UIImage::systemNamed("minus.circle.fill"), UIControl::State::normal);
  deletionButton_->setPreferredSymbolConfiguration({.scale = UIImageSymbolScale::large}, UIControl::State::normal);
  // The cell owns the button and the button its action, so a strong reference back to the cell
  // would keep all three alive for good.
  deletionButton_->addAction(make<UIAction>("", weakly(this,
                                                       [](LargeLockupCollectionViewCell& cell, UIAction&) {
                                                         // Calls a copy, so the handler may replace or clear
                                                         // deletionUITriggered_ while it runs.
                                                         if (const auto handler = cell.deletionUITriggered_)
                                                           handler(cell.deletionButton_);
                                                       })),
                             UIControl::Event::primaryActionTriggered);
  deletionButton_->sizeToFit();
  const auto size = deletionButton_->bounds().size;
  const auto half =
      roundedToScaleOf({size.width / 2, size.height / 2}, *this, FloatingPointRoundingRule::toNearestOrEven);
  // Centres the button on the content view's origin: one of 24 by 22 points starts at (-12, -11).
  // With 10 more on each side, it takes touches from -22 to 22 across.
  deletionButton_->setFrame({{-half.width, -half.height}, size});
  contentView()->addSubview(deletionButton_);
  deletionButton_->setAlpha(0);
  deletionButton_->layoutIfNeeded();
}

void LargeLockupCollectionViewCell::setEditing(bool isEditing) {
  UICollectionViewCell::setEditing(isEditing);
  // While editing, a selected cell shows no background of its own.
  if (const auto background = selectedBackgroundView())
    background->setBackgroundColor(isEditing ? UIColor::clear() : Theme::lockupBackgroundColor());
}

Ref<UIView> LargeLockupCollectionViewCell::hitTest(CGPoint point, UIEvent* event) {
  if (auto found = UICollectionViewCell::hitTest(point, event)) return found;
  // The base returns null for a hidden or transparent cell as well as for a point outside, so
  // these cases are ruled out again before the button is tried. A cell that clips doesn't draw the
  // overhang and shouldn't react there.
  if (!deletionButton_ || clipsToBounds() || isHidden() || alpha() <= 0) return nullptr;
  return deletionButton_->hitTest(deletionButton_->convertFrom(point, this), event);  // it overhangs the cell
}

}
