#pragma once

#include <map>

#include "AppFamily/Names.h"
#include "Platform/UIKit/Controllers/UINavigationBarPalette.h"

namespace CorvinaKit {

class UINavigationItem;

namespace CorvinaStoreUI {

class CycleView;

// The row below a navigation bar for several views, of which it shows one and grows to its height.
class MultiViewHostingPalette : public UINavigationBarPalette {
 public:
  struct Configuration {
    CGFloat preferredHeight = 32;
    NSDirectionalEdgeInsets insets{};
    std::uint32_t edgesForLayoutMargins = 0;  // UIRectEdge
    CGFloat fullHeight() const { return preferredHeight + insets.top + insets.bottom; }
  };
  void init();
  void add(const Ref<UIView>& view, const Configuration& configuration);  // hidden at first
  void show(const Ref<UIView>& view);
  void remove(const Ref<UIView>& view);  // from sight

 private:
  void animateHeight();  // to the height of the view that shows

  Ref<CycleView> cycleView_;
  std::map<const UIView*, Configuration> configurations_;
};

// The one of this item; a new one takes the place of any other palette.
Ref<MultiViewHostingPalette> hostingPalette(UINavigationItem& of);

}

}
