#include "Platform/Foundation/DispatchQueue.h"

#include <condition_variable>
#include <cstdlib>
#include <deque>
#include <mutex>
#include <thread>
#include <utility>

#include "Platform/Foundation/RunLoop.h"

namespace CorvinaKit {

namespace {

class Worker {  // a thread that works until the process ends
 public:
  static Worker& shared() {
    static auto& worker = *new Worker;
    return worker;
  }
  void add(Block work) {
    std::lock_guard lock(mutex_);
    waiting_.push_back(std::move(work));
    changed_.notify_all();
  }
  void setWorking(bool isWorking) {
    std::unique_lock lock(mutex_);
    isResting_ = !isWorking;
    changed_.notify_all();
    if (isResting_) changed_.wait(lock, [&] { return !isBusy_; });
  }

 private:
  Worker() {
    std::thread([this] { run(); }).detach();
  }
  void run() {
    std::unique_lock lock(mutex_);
    for (bool isFirst = true;; isFirst = false) {
      changed_.wait(lock, [&] { return !waiting_.empty() && !isResting_; });
      isBusy_ = true;
      auto work = std::move(waiting_.front());
      waiting_.pop_front();
      lock.unlock();
      std::exchange(work, nullptr)();
      if (isFirst)
        std::atexit([] { shared().setWorking(false); });  // for an app that ends without leaving its run loop
      lock.lock();
      isBusy_ = false;
      changed_.notify_all();
    }
  }

  std::mutex mutex_;
  std::condition_variable changed_;
  std::deque<Block> waiting_;
  bool isBusy_ = false, isResting_ = false;
};

}

void DispatchWorkItem::init(Block block) { block_ = std::move(block); }

void DispatchWorkItem::perform() {
  if (const auto block = std::exchange(block_, nullptr)) block();
}

void DispatchWorkItem::cancel() {
  isCancelled_ = true;
  const auto freed = std::exchange(block_, nullptr);
}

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
  if (RunLoop::main().isTurnedByHand()) return async([work = std::move(work)] { work()(); });
  // The loop gets the work back, too: what it holds ends on the thread that made it.
  Worker::shared().add([kept = std::make_shared<std::function<Block()>>(std::move(work))]() mutable {
    auto result = (*kept)();
    RunLoop::main().perform([kept = std::move(kept), result = std::move(result)] { result(); });
  });
}

void DispatchQueue::setWorkingBeside(bool isWorking) { Worker::shared().setWorking(isWorking); }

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
