/*
 * Runs queued blocks in the order they fall due, by a clock that can be exchanged. Each round of
 * run takes a turn, which runs the due blocks and then the turn end handlers, and waits for the
 * next due time or its own end. Other threads may add blocks, so a mutex guards the queue, but it
 * is released while a block runs. The default clock moves only when the loop waits, so delays pass
 * without real waiting.
 */
#include "Platform/Foundation/RunLoop.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <thread>
#include <utility>

namespace CorvinaKit {

namespace {

using Time = RunLoopClock::Time;

// Set during static initialization, which normally runs on the main thread. setClock makes its
// caller the main thread instead.
std::atomic<std::thread::id> mainThread = std::this_thread::get_id();
constexpr Time never = Time::max() / 2;  // leaves room to add a delay
constexpr int maximumIdleTurns = 100'000;

// Jumps from one due time to the next.
class ManualClock : public RunLoopClock {
 public:
  Time now() const override { return now_; }
  void wait(std::optional<Time> until) override {
    // A wake since the last wait uses up this one without moving the time, so the loop looks at
    // what was just queued before it jumps ahead.
    if (!woken_.exchange(false) && until && *until > now()) now_ = *until;
  }
  void wake() override { woken_ = true; }
  bool isTurnedByHand() const override { return true; }

 private:
  std::atomic<Time> now_{Time{0}};
  std::atomic<bool> woken_{false};
};

double seconds(Time time) { return static_cast<double>(time.count()) / 1e9; }

Time later(Time time, TimeInterval delay) {
  // Written as a negation so that NaN also counts as no delay.
  if (!(delay > 0)) return time;
  const double nanoseconds = std::round(delay * 1e9);
  // Compared as doubles before the conversion, because a huge or infinite delay would not fit into
  // 64 bits. Such a delay becomes never.
  return nanoseconds < static_cast<double>((never - time).count()) ? time + Time(std::int64_t(nanoseconds)) : never;
}

}

RunLoop::RunLoop() : clock_(std::make_unique<ManualClock>()) {}

RunLoop& RunLoop::main() {
  static auto& loop = *new RunLoop;
  return loop;
}

TimeInterval RunLoop::now() const {
  std::lock_guard lock(mutex_);  // threads that decode and mix ask, too, while a test may exchange the clock
  return seconds(clock_->now());
}

void RunLoop::perform(Block block, TimeInterval delay) {
  if (!block) return;
  std::lock_guard lock(mutex_);
  const Time due = later(clock_->now(), delay);
  // A block that would never be due is not stored, so never can stand for an empty queue.
  if (due == never) return;
  // The multimap keeps entries with equal times in the order of their insertion, so blocks due
  // together run first come, first served.
  entries_.emplace(due, Entry{arrivals_++, std::move(block)});
  if (!isCurrent()) clock_->wake();
}

void RunLoop::turn() {
  std::unique_lock lock(mutex_);
  const Time time = clock_->now();
  // Blocks queued during this turn get this number or a higher one and wait for the next turn.
  // Otherwise a block that queues itself again without delay would keep the turn from ending.
  const auto arrivals = arrivals_;
  lock.unlock();
  while (Block block = takeDue(time, arrivals)) block();
  // Cleared after the blocks and before the handlers: the handlers of this turn serve what a block
  // requested, while a request from a handler brings another turn.
  requestedTurn_.reset();
  for (std::size_t i = 0; i < turnEndHandlers_.size(); ++i) turnEndHandlers_[i]();
}

// An entry leaves the list just before it runs, so that a nested run goes on with the rest of its turn.
Block RunLoop::takeDue(Time time, std::uint64_t arrivedBefore) {
  std::lock_guard lock(mutex_);
  const auto first = entries_.begin();
  // Looking at the first entry is enough. While the clock does not run back, a block queued during
  // the turn is due no earlier than the turn's time, so it sorts behind the older ones.
  if (first == entries_.end() || first->first > time || first->second.arrival >= arrivedBefore) return {};
  Block block = std::move(first->second.block);
  entries_.erase(first);
  return block;
}

RunLoop::Time RunLoop::nextDue() const {
  std::lock_guard lock(mutex_);
  const Time due = entries_.empty() ? never : entries_.begin()->first;
  return std::min(due, requestedTurn_.value_or(never));
}

void RunLoop::run(TimeInterval duration) {
  // Compared with the count at the start, so a stop ends the runs under way, nested ones included,
  // but has no effect on a later run.
  const auto stops = stops_;
  const Time end = later(clock_->now(), duration);
  Time lastTurn = clock_->now();
  for (int idleTurns = 0;;) {
    turn();
    if (stops != stops_) return;
    const Time now = clock_->now(), due = nextDue();
    // A block due exactly at the end still runs, so run(1) includes one queued with a delay of 1.
    // Even run(0) takes a turn.
    if (now >= end && due > end) return;
    // Counts turns during which the clock stood still. A block that queues itself again without
    // delay would otherwise hang the loop silently under the manual clock.
    idleTurns = now == lastTurn ? idleTurns + 1 : 0;
    if (idleTurns >= maximumIdleTurns) fatalError("The run loop never comes to rest");
    lastTurn = now;
    const Time next = std::min(due, end);
    // With nothing due and no end in sight there is no time limit to the wait.
    clock_->wait(next == never ? std::nullopt : std::optional(next));
  }
}

void RunLoop::stop() { ++stops_; }

void RunLoop::requestTurn() {
  // The first request counts. It makes nextDue report a due time, so a turn comes even without a
  // block.
  if (!requestedTurn_) requestedTurn_ = clock_->now();
}

void RunLoop::addTurnEndHandler(Block handler) { turnEndHandlers_.push_back(std::move(handler)); }

bool RunLoop::isCurrent() const { return std::this_thread::get_id() == mainThread; }
bool RunLoop::isTurnedByHand() const { return clock_->isTurnedByHand(); }

void RunLoop::setClock(std::unique_ptr<RunLoopClock> clock) {
  std::lock_guard lock(mutex_);
  mainThread = std::this_thread::get_id();
  // Moves due times over to the new clock so that what is left of each delay stays the same. With
  // the old clock at 3 and the new one at 10, a block due at 5 is now due at 12, still 2 away.
  const Time shift = clock->now() - clock_->now();
  std::multimap<Time, Entry> entries;
  for (auto& [due, entry] : entries_) entries.emplace_hint(entries.end(), due + shift, std::move(entry));
  entries_ = std::move(entries);
  if (requestedTurn_) *requestedTurn_ += shift;
  // Offsets the jump of the clock, so date gives the same answer before and after.
  dateAtZero_ -= seconds(shift);
  clock_ = std::move(clock);
}

void RunLoop::setDate(Date date) { dateAtZero_ = date.secondsSince1970 - now(); }

Date RunLoop::date() const { return {dateAtZero_ + now()}; }

void RunLoop::reset() {
  // Repeated because destroying dropped blocks may queue new ones.
  while (nextDue() != never) {
    // Declared before the lock and hence destroyed after its release. A destructor that calls
    // perform would otherwise wait for a mutex its own thread holds.
    std::multimap<Time, Entry> dropped;  // may hold the last owners of objects that queue something as they go
    std::lock_guard lock(mutex_);
    dropped.swap(entries_);
    requestedTurn_.reset();
  }
  std::lock_guard lock(mutex_);
  clock_ = std::make_unique<ManualClock>();
  dateAtZero_ = 0;
}

}
