// The services of the store, and the graph through which every page finds them and the host's.
#include <utility>

#include "AppFamily/CorvinaFoundation/PurchaseControllerProtocol.h"
#include "AppFamily/CorvinaUI/ImageProvider.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Artwork/ArtworkLoader.h"
#include "AppFamily/MercatorKit/Metrics/Recorders.h"
#include "AppFamily/MercatorKit/Services/EpisodeControllerProtocol.h"
#include "AppFamily/MercatorKit/Services/LibraryServices.h"
#include "AppFamily/MercatorKit/Services/PageServices.h"
#include "AppFamily/MercatorKit/Store/ClientConfiguration.h"
#include "AppFamily/MercatorKit/Store/NetworkObserver.h"
#include "AppFamily/MercatorKit/Store/StoreDataCache.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "AppFamily/MercatorKit/Store/StoreDataProviderFactory.h"
#include "AppFamily/MercatorKit/Store/StoreDataProviderWrapper.h"
#include "CorvinaStoreUI/App/AppBootstrap.h"
#include "CorvinaStoreUI/Debug/MercatorDiagnostics.h"
#include "CorvinaStoreUI/Navigation/LibraryViewControllerProviderProtocol.h"
#include "CorvinaStoreUI/Playback/SampleReceiver.h"

namespace CorvinaKit::CorvinaStoreUI {

// Checks the host's services and joins them with the store's own in one object graph.
// expectServices() runs first and stops the app with the name of the first service it misses, so
// makeGraph() can use the required ones without asking. makeGraph() then goes from the inside out:
// configuration, store data provider, artwork loader, a base graph, and last the services that
// need a graph themselves. Such a service is given the graph as it stands at that moment, so the
// order of the lines decides what it can find there.
void AppBootstrap::expectServices() const {
  const auto expect = [](const auto& service, const std::string& name) {
    // The name completes the message: a library without show states gives "The host has no
    // showStateController() in its library".
    if (!service) fatalError("The host has no " + name);
  };
  const auto& library = services_.libraryDataProvider;
  // Comes before the checks that call into the library, which would otherwise go through a null
  // reference.
  expect(library, "libraryDataProvider");
  expect(services_.episodeController, "episodeController");
  expect(services_.bookmarksController, "bookmarksController");
  expect(library->libraryActionController(), "libraryActionController() in its library");
  expect(library->purchaseController(), "purchaseController() in its library");
  expect(library->showStateController(), "showStateController() in its library");
  expect(library->episodePlayStateController(), "episodePlayStateController() in its library");
  expect(library->episodeDownloadStateController(), "episodeDownloadStateController() in its library");
  expect(library->episodeBookmarkStateController(), "episodeBookmarkStateController() in its library");
  expect(library->storeComponent(), "storeComponent() in its library");
  // Relies on the check of libraryActionController() above.
  expect(library->libraryActionController()->stations(), "stations() in its libraryActionController");
}

Ref<BaseObjectGraph> AppBootstrap::makeGraph(const Ref<AppBootstrapDelegate>& delegate) {
  const auto& library = services_.libraryDataProvider;
  const auto configuration =
      make<ClientConfiguration>(make<MercatorDiagnostics>(), compoundMetricsRecorder_, make<NetworkObserver>());
  // One cache for both the provider and the graph, so pages look into the same one that the
  // provider was given.
  const auto cache = make<StoreDataCache>();
  // Goes through the setter so that the library's store component gets the same provider as the
  // pages.
  setStoreDataProvider(make<StoreDataProviderWrapper>(make<StoreDataProviderFactory>(configuration),
                                                      library->episodeDownloadStateController(), cache));
  artworkLoader_ = make<ArtworkLoader>(configuration, library->imageStore());
  // The delegate's first call, made before there is a graph or a flow controller.
  if (delegate) delegate->didCreateArtworkLoader(artworkLoader_);

  const auto libraryActions = library->libraryActionController();
  const auto own = storeDataProvider_->objectGraph();
  // The graph gets a loader made from artworkLoader_, while the delegate and the upsell banner are
  // handed artworkLoader_ itself. The sync controller and the notification manager are entered
  // even when the host has none, so whoever takes them from here must expect null.
  const std::vector<Dependency> dependencies = {
      Dependency::satisfying<ArtworkLoader>(make<ArtworkLoader>(artworkLoader_)),
      Dependency::satisfying<ImageStore>(library->imageStore()),
      Dependency::satisfying<LibraryDataProviderProtocol>(library),
      Dependency::satisfying<SyncControllerProtocol>(services_.syncController),
      Dependency::satisfying<ZTNotificationManagerProtocol>(services_.notificationManager),
      Dependency::satisfying<ImageStoreProviderProtocol>(library),
      Dependency::satisfying<StoreDataProvider>(storeDataProvider_),
      Dependency::satisfying<StoreDataCacheProtocol>(cache),
      Dependency::satisfying<EpisodeControllerProtocol>(services_.episodeController),
      Dependency::satisfying<ShowStateController>(library->showStateController()),
      Dependency::satisfying<EpisodeStateController<EpisodePlayState>>(library->episodePlayStateController()),
      Dependency::satisfying<EpisodeStateController<EpisodeDownloadState>>(library->episodeDownloadStateController()),
      Dependency::satisfying<LibraryActionControllerProtocol>(libraryActions),
      Dependency::satisfying<BookmarksController>(services_.bookmarksController),
      Dependency::satisfying<EpisodeStateController<EpisodeBookmarkState>>(library->episodeBookmarkStateController()),
      Dependency::satisfying<LibraryViewControllerProviderProtocol>(services_.libraryViewControllerProvider),
      Dependency::satisfying<PurchaseControllerProtocol>(library->purchaseController()),
      Dependency::satisfying<LibraryRemovalControllerProtocol>(make<LibraryRemovalController>(libraryActions)),
      Dependency::satisfying<HeaderButtonTipProviderProtocol>(make<HeaderButtonTipProvider>(libraryActions)),
      Dependency::satisfying<AssetCaches>(AssetCaches::shared())};

  auto graph = make<BaseObjectGraph>("BaseFlowGraph", dependencies);
  // Replaces the variable with the result of each addition. What was made earlier keeps the graph
  // it was given.
  const auto add = [&](Dependency dependency) { graph = graph->adding(std::move(dependency)); };
  add(Dependency::satisfying<SampleReceiver>(SampleReceiver::shared()));
  const auto storeImages = make<StoreImageProvider>(graph);
  add(Dependency::satisfying<StoreImageProvider>(storeImages));
  // Wraps the store's image provider, so that one has to exist first.
  add(Dependency::satisfying<ImageProvider>(
      make<StoreLibraryMultiplexingImageProvider>(storeImages, AssetCaches::shared())));
  // Left out when there is none, unlike the other optional services, so the graph has no entry for
  // menus that are not there.
  if (services_.menuBarProvider) add(Dependency::satisfying<MenuBarProvider>(services_.menuBarProvider));
  // A provider with a graph of its own, such as one put in through the factory, brings its
  // dependencies along. No metrics dependencies are made here in that case, so that graph has to
  // supply them. Without one they are made from the configuration.
  graph = own ? graph->addingAllDependenciesOf(*own)
              : graph->addingAllDependencies(makeMetricsDependencies(graph, configuration));
  // Waits for the step above, so that it is made with the metrics dependencies in reach.
  highlightsProvider_ = make<HighlightsProvider>(graph);
  add(Dependency::satisfying<HighlightsProviderProtocol>(highlightsProvider_));
  const auto hearkenProvider = make<HearkenProvider>(graph, HearkenPlatformContext::app);
  add(Dependency::satisfying<HearkenProvider>(hearkenProvider));
  // Loading starts once the provider has been added; its own graph already holds the highlights
  // provider.
  hearkenProvider->loadPageContent();
  return graph;
}

}
