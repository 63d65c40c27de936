// Stands around the artwork of a cell and shows buttons on it while the pointer is there: play or pause, and more.
#pragma once

#include <optional>
#include <vector>

#include "AppFamily/CorvinaFoundation/EpisodeStates.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Controls/HoverStyle.h"
#include "CorvinaStoreUI/Playback/PlaybackStatusPresenter.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

namespace MercatorKit {
class Action;
class HighlightItem;
class LegacyLockup;
}

namespace CorvinaStoreUI {

class ArtworkView;
class BlurIconButton;
class GradientView;

class ArtworkContainer : public UIView, public PlaybackStatusViewProtocol {
 public:
  enum class Style { general, immediatePlayLarge, immediatePlaySmall, immediatePlayMini, immediateDrillIn, showcase };
  void init(Style style, Ref<ArtworkView> artworkView, std::optional<HoverStyle> hoverStyle = {});  // else the style's
  void configure(const Ref<LegacyLockup>& lockup);
  void configure(const Ref<HighlightItem>& highlightItem);
  void setPlayAction(Ref<Action> action);  // for artwork that isn't of an episode; none: there is nothing to play
  void updateHover(bool isHovering, bool animated);

  Style style() const { return style_; }
  const Ref<ArtworkView>& artworkView() const { return artworkView_; }
  const HoverStyle& artworkHoverStyle() const { return hoverStyle_; }  // for the artwork under the pointer
  const std::optional<HoverStyle>& defaultStyle() const { return defaultStyle_; }  // and at rest
  const Ref<GradientView>& legibilityGradientView() const { return legibilityGradientView_; }  // showcase; hidden
  const Ref<Action>& playAction() const { return playAction_; }
  const Ref<Action>& contextAction() const { return contextAction_; }
  const Ref<BlurIconButton>& playButton() const { return playButton_; }  // none before the first hover
  bool isHovering() const { return isHovering_; }
  void playButtonTapped(UIView& tappedView);  // plays, or pauses what is playing
  CGRect playButtonFrame(const CGRect& in) const;
  Ref<BlurIconButton> accessibilityPlayButton(), accessibilityContextButton();  // made if need be; may be none

  void playStateDidChange(const EpisodePlayState& state) override;
  std::vector<UIAccessibilityCustomAction> accessibilityCustomActions() const override;  // what the pointer finds here
  void layoutSubviews() override;

 private:
  void follow(const std::optional<EpisodeStateIdentifier>& episode);
  void setActions(Ref<Action> play, Ref<Action> context);
  void setUpHoverButtons();
  void updateButtons();  // by the actions and the play state
  bool hasContextButton() const;

  Style style_ = Style::general;
  Ref<ArtworkView> artworkView_{};
  Ref<GradientView> legibilityGradientView_{};
  HoverStyle hoverStyle_{};
  std::optional<HoverStyle> defaultStyle_{};
  EpisodePlayState playState_{};
  Ref<PlaybackStatusPresenter> playbackStatusPresenter_{};
  Ref<BlurIconButton> playButton_{}, contextButton_{};
  Ref<Action> playAction_{}, contextAction_{};
  bool isHovering_ = false;
};

}

}
