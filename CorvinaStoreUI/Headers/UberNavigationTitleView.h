#pragma once

#include "AppFamily/Names.h"
#include "Platform/UIKit/Controllers/UINavigationBarTitleView.h"

namespace CorvinaKit::CorvinaStoreUI {

class GlyphButton;

// Stands in the navigation bar above an uber header: no title, and a back button that shows on any picture. Once the
// header has scrolled away, the bar's own take their places.
class UberNavigationTitleView : public UINavigationBarTitleView {
 public:
  using UINavigationBarTitleView::init;
  void init(CGRect frame) override;
  const Ref<GlyphButton>& customBackButton() const { return customBackButton_; }
  bool isCustomBackButtonVisible() const { return isCustomBackButtonVisible_; }
  void setCustomBackButtonVisible(bool isVisible, bool animated);
  void layoutSubviews() override;
  void contentDidChange() override;

 private:
  void showBackButton();

  Ref<GlyphButton> customBackButton_;
  bool isCustomBackButtonVisible_ = false;
};

}
