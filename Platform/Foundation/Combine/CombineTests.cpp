/*
 * Checks the subjects, operators and published properties, above all what happens when a handler
 * sends, cancels or destroys something in the middle of a round. Handlers note what reaches them
 * in vectors, and the expected order is compared afterwards. Subscriptions are held in local
 * variables, because letting go of the last copy ends them. Delayed values arrive only when a test
 * runs the main loop.
 */
#include <gmock/gmock.h>

#include <optional>
#include <string>
#include <vector>

#include "Platform/Foundation/Combine/Published.h"
#include "Platform/Foundation/Combine/Subjects.h"
#include "Platform/Foundation/Error.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Foundation/Testing.h"

namespace CorvinaKit {

using testing::ElementsAre;
using testing::Pair;

namespace Combine {
namespace {

struct CombineTests : testing::Test {
  CombineTests() { resetFoundation(); }
  // The handler writes to the fixture's own vector, so several subscriptions can share one record.
  auto collect() {
    return [this](int value) { seen.push_back(value); };
  }
  std::vector<int> seen;
};

// Each subscriber first gets the current 0. During the round for 1 the second handler sends 2,
// which reaches all three at once. The outer round then doesn't give the outdated 1 to the third,
// so it has seen 0 and 2.
TEST_F(CombineTests, aValueSentByAHandlerIsTheLastThatAnyoneSees) {
  const auto subject = make<CurrentValueSubject<int>>(0);
  std::vector<int> first, last;
  const auto a = subject->sink([&](int value) { first.push_back(value); });
  const auto b = subject->sink([&](const int& value) {
    if (value == 1) subject->send(2);
    EXPECT_NE(value, 3);
  });
  const auto c = subject->sink([&](int value) { last.push_back(value); });
  subject->send(1);
  EXPECT_THAT(first, ElementsAre(0, 1, 2));
  EXPECT_THAT(last, ElementsAre(0, 2));
  EXPECT_EQ(subject->value(), 2);

  const auto events = make<PassthroughSubject<int>>();
  const auto d = events->sink([&](int value) {
    if (value == 1) events->send(2);
  });
  const auto e = events->sink(collect());
  events->send(1);
  // A subject without a current value has nothing outdated to skip: the nested 2 arrives first,
  // and then the outer round still delivers 1.
  EXPECT_THAT(seen, ElementsAre(2, 1));
}

TEST_F(CombineTests, aHandlerMayEndOrReplaceItsOwnSubscription) {
  auto subject = make<CurrentValueSubject<std::string>>("start");
  // Its use count tells whether the handler is alive: 2 while the handler runs, though its
  // subscription was replaced and the subject released, and 1 afterwards.
  const auto token = std::make_shared<int>();
  int calls = 0;
  AnyCancellable subscription;
  subscription = subject->sink([&, token](const std::string& value) {
    if (++calls == 1) return;
    subscription = subject->sink([&](const std::string&) { ++calls; });
    subject->send("a text that is too long to be kept inside of the string");
    subject = nullptr;
    // The reference must still hold the old text, although a new value was sent and the subject
    // let go.
    EXPECT_EQ(value, "next");
    EXPECT_EQ(token.use_count(), 2);
  });
  subject->send("next");
  // One call for "start", one for "next", one when the new subscription gets the current value,
  // and one for the long text. The replaced handler isn't called again.
  EXPECT_EQ(calls, 4);
  EXPECT_EQ(token.use_count(), 1);
  subscription.cancel();
  // A second cancel has no effect.
  subscription.cancel();
  EXPECT_FALSE(subscription);
}

TEST_F(CombineTests, subscriptionsMayComeAndGoDuringARound) {
  const auto events = make<PassthroughSubject<int>>();
  std::vector<AnyCancellable> subscriptions;
  events
      ->sink([&](int) {
        // Index 2 is the handler that would fail. It is cancelled before its turn in the same
        // round, and the 100 subscribers added here don't get the value being sent.
        subscriptions[2].cancel();
        for (int i = 0; i < 100; ++i) events->sink(collect()).store(subscriptions);
      })
      .store(subscriptions);
  events->sink(collect()).store(subscriptions);
  events->sink([](int) { FAIL() << "cancelled before its turn"; }).store(subscriptions);
  events->send(1);
  EXPECT_THAT(seen, ElementsAre(1));
  subscriptions.erase(subscriptions.begin());
  events->send(2);
  // The erased first handler adds no more. The old collector and the 100 new ones each get the 2,
  // which makes 101 values after the first.
  EXPECT_EQ(seen.size(), 102U);
  subscriptions.clear();
  events->send(3);
  EXPECT_EQ(seen.size(), 102U);
}

TEST_F(CombineTests, operatorsChangeValuesAndPassTheFailureOn) {
  struct Machine {
    int state = 0;
    int currentState() const { return state; }
  };
  const auto machines = make<CurrentValueSubject<Machine>>(Machine{1});
  const auto others = make<PassthroughSubject<int>>();
  Ref<Error> failure;
  // The initial state 1 is dropped as the first value, and the 1 sent next is a duplicate. Then 2
  // gives 20, its repetition is removed, and 3 gives 30. The 7 is merged in after the
  // multiplication and stays 7.
  const auto subscription = machines->map(&Machine::currentState)
                                .removeDuplicates()
                                .dropFirst()
                                .map([](int state) { return state * 10; })
                                .merge(*others)
                                .sink([&](const Completion& end) { failure = end.failure; }, collect());
  for (const int state : {1, 2, 2, 3}) machines->send({state});
  others->send(7);
  EXPECT_THAT(seen, ElementsAre(20, 30, 7));
  // The end of one merged source brings no failure, and that of the other still gets through
  // afterwards.
  others->finish();
  EXPECT_EQ(failure, nullptr);
  const auto error = make<Error>("lost");
  machines->finish(error);
  EXPECT_EQ(failure, error);

  int completions = 0;
  // A subject that has ended gives a late subscriber the completion without its last value.
  const auto late = machines->sink([&](const Completion&) { ++completions; }, [](const Machine&) { FAIL(); });
  const auto none = AnyPublisher<int>::fail(error).sink([&](const Completion&) { ++completions; }, collect());
  const auto one = AnyPublisher<int>::just(5).sink([&](const Completion&) { ++completions; }, collect());
  // One completion each from the ended subject, the failed publisher and the single value, which
  // delivers its 5 as well.
  EXPECT_EQ(completions, 3);
  EXPECT_EQ(seen.back(), 5);
}

TEST_F(CombineTests, combineLatestStartsWithOnePair) {
  const auto number = make<CurrentValueSubject<int>>(1);
  const auto text = make<CurrentValueSubject<std::string>>("a");
  std::vector<std::pair<int, std::string>> pairs;
  const auto subscription = number->combineLatest(*text).sink([&](const auto& pair) { pairs.push_back(pair); });
  number->send(2);
  text->send("b");
  // Subscribing gives a single pair of both current values. After that, a change on either side is
  // paired with the latest value of the other.
  EXPECT_THAT(pairs, ElementsAre(Pair(1, "a"), Pair(2, "a"), Pair(2, "b")));
}

TEST_F(CombineTests, laterValuesKeepTheirOrderAndEndWithTheSubscription) {
  auto& loop = RunLoop::main();
  const auto events = make<PassthroughSubject<int>>();
  auto onMain = events->receiveOnMain().sink(collect());
  events->send(1);
  events->send(2);
  EXPECT_THAT(seen, ElementsAre());
  loop.run(0);
  EXPECT_THAT(seen, ElementsAre(1, 2));
  events->send(3);
  // The 3 is already queued here, but cancelling keeps it from being delivered.
  onMain.cancel();
  loop.run(1);
  EXPECT_THAT(seen, ElementsAre(1, 2));

  seen.clear();
  std::vector<double> times;
  const double start = loop.now();
  auto quiet = events->debounce(0.01).sink([&](int value) {
    seen.push_back(value);
    times.push_back(loop.now() - start);
  });
  events->send(4);
  loop.run(0.005);
  // Sent after 0.005 seconds, this restarts the wait of 0.01: the 4 is dropped, and the 5 arrives
  // at 0.015.
  events->send(5);
  loop.run(1);
  EXPECT_THAT(seen, ElementsAre(5));
  EXPECT_THAT(times, ElementsAre(testing::DoubleNear(0.015, 1e-9)));
  events->send(6);
  quiet.cancel();
  loop.run(1);
  EXPECT_THAT(seen, ElementsAre(5));
}

struct Player : Object, ObservableObject {
  Published<int> volume{this, 1};
};

TEST_F(CombineTests, publishedAnnouncesThenSendsThenChanges) {
  const auto player = make<Player>();
  std::vector<std::string> log;
  const auto note = [&](const std::string& what) { log.push_back(what + " " + std::to_string(player->volume.get())); };
  const auto a = player->objectWillChange().sink([&] { note("will change"); });
  std::optional<AnyCancellable> late;
  const auto b = player->volume.publisher().sink([&](int value) {
    note("value " + std::to_string(value));
    if (value == 2) late = player->volume.publisher().sink(collect());
    if (value == 3) player->volume.set(4);
  });
  player->volume.set(2);
  player->volume.set(2);
  // Setting 2 announces the change and sends the value while the property still reads 1. Setting 2
  // again does the same, as equal values aren't filtered out.
  EXPECT_THAT(log, ElementsAre("value 1 1", "will change 1", "value 2 1", "will change 2", "value 2 2"));
  // One 2 for each late subscription, which gets the new value on subscribing and not a second
  // time in that round.
  EXPECT_THAT(seen, ElementsAre(2, 2));
  player->volume.set(3);
  // The 4 set from within the handler stays, so the outer change doesn't write its 3 over it.
  EXPECT_EQ(player->volume.get(), 4);
  EXPECT_EQ(seen.back(), 4);
}

TEST_F(CombineTests, assignLastsAsLongAsThePropertyAndKeepsNoOwner) {
  const auto source = make<CurrentValueSubject<int>>(5);
  auto player = make<Player>();
  const Weak<Player> gone = player;
  // No token is returned to keep here: the subscription lasts with the property and doesn't hold
  // the player.
  source->assign(player->volume);
  source->send(6);
  EXPECT_EQ(player->volume.get(), 6);
  const auto listener = player->volume.publisher().sink(collect());
  // Releases the player in the middle of its own change. The listener still gets the 7, and the 8
  // sent later reaches nobody.
  const auto ending = player->objectWillChange().sink([&] { player = nullptr; });
  source->send(7);
  EXPECT_TRUE(gone.expired());
  source->send(8);
  EXPECT_THAT(seen, ElementsAre(6, 7));
}

}
}

}
