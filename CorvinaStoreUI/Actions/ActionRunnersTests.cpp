// How actions and their metrics climb from runner to runner.
#include <gmock/gmock.h>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/KestrelEngine/MetricsPipeline.h"
#include "AppFamily/MercatorKit/Actions/DialogActions.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Actions/PlayActions.h"
#include "AppFamily/MercatorKit/Actions/RequestActions.h"
#include "AppFamily/MercatorKit/Metrics/Recorders.h"
#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "CorvinaStoreUI/Actions/ActionMetricsData.h"
#include "CorvinaStoreUI/Actions/FlowActionRunner.h"
#include "CorvinaStoreUI/Actions/PageActionRunner.h"
#include "CorvinaStoreUI/Actions/SearchActionRunner.h"
#include "CorvinaStoreUI/Actions/Testing.h"
#include "CorvinaStoreUI/Navigation/RootSplitViewController.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "CorvinaStoreUI/Upsell/UpsellDismissingActionRunner.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controllers/UIViewController.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The link above is held weakly, so two links can name each other without keeping each other
// alive. Once the upper one has gone, next() answers null and the chain ends there.
struct Link : UIResponder, ActionRunnerProvider {  // of a responder chain that may lead anywhere
  Weak<UIResponder> above{};
  Ref<ActionRunner> runner{};
  Ref<UIResponder> next() const override { return above.lock(); }
  Ref<ActionRunner> actionRunner() override { return runner; }
};

struct ActionRunnersTest : testing::Test {
  ActionRunnersTest() { resetSystem(); }
};

// Each of the two links names the other as the next one, and each runner starts from its own link,
// so a plain climb would go round forever. That the calls return at all is half of what is tested
// here; the log lines are the other half.
TEST_F(ActionRunnersTest, chainsThatLeadBackEnd) {
  const auto one = make<Link>(), other = make<Link>();
  one->above = other;
  other->above = one;
  one->runner = make<FlowActionRunner>(one);
  other->runner = make<FlowActionRunner>(other);
  const LogCapture log;
  one->runner->perform(make<ExternalUrlAction>(), {}, ActionRunner::Origin::interaction, nullptr);
  one->runner->send({{}}, {}, nullptr);
  ASSERT_EQ(log.lines().size(), 3u);  // for the metrics, the action and the sent data
  for (const auto& line : log.lines()) EXPECT_THAT(line.message, testing::HasSubstr("cycle"));
  one->above.reset();
  other->above.reset();
}

// A plain Action and a MenuAction do nothing either, yet they leave the log empty. So a line in
// the log means that a kind was forgotten, not merely that nothing happened.
TEST_F(ActionRunnersTest, theLogNamesActionsThatStandInNoList) {
  struct ForgottenAction : Action {};
  const auto app = make<TestApp>(Device::phone());
  const LogCapture log;
  app->run(make<Action>());
  app->run(make<MenuAction>());
  EXPECT_THAT(log.lines(), IsEmpty());
  app->run(make<ForgottenAction>());
  ASSERT_EQ(log.lines().size(), 1u);
  EXPECT_THAT(log.lines()[0].message, testing::HasSubstr("ForgottenAction"));
}

// The same action is reported by its effect at the time of the tap: "play" at first, and "pause"
// once the episode it names is the current one.
TEST_F(ActionRunnersTest, theRootReportsWhatATapDid) {
  const auto app = make<TestApp>(Device::phone());
  const auto recorder = app->graph()->inject<InMemoryMetricsRecorder>();
  const auto states = app->graph()->inject<EpisodeStateController<EpisodePlayState>>();
  const auto action = make<PlayPauseAction>();
  action->setContentId({"5"});
  action->setActionMetrics({.data = {{.topic = "t", .fields = {{"eventType", "click"}}, .contextualOrrinId = "5"}}});
  // Runs the action and answers the actionType of the newest event. An empty text means that no
  // event was recorded, and "none" that the event lacks the field, so a failure tells the two
  // apart.
  const auto reported = [&] {
    app->run(action);
    const auto events = recorder->events();
    return events.empty() ? "" : stringAt(events.back(), "actionType").value_or("none");
  };
  EXPECT_EQ(reported(), "play");
  // This has to be the id that the action carries as its content id, or the second tap would be
  // reported without regard to this state.
  states->stateMachine(OrrinId{"5"})->transition({EpisodePlayState::Current{}});
  EXPECT_EQ(reported(), "pause");
}

TEST_F(ActionRunnersTest, onlyClicksThatSayNothingThemselvesAreDescribed) {
  const auto view = make<UIView>();
  // Answers one name for each piece of data reported. "own" stands for data without a targetType,
  // which here is data that no click description made.
  const auto names = [&](const Ref<Action>& action, const Ref<UIView>& in) {
    std::vector<std::string> targets;
    for (const auto& data : metricsData(action, {}, nullptr, in, {}))
      targets.push_back(stringAt(data.fields, "targetType").value_or("own"));
    return targets;
  };
  const auto shows = make<FlowAction>(FlowPage::shows);
  EXPECT_THAT(names(shows, view), ElementsAre("shows"));
  EXPECT_THAT(names(shows, nullptr), IsEmpty());
  EXPECT_THAT(names(make<FlowAction>(FlowPage::upsell), view), IsEmpty());
  // The long description is answered before the view is looked at, so it is reported even with
  // none, unlike the page of shows two lines above.
  EXPECT_THAT(names(make<FlowAction>(FlowPage::longDescription), nullptr), ElementsAre("own"));
  // Two empty entries are enough to count as the action's own data, since only an empty list is
  // passed over. They come back as they are, and the click on "shows" is no longer described.
  shows->setActionMetrics({.data = {{}, {}}});
  EXPECT_THAT(names(shows, view), ElementsAre("own", "own"));
}

TEST_F(ActionRunnersTest, offerSheetsCloseBeforeTheirActionsLeadAway) {
  const auto app = make<TestApp>(Device::phone());
  const auto parent = make<RecordingActionRunner>();
  const auto sheet = make<UIViewController>();
  const auto runner = make<UpsellDismissingActionRunner>(parent, sheet);
  app->splitView()->present(sheet, false);
  const auto link = make<ExternalUrlAction>();
  // An external link goes to the parent at once, and the sheet stays where it is.
  runner->handle(link, {}, nullptr);
  EXPECT_THAT(parent->actions, ElementsAre(link));
  EXPECT_EQ(app->splitView()->presentedViewController(), sheet);

  const auto shows = make<FlowAction>(FlowPage::shows);
  shows->setActionMetrics({.data = {{}}});
  runner->handle(shows, {}, nullptr);
  // Still only the link has arrived: the flow action is held back until the sheet has closed,
  // which needs the run loop.
  EXPECT_EQ(parent->actions.size(), 1u);
  RunLoop::main().run(2);
  EXPECT_FALSE(app->splitView()->presentedViewController());
  ASSERT_EQ(parent->actions.size(), 2u);
  // The action doesn't arrive bare. It comes inside a CompoundAction, which in turn is inside a
  // change to the current tab, so it opens on the tab that the sheet covered.
  const auto onCurrentTab = as<TabChangeAction>(parent->actions[1]);
  ASSERT_TRUE(onCurrentTab);
  EXPECT_EQ(onCurrentTab->navigationTab(), NavigationTab::Kind::current);
  EXPECT_THAT(as<CompoundAction>(onCurrentTab->actions().at(0))->actions(), ElementsAre(shows));
  EXPECT_EQ(shows->actionMetrics().data.size(), 1u);  // the next tap counts as well
}

// The target can search and also has a link with a runner above it. A search must stop at the
// target, while an action of another kind climbs past it to that runner.
TEST_F(ActionRunnersTest, searchesGoToWhoCanSearch) {
  struct Searching : Link, SearchPerforming {
    std::vector<Ref<SearchAction>> searches{};
    void perform(Ref<SearchAction> action, Any) override { searches.push_back(std::move(action)); }
  };
  const auto target = make<Searching>();
  const auto above = make<Link>();
  const auto parent = make<RecordingActionRunner>();
  above->runner = parent;
  target->above = above;
  const auto runner = make<SearchActionRunner>(target);
  const auto search = make<SearchAction>();
  const auto other = make<NavigateBackAction>();
  runner->handle(search, {}, nullptr);
  runner->handle(other, {}, nullptr);
  EXPECT_THAT(target->searches, ElementsAre(search));
  EXPECT_THAT(parent->actions, ElementsAre(other));
}

}
}
