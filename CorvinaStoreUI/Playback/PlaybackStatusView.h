// The line that says how far an episode was played: a bar and the time left, "played" with a checkmark, or how long it
// is.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Playback/PlayState.h"
#include "CorvinaStoreUI/Playback/PlaybackStatusOptions.h"
#include "CorvinaStoreUI/Playback/PlaybackStatusPresenter.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

class UIImageView;

namespace MercatorKit {
class LegacyEpisodeLockup;
}

namespace CorvinaStoreUI {

class DynamicTypeLabel;
class EpisodePlayProgressView;

class PlaybackStatusView : public UIView, public PlaybackStatusViewProtocol {
 public:
  using ProgressBarStyle = PlaybackStatusBarStyle;
  using StyleOptions = PlaybackStatusStyleOptions;
  using ThemeOptions = PlaybackStatusTheme;
  void init(std::uint32_t style);  // StyleOptions
  void apply(const LegacyEpisodeLockup& episode);  // shows its state before it returns, and follows it
  const PlayState& playState() const { return playState_; }
  const Ref<PlaybackStatusPresenter>& presenter() const { return presenter_; }  // none without an identifier
  std::uint32_t style() const { return style_; }
  void setStyle(std::uint32_t style);  // what it newly allows appears with the next play state
  ProgressBarStyle preferredBarStyle() const { return preferredBarStyle_; }
  void setPreferredBarStyle(ProgressBarStyle style);
  ProgressBarStyle effectiveBarStyle() const { return effectiveBarStyle_; }  // hidden without the option for the bar
  const ThemeOptions& theme() const { return theme_; }
  void setTheme(const ThemeOptions& theme);
  std::optional<double> itemDuration() const { return itemDuration_; }
  void setItemDuration(std::optional<double> seconds) { itemDuration_ = seconds; }
  void setPlayStateChangeHandler(Block handler) { playStateChangeHandler_ = std::move(handler); }  // of its kind

  const Ref<EpisodePlayProgressView>& progressView() const { return progressView_; }
  const Ref<DynamicTypeLabel>& timeLabel() const { return timeLabel_; }
  const Ref<DynamicTypeLabel>& playedDateLabel() const { return playedDateLabel_; }
  const Ref<UIImageView>& checkmarkImageView() const { return checkmarkImageView_; }
  std::optional<std::string> accessibilityTimeRemainingString() const, accessibilityPlayedDateString() const;

  void setInitialPlayState(const EpisodePlayState& state) override;
  void playStateDidChange(const EpisodePlayState& state) override;
  void layoutSubviews() override;
  CGSize sizeThatFits(CGSize size) const override;
  CGSize intrinsicContentSize() const override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;
  void subviewDidInvalidateIntrinsicContentSize(UIView&) override {}  // no text changes its size

 private:
  using Text = std::optional<std::string>;
  bool has(std::uint32_t options) const { return style_ & options; }  // one of them
  void setPlayState(PlayState state);
  void updateSubviews();
  void updateBarStyle();
  void applyTheme();
  Text cased(Text text) const;
  std::string playedText(const PlayState::Played& played) const;
  void showTime(Text text);  // none hides it
  void showBar(bool shows);

  bool isEmpty() const;
  CGSize stackedLayoutSize() const;
  CGSize timeSize(const Text& text) const;
  CGRect centeredFrame(CGFloat leading, CGSize size) const;
  void placeTime(const Text& text, CGRect frame);
  void placeBar(CGFloat y, CGFloat width);
  void layoutPartlyPlayed(double remaining);
  void layoutStacked();
  void layoutSideBySide(const Text& text, bool showsBar);
  void layoutTimeAlone(const Text& abbreviatedText);
  void layoutPlayed();

  Ref<DynamicTypeLabel> playedDateLabel_{}, timeLabel_{};
  Ref<UIImageView> checkmarkImageView_{};
  Ref<EpisodePlayProgressView> progressView_{};
  std::optional<double> itemDuration_{};
  Text timeText_{};  // the full text; a shorter one shows where room is short
  bool showsBar_ = false;  // if there is room
  bool isBarNew_ = false;  // since the last layout
  ProgressBarStyle preferredBarStyle_ = ProgressBarStyle::regular, effectiveBarStyle_ = ProgressBarStyle::regular;
  std::uint32_t style_ = 0;
  ThemeOptions theme_{};
  Ref<PlaybackStatusPresenter> presenter_{};
  Block playStateChangeHandler_{};
  PlayState playState_{PlayState::Unplayed{}};
};

}

}
