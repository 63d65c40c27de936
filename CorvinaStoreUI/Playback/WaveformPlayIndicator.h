// The small bars in a play button. They follow the sound, bounce by themselves while it plays elsewhere, pulse while it
// loads, and are dots while it rests.
#pragma once

#include <vector>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Playback/ZTVRUWaveformData.h"
#include "Platform/Foundation/Combine/Published.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

class Task;

namespace CorvinaStoreUI {

class AnimationGroup;
class BouncyBarsAsset;

class WaveformPlayIndicator : public UIView, public Combine::ObservableObject {
 public:
  enum class PlayMode { hidden, paused, playing, playingRemote, buffering };
  struct ColorPalette {
    Ref<UIColor> playingColor{}, pausedColor{};
    Ref<UIColor> pulseColorMin{}, pulseColorMax{};  // at rest and at the top of a pulse
    bool operator==(const ColorPalette&) const = default;
  };
  void init(Ref<ZTVRUWaveformSettings> settings);
  const Ref<ZTVRUWaveformSettings>& settings() const { return settings_; }
  PlayMode mode() const { return mode_; }
  void setMode(PlayMode mode);  // the bars move to their new places, after the pulse that is running
  const ColorPalette& colorPalette() const { return colorPalette_; }  // the tint
  void setColorPalette(ColorPalette palette) { colorPalette_ = std::move(palette); }
  const Ref<ZTVRUWaveformData>& waveform() const { return waveform_; }
  void setWaveform(Ref<ZTVRUWaveformData> waveform) {
    waveform_ = std::move(waveform);
  }  // seen from the next layout on
  const std::vector<Ref<UIView>>& bars() const { return bars_; }  // from left to right
  Combine::Published<bool> isVisible{this, false};  // in a window

  void layoutSubviews() override;
  void didMoveToWindow() override;
  void tintColorDidChange() override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

 private:
  CGFloat barWidth() const;
  void layoutBars();
  void setBarColor(const Ref<UIColor>& color);
  Ref<AnimationGroup> makeTransition();
  void addFadeIn(AnimationGroup& to) const;
  void runExclusively(const Ref<AnimationGroup>& group);
  void startCannedAnimations();
  void startPulsing();
  void pulse();

  Ref<ZTVRUWaveformSettings> settings_{};
  PlayMode mode_ = PlayMode::hidden;
  ColorPalette colorPalette_{};
  Ref<ZTVRUWaveformData> waveform_{};
  std::vector<Ref<UIView>> bars_{};
  bool areBarsShown_ = false, isTransitionWaiting_ = false;
  Ref<AnimationGroup> exclusiveAnimation_{};  // which owns the bars: changes wait for its end
  Ref<Task> pulseTask_{};
  Ref<BouncyBarsAsset> cannedAnimationAsset_{};  // from the first use on
};

}

}
