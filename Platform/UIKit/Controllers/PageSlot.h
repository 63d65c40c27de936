// The place in a container's view where one of its children shows at a time.
#pragma once

#include <functional>

#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Accessibility/AccessibilityContainer.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

class TransitionRun;
class UIViewController;
struct UIViewControllerAnimatedTransitioning;

class PageSlot : public UIView, public AccessibilityContainer {
 public:
  struct Change {
    bool isBelow = false;  // the new page comes to light from under the old one
    bool isAnimated = false;
    std::function<Ref<UIViewControllerAnimatedTransitioning>()> animator{};
    Block completion{};  // after all controllers have been told
  };
  void init(UIViewController& owner);  // fills its view
  Ref<UIViewController> page() const;  // null for none
  bool isOnScreen() const;  // as its owner is
  // While the owner is out of sight, this only takes the old page away.
  void show(const Ref<UIViewController>& page, Change change);
  void show(const Ref<UIViewController>& page);
  void load(const Ref<UIViewController>& page);  // when the owner appears: that tells its children by itself
  bool isStarting() const;  // a change is being announced
  void finishNow();  // the running change, if any
  void setCovered(bool isCovered) { isCovered_ = isCovered; }  // then neither keys nor screen readers get to the page
  bool hidesAccessibilityElements() const override { return isCovered_; }

  void layoutSubviews() override;

 private:
  void insert(const Ref<UIViewController>& page, bool isBelow);

  Weak<UIViewController> owner_{};
  Ref<UIViewController> page_{};
  Ref<TransitionRun> transition_{};
  bool isCovered_ = false;
};

}
