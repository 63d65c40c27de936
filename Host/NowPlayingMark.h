// Small bars beside the title of the episode in the player.
#pragma once

#include "CorvinaStoreUI/Playback/NowPlayingIndicator.h"
#include "Host/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::CorvinaStoreUI {
// Declared only by name, since the header keeps no more than a reference to the bars and needn't
// pull in their code.
class WaveformPlayIndicator;
}

namespace Host {

// init() must come before setState(), which hands the mode to bars_, null until then.
class NowPlayingMark : public Object, public NowPlayingIndicatorInlineProtocol {
 public:
  void init();
  NowPlayingIndicatorState state() const override { return state_; }
  void setState(NowPlayingIndicatorState state) override;
  Ref<UIView> view() override;
  CGSize size(CGFloat forLineHeight) const override;

 private:
  NowPlayingIndicatorState state_ = NowPlayingIndicatorState::inactive;
  Ref<UIView> view_{};
  Ref<WaveformPlayIndicator> bars_{};
};

}
