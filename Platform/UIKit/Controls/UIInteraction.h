#pragma once

#include "Platform/Foundation/Object.h"

class UIView;

class UIInteraction : public Object {  // attached with UIView::addInteraction
 public:
  Ref<UIView> view() const;
  virtual void didMove(UIView* to);  // none: taken off

 private:
  Weak<UIView> view_{};
};
