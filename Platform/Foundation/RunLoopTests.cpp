#include "Platform/Foundation/RunLoop.h"

#include <gmock/gmock.h>

#include <limits>
#include <string>
#include <thread>
#include <vector>

#include "Platform/Foundation/Testing.h"

namespace CorvinaKit {

using testing::ElementsAre;

namespace {

struct RunLoopTests : testing::Test {
  RunLoopTests() { resetFoundation(); }

  Block note(std::string name) {
    return [this, name] { log.push_back(name); };
  }

  RunLoop& loop = RunLoop::main();
  std::vector<std::string> log;
};

TEST_F(RunLoopTests, runsBlocksOnTheNextTurnInOrderOfDueTimeThenOfArrival) {
  loop.perform([&] {
    log.push_back("first");
    loop.perform(note("queued by first"));
  });
  loop.perform(note("second"));
  EXPECT_TRUE(log.empty());
  loop.turn();
  EXPECT_THAT(log, ElementsAre("first", "second"));
  loop.turn();
  EXPECT_THAT(log, ElementsAre("first", "second", "queued by first"));

  log.clear();
  loop.perform([&] { loop.perform(note("0.1 + 0.2"), 0.2); }, 0.1);
  loop.perform(note("late"), 0.4);
  loop.run(0.1);
  loop.perform(note("0.2 later"), 0.2);
  loop.perform(note("never"), std::numeric_limits<double>::infinity());
  loop.perform(note("at once"), std::numeric_limits<double>::quiet_NaN());
  loop.run(10);
  EXPECT_THAT(log, ElementsAre("at once", "0.1 + 0.2", "0.2 later", "late"));
  EXPECT_EQ(loop.now(), 10.1);
}

TEST_F(RunLoopTests, nestedRunGoesOnWithTheOuterTurn) {
  static std::vector<std::string>* turns = nullptr;
  loop.addTurnEndHandler([] {
    if (turns) turns->push_back("turn end");
  });
  turns = &log;
  loop.perform([&] {
    log.push_back("outer");
    loop.run(3.0);
    log.push_back("outer goes on at " + std::to_string(static_cast<int>(loop.now())));
  });
  loop.perform(note("rest"));
  loop.perform(note("timer"), 2.0);
  loop.turn();
  turns = nullptr;
  EXPECT_THAT(
      log, ElementsAre("outer", "rest", "turn end", "timer", "turn end", "turn end", "outer goes on at 3", "turn end"));
}

TEST_F(RunLoopTests, stopEndsAllRunsAfterTheirTurns) {
  loop.perform([&] {
    loop.perform([&] { loop.stop(); }, 1);
    loop.perform(note("same turn as the stop"), 1);
    loop.run(5);
    log.push_back("inner run over");
  });
  loop.perform(note("not reached"), 2);
  loop.run(std::numeric_limits<double>::infinity());
  EXPECT_THAT(log, ElementsAre("same turn as the stop", "inner run over"));
  EXPECT_EQ(loop.now(), 1);
}

TEST_F(RunLoopTests, takesWorkFromOtherThreads) {
  std::thread([&] {
    for (int i = 0; i < 1000; ++i) loop.perform([&] { log.push_back("x"); });
  }).join();
  loop.run(0);
  EXPECT_EQ(log.size(), 1000U);
}

TEST_F(RunLoopTests, reportsWorkThatNeverEnds) {
  std::function<void()> again = [&] { loop.perform(again); };
  again();
  EXPECT_DEATH(loop.run(1), "The run loop never comes to rest");
}

TEST_F(RunLoopTests, keepsDelaysAndDateWhenTheClockChanges) {
  struct LateClock : RunLoopClock {
    Time time = std::chrono::hours(1);
    Time now() const override { return time; }
    void wait(std::optional<Time> until) override { time = std::max(time, until.value_or(time)); }
    void wake() override {}
  };
  loop.setDate({1'700'000'000});
  loop.perform(note("due"), 2);
  loop.setClock(std::make_unique<LateClock>());
  EXPECT_EQ(Date::now(), Date{1'700'000'000});
  loop.run(1);
  EXPECT_THAT(log, ElementsAre());
  loop.run(1);
  EXPECT_THAT(log, ElementsAre("due"));
  EXPECT_EQ(Date::now(), Date{1'700'000'002});
}

TEST(DateTests, writesPatterns) {
  const Date date{1'700'000'000.28};  // 14 November 2023, 22:13:20
  const std::vector<std::pair<std::string, std::string>> cases{
      {"dd/MM HH:mm:ss.SS", "14/11 22:13:20.28"},
      {"EEE, d MMM y 'at' h:mm a", "Tue, 14 Nov 2023 at 10:13 PM"},
      {"EEEE MMMM M s SSSSSSSS", "Tuesday November 11 20 28000000"},
      {"'open", "open"},
  };
  for (const auto& [pattern, text] : cases) EXPECT_EQ(dateText(date, pattern), text);
  EXPECT_EQ(dateText({-0.5}, "y HH:mm:ss.S"), "1969 23:59:59.5");
  EXPECT_EQ(dateText({std::numeric_limits<double>::infinity()}, "y"), "9999");
  EXPECT_EQ(dateText({std::numeric_limits<double>::quiet_NaN()}, "y"), "1970");
  EXPECT_EQ(dateComponents(date).weekday, 3);
}

}

}
