/*
 * Checks how a ShowStateMachine tells observers about its transitions, and how a
 * ShowStateController keeps one machine for each identifier and refreshes it from a source. The
 * fixture's note records isSubscribed() at each call, so seen shows both how often observers were
 * called and which state they found.
 */
#include "AppFamily/CorvinaFoundation/EpisodeStateMachine.h"

#include <gmock/gmock.h>

#include "AppFamily/Testing.h"

namespace CorvinaKit::CorvinaFoundation {
namespace {

using testing::ElementsAre;

// The same text in two different types: the two must lead to separate machines.
const EpisodeStateIdentifier storeEpisode = OrrinId{"42"}, libraryEpisode = std::string("42");
ShowState followed(bool isFollowed) { return {ShowState::InLibrary{.isFollowed = isFollowed}}; }

struct EpisodeStateMachineTest : testing::Test {
  EpisodeStateMachineTest() { resetFamily(); }
  Ref<ShowStateMachine> machine = make<ShowStateMachine>();
  std::vector<bool> seen;
  std::function<void(ShowStateMachine&)> note = [this](ShowStateMachine& machine) {
    seen.push_back(machine.currentState().isSubscribed());
  };
};

TEST_F(EpisodeStateMachineTest, tellsObserversAtOnceAndAfterEachTransition) {
  const auto observer = make<Object>();
  auto passing = make<Object>();
  machine->addStateTransitionObserver(observer, note);
  machine->addStateTransitionObserver(passing, note);
  // One false from each of the two observers, before there was any transition.
  EXPECT_THAT(seen, ElementsAre(false, false));

  // Lets go of the only strong reference. Were this observer still called, two transitions would
  // leave four entries instead of two.
  passing = nullptr;
  seen.clear();
  machine->transition(followed(true));
  machine->transition(followed(true));
  EXPECT_THAT(seen, ElementsAre(true, true)) << "equal states count, dead observers don't";
}

TEST_F(EpisodeStateMachineTest, announcesAChangeBeforeItHappens) {
  const auto observing = machine->objectWillChange().sink([this] { note(*machine); });
  machine->transition(followed(true));
  // The transition is to a followed state, yet the subscriber still reads the old one.
  EXPECT_THAT(seen, ElementsAre(false));
}

TEST_F(EpisodeStateMachineTest, keepsTheNewerStateWhenAnObserverMovesOn) {
  const auto observer = make<Object>();
  machine->addStateTransitionObserver(observer, [](ShowStateMachine& machine) {
    // Starts a second transition from inside the first. Without this check the nested call would
    // come back here and start another, without end.
    if (std::holds_alternative<ShowState::FollowPending>(machine.currentState().value))
      machine.transition(followed(true));
  });
  // Added after the observer that moves on, so it could be handed the outdated FollowPending last
  // if the machine didn't take care of the order.
  machine->addStateTransitionObserver(observer, note);
  machine->transition({ShowState::FollowPending{}});
  EXPECT_TRUE(machine->currentState().isSubscribed());
  EXPECT_TRUE(seen.back());
}

TEST_F(EpisodeStateMachineTest, comesOnceForEachIdentifier) {
  bool isFollowed = true;
  // Captures isFollowed by reference, so the test changes the source's answer by setting the
  // variable.
  const auto controller =
      make<ShowStateController>([&](const EpisodeStateIdentifier&) { return followed(isFollowed); });
  const auto store = controller->stateMachine(storeEpisode);
  const auto library = controller->stateMachine(libraryEpisode, ShowState{});
  EXPECT_TRUE(store->currentState().isSubscribed());
  EXPECT_FALSE(library->currentState().isSubscribed()) << "a given state goes before the source's answer";
  // The machine exists by now, so the state passed here is ignored and the followed one stays.
  EXPECT_EQ(controller->stateMachine(storeEpisode, ShowState{}), store);
  EXPECT_TRUE(store->currentState().isSubscribed());

  const auto observer = make<Object>();
  store->addStateTransitionObserver(observer, note);
  // The answer is still true, so nothing is added to seen. The next refresh finds false and adds
  // one entry, and the unknown identifier adds none.
  controller->refreshState(storeEpisode);
  isFollowed = false;
  controller->refreshState(storeEpisode);
  controller->refreshState(OrrinId{"unknown"});
  EXPECT_THAT(seen, ElementsAre(true, false)) << "only a new answer is a transition";
  isFollowed = true;
  controller->refreshStates();
  EXPECT_THAT(seen, ElementsAre(true, false, true));
  // This machine began with a given state, but a refresh of all of them brings it to the source's
  // answer too.
  EXPECT_TRUE(library->currentState().isSubscribed());
}

}
}
