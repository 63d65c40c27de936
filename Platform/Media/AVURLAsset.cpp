#include "Platform/Media/AVURLAsset.h"

#include <cmath>
#include <utility>

#include "Platform/Foundation/DispatchQueue.h"

namespace {

std::function<AVMediaDescription(const URL&)>& mediaSource() {
  static auto& source = *new std::function<AVMediaDescription(const URL&)>;
  return source;
}

}

void AVURLAsset::setMediaSource(std::function<AVMediaDescription(const URL&)> source) {
  mediaSource() = std::move(source);
}

const AVMediaDescription& AVURLAsset::media() const {
  if (!media_) {
    const auto& source = mediaSource();
    media_ = source ? source(url_) : AVMediaDescription{.duration = 30};
    if (media_->duration && !(std::isfinite(*media_->duration) && *media_->duration > 0)) media_->duration.reset();
  }
  return *media_;
}

void AVURLAsset::loadValuesAsynchronously(std::vector<std::string> forKeys, std::function<void()> completion) {
  for (const auto& key : forKeys) statuses_.emplace(key, KeyStatus::loading);
  DispatchQueue::main().async(weakly(this, [=, cancellations = cancellations_](AVURLAsset& self) {
    if (self.cancellations_ != cancellations) return;
    for (const auto& key : forKeys) {
      const bool isMissing = key == "duration" && !self.media().duration;
      self.statuses_[key] = isMissing ? KeyStatus::failed : KeyStatus::loaded;
    }
    if (completion) completion();
  }));
}

AVURLAsset::KeyStatus AVURLAsset::statusOfValue(const std::string& forKey, std::string* error) const {
  const auto found = statuses_.find(forKey);
  const auto status = found == statuses_.end() ? KeyStatus::unknown : found->second;
  if (error && status == KeyStatus::failed) *error = media().error;
  return status;
}

CMTime AVURLAsset::duration() const {
  const auto duration = media().duration;
  return duration ? CMTime::fromSeconds(*duration, 1'000'000'000) : CMTime{.isIndefinite = true};
}

Ref<UIImage> AVURLAsset::frame(double seconds) const { return media().frame ? media().frame(seconds) : nullptr; }

void AVURLAsset::cancelLoading() {
  ++cancellations_;
  std::erase_if(statuses_, [](const auto& status) { return status.second == KeyStatus::loading; });
}
