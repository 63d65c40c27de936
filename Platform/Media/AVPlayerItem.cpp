/*
 * Tracks the position, state and pictures of one piece of media. The position isn't counted up but
 * calculated from a start position, a start time and a rate, which the reader gets as well.
 * Attaching to a player loads the asset; then a reader is taken, and once it has data the status
 * goes from 0 to 1, or to 2 on failure. Assets without a reader become ready at once and may
 * supply their pictures through describedFrame().
 */
#include "Platform/Media/AVPlayerItem.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Foundation/Secrets.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/Media/AVPlayer.h"
#include "Platform/Media/AVURLAsset.h"
#include "Platform/Media/AudioMixer.h"
#include "Platform/Media/MediaReader.h"

namespace CorvinaKit {

using Combine::CurrentValueSubject;

namespace {
constexpr double farAway = std::numeric_limits<double>::infinity();
constexpr double missedAtEnd = 1;  // seconds by which a sound file may be shorter than it says
constexpr double describedPictureTime = 1.0 / 60;
}

void AVPlayerItem::init(Ref<AVURLAsset> asset) {
  asset_ = std::move(asset);
  status_ = make<CurrentValueSubject<int>>(0);
  playbackLikelyToKeepUp_ = make<CurrentValueSubject<bool>>(false);
  playbackBufferFull_ = make<CurrentValueSubject<bool>>(false);
  playbackBufferEmpty_ = make<CurrentValueSubject<bool>>(false);
}

AVPlayerItem::~AVPlayerItem() {
  if (reader_) AudioMixer::shared().stop(reader_);
}

CMTime AVPlayerItem::duration() const {
  const auto duration = asset_->duration();
  // An asset of indefinite length gets a duration once the reader has found the end.
  const auto read = duration.isIndefinite && reader_ ? reader_->end() : std::nullopt;
  return read ? CMTime::fromSeconds(*read, 1000) : duration;
}

bool AVPlayerItem::isCutOff() const {
  const auto read = reader_ ? reader_->end() : std::nullopt;
  // As long as the reader hasn't met an end, nothing can be said to be missing.
  if (!read) return false;
  // With an exact duration of 60 seconds, an end at 58.5 is a cut-off, while one at 59.5 is within
  // the allowance.
  return reader_->failure() ||
         (reader_->format()->isDurationExact && *read < asset_->duration().seconds() - missedAtEnd);
}

double AVPlayerItem::end() const {
  const double duration = this->duration().seconds();
  const bool isExact = !std::isnan(duration) && (!reader_ || !reader_->format() || reader_->format()->isDurationExact);
  if (isExact && !isCutOff()) return duration;
  // An estimated duration must not stop playback, so the end that was really read counts, and
  // until that is known there is none.
  return (reader_ ? reader_->end() : std::nullopt).value_or(farAway);
}

double AVPlayerItem::position() const {
  // Started at 10 and run for 2 seconds at rate 1.5, the position is 13. The clamp keeps it at the
  // end however late anyone asks.
  const double position = startPosition_ + (RunLoop::main().now() - startTime_) * rate_;
  return std::clamp(position, 0.0, end());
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
    // The start time has just been set, so this only clamps the new start to the range from 0 to
    // the end.
    startPosition_ = position();  // not outside of its duration
    if (reader_) {
      // The reader is held still at the target here; an attached player sets the rate again
      // through didSeek().
      reader_->follow({startPosition_, startTime_, 0});
      reader_->seek(startPosition_);
      isWaiting_ = reader_->isWaiting();
    }
    if (const auto player = player_.lock()) player->didSeek();
  }
  if (completion) DispatchQueue::main().async([=] { completion(isPossible); });
}

void AVPlayerItem::run(double rate) {
  // Has to come before the new rate is stored. After 4 seconds at rate 1 the position is 4; with a
  // new rate of 2 already in place it would come out as 8.
  startPosition_ = position();
  startTime_ = RunLoop::main().now();
  rate_ = rate;
  if (!reader_) return;
  reader_->follow({startPosition_, startTime_, rate_});
  auto& mixer = AudioMixer::shared();
  isHeard_&& rate_ > 0 ? mixer.play(reader_) : mixer.stop(reader_);
}

void AVPlayerItem::setHeard(bool isHeard) {
  isHeard_ = isHeard;
  // The rate stays the same; running again only lets the mixer take up or drop the sound.
  run(rate_);
}

void AVPlayerItem::attach(const Ref<AVPlayer>& player) {
  player_ = player;
  wasAttached_ = true;
  asset_->loadValuesAsynchronously({"playable"}, weakly(this, &AVPlayerItem::assetDidLoad));
}

void AVPlayerItem::detach() {
  run(0);
  player_.reset();
}

void AVPlayerItem::assetDidLoad() {
  // The item was settled under an earlier attachment, so nothing is loaded anew and only the
  // present player is told.
  if (status_->value() != 0) {
    if (const auto player = player_.lock()) player->itemDidChange();
  } else if (!asset_->isPlayable()) {
    fail(asset_->error().empty() ? textFor(MediaFailure::unsupported) : asset_->error());
  } else if (!reader_) {
    reader_ = asset_->takeReader(weakly(this, &AVPlayerItem::readerDidChange));
    if (!reader_) return becomeReady();
    // The reader comes late and knows nothing of a rate or position set while the asset was
    // loading, so both are passed on.
    run(rate_);
    if (startPosition_ > 0) reader_->seek(startPosition_);
    // The reader may already have enough, in which case no later change need come to report it.
    readerDidChange();
  }
}

void AVPlayerItem::readerDidChange() {
  // A failure is final, and a reader that still waits has nothing to tell yet.
  if (status_->value() == 2 || reader_->isWaiting()) return;
  if (status_->value() == 0) return becomeReady();
  isWaiting_ = false;
  // Only a stall that was announced is taken back, so the two subjects don't send on every change.
  if (std::exchange(isStalled_, false)) {
    playbackBufferEmpty_->send(false);
    playbackLikelyToKeepUp_->send(true);
  }
  if (const auto player = player_.lock()) player->itemDidChange();
}

void AVPlayerItem::becomeReady() {
  playbackLikelyToKeepUp_->send(true);
  status_->send(1);
  if (const auto player = player_.lock()) player->itemDidChange();
}

void AVPlayerItem::fail(std::string error) {
  run(0);
  Logger("Media", "Player").error("%{public}@ can't be played: %{public}@", withoutSecrets(asset_->url()), error);
  // Stored before the status is sent, so that whoever hears of status 2 can read the error.
  error_ = std::move(error);
  status_->send(2);
}

// An item can be cut off without the reader reporting a failure; the file then counts as damaged.
void AVPlayerItem::fail() { fail(textFor(reader_->failure().value_or(MediaFailure::damaged))); }

// Reads the format without a check, so with a reader it may only be asked once the item is ready.
bool AVPlayerItem::hasPictures() const { return !reader_ || reader_->format()->pictureSize.width > 0; }

bool AVPlayerItem::isLate() const { return reader_ && reader_->isWaiting(); }

void AVPlayerItem::stall() {
  isWaiting_ = isStalled_ = true;
  playbackLikelyToKeepUp_->send(false);
  playbackBufferEmpty_->send(true);
  NotificationCenter::defaultCenter().post(AVPlayerItemPlaybackStalledNotification, strong(this));
}

CGSize AVPlayerItem::presentationSize() const {
  if (reader_) return reader_->format().value_or(MediaFormat()).pictureSize;
  const auto& frame = asset_->describedFrame();
  const auto picture = frame ? frame(position()) : nullptr;
  return picture ? picture->size() : CGSize();
}

Ref<UIImage> AVPlayerItem::picture(CGSize shownPixels) {
  if (const auto& frame = asset_->describedFrame()) return frame(position());
  const auto pixels = reader_ ? reader_->picture(shownPixels) : nullptr;
  // While the reader returns the same pixels, the same UIImage is kept in place of wrapping them
  // anew for each frame.
  if (pixels && !(lastPicture_ && lastPicture_->cgImage() == pixels)) lastPicture_ = make<UIImage>(pixels, 1);
  return lastPicture_;  // which also stays while a jump is under way
}

double AVPlayerItem::nextPictureTime(double after) const {
  if (reader_) return reader_->nextPictureTime(after);
  // Described frames can be asked for at any time, so they are simply due 60 times per second of
  // media time.
  return asset_->describedFrame() ? after + describedPictureTime : farAway;
}

double AVPlayerItem::readUntil() const { return reader_ ? reader_->readUntil() : farAway; }

}
