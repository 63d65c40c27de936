// The capsule that plays an episode: a symbol or bouncing bars, how much has been played, and the time left.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Playback/PlayButtonPresenter.h"
#include "Platform/Foundation/Combine/AnyCancellable.h"
#include "Platform/UIKit/Controls/UIButton.h"

namespace CorvinaKit::CorvinaStoreUI {

class SimpleProgressView;
class SwapView;
class WaveformPlayIndicator;

class PlayButton : public UIButton {
 public:
  using Data = PlayButtonPresenter::Data;
  enum class Theme { standard, onHero };  // grey, or nearly white
  void init(std::optional<Data> data, Theme theme, Ref<BaseObjectGraph> graph);
  Theme theme() const { return theme_; }
  void setTheme(Theme theme);
  const std::optional<Data>& data() const { return data_; }
  void setData(std::optional<Data> data);  // none: hidden
  const Ref<PlayButtonPresenter>& presenter() const { return presenter_; }
  const PlayButtonAppearance& buttonState() const { return buttonState_; }
  void setButtonState(PlayButtonAppearance state);  // by the presenter; moves there while in sight
  const Ref<WaveformPlayIndicator>& waveformView() const { return waveformView_; }  // from the first bars on
  const Ref<SimpleProgressView>& progressView() const { return progressView_; }
  void trigger();

  void layoutSubviews() override;
  void updateConfiguration() override {}  // it colours its parts itself when it is pressed or disabled
  void tintColorDidChange() override;
  CGSize intrinsicContentSize() const override;
  std::optional<std::string> accessibilityLabel() const override;

 protected:
  void stateDidChange() override;

 private:
  CGFloat scaled(CGFloat length) const;
  void setPresenter(Ref<PlayButtonPresenter> presenter);
  void updateAll();
  void update(const PlayButtonAppearance& previous);
  void updateIcon();
  void updateWaveformStatus();
  void makeWaveformViewIfNeeded();
  void updateProgress();
  void placeParts();
  void updateTitle();
  void updateColors();
  Ref<UIColor> contentColor() const;

  Theme theme_ = Theme::standard;
  std::optional<Data> data_{};
  Ref<PlayButtonPresenter> presenter_{};
  PlayButtonAppearance buttonState_{};
  Ref<SwapView> symbolSwapView_{};
  Ref<SimpleProgressView> progressView_{};
  Combine::AnyCancellable visibility_{};
  Ref<WaveformPlayIndicator> waveformView_{};
  Ref<BaseObjectGraph> graph_{};
};

}
