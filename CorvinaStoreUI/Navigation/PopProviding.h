// A container that isn't itself a stack of pages, but shows one that can go back to its first page.
#pragma once

#include "AppFamily/Names.h"

namespace CorvinaKit {

class UIResponder;

namespace CorvinaStoreUI {

class PopProviding {
 public:
  virtual ~PopProviding() = default;
  virtual void popToRoot(bool animated) = 0;
  virtual void pop(bool animated) = 0;
};
// Of a stack of pages, of a tab bar's selected tab, or of a container that provides it; nothing for others.
void popToRoot(UIResponder& container, bool animated);
void pop(UIResponder& container, bool animated);

}

}
