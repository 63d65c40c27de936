#pragma once

#include <vector>

#include "AppFamily/MercatorKit/Presenters/ModernPagePresenter.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Controls/FadableNavigationBar.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Controllers/UIViewController.h"

namespace CorvinaKit {

class UIBarButtonItem;

namespace CorvinaStoreUI {

class AnyModernPageViewController;
class CollectionDelegate;
class ModernUberScrollCoordinator;
class UberCell;

// A page's share in the navigation bar above it: title, buttons, and how the bar fades in while a large header scrolls
// away under it. While the page is covered, the bar is another page's.
class PageNavigationBar {
 public:
  explicit PageNavigationBar(AnyModernPageViewController& page) : page_(page) {}
  UIStatusBarStyle statusBarStyle() const { return statusBarStyle_; }

  void apply(const PageHeader& header);
  void setButtons(std::vector<HeaderButtonItem> items);  // shown here unless the header has them
  void follow(const Ref<UberCell>& cell, CollectionDelegate& delegate);
  void updateStyle();

  void pageWillMove();
  void pageWillAppear();
  void pageWillDisappear();

 private:
  void showButtons();
  void joinBlurGroup();  // with the buttons
  void applyStandardStyle();
  void applyUberStyle(UberStyle style);
  void updateUberHeader();  // with what the bar shows now

  AnyModernPageViewController& page_;
  std::vector<HeaderButtonItem> items_{};  // that the presenter asked for
  std::vector<Ref<UIBarButtonItem>> buttons_{};  // that show them
  Weak<UberCell> header_{};
  Weak<FadableNavigationBar> bar_{};  // that the page was last shown under
  Ref<ModernUberScrollCoordinator> uberScrollCoordinator_{};
  UIStatusBarStyle statusBarStyle_ = UIStatusBarStyle::default_;
};

}

}
