// The bar of all navigation controllers.
#pragma once

#include "CorvinaStoreUI/Controls/FadableNavigationBar.h"
#include "Platform/UIKit/Controllers/UINavigationBar.h"

namespace CorvinaKit::CorvinaStoreUI {

// Serves code that knows just FadableNavigationBar, mostly by forwarding to what UINavigationBar
// already has.
class MXShadowlessNavigationBar : public UINavigationBar, public FadableNavigationBar {
 public:
  using UINavigationBar::init;
  void init(CGRect frame) override;
  void pushItem(Ref<UINavigationItem> item, bool animated) override;  // its title shows, however faded the last one was
  bool hidesBackButton() const { return hidesBackButton_; }  // only kept
  void setHidesBackButton(bool hides) { hidesBackButton_ = hides; }

  // The qualified call matters: without UINavigationBar:: this override would call itself without
  // end. The same holds for the other members that share their name with the base class.
  CGFloat titleOpacity() const override { return UINavigationBar::titleOpacity(); }
  void setTitleOpacity(CGFloat opacity) override { UINavigationBar::setTitleOpacity(opacity); }
  // Another name for the bar's own tint color, so both names read and set one value.
  Ref<UIColor> navBarTintColor() const override { return tintColor(); }
  void setNavBarTintColor(Ref<UIColor> color) override { setTintColor(std::move(color)); }
  TitleAndView titleAndView() const override;
  void setTitleAndView(TitleAndView title) override;
  std::vector<Ref<UIView>> accessoryViews() const override { return UINavigationBar::accessoryViews(); }
  void setAccessoryViews(std::vector<Ref<UIView>> views) override;
  Ref<UINavigationItem> topNavigationItem() const override { return topItem(); }
  // A null item stands for the top one, here and in barButtonItems.
  void setBackgroundOpacity(CGFloat opacity, const Ref<UINavigationItem>& navigationItem) override;
  std::vector<Ref<UIBarButtonItem>> barButtonItems(const Ref<UINavigationItem>& navigationItem) const override;

 private:
  bool hidesBackButton_ = false;
};

}
