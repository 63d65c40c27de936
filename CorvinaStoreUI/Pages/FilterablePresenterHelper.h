// Shows the filters that a page offers: below its navigation bar, on the Mac as a button in the bar.
#pragma once

#include <vector>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Combine/AnyCancellable.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UINavigationItem;

namespace MercatorKit {
class FilterablePresenter;
}
namespace Services {
class ScopeBar;
}

namespace CorvinaStoreUI {

class FadableNavigationBar;
class FilterButton;
class MultiViewHostingPalette;

class FilterablePresenterHelper : public Object {
 public:
  virtual void show() {}
  virtual void hide() {}
};

class NavigationItemFilterablePresenterHelper : public FilterablePresenterHelper {  // hidden at first
 public:
  void init(const Ref<FilterablePresenter>& presenter, UINavigationItem& navigationItem);
  void show() override;
  void hide() override;

 private:
  std::vector<Combine::AnyCancellable> subscriptions_;
  Ref<MultiViewHostingPalette> bottomPalette_;
  Ref<ScopeBar> scopeBar_;
};

class FadableNavigationBarFilterablePresenterHelper : public FilterablePresenterHelper {  // keeps the button up to date
 public:
  void init(const Ref<FilterablePresenter>& presenter, Ref<FadableNavigationBar> navigationBar);

 private:
  void updateFilterButton();

  Weak<FilterablePresenter> presenter_;
  Weak<FadableNavigationBar> navigationBar_;
  Ref<FilterButton> button_;
  std::vector<Combine::AnyCancellable> subscriptions_;
};

void removeFilterButtons(FadableNavigationBar& from);

}

}
