/*
 * Runs three streams through emitLifecycle, ends each in a different way and compares the captured
 * log lines, with their random identifiers cut out.
 */
#include "AppFamily/CorvinaFoundation/EmitLifecycle.h"

#include <gmock/gmock.h>

#include <functional>
#include <string>
#include <vector>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/Testing.h"
#include "Platform/Foundation/Combine/Subjects.h"
#include "Platform/Foundation/Error.h"
#include "Platform/Foundation/RunLoop.h"

namespace CorvinaKit::CorvinaFoundation {
namespace {

TEST(EmitLifecycle, tellsHowLongEachSubscriptionTakesAndHowItEnds) {
  resetFamily();
  const LogCapture log;
  // The third ending does nothing. Its subscription goes out of scope at the end of the loop's
  // pass, and that is what makes the trace note a cancellation.
  const std::function<void(Combine::PassthroughSubject<int>&)> endings[] = {
      [](auto& source) { source.finish(); }, [](auto& source) { source.finish(make<Error>("lost")); }, [](auto&) {}};
  for (const auto& end : endings) {
    const auto source = make<Combine::PassthroughSubject<int>>();
    int received = 0;
    const auto subscription =
        emitLifecycle<int>(*source, Loggers::artwork(), "Cover").sink([&](int value) { received = value; });
    // Time passes between subscribing and sending, so the start shows 0.000 s and both later notes
    // show 0.250 s.
    RunLoop::main().run(0.25);
    source->send(7);
    EXPECT_EQ(received, 7);
    end(*source);
  }

  std::vector<std::string> events;
  for (const auto& line : log.lines()) {
    EXPECT_TRUE(line.message.starts_with("Cover "));
    // Another UUID's text gives the length to skip, and the 1 is for the space after it.
    events.push_back(line.message.substr(std::string("Cover ").size() + UUID().uuidString().size() + 1));
  }
  using testing::ElementsAre;
  EXPECT_THAT(events, ElementsAre("started after 0.000 s", "delivered after 0.250 s", "finished after 0.250 s",
                                  "started after 0.000 s", "delivered after 0.250 s", "failed after 0.250 s",
                                  "started after 0.000 s", "delivered after 0.250 s", "cancelled after 0.250 s"));
}

}
}
