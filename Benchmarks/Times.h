// What benchmarks tell of many single times: the usual one, and those that somebody notices.
#pragma once

#include <benchmark/benchmark.h>
#include <time.h>

#include <algorithm>
#include <chrono>
#include <optional>
#include <semaphore>
#include <string>
#include <vector>

#include "Platform/Foundation/RunLoop.h"

namespace CorvinaKit {

// For turns as an app has them: other threads are busy meanwhile, and only what runs the loop waits.
class PassingTime : public RunLoopClock {
 public:
  Time now() const override { return std::chrono::steady_clock::now() - start_; }
  void wait(std::optional<Time> until) override {
    woken_.try_acquire_for(until ? *until - now() : std::chrono::seconds(1));
  }
  void wake() override { woken_.release(); }

 private:
  std::counting_semaphore<> woken_{0};
  const std::chrono::steady_clock::time_point start_ = std::chrono::steady_clock::now();
};

inline double processorTime() {  // of this thread, in ms: what counts on a busy machine
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

inline void reportTimes(benchmark::State& state, const std::string& name, std::vector<double> times) {
  if (times.empty()) return state.SkipWithError("Nothing was measured");
  std::ranges::sort(times);
  state.counters[name + "median_ms"] = times[times.size() / 2];
  state.counters[name + "p99_ms"] = times[times.size() * 99 / 100];
  state.counters[name + "max_ms"] = times.back();
}

}
