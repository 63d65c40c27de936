/*
 * Runs a transition whose interaction does nothing by itself, so the test decides when it ends. It
 * reports a cancel, once where the plan allows that and once where it does not, and compares the
 * order of the plan's steps and of the appearance calls.
 */
#include "Platform/UIKit/Controllers/TransitionRun.h"

#include <gmock/gmock.h>

#include "Platform/UIKit/Controllers/Testing.h"
#include "Platform/UIKit/Testing.h"

namespace CorvinaKit {

namespace {
using testing::ElementsAre;

using Parts = UIViewControllerContextTransitioning::Parts;

// Holds on to the context, which the run itself knows only weakly.
struct Interaction : Object, UIViewControllerInteractiveTransitioning {
  void startInteractiveTransition(Ref<UIViewControllerContextTransitioning> context) override {
    this->context = context;
  }
  Ref<UIViewControllerContextTransitioning> context;
};

TEST(TransitionRunTest, takesBackWhatIsCancelledHalfway) {
  resetUIKit();
  auto old = make<LoggedController>("Old"), next = make<LoggedController>("New");
  auto interaction = make<Interaction>();
  // Old has to be on screen before it can be told to leave.
  old->beginAppearanceTransition(true, false);
  old->endAppearanceTransition();

  // The cancelled pass goes first because it leaves Old on screen, as the second pass needs it.
  for (bool canBeCancelled : {true, false}) {
    takeCalls();
    std::vector<std::string> steps;
    auto run = make<TransitionRun>(
        TransitionRun::Plan{.within = {old},
                            .leaving = old,
                            .coming = next,
                            .parts = [&] { return Parts{.from = old, .to = next}; },
                            .interaction = interaction,
                            .canBeCancelled = canBeCancelled,
                            .tidyUp = [&](bool finished) { steps.push_back(finished ? "keeps" : "takes back"); },
                            .completion = [&](bool) { steps.push_back("done"); }});
    run->start();
    old->transitionCoordinator()->animate([&] { steps.push_back("alongside"); }, [&] { steps.push_back("over"); });
    interaction->context->completeTransition(false);
    // A second report must change nothing: "done" is expected once.
    interaction->context->completeTransition(true);
    // "over" falls between the other two because the coordinator ends after tidyUp and before
    // completion.
    EXPECT_THAT(steps, ElementsAre("alongside", canBeCancelled ? "takes back" : "keeps", "over", "done"));
    EXPECT_EQ(interaction->context->viewController(UITransitionContextKey::to), nullptr);
    EXPECT_EQ(old->transitionCoordinator(), nullptr);
    if (canBeCancelled) {
      EXPECT_THAT(takeCalls(), ElementsAre("Old will disappear", "New will appear", "New will disappear",
                                           "Old will appear", "Old did appear", "New did disappear"));
    } else {
      EXPECT_THAT(takeCalls(),
                  ElementsAre("Old will disappear", "New will appear", "Old did disappear", "New did appear"));
    }
  }
  resetUIKit();
}
}

}
