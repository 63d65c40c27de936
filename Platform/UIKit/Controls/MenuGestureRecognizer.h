#pragma once

#include "Platform/UIKit/Controls/UIGestureRecognizer.h"

namespace CorvinaKit {

class UIContextMenuConfiguration;
class UIContextMenuInteraction;

// Holding a view opens its menu, but not on the Mac; or tapping it does. Before it begins it asks whether there is one.
// A finger that holds may slide on to an entry.
class MenuGestureRecognizer : public UIGestureRecognizer, public UIGestureRecognizerDelegate {
 public:
  static constexpr double holdTime = 0.5;
  void init(Weak<UIContextMenuInteraction> interaction);
  bool takeSecondaryClick(const Ref<UITouch>& touch) override;
  bool gestureRecognizerShouldBegin(UIGestureRecognizer& recognizer) override;

 protected:
  void touchesBegan(UITouch& touch, UIEvent& event) override;
  void touchesMoved(UITouch& touch, UIEvent& event) override;
  void touchesEnded(UITouch& touch, UIEvent& event) override;
  void touchesCancelled(UITouch& touch, UIEvent& event) override;
  void reset() override;

 private:
  void openMenu();

  Weak<UIContextMenuInteraction> interaction_{};
  Ref<UIContextMenuConfiguration> configuration_{};
  CGPoint start_{};
  bool slides_ = false;  // with the menu open
  unsigned hold_ = 0;  // counts them: only the last one may open the menu
};

}
