/*
 * Checks in which order and on which thread blocks run, and when what they capture is freed. A
 * test queues work, turns the loop with run and then compares the log, a counter or the use count
 * of a token. Where background threads have to take part, it first sets PassingTime as the loop's
 * clock; otherwise performBeside does its work on the loop's own thread, as the first test shows.
 */
#include "Platform/Foundation/DispatchQueue.h"

#include <gmock/gmock.h>

#include <atomic>
#include <barrier>
#include <cmath>
#include <string>
#include <thread>
#include <vector>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Foundation/Task.h"
#include "Platform/Foundation/Testing.h"
#include "Platform/Foundation/Timer.h"

namespace CorvinaKit {

using testing::ElementsAre;

namespace {

struct DispatchQueueTests : testing::Test {
  DispatchQueueTests() { resetFoundation(); }
  Block note(std::string name) {
    return [this, name] { log.push_back(name); };
  }

  RunLoop& loop = RunLoop::main();
  DispatchQueue& queue = DispatchQueue::main();
  std::vector<std::string> log;
};

// Real time, but wait only yields: the loop keeps asking instead of sleeping, so wake has nothing
// to do.
struct PassingTime : RunLoopClock {
  Time now() const override { return std::chrono::steady_clock::now().time_since_epoch(); }
  void wait(std::optional<Time>) override { std::this_thread::yield(); }
  void wake() override {}
};

TEST_F(DispatchQueueTests, workBesideTheLoopComesBackAsATurn) {
  const auto here = std::this_thread::get_id();
  struct Input {
    ~Input() { end = std::this_thread::get_id(); }
    std::thread::id& end;
  };
  for (const bool isByHand : {true, false}) {
    if (!isByHand) loop.setClock(std::make_unique<PassingTime>());
    std::thread::id worked, returned, ended;
    queue.performBeside([&, input = std::make_shared<Input>(ended)] {
      worked = std::this_thread::get_id();
      return [&] { returned = std::this_thread::get_id(); };
    });
    // Nothing may come back before the loop turns, even if the work is done already.
    EXPECT_EQ(returned, std::thread::id());
    while (ended == std::thread::id()) loop.run(0);
    EXPECT_EQ(worked == here, isByHand);
    EXPECT_EQ(returned, here);
    EXPECT_EQ(ended, here);
  }
}

TEST_F(DispatchQueueTests, noWorkBesideTheLoopOutlastsIt) {
  loop.setClock(std::make_unique<PassingTime>());
  constexpr int all = 40;  // more than there are threads
  std::atomic<int> begun = 0, ended = 0;
  for (int i = 0; i < all; ++i)
    queue.performBeside([&]() -> Block {
      ++begun;
      std::this_thread::sleep_for(std::chrono::milliseconds(20));
      ++ended;
      return [] {};
    });
  while (begun == 0) std::this_thread::yield();
  // Returns once the work under way is done, so begun and ended agree. They still do 20 ms later,
  // as nothing new was begun.
  queue.setWorkingBeside(false);
  const int done = ended;
  EXPECT_EQ(begun, done);
  std::this_thread::sleep_for(std::chrono::milliseconds(20));
  EXPECT_EQ(begun, done);
  // The rest has to run before the test ends, as it uses the counters here by reference.
  queue.setWorkingBeside(true);
  while (ended < all) std::this_thread::yield();
}

TEST_F(DispatchQueueTests, theThreadThatSetsTheClockHasTheLoop) {
  std::thread([&] {
    loop.setClock(std::make_unique<PassingTime>());
    EXPECT_TRUE(loop.isCurrent());
  }).join();
  EXPECT_FALSE(loop.isCurrent());
  loop.setClock(std::make_unique<PassingTime>());
  EXPECT_TRUE(loop.isCurrent());
}

TEST_F(DispatchQueueTests, workBesideTheLoopUsesTheMachine) {
  if (std::thread::hardware_concurrency() < 3) GTEST_SKIP() << "there is one thread for it";
  loop.setClock(std::make_unique<PassingTime>());
  std::barrier both(2);  // one alone would wait for ever
  int done = 0;
  for (int i = 0; i < 2; ++i)
    queue.performBeside([&] {
      both.arrive_and_wait();
      return [&] { ++done; };
    });
  while (done < 2) loop.run(0);
}

TEST_F(DispatchQueueTests, aCancelledItemNeverRunsAndFreesItsBlock) {
  const auto token = std::make_shared<int>();
  const auto cancelled = make<DispatchWorkItem>([token] { FAIL(); });
  queue.asyncAfter(1, cancelled);
  cancelled->cancel();
  // The item is still queued for its time, but its block is gone already.
  EXPECT_EQ(token.use_count(), 1);
  const auto inside = std::make_shared<Ref<DispatchWorkItem>>();
  *inside = make<DispatchWorkItem>([this, token, weak = Weak<Ref<DispatchWorkItem>>(inside)] {
    (*weak.lock())->cancel();
    log.push_back("runs on with " + std::to_string(token.use_count()));
  });
  queue.asyncAfter(2, *inside);
  loop.run(3);
  // One count is the test's own, the other that of the running block, which the cancel from inside
  // left alone.
  EXPECT_THAT(log, ElementsAre("runs on with 2"));
  EXPECT_EQ(token.use_count(), 1);
}

TEST_F(DispatchQueueTests, aGroupNotifiesOnALaterTurnOnceAllHaveLeft) {
  const auto group = make<DispatchGroup>();
  group->notify(note("empty"));
  group->enter();
  group->enter();
  group->notify(note("both left"));
  group->leave();
  loop.run(0);
  EXPECT_THAT(log, ElementsAre("empty"));
  group->leave();
  // The last leave only queues the block; the next turn runs it.
  EXPECT_THAT(log, ElementsAre("empty"));
  loop.run(0);
  EXPECT_THAT(log, ElementsAre("empty", "both left"));
  EXPECT_DEATH(group->leave(), "left more often than entered");
}

TEST_F(DispatchQueueTests, aDroppedTimerStillFiresADroppedTaskDoesNot) {
  Timer::scheduled(1, false, note("timer"));
  const auto dropped = Task::repeat([this] {
    log.push_back("task");
    return 1.0;
  });
  {
    // This one goes before the loop turns, so not even its first step runs. The task above is held
    // to the end of the test despite its name.
    const auto soonDropped = Task::repeat([] { return ADD_FAILURE(), 1.0; });
  }
  loop.run(2.5);
  // The task steps at 0, 1 and 2; at 1 the timer comes before it.
  EXPECT_THAT(log, ElementsAre("task", "timer", "task", "task"));
}

TEST_F(DispatchQueueTests, aTaskMayEndInsideItsStep) {
  int steps = 0;
  const auto token = std::make_shared<int>();
  Ref<Task> task;
  task = Task::repeat([&, token] {
    // Lets go of the only handle while the step runs. If that didn't end the task, 10 seconds
    // would bring about 100 steps.
    if (++steps == 3) task = nullptr;
    return 0.1;
  });
  loop.run(10);
  EXPECT_EQ(steps, 3);
  task = Task::repeat([&, token] {
    task->cancel();
    return ++steps * 0.1;
  });
  loop.run(10);
  EXPECT_EQ(steps, 4);
  // The cancelled task is still held by the variable, so its block went with the cancel.
  EXPECT_EQ(token.use_count(), 1);
}

TEST_F(DispatchQueueTests, aLateTimerFiresOnceAndKeepsItsBeat) {
  std::vector<double> times;
  Ref<Timer> timer = Timer::scheduled(0.1, true, [&] {
    times.push_back(loop.now());
    if (times.size() == 2) loop.run(0.35);  // holds the timer up
    if (times.size() == 4) timer->invalidate();
  });
  const double start = loop.now();
  loop.run(5);
  for (double& time : times) time = std::round((time - start) * 1000) / 1000;
  // The second firing, at 0.2, lasts until 0.55. The beats at 0.3, 0.4 and 0.5 are left out, and
  // the next comes at 0.6, not at 0.65.
  EXPECT_THAT(times, ElementsAre(0.1, 0.2, 0.6, 0.7));
}

}

}
