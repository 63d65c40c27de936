/*
 * Declares a cell that is reused for one episode after another. init builds the views once,
 * configure hands over the store's data, and applyModel can then be called again for each new
 * episode. What belongs to the views is kept apart below from what belongs to the current episode,
 * and the latter must be replaced or reset in applyModel, or it leaks into the next one.
 */
#pragma once

#include <optional>
#include <string>

#include "AppFamily/CorvinaUI/InteractionContext.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Models/ShowLinkInfo.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Artwork/LegacyCellWithArtwork.h"
#include "CorvinaStoreUI/Cells/HoverableLegacyCellWithArtworkContainer.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "CorvinaStoreUI/Playback/PlaybackStatusPresenter.h"
#include "CorvinaStoreUI/Text/LabelLayouts.h"
#include "CorvinaStoreUI/Text/LineCountLayoutGroup.h"
#include "Platform/Foundation/Combine/Subjects.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"
#include "Platform/UIKit/Controls/UIPointerInteraction.h"

namespace CorvinaKit {

class UITapGestureRecognizer;

namespace MercatorKit {
class StoreDataProvider;
}

namespace CorvinaStoreUI {

class DynamicTypeLabel;
class LegacyArtworkWithPlaybackStatusView;
class NowPlayingIndicatorInlineProtocol;
struct EpisodeUpNextDimension;
struct EpisodeUpNextDimensions;

// An episode to hear next: large artwork, and below it why it is here, its title, its summary and a link to its show.
class EpisodeUpNextCollectionViewCell : public UICollectionViewCell,
                                        public TypedShelfUIKitCell<LegacyEpisodeLockup>,
                                        public LegacyCellWithArtworkView,
                                        public HoverableLegacyCellWithArtworkContainer,
                                        public PlaybackStatusViewProtocol,
                                        public UIPointerInteractionDelegate,
                                        public InteractionContextViewProviding {
 public:
  // Static, so a shelf can size its cells before any exists.
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  using UICollectionViewCell::init;
  // The labels are null until this has run.
  void init(CGRect frame) override;
  const Ref<DynamicTypeLabel>& reasonLabel() const { return reasonLabel_; }
  const Ref<DynamicTypeLabel>& titleLabel() const { return titleLabel_; }
  const Ref<DynamicTypeLabel>& summaryLabel() const { return summaryLabel_; }
  const Ref<DynamicTypeLabel>& showLinkInfoLabel() const { return showLinkInfoLabel_; }

  void configure(const ModernShelf::ItemPresentation& presentation, const Ref<BaseObjectGraph>& objectGraph) override;
  void applyModel(const Ref<LegacyEpisodeLockup>& model) override;
  // Also called by applyModel, with an empty state, when there is nothing to follow.
  void playStateDidChange(const EpisodePlayState& state) override;
  void layoutSubviews() override;

  Ref<ArtworkView> artworkView() const override;
  CGSize preferredArtworkSize() const override;
  Ref<ArtworkContainer> artworkContainer() const override { return artworkContainer_; }
  InteractionContext::View interactionContextView() const override { return InteractionContext::View::upNextRow; }

  void updateMouseHover(bool isHovering, UIHoverGestureRecognizer& recognizer) override;
  // Refusing the cell's own tap recognizer leaves the tap to the selection of the cell.
  bool gestureRecognizerShouldBegin(UIGestureRecognizer& recognizer) override;
  std::optional<UIPointerRegion> regionFor(UIPointerInteraction& interaction, CGPoint location,
                                           const UIPointerRegion& defaultRegion) override;
  std::optional<UIPointerStyle> styleFor(UIPointerInteraction& interaction, const UIPointerRegion& region) override;
  // Links are called as they read.
  std::vector<UIAccessibilityCustomAction> accessibilityCustomActions() const override;
  // Like the one for the link, returns true once the action has been started; it doesn't wait for
  // a result.
  bool accessibilityActivateTitleAction();  // false without one
  bool accessibilityActivateShowLinkInfoAction();

 private:
  using ShowLink = Combine::Subject<std::optional<ShowLinkInfo>>;
  // The sender is the view the action is run from: a label for its own link, the cell itself for
  // the artwork. An empty action means the tap isn't handled here.
  struct Target {  // what a tap runs
    Ref<Action> action{};
    Ref<UIView> sender{};
  };
  Ref<DynamicTypeLabel> makeLabel(const EpisodeUpNextDimension& dimension);
  void updateReason();
  void showNowPlayingIndicator(bool shows);
  void placeNowPlayingIndicator();
  void fetchShowLink();
  // Replaces any subscription the cell already has.
  void follow(const ShowLink& link);
  void setShowLinkInfoAction(Ref<Action> action);
  bool isInTitleArea(CGPoint point) const, isInShowLinkInfoArea(CGPoint point) const;
  Target targetAt(CGPoint point);
  void tapped();
  void updateHoverUnderlines();

  // Points to a set that lives as long as the program. It is chosen once, in init, so it must not
  // be read earlier.
  const EpisodeUpNextDimensions* dimensions_ = nullptr;
  Ref<LegacyArtworkWithPlaybackStatusView> artworkView_{};
  Ref<ArtworkContainer> artworkContainer_{};
  Ref<DynamicTypeLabel> reasonLabel_{}, titleLabel_{}, summaryLabel_{}, showLinkInfoLabel_{};
  WrappingLabelLayout labelLayout_{};
  // Has no lines until init replaces it with the real count.
  LineCountLayoutGroup lineCountLayoutGroup_{0};
  Ref<NowPlayingIndicatorInlineProtocol> nowPlayingIndicator_{};  // none in a host without one
  // What the mark is meant to show, even in the middle of its fade; layout makes room by this, not
  // by the alpha.
  bool showsNowPlayingIndicator_ = false;
  Ref<UITapGestureRecognizer> tapRecognizer_{};

  Ref<StoreDataProvider> storeDataProvider_{};
  Ref<LegacyEpisodeLockup> episode_{};
  // Kept for updateReason, which builds its caption from the last state reported.
  EpisodePlayState playState_{};
  // Null when the episode has no play state to follow.
  Ref<PlaybackStatusPresenter> playbackStatusPresenter_{};
  // Ends its subscription when it is replaced or destroyed, so a cell that is gone gets no more
  // values.
  Combine::AnyCancellable showLink_{};
  // The title's and the artwork's are set on the Mac only; the link's can exist on each device.
  Ref<Action> titleAction_{}, showLinkInfoAction_{}, artworkAction_{};
  // Where the pointer is, whether or not there is an action to run there.
  bool isHoveringOnTitle_ = false, isHoveringOnShowLink_ = false;
};

}

}
