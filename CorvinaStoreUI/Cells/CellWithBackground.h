#pragma once

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

class UIView;

namespace CorvinaStoreUI {

class CellWithBackground {  // adopted by rows that show by a background that they are selected or under the pointer
 public:
  virtual ~CellWithBackground() = default;
  virtual Ref<UIView> backgroundView() const = 0;  // may be none
  virtual void updateBackground() = 0;
};

}
