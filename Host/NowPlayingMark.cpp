#include "Host/NowPlayingMark.h"

#include "CorvinaStoreUI/Playback/WaveformPlayIndicator.h"

namespace Host {
namespace {

constexpr CGFloat side = 16;  // for which the bars are made
constexpr CGFloat capitals = 0.75;  // of the height from the baseline to the top of a line

struct Mark : UIView {  // stands on the baseline beside the line's text
  void layoutSubviews() override {
    UIView::layoutSubviews();
    const auto height = bounds().height() * capitals;
    if (height <= 0) return;
    const auto bars = subviews().front();
    bars->setCenter({bounds().midX(), bounds().maxY() - height / 2});
    bars->setTransform(CGAffineTransform::scale(bounds().width() / side, height / side));
  }
};

}

void NowPlayingMark::init() {
  const auto settings = make<ZTVRUWaveformSettings>();
  settings->stops = {20, 170, 527, 1500, 4500, 10000};  // five bars, as in the play buttons
  bars_ = make<WaveformPlayIndicator>(settings);
  bars_->setBounds({0, 0, side, side});
  view_ = make<Mark>();
  view_->addSubview(bars_);
}

Ref<UIView> NowPlayingMark::view() { return view_; }
CGSize NowPlayingMark::size(CGFloat forLineHeight) const { return {forLineHeight, forLineHeight}; }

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
