#include "Host/NowPlayingMark.h"

#include "CorvinaStoreUI/Playback/WaveformPlayIndicator.h"

namespace Host {

void NowPlayingMark::init() {
  const auto settings = make<ZTVRUWaveformSettings>();
  settings->stops = {20, 170, 527, 1500, 4500, 10000};  // five bars, as in the play buttons
  bars_ = make<WaveformPlayIndicator>(settings);
}

Ref<UIView> NowPlayingMark::view() { return bars_; }
CGSize NowPlayingMark::size(CGFloat) const { return {16, 16}; }

void NowPlayingMark::setState(NowPlayingIndicatorState state) {
  using Mode = WaveformPlayIndicator::PlayMode;
  state_ = state;
  switch (state) {
    case NowPlayingIndicatorState::inactive:
      return bars_->setMode(Mode::hidden);
    case NowPlayingIndicatorState::paused:
      return bars_->setMode(Mode::paused);
    case NowPlayingIndicatorState::playing:
      return bars_->setMode(Mode::playingRemote);  // they bounce without listening
    case NowPlayingIndicatorState::buffering:
      return bars_->setMode(Mode::buffering);
  }
}

}
