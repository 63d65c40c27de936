#include "Platform/Media/AVPlayerLayer.h"

#include <utility>

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/Media/AVPlayer.h"
#include "Platform/Media/AVPlayerItem.h"
#include "Platform/Media/AVURLAsset.h"

void AVPlayerLayer::init() {
  CALayer::init();
  isReadyForDisplay_ = make<Combine::CurrentValueSubject<bool>>(false);
}

void AVPlayerLayer::setPlayer(Ref<AVPlayer> player) {
  if (player == player_) return;
  player_ = std::move(player);
  readiness_ = {};
  times_ = {};
  if (!player_) return setReadyForDisplay(false);
  readiness_ = player_->hasPicture()->sink(weakly(this, &AVPlayerLayer::setReadyForDisplay));
  times_ = player_->addPeriodicTimeObserver({1, 60}, weakly(this, &AVPlayerLayer::setNeedsDisplay));
}

void AVPlayerLayer::setReadyForDisplay(bool isReady) {
  if (isReady == isReadyForDisplay_->value()) return;
  setNeedsDisplay();
  isReadyForDisplay_->send(isReady);
}

void AVPlayerLayer::draw(CGContext& context) {
  CALayer::draw(context);
  const auto item = player_ ? player_->currentItem() : nullptr;
  const auto frame =
      item && isReadyForDisplay_->value() ? item->asset()->frame(item->currentTime().seconds()) : nullptr;
  if (!frame) return;
  const CurrentContext current(context);
  context.saveGState();
  context.clip(bounds());
  frame->draw(aspectRect(frame->size(), bounds(), videoGravity_ == VideoGravity::resizeAspectFill));
  context.restoreGState();
}
