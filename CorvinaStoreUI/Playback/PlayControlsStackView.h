// The row of controls under an episode's title: play or pause, how far it was played, and the badges.
#pragma once

#include <optional>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Controls/EpisodeCellState.h"
#include "CorvinaStoreUI/Playback/PlayControlsPresenter.h"
#include "Platform/UIKit/Controls/UIPointerInteraction.h"
#include "Platform/UIKit/Layout/UIStackView.h"

namespace CorvinaKit {

class UIButton;
class UILabel;

namespace CorvinaStoreUI {

class EpisodeStateControlsStackView;
class PlaybackStatusView;
class PlayButton;

class PlayControlsStackView : public UIStackView, public UIPointerInteractionDelegate {
 public:
  // Has the presenter arrange the row before it returns, so the presenter must be initialized by
  // then.
  void init(Ref<PlayControlsPresenter> playControlsPresenter, NSDirectionalEdgeInsets expandedTapAreaInsets);
  static CGFloat playImageHeight();  // also that of the row
  const Ref<PlayButton>& playButton() const { return playButton_; }  // of the style full; each of these may be none
  const Ref<UIButton>& oldPlayPauseButton() const { return oldPlayPauseButton_; }
  const Ref<PlaybackStatusView>& playbackStatusView() const { return playbackStatusView_; }
  const Ref<UILabel>& infoLabel() const { return infoLabel_; }
  const Ref<EpisodeStateControlsStackView>& episodeStateControls() const { return episodeStateControls_; }
  // The last state the presenter gave, also in styles whose button is not the old one.
  PlayButtonState accessibilityPlayButtonState() const { return playButtonState_; }
  void performPlayPauseAction();

  // For the presenter.
  void setUp(PlayControlsStyle style, const Ref<BaseObjectGraph>& graph);
  void apply(const LegacyEpisodeLockup& episode);
  // Repeated calls are fine: image and label are set anew from the arguments.
  void updatePlayButton(PlayButtonState state, bool isHovering);
  void updatePlaybackStatusTheme(EpisodeCellState cellState, PlayControlsStyle style);
  // Has an effect in the style oldFull, the one with an info label.
  void showOpenDocumentLabel(bool isShown);

  CGSize intrinsicContentSize() const override;
  void layoutSubviews() override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;
  bool gestureRecognizerShouldBegin(UIGestureRecognizer& recognizer) override;
  std::optional<UIPointerStyle> styleFor(UIPointerInteraction& interaction, const UIPointerRegion& region) override;
  void willEnter(UIPointerInteraction& interaction, const UIPointerRegion& region) override;
  void willExit(UIPointerInteraction& interaction, const UIPointerRegion& region) override;

 private:
  void setUpOldFull();

  // Negative values reach outwards. setUp and init copy them for the button and the badges with
  // the inner side set to 0.
  NSDirectionalEdgeInsets expandedTapAreaInsets_{};
  Ref<PlayButton> playButton_{};
  // Its presence stands for the style oldFull in setUp, apply and updatePlayButton.
  Ref<UIButton> oldPlayPauseButton_{};
  // Missing in the styles full and onlyBadges.
  Ref<PlaybackStatusView> playbackStatusView_{};
  // Made in init for every style, but not part of the row in onlyProgress.
  Ref<EpisodeStateControlsStackView> episodeStateControls_{};
  Ref<UILabel> infoLabel_{};
  // Strong, while the presenter refers back weakly; the row thus keeps its presenter alive.
  Ref<PlayControlsPresenter> presenter_{};
  PlayButtonState playButtonState_ = PlayButtonState::play;
};

}

}
