// Cells, and views inside them, that look different under the pointer.
#pragma once

#include "AppFamily/Names.h"

class UIHoverGestureRecognizer;
class UIView;

namespace CorvinaStoreUI {

class HoverableView {  // adopted by views, virtually
 public:
  virtual ~HoverableView() = default;
  bool isHovering() const { return isHovering_; }
  virtual void setHovering(bool isHovering) { isHovering_ = isHovering; }  // overrides show the change
  virtual bool animateHoverChanges() const { return true; }
  // Runs at every move of the pointer, also without a change, for views whose parts are different under it.
  virtual void updateMouseHover(bool isHovering, UIHoverGestureRecognizer& recognizer);  // nothing
  virtual void didUpdateMouseHover(bool isHovering, bool animated, UIHoverGestureRecognizer& recognizer);  // nothing

 private:
  bool isHovering_ = false;
};

void installHoverGestureRecognizer(HoverableView& view);  // in its initialiser; nothing on devices without a pointer
void setHoverState(HoverableView& view, bool isHovering,
                   bool animated);  // not by the pointer, as when a cell is reused
void updateHoverStateRecursively(UIView& view, bool animated);  // content has moved: what isn't under the pointer ends

}
