// An app around the navigation, for tests: containers, tabs and a window, as a host has them.
#pragma once

#include <string>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Navigation/LibraryViewControllerProviderProtocol.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/UIApplication.h"

class UIViewController;

namespace KestrelEngine {
class BaseObjectGraph;
}

namespace CorvinaStoreUI {

class FlowNavigationController;
class FlowTabBarController;
class RootSplitViewController;

// Its settings pages are plain controllers, titled by what they are for.
class TestLibraryViewControllers : public Object, public LibraryViewControllerProviderProtocol {
 public:
  Ref<UIViewController> showSettingsViewController(const std::string& uuid) override;
  Ref<UIViewController> prototypeUpNextSettingsViewController() override;
  Ref<UIViewController> notificationSettingsViewController(const std::optional<std::string>& podcast) override;
  Ref<UIViewController> stationSettingsViewController(const std::string& uuid) override;
  Ref<UIViewController> downloadingEpisodesViewController(
      Ref<DownloadsCVCLibraryActionControllerBridge> bridge) override;
  Ref<NowPlayingIndicatorInlineProtocol> makeInlineNowPlayingIndicator() override;
};

// The services of an app without interface, to which RootFlowController::shared() leads: enough for cells and artwork.
Ref<BaseObjectGraph> startServicesOfTestApp();

class TestApp : public Object, public UIWindowProviding {
 public:
  void init(const Device& device);
  ~TestApp() override;
  Ref<UIWindow> window() override { return window_; }
  const Ref<RootSplitViewController>& splitView() const { return splitView_; }
  const Ref<FlowTabBarController>& tabBar() const { return tabBar_; }
  const Ref<BaseObjectGraph>& graph() const { return graph_; }
  Ref<FlowNavigationController> stack() const;  // of the tab that shows
  Ref<UIViewController> page() const;  // its top
  void run(Ref<Action> action, Any from = {});  // as if it came from that page; all has come to rest afterwards
  void resize(CGFloat width, double rest = 2);  // seconds that pass then

 private:
  Device device_;
  Ref<BaseObjectGraph> graph_;
  Ref<FlowTabBarController> tabBar_;
  Ref<RootSplitViewController> splitView_;
  Ref<UIWindow> window_;
};

}
