// An app around the navigation, for tests: containers, tabs and a window, as a host has them.
#pragma once

#include <string>
#include <utility>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Navigation/LibraryViewControllerProviderProtocol.h"
#include "CorvinaStoreUI/Navigation/SearchSuggestionsController.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/UIApplication.h"

namespace CorvinaKit {

class UITextField;
class UIViewController;

namespace KestrelEngine {
class BaseObjectGraph;
}

namespace CorvinaStoreUI {

class FlowNavigationController;
class FlowTabBarController;
class RootSplitViewController;
class SidebarMenuController;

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

// A plain field that suggests nothing and counts how often the search was ended.
class TestSearchSuggestions : public Object, public SearchSuggestionsController {
 public:
  void init();
  Ref<UIView> searchFieldView() override;
  Ref<SearchSuggestionsControllerDelegate> delegate() const override { return delegate_.lock(); }
  void setDelegate(Weak<SearchSuggestionsControllerDelegate> delegate) override { delegate_ = std::move(delegate); }
  Ref<StoreDataProvider> storeDataProvider() const override { return storeDataProvider_; }
  void setStoreDataProvider(Ref<StoreDataProvider> provider) override { storeDataProvider_ = std::move(provider); }
  void endSearch() override { ended_++; }
  const Ref<UITextField>& field() const { return field_; }
  int ended() const { return ended_; }

 private:
  Ref<UITextField> field_;
  Weak<SearchSuggestionsControllerDelegate> delegate_;
  Ref<StoreDataProvider> storeDataProvider_;
  int ended_ = 0;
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
  const Ref<TestSearchSuggestions>& searchSuggestions() const { return searchSuggestions_; }
  Ref<SidebarMenuController> sidebar() const;
  Ref<FlowNavigationController> stack() const;  // of the tab that shows
  Ref<UIViewController> page() const;  // its top
  void run(Ref<Action> action, Any from = {});  // as if it came from that page; all has come to rest afterwards
  void resize(CGFloat width, double rest = 2);  // seconds that pass then

 private:
  Device device_;
  Ref<BaseObjectGraph> graph_;
  Ref<FlowTabBarController> tabBar_;
  Ref<TestSearchSuggestions> searchSuggestions_;
  Ref<RootSplitViewController> splitView_;
  Ref<UIWindow> window_;
};

}

}
