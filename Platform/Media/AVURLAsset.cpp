/*
 * Finds out whether a media URL can be played and how long it is. A media source, if set,
 * describes the asset at once in init; otherwise the first loadValuesAsynchronously opens a
 * MediaReader. Requests wait in loads_ until finishLoading sets the status of their keys and calls
 * them back. The opened reader then goes to the first caller of takeReader, so the file needn't be
 * opened again.
 */
#include "Platform/Media/AVURLAsset.h"

#include <cmath>
#include <utility>

#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Media/MediaReader.h"

namespace CorvinaKit {

namespace {

std::function<AVMediaDescription(const URL&)>& mediaSource() {
  // Never destroyed, so it can still be used while the process ends.
  static auto& source = *new std::function<AVMediaDescription(const URL&)>;
  return source;
}

std::function<std::optional<URL>(const URL&)>& fileFinder() {
  static auto& finder = *new std::function<std::optional<URL>(const URL&)>;
  return finder;
}

URL placeOf(const URL& url) { return (fileFinder() ? fileFinder()(url) : std::nullopt).value_or(url); }

AVMediaDescription failed(MediaFailure failure) { return {.isPlayable = false, .error = textFor(failure)}; }

}

void AVURLAsset::setMediaSource(std::function<AVMediaDescription(const URL&)> source) {
  mediaSource() = std::move(source);
}

void AVURLAsset::setFileFinder(std::function<std::optional<URL>(const URL&)> find) { fileFinder() = std::move(find); }

void AVURLAsset::init(URL url) {
  url_ = std::move(url);
  isDescribed_ = isOpened_ = mediaSource() != nullptr;
  if (!isDescribed_) return;
  media_ = mediaSource()(url_);
  // A length of zero, NaN or infinity counts as unknown, and duration() is then indefinite.
  if (media_.duration && !(std::isfinite(*media_.duration) && *media_.duration > 0)) media_.duration.reset();
}

void AVURLAsset::open() {
  const auto place = placeOf(url_);
  if (place.scheme() != "file" && RunLoop::main().isTurnedByHand()) {
    media_ = failed(MediaFailure::unreachable);
    isOpened_ = true;
    // Put off, so that no completion runs inside the call that asked for the values.
    DispatchQueue::main().async(weakly(this, &AVURLAsset::finishLoading));
  } else {
    reader_ = make<MediaReader>(place, weakly(this, &AVURLAsset::readerDidChange));
  }
}

void AVURLAsset::readerDidChange() {
  // Only the first change that comes with a format counts; later ones would finish the loading
  // again.
  if (isOpened_ || !reader_ || !reader_->format()) return;
  isOpened_ = true;
  const auto failure = reader_->failure();
  media_ = failure ? failed(*failure) : AVMediaDescription{.duration = reader_->format()->duration};
  if (failure) reader_ = nullptr;
  finishLoading();
}

void AVURLAsset::finishLoading() {
  // The list is emptied first: a completion may ask for more values, and a second queued call
  // finds nothing to answer twice.
  for (const auto& load : std::exchange(loads_, {})) {
    for (const auto& key : load.keys) {
      // Only the duration can fail; other keys count as loaded even after an error.
      const bool isMissing = key == "duration" && !media_.error.empty();
      statuses_[key] = isMissing ? KeyStatus::failed : KeyStatus::loaded;
    }
    if (load.completion) load.completion();
  }
}

void AVURLAsset::loadValuesAsynchronously(std::vector<std::string> forKeys, std::function<void()> completion) {
  // A key that is already loaded or failed keeps its status.
  for (const auto& key : forKeys) statuses_.emplace(key, KeyStatus::loading);
  loads_.push_back({std::move(forKeys), std::move(completion)});
  if (isOpened_) {
    DispatchQueue::main().async(weakly(this, &AVURLAsset::finishLoading));
  } else if (!reader_) {
    open();
  }
}

AVURLAsset::KeyStatus AVURLAsset::statusOfValue(const std::string& forKey, std::string* error) const {
  const auto found = statuses_.find(forKey);
  const auto status = found == statuses_.end() ? KeyStatus::unknown : found->second;
  if (error && status == KeyStatus::failed) *error = media_.error;
  return status;
}

CMTime AVURLAsset::duration() const {
  return media_.duration ? CMTime::fromSeconds(*media_.duration, 1'000'000'000) : CMTime{.isIndefinite = true};
}

void AVURLAsset::cancelLoading() {
  loads_.clear();
  // A reader that is still opening is given up, so the next request opens a new one. An opened one
  // stays for takeReader.
  if (!isOpened_) reader_ = nullptr;
  std::erase_if(statuses_, [](const auto& status) { return status.second == KeyStatus::loading; });
}

Ref<MediaReader> AVURLAsset::takeReader(Block didChange) {
  if (isDescribed_ || !isPlayable()) return nullptr;
  // Once the first reader is taken, each further caller gets one of its own.
  if (!reader_) return make<MediaReader>(placeOf(url_), std::move(didChange));
  reader_->setChangeHandler(std::move(didChange));
  return std::exchange(reader_, nullptr);
}

}
