/*
 * Runs blocks on the main run loop, now or after a delay, and heavier work on a few background
 * threads. performBeside hands its work to the workers, who run it without holding the lock and
 * send the block it returns back to the loop. Pausing the workers waits for work under way, while
 * work not yet begun stays in line. Groups collect blocks and queue them on the loop once everyone
 * has left.
 */
#include "Platform/Foundation/DispatchQueue.h"

#include <algorithm>
#include <condition_variable>
#include <cstdlib>
#include <deque>
#include <mutex>
#include <thread>
#include <utility>

#include "Platform/Foundation/RunLoop.h"

namespace CorvinaKit {

namespace {

class Workers {  // threads that work until the process ends
 public:
  static Workers& shared() {
    static auto& workers = *new Workers;
    return workers;
  }
  void add(Block work) {
    std::lock_guard lock(mutex_);
    waiting_.push_back(std::move(work));
    // Workers and setWorking wait on the same condition, so waking just one could wake the wrong
    // one.
    changed_.notify_all();
  }
  void setWorking(bool isWorking) {
    std::unique_lock lock(mutex_);
    isResting_ = !isWorking;
    changed_.notify_all();
    // Work must not pause the workers itself: it counts as busy until it returns, so this would
    // wait for ever.
    if (isResting_) changed_.wait(lock, [&] { return busy_ == 0; });
  }

 private:
  Workers() {  // one processor is for the interface, and each may hold a large picture
    constexpr unsigned most = 8;
    // Counting starts at 1: 4 processors give 3 threads, 16 give 7, and 1 or an unknown number
    // still gives one.
    for (unsigned i = 1; i < std::clamp(std::thread::hardware_concurrency(), 2u, most); ++i)
      std::thread([this] { run(); }).detach();
  }
  void run() {
    std::unique_lock lock(mutex_);
    for (;;) {
      changed_.wait(lock, [&] { return !waiting_.empty() && !isResting_; });
      ++busy_;
      auto work = std::move(waiting_.front());
      waiting_.pop_front();
      lock.unlock();
      // The temporary ends with this statement, so what the work holds is freed without the lock
      // and while busy_ still counts it.
      std::exchange(work, nullptr)();
      // When the process ends, libraries free what this work uses. This handler runs before theirs, and waits for its
      // end.
      [[maybe_unused]] static const int handler = std::atexit([] { shared().setWorking(false); });
      lock.lock();
      --busy_;
      changed_.notify_all();
    }
  }

  std::mutex mutex_;
  std::condition_variable changed_;
  std::deque<Block> waiting_;
  int busy_ = 0;
  bool isResting_ = false;
};

}

void DispatchWorkItem::init(Block block) { block_ = std::move(block); }

void DispatchWorkItem::perform() {
  // Taken out first, so that it runs at most once and a cancel from inside can't destroy it while
  // it runs.
  if (const auto block = std::exchange(block_, nullptr)) block();
}

void DispatchWorkItem::cancel() { const auto freed = std::exchange(block_, nullptr); }

DispatchQueue& DispatchQueue::main() {
  static DispatchQueue queue;
  return queue;
}

bool DispatchQueue::isCurrent() const { return RunLoop::main().isCurrent(); }

void DispatchQueue::async(Block block) { RunLoop::main().perform(std::move(block)); }

void DispatchQueue::asyncAfter(TimeInterval delay, Block block) { RunLoop::main().perform(std::move(block), delay); }

void DispatchQueue::asyncAfter(TimeInterval delay, const Ref<DispatchWorkItem>& item) {
  asyncAfter(delay, [item] { item->perform(); });
}

void DispatchQueue::performBeside(std::function<Block()> work) {
  // With a loop turned by hand, both halves run in one turn of it and no other thread takes part.
  if (RunLoop::main().isTurnedByHand()) return async([work = std::move(work)] { work()(); });
  // The loop gets the work back, too: what it holds ends on the thread that made it.
  Workers::shared().add([kept = std::make_shared<std::function<Block()>>(std::move(work))]() mutable {
    auto result = (*kept)();
    RunLoop::main().perform([kept = std::move(kept), result = std::move(result)] { result(); });
  });
}

void DispatchQueue::setWorkingBeside(bool isWorking) { Workers::shared().setWorking(isWorking); }

void DispatchGroup::enter() { ++entered_; }

void DispatchGroup::leave() {
  if (entered_ == 0) fatalError("A dispatch group was left more often than entered");
  if (--entered_ > 0) return;
  for (auto& block : std::exchange(waiting_, {})) DispatchQueue::main().async(std::move(block));
}

void DispatchGroup::notify(Block block) {
  if (entered_ > 0) {
    waiting_.push_back(std::move(block));
  } else {
    DispatchQueue::main().async(std::move(block));
  }
}

}
