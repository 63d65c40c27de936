// A row that shows by a background that it is selected or under the pointer.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

class UIView;

namespace CorvinaStoreUI {

class CellWithBackground {
 public:
  virtual ~CellWithBackground() = default;
  virtual Ref<UIView> backgroundView() const = 0;  // may be none
  virtual void updateBackground() = 0;
};

}
