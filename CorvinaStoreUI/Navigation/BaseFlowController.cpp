/*
 * Equips a container's flow controller with services from the object graph, finds the next flow
 * controller outwards and runs actions inside a container. The outward search depends on the
 * target that init() stores.
 */
#include "CorvinaStoreUI/Navigation/BaseFlowController.h"

#include <utility>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/KestrelEngine/MetricsPipeline.h"
#include "AppFamily/MercatorKit/Artwork/ArtworkLoader.h"
#include "AppFamily/MercatorKit/Services/EpisodeControllerProtocol.h"
#include "AppFamily/MercatorKit/Services/LibraryServices.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "CorvinaStoreUI/Navigation/LibraryViewControllerProviderProtocol.h"
#include "CorvinaStoreUI/Navigation/MakeActionRunner.h"
#include "Platform/UIKit/Controllers/UIViewController.h"

namespace CorvinaKit::CorvinaStoreUI {

void BaseFlowController::init(const Ref<UIResponder>& target, Ref<BaseObjectGraph> graph) {
  target_ = target;
  // Has to come before the lookups, which go through the member because the parameter is empty
  // once moved from.
  dependencyGraph_ = std::move(graph);
  metricsPipeline_ = dependencyGraph_->inject<MetricsPipeline>();
  storeDataProvider_ = dependencyGraph_->inject<StoreDataProviderProtocol>();
  libraryDataProvider_ = dependencyGraph_->inject<LibraryDataProviderProtocol>();
  artworkLoader_ = dependencyGraph_->inject<ArtworkLoader>();
  episodeController_ = dependencyGraph_->inject<EpisodeControllerProtocol>();
  libraryViewControllers_ = dependencyGraph_->inject<LibraryViewControllerProviderProtocol>();
}

// Starts at the container's next responder, since the container itself would lead back here. Null
// also when the container is gone or has no next responder.
Ref<FlowController> BaseFlowController::outerFlowController() const {
  const auto container = target();
  const auto next = container ? container->next() : nullptr;
  const auto outer = next ? nearestFlowController(*next) : nullptr;
  return outer.get() == this ? nullptr : outer;  // the root finds itself
}

void BaseFlowController::runInside(const Ref<UIViewController>& container, const Actions& actions) {
  if (actions.empty()) return;
  const auto provider = as<ActionRunnerProvider>(container);
  auto runner = provider ? provider->actionRunner() : nullptr;
  if (!runner) runner = makeActionRunner(container);
  // Loops over a copy, so an action that changes the caller's list can't upset the loop.
  for (const auto& action : Actions(actions))
    runner->perform(action, {}, ActionRunner::Origin::followUp, container->view());
}

}
