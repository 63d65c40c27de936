// The two buttons in the margins of a shelf that scroll it by a page.
#pragma once

#include <functional>
#include <set>

#include "AppFamily/Names.h"
#include "Platform/UIKit/Controls/UIControl.h"

namespace CorvinaKit {

class UIButton;

namespace CorvinaStoreUI {

enum class HorizontalScrollDirection { left, right };

class PageButtonsControl : public UIControl {  // only its buttons take touches
 public:
  using ScrollHandle = std::function<void(HorizontalScrollDirection)>;
  using UIControl::init;
  void init(CGRect frame) override;
  void setScrollHandle(ScrollHandle handle) { scrollHandle_ = std::move(handle); }
  const Ref<UIButton>& leftButton() const { return leftButton_; }
  const Ref<UIButton>& rightButton() const { return rightButton_; }
  UIEdgeInsets buttonInsets() const { return buttonInsets_; }
  void setButtonInsets(UIEdgeInsets insets);  // left and right: how wide the buttons are; the others keep room in them
  const std::set<HorizontalScrollDirection>& availableScrollDirections() const { return availableScrollDirections_; }
  void setAvailableScrollDirections(std::set<HorizontalScrollDirection> directions);  // the other button is faint

  Ref<UIView> hitTest(CGPoint point, UIEvent* event) override;
  void layoutSubviews() override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

 private:
  Ref<UIButton> makeButton(HorizontalScrollDirection direction);
  void labelButtons();
  void scroll(HorizontalScrollDirection direction);

  ScrollHandle scrollHandle_{};
  Ref<UIButton> leftButton_{}, rightButton_{};
  UIEdgeInsets buttonInsets_{};
  std::set<HorizontalScrollDirection> availableScrollDirections_{HorizontalScrollDirection::left,
                                                                 HorizontalScrollDirection::right};
};

}

}
