/*
 * Measures the Combine subjects and the run loop under load: one subject sending to ten sinks, a
 * million delayed entries in the main loop, and 10,000 subscriptions made and dropped. Sinks live
 * as long as the cancellables stored in a vector, so clearing it ends them.
 */
#include <benchmark/benchmark.h>

#include <vector>

#include "Platform/Foundation/Combine/Published.h"
#include "Platform/Foundation/Combine/Subjects.h"
#include "Platform/Foundation/RunLoop.h"

using namespace CorvinaKit;

namespace {

void sendValuesToTenSubscribers(benchmark::State& state) {
  const auto subject = make<Combine::CurrentValueSubject<int>>(0);
  // One pass adds 10 times the sum of 0 to 99,999, which is 49,999,500,000 and too large for 32
  // bits.
  std::int64_t sum = 0;
  std::vector<Combine::AnyCancellable> subscriptions;
  for (int i = 0; i < 10; ++i) subject->sink([&](int value) { sum += value; }).store(subscriptions);
  for (auto _ : state) {
    for (int value = 0; value < 100'000; ++value) subject->send(value);
  }
  benchmark::DoNotOptimize(sum);
}
BENCHMARK(sendValuesToTenSubscribers)->Unit(benchmark::kMillisecond);

void runMillionEntries(benchmark::State& state) {
  auto& loop = RunLoop::main();
  int count = 0;
  for (auto _ : state) {
    // Delays cycle through 0 to 9 ms, so neighbouring entries fall due at different times, 100,000
    // for each delay. The run of 10 ms below reaches past the longest.
    for (int i = 0; i < 1'000'000; ++i) loop.perform([&] { ++count; }, i % 10 * 0.001);
    loop.run(0.01);
  }
  benchmark::DoNotOptimize(count);
}
BENCHMARK(runMillionEntries)->Unit(benchmark::kMillisecond);

void subscribeAndCancel(benchmark::State& state) {
  const auto subject = make<Combine::CurrentValueSubject<int>>(0);
  std::vector<Combine::AnyCancellable> subscriptions;
  for (auto _ : state) {
    for (int i = 0; i < 10'000; ++i)
      subject->map([](int value) { return value + 1; }).sink([](int) {}).store(subscriptions);
    subscriptions.clear();
  }
}
BENCHMARK(subscribeAndCancel)->Unit(benchmark::kMillisecond);

}
