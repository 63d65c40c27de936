// A row of pictures with words, one of them chosen.
#pragma once

#include <functional>
#include <vector>

#include "Platform/Foundation/NSRange.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

class UIControl;
class UITabBarItem;
class UIVisualEffectView;

class UITabBar : public UIView {
 public:
  using UIView::init;
  void init(CGRect frame) override;
  std::vector<Ref<UITabBarItem>> items() const;
  void setItems(std::vector<Ref<UITabBarItem>>);
  void setSelectedIndex(NSInteger);
  void setTapHandler(std::function<void(NSInteger index)>);
  CGFloat heightOfButtons() const;  // above the safe area's bottom; less where pages are low

  void layoutSubviews() override;
  void tintColorDidChange() override;

 private:
  std::vector<Ref<UITabBarItem>> items_{};
  std::vector<Ref<UIControl>> buttons_{};
  NSInteger selectedIndex_ = NSNotFound;
  std::function<void(NSInteger)> tapped_{};
  Ref<UIVisualEffectView> background_{};
  Ref<UIView> shadow_{};
};

}
