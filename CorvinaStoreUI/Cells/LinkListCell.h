/*
 * A row whose look depends on inputs that arrive one by one: the item kind, the action, the
 * deletion and multi-select flags, the cell's state and the traits. The kind, the action and the
 * flags are kept as fields, since each comes through a call of its own and content and accessories
 * need them together.
 */
#pragma once

#include <functional>
#include <optional>

#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "Platform/UIKit/Collections/UICollectionViewListCell.h"

namespace CorvinaKit::CorvinaStoreUI {

// A link in a list: glyph, title, a text at the end, a chevron. Links into the library can be moved, and are painted in
// the app's colour while they are selected.
class LinkListCell : public UICollectionViewListCell,
                     public TypedShelfUIKitCell<Action>,
                     public DeletableShelfUIKitCell,
                     public MultiSelectableShelfUIKitCell {
 public:
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  void init(CGRect frame) override;
  void configure(const ModernShelf::ItemPresentation& presentation, const Ref<BaseObjectGraph>& objectGraph) override;
  void applyModel(const Ref<Action>& model) override;
  void updateConfiguration(const UICellConfigurationState& state) override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

  bool itemIsDeletable() const override { return itemIsDeletable_; }
  void setItemIsDeletable(bool isDeletable) override;
  void setDeletionUITriggered(std::function<void(const Ref<UIResponder>&)> handler) override;
  bool shouldDisplayMultiSelectUI() const override { return shouldDisplayMultiSelectUI_; }
  void setShouldDisplayMultiSelectUI(bool should) override;

 protected:
  ClosedRange<CGFloat> separatorExtent(SeparatorEdge edge, const NSDirectionalEdgeInsets& insets) const override;

 private:
  // Goes by the item kind, not by the action.
  bool isInLibrary() const { return kind_ == ModernShelf::ItemKind::linkListLibrary; }
  // The answer can change with the traits: a chevronInCompactWidth link has no chevron in regular
  // width.
  bool hasChevron() const;
  Ref<UIFont> font() const;
  void showContent();
  void updateAccessories();

  ModernShelf::ItemKind kind_ = ModernShelf::ItemKind::linkList;
  Ref<Action> action_{};
  // Not the same as being selected: a selected library row loses the colour while it is being
  // edited.
  bool isPainted_ = false;  // in the app's colour
  bool itemIsDeletable_ = false, shouldDisplayMultiSelectUI_ = false;
  // Empty until a handler is set, and calling an empty std::function throws
  // std::bad_function_call.
  std::function<void(const Ref<UIResponder>&)> deletionUITriggered_{};
};

}
