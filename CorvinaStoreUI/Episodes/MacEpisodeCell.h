#pragma once

#include "AppFamily/CorvinaUI/InteractionContext.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "CorvinaStoreUI/Controls/HoverableView.h"
#include "CorvinaStoreUI/Shelves/ShelfCellListSeparatorMode.h"
#include "Platform/UIKit/Collections/UICollectionViewListCell.h"

namespace CorvinaStoreUI {

class EpisodeInfoView;
class PlayControlsPresenter;
class PlayControlsStackView;

// The rows of episode lists on the Mac: a click selects, a double click plays. The text has the first part of the
// width, the play controls stand at the end.
class MacEpisodeCell : public UICollectionViewListCell,
                       public TypedShelfUIKitCell<LegacyEpisodeLockup>,
                       public HoverableView,
                       public InteractionContextViewProviding {
 public:
  static constexpr ShelfCellListSeparatorMode listSeparatorMode{};

  using UICollectionViewListCell::init;
  void init(CGRect frame) override;
  const Ref<EpisodeInfoView>& episodeInfoView() const { return episodeInfoView_; }
  const Ref<PlayControlsStackView>& playControlsView() const { return playControlsView_; }

  void configure(const ModernShelf::ItemPresentation& presentation, const Ref<BaseObjectGraph>& objectGraph) override;
  void applyModel(const Ref<LegacyEpisodeLockup>& model) override;
  void prepareForReuse() override;
  bool handlesSelection() const override { return true; }
  InteractionContext::View interactionContextView() const override { return InteractionContext::View::episodeRow; }

  void setSelected(bool isSelected) override;
  bool isHovering() const override { return isHovering_; }
  void setHovering(bool isHovering) override;
  void updateConfiguration(const UICellConfigurationState& state) override;

  UICollectionViewLayoutAttributes preferredLayoutAttributesFitting(
      const UICollectionViewLayoutAttributes& attributes) override;
  void subviewDidInvalidateIntrinsicContentSize(UIView& subview) override;
  void layoutMarginsDidChange() override;
  void layoutSubviews() override;

 protected:
  virtual void setUpViews(const Ref<BaseObjectGraph>& objectGraph);  // once
  // Beside the text, within that part of the content; answers the height that it needs and the width that it takes.
  virtual CGSize placeBesideText(const CGRect& /*block*/) { return {}; }
  virtual CGFloat backgroundInset() const { return -20; }  // from the text's side of the row
  const Ref<PlayControlsPresenter>& playControlsPresenter() const { return playControlsPresenter_; }
  void performPlayPauseAction();

 private:
  CGFloat placeSubviews();  // answers the height that they need

  Ref<EpisodeInfoView> episodeInfoView_{};
  Ref<PlayControlsPresenter> playControlsPresenter_{};
  Ref<PlayControlsStackView> playControlsView_{};
  bool isHovering_ = false;
};

}
