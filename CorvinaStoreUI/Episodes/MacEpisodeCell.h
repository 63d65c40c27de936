#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Episodes/EpisodeRowCell.h"
#include "CorvinaStoreUI/Primitives/HoverableView.h"

namespace CorvinaKit::CorvinaStoreUI {

// The rows of episode lists on the Mac: a click selects, a double click plays. The text has the first part of the
// width, the play controls stand at the end.
class MacEpisodeCell : public EpisodeRowCell, public virtual HoverableView {
 public:
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  using EpisodeRowCell::init;
  void init(CGRect frame) override;

  void configure(const ModernShelf::ItemPresentation& presentation, const Ref<BaseObjectGraph>& objectGraph) override;
  void prepareForReuse() override;
  bool handlesSelection() const override { return true; }

  void setSelected(bool isSelected) override;
  void setHovering(bool isHovering) override;
  void updateConfiguration(const UICellConfigurationState& state) override;
  void layoutMarginsDidChange() override;

 protected:
  static constexpr CGFloat spaceAboveAndBelow = 16;
  virtual void setUpViews(const Ref<BaseObjectGraph>& objectGraph);  // once
  // How far the text begins behind the margin, for what stands before it.
  virtual CGFloat textInset() const { return 0; }
  virtual CGFloat backgroundOverhang() const { return 20; }  // beyond the leading margin
  CellLayout rowLayout() override;
  void performPlayPauseAction();
};

}
