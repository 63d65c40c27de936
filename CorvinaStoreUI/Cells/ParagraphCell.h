// A text of which the first lines show, until "more" unfolds it.
#pragma once

#include <optional>

#include "AppFamily/MercatorKit/Models/Paragraph.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/SelfSizingCell.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"

namespace CorvinaKit::CorvinaStoreUI {

class ExpandableTextView;

// Whether the text is folded is not a state of the cell: it is read from the paragraph.
class ParagraphCell : public SelfSizingCell<UICollectionViewCell>, public TypedShelfUIKitCell<Paragraph> {
 public:
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  using SelfSizingCell::init;
  void init(CGRect frame) override;
  const Ref<ExpandableTextView>& expandableTextView() const { return expandableTextView_; }
  void configure(const ModernShelf::ItemPresentation& presentation, const Ref<BaseObjectGraph>& objectGraph) override;
  void applyModel(const Ref<Paragraph>& model) override;
  void setReloadHandler(const ModernShelf::ItemPresentation& presentation, Block handler) override;
  void layoutSubviews() override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

 protected:
  // Empty as long as there is no paragraph to measure.
  std::optional<CellLayout> cellLayout() override;

 private:
  void expand();
  // Reads paragraph_ unchecked, so callers have to make sure that there is one.
  Paragraph::Text text() const;  // in the text size of now

  Ref<ExpandableTextView> expandableTextView_{};
  // Shared with whoever applied it: expand() changes this object, so it stays unfolded when the
  // cell is reused.
  Ref<Paragraph> paragraph_{};
  // May be empty; "more" then changes the paragraph without a reload.
  Block reload_{};
  // Set by a new model or new traits, cleared by the next layout that has a paragraph.
  bool isTextNew_ = false;
};

}
