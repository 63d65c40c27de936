#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Controls/HoverableView.h"
#include "CorvinaStoreUI/Episodes/EpisodeRowCell.h"
#include "CorvinaStoreUI/Shelves/ShelfCellListSeparatorMode.h"

namespace CorvinaStoreUI {

// The rows of episode lists on the Mac: a click selects, a double click plays. The text has the first part of the
// width, the play controls stand at the end.
class MacEpisodeCell : public EpisodeRowCell, public HoverableView {
 public:
  static constexpr ShelfCellListSeparatorMode listSeparatorMode{};

  using EpisodeRowCell::init;
  void init(CGRect frame) override;

  void configure(const ModernShelf::ItemPresentation& presentation, const Ref<BaseObjectGraph>& objectGraph) override;
  void prepareForReuse() override;
  bool handlesSelection() const override { return true; }

  void setSelected(bool isSelected) override;
  bool isHovering() const override { return isHovering_; }
  void setHovering(bool isHovering) override;
  void updateConfiguration(const UICellConfigurationState& state) override;
  void layoutMarginsDidChange() override;

 protected:
  virtual void setUpViews(const Ref<BaseObjectGraph>& objectGraph);  // once
  // Beside the text, within that part of the content; answers the height that it needs and the width that it takes.
  virtual CGSize placeBesideText(const CGRect& /*block*/) { return {}; }
  virtual CGFloat backgroundInset() const { return -20; }  // from the text's side of the row
  CGFloat placeSubviews() override;
  void performPlayPauseAction();

 private:
  bool isHovering_ = false;
};

}
