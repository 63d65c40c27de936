// Something that a view can do besides, such as opening a menu. It is attached with UIView::addInteraction.
#pragma once

#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIView;

class UIInteraction : public Object {
 public:
  Ref<UIView> view() const;
  virtual void didMove(UIView* to);  // none: taken off

 private:
  Weak<UIView> view_{};
};

}
