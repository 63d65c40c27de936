// Views that change while the pointer is over them, on devices that have one.
#pragma once

#include <functional>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIHoverGestureRecognizer;
class UIView;

namespace CorvinaStoreUI {

class HoverableView {  // adopted by views, which call installHoverGestureRecognizer() in their initialiser
 public:
  using HoverHandler = std::function<void(HoverableView&, UIHoverGestureRecognizer&)>;
  virtual ~HoverableView() = default;
  bool isHovering() const { return isHovering_; }
  virtual void setHovering(bool isHovering) { isHovering_ = isHovering; }  // overridden to change the look, too
  virtual Ref<UIView> hoverView();  // the view within whose bounds the pointer counts; the view itself
  virtual Ref<UIHoverGestureRecognizer> hoverGestureRecognizer();  // which watches the pointer; the view's first one
  virtual bool animateHoverChanges() const { return true; }
  virtual void didChangeHover() {}  // only when it begins or ends
  virtual void updateMouseHover(bool isHovering, UIHoverGestureRecognizer& recognizer);  // after each move; nothing
  virtual void didApplyHover(bool isHovering, bool animated, UIHoverGestureRecognizer& recognizer);  // last; nothing

  void installHoverGestureRecognizer(HoverHandler handler = &HoverableView::hoverGestureChanged);
  void hoverGestureChanged(UIHoverGestureRecognizer& recognizer);
  void applyHoverState(bool isHovering, bool animated, UIHoverGestureRecognizer& recognizer);

 private:
  bool isHovering_ = false;
};

// For changes without the pointer, as when a cell is reused. Nothing happens on a device without pointer.
void setHovering(HoverableView& view, bool isHovering, bool animated);
Ref<UIHoverGestureRecognizer> firstHoverGestureRecognizer(const UIView& view);
// Ends the hover of all views inside that have moved away from under the pointer.
void updateHoverStateRecursively(const Ref<UIView>& view, bool animated);

}

}
