/*
 * Pins down when a promise calls its handlers and with what: on a later turn of the main run loop,
 * once, with the first answer, even if the handler came after it. The fixture's handlers append
 * numbers to one list, which shows who was called, in which order and with which result.
 */
#include "AppFamily/KestrelEngine/Promise.h"

#include <gmock/gmock.h>

#include <thread>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Foundation/Testing.h"

namespace CorvinaKit::KestrelEngine {
namespace {

using testing::ElementsAre;

struct PromiseTest : testing::Test {
  PromiseTest() { resetFoundation(); }
  std::function<void(const Result<int>&)> note(int name) {
    // Success adds the value to the name and failure negates the name: note(10) leaves 11 for the
    // value 1 and -10 for an error.
    return [this, name](const Result<int>& result) { answers.push_back(result ? name + result.value() : -name); };
  }
  std::vector<int> answers;
};

TEST_F(PromiseTest, callsEachHandlerOnceOnALaterTurn) {
  const auto promise = make<Promise<int>>();
  promise->then(note(10));
  promise->resolve(1);
  promise->resolve(2);
  promise->reject(make<Error>());
  promise->then(note(20));
  EXPECT_TRUE(answers.empty());
  RunLoop::main().run(0);
  EXPECT_THAT(answers, ElementsAre(11, 21));
}

TEST_F(PromiseTest, takesTheAnswerOfAnotherThreadAsATurn) {
  const auto promise = make<Promise<int>>();
  promise->then(note(10));
  std::thread([&] { promise->resolve(1); }).join();
  // The other thread answered first, but its answer waits for a turn of the main run loop. This
  // one settles the promise at once, hence 12 and not 11.
  promise->resolve(2);
  RunLoop::main().run(0);
  EXPECT_THAT(answers, ElementsAre(12));
}

TEST_F(PromiseTest, handsOverFailures) {
  const auto promise = make<Promise<int>>();
  promise->reject(make<Error>());
  promise->then(note(10));
  RunLoop::main().run(0);
  // A null promise still answers, with a failure.
  answerOf(Ref<Promise<int>>())->then(note(20));
  RunLoop::main().run(0);
  EXPECT_THAT(answers, ElementsAre(-10, -20));
  const auto unexplained = make<Promise<int>>();
  // Rejecting without an error must still hand the handler one.
  unexplained->reject(nullptr);
  unexplained->then([](const Result<int>& answer) { EXPECT_TRUE(answer.error()); });
  RunLoop::main().run(0);
}

TEST_F(PromiseTest, freesItsHandlersWhenItIsNeverSettled) {
  const auto capture = std::make_shared<int>();
  make<Promise<int>>()->then([capture](const Result<int>&) {});
  RunLoop::main().run(0);
  // The local variable is the last owner: the handler and its copy went with the promise.
  EXPECT_EQ(capture.use_count(), 1);
}

}
}
