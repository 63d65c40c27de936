// Stand in a test for the page that runs the actions of its views.
#pragma once

#include <vector>

#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/Names.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {

// Notes actions instead of running them. A view or view controller wrapped in Recording offers its
// own runner, which appends what it handles, so a test can send an action from a view inside and
// then read the list in order.
struct RecordingActionRunner : ActionRunner {
  std::vector<Ref<Action>> actions{};
  void handle(Ref<Action> action, Any, Ref<UIView>) override { actions.push_back(std::move(action)); }
};

template <class Responder> struct Recording : Responder, ActionRunnerProvider {
  // Made once with the responder, so the list grows across calls to actionRunner().
  Ref<RecordingActionRunner> runner = make<RecordingActionRunner>();
  Ref<ActionRunner> actionRunner() override { return runner; }
};
using RecordingPage = Recording<UIView>;
using RecordingPageController = Recording<UIViewController>;

}
