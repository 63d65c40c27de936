#include "Platform/Media/AVPlayerItem.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Media/AVPlayer.h"
#include "Platform/Media/AVURLAsset.h"

using Combine::CurrentValueSubject;

void AVPlayerItem::init(Ref<AVURLAsset> asset) {
  asset_ = std::move(asset);
  status_ = make<CurrentValueSubject<int>>(0);
  playbackLikelyToKeepUp_ = make<CurrentValueSubject<bool>>(false);
  playbackBufferFull_ = make<CurrentValueSubject<bool>>(false);
  playbackBufferEmpty_ = make<CurrentValueSubject<bool>>(false);
}

CMTime AVPlayerItem::duration() const { return asset_->duration(); }

double AVPlayerItem::position() const {
  const double end = duration().seconds();
  const double position = startPosition_ + (RunLoop::main().now() - startTime_) * rate_;
  return std::clamp(position, 0.0, std::isnan(end) ? std::numeric_limits<double>::max() : end);
}

CMTime AVPlayerItem::currentTime() const { return CMTime::fromSeconds(position(), 1'000'000'000); }

std::optional<CMTime> AVPlayerItem::timebase() const {
  return wasAttached_ ? std::optional(currentTime()) : std::nullopt;
}

void AVPlayerItem::seek(CMTime to, std::function<void(bool finished)> completion) {
  const bool isPossible = !std::isnan(to.seconds());
  if (isPossible) {
    startPosition_ = to.seconds();
    startTime_ = RunLoop::main().now();
    run(rate_);  // not from outside of its duration
    if (const auto player = player_.lock()) player->didSeek();
  }
  if (completion) DispatchQueue::main().async([=] { completion(isPossible); });
}

void AVPlayerItem::run(double rate) {
  startPosition_ = position();
  startTime_ = RunLoop::main().now();
  rate_ = rate;
}

void AVPlayerItem::attach(const Ref<AVPlayer>& player) {
  player_ = player;
  wasAttached_ = true;
}

void AVPlayerItem::detach() {
  run(0);
  player_.reset();
}

void AVPlayerItem::becomeReady() {
  if (status_->value() != 0) return;
  if (asset_->isPlayable()) playbackLikelyToKeepUp_->send(true);
  status_->send(asset_->isPlayable() ? 1 : 2);
}
