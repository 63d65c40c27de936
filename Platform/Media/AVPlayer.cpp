/*
 * Plays one item at a time and tells observers how far it has come. Changes of rate, item or
 * position meet in rateDidChange() or waitForNextEvent(), which set a single timer for the
 * earliest thing to happen: an observer's time, the next picture, or the end of the item or of
 * what has been read. When it fires, handleEvents() tells whoever is due, ends or stalls the item,
 * and sets the timer again. Observers are held weakly and live as long as the cancellable handed
 * out for them.
 */
#include "Platform/Media/AVPlayer.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Foundation/Timer.h"
#include "Platform/Media/AVPlayerItem.h"
#include "Platform/Media/AVURLAsset.h"

namespace CorvinaKit {

namespace {

// Shared by all players, so each may only count itself once; isAudible_ remembers whether it has.
int audiblePlayers = 0;

constexpr double never = std::numeric_limits<double>::infinity();
constexpr double tolerance = 1e-6;  // between a position and the time at which the run loop reaches it

// Drops the observers that are gone and returns strong references to the rest. Callers loop over
// this copy, so an action may add or cancel observers without disturbing the loop.
template <class Observer>
std::vector<std::shared_ptr<Observer>> living(std::vector<std::weak_ptr<Observer>>& observers) {
  std::vector<std::shared_ptr<Observer>> living;
  std::erase_if(observers, [&](const auto& observer) {
    if (auto alive = observer.lock()) living.push_back(std::move(alive));
    return observer.expired();
  });
  return living;
}

}

struct AVPlayer::PeriodicObserver {
  double interval = 0;
  std::function<void(CMTime)> action{};
  double due = never;  // on the run loop's clock, while the player runs
};

struct AVPlayer::BoundaryObserver {
  std::vector<CMTime> times{};
  std::function<void()> action{};
};

void AVPlayer::init() {
  rate_ = make<Combine::CurrentValueSubject<float>>(0);
  hasPicture_ = make<Combine::CurrentValueSubject<bool>>(false);
  // The subject sends its present value on subscription; dropping it keeps rateDidChange() for
  // real changes.
  rateSubscription_ = rate_->dropFirst().sink(weakly(this, &AVPlayer::rateDidChange));
}

void AVPlayer::init(URL url) {
  init();
  replaceCurrentItem(make<AVPlayerItem>(make<AVURLAsset>(std::move(url))));
}

AVPlayer::~AVPlayer() {
  audiblePlayers -= isAudible_;
  if (nextEvent_) nextEvent_->invalidate();
  if (item_) item_->detach();
}

void AVPlayer::play() { rate_->send(item_ ? 1 : 0); }

void AVPlayer::pause() {
  if (rate_->value() != 0) rate_->send(0);
}

void AVPlayer::seek(CMTime to) {
  if (item_) item_->seek(to);
}

void AVPlayer::replaceCurrentItem(Ref<AVPlayerItem> with) {
  if (with == item_) return;
  if (item_) item_->detach();
  item_ = std::move(with);
  if (item_) {
    item_->attach(strong(this));
    item_->setHeard(!isMuted_);
    // Starts just past the present position, so a boundary that lies exactly there doesn't count
    // as reached.
    passed_ = item_->position() + tolerance;
  }
  waitForNextEvent();
  if (hasPicture_->value()) hasPicture_->send(false);
  // The rate survives a change from one item to another, so the new item starts by itself once it
  // is ready. Only without an item does the player pause.
  if (!item_) pause();
}

void AVPlayer::itemDidChange() {
  if (item_->status()->value() != 1) return;
  rateDidChange();
  if (!hasPicture_->value() && item_->hasPictures()) hasPicture_->send(true);
  tellPictureObservers();
}

bool AVPlayer::isRunning() const { return item_ && item_->canRun() && rate_->value() > 0; }

void AVPlayer::rateDidChange() {
  if (item_) item_->run(isRunning() ? rate_->value() : 0);
  waitForNextEvent();
  updateAudibility();
}

void AVPlayer::setMuted(bool isMuted) {
  isMuted_ = isMuted;
  if (item_) item_->setHeard(!isMuted);
  updateAudibility();
}

void AVPlayer::updateAudibility() {
  // Goes by the rate that was asked for, not by isRunning(), so a player that waits for data still
  // counts as audible.
  const bool isAudible = rate_->value() > 0 && !isMuted_;
  if (isAudible == std::exchange(isAudible_, isAudible)) return;
  audiblePlayers += isAudible ? 1 : -1;
  if (!isAudible) return;
  DispatchQueue::main().async(weakly(this, [](AVPlayer& self) {
    // Checked again because the player may have been paused or muted before the main queue came to
    // this.
    if (self.isAudible_) NotificationCenter::defaultCenter().post(AVPlayerDidBecomeAudibleNotification, strong(&self));
  }));
}

// This player's own share, 0 or 1, is taken out of the count.
bool AVPlayer::isAnotherHeard() const { return audiblePlayers > isAudible_; }

std::optional<std::string> AVPlayer::error() const { return item_ ? item_->error() : std::nullopt; }

void AVPlayer::didSeek() {
  passed_ = item_->position() + tolerance;
  rateDidChange();
  tellPictureObservers();  // in the frame that is painted next
  // Several seeks in one turn of the main queue lead to one message, which tells the latest
  // position.
  if (std::exchange(isSeekUntold_, true)) return;
  DispatchQueue::main().async(weakly(this, [](AVPlayer& self) {
    self.isSeekUntold_ = false;
    // No due time is later than never, so this tells every periodic observer, even those with no
    // date yet.
    self.tellPeriodicObservers(never);
    self.tellPictureObservers();
  }));
}

void AVPlayer::waitForNextEvent() {
  if (nextEvent_) std::exchange(nextEvent_, nullptr)->invalidate();
  const double now = RunLoop::main().now(), rate = rate_->value();
  double next = never;
  for (const auto& observer : living(periodicObservers_)) {
    if (!isRunning()) {
      observer->due = never;
    } else if (observer->due == never) {
      // Intervals are in media time: 1 second at rate 2 is due after 0.5. The lower limit of 1/60
      // keeps an interval of 0 from firing without pause.
      observer->due = now + std::max(observer->interval / rate, 1.0 / 60);
    }
    next = std::min(next, observer->due - now);
  }
  if (!isRunning()) return;
  const double position = item_->position();
  // Turns a media time into a delay: from position 3, an event at 5 is 1 second away at rate 2. An
  // event already behind gives 0. The rate is above 0 here, as isRunning() requires it.
  const auto consider = [&](double event) { next = std::min(next, std::max(event - position, 0.0) / rate); };
  consider(item_->end());
  consider(item_->readUntil());
  nextPicture_ = living(pictureObservers_).empty() ? never : item_->nextPictureTime(passed_);
  consider(nextPicture_);
  for (const auto& observer : living(boundaryObservers_)) {
    for (const auto& time : observer->times) {
      if (time.seconds() > passed_) consider(time.seconds());
    }
  }
  nextEvent_ = Timer::scheduled(next, false, weakly(this, &AVPlayer::handleEvents));
}

void AVPlayer::tellPeriodicObservers(double dueBy) {
  if (!item_) return;
  const auto time = item_->currentTime();
  for (const auto& observer : living(periodicObservers_)) {
    if (dueBy < observer->due) continue;
    // Cleared before the action runs, so that waitForNextEvent() gives the observer a new date,
    // even if the action itself calls it.
    observer->due = never;
    observer->action(time);
  }
}

void AVPlayer::tellPictureObservers() {
  for (const auto& observer : living(pictureObservers_)) (*observer)();
}

void AVPlayer::handleEvents() {
  // The local reference keeps the item alive and allows the comparison further down, as observers
  // may replace it.
  const auto item = item_;
  const double before = passed_;
  passed_ = item->position() + tolerance;
  const double reached = passed_;
  if (reached >= nextPicture_) tellPictureObservers();
  tellPeriodicObservers(RunLoop::main().now() + tolerance);
  for (const auto& observer : living(boundaryObservers_)) {
    // The range excludes its start and includes its end, so a boundary is reported once as
    // playback passes it, even when the timer comes late. For a step from 4 to 6, a boundary at 5
    // counts.
    const bool isReached = std::ranges::any_of(
        observer->times, [&](CMTime time) { return time.seconds() > before && time.seconds() <= reached; });
    if (isReached) observer->action();
  }
  // An observer may have paused, moved or replaced the item.
  if (item == item_ && isRunning()) {
    if (item->position() + tolerance >= item->end()) {
      endItem();
    } else if (item->isLate()) {
      item->stall();
      rateDidChange();
    }
  }
  waitForNextEvent();
}

void AVPlayer::endItem() {
  const auto item = item_;
  // Asked before the rate changes, because subscribers to the rate run in between and may act on
  // the player.
  const bool isCutOff = item->isCutOff();
  rate_->send(0);
  if (isCutOff) item->fail();
  NotificationCenter::defaultCenter().post(
      isCutOff ? AVPlayerItemFailedToPlayToEndTimeNotification : AVPlayerItemDidPlayToEndTimeNotification, item);
}

Combine::AnyCancellable AVPlayer::addPeriodicTimeObserver(CMTime forInterval, std::function<void(CMTime)> observer) {
  const double interval = forInterval.seconds();
  // An interval that isn't a number becomes never: such an observer hears of seeks but not of
  // passing time.
  const auto added = std::make_shared<PeriodicObserver>(
      PeriodicObserver{std::isnan(interval) ? never : std::max(interval, 0.0), std::move(observer)});
  periodicObservers_.push_back(added);
  waitForNextEvent();
  // The empty closure exists only for its capture, which is the lasting strong reference; when the
  // cancellable goes, so does the observer.
  return Combine::AnyCancellable([added] {});
}

Combine::AnyCancellable AVPlayer::addBoundaryTimeObserver(std::vector<CMTime> forTimes,
                                                          std::function<void()> observer) {
  const auto added = std::make_shared<BoundaryObserver>(std::move(forTimes), std::move(observer));
  boundaryObservers_.push_back(added);
  waitForNextEvent();
  return Combine::AnyCancellable([added] {});
}

Combine::AnyCancellable AVPlayer::addPictureObserver(Block observer) {
  const auto added = std::make_shared<Block>(std::move(observer));
  pictureObservers_.push_back(added);
  waitForNextEvent();
  return Combine::AnyCancellable([added] {});
}

}
