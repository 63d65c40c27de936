// Selects tabs in the container that fits the width, tab bar or sidebar, and takes the open pages along when that
// changes. The two offer different tabs: the bar has one for the whole library.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "AppFamily/MercatorKit/Navigation/NavigationTab.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Navigation/TabbedInterfaceController.h"
#include "Platform/Foundation/Combine/AnyCancellable.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

namespace KestrelEngine {
class BaseObjectGraph;
}

namespace CorvinaStoreUI {

class TabManager : public Object {
 public:
  using Containers = std::map<InterfaceMode, Weak<TabbedInterfaceController>>;
  using Generator = std::function<Ref<UIViewController>(const NavigationTab& tab, InterfaceMode mode)>;
  // Makes the first page of a tab, or null.
  void init(Containers tabbedControllers, Ref<BaseObjectGraph> graph, InterfaceMode interfaceMode, Generator generator);
  Ref<TabbedInterfaceController> tabbedController() const;  // the one that shows
  std::optional<NavigationTab> currentTab() const;
  void select(const NavigationTab& tab, bool userInitiated);
  InterfaceMode interfaceMode() const { return interfaceMode_; }
  void setInterfaceMode(InterfaceMode mode);

 private:
  using Pages = std::vector<Ref<UIViewController>>;
  struct MovedStack {
    NavigationTab to{};
    Ref<FlowNavigationController> stack{};
  };
  std::vector<MovedStack> stacksToMove(const TabbedInterfaceController& from) const;
  Pages movedPages(const Pages& old, const Pages& present) const;
  void recordLastAccessed(const NavigationTab& tab);
  std::vector<Ref<FlowNavigationController>> stacks() const;  // of all widths
  void listenerDidLeave();
  void accountDidChange(const std::optional<std::string>& account);

  Containers tabbedControllers_;
  InterfaceMode interfaceMode_ = InterfaceMode::tabBar;
  Generator generator_;
  // The tab used last, by the tab that stands for it in the other mode.
  std::unordered_map<NavigationTab, NavigationTab> lastAccessed_;
  Ref<FlowNavigationController> loadingNavigationController_;
  Combine::AnyCancellable departureSubscription_, accountSubscription_;
};

}

}
