/*
 * Hosts a small view that copies itself into the fixture whenever its body runs, so that a test
 * can ask afterwards what the environment holds. The tests go from the defaults without a bridge,
 * through searches whose responder changes later, to the metrics of the confirmation sheet. The
 * last one needs no hosted view: it checks that an animator announces the changes of a state
 * machine within an animation.
 */
#include "CorvinaStoreUI/Primitives/CorvinaUIKitVellumBridge.h"

#include <gmock/gmock.h>

#include <functional>
#include <optional>
#include <utility>
#include <variant>

#include "AppFamily/CorvinaFoundation/EpisodeStateMachine.h"
#include "AppFamily/CorvinaUI/InteractionContext.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Metrics/ImpressionsCalculator.h"
#include "AppFamily/MercatorKit/Metrics/MetricsController.h"
#include "AppFamily/Testing.h"
#include "CorvinaStoreUI/Cells/IsDisplayingCell.h"
#include "CorvinaStoreUI/Primitives/EnvironmentKeys.h"
#include "CorvinaStoreUI/Primitives/InteractionContextAction.h"
#include "CorvinaStoreUI/Primitives/ObservableObjectAnimator.h"
#include "CorvinaStoreUI/Primitives/ShelfImpressionMetricsKey.h"
#include "Platform/Vellum/Core/Environment.h"
#include "Platform/Vellum/Core/State.h"
#include "Platform/Vellum/Drawing/Text.h"
#include "Platform/Vellum/Testing.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using namespace Vellum;

struct Reader {  // hands on what it sees
  Environment<ObjectGraphKey> graph{};
  Environment<MetricsControllerKey> metricsController{};
  Environment<NearestActionRunnerKey> nearestActionRunner{};
  Environment<ShelfImpressionMetricsKey> shelfImpressionMetrics{};
  Environment<InteractionContextKey> interactionContext{};
  Environment<CellSizeKey> cellSize{};
  Environment<IsDisplayingCellEnvironmentKey> isDisplayingCell{};
  std::function<void(const Reader&)> read{};
  // Passes the whole reader on, so the copy can still be asked for its environment values after
  // the body has returned. It draws nothing itself.
  View body() const {
    read(*this);
    return {};
  }
};

// Answers both searches of the bridge, for the action runner and for the interaction context, with
// values that the tests can recognize.
class Page : public UIView, public ActionRunnerProvider, public InteractionContextPageProviding {
 public:
  Ref<ActionRunner> actionRunner() override { return runner; }
  InteractionContext::Page interactionContextPage() const override { return {.name = "charts"}; }
  InteractionContext::Origin interactionContextOrigin() const override { return InteractionContext::Origin::library; }
  Ref<ActionRunner> runner = make<ActionRunner>();
};

class CorvinaUIKitVellumBridgeTests : public testing::Test {
 protected:
  void SetUp() override { resetFamily(); }

  Reader seen;
  // The closure holds the fixture by a plain pointer; the hosts are locals of the test bodies and
  // so go before it. Each run of the body overwrites what was seen before.
  View reader = Reader{.read = [this](const Reader& reader) { seen = reader; }};
};

TEST_F(CorvinaUIKitVellumBridgeTests, withoutAHostViewsSeeEmptyValues) {
  TestHost host(reader);
  EXPECT_EQ(seen.graph()->name(), "Empty");
  EXPECT_TRUE(seen.graph()->dependencies().empty());
  // Both sides are the same expression on purpose: the default is made anew at each read, so two
  // reads give different objects.
  EXPECT_NE(seen.graph(), seen.graph());
  EXPECT_NE(seen.nearestActionRunner(), seen.nearestActionRunner());
  // The default action exists and can be called without a check for null; it is its answer that is
  // null.
  EXPECT_EQ(seen.nearestActionRunner()->runner(), nullptr);
  EXPECT_EQ(seen.interactionContext()->context(), std::nullopt);
  EXPECT_EQ(seen.metricsController(), nullptr);
  EXPECT_EQ(seen.shelfImpressionMetrics(), std::nullopt);
  EXPECT_EQ(seen.cellSize(), (CGSize{10, 10}));
  EXPECT_FALSE(seen.isDisplayingCell());

  // The overrides are taken out, changed and set back. The layout after that lets the body run
  // again, which brings the new value into the copy.
  auto traits = host.view->traitOverrides();
  traits.setValue<IsDisplayingCellTrait>(true);
  host.view->setTraitOverrides(traits);
  host.layOut();
  EXPECT_TRUE(seen.isDisplayingCell());
}

TEST_F(CorvinaUIKitVellumBridgeTests, searchesBeginAtTheResponderWhenTheyAreAskedFor) {
  const auto graph = make<BaseObjectGraph>("Page");
  const auto bridge = make<CorvinaUIKitVellumBridge>(graph);
  TestHost host(reader.modifier(withCorvinaBridge(bridge)));
  EXPECT_EQ(seen.graph(), graph);
  EXPECT_EQ(seen.nearestActionRunner()->runner(), nullptr);

  // The page is not const because it is released further down. The cell lies inside it, so a
  // search that begins at the cell has to climb to find the page.
  auto page = make<Page>();
  const auto cell = make<UIView>();
  page->addSubview(cell);
  bridge->setResponder(cell);
  // Nothing has been laid out since the responder was set. The action seen earlier gives the new
  // answer, because it asks the bridge at the time of the call.
  EXPECT_EQ(seen.nearestActionRunner()->runner(), page->runner);
  const auto context = seen.interactionContext()->context();
  ASSERT_TRUE(context);
  EXPECT_EQ(context->page.name, "charts");
  EXPECT_EQ(context->origin, InteractionContext::Origin::library);

  // The interaction context is looked up from a view, so a responder that leads to none gives no
  // context.
  const auto plain = make<UIResponder>();  // no view above it
  bridge->setResponder(plain);
  EXPECT_EQ(seen.interactionContext()->context(), std::nullopt);
  // The bridge now points at the page itself, as the cell is kept alive by its own variable.
  // Releasing the page shows that the bridge doesn't hold it.
  bridge->setResponder(Ref<UIView>(page));
  page = nullptr;
  EXPECT_EQ(seen.nearestActionRunner()->runner(), nullptr);
  EXPECT_EQ(seen.interactionContext()->context(), std::nullopt);
}

TEST_F(CorvinaUIKitVellumBridgeTests, theConfirmationSheetReportsAsAPageOfItsOwn) {
  const auto bridge = make<CorvinaUIKitVellumBridge>(make<BaseObjectGraph>());
  const auto controller = make<MetricsController>(bridge->graph());
  TestHost host(reader.modifier(withCorvinaBridgeForConfirmationSheet(bridge, controller)));
  EXPECT_EQ(seen.metricsController(), controller);
  EXPECT_EQ(seen.graph(), bridge->graph());
  // These values on the controller come from the call that made the modifier, not from the hosted
  // body.
  EXPECT_TRUE(controller->impressionsCalculator()->isVisible());
  EXPECT_TRUE(controller->pageEnterGate());
  EXPECT_EQ(controller->page()->pageMetrics().pageFields.value()["pageId"], "MultipleSubscriptionsFound");
}

TEST_F(CorvinaUIKitVellumBridgeTests, aModelsChangesAreAnnouncedAnimated) {
  const auto machine = make<ShowStateMachine>(ShowState{ShowState::NotFollowed{}});
  auto animator = make<ObservableObjectAnimator<ShowState>>(machine, &ShowStateMachine::currentState);
  int changes = 0;
  // The expectation about the animation is checked while the change is being announced. It would
  // pass unnoticed if no announcement came, hence the count.
  const auto subscription = animator->objectWillChange().sink([&] {
    ++changes;
    EXPECT_EQ(Transaction::current().animation, Animation::default_());
  });
  machine->transition({ShowState::FollowPending{}});
  EXPECT_EQ(changes, 1);
  EXPECT_TRUE(std::holds_alternative<ShowState::FollowPending>(animator->value().value));
  // The subscription and the machine both live on here, so it is the end of the animator that
  // stops the announcements: the count stays at 1.
  animator = nullptr;
  machine->transition({ShowState::NotFollowed{}});
  EXPECT_EQ(changes, 1);
}

}
}
