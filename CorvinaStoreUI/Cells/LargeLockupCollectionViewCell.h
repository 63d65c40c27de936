/*
 * Declares the cell around a LargeLockupView and its variant for charts. The view shows the texts
 * and artwork and answers for the artwork's size; the cell holds what belongs to removal: whether
 * the item can go, the handler and the button. A subclass changes the look through lockupStyle()
 * and has to supply a shelfCell() whose height suits that style.
 */
#pragma once

#include <functional>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Artwork/LegacyCellWithArtwork.h"
#include "CorvinaStoreUI/Cells/LargeLockupView.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"

namespace CorvinaKit {

class UIButton;

namespace CorvinaStoreUI {

// A show or a channel. While the page is being edited, it has a button at its corner if it can be removed.
class LargeLockupCollectionViewCell : public UICollectionViewCell,
                                      public TypedShelfUIKitCell<LegacyLockup>,
                                      public DeletableShelfUIKitCell,
                                      public LegacyCellWithArtworkView {
 public:
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  using UICollectionViewCell::init;
  void init(CGRect frame) override;
  const Ref<LargeLockupView>& embeddedView() const { return embeddedView_; }
  const Ref<UIButton>& deletionButton() const { return deletionButton_; }  // none before it is first seen
  void applyModel(const Ref<LegacyLockup>& model) override;
  void prepareForReuse() override;
  void updateConfiguration(const UICellConfigurationState& state) override;
  void setEditing(bool isEditing) override;
  void layoutSubviews() override;
  Ref<UIView> hitTest(CGPoint point, UIEvent* event) override;

  bool itemIsDeletable() const override { return itemIsDeletable_; }
  void setItemIsDeletable(bool isDeletable) override;
  // The handler is called with the deletion button as the sender.
  void setDeletionUITriggered(std::function<void(const Ref<UIResponder>&)> handler) override;
  Ref<ArtworkView> artworkView() const override { return embeddedView_->artworkView(); }
  CGSize preferredArtworkSize() const override { return embeddedView_->preferredArtworkSize(); }

 protected:
  // Read once, in init(); a style that changes later has no effect on the view.
  virtual LargeLockupView::Style lockupStyle() const { return {}; }

 private:
  void updateDeletionButton();
  void makeDeletionButton();

  // Null until init(CGRect) has run, and most methods here use it unchecked.
  Ref<LargeLockupView> embeddedView_{};
  Ref<UIButton> deletionButton_{};
  bool itemIsDeletable_ = false;
  // prepareForReuse() leaves this and itemIsDeletable_ as they are, so both hold until they are
  // set again.
  std::function<void(const Ref<UIResponder>&)> deletionUITriggered_{};
};

class LargeChartLockupCollectionViewCell : public LargeLockupCollectionViewCell {  // with its place in the chart
 public:
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

 protected:
  LargeLockupView::Style lockupStyle() const override { return {.showsOrdinal = true}; }
};

}

}
