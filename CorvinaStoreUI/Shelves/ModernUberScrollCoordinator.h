#pragma once

#include <map>

#include "CorvinaStoreUI/Headers/UberScrollConfiguration.h"
#include "CorvinaStoreUI/Shelves/ScrollCoordinatorProtocol.h"

namespace CorvinaKit::CorvinaStoreUI {

// Fades the uber header of a page and its navigation bar as the page scrolls.
class ModernUberScrollCoordinator : public Object, public ScrollCoordinatorProtocol {
 public:
  using StatusBarStyleHandler = UberScrollConfiguration::StatusBarStyleHandler;
  void init(Weak<UberCell> cell, Weak<FadableNavigationBar> navigationBar, const Ref<UIScrollView>& scrollView,
            StatusBarStyleHandler statusBarStyleHandler);  // with a scroll view: applied at once
  Ref<UberCell> cell() const { return cell_.lock(); }
  bool isActive() const { return isActive_; }
  void setActive(bool isActive) { isActive_ = isActive; }
  void update(UIScrollView& scrollView, const Ref<UINavigationItem>& navigationItem);
  void scrollViewDidScroll(UIScrollView& scrollView) override;

 private:
  const UberScrollConfiguration& configuration(UberStyle style);

  Weak<UberCell> cell_{};
  Weak<FadableNavigationBar> navigationBar_{};
  StatusBarStyleHandler statusBarStyleHandler_{};
  bool isActive_ = true;
  std::map<UberStyle, UberScrollConfiguration> scrollConfigurations_{};  // made on first use
};

}
