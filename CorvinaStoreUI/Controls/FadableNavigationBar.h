// What a page with an uber header changes of its navigation bar while it scrolls.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

class UIBarButtonItem;
class UIColor;
class UINavigationItem;
class UIView;

namespace CorvinaStoreUI {

struct TitleAndView {
  std::optional<std::string> title{};
  Ref<UIView> view{};
  bool operator==(const TitleAndView&) const = default;
};

class FadableNavigationBar {
 public:
  virtual ~FadableNavigationBar() = default;
  virtual CGFloat titleOpacity() const = 0;
  virtual void setTitleOpacity(CGFloat opacity) = 0;
  virtual CGFloat barButtonItemsOpacity() const { return 1; }
  virtual void setBarButtonItemsOpacity(CGFloat) {}  // buttons of a navigation bar stay in sight
  virtual Ref<UIColor> navBarTintColor() const = 0;
  virtual void setNavBarTintColor(Ref<UIColor> color) = 0;
  virtual TitleAndView titleAndView() const = 0;
  virtual void setTitleAndView(TitleAndView title) = 0;
  virtual std::vector<Ref<UIView>> accessoryViews() const = 0;
  virtual void setAccessoryViews(std::vector<Ref<UIView>> views) = 0;
  virtual Ref<UINavigationItem> topNavigationItem() const = 0;
  virtual bool overrideBackButtonStyle() const { return true; }
  virtual void setOverrideBackButtonStyle(bool) {}
  // Of an item; without one, of the top item.
  virtual void setBackgroundOpacity(CGFloat opacity, const Ref<UINavigationItem>& navigationItem) = 0;
  virtual std::vector<Ref<UIBarButtonItem>> barButtonItems(const Ref<UINavigationItem>& navigationItem = {}) const = 0;
};

}

}
