// Where the host starts the system: it hands over its library, player and containers, and gets them back filled with
// pages. There is one interface at a time: a new one takes over from the last, whose window should be hidden by then.
#pragma once

#include <string>

#include "AppFamily/MercatorKit/Navigation/TabMenu.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Controls/TargetAction.h"
#include "Platform/UIKit/UIApplication.h"

namespace CorvinaKit {

class UITabBarController;
class UIViewController;
class UIWindow;

namespace KestrelEngine {
class BaseObjectGraph;
class MetricsPipeline;
}
namespace MercatorKit {
class ArtworkLoader;
class BookmarksController;
class CompoundMetricsRecorder;
class EpisodeControllerProtocol;
class HighlightsProviderProtocol;
class InMemoryMetricsRecorder;
class LibraryDataProviderProtocol;
class MenuBarProvider;
class NetworkObserver;
class NetworkObserverDelegate;
class StoreDataProvider;
class SyncControllerProtocol;
class ZTNotificationManagerProtocol;
}

namespace CorvinaStoreUI {

class DebugActionsProvider;
class EpisodeUpsellBannerDataProvider;
class LibraryViewControllerProviderProtocol;
class RootActionRunner;
class RootFlowController;
class RootSplitViewController;
class TabBarFlowController;
struct QPTViewControllerProxy;

class AppBootstrapDelegate {  // in the order of the calls
 public:
  virtual ~AppBootstrapDelegate() = default;
  virtual void didCreateArtworkLoader(const Ref<ArtworkLoader>& loader) = 0;
  virtual void didCreateRootFlowController(const Ref<RootFlowController>& controller) = 0;
  virtual void didCreateRootActionRunner(const Ref<RootActionRunner>& runner) = 0;
  virtual bool shouldPreparePerformanceTesting() = 0;
  virtual void preparePerformanceTesting(const QPTViewControllerProxy& with) = 0;  // only after a yes
  virtual void didFinishLoadingViewControllers() = 0;
};

class AppBootstrap : public Object, public UIWindowProviding {
 public:
  static inline const std::string rootActionRunnerAppIntentDependencyKey = "rootActionRunnerAppIntentDependencyKey";
  static inline const std::string objectGraphAppIntentDependencyKey = "objectGraphAppIntentDependencyKey";

  struct Services {  // what the host supplies. All of it is needed unless it says otherwise
    Ref<ZTNotificationManagerProtocol> notificationManager{};  // may be null
    Ref<LibraryDataProviderProtocol> libraryDataProvider{};
    Ref<EpisodeControllerProtocol> episodeController{};
    Ref<BookmarksController> bookmarksController{};
    Ref<MenuBarProvider> menuBarProvider{};  // may be null
    Ref<SyncControllerProtocol> syncController{};  // may be null
    Ref<LibraryViewControllerProviderProtocol> libraryViewControllerProvider{};  // may be null
  };
  void init(Weak<AppBootstrapDelegate> delegate, Services services, Ref<UITabBarController> tabController,
            Ref<RootSplitViewController> splitViewController);
  void init(Services services);  // with plain containers, for a host without a mini player
  Ref<UIWindow> makeWindow();  // with the pages in it
  Ref<UIWindow> window() override { return window_.lock(); }  // the one that was made
  void loadViewControllers();  // calls after the first do nothing
  Ref<UIViewController> rootViewController();  // the tab bar controller, with its pages
  void installDebugGesture(TargetAction action);  // a drag from the right edge, while it is enabled

  // None before the pages are loaded.
  const Ref<BaseObjectGraph>& graph() const { return graph_; }
  const Ref<HighlightsProviderProtocol>& highlightsProvider() const { return highlightsProvider_; }
  const Ref<TabBarFlowController>& tabBarFlowController() const { return tabBarFlowController_; }
  const Ref<EpisodeUpsellBannerDataProvider>& episodeUpsellBannerDataProvider() const { return bannerDataProvider_; }
  const Ref<StoreDataProvider>& storeDataProvider() const { return storeDataProvider_; }
  void setStoreDataProvider(Ref<StoreDataProvider> provider);  // the library's, too

  Ref<NetworkObserverDelegate> networkObserverDelegate() const;
  void setNetworkObserverDelegate(Weak<NetworkObserverDelegate> delegate);
  const Ref<InMemoryMetricsRecorder>& debugMetricsRecorder() const { return debugMetricsRecorder_; }
  void setDebugMetricsRecorder(Ref<InMemoryMetricsRecorder> recorder);  // records from now on
  const Ref<DebugActionsProvider>& debugActionsProvider() const { return debugActionsProvider_; }
  void setDebugActionsProvider(Ref<DebugActionsProvider> provider);  // before the pages are loaded

 private:
  void expectServices() const;  // names what is missing, which would stop the app at the first tap that needs it
  Ref<BaseObjectGraph> makeGraph(const Ref<AppBootstrapDelegate>& delegate);
  void preparePerformanceTesting(AppBootstrapDelegate& delegate);
  void fillTabBar(const Ref<BaseObjectGraph>& graph);

  Weak<AppBootstrapDelegate> delegate_;
  Services services_;
  Ref<UITabBarController> tabController_;
  Ref<RootSplitViewController> splitViewController_;
  Ref<CompoundMetricsRecorder> compoundMetricsRecorder_;
  Ref<NetworkObserver> networkObserver_;
  Ref<ArtworkLoader> artworkLoader_;
  Ref<StoreDataProvider> storeDataProvider_;
  Ref<HighlightsProviderProtocol> highlightsProvider_;
  Ref<EpisodeUpsellBannerDataProvider> bannerDataProvider_;
  Ref<TabBarFlowController> tabBarFlowController_;
  Ref<InMemoryMetricsRecorder> debugMetricsRecorder_;
  Ref<DebugActionsProvider> debugActionsProvider_;
  Ref<BaseObjectGraph> graph_;
  Weak<UIWindow> window_;
  bool hasLoadedViewControllers_ = false;
};

}

}
