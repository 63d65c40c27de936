// What all flow controllers of containers share: the services that pages need, the making of pages, and handing
// outwards what they don't do themselves.
#pragma once

#include <optional>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Navigation/ForwardingFlowController.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

namespace KestrelEngine {
class BaseObjectGraph;
class MetricsPipeline;
}
namespace MercatorKit {
class ArtworkLoader;
class InMemoryMetricsRecorder;
class StoreDataProvider;
}

namespace CorvinaStoreUI {

class DebugActionsProvider;
class LibraryViewControllerProviderProtocol;

// Set up in two steps, construction and then init(). Subclasses share the services through the
// getters and can refine navigation, but the making of pages is final, so a destination gives the
// same kind of page in each container.
class BaseFlowController : public ForwardingFlowController {
 public:
  // Call this before using the controller: until then the service getters return null and target()
  // finds nothing.
  void init(const Ref<UIResponder>& target,  // the container, which owns this controller
            Ref<BaseObjectGraph> graph);
  const Ref<BaseObjectGraph>& dependencyGraph() const { return dependencyGraph_; }
  const Ref<StoreDataProvider>& storeDataProvider() const { return storeDataProvider_; }
  const Ref<ArtworkLoader>& artworkLoader() const { return artworkLoader_; }
  Ref<LibraryViewControllerProviderProtocol> libraryViewControllerProvider() const { return libraryViewControllers_; }
  // A card's DismissingFlowController copies this and the episode controller when it is set up, so
  // init() must have run here before a card is presented.
  Ref<LibraryDataProviderProtocol> libraryDataProvider() const override { return libraryDataProvider_; }
  Ref<EpisodeControllerProtocol> episodeController() const override { return episodeController_; }
  // Refers to the field itself, so a kept reference sees a later setMetricsPipeline() and lasts no
  // longer than this controller. Copy the Ref to hold on to one pipeline.
  const Ref<MetricsPipeline>& metricsPipeline() const { return metricsPipeline_; }
  // Replaces the pipeline that init() injected, so call it afterwards, or init() will overwrite
  // it.
  void setMetricsPipeline(Ref<MetricsPipeline> pipeline) { metricsPipeline_ = std::move(pipeline); }
  // For the debug settings; null unless the host has them.
  const Ref<InMemoryMetricsRecorder>& debugMetricsRecorder() const { return debugMetricsRecorder_; }
  void setDebugMetricsRecorder(Ref<InMemoryMetricsRecorder> recorder) { debugMetricsRecorder_ = std::move(recorder); }
  const Ref<DebugActionsProvider>& debugActionsProvider() const { return debugActionsProvider_; }
  void setDebugActionsProvider(Ref<DebugActionsProvider> provider) { debugActionsProvider_ = std::move(provider); }

  // Written in App/DestinationViewControllers.cpp, since it knows all pages.
  Ref<UIViewController> viewControllerFor(const FlowDestination& destination, const Referrer& referrer) final;

 protected:
  // Null once the container is gone, so check the result and keep the Ref for as long as the
  // container is used.
  Ref<UIResponder> target() const { return target_.lock(); }
  static void runInside(const Ref<UIViewController>& container, const Actions& actions);  // what follows a tab change
  Ref<FlowController> outerFlowController() const override;

 private:
  FlowDestination resolvedDestination(const FlowDestination& destination) const;
  Ref<UIViewController> makeViewController(const FlowDestination& destination, const Referrer& referrer) const;

  // Weak because the container owns this controller: a strong reference back would keep both alive
  // for good.
  Weak<UIResponder> target_;
  Ref<BaseObjectGraph> dependencyGraph_;
  Ref<MetricsPipeline> metricsPipeline_;
  Ref<StoreDataProvider> storeDataProvider_;
  Ref<LibraryDataProviderProtocol> libraryDataProvider_;
  Ref<ArtworkLoader> artworkLoader_;
  Ref<EpisodeControllerProtocol> episodeController_;
  Ref<LibraryViewControllerProviderProtocol> libraryViewControllers_;
  Ref<InMemoryMetricsRecorder> debugMetricsRecorder_;
  Ref<DebugActionsProvider> debugActionsProvider_;
};

}

}
